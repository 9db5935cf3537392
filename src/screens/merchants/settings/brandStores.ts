import type { Merchant, MerchantTakeoutConfig, WorkPeriod } from '@/api/MerchantApi'
import type { CpsMerchant } from '@/api/OpenApi'
import { Flag } from '@/api/codes/flag'
import { MerchantBatchScope } from '@/api/codes/reach'

export interface CpsBrand {
  key: number
  label: string
  img: string
}

const brand = (key: number, label: string, file: string): CpsBrand => ({ key, label, img: `assets/other/${file}` })

/** Serves until the service has sent its own list. */
export const builtInBrands = [
  brand(1, '肯德基', 'kfc.png'),
  brand(2, '麦当劳', 'mcdonalds.png'),
  brand(4, '必胜客', 'pizza-hut.jpg'),
  brand(11, '塔斯汀', 'tastien.png'),
  brand(12, '德克士', 'dicos.png'),
  brand(14, '汉堡王', 'burger-king.png'),
  brand(5, '库迪咖啡', 'cotti-coffee.jpeg'),
  brand(6, '瑞幸咖啡', 'luckin-coffee.jpg'),
  brand(3, '星巴克', 'starbucks-coffee.jpg'),
  brand(7, '奈雪的茶', 'naixue.png'),
  brand(8, '喜茶', 'hey-tea.jpeg'),
  brand(9, '霸王茶姬', 'chagee.png'),
  brand(13, '茉莉奶白', 'molly.png'),
]

/** The service sends hours as JSON text. Text that can't be read counts as no hours. */
export function storeHours({ work_at }: Pick<CpsMerchant, 'work_at'>): WorkPeriod[] {
  try {
    return (JSON.parse(work_at) as WorkPeriod[]).filter(({ s, e }) => s && e).map(({ s, e }) => ({ s, e }))
  } catch {
    return []
  }
}

export const periodText = ({ s, e }: WorkPeriod) => `${s} ~ ${e}`
export const distanceText = (metres?: number) => `${((Number(metres) || 0) / 1000).toFixed(1)} km`

/** The takeout settings that a shop needs to stand for a brand store. */
export function coverSettings(merchantId: number): MerchantTakeoutConfig {
  const settings = { is_scheduled: 3, scheduled_min_day: 0, scheduled_max_day: 1, is_refund: Flag.off, lazy_loading: 2 }
  return {
    keys: Object.keys(settings),
    ...settings,
    select: MerchantBatchScope.merchants,
    merchant_ids: [merchantId],
    is_default: Flag.off,
  }
}

/** The shop at the store's place and with its first period. A store without hours leaves the shop's own. */
export function coveredMerchant(merchant: Merchant, store: CpsMerchant): Merchant {
  const [period] = storeHours(store)
  return {
    ...merchant,
    lat: store.lat,
    lng: store.lng,
    address: store.address,
    work_at: period ? [period] : merchant.work_at,
    first_type_id: merchant.first_type?.id ?? merchant.first_type_id,
  }
}
