import type { VipActivity, VipOrder } from '@/api/MarketingApi'
import { Flag } from '@/api/codes/flag'
import { ActivityStatus, ActivityType, VipSaleStatus } from '@/api/codes/marketing'
import { PayType } from '@/api/codes/money'
import {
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
import type { Records } from '../../platform'
import { payRecharge } from '../finance/payments'
import { visible } from '../orders/orderRecords'
import { areaItem, person, read, write } from './marketing'
import { withoutZeros, type Holder } from './redPackets'

type VipRow = Omit<VipActivity, 'id'> & { id: number; area_id: number }
/** `is_add` marks an add-on pack, which isn't the membership itself. */
type PurchaseRow = Omit<VipOrder, 'member' | 'area'> & Holder & { is_add: number }

declare module '../../platform' {
  interface Records {
    vips: Table<VipRow>
    vipOrders: Table<PurchaseRow>
  }
}

const day = 86400

/** Packs without an id get the next ones of the platform. */
function withPackIds(records: Records, packs: VipActivity['add_items']) {
  let lastId = Math.max(0, ...records.vips.rows.flatMap((vip) => vip.add_items?.map(({ id }) => id ?? 0) ?? []))
  return packs?.map((pack) => ({ ...pack, id: pack.id || ++lastId }))
}

function seedSettings(records: Records) {
  const packetOf = (types: number) =>
    records.activities.rows.find((one) => one.types === types && one.status === ActivityStatus.running)!
  const memberPacket = packetOf(ActivityType.memberPacket)
  const terms = {
    pay_price: 15,
    new_user_price: 9.9,
    first_price: 12,
    old_price: 15,
    order_activity_id: memberPacket.id,
    order_activity_num: 6,
    delivery_activity_id: packetOf(ActivityType.memberDeliveryPacket).id,
    delivery_activity_num: 4,
    use_time: 31,
    status: 1,
    limit_times: 0,
  }
  const localPacketId = (types: number) =>
    records.activities.rows.find((one) => one.types === types && one.area_id === 1)!.id
  const pack = {
    id: 1,
    title: '会员红包加量包',
    add_activity_id: memberPacket.id,
    add_activity: { id: memberPacket.id, values: { ...memberPacket.values } },
    add_activity_num: 5,
    fixed_money: number(memberPacket.values.fixed_money),
    add_num_limit: 2,
    pay_price: 30,
    add_price: 12,
    platform_subsidy: 60,
    agent_subsidy: 20,
  }
  records.vips = new Table<VipRow>([
    { ...terms, area_id: 0, title: 'Lumaro超级会员', platform_percent: 100, is_all: Flag.on, add_items: [pack] },
    {
      ...terms,
      area_id: 1,
      title: '本地超级会员',
      pay_price: 12,
      old_price: 12,
      order_activity_id: localPacketId(ActivityType.memberPacket),
      delivery_activity_id: localPacketId(ActivityType.memberDeliveryPacket),
      platform_percent: 40,
      is_all: Flag.off,
    },
  ])
}

function seed(records: Records, dice: Dice) {
  seedSettings(records)
  records.vipOrders = new Table()
  const { paid, paying, cancelled, refunded } = VipSaleStatus
  const count = 90
  for (let index = 0; index < count; index++) {
    const created_at = now() - (count - index) * 5 * 3600
    const member = records.members.get(dice.whole(1, records.members.rows.length))
    const order = index % 5 === 4 ? records.orders.rows[index] : undefined
    const isGiven = index % 13 === 12
    const isPack = index % 3 === 1
    records.vipOrders.add({
      uid: member.id,
      area_id: member.area_id,
      merchant_id: 0,
      is_add: isPack ? Flag.on : Flag.off,
      is_platform: isGiven ? Flag.on : Flag.off,
      pay_id: 80000 + index,
      pay_number: isGiven ? '' : `VIP${created_at}${index}`,
      pay_types: isGiven ? PayType.none : dice.of([PayType.wechat, PayType.wechat, PayType.alipay, PayType.balance]),
      pay_price: isGiven ? 0 : isPack ? 12 : dice.of([15, 15, 9.9]),
      order_number: order?.order_number ?? '',
      ...(order && { order_id: order.id }),
      status: isGiven ? paid : ([paying, paid, cancelled, paid, refunded][index % 14] ?? paid),
      created_at,
      end_at: created_at + 31 * day,
    })
  }
}

const scopeOf = ({ input, areaId }: Call) => number(input.area_id) || areaId

function purchases(call: Call, more: Fields = {}) {
  const { is_sum: _, mobile, name, ...query } = call.input
  const { is_platform, is_add, area_id, status, pay_types } = query
  const rows = call.records.vipOrders.rows
    .filter((one) => visible({ ...call, merchantId: 0 }, one))
    .reverse()
    .map((one) => ({ ...one, member: person(call.records, one.uid), area: areaItem(call.records, one.area_id) }))
    .filter(({ member }) => text(member?.mobile).includes(text(mobile)))
    .filter(({ member }) => text(member?.user_name).includes(text(name)))
  return page(rows, { ...query, ...withoutZeros({ is_platform, is_add, area_id, status, pay_types }), ...more })
}

function sales(call: Call) {
  const { items } = purchases(call, { all: 1, status: VipSaleStatus.paid })
  const percentOf = (area: number) =>
    call.records.vips.rows.find((one) => one.area_id === area)?.platform_percent ?? 100
  const vip_price = yuan(items.reduce((sum, sale) => sum + number(sale.pay_price), 0))
  const platform_price = yuan(
    items.reduce((sum, sale) => sum + (number(sale.pay_price) * percentOf(sale.area_id)) / 100, 0),
  )
  return { vip_num: items.length, vip_price, platform_price, agent_price: yuan(vip_price - platform_price) }
}

/** Every other pending payment has arrived in the meantime. */
function checkPayment(records: Records, payNumber: unknown) {
  const sale = records.vipOrders.rows.find((one) => one.pay_number && one.pay_number === payNumber)
  if (!sale) return payRecharge(records, payNumber)
  if (sale.status === VipSaleStatus.paying && Math.floor(sale.id / 14) % 2 === 0) sale.status = VipSaleStatus.paid
  return sale.status === VipSaleStatus.paid
}

export const superMembers: Domain = {
  seed,
  forEverybody: {
    'GET merchant/vipOrderMerchant': ({ readable, records, input, merchantId }) => ({
      vip_item: records.activities.rows.find(
        (one) => one.types === ActivityType.memberPacket && one.status === ActivityStatus.running,
      ),
      item: number(input.id)
        ? readable('activities', input.id)
        : records.activities.rows.find(
            (one) =>
              one.types === ActivityType.memberUpgradePacket &&
              one.merchant_id === merchantId &&
              one.status === ActivityStatus.running,
          ),
    }),
    'PUT merchant/vipOrderMerchant': write(ActivityType.memberUpgradePacket),
    'GET merchant/checkIsPay': ({ records, input }) => ({ is_pay: checkPayment(records, input.pay_number) }),
  },
  forAgentsAndPlatform: {
    'GET merchant/vip': (call) => {
      const vip = call.records.vips.rows.find((one) => one.area_id === scopeOf(call))
      return { item: vip ? { ...vip, order_activity: call.records.activities.find(vip.order_activity_id) } : null }
    },
    'POST merchant/vip': (call) => {
      const { id: _, ...vip } = (call.input.item ?? {}) as unknown as VipActivity
      const add_items = withPackIds(call.records, vip.add_items)
      const area_id = number(vip.area_id) || scopeOf(call)
      const stored = call.records.vips.rows.find((one) => one.area_id === area_id)
      if (stored) Object.assign(stored, vip, { area_id, add_items })
      else call.records.vips.add({ ...vip, area_id, add_items })
    },
    'GET merchant/vipOrderPlatform': read(ActivityType.memberPacket),
    'PUT merchant/vipOrderPlatform': write(ActivityType.memberPacket),
    'GET merchant/vipDeliveryPlatform': read(ActivityType.memberDeliveryPacket),
    'PUT merchant/vipDeliveryPlatform': write(ActivityType.memberDeliveryPacket),
    'GET merchant/vipOrderList': (call) => purchases(call),
    'GET merchant/fetchVipOrderStatistic': sales,
    // The purchase keeps its state: only the membership stops or resumes.
    'POST merchant/banVip': ({ own, records, input }) => {
      const sale = own('vipOrders', input.id)
      const restores = number(input.is_restore) === Flag.on
      sale.end_at = restores ? sale.created_at + 31 * day : now()
      Object.assign(records.members.get(sale.uid), { is_vip: restores ? Flag.on : Flag.off, vip_end_at: sale.end_at })
    },
    'PUT merchant/addMerchantVip': ({ own, records, input }) => {
      const vip = own('vips', input.id)
      const member = records.members.get(input.uid)
      const end_at = Math.max(now(), number(member.vip_end_at)) + (number(vip.use_time) || 30) * day
      Object.assign(member, { is_vip: Flag.on, vip_end_at: end_at })
      records.vipOrders.add({
        uid: member.id,
        area_id: member.area_id,
        merchant_id: 0,
        is_add: Flag.off,
        is_platform: Flag.on,
        pay_id: 80000 + records.vipOrders.rows.length,
        pay_number: '',
        pay_types: PayType.none,
        pay_price: 0,
        order_number: '',
        status: VipSaleStatus.paid,
        created_at: now(),
        end_at,
      })
    },
    'GET order/refundVip': ({ records, input }) => {
      const sale = records.vipOrders.rows.find(
        (one) => one.pay_id === number(input.id) && one.pay_number === text(input.pay_number),
      )
      if (sale?.status !== VipSaleStatus.paid) throw new Refusal('该笔支付无法退款')
      sale.status = VipSaleStatus.refunded
    },
  },
}
