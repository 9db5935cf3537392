import type { BargainPrice, BargainPriceRule, GoodsActivity } from '@/api/MarketingApi'
import type { GoodsSku } from '@/api/MerchantApi'
import type { OrderGoodsLine } from '@/api/OrderApi'
import type { BargainPriceGoods } from '@/api/records/merchantSettings'
import { GoodsSpecMode, SaleStatus } from '@/api/codes/goods'
import {
  ActivityStatus,
  Crowd,
  GoodsActivityKind,
  LimitPeriod,
  PortionRule,
  StockKind,
  SubsidyBase,
} from '@/api/codes/marketing'
import {
  change,
  inQuery,
  many,
  now,
  number,
  page,
  Refusal,
  settings,
  Table,
  text,
  yuan,
  type Call,
  type Dice,
  type Domain,
} from '../../kit'
import type { Records } from '../../platform'
import type { GoodsOffer, StoredGoods } from '../goods/goods'
import { briefMerchant } from '../merchants/merchantRecords'
import { isOver } from '../orders/orderEffects'
import type { Shares } from '../orders/orderMoney'
import { always, areaItem, inSight, isOnNow, mealTimes } from './marketing'

/** One goods or specification of a goods activity. */
type Entry = Omit<BargainPrice, 'merchant' | 'area_item'> &
  Pick<BargainPriceGoods, 'score'> & { merchant_id: number; area_id: number; sku_id?: number; created_at?: number }

declare module '../../platform' {
  interface Records {
    bargainPrices: Table<Entry>
  }
}

const day = 86400
/** Entries are listed among the activities, so their ids must not meet. */
const firstId = 10001

const variants: Partial<BargainPriceRule>[] = [
  { platform_subsidy: 10, agent_subsidy: 5, ...mealTimes },
  { limit_type: PortionRule.everyNth, limit_num: 2, max_number: 0, crowd: Crowd.shopMembers },
  {
    limit_type: PortionRule.fromNth,
    limit_num: 3,
    day_max_type: LimitPeriod.day,
    day_max_number: 5,
    crowd: Crowd.memberGroups,
    chat_list: ['1'],
  },
  { max_number: 1, crowd: Crowd.shopNewcomers },
  { status: ActivityStatus.revoked },
]

function seed(records: Records, dice: Dice) {
  const offered = records.goods.rows.filter((goods) => goods.is_up === SaleStatus.onSale && goods.id % 9 === 0)
  records.bargainPrices = new Table<Entry>(
    offered.map((goods, index) => ({
      id: firstId + index,
      goods_id: goods.id,
      sku_id: goods.sku_list?.[0]?.id,
      merchant_id: goods.merchant_id,
      area_id: records.merchants.get(goods.merchant_id).area_id,
      title: goods.title,
      sku: goods.sku_list?.[0]?.standard ?? '',
      images: goods.thumb,
      price: goods.price,
      sales: dice.whole(80, 900),
      m_sales: dice.whole(5, 80),
      level_id: goods.merchant_id === 1 ? 5 : 0,
      score: index % 4 ? 1 : 2,
      item: {
        types: 1 + (index % 3),
        discount: index % 3 === 0 ? 8 : index % 3 === 1 ? yuan(number(goods.price) * 0.7) : 2,
        limit_type: PortionRule.always,
        limit_num: 0,
        max_number: 2,
        day_max_type: LimitPeriod.none,
        day_max_number: 0,
        inventory: 100,
        inventory_types: StockKind.daily,
        sort: index,
        subsidy_type: SubsidyBase.offerPrice,
        platform_subsidy: 0,
        agent_subsidy: 0,
        status: ActivityStatus.running,
        start_at: now() - 6 * day,
        end_at: now() + 24 * day,
        ...always,
        crowd: Crowd.everybody,
        chat_list: [],
        scene: [1],
        ...variants[index],
      },
    })),
  )
  seedFirstShop(records)
}

/** The demo's own shop has an entry in every state. */
function seedFirstShop({ bargainPrices, goods, merchants }: Records) {
  const { id, area_id } = merchants.rows[0]!
  const dish = goods.rows
    .filter((one) => one.merchant_id === id && one.is_up === SaleStatus.onSale && one.is_type === GoodsSpecMode.single)
    .at(-1)!
  for (const status of Object.values(ActivityStatus)) {
    const model = structuredClone(bargainPrices.rows[0]!)
    const past = status !== ActivityStatus.running && {
      start_at: now() - 40 * status * day,
      end_at: now() - 30 * status * day,
    }
    const facts = { goods_id: dish.id, title: dish.title, images: dish.thumb, price: dish.price, sku: '' }
    const item = { ...model.item, ...past, status }
    bargainPrices.add({ ...model, ...facts, id: 0, sku_id: undefined, merchant_id: id, area_id, item })
  }
}

