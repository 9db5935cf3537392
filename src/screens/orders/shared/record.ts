import type { HubOrder, Order, OrderGoodsLine } from '@/api/OrderApi'
import { StationService } from '@/api/codes/delivery'
import { PresentKind } from '@/api/codes/marketing'
import { aggregatedShop, ComboType, OrderStatus, OrderType } from '@/api/codes/order'
import { subtract } from '@/core/money'
import { readJson } from '@/core/storedJson'

/** The customer's answers to a form, each under the `prop` of its field. */
export type SceneAnswers = Record<string, unknown>

/** Answers that can't be read count as none: one broken order must not hide the others. */
export function readSceneForm(answers: string | SceneAnswers | null | undefined): SceneAnswers {
  return typeof answers === 'string' ? readJson(() => answers, {}) : (answers ?? {})
}

export interface ListedOrder extends Order {
  scene_form: SceneAnswers
  /** When (ms) a step was taken here. The order may be about to leave the list, so the next one waits until that was read. */
  movedAt?: number
}

/** Whether its next step waits. A read that failed since then tells nothing more. */
export const waitsForList = ({ movedAt = 0 }: ListedOrder, listFailedAt: number) => movedAt > listFailedAt

const isVoucher = (line: OrderGoodsLine) => line.types === ComboType.voucher

/** An order as lists and boards show it: its form read, vouchers apart from the goods. */
export const readListedOrder = (order: Order): ListedOrder => ({
  ...order,
  scene_form: order.scene_id ? readSceneForm(order.scene_form) : {},
  goods: (order.goods ?? []).filter((line) => !isVoucher(line)),
})

/** Reads the same page of orders again and again: those that haven't changed stay the same objects, so that a screen draws only the others anew. */
export function createOrderReader() {
  let known = new Map<number, { text: string; order: ListedOrder }>()
  return (orders: Order[]): ListedOrder[] => {
    const read = orders.map((order) => {
      const text = JSON.stringify(order)
      const before = known.get(order.id)
      return before?.text === text ? before : { text, order: readListedOrder(order) }
    })
    known = new Map(read.map((one) => [one.order.id, one]))
    return read.map(({ order }) => order)
  }
}

export interface PickUpCodeEntry {
  no: string
  code: string
  info: string
}
export interface ShownOrder extends ListedOrder {
  refund_images: string[]
  /** Vouchers that can still be used. */
  vouchers: OrderGoodsLine[]
  /** One code for each pick number, where the order has several. */
  pickUpCodes: PickUpCodeEntry[]
  /** The shop's part of a balance that the order gave. */
  merchant_subsidy: number
}

/** An order of the aggregated delivery service names some things in the words of its delivery. */
function fromHub(order: HubOrder): Order {
  const { deliverer, order_detail } = order
  return {
    ...order,
    id: Number.isInteger(order.id) ? order.id : (order_detail?.order_id ?? order.id),
    types: OrderType.takeout,
    loc_type: StationService.secondRider,
    remark: order.order_remark ?? '',
    is_scheduled: order.is_reserve,
    ...(deliverer && { deliverer_name: deliverer.names ?? '', deliverer_mobile: deliverer.mobile ?? '' }),
    ...(order_detail && { delivery_method: order_detail.delivery_method, pay_price: order_detail.total_price }),
  }
}

const purchaseWithCodes = 4
function pickUpCodes({ status, item, pick_up_code, pick_up_info, type_number }: Order): PickUpCodeEntry[] {
  if (status <= OrderStatus.toAccept || item?.is_purchase !== purchaseWithCodes || !pick_up_code) return []
  const infos = pick_up_info ? pick_up_info.split(',') : []
  const numbers = type_number?.includes(',') ? type_number.replaceAll('#', '').split(',') : []
  return pick_up_code.split(',').map((code, index) => ({ code, no: numbers[index] ?? '', info: infos[index] ?? '' }))
}

/** An order as its detail shows it. */
export function readOrder(answer: Order | HubOrder): ShownOrder {
  const order = answer.shop_type === aggregatedShop ? fromHub(answer as HubOrder) : (answer as Order)
  const present = order.full_send_value
  return {
    ...readListedOrder(order),
    vouchers: (order.goods ?? []).filter((line) => isVoucher(line) && line.goods_count > (line.refund_num ?? 0)),
    pickUpCodes: pickUpCodes(order),
    merchant_subsidy:
      present && givesBalance(present.full_type)
        ? subtract(present.balance, present.platform_subsidy, present.agent_subsidy)
        : 0,
    refund_images: order.refund_images ?? [],
  }
}

/** Gifts of balance, as against those that a text describes. */
export const givesBalance = (fullType: number | undefined) =>
  fullType === PresentKind.platformCredit || fullType === PresentKind.shopCredit

/** The order as a record that is acted on: lists, board, detail and dialogs wait for each other. */
export const orderRecord = ({ order_number }: Pick<Order, 'order_number'>) => `order:${order_number}`
