import { request, type ItemResult, type ListResult, type Money, type Paging } from '@/core/request'
import type {
  CashierGoods,
  CashierOrder,
  CashierPayment,
  DiningTable,
  DiningTableBatch,
  GoodsSkuInfo,
  MerchantStoreConfig,
  QueueEntry,
  ScannedRedPacket,
  StoreStatistics,
  TableAreaType,
  TableCounts,
  TableType,
} from './records/store'
import type { BatchScope } from './records/merchantSettings'
import type { GoodsSku } from './records/goods'

export * from './records/store'

interface Id {
  id: number
}
interface Ids {
  ids: number[]
}

export const fetchMerchantStoreConfig = () =>
  request<ItemResult<MerchantStoreConfig>>({ url: 'merchant/storeConfig', method: 'GET' })
/** For what runs by itself: a refusal isn't told. */
export const checkMerchantStoreConfig = () =>
  request<ItemResult<MerchantStoreConfig>>({ url: 'merchant/storeConfig', method: 'GET', quiet: true })
export const updateMerchantStoreConfig = (config: { item: MerchantStoreConfig }) =>
  request({ url: 'merchant/storeConfig', method: 'PUT', data: config })
/** `keys` are the settings that were last applied to many shops. */
export const fetchStoreConfig = () =>
  request<ItemResult<MerchantStoreConfig & { keys?: string[] }>>({ url: 'config/storeConfig', method: 'GET' })
export type StoreConfigBatch = Partial<MerchantStoreConfig> & BatchScope
export const updateStoreConfigList = (batch: StoreConfigBatch) =>
  request({ url: 'merchant/storeConfigList', method: 'PUT', data: batch })

// Tables.

export interface TableFilter extends Paging {
  area_type_id?: number
  type_id?: number
  merchant_id?: number
  table_status?: number
  order_status?: number
  is_order_status?: number
  title?: string
  id?: number | string
}
export const fetchTableList = (query: TableFilter = {}) =>
  request<ListResult<DiningTable>>({ url: 'merchant/tableList', method: 'GET', params: query })
export const fetchTable = (query: Id) =>
  request<ItemResult<DiningTable>>({ url: 'merchant/table', method: 'GET', params: query })
export const createTable = (table: { item: Partial<DiningTable> }) =>
  request({ url: 'merchant/table', method: 'POST', data: table })
export const createTableBatch = (tables: DiningTableBatch) =>
  request({ url: 'merchant/tableList', method: 'POST', data: tables })
export const updateTable = (table: { item: Partial<DiningTable> & Id }) =>
  request({ url: 'merchant/table', method: 'PUT', data: table })
export const removeTable = (tables: Ids) => request({ url: 'merchant/table', method: 'DELETE', data: tables })

interface TitleFilter extends Paging {
  title?: string
  merchant_id?: number
}
export const fetchTableTypeList = (query: TitleFilter = {}) =>
  request<ListResult<TableType>>({ url: 'merchant/tableTypeList', method: 'GET', params: query })
export const createTableType = (type: { item: Partial<TableType> }) =>
  request({ url: 'merchant/tableType', method: 'POST', data: type })
export const updateTableType = (type: { item: TableType }) =>
  request({ url: 'merchant/tableType', method: 'PUT', data: type })
export const removeTableType = (types: Ids) => request({ url: 'merchant/tableType', method: 'DELETE', data: types })
export const fetchTableTypeListByGroup = (query: { area_type_id: number }) =>
  request<{ type_list?: TableType[] }>({ url: 'merchant/tableTypeListByGroup', method: 'GET', params: query })
export const fetchTableAreaTypeList = (query: TitleFilter = {}) =>
  request<ListResult<TableAreaType>>({ url: 'merchant/tableAreaTypeList', method: 'GET', params: query })
export const createTableAreaType = (area: { item: Partial<TableAreaType> }) =>
  request({ url: 'merchant/tableAreaType', method: 'POST', data: area })
export const updateTableAreaType = (area: { item: TableAreaType }) =>
  request({ url: 'merchant/tableAreaType', method: 'PUT', data: area })
export const removeTableAreaType = (areas: Ids) =>
  request({ url: 'merchant/tableAreaType', method: 'DELETE', data: areas })
export const fetchTableCountByStatus = (query: { area_type_id?: number } = {}) =>
  request<TableCounts>({ url: 'merchant/tableCountByStatus', method: 'GET', params: query })

export const startTable = (table: Id & { people_num: number; member_id?: number }) =>
  request({ url: 'merchant/startTable', method: 'POST', data: table })
export const clearTable = (table: Id & { is_idle?: boolean }) =>
  request({ url: 'merchant/clearTable', method: 'POST', data: table })
