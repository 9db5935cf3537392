/** Shops and promoters withdraw by the same rules. */
export const withdrawTips = {
  percent: '申请提现时，每笔申请提现扣除的费用，默认为空，即提现不扣费，支持填写小数如：1.11',
  fee: [
    '最高金额设置为0， 表示不限制最高提现手续费。',
    '提现时，提现手续费的上下限，最高为空时，表示不限制扣除的提现手续费',
  ],
  daily: '每日可提现最高额度，不做限制则不填写',
}
