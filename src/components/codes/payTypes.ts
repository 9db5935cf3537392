import type { CodeTable, IconEntry } from '@/core/codeTable'

export const payTypes: CodeTable<IconEntry> = {
  0: { title: '-' },
  1: { title: '微信支付', icon: 'wxpay' },
  2: { title: '支付宝', icon: 'alipay' },
  3: { title: '余额支付', icon: 'balance' },
  4: { title: '马甲支付', icon: 'appplus' },
  6: { title: '抖音收银台', icon: 'tiktok' },
  7: { title: '数字人民币', icon: 'dcep' },
  8: { title: '银联', icon: 'bank' },
  9: { title: '现金支付', icon: 'balance' },
  10: { title: '店铺钱包', icon: 'balance' },
  11: { title: '品牌钱包', icon: 'balance' },
  12: { title: '快手收银台', icon: 'kuaishou' },
}
