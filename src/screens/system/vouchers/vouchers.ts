/*
 * Supports the sale of vouchers: brands and order states, cached lists of merchants and goods,
 * stock and price texts, and the order request. The chosen option is handled by its id, from
 * `firstOption` through `priceOf` to `orderRequest`. Ids from `firstInformingId` on are kept out
 * of the price and the order.
 */
import {
  fetchCpsGoodsList,
  fetchCpsMerchantList,
  type CpsGoods,
  type CpsGoodsDetail,
  type CpsOrderRequest,
} from '@/api/OpenApi'
import { Flag } from '@/api/codes/flag'
import { GoodsSpecMode, StockLimit } from '@/api/codes/goods'
import { ServiceOrderStatus } from '@/api/codes/system'
import type { CodeTable } from '@/core/codeTable'
import { rowsIn } from '@/core/list'
import { add } from '@/core/money'

/**
 * These are appended to `cpsBrands`, so their ids must stay different from those of the chains.
 */
export const cpsTypes = [
  { id: 101, title: '快充', icon: 'b-ticket' },
  { id: 102, title: '慢充', icon: 'b-app' },
  { id: 100, title: '卡券', icon: 'b-vip' },
] as const

const chain = (id: number, title: string, file: string) => ({ id, title, image: `assets/other/${file}` })
export const cpsBrands: { id: number; title: string; image?: string; icon?: string }[] = [
  chain(1, '肯德基', 'kfc.png'),
  chain(2, '麦当劳', 'mcdonalds.png'),
  chain(4, '必胜客', 'pizza-hut.jpg'),
  chain(11, '塔斯汀', 'tastien.png'),
  chain(12, '德克士', 'dicos.png'),
  chain(14, '汉堡王', 'burger-king.png'),
  chain(5, '库迪咖啡', 'cotti-coffee.jpeg'),
  chain(6, '瑞幸咖啡', 'luckin-coffee.jpg'),
  chain(3, '星巴克', 'starbucks-coffee.jpg'),
  chain(7, '奈雪的茶', 'naixue.png'),
  chain(8, '喜茶', 'hey-tea.jpeg'),
  chain(9, '霸王茶姬', 'chagee.png'),
  chain(13, '茉莉奶白', 'molly.png'),
  ...cpsTypes,
]

/**
 * Codes 3 and 4 read differently here than in `abilityOrderStatuses`, so the two tables can't be
 * merged.
 */
export const cpsOrderStatuses: CodeTable = {
  [ServiceOrderStatus.toPay]: { title: '待支付', type: 'info' },
  [ServiceOrderStatus.toAccept]: { title: '待接单', type: 'warning' },
  3: { title: '待出餐', type: 'warning' },
  4: { title: '已出餐', type: 'success' },
  [ServiceOrderStatus.paid]: { title: '已支付', type: 'success' },
  [ServiceOrderStatus.completed]: { title: '已完成', type: 'success' },
  [ServiceOrderStatus.cancelled]: { title: '用户取消', type: 'danger' },
  [ServiceOrderStatus.refunded]: { title: '商户退款', type: 'danger' },
  [ServiceOrderStatus.timedOut]: { title: '超时取消', type: 'danger' },
}

/** Keeps each answer under its key until the window reloads. A failed or empty answer is asked for again. */
function cached<Row>(fetchRows: (key: number) => Promise<{ list?: Row[] } | undefined>) {
  const answers = new Map<number, Row[]>()
  return async (key: number) => {
    if (!answers.has(key)) {
      const answer = await fetchRows(key)
      // A request that fails throws before this line, and an undefined answer is skipped. Either
      // way the key stays absent and the next call fetches again.
      if (answer) answers.set(key, rowsIn(answer))
    }
    // Later calls with this key get the same array, so sorting or changing it in place would alter
    // it for them too.
    return answers.get(key)
  }
}
export const merchantsOf = cached((brand) => fetchCpsMerchantList({ limit: 300, brand }))
export const categoriesOf = cached((id) => fetchCpsGoodsList({ id }))

const isByWeight = (goods: CpsGoods) => goods.pay_by_weight === Flag.on
/**
 * An inventory of 0 means sold out just for goods with counted stock and a single specification.
 */
export const isSoldOut = ({ inventory, limit, is_type }: CpsGoods) =>
  !inventory && limit === StockLimit.counted && is_type === GoodsSpecMode.single
/**
 * Goods sold by weight keep their price even when sold out.
 */
export const showsPrice = (goods: CpsGoods) => !isSoldOut(goods) || isByWeight(goods)
export function priceSuffix(goods: CpsGoods) {
  // Comes first, so goods with several specifications show '起' even if sold by weight. Otherwise a
  // weight of 500 with the unit 'g' gives '/500g'.
  if (goods.is_type === GoodsSpecMode.multiple) return '起'
  return isByWeight(goods) && goods.weight ? `/${goods.weight}${goods.unit ?? ''}` : ''
}

/** Groups and options from this id on only inform: they cost nothing and aren't ordered. */
const firstInformingId = 99999
/**
 * Lies above `firstInformingId`, so the options of these groups aren't priced either.
 */
export const firstDisabledGroupId = 999999

/**
 * Filters by the id of the group, not of its options; missing lists count as empty.
 */
const pricedOptions = ({ attach_list }: CpsGoodsDetail) =>
  (attach_list ?? []).filter(({ id }) => id < firstInformingId).flatMap(({ values }) => values ?? [])

/**
 * Looks through the informing groups as well, unlike `pricedOptions`.
 */
export const hasOption = ({ attach_list }: CpsGoodsDetail, option: number) =>
  !!attach_list?.some(({ values }) => values?.some(({ id }) => id === option))
/**
 * 0 stands for no option; `orderRequest` sends it as '0'.
 */
export const firstOption = (detail: CpsGoodsDetail) => pricedOptions(detail)[0]?.id ?? 0

/**
 * An option that isn't found among the priced ones adds nothing. With a base price of 0.1 and an
 * option of 0.2 the sum is 0.3.
 */
export const priceOf = (detail: CpsGoodsDetail, option: number) =>
  add(detail.info?.price, ...pricedOptions(detail).flatMap(({ id, price }) => (id === option ? [price] : [])))

/**
 * Orders one piece of one item, so each list has a single entry. An informing option is sent as an
 * empty text, which keeps its list at that length.
 */
export const orderRequest = (merchantId: number, goodsId: number, option: number, remark: string): CpsOrderRequest => ({
  goods_ids: [goodsId],
  quantity_list: [1],
  sku_list: [0],
  attach_list: [option < firstInformingId ? String(option) : ''],
  id: merchantId,
  remark,
})

/**
 * Only the length is tested: 21 characters still give the prepared number, 22 give the typed one.
 */
const shortestOrderNumber = 22
/** The platform's own order that was typed in, if it can be one. */
export const orderNumberOf = (typed: string, prepared?: string) =>
  typed.length >= shortestOrderNumber ? typed : prepared
