import { updateGoodsDetails, type Goods } from '@/api/MerchantApi'
import { SaleStatus } from '@/api/codes/goods'
import { notifySuccess } from '@/core/notice'
import { createRepeatGuard } from '@/core/repeatGuard'
import { store } from '@/store'

const { isInDoubt, mayRepeat, send, sendOnce } = createRepeatGuard('添加商品', '商品管理')
const keyOf = ({ form }: Goods) => `${store.state.merchant.merchantId} ${form.title}`

/** It was sent without an answer, here or before a reload. */
export const isGoodsInDoubt = (goods: Goods) => isInDoubt([keyOf(goods)])
/** After a lost answer one of these goods may exist already: asks before they are added again. */
export const mayAddGoods = (goods: Goods[]) => mayRepeat(goods.map(keyOf))
/** Adds it without a question. */
export const addGoods = (goods: Goods) => send([keyOf(goods)], () => updateGoodsDetails(goods))

/** `attempts` gathers what the same form has sent without an answer. */
export async function storeGoods(goods: Goods, attempts: string[]) {
  const { id, is_up } = goods.form
  await (id ? updateGoodsDetails(goods) : sendOnce([keyOf(goods)], () => updateGoodsDetails(goods), attempts))
  notifySuccess(id || is_up === SaleStatus.onSale ? '保存成功' : '保存成功，商品还没有上架')
}
