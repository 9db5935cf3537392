import type { CodeTable } from '@/core/codeTable'

/** The kind of owner that a rider is bound to. It travels as `types`, beside the owner's id in `team_id`. */
export const DelivererScope = { merchant: 1, area: 2, team: 3 } as const
export const DelivererAuditStatus = { approved: 1, pending: 2 } as const
export const DelivererWorkState = { resting: 1, working: 2 } as const
export const DelivererBindStatus = { enabled: 1, disabled: 2 } as const
export const DelivererIncomeRule = { fixed: 1, distance: 2, deliveryFee: 4, orderAmount: 5 } as const

/** Code 0 is the filters' choice for everything. */
const unfiltered: CodeTable = { 0: { title: '不限' } }

export const delivererScopes: CodeTable = { 1: { title: '商户' }, 2: { title: '代理' }, 3: { title: '团队' } }
export const auditStatuses: CodeTable = { ...unfiltered, 1: { title: '通过' }, 2: { title: '待审' } }
export const bindStatuses: CodeTable = { ...unfiltered, 1: { title: '正常' }, 2: { title: '禁用' } }
export const workStates: CodeTable = {
  ...unfiltered,
  1: { title: '休息', type: 'info' },
  2: { title: '工作', type: 'success' },
}

/** As the lists word them; forms call 0 "保密". */
export const listedGenders: CodeTable = { 0: { title: '-' }, 1: { title: '男' }, 2: { title: '女' } }
export const genderOrder = [2, 1, 0]

export const incomeRules: CodeTable = {
  1: { title: '固定金额' },
  2: { title: '按距离计算' },
  4: { title: '按订单配送费计算' },
  5: { title: '按订单金额计算' },
}

export const deviceModes: CodeTable = {
  108: { title: '默认' },
  109: { title: '键盘' },
  110: { title: '手持' },
  111: { title: '仅音响' },
  112: { title: 'NFC' },
}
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
