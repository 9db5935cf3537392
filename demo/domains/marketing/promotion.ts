import type { Promotion, PromotionBill, PromotionBind } from '@/api/ConfigApi'
import { Flag } from '@/api/codes/flag'
import { PromotionBillType, PromotionProduct } from '@/api/codes/promotion'
import { RakeScope } from '@/api/codes/reach'
import {
  Dice,
  inTimeOrder,
  many,
  now,
  number,
  page,
  Refusal,
  Table,
  yuan,
  type Call,
  type Domain,
  type Fields,
} from '../../kit'
import type { Records } from '../../platform'
import { book, briefMerchant, merchantOf } from '../merchants/merchantRecords'
import { areaOperatingAccountOf, move, operatingAccountOf } from '../system/abilities'
import { ownerOf } from '../members/memberRecords'

type BillRow = Omit<PromotionBill, 'merchant' | 'member'> & {
  merchant_id: number
  area_id: number
  uid: number
  promotion_type: number
}
declare module '../../platform' {
  interface Records {
    promotions: Table<Omit<Promotion, 'bind_item'>>
    promotionBinds: Table<PromotionBind & { merchant_id: number; promotion_type: number }>
    /** What a shop bids for tomorrow, and what it holds today's place with; the id is the shop's. */
    promotionBids: Table<{ id: number; bid: number; won: number }>
    promotionBills: Table<BillRow>
  }
}

const products = [
  {
    types: PromotionProduct.showcase,
    title: '钻石展位',
    desc: '在首页与列表顶部展示店铺广告，按点击与下单计费',
    click_balance: 0.3,
    order_balance: 1,
  },
  {
    types: PromotionProduct.recommendation,
    title: '斗金计划',
    desc: '让附近的顾客更容易看到店铺，按点击与下单计费',
    click_balance: 0.2,
    order_balance: 0.8,
  },
  {
    types: PromotionProduct.bidding,
    title: '竞争排名',
    desc: '每日竞价，价高者次日排在商户列表前列',
    start_price: 10,
    add_price_min: 1,
    values: { merchant_num: 5, end_time: 22, interval: 0, top_num: 2 },
  },
  { types: PromotionProduct.newShop, title: '新店扶持', desc: '新店开业首月，在商户列表中获得额外曝光' },
]

const bidOf = (records: Records, id: number) =>
  records.promotionBids.find(id) ?? records.promotionBids.add({ id, bid: 0, won: 0 })

export function bill(
  records: Records,
  merchant_id: number,
  amount: number,
  entry: Pick<BillRow, 'types' | 'promotion_type'> & Partial<BillRow>,
) {
  const account = operatingAccountOf(records, merchant_id)
  move(records, account, amount, entry.remark || (amount > 0 ? '商户余额转入' : '付费推广'), entry.created_at)
  records.promotionBills.add({
    created_at: now(),
    is_log: Flag.off,
    remark: '',
    uid: 0,
    ...entry,
    merchant_id,
    area_id: records.merchants.find(merchant_id)?.area_id ?? 0,
    balance: amount,
    after_balance: account.balance,
  })
}

/** An area's own product, else the platform's. */
const offered = (records: Records, areaId: number) =>
  products.map(
    ({ types }) =>
      records.promotions.rows.find((one) => one.types === types && one.area_id === areaId) ??
      records.promotions.rows.find((one) => one.types === types && !one.area_id)!,
  )

const bindOf = ({ records, merchantId }: Call, types: number) =>
  records.promotionBinds.rows.find((one) => one.merchant_id === merchantId && one.promotion_type === types)
const ranking = (records: Records, areaId: number, by: 'bid' | 'won') =>
  records.promotionBids.rows
    .filter((one) => one[by] > 0 && (!areaId || records.merchants.find(one.id)?.area_id === areaId))
    .sort((a, b) => b[by] - a[by])
    .slice(0, offered(records, areaId)[2]!.values?.merchant_num)
    .map((one) => ({ merchant_id: one.id, merchant: briefMerchant(records, one.id), balance: one[by] }))

function ownBooking({ records, merchantId }: Call, id: unknown) {
  const booking = records.promotionBinds.get(id)
  if (booking.merchant_id !== merchantId) throw new Refusal('记录不存在')
  return booking
}

