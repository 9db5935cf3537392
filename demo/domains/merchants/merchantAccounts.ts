import type { MerchantAccount } from '@/api/MerchantApi'
import { MerchantAccountStatus, OpenStatus } from '@/api/codes/merchant'
import { BalanceChangeType, PaymentMode, ShopRakeMethod, WithdrawStatus } from '@/api/codes/money'
import { DeliveryMethod } from '@/api/codes/order'
import { many, now, number, page, Refusal, text, yuan, type Call, type Domain } from '../../kit'
import type { Records } from '../../platform'
import { findMerchant, isOwnShop } from '../../rights'
import {
  accountOf,
  areaOf,
  book,
  inAgentsAreas,
  isOfType,
  merchantOf,
  showMerchant,
  type StoredAccount,
} from './merchantRecords'

const { pending, rejected, approved, deleted } = MerchantAccountStatus

/** The payment channel: WeChat's service-provider mode, in which every shop has a number and a balance of its own there. */
export const payType = PaymentMode.serviceProvider
export const suixingOrg = '07296653'

export const paymentConfigKey = (module: string, provider: number) => `config/paymentConfig:${module}:${provider}`

/** The channel that was saved in the payment settings. Until then, in-store payments go through Suixing. */
export function payTypeOf({ platform, input }: Call) {
  const saved = platform.settings.get(paymentConfigKey(text(input.mod) || 'takeout', 1))?.values as
    { pay_types?: number } | undefined
  return saved?.pay_types ?? (input.mod === 'store' ? PaymentMode.suixing : payType)
}

export function showAccount(records: Records, account: StoredAccount) {
  const merchant = findMerchant(records, account.merchant_id)
  const {
    id: _,
    merchant: __,
    area_list: ___,
    delivery_work_at: ____,
    rake_balance,
    ...config
  } = records.merchantConfigs.get(account.merchant_id)
  return {
    ...config,
    ladder_list: rake_balance,
    ...account,
    merchant: merchant && showMerchant(records, merchant),
    area_id: merchant?.area_id,
    mobile: merchant?.mobile,
    clerk: records.clerks.find(account.clerk_id),
  }
}

/** What may become of an application in each state. A rejected one is reviewed again before it is approved. */
const reviewSteps: Record<number, number[]> = {
  [pending]: [approved, rejected, deleted],
  [rejected]: [pending, deleted],
}

/** The state of applications. Approved, their shops go into service. One that was reviewed elsewhere holds up all. */
function review(call: Call, ids: unknown, status: number) {
  const { own, records } = call
  const accounts = many(ids).map((id) => own('merchantAccounts', id))
  for (const { merchant_id, status: before } of accounts) {
    const applicant = records.applicants.find(merchant_id)
    if (!applicant || !reviewSteps[before]?.includes(status)) throw new Refusal('该申请已处理')
    if (!isOwnShop(call, applicant)) throw new Refusal('无权操作此商户')
  }
  for (const account of accounts) {
    account.status = status
    const applicant = records.applicants.get(account.merchant_id)
    if (status === approved || status === deleted) records.applicants.remove(applicant.id)
    if (status === approved) records.merchants.add({ ...applicant, open_status: OpenStatus.open, create_time: now() })
  }
}

function accountList(call: Call, inService: boolean) {
  const { type, second_type, status, ...query } = call.input
  const { records } = call
  const rows = records.merchantAccounts.rows
    .filter(
      (account) =>
        (inService ? records.merchants : records.applicants).find(account.merchant_id) &&
        (!number(status) || account.status === number(status)),
    )
    .map((account) => showAccount(records, account))
    .filter(({ merchant }) => merchant && isOwnShop(call, merchant) && isOfType(merchant, type, second_type))
  return page(rows, query)
}

/** What a correction makes of a balance. */
function changeBalance(records: Records, account: StoredAccount, input: Call['input'], types: number) {
  const amount = number(input.balance)
  if (amount < 0) throw new Refusal('金额不能小于0')
  const difference =
    number(input.types) === BalanceChangeType.set
      ? yuan(amount - account.balance)
      : number(input.types) === BalanceChangeType.subtract
        ? -amount
        : amount
  if (difference) book(records, account.merchant_id, difference, { types, remark: text(input.remark) })
}

/** By shop: every commission method, and every state at the payment providers. */
const unusualTerms: Record<number, Partial<MerchantAccount>> = {
  6: { rake_type: ShopRakeMethod.fixed, rake_fix: 2, rake_min: 0 },
  7: {
    rake_type: ShopRakeMethod.ladder,
    rake_balance: [
      { price: 0, percent: 10 },
      { price: 50, percent: 8 },
    ],
    rake_max: 20,
  },
  8: {
    rake_type: ShopRakeMethod.percentageByPart,
    rake_goods_percent: 8,
    rake_box_percent: 2,
    delivery_method: DeliveryMethod.shop,
  },
  9: {
    rake_type: ShopRakeMethod.ofPayment,
    rake_pay_percent: 6,
    ali_mch_id: '2088100000000009',
    ali_balance: { available_amount: 86.4 },
  },
  27: { cps_mch_id: 27, premium_percent: 5 },
  102: { mch_id: '1600000714', ali_mch_id: '2088100000000102', ali_shop_id: '2026000000000102' },
  103: { mch_id: '1600000721', tt_mch_id: '7100000103' },
}

