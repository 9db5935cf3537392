import { fetchGoodsLimit, updateGoodsLimit } from '@/api/MarketingApi'
import { useRead } from '@/core/read'

/** How many portions of activity goods get their offer in one order; 0 for all. The shop's setting, not an activity's. */
export function useGoodsLimit() {
  const read = useRead(async () => {
    const answer = await fetchGoodsLimit()
    return answer && (answer.order_limit ?? 0)
  })
  async function save(order_limit: number) {
    await updateGoodsLimit({ order_limit })
    read.data.value = order_limit
  }
  return { ...read, save }
}
export type GoodsLimit = ReturnType<typeof useGoodsLimit>

export const noLimit = 1
export const onePortion = 2
export const customLimit = 3
export const limitKinds = {
  [noLimit]: { title: '不限' },
  [onePortion]: { title: '一份' },
  [customLimit]: { title: '自定义' },
}
/** For `order_limit_types` and `limit_types`. */
export const limitKindOf = (portions: number | null | undefined) =>
  !portions ? noLimit : portions === 1 ? onePortion : customLimit
