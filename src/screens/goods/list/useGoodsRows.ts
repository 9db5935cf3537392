import { reactive } from 'vue'
import { fetchGoodsActivity } from '@/api/MarketingApi'
import { updateGoodsBase, updateGoodsList, type GoodsItem } from '@/api/MerchantApi'
import { SaleStatus, StockLimit } from '@/api/codes/goods'
import { permitted } from '@/components/actions/permitted'
import { useRowEditing } from '@/components/list/rowEditing'
import type { ListState } from '@/core/list'
import { notifyInfo, notifySuccess } from '@/core/notice'
import type { PermissionCode } from '@/core/permissionCodes'
import { notifyProblem } from '@/core/record'
import { answerOrNotice, ifPossible, refuseAnswer, unlessForbidden } from '@/core/request'
import { elPermission } from '@/store/access'
import { useGoodsLimits } from '../goodsLimits'
import { useSupplier } from '../supplier'
import { approvalNotice, isApproved } from '../supplyPrices'
import { changedRow, rowProblem, type RowChanges } from './goodsRow'

interface GoodsList extends Pick<ListState<GoodsItem>, 'list' | 'pageTurns'> {
  latest: (row: GoodsItem) => Promise<GoodsItem>
  change: (row: GoodsItem, fields: RowChanges) => void
}
const needs: PermissionCode[] = ['UpdateGoodsBase']
const activityFields = ['price', 'store_price'] as const
const lockedNotice = '该商品正在参与商品活动，不能修改价格'
const unlimitedNotice = '该商品不限库存，请在商品编辑中取消“不限库存”后再修改库存'

/** Changing goods in their rows: typed into them, or by their buttons and switches. The editor's locks hold here too. */
export function useGoodsRows(goods: GoodsList) {
  const { isSupplier } = useSupplier()
  const { isForbidden, isBoxFeeForbidden } = useGoodsLimits()

  /** The goods that were in an activity when last asked. A list doesn't tell. */
  const inActivity = reactive(new Set<number>())
  async function readActivity(row: GoodsItem): Promise<boolean> {
    const { id, price, store_price } = row
    const asking = fetchGoodsActivity({ id }).then((answer) => !answer?.disable)
    const isActive = await answerOrNotice(unlessForbidden(asking))
    if (isActive) inActivity.add(id)
    else if (isActive === false) inActivity.delete(id)
    const isLocked = inActivity.has(id)
    // The locked inputs close: what was already typed there would have every save of the row refused.
    if (isLocked) Object.assign(rowEditing.draft(row), { price, store_price })
    return isLocked
  }

  const check = (row: GoodsItem, changes: RowChanges = {}) => rowProblem(changedRow(row, changes), changes)

  const save = async (row: GoodsItem, changes: RowChanges) => write(row, changes, await goods.latest(row))
  /** The whole row is sent: its other prices must be as another window saved them since. */
  async function write(row: GoodsItem, changes: RowChanges, latest: GoodsItem) {
    if (isSupplier.value && changes.is_up === SaleStatus.onSale && !isApproved(latest))
      throw refuseAnswer(approvalNotice)
    const changed = changedRow(latest, changes)
    const isAuthorised = isSupplier.value && elPermission(['PlatformCheckPurchasePrice'])
    await updateGoodsBase({ ...changed, ...(isAuthorised && { is_auth: 1 }) })
    goods.change(row, changed)
    if (latest.limit === StockLimit.unlimited && changed.limit !== latest.limit) await countStock(row, changed)
  }

  /** A row may be saved and its stock stay unlimited: then nobody must take it for sold out. */
  async function countStock(row: GoodsItem, { limit }: GoodsItem) {
    if (elPermission(['UpdateGoodsList'])) await ifPossible(updateGoodsList({ ids: [row.id], key: 'limit', limit }))
    const stored = await ifPossible(goods.latest(row))
    if (stored?.limit !== StockLimit.unlimited) return
    goods.change(row, stored)
    throw refuseAnswer(unlimitedNotice)
  }

  /** What is typed. An activity locks the prices only: promoted goods run out first. */
  async function saveTyped(row: GoodsItem, changes: RowChanges) {
    const mayBeLocked = activityFields.some((field) => field in changes)
    const [latest, isLocked] = await Promise.all([goods.latest(row), mayBeLocked && readActivity(row)])
    if (isLocked) throw refuseAnswer(lockedNotice)
    // As in the editor, whoever types a stock wants it counted.
    await write(row, 'inventory' in changes ? { ...changes, limit: StockLimit.counted } : changes, latest)
  }

  /** What a button changes. Input that is still being typed into the row stays there. */
  async function saveAtOnce(row: GoodsItem, changes: RowChanges) {
    if (!permitted(needs)) return
    const problem = check(row, changes)
    if (problem) return notifyProblem(problem)
    await save(row, changes)
    notifySuccess('操作成功')
  }

  const rowEditing = useRowEditing({
    list: goods,
    fields: (row: GoodsItem) => row,
    save: saveTyped,
    check,
    needs,
    done: '操作成功',
  })
  const editing = {
    ...rowEditing,
    open(row: GoodsItem) {
      rowEditing.open(row)
      const isTold = isInActivity(row)
      void readActivity(row).then((isLocked) => isLocked && !isTold && notifyInfo(lockedNotice, '温馨提示'))
    },
  }
  const isInActivity = ({ id }: GoodsItem) => inActivity.has(id)
  return { editing, isSupplier, isForbidden, isBoxFeeForbidden, isInActivity, check, save, saveAtOnce }
}

export type GoodsRows = ReturnType<typeof useGoodsRows>
