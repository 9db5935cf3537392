/*
 * Reads the shops or goods that the form's selection calls for and maps them to cells with a title
 * and a full image address. The shown ids and the switch to own goods decide both which request is
 * made and the key given to `useRead`.
 */
import { computed, type Ref } from 'vue'
import { fetchGoodsList, fetchMerchantList } from '@/api/MerchantApi'
import { BanStatus, MerchantStatus, OpenStatus } from '@/api/codes/merchant'
import { fullUrl } from '@/components/globals/globals'
import { rowsIn } from '@/core/list'
import { useRead } from '@/core/read'
import { store } from '@/store'
import { candidateCount, type DrawForm } from './drawForm'
import { chosenShops, ownGoods, whatToEat } from './drawTables'
import type { CellEntry } from './styles/drawStyles'

type Candidate = { title: string; thumb?: string }

/** The shops or dishes that the preview of "今日吃什么" shows in its cells. */
export function useCandidates(form: Ref<DrawForm>) {
  const shownIds = computed(() =>
    form.value.select === chosenShops ? form.value.select_ids.slice(0, candidateCount) : [],
  )

  async function read(): Promise<Candidate[]> {
    const { select, select_merchant_list } = form.value
    if (select === ownGoods)
      return store.getters.merchantId ? rowsIn(await fetchGoodsList({ status: 1, page: 1, limit: 50 })) : []
    const ids = shownIds.value
    // Empty also when the selection is not `chosenShops`; then one page of open shops fills the
    // cells.
    if (!ids.length)
      return rowsIn(
        await fetchMerchantList({
          page: 1,
          limit: candidateCount,
          status: MerchantStatus.any,
          ban_status: BanStatus.onShelf,
          open_status: OpenStatus.open,
        }),
      )
    // Rows that the form already holds save a request, but only as a full set: with 3 ids and 2
    // known rows, all 3 are read by id.
    const known = select_merchant_list?.filter(({ id }) => ids.includes(id))
    return known?.length === ids.length ? known : rowsIn(await fetchMerchantList({ ids, limit: candidateCount }))
  }
  // The key is `false` for kinds other than `whatToEat`, and otherwise a text such as `false 3,8`.
  // Ids beyond `candidateCount` don't change it.
  const { data } = useRead(read, {
    of: () => form.value.types === whatToEat && `${form.value.select === ownGoods} ${shownIds.value}`,
  })

  return computed((): CellEntry[] =>
    (data.value ?? []).map(({ title, thumb }) => ({ title, image: fullUrl(thumb, false) })),
  )
}
