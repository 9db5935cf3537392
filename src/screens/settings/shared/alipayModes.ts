/** How an account takes payments at Alipay. */
export const alipayModes = { 1: { title: '普通商户' }, 2: { title: '直付通' } }
