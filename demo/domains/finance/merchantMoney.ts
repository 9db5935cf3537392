import type { MerchantWithdrawConfig } from '@/api/MerchantApi'
import { Flag } from '@/api/codes/flag'
import { MoneyRequestKind, PaymentMode, RechargeStatus, WithdrawMethod, WithdrawStatus } from '@/api/codes/money'
import { MerchantBatchScope } from '@/api/codes/reach'
import { inTimeOrder, now, number, page, Refusal, settings, yuan, type Call, type Domain } from '../../kit'
import type { Records } from '../../platform'
import { findMerchant, isOwnShop } from '../../rights'
import { shopsInScope, tickedFields } from '../merchants/batchScope'
import { ownerOf } from '../merchants/clerks'
import { payTypeOf, showAccount, withdrawalSums } from '../merchants/merchantAccounts'
import {
  accountOf,
  areaOf,
  book,
  bookDelivery,
  bookIncome,
  briefMerchant,
  merchantOf,
} from '../merchants/merchantRecords'
import { seedMoneyStates } from './moneyStates'
import { payByPhone } from './payments'
import { payByHand } from './payouts'
import { reviewWithdrawals, stamp, withdraw, withdrawHeld } from './shopWithdrawals'

const day = 86400
const standard = {
  withdraw_cycle: 1,
  withdraw_min: 10,
  withdraw_percent: 0.6,
  withdraw_fee_min: 1,
  withdraw_fee_max: 25,
  withdraw_max: 50000,
}
const withdrawConfig = settings(
  'merchantWithdrawList',
  { ...standard, keys: ['withdraw_min'], select: MerchantBatchScope.all, is_default: Flag.on },
  'area',
)

const feeOf = (money: number, { withdraw_percent, withdraw_fee_min, withdraw_fee_max }: MerchantWithdrawConfig) =>
  yuan(
    Math.min(
      Math.max((money * number(withdraw_percent)) / 100, number(withdraw_fee_min)),
      number(withdraw_fee_max) || Infinity,
    ),
  )

const shopTermsKey = (shop: number) => `merchantWithdraw:${shop}`
const termsOf = ({ platform, merchantId }: Call): MerchantWithdrawConfig => ({
  ...standard,
  ...platform.settings.get(shopTermsKey(merchantId)),
})

/** Only the ticked fields reach the shops of the scope, and the default. */
function applyWithdrawConfig(call: Call) {
  const { platform, input } = call
  const ticked = tickedFields(call)
  for (const { id } of shopsInScope(call))
    platform.settings.set(shopTermsKey(id), { ...platform.settings.get(shopTermsKey(id)), ...ticked })
  if (number(input.is_default) === Flag.on) withdrawConfig.write({ ...call, input: { ...ticked, keys: input.keys } })
}

/** What arrives of a withdrawal. */
function quote(call: Call, money: number) {
  const item = termsOf(call)
  if (money < number(item.withdraw_min)) throw new Refusal(`最低提现金额为${item.withdraw_min}元`)
  if (money > Number(item.withdraw_max ?? Infinity)) throw new Refusal(`最高提现金额为${item.withdraw_max}元`)
  const fee = feeOf(money, item)
  return { money: yuan(money - fee), fee, fee_percent: number(item.withdraw_percent) }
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
  // What a deleted shop left behind is the platform's.
  return merchant ? isOwnShop(call, merchant) : call.source === 'SYS'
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
        pay_types: 0,
        ...row,
        merchant: { merchant_id: row.merchant_id, ...briefMerchant(call.records, row.merchant_id) },
      })),
    { ...query, area_id: '' },
    timeColumn,
  )
}

