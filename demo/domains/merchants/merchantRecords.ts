import type {
  Merchant,
  MerchantAccount,
  MerchantAccountConfig,
  MerchantDeliveryLog,
  MerchantLog,
  MerchantRecharge,
  MerchantTag,
  MerchantType,
  MerchantWithdrawal,
} from '@/api/MerchantApi'
import type { DeliveryZone } from '@/api/DeliveryApi'
import { DeliveryFeeType } from '@/api/codes/delivery'
import { Flag } from '@/api/codes/flag'
import { MerchantAccountStatus } from '@/api/codes/merchant'
import { RakeBase, ShopRakeMethod } from '@/api/codes/money'
import { DeliveryMethod } from '@/api/codes/order'
import { now, number, Refusal, yuan, type Call, type Table } from '../../kit'
import type { Records } from '../../platform'
import { findMerchant, isOwnShop } from '../../rights'
import { cashOf, paymentsOf } from '../orders/orderPayments'
import type { OrderRow } from '../orders/orderRecords'

type OfMerchant<Row> = Row & { merchant_id: number }
/** An account's amounts are numbers here; its commission stands in the settings. */
export type StoredAccount = Pick<MerchantAccount, 'id' | 'merchant_id' | 'status'> & {
  balance: number
  frozen_balance: number
  delivery_balance: number
  clerk_id: number
  created_at: number
  wx_balance?: { available_amount: number; pending_amount: number }
  tt_balance?: { available_amount: number; online_balance: number }
}

declare module '../../platform' {
  interface Records {
    merchantTypes: Table<MerchantType>
    merchantTags: Table<MerchantTag>
    merchants: Table<Merchant>
    /** Shops that asked to join and aren't in service yet. */
    applicants: Table<Merchant>
    removedMerchants: Table<Merchant>
    merchantAccounts: Table<StoredAccount>
    /** By the shop's id. */
    merchantConfigs: Table<MerchantAccountConfig & { area_list: DeliveryZone[] }>
    merchantLogs: Table<OfMerchant<MerchantLog> & { order_at: number }>
    merchantDeliveryLogs: Table<OfMerchant<MerchantDeliveryLog>>
    merchantWithdrawals: Table<
      OfMerchant<MerchantWithdrawal> & { /** Taken from money at a provider. */ isHeld?: boolean }
    >
    merchantRecharges: Table<OfMerchant<MerchantRecharge>>
  }
}

/** An agent's lists hold only what belongs to the shops of his areas. */
export function inAgentsAreas(call: Call, merchantId: unknown) {
  const merchant = findMerchant(call.records, merchantId)
  return call.source !== 'AGENT' || Boolean(merchant && isOwnShop(call, merchant))
}

/** The shop that a request is about: the one it names, or the one in which its sender works. */
export function merchantOf(call: Call, id: unknown = call.input.id): Merchant {
  const merchant = findMerchant(call.records, number(id) || call.merchantId)
  if (!merchant) throw new Refusal('商户不存在')
  if (!isOwnShop(call, merchant)) throw new Refusal('无权操作此商户')
  return merchant
}

/** A shop with what belongs to it. */
export function showMerchant(records: Records, merchant: Merchant): Merchant {
  const typeOf = (id = 0) => {
    const type = records.merchantTypes.find(id)
    return type && { ...type, p_item: { id: type.pid } }
  }
  return {
    ...merchant,
    area: areaOf(records, merchant.area_id),
    first_type: typeOf(merchant.first_type_id),
    second_type: typeOf(merchant.second_type_id),
    tag: merchant.tag_id ? records.merchantTags.find(merchant.tag_id) : undefined,
  }
}

export function areaOf(records: Records, id: number) {
  const area = records.areas.find(id)
  return area && { id, title: area.title, thumb: area.thumb }
}

