import type { Advertisement } from '@/api/AdvertiseApi'
import { Flag } from '@/api/codes/flag'
import { AdvertisePlacement } from '@/api/codes/settings'
import type { CodeEntry, CodeTable } from '@/core/codeTable'
import { defaultStyles } from '@/screens/designer/shared/diyPage'
import { withRegime, type AdvertiseValues } from './advertiseValues'

export type EditedAdvertisement = Omit<Advertisement, 'values'> & { values: AdvertiseValues }

/** Each placement, with the module or app that it needs. */
export const advertisePlacements: CodeTable<CodeEntry & { mod?: string; app?: string }> = {
  [AdvertisePlacement.order]: { title: '订单详细' },
  [AdvertisePlacement.facePay]: { title: '当面付', mod: 'store' },
  [AdvertisePlacement.seating]: { title: '开台人数', mod: 'store' },
  [AdvertisePlacement.ordering]: { title: '下单页面' },
  [AdvertisePlacement.recharge]: { title: '会员储值' },
  [AdvertisePlacement.showcase]: { title: '钻石展位', app: 'takeout_recommend' },
}

const box = (height: string) => ({
  height,
  borderRadius: '20rpx 20rpx 20rpx 20rpx',
  marginTop: 0,
  marginBottom: 0,
  marginLeft: 0,
  marginRight: 0,
})

/** Content that can't be read leaves the defaults alone, so that the ad can still be opened and mended. */
export function readAdvertisement(stored: Advertisement): EditedAdvertisement {
  const defaults = { styles: box('200rpx'), data: {} }
  try {
    return { ...stored, values: { ...defaults, ...(JSON.parse(stored.values) as AdvertiseValues) } }
  } catch (error) {
    console.warn(`[广告] ${stored.id} 的内容无法解析`, error)
    return { ...stored, values: defaults }
  }
}

export const newAdvertisement = (types: number, byShop: boolean): EditedAdvertisement => ({
  id: 0,
  title: '',
  status: Flag.off,
  types,
  values: { mode: 'single', styles: box('240rpx'), data: { height: 240, fade: true, borderRadius: 20 } },
  ...(byShop && { is_promotion: 1 }),
})

/** With what the content editor adds as it starts, so that an untouched drawer closes without a question. */
export function openedValues(values: AdvertiseValues, promotion: boolean): AdvertiseValues {
  const opened = withRegime({ ids: [], id: null, merchant_id: null, ...values }, promotion)
  if (promotion) return opened
  const data = opened.mode === 'banner' ? opened.data : { src: '', ...opened.data }
  return { ...opened, data, styles: { ...defaultStyles(), backgroundSize: '', ...opened.styles } }
}
