/*
 * Gives each client channel its title and icon in a table looked up by code, and the sequence for
 * showing them in a separate array. The array is needed because JavaScript lists an object's
 * integer keys in ascending order, however they were written. Nothing checks one against the
 * other, so a new channel has to be added to both.
 */
import { ClientChannel } from '@/api/codes/channel'
import type { CodeTable, IconEntry } from '@/core/codeTable'

export const clientChannels: CodeTable<IconEntry> = {
  [ClientChannel.cashier]: { title: '收银台', icon: 'b-cashier' },
  [ClientChannel.wechatAccount]: { title: '微信公众号', icon: 'wechat' },
  [ClientChannel.wechatMiniProgram]: { title: '微信小程序', icon: 'mpwx' },
  [ClientChannel.h5]: { title: 'H5', icon: 'h5' },
  [ClientChannel.app]: { title: 'APP', icon: 'appplus' },
  [ClientChannel.dingtalk]: { title: '钉钉微应用', icon: 'dingtalk' },
  [ClientChannel.qqMiniProgram]: { title: 'QQ小程序', icon: 'qq' },
  [ClientChannel.magApp]: { title: '马甲APP', icon: 'appplus' },
  [ClientChannel.alipayMiniProgram]: { title: '支付宝小程序', icon: 'alipay' },
  [ClientChannel.douyinMiniProgram]: { title: '抖音小程序', icon: 'tiktok' },
  [ClientChannel.kuaishouMiniProgram]: { title: '快手小程序', icon: 'kuaishou' },
}
/** The order in which channels are offered. */
export const clientChannelOrder = [
  ClientChannel.cashier,
  ClientChannel.wechatAccount,
  ClientChannel.wechatMiniProgram,
  ClientChannel.alipayMiniProgram,
  ClientChannel.h5,
  ClientChannel.app,
  ClientChannel.qqMiniProgram,
  ClientChannel.douyinMiniProgram,
  ClientChannel.kuaishouMiniProgram,
  ClientChannel.magApp,
  ClientChannel.dingtalk,
]
