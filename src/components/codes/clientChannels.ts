import type { CodeTable, IconEntry } from '@/core/codeTable'

export const clientChannels: CodeTable<IconEntry> = {
  0: { title: '收银台', icon: 'b-cashier' },
  1: { title: '微信公众号', icon: 'wechat' },
  2: { title: '微信小程序', icon: 'mpwx' },
  3: { title: 'H5', icon: 'h5' },
  4: { title: 'APP', icon: 'appplus' },
  5: { title: '钉钉微应用', icon: 'dingtalk' },
  6: { title: 'QQ小程序', icon: 'qq' },
  7: { title: '马甲APP', icon: 'appplus' },
  8: { title: '支付宝小程序', icon: 'alipay' },
  9: { title: '抖音小程序', icon: 'tiktok' },
  10: { title: '快手小程序', icon: 'kuaishou' },
}
/** The order in which channels are offered. */
export const clientChannelOrder = [0, 1, 2, 8, 3, 4, 6, 9, 10, 7, 5]
