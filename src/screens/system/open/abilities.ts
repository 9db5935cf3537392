/*
 * Holds the texts and choices for the abilities of the open platform: status tables, ways to pay,
 * and the rules that turn an ability into a button and a usage bar. `abilityAction` goes by status
 * first and by expiry last, and leaves the signing itself to its caller. `paymentWindow` decides
 * from the host name how a payment address is opened.
 */
import type { OpenAbility } from '@/api/OpenApi'
import { AbilityId, AbilityStatus, ServiceOrderStatus } from '@/api/codes/system'
import type { CodeTable } from '@/core/codeTable'
import { environment } from '@/core/environment'

export const abilityStatuses: CodeTable = {
  0: { title: '待添加', type: 'info' },
  [AbilityStatus.unsigned]: { title: '待签约', type: 'info' },
  [AbilityStatus.inReview]: { title: '审核中', type: 'primary' },
  [AbilityStatus.inForce]: { title: '已生效', type: 'success' },
  [AbilityStatus.refused]: { title: '审核失败', type: 'danger' },
  [AbilityStatus.expired]: { title: '已失效', type: 'warning' },
}
export const abilityOrderStatuses: CodeTable = {
  [ServiceOrderStatus.toPay]: { title: '待支付', type: 'info' },
  [ServiceOrderStatus.toAccept]: { title: '待接单', type: 'warning' },
  3: { title: '待生效', type: 'warning' },
  4: { title: '待确认', type: 'warning' },
  [ServiceOrderStatus.paid]: { title: '已支付', type: 'success' },
  [ServiceOrderStatus.completed]: { title: '已完成', type: 'success' },
  [ServiceOrderStatus.cancelled]: { title: '用户取消', type: 'danger' },
  [ServiceOrderStatus.refunded]: { title: '商户退款', type: 'danger' },
  [ServiceOrderStatus.timedOut]: { title: '超时取消', type: 'danger' },
}
export const openAppStatuses: CodeTable = {
  1: { title: '正常', type: 'success' },
  2: { title: '禁用', type: 'danger' },
}

export const payTypes = { alipay: 1, ownAccount: 3, otherAccount: 100 }
/**
 * The first two entries share a `payType`, so it can't serve as a key by itself: `mode` tells them
 * apart.
 */
export const abilityPayKinds = [
  { mode: 'aliTrans', title: '支付宝转账', icon: 'alipay', payType: payTypes.alipay, note: '推荐 0.2%低手续费' },
  { mode: '', title: '支付宝支付', icon: 'alipay', payType: payTypes.alipay, note: '0.54%手续费' },
  { mode: '', title: '独立账户', icon: 'balance', payType: payTypes.ownAccount },
  { mode: '', title: '三方账户', icon: 'balance', payType: payTypes.otherAccount },
]
export const balanceOptions = [100, 300, 500, 800, 1000, 5000, 10000] as const

export const abilityCodes = { insurance: 1, byAdministrator: 2 }
export const isInReview = ({ status }: OpenAbility) => status === AbilityStatus.inReview
export const isInForce = ({ status }: OpenAbility) => status === AbilityStatus.inForce
/**
 * Goes by the ids listed in `AbilityId`, so an ability added there takes recharge as well.
 */
export const takesRecharge = ({ id }: OpenAbility) => Object.values(AbilityId).includes(id)
export const showsBalance = ({ id }: OpenAbility) =>
  id === AbilityId.propertyInsurance || id === AbilityId.campusInsurance

/**
 * An ability without an entry here gets no management button, and `abilityAction` goes on to look
 * at its renewal.
 */
const managementScreens: Record<number, string> = {
  [AbilityId.sms]: '/system/sms',
  [AbilityId.voice]: '/system/sms',
  [AbilityId.contracts]: '/file/agreement/list',
  [AbilityId.ai]: '/system/ai',
  [AbilityId.vouchers]: '/system/cps',
}

/** The button of an ability's card. Without `to` it signs or renews. */
export function abilityAction(
  ability: OpenAbility,
  now = Date.now() / 1000,
): { text: string; to?: string; disabled?: boolean } | undefined {
  const { id, status, signStatus, expireAt } = ability
  if (status === AbilityStatus.unsigned || status === AbilityStatus.refused) return { text: '签约' }
  if (status === AbilityStatus.expired) return { text: '续签' }
  // Whatever is neither to be signed, expired nor in force, such as an ability in review, has no
  // button.
  if (!isInForce(ability)) return undefined
  // Comes before the expiry test: an ability with a screen of its own offers management even when
  // `expireAt` has passed, until its status turns to expired.
  if (managementScreens[id]) return { text: '能力管理', to: managementScreens[id] }
  if (signStatus) return { text: '自动续签中', disabled: true }
  // Both times are in seconds, which is why the default `now` divides by 1000. Expiring exactly
  // now already counts as expired.
  return expireAt <= now ? { text: '续签' } : undefined
}

export function abilityUsage({ code, balance, ext }: OpenAbility): { share: number; label: string } {
  const [paid, allowed, unit] = [ext?.balanceTimes || 0, ext?.srvTimes || 0, ext?.unit ?? '']
  // `paid || 1` avoids a division by zero. With 10 allowed and 40 paid the share is 0.25 and the
  // label '10 / 40' plus the unit; for 元 the balance replaces the 10.
  if (code !== abilityCodes.insurance)
    return { share: allowed / (paid || 1), label: `${unit === '元' ? balance || 0 : allowed} / ${paid}${unit}` }
  // For insurance both numbers are upper limits, so the smaller one counts: 50 on the account and
  // 200 for the app leave 50, a share of 50 / 200.
  const left = Math.min(paid, allowed)
  const limits = Number(balance) ? `应用最多${allowed}${unit} 账户最多${paid}${unit} ` : ''
  return { share: left / (Math.max(paid, allowed) || 1), label: `${limits}当前最多可投保${left}${unit}` }
}

/** Where a payment page opens; nowhere unless it is a web address. */
export function paymentWindow(address: string, domain = environment.alipayPayDomain): 'new' | 'same' | undefined {
  if (!/^https?:\/\//i.test(address) || !URL.canParse(address)) return undefined
  const { hostname } = new URL(address)
  // The dot makes sure that a subdomain is meant: 'notalipay.com' ends with 'alipay.com' but not
  // with '.alipay.com'.
  return hostname === domain || hostname.endsWith(`.${domain}`) ? 'new' : 'same'
}