export const merchantAccounts: Domain = {
  seed(records) {
    for (const [id, terms] of Object.entries(unusualTerms)) Object.assign(records.merchantConfigs.get(id), terms)
    accountOf(records, 103).wx_balance = { available_amount: 58.5, pending_amount: 6 }
    accountOf(records, 103).tt_balance = { available_amount: 12, online_balance: 30 }
    accountOf(records, 104).status = MerchantAccountStatus.rejected
  },

  forEverybody: {
    'GET merchant/fetchMerchantAccount': (call) => ({
      item: showAccount(call.records, accountOf(call.records, merchantOf(call, call.input.merchant_id).id)),
    }),
    'GET merchant/fetchMerchantAccountConfig': (call) => {
      const merchant = merchantOf(call)
      const { area_list, ...config } = call.records.merchantConfigs.get(merchant.id)
      return {
        item: {
          ...config,
          ladder_list: config.rake_balance,
          merchant: { ...showMerchant(call.records, merchant), delivery_work_at: config.delivery_work_at },
        },
        area_list,
      }
    },

    'GET merchant/fetchPayType': (call) => ({ pay_type: payTypeOf(call), org: [suixingOrg] }),
    'GET merchant/fetchMerchantCount': ({ allReadable, records, input }) => {
      const inArea = ({ merchant_id }: { merchant_id: number }) =>
        !number(input.area_id) || findMerchant(records, merchant_id)?.area_id === number(input.area_id)
      const accounts = allReadable('merchantAccounts').filter(inArea)
      return {
        balance: yuan(accounts.reduce((sum, { balance }) => sum + balance, 0)),
        ...withdrawalSums(allReadable('merchantWithdrawals').filter(inArea)),
      }
    },
  },
  forAgentsAndPlatform: {
    'GET merchant/fetchEnterMerchantAccountList': (call) => accountList(call, false),
    'POST merchant/checkMerchantAccount': (call) => review(call, call.input.id, number(call.input.status)),
    'POST merchant/checkMerchantAccountList': (call) => review(call, call.input.ids, number(call.input.status)),

    'GET merchant/fetchMerchantAccountList': (call) => accountList(call, true),
    'PUT merchant/updateMerchantAccount': ({ own, records, input }) => {
      const account = own('merchantAccounts', input.id)
      if (input.mobile) findMerchant(records, account.merchant_id)!.mobile = text(input.mobile)
      if ('balance' in input)
        changeBalance(records, account, { balance: input.balance, types: BalanceChangeType.set, remark: '后台修改' }, 3)
    },
    'PUT merchant/updateMerchantAccountConfig': (call) => {
      const merchant = merchantOf(call)
      const { merchant: _, ladder_list: __, ...config } = call.input
      Object.assign(call.records.merchantConfigs.get(merchant.id), config, {
        id: merchant.id,
        cps_mch_id: config.cps_mch_id,
      })
      merchant.is_purchase = number(config.is_purchase ?? merchant.is_purchase)
    },
    'POST merchant/adjustMerchantBalance': ({ own, records, input }) =>
      changeBalance(records, own('merchantAccounts', input.id), input, 3),
    'POST merchant/transferMerchantBalance': (call) => {
      const { records, input } = call
      const accounts = many(input.ids).map((id) => accountOf(records, merchantOf(call, id).id))
      if (
        number(input.types) === BalanceChangeType.subtract &&
        accounts.some(({ balance }) => balance < number(input.balance))
      )
        throw new Refusal('商户余额不足')
      for (const account of accounts) changeBalance(records, account, input, 7)
    },
    'POST merchant/clearMerchantBalance': ({ own, records, input }) => {
      for (const id of many(input.ids))
        changeBalance(
          records,
          own('merchantAccounts', id),
          { balance: 0, types: BalanceChangeType.set, remark: '余额清零' },
          3,
        )
    },
    'GET merchant/fetchSubMerchantBalanceList': (call) => {
      const { records, input } = call
      return page(
        records.merchantAccounts.rows
          .filter((row) => inAgentsAreas(call, row.merchant_id))
          .map((row) => showAccount(records, row))
          .filter((row) => row.mch_id && row.merchant)
          .map(({ merchant, mch_id, wx_balance, area_id }) => ({
            merchant: { id: merchant!.id, title: merchant!.title, thumb: merchant!.thumb, mch_id },
            area_id,
            area: areaOf(records, merchant!.area_id),
            ...wx_balance,
          })),
        { ...input, date: '', area_id: number(input.area_id) || '' },
      )
    },
    'POST merchant/withdrawSubMchBalance': (call) => {
      const { records, input } = call
      const shop =
        (number(input.id) && merchantOf(call).id) ||
        records.merchantConfigs.rows.find((config) => config.mch_id === text(input.mch_id))?.id
      const own = records.providerAccounts.rows.find(({ mch_id }) => mch_id === text(input.mch_id))
      const held = own ?? (shop ? accountOf(records, shop).wx_balance : undefined)
      const amount = 'balance' in input ? number(input.balance) : (held?.available_amount ?? 0)
      if (!held || amount <= 0 || amount > held.available_amount) throw new Refusal('可提现余额不足')
      held.available_amount = yuan(held.available_amount - amount)
    },
  },
}

/** What has been paid out, and what still waits for review. */
export function withdrawalSums(rows: { status: number; money: number | string }[]) {
  const sum = (status: number) =>
    yuan(rows.filter((row) => row.status === status).reduce((total, row) => total + number(row.money), 0))
  return { withdraw_balance: sum(WithdrawStatus.approved), withdraw_processing: sum(WithdrawStatus.pending) }
}
