import { computed, ref, shallowRef } from 'vue'
import { fetchGoodsTypeList, type GoodsType } from '@/api/MerchantApi'

const shownAtOnce = 10
const enabled = 1

/** The shop's goods categories, as far as somebody has looked for them. */
export function useGoodsCategories() {
  const known = shallowRef<Pick<GoodsType, 'id' | 'title'>[]>([])
  const keyword = ref('')

  async function load(chosen: number[] = []) {
    const { items = [] } = await fetchGoodsTypeList({
      page: 1,
      keyword: keyword.value,
      ...(!keyword.value && chosen.length ? { ids: chosen } : { limit: shownAtOnce, status: enabled }),
    }).catch(() => ({ items: [] }))
    known.value = [...known.value, ...items.filter(({ id }) => !known.value.some((one) => one.id === id))]
  }
  function find(text: string) {
    keyword.value = text.trim()
    return load()
  }
  return { categories: computed(() => known.value.filter(({ title }) => title.includes(keyword.value))), load, find }
}
