/*
 * Collects goods categories for a picker that searches the server. Answers are added to those
 * already known, and the list offered is filtered by the current keyword, so earlier finds and
 * chosen ones keep their titles.
 */
import { computed, ref, shallowRef } from 'vue'
import { fetchGoodsTypeList, type GoodsType } from '@/api/MerchantApi'
import { rowsIn } from '@/core/list'
import { answerOrNotice, unlessForbidden } from '@/core/request'

const shownAtOnce = 10
const enabled = 1

/** The shop's goods categories, as far as somebody has looked for them. */
export function useGoodsCategories() {
  const known = shallowRef<Pick<GoodsType, 'id' | 'title'>[]>([])
  const keyword = ref('')
  const failed = ref(false)

  async function load(chosen: number[] = []) {
    // Chosen ids are asked for without limit or status, so that more than ten, or disabled ones,
    // can be found. During a search they are left aside.
    const wanted = !keyword.value && chosen.length ? { ids: chosen } : { limit: shownAtOnce, status: enabled }
    const asking = fetchGoodsTypeList({ page: 1, keyword: keyword.value, ...wanted })
    const answer = await answerOrNotice(unlessForbidden(asking))
    failed.value = !answer
    // Reads the list after the wait, so overlapping requests add to each other; known ids aren't
    // added twice.
    known.value = [...known.value, ...rowsIn(answer).filter(({ id }) => !known.value.some((one) => one.id === id))]
  }
  function find(text: string) {
    keyword.value = text.trim()
    return load()
  }
  return {
    categories: computed(() => known.value.filter(({ title }) => title.includes(keyword.value))),
    failed,
    load,
    find,
  }
}
