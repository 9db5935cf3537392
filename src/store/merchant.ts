import { fetchMerchantInfo, type Merchant } from '@/api/MerchantApi'
import { fetchOrderTmpl, fetchOrderTmplList } from '@/api/OrderApi'
import { fetchMerchantStoreConfig, type MerchantStoreConfig } from '@/api/StoreApi'
import { TableOrderMode } from '@/api/codes/merchant'
import { quietIf, refuseAnswer, unlessForbidden } from '@/core/request'
import { checkMod } from './access'
import { defineModule, setField } from './define'
import { store } from './index'
import { heldOrdersOf, saveHeldOrders } from './heldOrders'
import { defaultMenuFieldMap, type MenuFieldMap } from './menuFieldMap'

type Texts = Record<string, string>
/** Printer kind → data type → template text. */
export type PrinterTemplates = Record<string, Texts>

/** A local printer, or the entry that stands for the cloud printers. */
export interface LocalPrinter {
  /** Names this entry in the settings: a printer may be there twice. */
  key?: string
  /** The printer's place in the print service's list. */
  id: number | string
  title: string
  type: string
  status?: boolean
  /** "ticket" 58 mm, "ezt" 80 mm, "label". */
  printer?: string
  /** Copies. */
  times?: number
  /** The occasions it prints for; none ticked means all. */
  action_type?: string[]
  [setting: string]: unknown
}
/** The port bound to a device: by the adapter's USB ids, or in the Android application by its path. */
export interface DevicePortInfo {
  usbVendorId?: number
  usbProductId?: number
  /** The desktop host's name of the port. Not `path`: the print service would take that for its cash-box port. */
  hostPath?: string
  path?: string
  title?: string
  baudRate?: number
  appWebview?: true
}

/** The cashier's current order, which the customer display mirrors. */
export interface PendingOrder {
  tableInfo: Record<string, unknown>
  orderInfo: Record<string, unknown>
  payOrderForm: Record<string, unknown>
  oldGoodsList: unknown[]
  newGoodsList: unknown[]
  isChecking: boolean
  payPrice: number
  paidPrice: number
  totalPrice: number
  payment: Record<string, unknown>
  /** When (ms) its cashier was last in front: of several, the customer sees the order of the latest one. */
  shownAt?: number
}

/** An order held at the cashier. */
export interface AwaitOrder {
  await_id: number | string
  /** The `await_id` that it had before somebody took it back: another window may still show that cart. */
  taken_from?: number | string
  table_id: number
  table_title?: string
  order_id: number
  /** Takeout, pickup or in-store. */
  order_type?: number
  goods_list: unknown[]
  remark?: string
  /** What the form for the receiver of a takeout order holds. */
  receiver?: object
  created_at: number
  total_price: number | string
}

export interface TableOrder {
  order_number: string
  status: number
  table_id: number
}

export interface MerchantState {
  merchantId: number
  merchantInfo: Merchant | ''
  merchantStoreConfig: Partial<MerchantStoreConfig>
  printDrawer: boolean
  lodopStatus: boolean
  lodopBaseURL: string
  cashBoxDriverPort: string
  printerTmpl: PrinterTemplates
  printerList: LocalPrinter[]
  /** Ids of the orders that wait to be accepted. */
  orderChannel: number[]
  tableOrder: Partial<TableOrder>
  automaticCloud: boolean
  automaticOrder: boolean
  /** The shops for which this computer prints and accepts by itself, and those for which it was told not to. */
  automaticShops: (number | string)[]
  manualShops: (number | string)[]
  crawlerPlatform: string
  crawlerZip: { watermark: string; w: number; h: number; q: number }
  crawlerAiFine: MenuFieldMap
  payOrderClearTable: boolean
  orderType: number
  autoOrderGoodsStatus: number
  /** 1 by orders, 0 by tables. */
  queueMode: number
  awaitOrderList: AwaitOrder[]
  activityPresets: Record<'bargainPrice' | 'redPacket' | 'luckyDraw' | 'combo', unknown[]>
  pendingOrder: PendingOrder
  /** Grams. */
  scaleValue: number
  scalePortInfo: DevicePortInfo | null
  displayPortInfo: DevicePortInfo | null
  cashBoxPortInfo: DevicePortInfo | null
  queueCall: string
  queueRefresh: string
}

