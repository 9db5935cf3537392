import type { AgentBalanceLog } from '@/api/AgentApi'
import { codeTitle, type CodeTable } from '@/core/codeTable'
import { amountToCell, type Column } from '@/core/export'
import { parseTime } from '@/core/time'

export const AgentBillType: CodeTable = {
  0: { title: '默认' },
  1: { title: '订单收益' },
  2: { title: '提现' },
  3: { title: '充值' },
  4: { title: '承担配送费' },
  5: { title: '订单收益' },
  8: { title: '会员卡' },
  9: { title: '商户充值' },
  10: { title: '配送员充值' },
  11: { title: '订单退款' },
  12: { title: '配送订单奖惩' },
  13: { title: '用户充值' },
  14: { title: '膨胀金承担' },
  15: { title: '膨胀金承担退回' },
  16: { title: '配送订单退款' },
  17: { title: '券包活动' },
  18: { title: '满赠活动承担' },
  19: { title: '会员卡退款' },
  20: { title: '代理充值' },
  21: { title: '承担配送费退回' },
  22: { title: '订单小费/打赏' },
  26: { title: '推广员SCRM开通费用' },
  27: { title: '商户SCRM开通费用' },
  28: { title: '配送收支' },
  29: { title: '保险退回' },
  30: { title: '推广收益' },
  31: { title: '下单立返' },
  32: { title: '下单后返' },
  33: { title: '订单下单立返退回' },
  34: { title: '订单下单后返退回' },
  35: { title: '抽奖次数' },
  36: { title: '抽奖礼物' },
}

export const BillSource: CodeTable = {
  0: { title: '默认' },
  1: { title: '系统' },
  2: { title: '代理' },
  3: { title: '商户' },
  4: { title: '用户' },
  5: { title: '配送' },
}

/** An order's income and its refund. */
const sharedWithPlatform = [1, 11]
export const hasPlatformShare = ({ types, area_id }: AgentBalanceLog) => sharedWithPlatform.includes(types) && !!area_id

export const billColumns: Column<AgentBalanceLog>[] = [
  ['订单号', 'order_number'],
  ['区域ID', (row) => (row.area_id ? row.area?.id : '-')],
  ['区域名称', (row) => (row.area_id ? row.area?.title : '-')],
  ['操作时间', (row) => parseTime(row.created_at)],
  ['发生额(元)', (row) => amountToCell(row.balance)],
  ['系统账户余额(元)', (row) => amountToCell(row.after_balance)],
  ['平台发生额(元)', (row) => amountToCell(row.platform_balance)],
  ['来源', (row) => codeTitle(BillSource, row.source)],
  ['类型', (row) => codeTitle(AgentBillType, row.types)],
  ['备注', 'remark'],
]
