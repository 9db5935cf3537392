import type { OrderGoodsLine, OrderSettlement } from '@/api/OrderApi'
import type { GoodsSku, RakeRecord } from '@/api/MerchantApi'
import { DeliveryMethod, OrderGoodsStatus, OrderType } from '@/api/codes/order'
import { number, yuan } from '../../kit'
import type { GoodsOffer, StoredGoods } from '../goods/goods'
import { lineAmount, sum } from '../instore/bills'
import { rakesOf } from './commission'
import { feeOf, feesPaid, paymentFee } from './orderPayments'
import type { OrderRow } from './orderRecords'

/** An offer that platform and agent pay for, each with its part in yuan. */
export interface Subsidy extends Shares {
  kind: 'red' | 'platform_new_member' | 'merchant_new_member' | 'bargain_goods' | 'full_send'
}

/** What platform and agent bear of an offer, in yuan. */
export interface Shares {
  platform: number
  agent: number
}
/** What an activity takes off, and who pays for it: the shop bears what platform and agent leave. */
export interface Reduction extends Shares {
  amount: number
  /** Past orders don't tell which one it was. */
  activity?: number
}
const noReduction: Reduction = { amount: 0, platform: 0, agent: 0 }
export const shopsPart = ({ amount, platform, agent }: Reduction) => yuan(amount - platform - agent)

/** These lower the price. The other kinds pay the shop back for an offer of its own. */
export const priceSubsidies: Partial<Record<Subsidy['kind'], string>> = {
  red: '红包',
  platform_new_member: '平台新客立减',
  bargain_goods: '特价商品',
}

export interface Basket {
  lines: OrderGoodsLine[]
  /** Kind of order and who delivers it, as on the order. */
  types: number
  delivery_method: number
  /** The shop's. Without one there is no agent: the platform has his share, and bears his part of offers. */
  area_id?: number
  /** What the shop pays the platform for this kind of order. */
  commission?: RakeRecord
  /** What a branch pays its main store. */
  chain?: { head: number; rake: RakeRecord }
  /** For the boxes of all dishes. */
  boxes?: number
  delivery?: number
  /** Taken off: for the size of the order, for a first order, of the delivery fee. */
  fullReduction?: Reduction
  newUser?: number
  deliveryReduction?: Reduction
  /** What the shop gets back for each portion at a special price, by the line's id. */
  specialPrices?: Record<number, Shares>
  subsidy?: Subsidy
  /** What the customer pays where it differs from all this. The shop bears the difference. */
  agreed?: number
}

type Amounts = Pick<
  OrderRow,
  | 'order_price'
  | 'goods_price'
  | 'package_price'
  | 'box_price'
  | 'delivery_price'
  | 'delivery_pay_price'
  | 'discounted_price'
  | 'full_reduction_price'
  | 'new_user_price'
  | 'goods_activity_price'
  | 'platform_delivery_price'
  | 'merchant_mul_delivery'
  | 'goods_rake_price'
  | 'package_rake_price'
  | 'box_rake_price'
  | 'delivery_rake_price'
  | 'platform_delivery_balance'
  | 'goods_num'
> & { pay_price: number; item: OrderSettlement & { balance: number } }

export function lineOf(
  id: number,
  goods: StoredGoods,
  count: number,
  sku?: GoodsSku & GoodsOffer,
  status = OrderGoodsStatus.paid,
): OrderGoodsLine {
  const price = number(sku?.price ?? goods.price)
  const { original_price, goods_activity_types, purchase_price } = sku ?? goods
  return {
    id,
    goods_id: goods.id,
    sku_id: sku?.id ?? 0,
    title: goods.title,
    thumb: goods.thumb,
    standard: sku?.standard ?? '',
    attach: '',
    price,
    original_price,
    activity_types: goods_activity_types,
    goods_count: count,
    total_price: yuan(price * count),
    purchase_price: number(purchase_price) || undefined,
    status,
    types: 0,
    refund_num: 0,
    refund_price: 0,
    pay_by_weight: goods.pay_by_weight ?? 2,
    weight: goods.weight ?? 0,
    bar_code: goods.bar_code ?? '',
  }
}

/** What the rider gets of the full delivery fee. */
export const riderShare = 0.8
/** What the agent gets of what an order earns. */
const agentShare = 0.4