/** Without a shop the ledger tells of all that the caller may see. */
const shopOfLedger = (call: Call) => (number(call.input.mid) ? merchantOf(call, call.input.mid).id : call.merchantId)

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
        status: RechargeStatus.done,
        pay_types: WithdrawMethod.wechat,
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
        if (money >= 50)
          withdraw(
            records,
            id,
            money,
            feeOf(money, standard),
            id % 3 ? WithdrawMethod.wechat : WithdrawMethod.bank,
            at + id,
            status,
          )
      }
    }
    let payday = first + 7 * day
    for (const order of settled) {
      if (order.finish_at > payday) {
        payOut(payday, 0.8, WithdrawStatus.approved)
        payday += 7 * day
      }
      bookIncome(records, order)
    }
    payOut(now() - 3600, 0.3, WithdrawStatus.pending, records.merchants.rows.slice(0, 9))
    seedMoneyStates(records)
    inTimeOrder(records.merchantLogs, 'merchant_id')
  },

  forEverybody: {
    'GET merchant/fetchMerchantWithdrawConfig': (call) => (withdrawConfig.read(call) as { item: object }).item,
    'GET merchant/fetchMerchantWallet': (call) => {
      const account = accountOf(call.records, merchantOf(call).id)
      const { balance, frozen_balance, wx_balance, tt_balance } = showAccount(call.records, account)
      const { withdraw_percent, withdraw_min, withdraw_max } = termsOf(call)
      const wx_bank = wx_balance && { account_bank: '工商银行', account_number: '6222***********0218' }
      return { balance, frozen_balance, withdraw_percent, withdraw_min, withdraw_max, wx_balance, wx_bank, tt_balance }
    },
    'GET merchant/fetchDeliveryAccountBalance': (call) => ({
      item: { balance: accountOf(call.records, merchantOf(call).id).delivery_balance },
    }),
    'POST merchant/transferDeliveryBalance': (call) => {
      const { id } = merchantOf(call, call.merchantId)
      const amount = number(call.input.balance)
      if (!(amount > 0)) throw new Refusal('请输入金额')
      const into = number(call.input.types) === Flag.on
      if (!into) bookDelivery(call.records, id, -amount, { types: 2, remark: '转出至商户余额' })
      book(call.records, id, into ? -amount : amount, { types: 7, remark: into ? '转入配送账户' : '配送账户转出' })
      if (into) bookDelivery(call.records, id, amount, { types: 9, remark: '商户余额转入' })
    },

    'POST merchant/prepareMerchantWithdraw': (call) => quote(call, number(call.input.money)),
    'POST merchant/withdrawMerchantBalance': (call) => {
      const { id } = merchantOf(call, call.merchantId)
      const money = number(call.input.money)
      const source = number(call.input.source)
      if (
        source === WithdrawMethod.douyin ||
        (source === WithdrawMethod.wechat && payTypeOf(call) === PaymentMode.serviceProvider)
      )
        return withdrawHeld(call.records, id, money, quote(call, money).fee, source)
      const { balance, frozen_balance } = accountOf(call.records, id)
      if (money > yuan(balance - frozen_balance)) throw new Refusal('可提现余额不足')
      withdraw(call.records, id, money, quote(call, money).fee, source, now())
    },
    'GET merchant/fetchMerchantWithdrawList': (call) => {
      const { id, title } = merchantOf(call, call.merchantId)
      const rows = call.records.merchantWithdrawals.rows
        .filter((row) => row.merchant_id === id)
        .reverse()
        .map((row) => {
          const clerk = call.records.clerks.find(row.clerk_id)
          return { ...row, title, names: clerk?.real_name, mobile: clerk?.mobile }
        })
      return { ...page(rows, call.input), ...withdrawalSums(rows) }
    },
    'POST merchant/rechargeMerchant': (call) => {
      const { id } = merchantOf(call, call.merchantId)
      const money = number(call.input.money)
      if (!(money > 0)) throw new Refusal('请输入充值金额')
      const pay_number = `CZ${stamp(now())}${String(call.records.merchantRecharges.rows.length).padStart(3, '0')}`
      const recharge = call.records.merchantRecharges.add({
        merchant_id: id,
        order_number: pay_number,
        money,
        fee: 0,
        arrive_money: money,
        status: RechargeStatus.paying,
        pay_types: number(call.input.source) || WithdrawMethod.wechat,
        remark: '',
        created_at: now(),
        clerk_id: ownerOf(call.records, id),
      })
      const newest = () => call.records.merchantRecharges.rows.filter((one) => one.merchant_id === id).at(-1)
      payByPhone(call.records, pay_number, () => newest() === recharge)
      return { amount: money, pay_number, time: now() }
    },

    'GET merchant/fetchMerchantAccountLogList': (call) => {
      const { items, total } = ledger(
        call,
        call.records.merchantLogs.rows,
        shopOfLedger(call),
        number(call.input.time_sort) === Flag.on ? 'created_at' : 'order_at',
      )
      return { list: items, total }
    },
    'GET merchant/fetchMerchantDeliveryLogList': (call) =>
      ledger(call, call.records.merchantDeliveryLogs.rows, shopOfLedger(call), 'created_at'),
  },
  forAgentsAndPlatform: {
    'PUT merchant/updateMerchantWithdrawConfig': applyWithdrawConfig,
    'GET merchant/fetchMerchantBalanceOrderList': (call) => {
      const { types, cid, ...query } = call.input
      const rows: { merchant_id: number; created_at: number }[] =
        number(types) === MoneyRequestKind.recharge
          ? call.records.merchantRecharges.rows
          : call.records.merchantWithdrawals.rows
      return page(
        rows
          .filter(mine(call))
          .sort((a, b) => b.created_at - a.created_at)
          .map((row) => withPayee(call.records, row)),
        { ...query, clerk_id: cid ?? '' },
      )
    },
    'POST merchant/checkMerchantWithdraw': reviewWithdrawals,
    'POST merchant/confirmMerchantWithdraw': ({ own, input }) => payByHand(own('merchantWithdrawals', input.id)),
  },
}
