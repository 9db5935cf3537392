/*
 * Tables from the codes of members, their bills, recharges and points to the titles, tag types and
 * icons that stand for them. They hold data only, and a lookup depends on using the table that
 * belongs to the field, since one number means different things in different tables.
 */
import { Gender, MemberRechargeStatus, MemberStatus } from '@/api/codes/member'
import { payTypes } from '@/components/codes/payTypes'
import type { CodeTable, IconEntry } from '@/core/codeTable'

export const memberStatuses: CodeTable = {
  0: { title: '未知', type: 'warning' },
  [MemberStatus.normal]: { title: '正常', type: 'success' },
  [MemberStatus.banned]: { title: '禁用', type: 'danger' },
}

export const genders: CodeTable = {
  [Gender.unknown]: { title: '保密' },
  [Gender.male]: { title: '男' },
  [Gender.female]: { title: '女' },
}

/**
 * Codes 13 to 16 have no entry. The numbers don't match those of scoreSources: 签到获取 is 11 here and
 * 1 there.
 */
export const memberBillTypes: CodeTable = {
  1: { title: '后台充值' },
  2: { title: '用户充值' },
  3: { title: '用户支付' },
  4: { title: '用户退款' },
  5: { title: '用户充值退款' },
  6: { title: '下单立返' },
  7: { title: '下单后返' },
  8: { title: '订单下单立返退款' },
  9: { title: '下单后返退款' },
  10: { title: '推广员提现' },
  11: { title: '签到获取' },
  12: { title: '满返' },
  17: { title: '满返退回' },
  18: { title: '确认收货发放积分' },
  19: { title: '抽奖扣除' },
  20: { title: '抽奖礼物' },
  21: { title: '抽奖失败退回积分' },
  22: { title: '订单抵扣' },
  23: { title: '订单抵扣退回' },
}

/**
 * The entries for 0 and 5 must follow the spread, or those of payTypes would win wherever it has
 * the same codes.
 */
export const billPayTypes: CodeTable<IconEntry> = {
  ...payTypes,
  0: { title: '余额支付', icon: 'balance' },
  5: { title: '后台充值', icon: 'balance' },
}

export const memberRechargeStatuses: CodeTable = {
  [MemberRechargeStatus.paying]: { title: '支付中', type: 'primary' },
  [MemberRechargeStatus.done]: { title: '充值成功', type: 'success' },
  [MemberRechargeStatus.failed]: { title: '充值失败', type: 'warning' },
  [MemberRechargeStatus.refunded]: { title: '充值退款', type: 'danger' },
}

/**
 * Codes 5 and 6 both return an instant reward; their titles differ by when that happens.
 */
export const scoreSources: CodeTable = {
  0: { title: '后台充值' },
  1: { title: '签到获取' },
  2: { title: '满返' },
  3: { title: '下单立返' },
  4: { title: '下单后返' },
  5: { title: '订单下单立返退回(确认收货后处理)' },
  6: { title: '订单下单立返退回(退款前操作)' },
  7: { title: '满返退回' },
  8: { title: '确认收货发放积分' },
  9: { title: '抽奖扣除' },
  10: { title: '抽奖礼物' },
  11: { title: '抽奖失败退回积分' },
  12: { title: '订单抵扣' },
  13: { title: '订单抵扣退回' },
}
