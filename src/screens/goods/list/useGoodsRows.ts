import { fetchMerchantAccount, updateGoodsBase, type GoodsItem } from '@/api/MerchantApi'
import { permitted } from '@/components/actions/permitted'
import { useRowEditing } from '@/components/list/rowEditing'
import { notifySuccess } from '@/core/notice'
import { useRead } from '@/core/read'
import { notifyProblem } from '@/core/record'
import { elPermission } from '@/store/access'
import { changedRow, rowProblem, type RowChanges } from './goodsRow'

interface GoodsList {
  latest: (row: GoodsItem) => Promise<GoodsItem>
  change: (row: GoodsItem, fields: RowChanges) => void
}
const needs = ['UpdateGoodsBase']

/** Changing goods in their rows: typed into them, or by their buttons and switches. */
export function useGoodsRows(goods: GoodsList) {
  const account = useRead(() => fetchMerchantAccount())
  const isSupplier = () => account.data.value?.item?.is_purchase === 2

  const check = (row: GoodsItem, changes: RowChanges = {}) => rowProblem(changedRow(row, changes))

  async function save(row: GoodsItem, changes: RowChanges) {
    // The whole row is sent: its other prices must be as another window saved them since.
    const changed = changedRow(await goods.latest(row), changes)
    const isAuthorised = isSupplier() && elPermission(['PlatformCheckPurchasePrice'])
    await updateGoodsBase({ ...changed, ...(isAuthorised && { is_auth: 1 }) })
    goods.change(row, changed)
  }

  /** What a button changes. Input that is still being typed into the row stays there. */
  async function saveAtOnce(row: GoodsItem, changes: RowChanges) {
    if (!permitted(needs)) return
    const problem = check(row, changes)
    if (problem) return notifyProblem(problem)
    await save(row, changes)
    notifySuccess('操作成功')
  }

  const editing = useRowEditing({ fields: (row: GoodsItem) => row, save, check, needs, done: '操作成功' })
  return { editing, isSupplier, check, save, saveAtOnce }
}

export type GoodsRows = ReturnType<typeof useGoodsRows>