export function briefMerchant(records: Records, id: number) {
  const merchant = findMerchant(records, id)
  return merchant && { id, title: merchant.title, thumb: merchant.thumb, mobile: merchant.mobile }
}

export const isOfType = (merchant: Merchant, ...types: unknown[]) => {
  const wanted = types.map(number).filter(Boolean)
  return (
    !wanted.length ||
    [merchant.first_type, merchant.second_type].some(
      (type) => type && (wanted.includes(type.id) || wanted.includes(type.pid)),
    )
  )
}

/** The streets near a shop, and those further out, where delivery costs more. */
function zonesAround({ id, lng, lat }: Merchant): DeliveryZone[] {
  const block = (east: number, wide: number) =>
    [
      [-wide, -0.005],
      [wide, -0.0055],
      [wide * 1.1, 0.005],
      [-wide * 0.9, 0.0058],
    ].map(([x, y]) => ({ lng: lng + east + x!, lat: lat + y! }))
  const usual = {
    delivery_type: DeliveryFeeType.fixed,
    merchant_mul_delivery_fee: 0,
    free_status: Flag.off,
    free_delivery_fee: 0,
    effect_time: [0, 24] as [number, number],
  }
  return [
    { ...usual, id: id * 10 + 1, title: '附近', area: block(0, 0.006), deliver_fee: 3, start_fee: 15, sort: 1 },
    { ...usual, id: id * 10 + 2, title: '远一些', area: block(0.0135, 0.006), deliver_fee: 6, start_fee: 30, sort: 0 },
  ]
}

/** Of takeout orders in percent; the other kinds of order name their method. New shops begin with them. */
export const usualCommissions = {
  rake_percent: 8,
  rake_percent_types: [RakeBase.goods, RakeBase.box],
  rake_min: 0.5,
  rake_max: 0,
  rake_balance: [],
  pick_up_rake: { rake_method: ShopRakeMethod.percentage, rake_percent: 3, rake_percent_types: [RakeBase.goods] },
  fpay_rake: { rake_method: ShopRakeMethod.ofPayment, rake_pay_percent: 0.6 },
  store_rake: { rake_method: ShopRakeMethod.percentage, rake_percent: 1, rake_percent_types: [RakeBase.goods] },
}

export function openAccount(records: Records, merchant: Merchant, status: number) {
  records.merchantAccounts.add({
    merchant_id: merchant.id,
    status,
    clerk_id: 0,
    balance: 0,
    frozen_balance: merchant.id === 2 ? 386.5 : 0,
    delivery_balance: 0,
    created_at: merchant.create_time,
    ...(status === MerchantAccountStatus.approved
      ? { wx_balance: { available_amount: yuan(120 + merchant.id * 37.5), pending_amount: merchant.id * 4 } }
      : {}),
  })
  records.merchantConfigs.add({
    id: merchant.id,
    rake_type: ShopRakeMethod.percentage,
    ...structuredClone(usualCommissions),
    distribute_rake: { delivery_rake: {}, fpay_rake: {}, store_rake: {}, pick_up_rake: {} },
    deliver_type: 1,
    delivery_method: DeliveryMethod.platform,
    delivery_work_at: [{ s: '00:00', e: '23:59', week_list: [] }],
    area_list: merchant.id % 4 === 3 ? [] : zonesAround(merchant),
    is_purchase: merchant.is_purchase,
    is_separate: Flag.off,
    withdraw_min: 10,
    mch_id: status === MerchantAccountStatus.approved ? String(1600000000 + merchant.id * 7) : '',
    store_mch_id: '',
    ali_mch_id: '',
    ali_shop_id: '',
    ks_mch_id: '',
    ks_shop_id: '',
    is_auth_qx: 0,
    qx_merchant_id: 0,
  })
}

export function accountOf(records: Records, merchantId: number) {
  const account = records.merchantAccounts.rows.find((one) => one.merchant_id === merchantId)
  if (!account) throw new Refusal('商户账户不存在')
  return account
}

