import type { MerchantWithdrawConfig } from '@/api/MerchantApi'
import { many, now, number, page, Refusal, settings, text, yuan, type Call, type Domain } from '../../kit'
import type { Records } from '../../platform'
import { ownerOf } from '../merchants/clerks'
import { withdrawalSums } from '../merchants/merchantAccounts'
import {
  accountOf,
  areaOf,
  book,
  bookDelivery,
  bookIncome,
  briefMerchant,
  findMerchant,
  maySee,
  merchantOf,
} from '../merchants/merchantRecords'

const day = 86400
const standard = {
  withdraw_cycle: 1,
  withdraw_min: 10,
  withdraw_percent: 0.6,
  withdraw_fee_min: 1,
  withdraw_fee_max: 25,
  withdraw_max: 50000,
}
const withdrawConfig = settings('merchantWithdraw', { ...standard, keys: [], select: 3, is_default: 1 })

const feeOf = (money: number, { withdraw_percent, withdraw_fee_min, withdraw_fee_max }: MerchantWithdrawConfig) =>
  yuan(
    Math.min(
      Math.max((money * number(withdraw_percent)) / 100, number(withdraw_fee_min)),
      number(withdraw_fee_max) || Infinity,
    ),
  )

/** What arrives of a withdrawal. */
function quote(call: Call, money: number) {
  const { item } = withdrawConfig.read(call) as { item: MerchantWithdrawConfig }
  if (money < number(item.withdraw_min)) throw new Refusal(`最低提现金额为${item.withdraw_min}元`)
  const fee = feeOf(money, item)
  return { money: yuan(money - fee), fee, fee_percent: number(item.withdraw_percent) }
}

const stamp = (seconds: number) => new Date(seconds * 1000).toISOString().replace(/\D/g, '').slice(0, 14)

function withdraw(
  records: Records,
  merchantId: number,
  money: number,
  fee: number,
  source: number,
  created_at: number,
  status = 1,
) {
  const order_number = `TX${stamp(created_at)}${String(merchantId).padStart(3, '0')}`
  book(records, merchantId, -money, { order_number, types: 4, pay_types: source, remark: '商户提现', created_at })
  return records.merchantWithdrawals.add({
    merchant_id: merchantId,
    order_number,
    money,
    fee,
    arrive_money: yuan(money - fee),
    status,
    receipt_status: status === 2 ? 2 : 0,
    source,
    remark: '',
    created_at,
    updated_at: created_at,
    verified_at: status === 1 ? 0 : created_at + day / 4,
    clerk_id: ownerOf(records, merchantId),
  })
}

function reviewWithdrawal(records: Records, id: unknown, status: number, reason = '') {
  const row = records.merchantWithdrawals.get(id)
  if (row.status !== 1) throw new Refusal('该提现已处理')
  Object.assign(row, {
    status,
    reject_remark: reason,
    receipt_status: status === 2 ? 2 : 0,
    updated_at: now(),
    verified_at: now(),
  })
  if (status === 4)
    book(records, row.merchant_id, number(row.money), {
      order_number: row.order_number,
      types: 5,
      remark: reason || '提现驳回',
    })
}

const withPayee = <Row extends { merchant_id: number; clerk_id?: number }>(records: Records, row: Row) => {
  const area_id = findMerchant(records, row.merchant_id)?.area_id ?? 0
  return {
    ...row,
    merchant: briefMerchant(records, row.merchant_id),
    clerk: records.clerks.find(row.clerk_id),
    area_id,
    area: areaOf(records, area_id),
  }
}

const mine = (call: Call) => (row: { merchant_id: number }) => {
  const merchant = findMerchant(call.records, row.merchant_id)
  return !merchant || maySee(merchant, call)
}

function ledger(call: Call, rows: { merchant_id: number }[], merchantId: number, timeColumn: string) {
  const { mid: _, sort: __, time_sort: ___, ...query } = call.input
  const area = number(query.area_id)
  return page(
    rows
      .filter(
        (row) =>
          (merchantId ? row.merchant_id === merchantId : mine(call)(row)) &&
          (!area || findMerchant(call.records, row.merchant_id)?.area_id === area),
      )
      .reverse()
      .map((row) => ({
        ...row,
        merchant: { merchant_id: row.merchant_id, ...briefMerchant(call.records, row.merchant_id) },
      })),
    { ...query, area_id: '' },
    timeColumn,
  )
}

