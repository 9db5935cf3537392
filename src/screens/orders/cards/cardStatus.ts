import { stateReader } from '../shared/status'

/** What a card says of its order, and which step is next. What else may be done is told by `offersOf`. */
export interface CardStatusView {
  status: string
  /** Caption of the next step. */
  option: string
  /** The status that the next step sets. */
  param: number | ''
}
const nothingNext: CardStatusView = { status: '', option: '', param: '' }

/** The order list's words: for those who make the orders. */
export const listOrderStatus = stateReader(nothingNext, [
  [{ status: 1 }, { status: '待支付' }],
  [{ status: 2, types: 5 }, { status: '待使用' }],
  [{ status: 2 }, { status: '待接单', option: '确认接单', param: 3 }],
  [{ status: 3 }, { status: '待{dining}', option: '{dining}', param: 4 }],
  [{ status: 4, delivery: [0, 1] }, { status: '待{delivery}' }],
  [{ status: 4, delivery: [2, 3] }, { status: '待{deliverer}{pick}' }],
  [{ status: 4, delivery: 4 }, { status: '{delivery}中' }],
  [{ status: 4, delivery: [5, 6] }, { status: '已送达' }],
  [{ status: 4, delivery: [7, 8] }, { status: '配送取消' }],
  [{ status: 4, delivery: 9 }, { status: '第三方配送待接单' }],
  [{ status: 5, delivery: [0, 1], method: 3 }, { status: '待用户{pick}' }],
  [{ status: 5, delivery: 5 }, { status: '已送达' }],
  [{ status: 5, delivery: 6 }, { status: '待确认收货' }],
  [{ status: 8, types: 5 }, { status: '已使用' }],
  [{ status: [8, 9] }, { status: '已完成' }],
  [{ status: 10 }, { status: '已取消(用户取消)' }],
  [{ status: 11, delivery: 13 }, { status: '超时未发单取消' }],
  [{ status: 11 }, { status: '已取消(商家取消)' }],
  [{ status: 12 }, { status: '已取消(支付超时)' }],
  [{ status: 13 }, { status: '支付中' }],
  [{ status: 98 }, { status: '未发单已完成' }],
])

/** The order query's words: for those who look after many shops. */
export const queryOrderStatus = stateReader(nothingNext, [
  [{ status: 1 }, { status: '待支付', option: '确认支付', param: 2 }],
  [{ status: 2 }, { status: '待接单', option: '确认接单', param: 3 }],
  [{ status: 3 }, { status: '待{dining}', option: '{dining}', param: 4 }],
  [{ status: 4, delivery: [0, 1] }, { status: '待{delivery}' }],
  [{ status: 4, delivery: 9 }, { status: '第三方配送待接单' }],
  [{ status: 4, delivery: [2, 3] }, { status: '待{deliverer}{pick}' }],
  [{ status: 4, delivery: 4 }, { status: '{delivery}中' }],
  [{ status: 4, delivery: [5, 6] }, { status: '已送达' }],
  [{ status: 4, delivery: [7, 8] }, { status: '配送取消' }],
  [{ status: 5, delivery: [0, 1], method: 3 }, { status: '待{pick}' }],
  [{ status: 5, delivery: 5 }, { status: '已送达' }],
  [{ status: 5, delivery: 6 }, { status: '待确认收货' }],
  [{ status: [8, 9] }, { status: '已完成' }],
  [{ status: 10 }, { status: '已取消(用户取消)' }],
  [{ status: 11, delivery: 13 }, { status: '超时未发单取消' }],
  [{ status: 11 }, { status: '已取消(商家取消)' }],
  [{ status: 12 }, { status: '已取消(支付超时)' }],
  [{ status: 13 }, { status: '支付中', option: '确认支付', param: 2 }],
  [{ status: 98 }, { status: '未发单已完成' }],
])

/** The two forms of an order list and of its cards. */
export type OrderListForm = 'list' | 'query'
export const cardStatus = { list: listOrderStatus, query: queryOrderStatus }
