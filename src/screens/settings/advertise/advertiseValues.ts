import type { CodeTable } from '@/core/codeTable'
import type { DiyRecord } from '@/screens/designer/shared/diyPage'

/** What an advertisement shows. The client apps read it; any key may be absent. */
export interface AdvertiseValues extends DiyRecord, AdvertiseReferences {
  mode?: string
  url?: string
  styles?: DiyRecord
  data?: DiyRecord
  /** Seconds after which an ad network's unit is refreshed. */
  duration?: number
}
interface AdvertiseReferences {
  merchant_id?: number | null
  id?: number | null
  ids?: number[]
}

/** Each AdvertiseMode with its title. */
export const advertiseModes: CodeTable = {
  single: { title: '单图广告' },
  banner: { title: '轮播广告' },
  ad: { title: '第三方广告' },
  merchant: { title: '商户卡片' },
  goods: { title: '商品卡片' },
  meal: { title: '套餐卡片' },
  goodsGroup: { title: '商品组' },
  mealGroup: { title: '套餐组' },
  combo: { title: '券包组' },
}
export const placementModes = ['single', 'banner', 'ad']
export const promotionModes = ['single', 'merchant', 'goods', 'meal', 'goodsGroup', 'mealGroup', 'combo']

const cardKeys = [
  'title',
  'describe',
  'thumb',
  'thumbWidth',
  'thumbHeight',
  'cardBg',
  'cardBgPosition',
  'comboCardBg',
  'goodsThumbWidth',
  'goodsThumbHeight',
]
const baseCard = {
  title: '超级发布',
  thumb: 'assets/takeout/hot.png',
  thumbWidth: 40,
  thumbHeight: 40,
  cardBg: 'assets/activity/cardBg.png',
  cardBgPosition: 'top/cover',
}
const thumbCard = { cardBg: 'assets/activity/cardThumbBg.png', cardBgPosition: 'left/contain' }
const groupCard = { title: '每日神价', describe: '就是便宜就是快～', thumb: 'assets/takeout/m-goods.png' }
const modeCards: Record<string, DiyRecord> = {
  merchant: { ...thumbCard, thumbWidth: 162, thumbHeight: 162 },
  goods: thumbCard,
  meal: thumbCard,
  goodsGroup: groupCard,
  mealGroup: groupCard,
  combo: {
    title: '超值券包',
    describe: '吃喝玩乐都能用～',
    thumb: 'assets/takeout/m-marketing.png',
    goodsThumbWidth: 260,
    goodsThumbHeight: 162,
  },
}

const isBuiltIn = (picture: unknown) => typeof picture === 'string' && picture.startsWith('assets/')

/** A promotion ad in this mode: built-in pictures follow the mode, everything else that it holds stays. */
export function withCard(values: AdvertiseValues, mode: string): AdvertiseValues {
  const card = { ...baseCard, ...modeCards[mode] }
  return {
    ...card,
    ...values,
    mode,
    ...(isBuiltIn(values.cardBg) && { cardBg: card.cardBg, cardBgPosition: card.cardBgPosition }),
    ...(isBuiltIn(values.thumb) && { thumb: card.thumb }),
  }
}

/** A copy that fits a promotion ad, or an ad of an ordinary placement, which has no card. */
export function withRegime(values: AdvertiseValues, promotion: boolean): AdvertiseValues {
  const mode = (promotion ? promotionModes : placementModes).find((one) => one === values.mode) ?? 'single'
  if (promotion) return withCard(values, mode)
  return { ...Object.fromEntries(Object.entries(values).filter(([key]) => !cardKeys.includes(key))), mode }
}

export const DataSource = { merchant: 1, picked: 2 } as const

/** Where the content of a mode may come from. A shop's own ad has no choice. */
export function dataSourcesOf(mode = 'single', isShop = false): number[] {
  if (mode === 'merchant' || placementModes.includes(mode)) return [DataSource.merchant]
  return mode === 'goods' || isShop ? [DataSource.picked] : [DataSource.merchant, DataSource.picked]
}

/** A shop, goods item, set meal or coupon package, as the editor shows it. */
export interface Picked {
  id: number
  title?: string
  thumb?: string
  price?: number | string
}
/** By mode, so that a visit to another mode loses no pick. Modes that show one record hold a list of one. */
export type Picks = Partial<Record<string, Picked[]>>

export const isGroupMode = (mode = '') => ['goodsGroup', 'mealGroup', 'combo'].includes(mode)

export function referencesOf(mode: string, dataSource: number, picks: Picks): Required<AdvertiseReferences> {
  const none = { ids: [], id: null, merchant_id: null }
  if (dataSource === DataSource.merchant) return { ...none, merchant_id: picks.merchant?.[0]?.id ?? null }
  const ids = picks[mode]?.map(({ id }) => id) ?? []
  return isGroupMode(mode) ? { ...none, ids } : { ...none, id: ids[0] ?? null }
}