export const merchantMoney: Domain = {
  /** Every settled order is income. It is paid out every Monday, and the latest requests still wait. */
  seed(records) {
    const settled = records.orders.rows.filter((order) => order.finish_at).sort((a, b) => a.finish_at - b.finish_at)
    const first = (settled[0]?.finish_at ?? now()) - day

    for (const { id } of records.merchants.rows.slice(0, 12)) {
      const money = 200 + id * 50
      const order_number = `CZ${stamp(first + id * 60)}${String(id).padStart(3, '0')}`
      const times = { created_at: first + id * 60, verified_at: first + id * 60 + 12 }
      records.merchantRecharges.add({
        merchant_id: id,
        order_number,
        transation_id: `42000${order_number.slice(2)}`,
        money,
        fee: 0,
        arrive_money: money,
        status: 2,
        pay_types: 2,
        remark: '',
        ...times,
        clerk_id: ownerOf(records, id),
      })
      book(records, id, money, {
        order_number,
        types: 14,
        pay_types: 1,
        remark: '商户充值',
        created_at: times.verified_at,
      })
      book(records, id, -100, { types: 7, remark: '转入配送账户', created_at: times.verified_at + 60 })
      bookDelivery(records, id, 100, { types: 9, remark: '商户余额转入', created_at: times.verified_at + 60 })
    }

    const payOut = (at: number, share: number, status: number, shops = records.merchants.rows) => {
      for (const { id } of shops) {
        const money = Math.floor(accountOf(records, id).balance * share)
        if (money >= 50) withdraw(records, id, money, feeOf(money, standard), id % 3 ? 2 : 3, at + id, status)
      }
    }
    let payday = first + 7 * day
    for (const order of settled) {
      if (order.finish_at > payday) {
        payOut(payday, 0.8, 2)
        payday += 7 * day
      }
      bookIncome(records, order)
    }
    payOut(now() - 3600, 0.3, 1, records.merchants.rows.slice(0, 9))
  },

  endpoints: {
    'GET merchant/fetchMerchantWithdrawConfig': withdrawConfig.read,
    'PUT merchant/updateMerchantWithdrawConfig': withdrawConfig.write,
    'GET merchant/fetchDeliveryAccountBalance': (call) => ({
      item: { balance: accountOf(call.records, merchantOf(call).id).delivery_balance },
    }),
    'POST merchant/transferDeliveryBalance': (call) => {
      const { id } = merchantOf(call, call.merchantId)
      const amount = number(call.input.balance)
      if (!(amount > 0)) throw new Refusal('请输入金额')
      const into = number(call.input.types) === 1
      if (!into) bookDelivery(call.records, id, -amount, { types: 2, remark: '转出至商户余额' })
      book(call.records, id, into ? -amount : amount, { types: 7, remark: into ? '转入配送账户' : '配送账户转出' })
      if (into) bookDelivery(call.records, id, amount, { types: 9, remark: '商户余额转入' })
    },

    'POST merchant/prepareMerchantWithdraw': (call) => quote(call, number(call.input.money)),
    'POST merchant/withdrawMerchantBalance': (call) => {
      const money = number(call.input.money)
      withdraw(
        call.records,
        merchantOf(call, call.merchantId).id,
        money,
        quote(call, money).fee,
        number(call.input.source),
        now(),
      )
    },
    'GET merchant/fetchMerchantWithdrawList': (call) => {
      const { id } = merchantOf(call, call.merchantId)
      const rows = call.records.merchantWithdrawals.rows.filter((row) => row.merchant_id === id).reverse()
      return { ...page(rows, call.input), ...withdrawalSums(rows) }
    },
    'GET merchant/fetchMerchantBalanceOrderList': (call) => {
      const { types, cid, ...query } = call.input
      const rows = number(types) === 1 ? call.records.merchantRecharges.rows : call.records.merchantWithdrawals.rows
      return page(
        rows
          .filter(mine(call))
          .reverse()
          .map((row) => withPayee(call.records, row)),
        { ...query, clerk_id: cid ?? '' },
      )
    },
    'POST merchant/checkMerchantWithdraw': ({ records, input }) => {
      for (const id of many(input.list)) reviewWithdrawal(records, id, number(input.status), text(input.reject_remark))
    },
    'POST merchant/confirmMerchantWithdraw': ({ records, input }) => reviewWithdrawal(records, input.id, 2),
    'POST merchant/rechargeMerchant': (call) => {
      const { id } = merchantOf(call, call.merchantId)
      const money = number(call.input.money)
      if (!(money > 0)) throw new Refusal('请输入充值金额')
      const pay_number = `CZ${stamp(now())}${String(id).padStart(3, '0')}`
      call.records.merchantRecharges.add({
        merchant_id: id,
        order_number: pay_number,
        money,
        fee: 0,
        arrive_money: money,
        status: 1,
        pay_types: number(call.input.source) || 2,
        remark: '',
        created_at: now(),
        clerk_id: 0,
      })
      return { amount: money, pay_number, time: now() }
    },

    'GET merchant/fetchMerchantAccountLogList': (call) => {
      const { items, total } = ledger(
        call,
        call.records.merchantLogs.rows,
        number(call.input.mid) || call.merchantId,
        number(call.input.time_sort) === 1 ? 'created_at' : 'order_at',
      )
      return { list: items, total }
    },
    'GET merchant/fetchMerchantDeliveryLogList': (call) =>
      ledger(call, call.records.merchantDeliveryLogs.rows, number(call.input.mid) || call.merchantId, 'created_at'),
  },
}
