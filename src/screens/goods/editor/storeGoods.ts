import { updateGoodsDetails, type Goods } from '@/api/MerchantApi'
import { createRepeatGuard } from '@/core/repeatGuard'
import { store } from '@/store'

const { sendOnce } = createRepeatGuard('添加商品')

/** Whoever got no answer may have added the goods already, and is asked before it is added again. */
export function storeGoods(goods: Goods) {
  const send = () => updateGoodsDetails(goods)
  return goods.form.id ? send() : sendOnce([`${store.state.merchant.merchantId} ${goods.form.title}`], send)
}
