/** The fields that link a member or rider to a channel. */
export const personChannels = [
  { field: 'cid', icon: 'appplus', title: 'APP' },
  { field: 'mobile', icon: 'h5', title: 'H5' },
  { field: 'h5_wx_openid', icon: 'wechat', title: '微信公众号' },
  { field: 'mp_wx_openid', icon: 'mpwx', title: '微信小程序' },
  { field: 'wx_work_id', icon: 'wxwork', title: '企业微信' },
  { field: 'ali_user_id', icon: 'alipay', title: '支付宝' },
  { field: 'mp_tt_openid', icon: 'tiktok', title: '抖音小程序' },
  { field: 'mp_ks_openid', icon: 'kuaishou', title: '快手小程序' },
  { field: 'mp_qq_openid', icon: 'qq', title: 'QQ小程序' },
  { field: 'ding_talk_union_id', icon: 'dingtalk', title: '钉钉' },
  { field: 'mag_user_id', icon: 'appplus', title: '马甲APP' },
] as const
/**
 * Derived from the table, so a new row widens this union by itself. It relies on the `as const`
 * above: without that, `field` would be a plain string and a misspelt channel would pass the type
 * check.
 */
export type ChannelField = (typeof personChannels)[number]['field']
