import { computed } from 'vue'
import { fetchGoodsTypeList, type GoodsItem } from '@/api/MerchantApi'
import { rowsIn } from '@/core/list'
import { useRead } from '@/core/read'

/** All categories of the shop in context. */
export function useGoodsCategories() {
  const categories = useRead(async () => rowsIn(await fetchGoodsTypeList()))
  const byId = computed(() => new Map(categories.data.value?.map((category) => [category.id, category])))
  const categoryOf = (goods: GoodsItem) => byId.value.get(goods.type_id ?? 0)
  return { categories, categoryOf }
}
