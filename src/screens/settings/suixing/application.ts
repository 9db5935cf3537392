/*
 * Carries a Suixing application between the form and the record that is filed. `newApplication`
 * and `filedApplication` give the form its file lists, `applicationProblem` names the first thing
 * that stops it, and `applicationBody` turns the lists into the fields that its kind needs.
 */
import type { SuixingApplication } from '@/api/records/takeoutSettings'
import type { CodeEntry, CodeTable } from '@/core/codeTable'
import type { AddressOf } from '@/store/fileAddresses'

export const SuixingApplyKind = { split: '05', repeat: '02' } as const
export const applyKinds = {
  [SuixingApplyKind.split]: { title: '商户分账申请', type: 'split' },
  [SuixingApplyKind.repeat]: { title: '重复信息进件申请', type: 'repeat' },
}
export type ApplyKind = keyof typeof applyKinds

/** Each SuixingApplyStatus. */
export const applyStates: CodeTable<CodeEntry> = {
  '00': { title: '待审核', type: 'warning' },
  '01': { title: '已通过', type: 'success' },
  '02': { title: '未通过', type: 'danger' },
  '03': { title: '已取消', type: 'info' },
}

/** The pictures are file keys, or the addresses of a filed application. */
export type EditedApplication = SuixingApplication & { agreements: string[]; scenes: string[]; reasons: string[] }

export const isSuixingNumber = (mno = '') => mno.length === 15 && mno.startsWith('399')
/** Ends every remark, so that the platform finds its own applications among the provider's. */
export const markOf = (org: string) => `[${org}]`

/**
 * The ratio of 60 passes `applicationProblem` as it is, but a split application still needs two
 * agreements before it does.
 */
export const newApplication = (applyType: ApplyKind): EditedApplication => ({
  mno: '',
  orgId: '',
  applyType,
  accountRatio: '60',
  splitAccounts: [{ splitCycle: '30', relationShip: '平台和商户', scenes: '外卖平台抽成商户服务费及平台配送费' }],
  settleAccountType: '00',
  operaCount: '1',
  agreements: [],
  scenes: [],
  reasons: [],
})

const addressesOf = (pictures?: { picUrl: string }[]) => (pictures ?? []).map(({ picUrl }) => picUrl)

/**
 * Undoes `applicationBody` for both kinds: the scenes come from `assistPictureUrl`, where a repeat
 * application puts them, or else from `scenesPics`. An empty `applyReason` has to give no reasons,
 * as splitting empty text would give one empty reason.
 */
export const filedApplication = (filed: SuixingApplication): EditedApplication => ({
  ...filed,
  agreements: addressesOf(filed.agreementPic),
  scenes: filed.assistPictureUrl?.length ? filed.assistPictureUrl : addressesOf(filed.scenesPics),
  reasons: filed.applyReason ? filed.applyReason.split(',') : [],
})

/**
 * The ratio must lie above this once its fraction is dropped: '30.9' is refused, '31' passes.
 */
const highestRefusedRatio = 30

/**
 * Returns the message of the first problem, or undefined. A repeat application needs only a
 * reason; its ratio and agreements are not looked at.
 */
export function applicationProblem({ applyType, reasons, accountRatio, agreements }: EditedApplication) {
  if (applyType === SuixingApplyKind.repeat) return reasons.length ? undefined : '请选择申请原因'
  if (applyType !== SuixingApplyKind.split) return '参数错误'
  if (Math.trunc(Number(accountRatio)) <= highestRefusedRatio) return '分账比例过低，若配送费等情况搭配将无法完成分账'
  if (agreements.length < 2) return '分账情况说明需要上传 分账协议 、服务协议（协议内对服务费、配送费进行解释）'
  return undefined
}

/** `orgId` is the number that it is filed under; `markedOrg` the platform's first one, if that is known. */
export function applicationBody(
  form: EditedApplication,
  orgId: string,
  markedOrg: string | undefined,
  addressOf: AddressOf,
): SuixingApplication {
  // Takes out the form's own lists, which go into the body under other names, and `merchantInfo`,
  // which is not sent.
  const { agreements, scenes, reasons, merchantInfo: _, ...fields } = form
  const body = { ...fields, orgId, remark: markedOrg ? (form.remark ?? '') + markOf(markedOrg) : form.remark }
  if (form.applyType === SuixingApplyKind.repeat)
    return {
      ...body,
      ylSingleAmt: '02',
      applyReason: reasons.join(','),
      assistPictureUrl: scenes.map((key) => addressOf(key)),
    }

  const pictures = (keys: string[]) => keys.map((key) => ({ picUrl: addressOf(key, 1000, 3000) }))
  // The undefined fields must follow `...body`: they override what `newApplication` put into the
  // form, such as the `operaCount` of '1', which only a repeat application keeps.
  return {
    ...body,
    expirationDt: undefined,
    operaCount: undefined,
    settleAccountType: undefined,
    accountRatio: String(form.accountRatio),
    otherPics: [],
    splitWhiteOrg: false,
    agreementPic: pictures(agreements),
    scenesPics: pictures(scenes),
  }
}
