/*
 * Gives the codes of the rider screens their titles and tag colours, along with the order in which
 * some of them are offered. The filter tables begin with the shared entry for 0, while the others
 * list real codes only. Further tables tie an income rule to its figures, and the last function
 * builds the route to one owner's riders.
 */
import { Gender } from '@/api/codes/member'
import {
  DelivererAuditStatus,
  DelivererBindStatus,
  DelivererIncomeRule,
  DelivererScope,
  DelivererWorkState,
} from '@/api/codes/rider'
import type { CodeTable } from '@/core/codeTable'

/** Code 0 is the filters' choice for everything. */
const unfiltered: CodeTable = { 0: { title: '不限' } }

/**
 * The kinds of owner a rider can belong to. There is no entry for 0, unlike in the filter tables
 * below.
 */
export const delivererScopes: CodeTable = {
  [DelivererScope.merchant]: { title: '商户' },
  [DelivererScope.area]: { title: '代理' },
  [DelivererScope.team]: { title: '团队' },
}
export const auditStatuses: CodeTable = {
  ...unfiltered,
  [DelivererAuditStatus.approved]: { title: '通过' },
  [DelivererAuditStatus.pending]: { title: '待审' },
}
export const bindStatuses: CodeTable = {
  ...unfiltered,
  [DelivererBindStatus.enabled]: { title: '正常' },
  [DelivererBindStatus.disabled]: { title: '禁用' },
}
/**
 * The back end doesn't take 0 as "any" here, so `useRiderList` turns it into undefined before
 * sending.
 */
export const workStates: CodeTable = {
  ...unfiltered,
  [DelivererWorkState.resting]: { title: '休息', type: 'info' },
  [DelivererWorkState.working]: { title: '工作', type: 'success' },
}

/** As the lists word them; forms call 0 "保密". */
export const listedGenders: CodeTable = {
  [Gender.unknown]: { title: '-' },
  [Gender.male]: { title: '男' },
  [Gender.female]: { title: '女' },
}
/**
 * The order needs a list of its own, because an object's integer keys are always walked in
 * ascending order, however they are written.
 */
export const genderOrder = [Gender.female, Gender.male, Gender.unknown]

/**
 * `incomeTerms` opens its description with these titles. A rule added here also needs its amounts
 * in `incomeInputs`, a case in `incomeRuleProblem` and an entry in `incomeFigures`.
 */
export const incomeRules: CodeTable = {
  [DelivererIncomeRule.fixed]: { title: '固定金额' },
  [DelivererIncomeRule.distance]: { title: '按距离计算' },
  [DelivererIncomeRule.deliveryFee]: { title: '按订单配送费计算' },
  [DelivererIncomeRule.orderAmount]: { title: '按订单金额计算' },
}
/** By income rule, the figures that set the pay, for `useMethodChoice`. `fixed` is the field of the fixed amount. */
export const incomeFigures = (fixed: string): Record<number, string[]> => ({
  [DelivererIncomeRule.fixed]: [fixed],
  [DelivererIncomeRule.distance]: ['type_distance_km', 'type_distance_min', 'type_distance_km_money'],
  [DelivererIncomeRule.deliveryFee]: ['type_delivery_percent'],
  [DelivererIncomeRule.orderAmount]: ['type_order_percent'],
})

export const deviceModes: CodeTable = {
  108: { title: '默认' },
  109: { title: '键盘' },
  110: { title: '手持' },
  111: { title: '仅音响' },
  112: { title: 'NFC' },
}
/**
 * Puts 112 before 111, which the table's own key order can't do. A new mode has to be entered in
 * both places.
 */
export const deviceModeOrder = [108, 109, 110, 112, 111]

/** The kinds of a rider's ledger entries, held in `source`. */
export const riderBillTypes: CodeTable = {
  1: { title: '订单' },
  2: { title: '提现' },
  3: { title: '订单收付通' },
  4: { title: '提现驳回' },
  5: { title: '商户发单扣款' },
  6: { title: '商户取消订单' },
  7: { title: '订单转单' },
  8: { title: '商户发单退回' },
  9: { title: '商户充值' },
  10: { title: '充值' },
  11: { title: '订单奖惩' },
  12: { title: '订单小费' },
  13: { title: '订单小费退回' },
  14: { title: '订单退回' },
  15: { title: '保险' },
}

/** The list of one owner's riders. */
export const ownerRidersRoute = (types: number, team_id: number) => ({
  path: '/takeout/delivery/team/areaList',
  query: { types, team_id },
})
