import type { OrderFilter, OrderSurvey } from '@/api/OrderApi'
import type { CardStatusView } from '../cards/cardStatus'
import { stateReader, type orderWords } from '../shared/status'
import type { CodeTable } from '@/core/codeTable'

/** Operators work the orders of many shops, a shop its own. */
export type BoardForm = 'platform' | 'merchant'

export type TabFields = Pick<OrderFilter, 'status' | 'delivery_status' | 'order_type' | 'is_scheduled' | 'sort'>
export interface BoardTab extends TabFields {
  name: string
  title: (words: ReturnType<typeof orderWords>) => string
  /** What the survey of orders calls the orders of this tab. */
  counted?: keyof OrderSurvey
}

/** Whatever is being worked on stands in the order in which it is due; new orders come first. */
const sort = 'scheduled_time'
export const pendingPayment: BoardTab = { name: 'pay', title: () => '待支付', status: [1] }
export const tabNameOptions: BoardTab[] = [
  { name: 'new', title: () => '待接单', status: [2], counted: 'wait_accept' },
  { name: 'prepare', title: ({ dining }) => `待${dining}`, status: [3], sort, counted: 'wait_meal_out' },
  { name: 'wait', title: ({ delivery }) => `待${delivery}`, status: [4], delivery_status: [0, 1, 7, 9], sort },
  { name: 'way', title: ({ delivery }) => `${delivery}中`, status: [4], delivery_status: [2, 3, 4], sort },
  { name: 'pick', title: ({ pick }) => `待${pick}`, status: [5], delivery_status: [0, 1], sort },
  { name: 'scheduled', title: () => '预订单', status: [2, 3, 4], is_scheduled: 1, sort },
  { name: 'all', title: () => '全部' },
]
export const noTab: TabFields = {
  status: undefined,
  delivery_status: undefined,
  order_type: null,
  is_scheduled: null,
  sort: null,
}

const customerPicksUp = 3

/** The board's words and the next step. What else may be done is told by `offersOf`. */
export const orderStatus = stateReader<CardStatusView>({ status: '', option: '', param: '' }, [
  [{ status: 1 }, { status: '待支付' }],
  [{ status: 2 }, { status: '待接单', option: '确认接单', param: 3 }],
  [{ status: 3 }, { status: '待{dining}', option: '{dining}', param: 4 }],
  [{ status: 4, delivery: [0, 1] }, { status: '待{delivery}' }],
  [{ status: 4, delivery: [2, 3] }, { status: '待{deliverer}{pick}' }],
  [{ status: 4, delivery: 4 }, { status: '{delivery}中' }],
  [{ status: 4, delivery: [7, 8] }, { status: '配送取消' }],
  [{ status: 4, delivery: 9 }, { status: '第三方配送待接单' }],
  [{ status: 4, delivery: 5, method: customerPicksUp }, {}],
  [{ status: 4, delivery: [5, 6] }, { status: '已送达' }],
  [{ status: 5, method: customerPicksUp }, { status: '待{pick}' }],
  [{ status: 5 }, { status: '已送达' }],
  [{ status: [8, 9] }, { status: '已完成' }],
  [{ status: 10 }, { status: '用户已取消' }],
  [{ status: 11, delivery: 13 }, { status: '超时未发单取消' }],
  [{ status: 11 }, { status: '商家已取消' }],
  [{ status: 12 }, { status: '支付超时取消' }],
  [{ status: 98 }, { status: '未发单已完成' }],
])

/** Shops tell from afar, by colour, who delivers. */
export const deliveryMethods: CodeTable = {
  1: { title: '平台配送', color: '#40c9c5' },
  2: { title: '店内配送', color: '#5ab1ef' },
  3: { title: '到店自取', color: '#024580' },
  4: { title: '聚合配送', color: '#aa7f00' },
}
