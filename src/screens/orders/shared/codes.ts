/*
 * Holds the lookup tables that turn codes of the order screens into a Chinese title and, where a
 * screen needs it, a tag type, colours or an icon. Where a table starts from another by spreading
 * it, the entries written after the spread replace those with the same key. `lineMark` and
 * `distributeStates` compute their texts: the first looks up the state of a goods line and adds a
 * count, the second builds a table from configurable words. A code without an entry has no text of
 * its own, and `lineMark` shows a dash for it.
 */
import { ComboUseStatus } from '@/api/codes/combo'
import { PayType, PromotionFeeStatus, SettlementStatus } from '@/api/codes/money'
import {
  ComboType,
  DeliveryMethod,
  DeliveryStatus,
  DispatchKind,
  OrderGoodsStatus,
  OrderType,
  RefundSource,
  SetMealSource,
} from '@/api/codes/order'
import { OrderLogLevel } from '@/api/codes/system'
import { payTypes } from '@/components/codes/payTypes'
import type { OrderGoodsLine } from '@/api/OrderApi'
import { codeEntry, type CodeEntry, type CodeTable, type IconEntry } from '@/core/codeTable'

export const orderTypes: CodeTable = {
  [OrderType.takeout]: { title: '外卖' },
  [OrderType.pickup]: { title: '自取' },
  [OrderType.inStore]: { title: '店内' },
  [OrderType.facePay]: { title: '当面付' },
  [OrderType.combo]: { title: '套餐' },
  [OrderType.cps]: { title: 'CPS' },
}

/** The texts with which an order is sent out; lists and the detail tag an order by `deliveryMethodTags`. */
export const deliveryMethods: CodeTable = {
  [DeliveryMethod.platform]: { title: '平台配送', type: 'success' },
  [DeliveryMethod.shop]: { title: '商家自配', type: 'info' },
  [DeliveryMethod.pickup]: { title: '到店自取', type: 'warning' },
  [DeliveryMethod.aggregated]: { title: '聚合配送', type: 'primary' },
}
/**
 * The shop's entry has to follow the spread, since the later of two equal keys wins. Here
 * `DeliveryMethod.shop` reads 店内配送, while `deliveryMethods` keeps 商家自配; the other three entries
 * are the same in both tables.
 */
export const deliveryMethodTags: CodeTable = {
  ...deliveryMethods,
  [DeliveryMethod.shop]: { title: '店内配送', type: 'info' },
}

/** How a delivery reached its rider. */
export const dispatchKinds: CodeTable = {
  [DispatchKind.grabbed]: { title: '抢单' },
  [DispatchKind.bySystem]: { title: '系统派单' },
  [DispatchKind.byPlatform]: { title: '平台派单' },
}

/**
 * The two payment types are bound to throwaway names so that the rest pattern leaves them out. The
 * rest is a new object and `payTypes` keeps all its entries, but a type added there later also
 * appears in both tables below, unless it is taken out here.
 */
const { [PayType.brandWallet]: _, [PayType.kuaishou]: __, ...upToShopWallet } = payTypes
/** The order lists know no brand wallet and no Kuaishou. */
export const listPayTypes: CodeTable<IconEntry> = upToShopWallet
/** A refund without a way of payment went to the balance. */
export const refundPayTypes: CodeTable<IconEntry> = {
  ...upToShopWallet,
  [PayType.none]: { title: '余额支付', icon: 'balance' },
}

/**
 * The look of a badge for an order that came in through another platform: text and background
 * colour are required, so that the title can be drawn even without a logo.
 */
export interface OutsidePlatform extends CodeEntry {
  color: string
  background: string
  /**
   * Missing for 103, so whoever draws the badge must manage with the title alone.
   */
  logo?: string
}
/**
 * The keys are plain numbers with no enum behind them, so the compiler can't notice a wrong or
 * forgotten one. 102 and 117 are different platforms that share one logo file.
 */
