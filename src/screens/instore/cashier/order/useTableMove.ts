import { useRoute, useRouter } from 'vue-router'
import { ignoreEarlyClicks } from '@/core/clickGuard'
import { notifyWarning } from '@/core/notice'
import { store } from '@/store'
import { takeAlong, type Customer } from '../customer'
import type { Session } from '../session'
import type { OrderState } from './useOrder'

/** When guests change tables, the cashier goes on where they sit now. */
export function useTableMove({ isOpen }: Session, customer: Customer, order: OrderState) {
  const route = useRoute()
  const router = useRouter()

  /** Their cart goes with them. */
  async function followGuests(tableId: number) {
    takeAlong(customer, tableId)
    // The tab of the table that is free now would open an empty order.
    void store.dispatch('tagsView/delView', route)
    await router.replace({ path: route.path.replace(/\d+$/, String(tableId)), query: route.query })
  }

  // Somebody has moved them in another window. Whoever sits here next must not order on their bill.
  order.onLoaded(() => {
    const table = order.movedTo()
    if (!table || !isOpen()) return
    ignoreEarlyClicks()
    notifyWarning(`客人已换到 ${table.title}`)
    return followGuests(table.id)
  })

  return { followGuests }
}