const noTemplates = (): PrinterTemplates => ({ ticket: {}, ezt: {}, label: {} })

const emptyPendingOrder = (): PendingOrder => ({
  tableInfo: {},
  orderInfo: {},
  payOrderForm: {},
  oldGoodsList: [],
  newGoodsList: [],
  isChecking: false,
  payPrice: 0,
  paidPrice: 0,
  totalPrice: 0,
  payment: {},
})

type PendingChange = { objectName: keyof PendingOrder; data: unknown } | Partial<PendingOrder> | undefined

/** The shop that the console works for, its cashier and its devices. */
export const merchant = defineModule({
  state: (): MerchantState => ({
    merchantId: 0,
    merchantInfo: '',
    merchantStoreConfig: {},
    printDrawer: false,
    lodopStatus: true,
    lodopBaseURL: 'localhost',
    cashBoxDriverPort: 'COM2',
    printerTmpl: noTemplates(),
    printerList: [],
    orderChannel: [],
    tableOrder: {},
    automaticCloud: true,
    automaticOrder: false,
    automaticShops: [],
    manualShops: [],
    crawlerPlatform: 'mt',
    crawlerZip: { watermark: '', w: 1200, h: 1200, q: 100 },
    crawlerAiFine: defaultMenuFieldMap(),
    payOrderClearTable: false,
    orderType: 2,
    autoOrderGoodsStatus: 0,
    queueMode: 1,
    awaitOrderList: [],
    activityPresets: { bargainPrice: [], redPacket: [], luckyDraw: [], combo: [] },
    pendingOrder: emptyPendingOrder(),
    scaleValue: 0,
    scalePortInfo: null,
    displayPortInfo: null,
    cashBoxPortInfo: null,
    queueCall: '',
    queueRefresh: '',
  }),
  mutations: {
    SET_MERCHANT_ID: (state, id: number) => {
      state.merchantId = id
    },
    /** Part of a change of shop. It affects this window only: the saved data of both shops stays as it is. */
    RESET_SHOP_DATA: (state, data: Partial<MerchantState>) => {
      Object.assign(state, data)
    },
    SET_MERCHANT_INFO: (state, info: Merchant | '') => {
      state.merchantInfo = info
    },
    SET_MERCHANT_STORE_CONFIG: (state, config: Partial<MerchantStoreConfig>) => {
      state.merchantStoreConfig = config
    },
    SET_ORDER_CHANNEL: (state, ids: number[]) => {
      state.orderChannel = ids
    },
    SET_TABLE_ORDER: (state, order: Partial<TableOrder>) => {
      state.tableOrder = order
    },
    SET_CRAWLER_PLATFORM: (state, platform: string) => {
      state.crawlerPlatform = platform
    },
    SET_CRAWLER_ZIP: (state, zip: MerchantState['crawlerZip']) => {
      state.crawlerZip = zip
    },
    SET_CRAWLER_AI_FINE: (state, paths: MerchantState['crawlerAiFine']) => {
      state.crawlerAiFine = paths
    },
    CHANGE_PRINT_DRAWER: (state, open: boolean) => {
      state.printDrawer = open
    },
    SET_PAY_ORDER_CLEAR_TABLE: (state, clear: boolean) => {
      state.payOrderClearTable = clear
    },
    SET_AWAIT_ORDER_LIST: (state, orders: AwaitOrder[]) => {
      state.awaitOrderList = orders
    },
    SET_ORDER_TYPE: (state, type: number) => {
      state.orderType = type
    },
    SET_AUTO_ORDER_GOODS_STATUS: (state, status: number) => {
      state.autoOrderGoodsStatus = status
    },
    SET_QUEUE_MODE: (state, mode: number) => {
      state.queueMode = mode
    },
    SET_SCALE_VALUE: (state, grams: number) => {
      state.scaleValue = grams
    },
    SET_SCALE_PORT_INFO: (state, port: DevicePortInfo | null) => {
      state.scalePortInfo = port
    },
    SET_DISPLAY_PORT_INFO: (state, port: DevicePortInfo | null) => {
      state.displayPortInfo = port
    },
    SET_CASH_BOX_PORT_INFO: (state, port: DevicePortInfo | null) => {
      state.cashBoxPortInfo = port
    },
    CLEAR_SCALE_PORT_INFO: (state) => {
      state.scalePortInfo = null
    },
    CLEAR_DISPLAY_PORT_INFO: (state) => {
      state.displayPortInfo = null
    },
    CLEAR_CASH_BOX_PORT_INFO: (state) => {
      state.cashBoxPortInfo = null
    },
    SET_QUEUE_CALL: (state, number: string) => {
      state.queueCall = number
    },
    SET_QUEUE_REFRESH: (state, number: string) => {
      state.queueRefresh = number
    },
    SET_PRINTER_SETTING: (state, change: { key: string; value: unknown }) => setField(state, change),
    SET_PENDING_ORDER: (state, change: PendingChange) => {
      if (!change) state.pendingOrder = { ...emptyPendingOrder(), shownAt: state.pendingOrder.shownAt }
      else if ('objectName' in change) state.pendingOrder = { ...state.pendingOrder, [change.objectName]: change.data }
      else state.pendingOrder = { ...state.pendingOrder, ...change }
    },
    SET_ACTIVITY_PRESETS: (
      state,
      { objectName, presets }: { objectName: keyof MerchantState['activityPresets']; presets: unknown[] },
    ) => {
      state.activityPresets = { ...state.activityPresets, [objectName]: presets }
    },
  },
  actions: {
    setMerchantId({ commit, state }, id: number): void {
      const changed = state.merchantId !== id
      commit('SET_MERCHANT_ID', id)
      commit('SET_ORDER_CHANNEL', [])
      commit('SET_TABLE_ORDER', {})
      commit('RESET_SHOP_DATA', {
        awaitOrderList: heldOrdersOf(id),
        ...(changed && {
          merchantInfo: '',
          merchantStoreConfig: {},
          printerTmpl: noTemplates(),
          pendingOrder: emptyPendingOrder(),
        }),
      })
      if (id) {
        store.dispatch('merchant/getMerchantInfo').catch(() => {})
        store.dispatch('merchant/getMerchantStoreConfig').catch(() => {})
      } else {
        commit('SET_MERCHANT_INFO', '')
        void store.dispatch('tagsView/delAllViews')
      }
      store.dispatch('app/getModList').catch(() => {})
    },

    async getMerchantInfo({ commit, state }, force: boolean | undefined): Promise<Merchant> {
      const { merchantId, merchantInfo } = state
      if (!merchantId) throw new Error('请先选择商户')
      const isKnown = !!merchantInfo && merchantInfo.id === merchantId
      if (!force && isKnown) return merchantInfo
      // After a failure what is known of the shop stays: forms and words follow it.
      const { item } = (await quietIf(isKnown, fetchMerchantInfo())) ?? {}
      if (!item) throw refuseAnswer('未获取到店铺信息')
      if (state.merchantId === merchantId) commit('SET_MERCHANT_INFO', item)
      return item
    },

    async getMerchantStoreConfig({ commit, state }, force: boolean | undefined): Promise<Partial<MerchantStoreConfig>> {
      const { merchantId, merchantStoreConfig } = state
      if (!merchantId || !checkMod(['store'])) throw new Error('店内模块未开启')
      const isKnown = Object.keys(merchantStoreConfig).length > 0
      if (!force && isKnown) return merchantStoreConfig
      // Without an answer the last settings hold, or a table that strangers share would pass for one party's.
      const asking = quietIf(isKnown, fetchMerchantStoreConfig())
      // A shop that has stored none has one bill a table. Empty settings are unread ones.
      const reading = asking.then((answer) => ({ order_mode: TableOrderMode.together, ...answer?.item }))
      // Whoever may not read them goes on with the last ones.
      const settings = (await unlessForbidden(reading)) ?? merchantStoreConfig
      if (state.merchantId === merchantId) commit('SET_MERCHANT_STORE_CONFIG', settings)
      return settings
    },

    async getPrinterTmpl(
      { commit, state },
      { printerType, dataType, refresh }: { printerType: string; dataType: string; refresh?: boolean },
    ): Promise<string> {
      const { merchantId } = state
      const cached = state.printerTmpl[printerType]?.[dataType]
      if (cached && !refresh) return cached
      // The one at hand serves as well.
      const answer = await quietIf(!!cached, fetchOrderTmpl({ printer_type: printerType, data_type: dataType }))
      const item = answer?.item ?? ''
      if (item && state.merchantId === merchantId) {
        const { printerTmpl } = state
        commit('SET_PRINTER_SETTING', {
          key: 'printerTmpl',
          value: { ...printerTmpl, [printerType]: { ...printerTmpl[printerType], [dataType]: item } },
        })
      }
      return item
    },
    async getPrinterTmplList({ commit, state }): Promise<PrinterTemplates> {
      const { merchantId } = state
      const templates = (await fetchOrderTmplList()) ?? noTemplates()
      if (state.merchantId === merchantId) commit('SET_PRINTER_SETTING', { key: 'printerTmpl', value: templates })
      return templates
    },
    setPrinterSetting: (
      { commit },
      change: { [K in keyof MerchantState]: { key: K; value: MerchantState[K] } }[keyof MerchantState],
    ) => commit('SET_PRINTER_SETTING', change),

    /** Boards read anew at every other list. */
    setOrderChannel({ commit, state }, ids: number[]): void {
      if (String(ids) !== String(state.orderChannel)) commit('SET_ORDER_CHANNEL', ids)
    },
    setPendingOrder: ({ commit }, change: PendingChange) => commit('SET_PENDING_ORDER', change),
    setActivityPresets: (
      { commit },
      change: { objectName: keyof MerchantState['activityPresets']; presets: unknown[] },
    ) => commit('SET_ACTIVITY_PRESETS', change),

    changePrintDrawer: ({ commit }, open: boolean) => commit('CHANGE_PRINT_DRAWER', open),
    setTableOrder: ({ commit }, order: Partial<TableOrder>) => commit('SET_TABLE_ORDER', order),
    setAwaitOrderList({ commit, state }, orders: AwaitOrder[]) {
      saveHeldOrders(state.merchantId, state.awaitOrderList, orders)
      commit('SET_AWAIT_ORDER_LIST', orders)
    },
    setCrawlerPlatform: ({ commit }, platform: string) => commit('SET_CRAWLER_PLATFORM', platform),
    setCrawlerZip: ({ commit }, zip: MerchantState['crawlerZip']) => commit('SET_CRAWLER_ZIP', zip),
    setCrawlerAiFine: ({ commit }, paths: MerchantState['crawlerAiFine']) => commit('SET_CRAWLER_AI_FINE', paths),
    setPayOrderClearTable: ({ commit }, clear: boolean) => commit('SET_PAY_ORDER_CLEAR_TABLE', clear),
    setOrderType: ({ commit }, type: number) => commit('SET_ORDER_TYPE', type),
    setAutoOrderGoodsStatus: ({ commit }, status: number) => commit('SET_AUTO_ORDER_GOODS_STATUS', status),
    setQueueMode: ({ commit }, mode: number) => commit('SET_QUEUE_MODE', mode),
    setScalePortInfo: ({ commit }, port: DevicePortInfo) => commit('SET_SCALE_PORT_INFO', port),
    setDisplayPortInfo: ({ commit }, port: DevicePortInfo) => commit('SET_DISPLAY_PORT_INFO', port),
    setCashBoxPortInfo: ({ commit }, port: DevicePortInfo) => commit('SET_CASH_BOX_PORT_INFO', port),
    clearScalePortInfo: ({ commit }) => commit('CLEAR_SCALE_PORT_INFO'),
    clearDisplayPortInfo: ({ commit }) => commit('CLEAR_DISPLAY_PORT_INFO'),
    clearCashBoxPortInfo: ({ commit }) => commit('CLEAR_CASH_BOX_PORT_INFO'),
    setQueueCall: ({ commit }, number: string) => commit('SET_QUEUE_CALL', number),
    setQueueRefresh: ({ commit }, number: string) => commit('SET_QUEUE_REFRESH', number),
  },
})
