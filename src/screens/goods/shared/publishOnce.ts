import { saveGoodsToOther, type ProductSync } from '@/api/MerchantApi'
import { createRepeatGuard } from '@/core/repeatGuard'

const { sendOnce } = createRepeatGuard('同步')

/** Puts a goods or a set meal on sale on an outside platform. After a lost answer it may be there already. */
export function publishOnce(product: ProductSync) {
  const { source, goods_id, set_meal } = product
  const name = set_meal ? `combo ${set_meal.id || set_meal.set_meal_title}` : goods_id
  return sendOnce([`${source} ${name}`], () => saveGoodsToOther(product))
}
