import { payTypes } from '@/components/codes/payTypes'
import type { CodeEntry, CodeTable, IconEntry } from '@/core/codeTable'

export const orderTypes: CodeTable = {
  1: { title: '外卖' },
  2: { title: '自取' },
  3: { title: '店内' },
  4: { title: '当面付' },
  5: { title: '套餐' },
  105: { title: 'CPS' },
}

/** The texts with which an order is sent out; lists and the detail tag an order by `deliveryMethodTags`. */
export const deliveryMethods: CodeTable = {
  1: { title: '平台配送', type: 'success' },
  2: { title: '商家自配', type: 'info' },
  3: { title: '到店自取', type: 'warning' },
  4: { title: '聚合配送', type: 'primary' },
}
export const deliveryMethodTags: CodeTable = { ...deliveryMethods, 2: { title: '店内配送', type: 'info' } }

/** How a delivery reached its rider. */
export const dispatchKinds: CodeTable = { 1: { title: '抢单' }, 2: { title: '系统派单' }, 3: { title: '平台派单' } }

const { 11: _, 12: __, ...upToShopWallet } = payTypes
/** The order lists know no brand wallet and no Kuaishou. */
export const listPayTypes: CodeTable<IconEntry> = upToShopWallet
/** A refund without a way of payment went to the balance. */
export const refundPayTypes: CodeTable<IconEntry> = { ...upToShopWallet, 0: { title: '余额支付', icon: 'balance' } }

/** From here on a channel is an outside platform whose orders are pulled in. */
export const firstOutsideChannel = 101
export interface OutsidePlatform extends CodeEntry {
  color: string
  background: string
  logo?: string
}
export const outsidePlatforms: CodeTable<OutsidePlatform> = {
  101: { title: '美团', background: '#fead00', color: '#000', logo: 'assets/sv/meituan.png' },
  102: { title: '淘宝闪购', background: '#fb6b1d', color: '#fff', logo: 'assets/sv/tb.jpg' },
  103: { title: '其他', background: '#13ce66', color: '#fff' },
  117: { title: '饿百零售', background: '#40a0ff', color: '#fff', logo: 'assets/sv/tb.jpg' },
  118: { title: '抖店', background: '#161823', color: '#fff', logo: 'assets/sv/douyin.png' },
}

export const orderGoodsStatuses: CodeTable = {
  0: { title: '待支付', type: 'info' },
  1: { title: '已支付', type: 'success' },
  2: { title: '部分退款', type: 'warning' },
  3: { title: '已退款', type: 'danger' },
  4: { title: '未支付', type: 'danger' },
  5: { title: '已退菜', type: 'danger' },
}
export const voucherKind = 2
export const orderGoodsKinds: CodeTable = {
  1: { title: '团购', type: 'success' },
  [voucherKind]: { title: '代金券', type: 'warning' },
  3: { title: '次卡', type: 'primary' },
}
export const comboSources: CodeTable = {
  1: { title: '抖音', type: 'info' },
  2: { title: '平台', type: 'primary' },
  3: { title: '美团', type: 'warning' },
}
/** What became of a bought set meal. */
export const comboStates: CodeTable = {
  1: { title: '待使用', type: 'primary' },
  2: { title: '已使用', type: 'success' },
  3: { title: '已退款', type: 'danger' },
  4: { title: '已过期', type: 'info' },
}

/** Only settled orders have a row. */
export const splitSettleStatuses: CodeTable = {
  1: { title: '已结算' },
  3: { title: '已结算(分账)' },
  4: { title: '已结算(补差)' },
  5: { title: '已结算(分账&补差)' },
}
export const splitResults: CodeTable<IconEntry> = {
  1: { title: '处理中', type: 'warning', icon: 'form-time' },
  2: { title: '分账成功', type: 'success', icon: 'checkmark-circle' },
  3: { title: '分账失败', type: 'danger', icon: 'b-warn' },
  4: { title: '已回退', type: 'info', icon: 'back' },
}

/** What a promoter gets of an order, in the words of the promotion settings. */
export function distributeStates({
  title = '',
  fee_title = '',
}: { title?: string; fee_title?: string } = {}): CodeTable {
  const fee = fee_title || '推广金'
  return {
    0: { title: `非${title || '推广'}订单` },
    1: { title: `${fee}待发放`, type: 'info' },
    2: { title: `${fee}冻结中`, type: 'danger' },
    3: { title: `${fee}已发放`, type: 'success' },
  }
}

/** Why an outside delivery failed. */
export const deliveryCancelReasons: CodeTable = {
  1: { title: '第三方平台原因' },
  2: { title: '配送员撤单' },
  4003: { title: '托寄物丢失或损坏' },
  1001: { title: '商家出货慢' },
  2010: { title: '商家出货慢' },
  3004: { title: '实名认证校验失败' },
  1007: { title: '更改取货地址' },
  2001: { title: '顾客电话无法接通' },
  2004: { title: '更改期望送达时间' },
  2005: { title: '顾客拒收' },
  2008: { title: '顾客不在家' },
  2009: { title: '更改送货地址' },
  4001: { title: '配送地址错误' },
  4002: { title: '其他' },
}

/** A report of level 2 is not for shops. */
export const orderLogLevels: CodeTable = { 1: { title: '所有人可见' }, 2: { title: '仅平台和代理可见' } }

/** Who bears a refund; 6 is an older word for the shop. */
export const refundSources: CodeTable = {
  0: { title: '-' },
  1: { title: '平台' },
  2: { title: '代理' },
  3: { title: '商户' },
  4: { title: '用户' },
  5: { title: '配送员' },
  6: { title: '商户' },
}

export const deliveryStatuses: CodeTable = {
  0: { title: '-', color: '#95a5a6' },
  1: { title: '待接单', color: '#95a5a6' },
  2: { title: '待取货', color: '#e67e22' },
  3: { title: '已到店', color: '#f1c40f' },
  4: { title: '配送中', color: '#3498db' },
  5: { title: '已送达', color: '#16a085' },
  6: { title: '已完成', color: '#27ae60' },
  7: { title: '配送失败', color: '#ff4040' },
  8: { title: '退款/取消', color: '#ff4040' },
  9: { title: '第三方团队待接单', color: '#95a5a6' },
  11: { title: '订单配送异常', color: '#ff4040' },
  12: { title: '第三方送达', color: '#27ae60' },
  13: { title: '超时未发单取消', color: '#ff4040' },
}

/** Which printers print, and by which of the shop's templates. */
export const printerKinds: CodeTable = { 0: { title: '全部' }, 1: { title: '小票' }, 2: { title: '标签' } }
export const printPlans: CodeTable = {
  0: { title: '默认' },
  1: { title: '方案A' },
  2: { title: '方案B' },
  3: { title: '方案C' },
}