/** Bills of orders get their orders, and the list gets its rarer rows. */
function completeBills(records: Records) {
  const { promotionBills: bills, orders } = records
  for (const row of bills.rows.filter(
    ({ types }) => types === PromotionBillType.showcaseOrder || types === PromotionBillType.recommendationOrder,
  )) {
    const order = orders.rows.find((one) => one.merchant_id === row.merchant_id && one.order_time >= row.created_at)
    if (order) Object.assign(row, { is_order: Flag.on, order_id: order.id, remark: `订单 ${order.order_number}` })
    if (order && row.id % 3 === 0) row.is_log = Flag.on
  }
  const ofDeletedShop = {
    merchant_id: 9999,
    area_id: 0,
    uid: 0,
    promotion_type: PromotionProduct.bidding,
    created_at: now() - 300,
    after_balance: 0,
    remark: '',
  }
  bills.add({ ...ofDeletedShop, types: PromotionBillType.transfer, balance: 15 })
  bills.add({ ...ofDeletedShop, types: PromotionBillType.bid, balance: -15 })
  bills.add({ ...ofDeletedShop, types: PromotionBillType.bidReturned, balance: 15, remark: '未竞得排名' })
  inTimeOrder(bills, 'merchant_id')
}

export const promotion: Domain = {
  seed(records) {
    const dice = new Dice(17)
    const product = (area_id: number) => (one: (typeof products)[number]) => ({
      ...one,
      area_id,
      status: 1,
      platform_rake: 20,
      article: 0,
    })
    records.promotions = new Table<Omit<Promotion, 'bind_item'>>([
      ...products.map(product(0)),
      ...products.slice(0, 3).map(product(1)),
    ])
    records.promotionBinds = new Table()
    records.promotionBids = new Table()
    records.promotionBills = new Table()
    const priced = [PromotionProduct.showcase, PromotionProduct.recommendation]
    const shops = records.merchants.rows.filter((shop) => shop.id % 3 !== 0).slice(0, 12)
    for (const { id } of shops)
      for (const promotion_type of id <= 2 ? priced : [dice.of(priced)]) {
        records.promotionBinds.add({
          merchant_id: id,
          promotion_type,
          status: 1,
          day_balance: 30,
          is_week: Flag.off,
          week_list: [],
          is_period: Flag.off,
          period_at: [],
        })
      }
    for (const { id } of shops)
      bill(records, id, 200, { types: PromotionBillType.transfer, promotion_type: 0, created_at: now() - 21 * 86400 })
    for (let hour = 20 * 24; hour > 0; hour -= 2) {
      const booking = dice.of(records.promotionBinds.rows)
      const uid = dice.whole(1, records.members.rows.length)
      const at = { created_at: now() - hour * 3600 + dice.whole(0, 3000), promotion_type: booking.promotion_type, uid }
      const isShowcase = booking.promotion_type === PromotionProduct.showcase
      const { click_balance = 0, order_balance = 0 } = products[booking.promotion_type - 1]!
      bill(records, booking.merchant_id, -click_balance, {
        ...at,
        types: isShowcase ? PromotionBillType.showcaseClick : PromotionBillType.recommendationClick,
      })
      if (dice.chance(0.2))
        bill(records, booking.merchant_id, -order_balance, {
          ...at,
          created_at: at.created_at + 400,
          types: isShowcase ? PromotionBillType.showcaseOrder : PromotionBillType.recommendationOrder,
        })
    }
    for (const { id } of shops.slice(2, 8)) {
      const bid = dice.whole(12, 40)
      Object.assign(bidOf(records, id), { bid, won: id % 2 ? dice.whole(12, 40) : 0 })
      bill(records, id, -bid, {
        types: PromotionBillType.bid,
        promotion_type: PromotionProduct.bidding,
        created_at: now() - dice.whole(600, 9000),
      })
    }
    completeBills(records)
    inTimeOrder(records.abilityLogs, 'account_id')
  },
  forEverybody: {
    'GET config/promotionList': ({ records, input, areaId }) => ({
      list: offered(records, number(input.area_id) || areaId),
    }),
    'GET config/promotionByMerchant': (call) => ({
      list: offered(call.records, merchantOf(call, call.merchantId).area_id)
        .filter((one) => one.status === Flag.on)
        .map((one) => ({ ...one, bind_item: bindOf(call, one.types) })),
    }),
    'POST config/promotionBind': (call) => {
      const promotion_type = number(call.input.promotion_type)
      if (!bindOf(call, promotion_type))
        call.records.promotionBinds.add({
          merchant_id: merchantOf(call, call.merchantId).id,
          promotion_type,
          status: 1,
          day_balance: 0,
          is_week: Flag.off,
          week_list: [],
          is_period: Flag.off,
          period_at: [],
        })
    },
    'PUT config/promotionBind': (call) => {
      // The prices that come with it are the platform's to set.
      const { id, day_balance, is_week, week_list, is_period, period_at } = call.input.item as Fields
      Object.assign(ownBooking(call, id), { day_balance, is_week, week_list, is_period, period_at })
    },
    'PUT config/promotionBindStatus': (call) => {
      ownBooking(call, call.input.id).status = number(call.input.status)
    },
    'GET config/promotionMerchant': (call) => {
      const { balance } =
        call.areaId && !call.merchantId
          ? areaOperatingAccountOf(call.records, call.areaId)
          : operatingAccountOf(call.records, merchantOf(call, call.merchantId).id)
      return { item: { balance } }
    },
    'POST config/rechargePromotionMerchant': (call) => {
      const { id } = merchantOf(call, call.merchantId)
      const amount = yuan(number(call.input.balance))
      if (amount < 0)
        bill(call.records, id, amount, { types: PromotionBillType.transfer, promotion_type: 0, remark: '转回商户余额' })
      book(call.records, id, -amount, { types: 7, remark: amount > 0 ? '转入推广账户' : '推广账户转回' })
      if (amount > 0) bill(call.records, id, amount, { types: PromotionBillType.transfer, promotion_type: 0 })
    },
    'GET config/promotionMerchantLogFilter': (call) => {
      const { records, merchantId, areaId, source, account } = call
      const { is_all, keyword, ...query } = call.input
      const isPlatformOnly = source === 'SYS' && !merchantId && !number(is_all) && !number(query.area_id)
      const isNamed = (id: number) =>
        !keyword || id === number(keyword) || records.merchants.find(id)?.title.includes(String(keyword))
      const rows = records.promotionBills.rows.filter(
        (row) =>
          (merchantId ? row.merchant_id === merchantId : !areaId || row.area_id === areaId) &&
          (source !== 'AGENT' || account.area_ids.includes(row.area_id)) &&
          (!isPlatformOnly || !row.area_id) &&
          isNamed(row.merchant_id),
      )
      return page(
        rows.reverse().map((row) => ({
          ...row,
          merchant: briefMerchant(records, row.merchant_id),
          member: ownerOf(records, row.uid),
        })),
        query,
      )
    },
    'GET config/promotionStatisticsCount': ({ records, input, merchantId }) => ({
      balance: yuan(
        records.promotionBills.rows
          .filter(
            (row) =>
              row.types !== PromotionBillType.transfer &&
              row.created_at >= number(input.start_at) &&
              row.created_at <= number(input.end_at) &&
              (!merchantId || row.merchant_id === merchantId),
          )
          .reduce((sum, row) => sum + number(row.balance), 0),
      ),
    }),
    'GET config/competeMerchant': (call) => ({
      tomorrow_balance: bidOf(call.records, merchantOf(call, call.merchantId).id).bid,
    }),
    'PUT config/competeBalance': (call) => {
      const { id, area_id } = merchantOf(call, call.merchantId)
      const product = offered(call.records, area_id)[2]!
      const price = number(call.input.balance)
      const held = bidOf(call.records, id)
      if (new Date().getHours() >= (product.values?.end_time ?? 22)) throw new Refusal('今日竞价已结束')
      if (!(price > 0) || price < number(held.bid ? product.add_price_min : product.start_price))
        throw new Refusal('出价过低')
      bill(call.records, id, -price, { types: PromotionBillType.bid, promotion_type: PromotionProduct.bidding })
      held.bid = yuan(held.bid + price)
    },
    'GET config/competeMerchantList': (call) => {
      const areaId = call.merchantId ? merchantOf(call, call.merchantId).area_id : call.areaId
      return { list: ranking(call.records, areaId, call.input.analysis_at ? 'won' : 'bid') }
    },
  },
  forAgentsAndPlatform: {
    'POST config/promotion': ({ platform, records, input, areaId }) => {
      const types = number(input.promotion_type)
      if (records.promotions.rows.some((one) => one.types === types && one.area_id === areaId))
        throw new Refusal('该产品已开通')
      const { id: _, ...standard } = offered(records, 0)[types - 1] ?? {}
      const batch = platform.settings.get(`recommend:${types}`)
      records.promotions.add({
        ...structuredClone(standard as Omit<Promotion, 'bind_item' | 'id'>),
        ...(batch?.is_default === Flag.on && { platform_rake: number(batch.platform_rake) }),
        area_id: areaId,
      })
    },
    'PUT config/promotion': ({ own, input }) => {
      Object.assign(own('promotions', input.id), input)
    },
    'GET config/recommendConfig': ({ platform, input }) => ({
      item: {
        promotion_type: number(input.promotion_type),
        platform_rake: 20,
        select: RakeScope.all,
        is_default: Flag.off,
        ...platform.settings.get(`recommend:${String(input.promotion_type)}`),
      },
    }),
  },
  forPlatform: {
    'PUT config/recommendConfig': ({ platform, records, input }) => {
      if (number(input.is_default) === Flag.on)
        platform.settings.set(`recommend:${String(input.promotion_type)}`, input)
      const isReached = ({ area_id }: { area_id: number }) =>
        number(input.select) === RakeScope.areas
          ? many(input.area_ids).includes(area_id)
          : number(input.select) === RakeScope.all && area_id > 0
      for (const one of records.promotions.rows)
        if (one.types === number(input.promotion_type) && isReached(one))
          one.platform_rake = number(input.platform_rake)
    },
  },
}
