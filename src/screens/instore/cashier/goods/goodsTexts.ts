/*
 * Turns a goods' display data into the short words shown with it: its member tag, whether it is
 * sold out, and its offer. The offer text is put together in steps, where a later step may replace
 * or extend what came before, so their order matters.
 */
import type { CashierGoods } from '@/api/StoreApi'
import { GoodsSpecMode, StockLimit } from '@/api/codes/goods'
import { GoodsActivityKind, levelPriceKinds, PortionRule } from '@/api/codes/marketing'
import { isWeighed } from '@/components/codes/orderedQuantity'
import { codeEntry, type CodeTable } from '@/core/codeTable'
import { withSpecifications } from '../cart/cartLines'

export const displayType = { large: 1, small: 2, list: 3 }
export const displayTypes: CodeTable = { 1: { title: '大图' }, 2: { title: '小图' }, 3: { title: '列表' } }

export const goodsPriceTags: CodeTable = {
  1: { title: '特价' },
  2: { title: '会员价' },
  3: { title: '会员价' },
  4: { title: '新人价' },
  5: { title: '首单价格' },
}
/**
 * A missing or unknown `vip_type` also reads 会员价.
 */
export const vipTag = ({ vip_type }: CashierGoods) => codeEntry(goodsPriceTags, vip_type)?.title ?? '会员价'

/** The stock of goods with specifications and of weighed goods is not told here. */
export const isSoldOut = (goods: CashierGoods) =>
  !goods.inventory && goods.limit === StockLimit.counted && goods.is_type === GoodsSpecMode.single && !isWeighed(goods)

type Offered = Partial<Omit<CashierGoods, 'price' | 'original_price'>>

function offerText({ goods_activity_types: kind = 0, goods_activity_discount: discount, limit_type }: Offered) {
  // A discount of 5 on every nth portion reads 半价; the same 5 under another rule reads 5折.
  if (kind === GoodsActivityKind.discount)
    return limit_type === PortionRule.everyNth && Number(discount) === 5 ? '半价' : `${discount}折`
  if (kind === GoodsActivityKind.specialPrice) return `特价￥${discount}`
  if (kind === GoodsActivityKind.reduction) return `立减￥${discount}`
  return levelPriceKinds.includes(kind) ? `等级专享 ${discount}折` : ''
}

/** The words of a goods' offer. The list display has room for its conditions too. */
export function activityGoods(goods: Offered, isList: boolean): string {
  const { limit_type, limit_num, order_limit } = goods
  const unit = goods.unit || '份'
  const condition =
    limit_type === PortionRule.fromNth
      ? `满 ${limit_num} ${unit}后`
      : limit_type === PortionRule.everyNth
        ? `第 ${limit_num} ${unit}`
        : ''
  // The larger of the two numbers is the one a buyer has to reach: 3 and 2 give 3.
  const least = Math.max(goods.unit_num ?? 0, goods.start_num ?? 0)

  let text = (isList ? condition : '') + offerText(goods)
  // Replaces the text so far, condition included, so it must come before the limits are appended.
  if (goods.is_type === withSpecifications) text = goods.types ? '大牌尊享折扣' : ''
  if (isList && least > 1) text += ` ${least} ${unit}起购`
  if (order_limit) text += ` 限 ${order_limit} ${unit}`
  // In the list, a discount of 5 on every 2nd 份 gives 第 2 份半价. With no words at all the general
  // ones stand in.
  return text || '特价折扣'
}