const isRunning = ({ item }: Entry) => item.status === ActivityStatus.running

/** Whether an offer is for this line's goods, in this size. */
export const isFor = ({ goods_id, sku_id }: Entry, line: OrderGoodsLine) =>
  line.goods_id === goods_id && (!sku_id || line.sku_id === sku_id)

/** How many portions were sold at an offer's price. */
function soldSince({ orders }: Records, entry: Entry, since = 0) {
  const from = Math.max(since, number(entry.item.start_at), number(entry.created_at))
  return orders.rows
    .filter((order) => order.order_time >= from && !isOver(order))
    .flatMap(({ goods }) => goods.filter((line) => line.activity_types && isFor(entry, line)))
    .reduce((sold, line) => sold + line.goods_count - number(line.refund_num), 0)
}
const midnight = () => new Date().setHours(0, 0, 0, 0) / 1000
const stockOf = (records: Records, entry: Entry) =>
  entry.item.inventory - soldSince(records, entry, entry.item.inventory_types === StockKind.daily ? midnight() : 0)

/** Whether every customer gets the price at this moment, for this kind of order. */
const holdsNow = (records: Records, entry: Entry, orderType: number) =>
  isOnNow(entry.item, orderType) &&
  entry.item.crowd === Crowd.everybody &&
  number(entry.item.limit_type) === PortionRule.always &&
  stockOf(records, entry) > 0

const lowered = ({ types, discount }: BargainPriceRule, price: number) =>
  yuan(
    types === GoodsActivityKind.discount
      ? (price * number(discount)) / 10
      : types === GoodsActivityKind.reduction
        ? Math.max(0, price - number(discount))
        : number(discount),
  )

/** What platform and agent pay the shop for each portion at a special price, by the line's id. */
export function specialPriceShares(records: Records, orderType: number, lines: OrderGoodsLine[]) {
  const shares: Record<number, Shares> = {}
  for (const line of lines) {
    const { id, price, original_price, activity_types } = line
    const entry = records.bargainPrices.rows.find(
      (one) => activity_types && isFor(one, line) && holdsNow(records, one, orderType),
    )
    if (!entry) continue
    const { subsidy_type = SubsidyBase.offerPrice, ...terms } = entry.item
    const base = {
      [SubsidyBase.offerPrice]: number(price),
      [SubsidyBase.originalPrice]: number(original_price),
      [SubsidyBase.difference]: number(original_price) - number(price),
    }[subsidy_type]
    const partOf = (payer: 'platform' | 'agent') => {
      const most = number(terms[`${payer}_subsidy_max`])
      const part = base === undefined ? most : yuan((base * number(terms[`${payer}_subsidy`])) / 100)
      return Math.min(part, most || part)
    }
    shares[id] = { platform: partOf('platform'), agent: partOf('agent') }
  }
  return shares
}

/** Goods at the prices that customers pay now, each with the offer that lowered it. */
export function atSpecialPrices(records: Records, orderType: number) {
  const running = records.bargainPrices.rows.filter((entry) => holdsNow(records, entry, orderType))
  return (goods: StoredGoods): StoredGoods => {
    const entries = running.filter((entry) => entry.goods_id === goods.id)
    if (!entries.length) return goods
    const priced = <Priced extends StoredGoods | (GoodsSku & GoodsOffer)>(one: Priced, skuId?: number): Priced => {
      const entry = entries.find(({ sku_id }) => !sku_id || sku_id === skuId)
      if (!entry) return one
      const { item } = entry
      return {
        ...one,
        price: lowered(item, number(one.price)),
        original_price: one.price,
        goods_activity: 1,
        goods_activity_types: item.types,
        goods_activity_discount: number(item.discount),
        goods_activity_crowd: Crowd.everybody,
        portions: Math.min(number(item.max_number) || Infinity, stockOf(records, entry)),
      }
    }
    const sku_list = goods.sku_list?.map((sku) => priced(sku, sku.id))
    if (!sku_list?.length) return priced(goods)
    // Goods with specifications are shown from the lowest price on.
    return { ...priced(goods), price: Math.min(...sku_list.map(({ price }) => number(price))), sku_list }
  }
}

