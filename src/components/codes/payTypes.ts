/*
 * Gives each way of paying its title and icon, looked up by code; `none` has no icon, so a reader
 * must cope without one, and several ways share "balance", so only the title tells them apart.
 */
import { PayType } from '@/api/codes/money'
import type { CodeTable, IconEntry } from '@/core/codeTable'

export const payTypes: CodeTable<IconEntry> = {
  [PayType.none]: { title: '-' },
  [PayType.wechat]: { title: '微信支付', icon: 'wxpay' },
  [PayType.alipay]: { title: '支付宝', icon: 'alipay' },
  [PayType.balance]: { title: '余额支付', icon: 'balance' },
  [PayType.magApp]: { title: '马甲支付', icon: 'appplus' },
  [PayType.douyin]: { title: '抖音收银台', icon: 'tiktok' },
  [PayType.digitalYuan]: { title: '数字人民币', icon: 'dcep' },
  [PayType.unionPay]: { title: '银联', icon: 'bank' },
  [PayType.cash]: { title: '现金支付', icon: 'balance' },
  [PayType.merchantWallet]: { title: '店铺钱包', icon: 'balance' },
  [PayType.brandWallet]: { title: '品牌钱包', icon: 'balance' },
  [PayType.kuaishou]: { title: '快手收银台', icon: 'kuaishou' },
}