export const outsidePlatforms: CodeTable<OutsidePlatform> = {
  101: { title: '美团', background: '#fead00', color: '#000', logo: 'assets/sv/meituan.png' },
  102: { title: '淘宝闪购', background: '#fb6b1d', color: '#fff', logo: 'assets/sv/tb.jpg' },
  103: { title: '其他', background: '#13ce66', color: '#fff' },
  117: { title: '饿百零售', background: '#40a0ff', color: '#fff', logo: 'assets/sv/tb.jpg' },
  118: { title: '抖店', background: '#161823', color: '#fff', logo: 'assets/sv/douyin.png' },
}

/**
 * `returned` is also the entry that `lineMark` borrows for lines whose own status still says to be
 * paid or paid.
 */
export const orderGoodsStatuses: CodeTable = {
  [OrderGoodsStatus.toPay]: { title: '待支付', type: 'info' },
  [OrderGoodsStatus.paid]: { title: '已支付', type: 'success' },
  [OrderGoodsStatus.partlyRefunded]: { title: '部分退款', type: 'warning' },
  [OrderGoodsStatus.refunded]: { title: '已退款', type: 'danger' },
  [OrderGoodsStatus.unpaid]: { title: '未支付', type: 'danger' },
  [OrderGoodsStatus.returned]: { title: '已退菜', type: 'danger' },
}
/** What those who pack the goods must know of a line, with how many went back; of a paid one nothing. */
export function lineMark({ status, refund_num }: Pick<OrderGoodsLine, 'status' | 'refund_num'>) {
  // What goes back before it is paid leaves the status as it is.
  const isReturned = !!refund_num && (status === OrderGoodsStatus.toPay || status === OrderGoodsStatus.paid)
  // Paid with nothing returned is the normal case and gets no mark, so callers must expect
  // undefined. With a `refund_num` of 0 or none, `isReturned` is false; with 2 the line goes on
  // and is marked although its status still says paid.
  if (status === OrderGoodsStatus.paid && !isReturned) return undefined
  // A returned line is looked up as `returned` instead of by its own status. A status that the
  // table doesn't know falls back to `unknownMark`, without which the destructuring would throw on
  // undefined.
  const { title, type } = codeEntry(orderGoodsStatuses, isReturned ? OrderGoodsStatus.returned : status) ?? unknownMark
  // Only these two cases carry a count. A fully refunded line concerns the whole quantity, so its
  // title stands alone.
  const isPart = isReturned || status === OrderGoodsStatus.partlyRefunded
  // A paid line with `refund_num` 2 gives 已退菜x2, a partly refunded one with 1 gives 部分退款x1. A
  // partly refunded line without a number keeps the bare title, so that no "x0" or "xundefined"
  // appears.
  return { title: isPart && refund_num ? `${title}x${refund_num}` : title, type }
}
/**
 * Declared below the function that uses it, which works because `lineMark` reads it only when
 * called. Calling `lineMark` while this module is still loading, above this line, would throw.
 */
const unknownMark: CodeEntry = { title: '-', type: 'info' }
export const orderGoodsKinds: CodeTable = {
  [ComboType.groupBuy]: { title: '团购', type: 'success' },
  [ComboType.voucher]: { title: '代金券', type: 'warning' },
  [ComboType.timesCard]: { title: '次卡', type: 'primary' },
}
export const comboSources: CodeTable = {
  [SetMealSource.douyin]: { title: '抖音', type: 'info' },
  [SetMealSource.platform]: { title: '平台', type: 'primary' },
  [SetMealSource.meituan]: { title: '美团', type: 'warning' },
}
/** What became of a bought set meal. */
export const comboStates: CodeTable = {
  [ComboUseStatus.unused]: { title: '待使用', type: 'primary' },
  [ComboUseStatus.used]: { title: '已使用', type: 'success' },
  [ComboUseStatus.refunded]: { title: '已退款', type: 'danger' },
  [ComboUseStatus.expired]: { title: '已过期', type: 'info' },
}

