import { computed, type Ref } from 'vue'
import { fetchDeliveryOrderListById } from '@/api/DeliveryApi'
import { fetchImConversationListByOrder } from '@/api/ImApi'
import { fetchOrderLog, fetchOrderSplit } from '@/api/OrderApi'
import { OrderType, PayMethod } from '@/api/codes/order'
import { rowsIn } from '@/core/list'
import { keepFresh, useRead } from '@/core/read'
import { checkMod } from '@/store/access'
import { readShopLimits } from '@/store/shopLimits'
import type { ShownOrder } from '../shared/record'
import { isSplit, noSplitNeeded } from './orderFees'

/** What is read beside an order, each part by itself: a failure leaves the others alone. */
export function useOrderParts(order: Ref<ShownOrder | undefined>) {
  const id = () => order.value?.id
  const names = () => ({ id: order.value!.id, order_number: order.value!.order_number })
  const split = computed(() => {
    if (!order.value || !isSplit(order.value)) return 'none'
    const { pay_method, mch_id, ali_mch_id } = order.value
    return pay_method === PayMethod.ownNumber && !mch_id && !ali_mch_id ? 'not needed' : 'asked for'
  })

  const parts = {
    logs: useRead(() => fetchOrderLog(names()), { of: id }),
    deliveries: useRead(
      () => fetchDeliveryOrderListById({ order_id: names().id, order_number: names().order_number }),
      { of: () => order.value?.types === OrderType.takeout && id() },
    ),
    split: useRead(() => fetchOrderSplit({ id: names().id }), { of: () => split.value === 'asked for' && id() }),
    conversations: useRead(() => fetchImConversationListByOrder({ order_number: names().order_number }), {
      of: () => checkMod(['im']) && id(),
    }),
    /** What shops may see. */
    permission: useRead(readShopLimits),
  }
  const { logs, deliveries, conversations } = parts
  // They can change without their order, which has them read again only when it has changed itself.
  for (const part of [logs, parts.split, conversations]) keepFresh(part)

  return {
    parts,
    logs: computed(() => rowsIn(logs.data.value)),
    deliveries: computed(() => rowsIn(deliveries.data.value)),
    receivers: computed(() => rowsIn(parts.split.data.value)),
    splitMsg: computed(() => (split.value === 'not needed' ? noSplitNeeded : (parts.split.data.value?.msg ?? ''))),
    conversations: computed(() => conversations.data.value?.conversation_elems ?? []),
    /** After the order was read again. Parts that weren't read yet come by themselves. */
    reloadParts(isUnasked: boolean) {
      for (const part of [logs, deliveries, parts.split, conversations])
        if (part.data.value || part.failed.value) void (isUnasked ? part.refresh() : part.reload())
    },
  }
}
export type OrderPart = keyof ReturnType<typeof useOrderParts>['parts']
