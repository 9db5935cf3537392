/** `channel` of an order, visit or activity: the client through which customers come. */
export const ClientChannel = {
  cashier: 0,
  wechatAccount: 1,
  wechatMiniProgram: 2,
  h5: 3,
  app: 4,
  dingtalk: 5,
  qqMiniProgram: 6,
  magApp: 7,
  alipayMiniProgram: 8,
  douyinMiniProgram: 9,
  kuaishouMiniProgram: 10,
}

/** From here on a channel is an outside platform whose orders are pulled in. */
export const firstOutsideChannel = 101
