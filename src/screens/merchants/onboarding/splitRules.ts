import type { SuixingSplit } from '@/api/MerchantApi'
import type { AgreementFlowRequest } from '@/api/OpenApi'
import { subjectName, subMerchantNumber, type SuixingRecord } from './suixingRecord'

export const SplitStep = { account: 0, realName: 1, signing: 2, application: 3, done: 4 } as const

export const onboardingSteps = [
  { title: '开户进件', description: '填写真实有效的商户资料进件，审核通过后才可进行下一步' },
  { title: '实名认证', description: '商户需进行实名认证/打款验证，完成后可支持非分账订单收款' },
  { title: '分账签约', description: '完成后，用户才能正常支付分账订单' },
  { title: '分账申请', description: '根据抽成、配送费设置进行分账，且不超过申请中最高分账比例' },
]
export const notAuthenticatedText =
  '商户需进行实名认证/打款验证，完成后可支持非分账订单收款。但您仍可提交分账签约，签约与认证可同时进行。'

export const blankSplit = (id: number, mno: string): SuixingSplit => ({
  id,
  mno,
  split_ratio: 60,
  sp_mno: '',
  split_cycle: 30,
  relation_ship: '平台和商户',
  scenes: '外卖平台抽成商户服务费及平台配送费',
  remark: '',
})

export interface SplitRefusal {
  warning: string
  /** Stands under the application's step. */
  description: string
  duration: number
}

const highestRefusedRatio = 30
const leastAgreementPictures = 3

const refusal = (warning: string): SplitRefusal => ({ warning, description: warning, duration: 3000 })
const sternRefusal = (warning: string): SplitRefusal => ({
  warning,
  description: `${warning}。请仔细填写，若您随意提交，将收回分账权限`,
  duration: 10_000,
})

/** What tells two parties apart. A mark that both lack counts as the same. */
const identityMarks = (record: SuixingRecord) => [
  subMerchantNumber(record),
  record.identityName || '',
  record.actNm || record.identityName || '',
  subjectName(record),
]

/** Why the application may not be filed. Without the receiver's record nothing shows that it is another party. */
export function splitRefusal(
  split: SuixingSplit,
  payer: SuixingRecord,
  receiver: SuixingRecord | undefined,
): SplitRefusal | undefined {
  if (split.split_ratio <= highestRefusedRatio) return refusal('分账比例过低，若配送费等情况搭配将无法完成分账')

  const receiverMarks = receiver ? identityMarks(receiver) : []
  if (split.sp_mno && !receiverMarks.some(Boolean)) return refusal('未获取到分账接收方的资料，请核对接收方商户号')
  if (!split.sp_mno || identityMarks(payer).some((mark, index) => mark === receiverMarks[index]))
    return sternRefusal('分账方与分账接收方不可 主体、法人/结算人 信息任意相同')

  if ((split.agreement_pic?.length ?? 0) < leastAgreementPictures)
    return sternRefusal('分账情况说明需要上传 分账协议 、服务协议（协议内对服务费、配送费进行解释）')
}

/** The query from which the agreement page fills in both parties. */
export const agreementQuery = (ratio: number, payer: SuixingRecord, receiver?: SuixingRecord) => ({
  mno: subMerchantNumber(payer),
  fp: subjectName(payer),
  accountRatio: ratio,
  fpName: payer.identityName,
  fpMobile: payer.mblNo,
  ...(receiver && {
    splitMno: subMerchantNumber(receiver),
    sp: subjectName(receiver),
    spMobile: receiver.mblNo,
    spName: receiver.identityName,
  }),
})

export function agreementFlow(payer: SuixingRecord, fileId: string): AgreementFlowRequest {
  const title = `分账签约${subMerchantNumber(payer)}`
  const transactor = { name: payer.identityName, psnAccount: { accountMobile: payer.mblNo ?? '' } }
  return {
    title,
    signers: [{ orgSigner: { orgName: subjectName(payer), transactor } }],
    docs: [{ fileName: title, fileId }],
  }
}

/** A person without a business is registered as "商户_" and a name; their contracts are found by mobile number. */
export function contractQuery(payer: SuixingRecord) {
  const name = subjectName(payer)
  return name.includes('商户_') ? { keyword: payer.mblNo, keywordType: 1 } : { keyword: name }
}