/** The guests of table `id` move to table `change_id`. */
export const changeOrderTable = (move: Id & { change_id: number; people_num?: number; order_id?: number }) =>
  request({ url: 'order/orderChangeTable', method: 'GET', params: move, acts: true })
export const cancelOrderTable = (order: Id) => request({ url: 'order/orderCancelTable', method: 'PUT', data: order })
export const fetchStoreStatistics = (query: { start_at?: number; end_at?: number } = {}) =>
  request<StoreStatistics>({ url: 'merchant/storeStatistics', method: 'GET', params: query })

// Queue numbers; the id is a table type's.

export const fetchQueueList = () => request<ListResult<QueueEntry>>({ url: 'merchant/queueList', method: 'GET' })
/** Takes the next number. */
export const pushQueue = (type: Id) =>
  request<ItemResult<QueueEntry>>({ url: 'merchant/pushQueue', method: 'GET', params: type, acts: true })
/** Calls the next number, or with `is_repeat` 1 the last one again. */
export const pullQueue = (type: Id & { is_repeat?: number }) =>
  request<ItemResult<QueueEntry>>({ url: 'merchant/pullQueue', method: 'GET', params: type, acts: true })
export const clearQueue = (type: Id) => request({ url: 'merchant/queue', method: 'DELETE', data: type })

// The cashier.

export const createOrder = (order: CashierOrder) =>
  request<CashierPayment>({ url: 'order/order', method: 'POST', data: order })
export const addGoodsByOrder = (order: CashierOrder & { order_id: number }) =>
  request<CashierPayment>({ url: 'order/addGoodsByOrder', method: 'POST', data: order })
/** `id` is the payment of the goods that were added. */
export const fetchAddOrder = (query: Id) =>
  request<CashierPayment>({ url: 'order/addOrder', method: 'GET', params: query })
export const fetchOrderPayPrice = (query: Id) =>
  request<CashierPayment>({ url: 'order/orderPayPrice', method: 'GET', params: query })
/** `types`: 0 so much less, 1 a rate in tenths, 2 drops small change. 0 with `price` 0 takes a change back. */
export const updateOrderPayPrice = (change: Id & { types: number; price: Money; balance?: Money }) =>
  request<CashierPayment>({ url: 'order/orderPayPrice', method: 'POST', data: change })
/** Paid by the code on the customer's phone: read here (`acc_code`) or by the payment box `device`. */
export const createBtocOrder = (payment: {
  pay_number: string
  /** A recharge has none. */
  order_number?: string
  amount: Money
  acc_code?: string
  device?: string
}) => request({ url: 'order/bTocOrder', method: 'POST', data: payment })
export interface FaceToFacePayment {
  fpay_amount: Money
  merchant_id: number
  types: number
  goods_ids: number[]
  quantity_list: number[]
  sku_list: number[]
  attach_list: string[]
  remark: string
}
export const createFpayOrder = (payment: FaceToFacePayment) =>
  request<CashierPayment>({ url: 'order/fpayOrder', method: 'POST', data: payment })
/** `clear_table`: 1 clears the table afterwards, 2 does not. */
export const payOrderOffline = (payment: {
  order_number: string
  types: number
  clear_table?: number
  pay_number?: string
}) => request({ url: 'order/offlinePayOrder', method: 'POST', data: payment })
export const bindMemberCode = (binding: {
  pay_number: string
  order_number: string
  member_code?: string
  uid?: number
}) => request({ url: 'order/bindMemberCode', method: 'POST', data: binding })
export const createOrderRemark = (remark: Id & { remark: string }) =>
  request({ url: 'order/remark', method: 'POST', params: remark })

/** `id` is the shop; `types` 3 at a table, else the kind of order. */
export interface CashierGoodsFilter extends Paging {
  status?: number
  keyword?: string
  type_id?: number
  id?: number
  types?: number
  merchant_id?: number
  member_id?: number
}
export const fetchGoodsListByOrder = (query: CashierGoodsFilter = {}) =>
  request<ListResult<CashierGoods>>({ url: 'merchant/goodsListByOrder', method: 'GET', params: query })
export const fetchGoodsSku = (query: Id & { types?: number; member_id?: number }) =>
  request<GoodsSkuInfo>({ url: 'merchant/goodsSku', method: 'GET', params: query })
/** `weight` in grams, from the label of a scale. */
export const fetchGoodsDetailByBarCode = (query: { bar_code: string; types?: number }) =>
  request<{ item?: CashierGoods; sku_item?: GoodsSku; weight?: number }>({
    url: 'merchant/goodsDetailByBarCode',
    method: 'GET',
    params: query,
  })
export const fetchRedPacketLog = (query: Id) =>
  request<ItemResult<ScannedRedPacket>>({ url: 'merchant/redPacketLog', method: 'GET', params: query })
