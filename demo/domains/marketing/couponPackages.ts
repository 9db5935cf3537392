import type { CouponPackage, CouponPackageLog } from '@/api/MarketingApi'
import { Flag } from '@/api/codes/flag'
import {
  ActivityStatus,
  ActivityType,
  LimitPeriod,
  PackageSaleStatus,
  PacketOrigin,
  StockKind,
} from '@/api/codes/marketing'
import { PayType } from '@/api/codes/money'
import {
  change,
  many,
  now,
  number,
  page,
  Refusal,
  Table,
  text,
  yuan,
  type Call,
  type Dice,
  type Domain,
  type Fields,
} from '../../kit'
import { isOthers } from '../../rights'
import type { Records } from '../../platform'
import { briefMerchant } from '../merchants/merchantRecords'
import { inSight, person, showActivity } from './marketing'
import { issue, withoutZeros, type Holder } from './redPackets'

type PackageRow = Omit<CouponPackage, 'id' | 'merchant_id'> & { id: number; merchant_id: number; area_id: number }
type PurchaseRow = Omit<CouponPackageLog, 'member' | 'combo' | 'merchant'> & Holder & { combo_id: number }

declare module '../../platform' {
  interface Records {
    couponPackages: Table<PackageRow>
    couponPackageLogs: Table<PurchaseRow>
  }
}

const day = 86400
const givenByPlatform = 5

function seedPackages(records: Records) {
  const packetOf = (types: number, shop = 0) =>
    records.activities.rows.find(
      (one) => one.types === types && one.merchant_id === shop && one.status === ActivityStatus.running,
    )!.id
  const terms = {
    thumb: 'assets/activity/coupon.png',
    old_price: 30,
    new_user_price: 7.9,
    vip_price: 8.9,
    inventory: 500,
    inventory_types: StockKind.daily,
    limit_type: LimitPeriod.day,
    limit_times: 1,
    is_vip: Flag.off,
    status: 1,
    use_time: 30,
    start_at: now() - 15 * day,
    end_at: now() + 45 * day,
    is_week: Flag.off,
    week_list: [],
    is_period: Flag.off,
    period_at: [{ s: '00:00', e: '23:59' }],
    types: 4,
    is_platform: 1,
    merchant_id: 0,
    area_id: 0,
  }
  const platforms = (num: number) => ({ id: packetOf(ActivityType.redPacket), num })
  const shops = {
    is_platform: 0,
    merchant_id: 1,
    area_id: 1,
    list: [{ id: packetOf(ActivityType.redPacket, 1), num: 10 }],
  }
  records.couponPackages = new Table<PackageRow>([
    {
      ...terms,
      title: '超值外卖券包',
      desc: '内含六张外卖红包，天天可用',
      pay_price: 9.9,
      list: [platforms(4), { id: packetOf(ActivityType.firstOrderPacket), num: 2 }],
    },
    { ...terms, ...shops, title: '牛肉面月卡', desc: '本店红包十张', pay_price: 19.9 },
    {
      ...terms,
      title: '工作日午餐券包',
      desc: '',
      pay_price: 6.9,
      list: [platforms(3)],
      is_week: Flag.on,
      week_list: [1, 2, 3, 4, 5],
      area_id: 1,
    },
    { ...terms, title: '国庆畅吃券包', desc: '假期限定', pay_price: 12.9, list: [platforms(7)], status: Flag.off },
    { ...terms, ...shops, title: '开业尝鲜卡', desc: '', pay_price: 5.9, status: Flag.off },
  ])
}

/** Some purchases are not simply paid: by their place in each run of twenty. */
const oddPurchases: Record<number, Partial<PurchaseRow>> = {
  2: { status: PackageSaleStatus.paying, pay_at: 0, pay_types: PayType.none },
  5: { status: PackageSaleStatus.cancelled, pay_at: 0, pay_types: PayType.none },
  8: { status: PackageSaleStatus.toConfirm, pay_at: 0 },
  11: { status: PackageSaleStatus.disabled },
  12: { status: PackageSaleStatus.refunded },
  15: { status: PackageSaleStatus.refunded },
  17: { pay_types: givenByPlatform, pay_price: 0, pay_at: 0, pay_number: '' },
  18: { pay_types: PayType.none, pay_price: 0, pay_at: 0, pay_number: '' },
}

function seed(records: Records, dice: Dice) {
  seedPackages(records)
  records.couponPackageLogs = new Table()
  const count = 80
  for (let index = 0; index < count; index++) {
    const created_at = now() - (count - index) * 6 * 3600
    const member = records.members.get(dice.whole(1, records.members.rows.length))
    const combo = records.couponPackages.get([2, 1, 3, 1][index % 4])
    records.couponPackageLogs.add({
      uid: member.id,
      area_id: member.area_id,
      merchant_id: combo.merchant_id,
      combo_id: combo.id,
      order_number: index % 6 ? '' : records.orders.rows[index]!.order_number,
      pay_id: 70000 + index,
      pay_number: `QB${created_at}${String(index).padStart(4, '0')}`,
      pay_types: dice.of([PayType.wechat, PayType.wechat, PayType.alipay, PayType.balance]),
      pay_price: combo.pay_price,
      created_at,
      pay_at: created_at + 20,
      end_at: created_at + 30 * day,
      status: PackageSaleStatus.paid,
      ...oddPurchases[index % 20],
    })
  }
}