/** Only settled orders have a row. */
export const splitSettleStatuses: CodeTable = {
  [SettlementStatus.settled]: { title: '已结算' },
  [SettlementStatus.shared]: { title: '已结算(分账)' },
  [SettlementStatus.toppedUp]: { title: '已结算(补差)' },
  [SettlementStatus.sharedAndToppedUp]: { title: '已结算(分账&补差)' },
}
/**
 * Keyed by bare numbers, unlike the settlement table above, so a change of these codes shows up in
 * no type check.
 */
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
  // The parameter defaults cover only undefined, whereas `||` also replaces an empty setting.
  // Called without arguments, the table reads 非推广订单 and 推广金待发放; with a `fee_title` of 佣金 the
  // latter becomes 佣金待发放.
  const fee = fee_title || '推广金'
  return {
    [PromotionFeeStatus.none]: { title: `非${title || '推广'}订单` },
    [PromotionFeeStatus.toPay]: { title: `${fee}待发放`, type: 'info' },
    [PromotionFeeStatus.frozen]: { title: `${fee}冻结中`, type: 'danger' },
    [PromotionFeeStatus.paid]: { title: `${fee}已发放`, type: 'success' },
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

export const orderLogLevels: CodeTable = {
  [OrderLogLevel.everybody]: { title: '所有人可见' },
  [OrderLogLevel.platformAndAgents]: { title: '仅平台和代理可见' },
}

/** Who bears a refund; 6 is an older word for the shop. */
export const refundSources: CodeTable = {
  0: { title: '-' },
  [RefundSource.platform]: { title: '平台' },
  [RefundSource.agent]: { title: '代理' },
  [RefundSource.merchant]: { title: '商户' },
  [RefundSource.member]: { title: '用户' },
  [RefundSource.deliverer]: { title: '配送员' },
  [RefundSource.merchantBefore]: { title: '商户' },
}

/**
 * These entries carry a `color` of their own instead of a tag `type`, so a view that reads only
 * `type` finds nothing here. Colours repeat: failed, cancelled, abnormal and never sent share one
 * red, so the title has to tell them apart.
 */
export const deliveryStatuses: CodeTable = {
  [DeliveryStatus.none]: { title: '-', color: '#95a5a6' },
  [DeliveryStatus.toAccept]: { title: '待接单', color: '#95a5a6' },
  [DeliveryStatus.toCollect]: { title: '待取货', color: '#e67e22' },
  [DeliveryStatus.atShop]: { title: '已到店', color: '#f1c40f' },
  [DeliveryStatus.onTheWay]: { title: '配送中', color: '#3498db' },
  [DeliveryStatus.arrived]: { title: '已送达', color: '#16a085' },
  [DeliveryStatus.completed]: { title: '已完成', color: '#27ae60' },
  [DeliveryStatus.failed]: { title: '配送失败', color: '#ff4040' },
  [DeliveryStatus.cancelled]: { title: '退款/取消', color: '#ff4040' },
  [DeliveryStatus.toAcceptByCarrier]: { title: '第三方团队待接单', color: '#95a5a6' },
  [DeliveryStatus.abnormal]: { title: '订单配送异常', color: '#ff4040' },
  [DeliveryStatus.arrivedByCarrier]: { title: '第三方送达', color: '#27ae60' },
  [DeliveryStatus.neverSent]: { title: '超时未发单取消', color: '#ff4040' },
}

/** Which printers print, and by which of the shop's templates. */
export const printerKinds: CodeTable = { 0: { title: '全部' }, 1: { title: '小票' }, 2: { title: '标签' } }
/**
 * 0 is a real entry, the default plan, so a check for a falsy plan would mistake it for a missing
 * one.
 */
export const printPlans: CodeTable = {
  0: { title: '默认' },
  1: { title: '方案A' },
  2: { title: '方案B' },
  3: { title: '方案C' },
}
