/*
 * Translates the state of an application into a step with a title, a description and perhaps a
 * link to scan. The platform's own status is judged first, and only an application that is with
 * WeChat goes on to the finer WeChat state. The functions are pure, so the result can be
 * recomputed whenever the review or the account changes.
 */
import type { IncomingForm, MerchantIncoming } from '@/api/MerchantApi'
import { IncomingStatus } from '@/api/codes/merchant'

/**
 * The number is more than display: useIncoming locks the form while the step is above 1 and the
 * account isn't opened. Renumbering therefore changes what can be edited.
 */
export interface IncomingStep {
  /** The place on the road; -1 is a stop. */
  step: number
  kind: 'info' | 'success' | 'error'
  title: string
  /** Plain text, in which "<br>" separates lines. */
  description: string
  /** Shown as a QR code. */
  link?: string
}

const stopped = (title: string, description: string): IncomingStep => ({ step: -1, kind: 'error', title, description })
const passed = (step: number, title: string, description: string, link?: string): IncomingStep => ({
  step,
  kind: 'success',
  title,
  description,
  link,
})
/**
 * Serves both the platform's and WeChat's rejection. Without any reasons, the heading stands
 * alone. As the step is -1, the form stays open for correction.
 */
const rejected = ({ reason }: MerchantIncoming) =>
  stopped('已驳回', ['您提交的进件资料被驳回，原因：', ...(reason ?? []).map((one) => one.reject_reason)].join('<br>'))

/**
 * An empty text when there is no validation data lets the caller append the result
 * unconditionally, leaving just the instruction to scan.
 */
function remittanceText(to: MerchantIncoming['account_validation'], from: IncomingForm['account_info']) {
  if (!to) return ''
  return [
    `并使用结算账户 ${from.account_name ?? ''}（${from.account_number ?? ''}） 向下方账户付款 ￥${to.pay_amount}`,
    `汇款金额： ￥${to.pay_amount}`,
    `收款卡号： ${to.destination_account_number}`,
    `收款户名： ${to.destination_account_name}`,
    `开户银行： ${to.destination_account_bank}`,
    `收款账户省市： ${to.city}`,
    `备注信息： ${to.remark}`,
    `汇款截止时间： ${to.deadline}`,
  ].join('<br>')
}

function wechatStep(review: MerchantIncoming, account: IncomingForm['account_info']): IncomingStep {
  const stateText = review.applyment_state_desc ?? ''
  switch (review.applyment_state) {
    case 'ACCOUNT_NEED_VERIFY': {
      const text = '请账户所有人/法人使用微信扫描下方二维码，完成账户验证。'
      return passed(
        3,
        stateText,
        text + remittanceText(review.account_validation, account),
        review.legal_validation_url,
      )
    }
    case 'AUDITING':
      return passed(4, stateText, stateText)
    case 'NEED_SIGN': {
      const text = `您已进件成功，您的商户号：${review.mch_id ?? ''}，请商户超级管理员用微信扫描下方二维码，根据流程完成签约。`
      return passed(5, stateText, text, review.sign_url)
    }
    case 'FROZEN':
      return stopped('已冻结', stateText)
    case 'CANCELED':
      return stopped('已作废', '您提交的进件资料已作废，请重新提交')
    case 'REJECTED':
      return rejected(review)
    // Covers a missing state as well as an unlisted one, so an application handed to WeChat still
    // shows progress before a state is known.
    default:
      return passed(2, '已通过初审', '您提交的进件资料已通过初审并提交给微信支付，请您耐心等待。')
  }
}

export function incomingStep(review: MerchantIncoming, account: IncomingForm['account_info']): IncomingStep {
  switch (review.status) {
    case IncomingStatus.inReview:
      return {
        step: 1,
        kind: 'info',
        title: '平台初审中',
        description: '此过程中，您还可以修改您的相关资料信息，以便于平台进行审核。',
      }
    case IncomingStatus.rejected:
      return rejected(review)
    case IncomingStatus.atWechat:
      return wechatStep(review, account)
    case IncomingStatus.done:
      // Here `useIncoming` leaves the form unlocked despite the high step, because it tests for
      // this status separately.
      return passed(7, '开户成功', `您的商户号：${review.mch_id ?? ''}，感谢您的耐心配合。`)
    // An empty review, as before the first load or for a shop that never filed, ends up here.
    default:
      return {
        step: 0,
        kind: 'info',
        title: '请填写下方资料',
        description:
          '请提交真实的营业资料，资料用于微信支付官方进行审核开户，平台加密进行开户并严格保护您的信息，请放心填写，感谢您的配合。',
      }
  }
}