const withPackets = (records: Records, combo: PackageRow) => ({
  ...combo,
  list: combo.list.map(({ id, num }) => {
    const red = records.activities.find(id)
    return { id, num, red: red && showActivity(records, red) }
  }),
})

function packageList(call: Call) {
  const { ids, is_sys: _, is_platform, types: __, area_id, status, ...query } = call.input
  const chosen = many(ids).map(number)
  const { couponPackages } = call.records
  // Those asked for by id come in the order asked: editors take it over.
  const rows = chosen.length
    ? chosen.flatMap((id) => couponPackages.find(id) ?? [])
    : couponPackages.rows
        .filter(
          (one) =>
            inSight(call, one) && (text(is_platform) === '' || (number(is_platform) === Flag.on) === !one.merchant_id),
        )
        .reverse()
  return page(
    rows.map((one) => withPackets(call.records, one)),
    chosen.length ? query : { ...query, ...withoutZeros({ area_id, status }) },
  )
}

const isOwnSale = (call: Call, sale: PurchaseRow) => inSight(call, sale) && !isOthers(call, sale)

/** Purchases with who bought what; the list and the totals agree on them. */
function purchases(call: Call, paging: Fields = {}) {
  const { records, input } = call
  const { is_platform: _, is_sum: __, mobile, merchant_title, area_id, status, ...query } = input
  const rows = records.couponPackageLogs.rows
    .filter((one) => isOwnSale(call, one))
    .reverse()
    .map(({ combo_id, merchant_id, ...row }) => {
      const combo = records.couponPackages.find(combo_id)
      return {
        ...row,
        member: person(records, row.uid),
        combo: combo && { id: combo.id, title: combo.title, thumb: combo.thumb },
        merchant: briefMerchant(records, merchant_id),
      }
    })
    .filter(({ member }) => text(member?.mobile).includes(text(mobile)))
    .filter(({ merchant }) => text(merchant?.title).includes(text(merchant_title)))
  return page(rows, { ...query, ...withoutZeros({ area_id, status }), ...paging })
}

export const couponPackages: Domain = {
  seed,
  forEverybody: {
    'GET merchant/redComboList': packageList,
    'GET merchant/redCombo': ({ readable, records, input }) => ({
      item: withPackets(records, readable('couponPackages', input.id)),
    }),
    'PUT merchant/redCombo': ({ own, records, input, merchantId, areaId }) => {
      const { id, ...combo } = (input.item ?? {}) as unknown as CouponPackage
      if (!text(combo.title)) throw new Refusal('请输入活动名称')
      const list = (many(combo.list) as Fields[]).map((one) => ({ id: number(one.id), num: number(one.num) }))
      const owner = { merchant_id: merchantId, is_platform: merchantId ? 0 : 1, area_id: areaId, types: 4 }
      if (id) Object.assign(own('couponPackages', id), combo, { list })
      else records.couponPackages.add({ ...combo, list, ...owner })
    },
    'PUT merchant/redComboStatus': ({ own, input }) => {
      const { id, status } = (input.item ?? input) as Fields
      own('couponPackages', id).status = number(status)
    },
    'PUT merchant/redComboByAdmin': ({ readable, records, input }) => {
      const combo = readable('couponPackages', input.id)
      const member = records.members.get(input.uid)
      if (combo.status !== Flag.on) throw new Refusal('券包已禁用，无法发放')
      records.couponPackageLogs.add({
        uid: member.id,
        area_id: member.area_id,
        merchant_id: combo.merchant_id,
        combo_id: combo.id,
        order_number: '',
        pay_number: '',
        pay_id: 70000 + records.couponPackageLogs.rows.length,
        pay_price: 0,
        pay_types: givenByPlatform,
        pay_at: 0,
        created_at: now(),
        end_at: now() + combo.use_time * day,
        status: PackageSaleStatus.paid,
      })
      for (const { id, num } of combo.list)
        for (let count = 0; count < num; count++)
          issue(records, records.activities.get(id), member.id, { sys_type: PacketOrigin.package })
    },
    'GET merchant/redComboLogList': (call) => purchases(call),
    'GET merchant/redComboLogStatistic': (call) => {
      const paid = purchases(call, { all: 1, status: PackageSaleStatus.paid }).items.filter(
        (one) => one.pay_types !== givenByPlatform,
      )
      return { num: paid.length, price: yuan(paid.reduce((sum, one) => sum + number(one.pay_price), 0)) }
    },
    'PUT merchant/redComboLogStatus': change('couponPackageLogs', 'status'),
    'POST order/refundPayment': (call) => {
      const { records, input } = call
      const sale = records.couponPackageLogs.rows.find((one) => one.pay_id === number(input.id) && isOwnSale(call, one))
      if (!sale || sale.status === PackageSaleStatus.refunded) throw new Refusal('该笔支付无法退款')
      sale.status = PackageSaleStatus.refunded
    },
  },
}
