import type { OrderSplitReceiver } from '@/api/OrderApi'
import { DeliveryMethod, OrderStatus, PayMethod } from '@/api/codes/order'
import { add, decimal, isMissing, subtract, type Amount } from '@/core/money'
import type { ShownOrder } from '../shared/record'

export interface FeeRow {
  label: string
  amount: string
  /** Set apart: a sum. */ total?: boolean
  /** Below the row before it. */ part?: boolean
  struck?: string
}

/** As it is read: "￥12.5", "-￥3". */
const signed = (amount: Amount, sign = '') => `${sign}￥${add(amount)}`
const isThere = (amount: Amount) => !decimal(amount).eq(0)
/** Amounts of nothing take no place, unless they are a sum; a sum that nobody told is none. */
const rows = (...given: [label: string, amount: Amount, sign?: string, more?: Partial<FeeRow>][]): FeeRow[] =>
  given
    .filter(([, amount, , more]) => !isMissing(amount) && (more?.total || isThere(amount)))
    .map(([label, amount, sign, more]) => ({ label, amount: signed(amount, sign), ...more }))

export const reductions = '活动总优惠'
/** What the customer's price is made of. */
export function paidRows(order: ShownOrder): FeeRow[] {
  const { scene_info: scene, item, delivery_price, delivery_pay_price } = order
  return rows(
    [order.scene_id ? scene?.goodsLabel || '商品费用' : '商品价格', order.goods_price],
    [scene?.sceneLabel || '服务费', order.scene_fee],
    ['餐盒费', order.box_price],
    ['包装费', order.package_price],
    [
      '用户支付配送费',
      delivery_pay_price,
      '',
      decimal(delivery_price).gt(decimal(delivery_pay_price)) ? { struck: signed(delivery_price), total: true } : {},
    ],
    ['订单总额', order.order_price, '', { total: true }],
    [reductions, order.discounted_price, '-'],
    ['满减活动', order.full_reduction_price, '-', { part: true }],
    ['门店新客活动', order.new_user_price, '-', { part: true }],
    ['商品特价活动', order.goods_activity_price, '-', { part: true }],
    ['优惠余额抵扣', item?.discount_balance, '-'],
  )
}
/** What really left the customer's purse. */
export const paidAmount = ({ pay_price, item }: Pick<ShownOrder, 'pay_price' | 'item'>) =>
  subtract(pay_price, item?.discount_balance)

/** Who gets what of it. Platform and agent also see their own shares. */
export function settlementRows(order: ShownOrder, seesShares: boolean): FeeRow[] {
  const { item } = order
  if (!item) return []
  const shared = seesShares
    ? rows(
        ['平台补贴', item.platform_subsidy_price],
        ['代理补贴', item.agent_subsidy_price],
        ['配送收入', order.platform_delivery_balance],
        ['代理收入', item.platform_agent_price],
        ['平台收入', item.platform_price],
      )
    : []
  return [
    ...rows(
      ['商户收入', item.balance, '', { total: true }],
      ['总店收入', item.chain_balance],
      ['平台包装费（平台收入）', item.platform_package_price],
      ['商家承担满减活动', item.full_reduction_activity],
      ['商家承担门店新客活动', item.new_user_activity],
      ['平台补贴配送费', order.platform_delivery_price, '+'],
      ['商家补贴配送费', order.merchant_mul_delivery, '-'],
      ['订单配送费', item.delivery, order.delivery_method === DeliveryMethod.platform ? '-' : ''],
      ['订单总抽成', item.platform_rake_price],
      ['商品抽成', order.goods_rake_price, '-', { part: true }],
      ['包装费抽成', order.package_rake_price, '-', { part: true }],
      ['餐盒费抽成', order.box_rake_price, '-', { part: true }],
      ['配送费抽成', order.delivery_rake_price, '-', { part: true }],
      ['交易手续费', item.rec_fee],
    ),
    ...shared,
  ]
}

/** How a combined payment is divided, in a sentence. */
export function splitSentence(
  { pay_price, delivery_pay_price, item }: Pick<ShownOrder, 'pay_price' | 'delivery_pay_price' | 'item'>,
  receivers: readonly OrderSplitReceiver[],
): string {
  const deliveries = add(delivery_pay_price, item?.merchant_delivery_price)
  const isCombined = isThere(delivery_pay_price) || isThere(item?.merchant_delivery_price)
  const owed = add(item?.platform_price, item?.platform_agent_price)
  return `收付通${isCombined ? '合单支付2笔' : '支付1笔'}，其中商户订单金额 ￥${subtract(pay_price, deliveries)}${isCombined ? `，配送订单金额￥${deliveries}` : ''}${
    owed > 0
      ? `，商户方应分账给平台金额￥${owed}，当前实际分账共${receivers.length}笔。`
      : owed < 0
        ? `，平台需补差￥${-owed}。`
        : ''
  }`
}

/** A shared payment is split when it is over, one to the shop's own number as soon as it is paid. */
export const isSplit = ({ pay_method, status }: Pick<ShownOrder, 'pay_method' | 'status'>) =>
  status <= OrderStatus.closed &&
  ((pay_method === PayMethod.combined && status >= OrderStatus.completed) ||
    (pay_method === PayMethod.ownNumber && status >= OrderStatus.toAccept))
export const noSplitNeeded = '当前订单无需分账，系统将根据商户号设置进行结算（资金默认T+1，补差到系统余额）'
