import { updateGoodsDetails, type Goods } from '@/api/MerchantApi'
import { createRepeatGuard } from '@/core/repeatGuard'
import { RequestError } from '@/core/request'
import { store } from '@/store'

const { mayRepeat, send } = createRepeatGuard('添加商品')
const keyOf = ({ form }: Goods) => `${store.state.merchant.merchantId} ${form.title}`

/** Whoever got no answer may have added one of these goods already, and is asked before they are added again. */
export const mayAddGoods = (goods: Goods[]) => mayRepeat(goods.map(keyOf))
/** Adds it without a question. */
export const addGoods = (goods: Goods) => send([keyOf(goods)], () => updateGoodsDetails(goods))

export async function storeGoods(goods: Goods) {
  if (goods.form.id) return updateGoodsDetails(goods)
  if (!(await mayAddGoods([goods]))) throw new RequestError('not repeated')
  return addGoods(goods)
}