interface Entry {
  order_number?: string
  type_number?: string
  merchant_num?: number
  types: number
  pay_types?: number
  remark?: string
  created_at?: number
  order_at?: number
}

export const orderIncome = 1
const chainIncome = 9
/**
 * Moves a shop's balance and writes it into the ledger. Nothing else changes a balance. Only commissions, and riders who were
 * paid for cancelled orders, can leave a debt.
 */
export function book(records: Records, merchantId: number, amount: number, { created_at = now(), ...entry }: Entry) {
  const account = accountOf(records, merchantId)
  const before = account.balance
  if (amount < 0 && before + amount < 0 && ![orderIncome, chainIncome].includes(entry.types))
    throw new Refusal('商户余额不足')
  account.balance = yuan(before + amount)
  records.merchantLogs.add({
    order_number: '',
    remark: '',
    order_at: created_at,
    ...entry,
    merchant_id: merchantId,
    balance: yuan(amount),
    before_balance: before,
    after_balance: account.balance,
    created_at,
  })
}

/** What reaches a shop's ledger of an order: its income less the payment fee. */
export const settledIncome = ({ balance, rec_fee }: Partial<OrderRow['item']>) =>
  yuan(number(balance) - number(rec_fee))

/** Moves what a branch's order brings to its main store. */
export const bookChain = (records: Records, { chain }: OrderRow, amount: number, entry: Omit<Entry, 'types'>) =>
  book(records, chain!.head, amount, { ...entry, types: chainIncome })

/** A settled order's income, less the cash that lies in the shop's till already. */
export function bookIncome(records: Records, order: OrderRow) {
  const { merchant_id, order_number, type_number, merchant_number, pay_types, item, finish_at, order_time } = order
  const cash = cashOf(paymentsOf(order))
  const income = yuan(settledIncome(item) - cash)
  const entry = {
    order_number,
    type_number,
    merchant_num: merchant_number,
    pay_types,
    created_at: finish_at,
    order_at: order_time,
  }
  const remark = cash ? `订单收益，已扣除现金收款${cash}元` : '订单收益'
  if (income) book(records, merchant_id, income, { ...entry, types: orderIncome, remark })
  const toHead = number(item.chain_balance)
  if (toHead) bookChain(records, order, toHead, { ...entry, remark: '分店订单提成' })
}

/** The `source` of an entry that belongs to an order. */
const ofOrder = 1
/** The same for the delivery account, whose kind of entry is its `source`. */
export function bookDelivery(
  records: Records,
  merchantId: number,
  amount: number,
  { types: source, created_at = now(), ...entry }: Omit<Entry, 'order_at'>,
) {
  const account = accountOf(records, merchantId)
  const before = account.delivery_balance
  if (amount < 0 && before + amount < 0) throw new Refusal('配送余额不足')
  account.delivery_balance = yuan(before + amount)
  records.merchantDeliveryLogs.add({
    merchant_id: merchantId,
    order_number: '',
    remark: '',
    balance: yuan(amount),
    before_balance: before,
    after_balance: account.delivery_balance,
    types: source === ofOrder ? 1 : 0,
    source,
    ...entry,
    created_at,
  })
}

/** What a delivery account keeps at least. */
const reserve = 50

/** A shop pays for an order that a carrier delivered. The platform tops up an account that runs dry. */
export function payCarrier(records: Records, order: OrderRow) {
  const { merchant_id, order_number, type_number, merchant_number: merchant_num, finish_at: created_at } = order
  const fee = number(order.delivery_price)
  if (accountOf(records, merchant_id).delivery_balance < fee + reserve)
    bookDelivery(records, merchant_id, 200, { types: 10, remark: '后台充值', created_at })
  const entry = { order_number, type_number, merchant_num, types: ofOrder, remark: '配送费', created_at }
  bookDelivery(records, merchant_id, -fee, entry)
}