/** Each goods or specification of the list becomes an entry with the activity's rules and its own values. */
function createEntries({ records, input, merchantId }: Call) {
  const { list, week: _, order_limit_types: __, ...rules } = input
  const entries = (many(list) as GoodsActivity['list']).map(({ goods_id, sku_id, ...values }) => {
    const goods = records.goods.get(goods_id)
    if (goods.merchant_id !== merchantId) throw new Refusal('只能选择本店的商品')
    const isSame = (one: Entry) => one.goods_id === goods.id && (!sku_id || !one.sku_id || one.sku_id === sku_id)
    if (records.bargainPrices.rows.some((one) => isRunning(one) && isSame(one)))
      throw new Refusal(`${goods.title}已参加其他商品活动`)
    const sku = goods.sku_list?.find(({ id }) => id === sku_id)
    return {
      goods_id: goods.id,
      sku_id,
      merchant_id: merchantId,
      area_id: records.merchants.get(merchantId).area_id,
      title: goods.title,
      sku: sku?.standard ?? '',
      images: goods.thumb,
      price: (sku ?? goods).price,
      sales: 0,
      m_sales: 0,
      level_id: number(rules.level_id),
      score: 1,
      created_at: now(),
      item: { ...rules, ...values, status: ActivityStatus.running } as BargainPriceRule,
    }
  })
  for (const entry of entries) records.bargainPrices.add(entry)
}

const showEntry = (records: Records, entry: Entry) => ({
  ...entry,
  sales: entry.sales + soldSince(records, entry),
  m_sales: entry.m_sales + soldSince(records, entry, now() - 30 * day),
  merchant: briefMerchant(records, entry.merchant_id),
  area_item: areaItem(records, entry.area_id),
})

/** A time range finds the entries that run at some moment of it. */
function listEntries(call: Call) {
  const { status, keyword, merchant, area_id, start_at, end_at, ...paging } = call.input
  const rows = call.records.bargainPrices.rows
    .filter(
      (one) =>
        inSight(call, one) &&
        one.title.includes(text(keyword)) &&
        (!number(status) || one.item.status === number(status)) &&
        (!number(area_id) || one.area_id === number(area_id)) &&
        one.item.end_at >= number(start_at) &&
        (!number(end_at) || one.item.start_at <= number(end_at)),
    )
    .map((one) => showEntry(call.records, one))
  return page(rows.filter((one) => !text(merchant) || one.merchant?.title.includes(text(merchant))).reverse(), paging)
}

/** The running entries, of which the customer app's home page shows the recommended ones. */
function recommendable(call: Call) {
  const { start_at, end_at, merchant_title, keyword, ...query } = call.input
  const rows = call.records.bargainPrices.rows
    .filter((one) => isRunning(one) && inSight(call, one) && one.title.includes(text(keyword)))
    .filter(({ item }) => item.end_at >= number(start_at) && item.start_at <= (number(end_at) || Infinity))
    .map((one) => showEntry(call.records, one))
  return page(
    rows.filter(({ merchant }) => text(merchant?.title).includes(text(merchant_title))),
    query,
  )
}

const goodsLimit = settings('goodsLimit', { order_limit: 0 }, 'merchant')

export const bargainPrices: Domain = {
  seed,
  forEverybody: {
    'GET merchant/goodsActivity': ({ records, input }) => ({
      disable: !records.bargainPrices.rows.some((one) => one.goods_id === number(input.id) && isRunning(one)),
    }),
    'POST merchant/goodsActivity': ({ own, input }) => {
      const entry = own('bargainPrices', input.id)
      entry.item = { ...(input as unknown as BargainPriceRule), status: entry.item.status }
    },
    'PUT merchant/goodsActivity': createEntries,
    'GET merchant/bargainPrice': listEntries,
    'GET merchant/bargainPriceDetail': ({ readable, records, input }) => ({
      item: showEntry(records, readable('bargainPrices', input.id)),
    }),
    'DELETE merchant/bargainPrice': inQuery(({ own, records, input }) => {
      const chosen = many(input.ids).map((id) => own('bargainPrices', id))
      for (const one of records.bargainPrices.rows.filter(isRunning))
        if (chosen.includes(one) || one.goods_id === number(input.goods_id)) one.item.status = ActivityStatus.revoked
    }),
    'GET merchant/fetchBargainPriceGoodsList': recommendable,
    'GET merchant/goodsLimit': (call) => (goodsLimit.read(call) as { item: unknown }).item,
    'PUT merchant/goodsLimit': goodsLimit.write,
  },
  forAgentsAndPlatform: {
    'PUT merchant/setBannerBargainPriceGoods': change('bargainPrices', 'score'),
  },
}
