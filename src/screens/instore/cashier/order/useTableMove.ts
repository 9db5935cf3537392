import { watch } from 'vue'
import { changeOrderTable, fetchTable, type DiningTable } from '@/api/StoreApi'
import { actOnAll } from '@/core/action'
import { ignoreEarlyClicks } from '@/core/clickGuard'
import { add } from '@/core/money'
import { notifySuccess, notifyWarning } from '@/core/notice'
import { required } from '@/core/request'
import type { HoldingState } from '../cart/useHolding'
import { runsFor, type Session } from '../session'
import type { OrderState } from './useOrder'

/** When guests change tables, the cashier goes on where they sit now. */
export function useTableMove({ dialogs, isOpen }: Session, order: OrderState, holding: HoldingState) {
  // After a move in another window: the next guests at this table must not order on the bill of those who moved.
  async function followOrder() {
    // A guest who has paid and moves isn't followed: the cashier serves the others at the shared table.
    const table = order.joined.value && order.movedTo()
    if (!table || !isOpen() || dialogs.showFPayDialog) return
    ignoreEarlyClicks()
    notifyWarning(`客人已换到 ${table.title}`)
    await order.followGuests(table.id)
  }

  // Until then, somebody was paying an amount without goods here, and nobody was followed.
  watch(
    () => dialogs.showFPayDialog,
    (isPaying) => void (!isPaying && order.load()),
  )

  /** Others may have ordered by phone at a shared table since it was read: their orders would move. */
  async function wouldMoveOthers() {
    if (order.served.order || !order.isShared()) return false
    return add(required((await fetchTable({ id: order.tableId }))?.item).order_num) > 0
  }

  async function moveGuests({ id, title }: Pick<DiningTable, 'id' | 'title'>, people_num?: number) {
    if (await wouldMoveOthers()) return notifyWarning('同桌的其他客人已下单，不能换桌')
    const move = { id: order.tableId, change_id: id, people_num, order_id: order.served.order?.id }
    // Somebody may be quicker there than the answer.
    await actOnAll([runsFor(id)], () => changeOrderTable(move))
    holding.changeUnordered({ table_id: id, table_title: title })
    dialogs.showChangeTableDialog = false
    notifySuccess(isOpen() ? '操作成功' : `客人已换到 ${title}`)
    await order.followGuests(id)
  }

  return { moveGuests, followOrder }
}
