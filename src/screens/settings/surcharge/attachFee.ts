/*
 * Makes, opens, checks and packs surcharge rules, for tips and for services. A rule enters the
 * form through `newFee` or `feeForm`, `feeProblem` compares it with the rule as it was opened, and
 * `feeBody` turns it back into a record. The ladder lives apart from `list` in between, so the
 * three functions that build or unpack the form must agree on it.
 */
import { AttachFeeKind } from '@/api/codes/settings'
import type { AttachFee, AttachFeeLadder } from '@/api/records/merchantSettings'
import type { CodeEntry, CodeTable } from '@/core/codeTable'
import { isSame } from '@/core/merge'
import { add } from '@/core/money'
import type { RecordProblem } from '@/core/record'
import { randomId } from '@/core/tools'

export type Family = 'tip' | 'service'
/** Where rules are edited: in the document that is handed out to many shops, or in one shop's list. */
export type Host = 'batch' | 'shop'

export const attachFeeKinds: CodeTable = {
  [AttachFeeKind.merchant]: { title: '商户服务', type: 'success' },
  [AttachFeeKind.delivery]: { title: '配送服务', type: 'primary' },
  [AttachFeeKind.tip]: { title: '附加小费', type: 'warning' },
}

export const people = 5
const carriedOrders = 7
/** Each AttachType: what a ladder measures. */
export const attachTypes: CodeTable<CodeEntry & { unit?: string }> = {
  0: { title: '默认' },
  1: { title: '重量', unit: '克' },
  2: { title: '数量', unit: '份' },
  3: { title: '楼宇', unit: '层' },
  4: { title: '距离', unit: '米' },
  6: { title: '金额', unit: '元' },
  [carriedOrders]: { title: '背单', unit: '单' },
  [people]: { title: '人数', unit: '人' },
}
/**
 * Carried orders can be measured for services only, and people only for the merchant's kind of
 * fee.
 */
export const measuresOf = (family: Family, kind: number) => [
  ...[0, 1, 2, 3, 4, 6],
  ...(family === 'service' ? [carriedOrders] : []),
  ...(kind === AttachFeeKind.merchant ? [people] : []),
]

/**
 * The deliverer must stay last, because tips take the first three shares by position.
 */
const shares = [
  { field: 'platform_percent', title: '平台' },
  { field: 'chain_percent', title: '品牌' },
  { field: 'merchant_percent', title: '商户' },
  { field: 'deliverer_percent', title: '配送员' },
] as const
export const families = {
  tip: {
    title: '附加小费',
    feeLabel: '配送小费',
    addText: '新增小费',
    sharesLabel: '小费承担',
    shares: shares.slice(0, 3),
  },
  service: { title: '附加服务', feeLabel: '服务费', addText: '新增服务', sharesLabel: '收益分配', shares: [...shares] },
}

/** The ladder is edited beside `list`, which stays as stored while the rule has no measure. */
export type EditedFee = AttachFee & { ladder: AttachFeeLadder[] }

const newGuid = () => randomId(6)
/**
 * The fee starts as null, so a new step counts as incomplete until one is entered; 0 will do.
 */
export const newStep = (family: Family): AttachFeeLadder => ({
  unit: 1,
  unit_fee: null,
  ...(family === 'service' && { add_time: 0 }),
})

/**
 * Only a batch rule gets a `guid` and a preset `attach_types`. A new service in a shop starts
 * without shares, which `sharesOf` reads as zeros.
 */
export function newFee(family: Family, host: Host): EditedFee {
  const inBatch = host === 'batch'
  const own =
    family === 'tip'
      ? { types: AttachFeeKind.tip, platform_percent: 0, chain_percent: 0, merchant_percent: 100 }
      : {
          types: AttachFeeKind.delivery,
          add_time: 0,
          loc_type: [],
          ...(inBatch && { platform_percent: 100, chain_percent: 0, merchant_percent: 0, deliverer_percent: 0 }),
        }
  return {
    status: 1,
    title: '',
    is_required: 1,
    fee: null,
    action_type: [],
    work_at: [],
    ladder: [newStep(family)],
    ...own,
    ...(inBatch && { attach_types: 0, guid: newGuid() }),
  }
}

/**
 * A rule without steps gets a fresh one, so there is something to fill in once a measure is
 * chosen. `list` itself stays in the form untouched.
 */
export const feeForm = (rule: AttachFee, family: Family): EditedFee => ({
  ...rule,
  attach_types: rule.attach_types ?? 0,
  action_type: rule.action_type ?? [],
  work_at: rule.work_at ?? [],
  ladder: rule.list?.length ? rule.list : [newStep(family)],
  ...(family === 'service' && { loc_type: rule.loc_type ?? [] }),
})

/**
 * With `attach_types` 0 or missing the ladder is dropped and `list` goes back as it came, if there
 * was one.
 */
export const feeBody = ({ ladder, ...rule }: EditedFee): AttachFee =>
  rule.attach_types ? { ...rule, list: ladder } : rule

/**
 * A missing share equals 0, so filling in zeros is no change.
 */
const sharesOf = (rule: AttachFee) => shares.map(({ field }) => rule[field] ?? 0)

/** `opened` is the rule as the drawer showed it first. */
export function feeProblem(form: EditedFee, family: Family, host: Host, opened?: AttachFee): RecordProblem | undefined {
  // Service shares are checked only after a change, so a rule stored with a sum of 90 can still
  // get a new title.
  const hasNewShares = family === 'service' && !!opened && !isSame(sharesOf(form), sharesOf(opened))
  if (hasNewShares && add(...sharesOf(form)) !== 100) return '收益总和应为100%'
  // Tips in the batch document are checked even when unchanged; in a shop they are not checked.
  const borne = add(form.platform_percent, form.merchant_percent, form.chain_percent)
  if (host === 'batch' && family === 'tip' && borne !== 100) return '小费承担总合应为100%'
  // The negated comparison also catches a unit that is no number. A fee of 0 is complete, while
  // null, undefined and empty text are not.
  const isIncomplete = ({ unit, unit_fee }: AttachFeeLadder) => !(Number(unit) >= 1) || (unit_fee ?? '') === ''
  if (form.attach_types && form.ladder.some(isIncomplete)) return { type: 'error', message: '阶梯设置不能为空' }
  return undefined
}
