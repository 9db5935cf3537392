import type { CodeTable } from '@/core/codeTable'

/** Who makes a pickup locker, in the order offered. */
export const lockerBrands = [
  { id: 2, title: '珍格数科' },
  { id: 4, title: '百为' },
  { id: 5, title: '百为[定制]' },
  { id: 3, title: '小铁' },
] as const

/** An order's way through a locker. */
export const lockerOrderStates: CodeTable = {
  1: { title: '待取', type: 'primary' },
  2: { title: '已取', type: 'success' },
  3: { title: '已撤餐', type: 'danger' },
}

/** The device tells its place as text: longitude, then latitude. */
export function lockerPosition(text: string | undefined): { lng: number; lat: number } | undefined {
  try {
    const [lng, lat] = JSON.parse(text ?? '') as unknown[]
    return [lng, lat].every((one) => Number.isFinite(Number(one)) && one !== null && one !== '')
      ? { lng: Number(lng), lat: Number(lat) }
      : undefined
  } catch {
    return undefined
  }
}