/** What an order costs and who gets what of it. Shop, platform, agent, rider and payment provider share exactly what was paid. */
export function reckon({
  lines,
  types,
  delivery_method,
  area_id,
  commission = {},
  chain,
  boxes: box = 0,
  delivery = 0,
  newUser = 0,
  specialPrices = {},
  agreed,
  ...offers
}: Basket): Amounts {
  const shared = <Offer extends Shares>(offer: Offer) =>
    area_id ? offer : { ...offer, platform: yuan(offer.platform + offer.agent), agent: 0 }
  const fullReduction = shared(offers.fullReduction ?? noReduction)
  const deliveryReduction = shared(offers.deliveryReduction ?? noReduction)
  const subsidy = offers.subsidy && shared(offers.subsidy)
  const goods = sum(lines, (line) => line.total_price)
  const packing = types === OrderType.takeout ? 1 : 0
  const before = yuan(goods + box + packing + delivery)
  const granted = subsidy ? subsidy.platform + subsidy.agent : 0
  const [toCustomer, forOffers] = subsidy && subsidy.kind in priceSubsidies ? [granted, 0] : [0, granted]
  const specialOf = (payer: keyof Shares) =>
    sum(lines, ({ id, goods_count }) => number(specialPrices[id]?.[payer]) * goods_count)
  const { platform: platformSpecial, agent: agentSpecial } = shared({
    platform: specialOf('platform'),
    agent: specialOf('agent'),
  })
  const toShop = forOffers + platformSpecial + agentSpecial
  const price = yuan(before - fullReduction.amount - newUser - deliveryReduction.amount - toCustomer)
  const paid = agreed ?? price
  const ownDelivery = delivery_method === DeliveryMethod.shop ? delivery : 0

  const raked = { goods, box, packing, ownDelivery, paid }
  const [goodsRake, boxRake, packingRake, deliveryRake] = rakesOf(commission, raked)
  const toHead = sum(rakesOf(chain?.rake ?? {}, raked), Number)
  // A supplier gets his own price for the goods, whatever they are sold for.
  const margin = sum(lines, (line) =>
    line.purchase_price ? number(line.total_price) - number(line.purchase_price) * line.goods_count : 0,
  )
  const rakes = yuan(goodsRake + boxRake + packingRake + deliveryRake)
  const fee = paymentFee(paid)
  const rider = delivery_method === DeliveryMethod.platform ? yuan(delivery * riderShare) : 0
  // A shop that sends by a carrier pays him from its delivery account.
  const isShopsDelivery = delivery_method === DeliveryMethod.shop || delivery_method === DeliveryMethod.aggregated
  const shopDelivery = yuan((isShopsDelivery ? delivery : 0) - shopsPart(deliveryReduction))
  const shopsOffers = shopsPart(fullReduction) + newUser + price - paid
  const balance = yuan(goods + box + packing - margin - shopsOffers - rakes - toHead - fee + toShop + shopDelivery)
  const left = yuan(paid - balance - toHead - fee - rider)
  // Platform and agent share what the order earned, and each pays its own subsidies from that.
  const platformSubsidy = yuan(fullReduction.platform + platformSpecial + number(subsidy?.platform))
  const agentSubsidy = yuan(fullReduction.agent + agentSpecial + number(subsidy?.agent))
  const earned = left + platformSubsidy + agentSubsidy + deliveryReduction.platform + deliveryReduction.agent
  const agent = area_id ? yuan(earned * agentShare - agentSubsidy - deliveryReduction.agent) : 0
  const shares = {
    platform_delivery_price: yuan(deliveryReduction.platform + deliveryReduction.agent),
    merchant_mul_delivery: shopsPart(deliveryReduction),
    goods_rake_price: goodsRake,
    box_rake_price: boxRake,
    package_rake_price: packingRake,
    delivery_rake_price: deliveryRake,
    platform_delivery_balance: yuan(delivery - deliveryReduction.amount - rider - shopDelivery),
  }
  return {
    goods_price: goods,
    box_price: box,
    package_price: packing,
    delivery_price: delivery,
    delivery_pay_price: yuan(delivery - deliveryReduction.amount),
    order_price: before,
    pay_price: paid,
    discounted_price: yuan(before - paid),
    full_reduction_price: fullReduction.amount,
    new_user_price: newUser,
    goods_activity_price: subsidy?.kind === 'bargain_goods' ? granted : 0,
    ...shares,
    goods_num: lines.reduce((sum, line) => sum + line.goods_count, 0),
    item: {
      full_reduction_platform: fullReduction.platform,
      full_reduction_agent: fullReduction.agent,
      bargain_goods_platform: platformSpecial,
      bargain_goods_agent: agentSpecial,
      goods_original_price: goods,
      // The shop's income holds the payment fee, which is taken at the settlement.
      balance: yuan(balance + fee),
      chain_balance: toHead,
      platform_purchase_price: margin,
      platform_price: yuan(left - agent),
      platform_agent_price: agent,
      platform_rake_price: rakes,
      platform_package_price: 0,
      rec_fee: fee,
      delivery,
      platform_subsidy_price: platformSubsidy,
      agent_subsidy_price: agentSubsidy,
      full_reduction_activity: shopsPart(fullReduction),
      new_user_activity: subsidy?.kind === 'merchant_new_member' ? yuan(newUser - granted) : newUser,
      merchant_delivery_price: 0,
      discount_balance: 0,
      is_purchase: 1,
      // Spreads stand last: begun with one, this object takes several times as long, and the town starts with a thousand.
      ...shares,
      ...(subsidy && { [`${subsidy.kind}_platform`]: subsidy.platform, [`${subsidy.kind}_agent`]: subsidy.agent }),
    },
  }
}

