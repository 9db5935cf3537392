import { reactive, watch } from 'vue'
import { fetchMerchantAccount, updateGoodsBase, type GoodsItem } from '@/api/MerchantApi'
import { permitted } from '@/components/actions/permitted'
import type { ListState } from '@/core/list'
import { notifySuccess } from '@/core/notice'
import { useRead } from '@/core/read'
import { notifyProblem } from '@/core/record'
import { elPermission } from '@/store/access'
import { changedRow, rowProblem, type RowChanges } from './goodsRow'

type GoodsList = ListState<GoodsItem> & {
  latest: (row: GoodsItem) => Promise<GoodsItem>
  change: (row: GoodsItem, fields: RowChanges) => void
}

/** Editing goods in their rows. Typed values stay apart from the rows, which always hold what is stored. */
export function useRowEditing(goods: GoodsList) {
  const account = useRead(() => fetchMerchantAccount())
  const isSupplier = () => account.data.value?.item?.is_purchase === 2

  /** By goods id; a row with an entry is in edit state. */
  const typed = reactive(new Map<number, RowChanges>())
  watch(goods.listLoading, (isLoading) => isLoading && typed.clear())

  const given = (row: GoodsItem, changes: RowChanges) => ({ ...typed.get(row.id), ...changes })
  const problem = (row: GoodsItem, changes: RowChanges = {}) => rowProblem(changedRow(row, given(row, changes)))

  async function send(row: GoodsItem, changes: RowChanges) {
    const wanted = given(row, changes)
    // The whole row is sent: its other prices must be as another window saved them since.
    const changed = changedRow(await goods.latest(row), wanted)
    const isAuthorised = isSupplier() && elPermission(['PlatformCheckPurchasePrice'])
    await updateGoodsBase({ ...changed, ...(isAuthorised && { is_auth: 1 }) })
    goods.change(row, changed)
    typed.delete(row.id)
  }

  /** Saves the row with what was typed into it, and with `changes`. */
  async function updateData(row: GoodsItem, changes: RowChanges = {}) {
    if (!permitted(['UpdateGoodsBase'])) return
    const found = problem(row, changes)
    if (found) return notifyProblem(found)
    await send(row, changes)
    notifySuccess('操作成功')
  }

  return {
    isSupplier,
    isOpen: (row: GoodsItem) => typed.has(row.id),
    open: (row: GoodsItem) => void typed.set(row.id, {}),
    cancel: (row: GoodsItem) => void typed.delete(row.id),
    shown: (row: GoodsItem): GoodsItem => ({ ...row, ...typed.get(row.id) }),
    enter: (row: GoodsItem, field: keyof GoodsItem, value: unknown) =>
      void typed.set(row.id, { ...typed.get(row.id), [field]: value }),
    problem,
    send,
    updateData,
  }
}

export type RowEditing = ReturnType<typeof useRowEditing>
