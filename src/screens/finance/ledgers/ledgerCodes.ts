/*
 * Gives the titles for the numeric codes of finance ledgers: bill types of merchants and of
 * deliveries, business lines, and kinds of time.
 */
import type { CodeEntry, CodeTable } from '@/core/codeTable'

export interface BillType extends CodeEntry {
  /** The entry's number is an order's. */
  ofOrder?: boolean
}

/**
 * Must match the key of 商户提现 in `merchantBillTypes`. It has no such meaning for deliveries, where
 * 4 is 提现驳回日志.
 */
export const withdrawalBill = 4
/**
 * Keys are the codes themselves, not positions, so the gap between 14 and 21 is harmless and
 * entries must not be renumbered.
 */
export const merchantBillTypes: CodeTable<BillType> = {
  1: { title: '商户收益', ofOrder: true },
  2: { title: '店铺退款' },
  3: { title: '平台发放' },
  4: { title: '商户提现' },
  5: { title: '提现驳回' },
  6: { title: '商户收益(平台补差)', ofOrder: true },
  7: { title: '余额转移' },
  8: { title: '订单满赠' },
  9: { title: '品牌收益' },
  10: { title: '卡券收益' },
  11: { title: '店铺会员充值' },
  12: { title: '开通SCRM' },
  13: { title: '分账超时/分离结算', ofOrder: true },
  14: { title: '商户充值' },
  21: { title: '运营账户充值' },
}

/**
 * Numbered independently of the merchant codes: 1 is 订单日志 here but 商户收益 there, so a code must be
 * looked up in its own table.
 */
export const deliveryBillTypes: CodeTable<BillType> = {
  0: { title: '默认' },
  1: { title: '订单日志', ofOrder: true },
  2: { title: '提现日志' },
  3: { title: '订单收付通日志' },
  4: { title: '提现驳回日志' },
  5: { title: '商户发单扣款日志' },
  6: { title: '商户取消订单' },
  7: { title: '订单转单' },
  8: { title: '商户发单退回日志' },
  9: { title: '商户充值日志' },
  10: { title: '后台充值' },
  11: { title: '订单奖惩' },
  12: { title: '订单消费' },
  13: { title: '订单消费退回' },
  14: { title: '订单退回' },
  15: { title: '保险' },
  16: { title: '保险退回' },
  17: { title: 'App服务费', ofOrder: true },
}

export const businessLines: CodeTable = { 0: { title: '默认' }, 1: { title: '外卖' } }
export const timeKinds: CodeTable = { 0: { title: '下单时间' }, 1: { title: '操作时间' } }
