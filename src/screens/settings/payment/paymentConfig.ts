/*
 * Completes a stored payment record for one provider's form, and tells which merchant numbers of a
 * WeChat account count as having a balance. `balanceNumber` decides that by payment mode, and
 * `hasSameBalances` compares two accounts through it.
 */
import { PaymentMode } from '@/api/codes/money'
import type { PaymentConfig, WechatAccount } from '@/api/records/takeoutSettings'
import type { CodeEntry, CodeTable } from '@/core/codeTable'
import { storedObject } from '../general/storedObject'

export const Provider = { wechat: '1', alipay: '2', dcep: '7' } as const

export const paymentModes: CodeTable<CodeEntry & { tip: string }> = {
  [PaymentMode.own]: { title: '普通商户', tip: '款项进入平台自己的微信商户号' },
  [PaymentMode.serviceProvider]: { title: '电商收付通', tip: '款项进入各商户的二级商户号，再分账给平台' },
  [PaymentMode.profitSharing]: { title: '服务商分账', tip: '款项进入各商户的特约商户号，再分账给平台' },
  [PaymentMode.suixing]: { title: '随行付', tip: '通过随行付收款和分账' },
}

export type AreaNumbers = Exclude<WechatAccount['params'], string | undefined>
export type EditedWechat = WechatAccount & { params: AreaNumbers }

/** Completes the part of the record that belongs to this provider, and leaves the others as they were read. */
export function paymentForm(stored: Partial<PaymentConfig>, provider: string): PaymentConfig {
  // `types` follows the provider that is edited, whatever was stored: '2' becomes 2.
  const config = { ...stored, types: Number(provider) }
  if (provider === Provider.dcep) return { ...config, dcep_values: { mch_id: '', ...stored.dcep_values } }
  if (provider === Provider.alipay)
    return { ...config, al_values: { ...stored.al_values, pay_types: stored.al_values?.pay_types ?? 1 } }
  // Every provider but the two above ends here. `params` may be text or missing in a record, while
  // the form needs an object with an `area`.
  const params = storedObject<AreaNumbers>(stored.values?.params)
  // The default `trade_type` stands before the spread, so a stored one wins.
  return {
    ...config,
    values: { trade_type: 'JSAPI', ...stored.values, params: { ...params, area: params.area ?? {} } },
  }
}

const accountKinds = ['sp', 'sub_mch_id', 'platform_sub_mch_id'] as const
export type AccountKind = (typeof accountKinds)[number]

/** The merchant number of an account, if it has a balance in this mode. */
export function balanceNumber(values: WechatAccount | undefined, kind: AccountKind): string | undefined {
  if (!values?.app_id) return undefined
  const isServiceProvider = values.pay_types === PaymentMode.serviceProvider
  if (kind === 'sp') return (isServiceProvider && values.mch_id) || undefined
  // In `suixing` mode both sub-merchant numbers count but 'sp' does not; in `own` and
  // `profitSharing` none does. An empty number becomes undefined and so equals a missing one.
  return ((isServiceProvider || values.pay_types === PaymentMode.suixing) && values[kind]) || undefined
}

export const hasSameBalances = (one?: WechatAccount, other?: WechatAccount) =>
  accountKinds.every((kind) => balanceNumber(one, kind) === balanceNumber(other, kind))