export type SharesLeft = Partial<OrderRow> & Pick<OrderRow, 'item'>

/** What an order was placed with. */
export const basketOf = (order: OrderRow): Basket => ({
  lines: order.goods,
  types: order.types,
  delivery_method: order.delivery_method,
  area_id: order.area_id,
  commission: order.commission,
  chain: order.chain,
  boxes: number(order.box_price),
  delivery: number(order.delivery_price),
  fullReduction: order.fullReduction,
  newUser: number(order.new_user_price),
  deliveryReduction: order.deliveryReduction,
  specialPrices: order.specialPrices,
  subsidy: order.subsidy ?? order.counter?.subsidy,
})

/**
 * Everybody's shares of what is left of an order after goods went back, on the terms on which it was placed. The offers shrink
 * with the goods, as their price did.
 */
export function sharesOf(order: OrderRow): SharesLeft {
  const { goods, pay_price, counter } = order
  const basket = basketOf(order)
  const { fullReduction, newUser, subsidy } = basket
  const refunded = number(counter?.refunded)
  const agreed = yuan(number(pay_price) - refunded)
  const left = refunded ? 1 - refunded / (number(pay_price) - feesPaid(order)) : 1
  const part = (amount: unknown) => yuan(number(amount) * left)
  const partOf = <Offer extends Shares>(offer: Offer) => ({
    ...offer,
    platform: part(offer.platform),
    agent: part(offer.agent),
  })
  const { item, goods_rake_price, box_rake_price, package_rake_price, delivery_rake_price } = reckon({
    ...basket,
    lines: goods.map((line) => ({
      ...line,
      goods_count: line.goods_count - number(line.refund_num),
      total_price: lineAmount(line),
    })),
    commission: agreed ? basket.commission : undefined,
    chain: agreed ? basket.chain : undefined,
    fullReduction: fullReduction && { ...partOf(fullReduction), amount: part(fullReduction.amount) },
    newUser: part(newUser),
    subsidy: subsidy && partOf(subsidy),
    agreed,
  })
  return {
    item: {
      ...order.item,
      ...item,
      goods_original_price: order.goods_price,
      rec_fee: feeOf(order),
      platform_price: yuan(number(item.platform_price) - number(order.lostFees)),
      platform_delivery_balance: yuan(number(item.platform_delivery_balance) - number(order.lostFees)),
    },
    goods_rake_price,
    box_rake_price,
    package_rake_price,
    delivery_rake_price,
  }
}

/** Of an order that was cancelled or whose money went back, nobody has anything but what is told. */
export function withoutShares({ item }: OrderRow, kept: Partial<OrderSettlement> = {}): SharesLeft {
  const parts = {
    goods_rake_price: 0,
    box_rake_price: 0,
    package_rake_price: 0,
    delivery_rake_price: 0,
    platform_delivery_balance: 0,
  }
  const shares = {
    balance: 0,
    chain_balance: 0,
    platform_price: 0,
    platform_agent_price: 0,
    platform_rake_price: 0,
    platform_purchase_price: 0,
    rec_fee: 0,
  }
  const offers = Object.keys(item).filter((key) => /_(activity|platform|agent|subsidy_price)$/.test(key))
  const none = Object.fromEntries(offers.map((key) => [key, 0]))
  return { ...parts, promoted: [], item: { ...item, ...parts, ...shares, ...none, ...kept } }
}
