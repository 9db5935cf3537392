/*
 * Short names for fields of the modules' state, read as `store.getters.token` without a module
 * prefix, because the store registers them at its root. Each one passes on the field itself,
 * neither copied nor computed, so what a screen gets is the state's own object and changes belong
 * in the modules' actions. The store's type is derived from this record: a new entry is typed
 * there by itself.
 */
import type { RootState } from './state'

/** One name for each field that screens read often. */
export const getters = {
  sidebar: (state: RootState) => state.app.sidebar,
  subBar: (state: RootState) => state.app.subBar,
  size: (state: RootState) => state.app.size,
  mod: (state: RootState) => state.app.mod,
  source: (state: RootState) => state.app.source,
  device: (state: RootState) => state.app.device,
  modList: (state: RootState) => state.app.modList,
  appList: (state: RootState) => state.app.appList,

  // The signed-in account's fields lose their module here, so `name` and `mobile` are those of
  // `admin`, not of the shop.
  infoId: (state: RootState) => state.admin.id,
  wxWorkId: (state: RootState) => state.admin.wx_work_id,
  token: (state: RootState) => state.admin.token,
  avatar: (state: RootState) => state.admin.avatar,
  name: (state: RootState) => state.admin.name,
  mobile: (state: RootState) => state.admin.mobile,
  webhook: (state: RootState) => state.admin.webhook,
  role: (state: RootState) => state.admin.role,
  roles: (state: RootState) => state.admin.roles,

  domainInfo: (state: RootState) => state.config.domainInfo,
  notice: (state: RootState) => state.config.notice,
  // An empty object until `config/getSysConfig` has committed an answer, so its members may be
  // undefined.
  sysConfig: (state: RootState) => state.config.sysConfig,

  theme: (state: RootState) => state.settings.theme,
  themeDef: (state: RootState) => state.settings.themeDef,
  panelWidths: (state: RootState) => state.settings.panelWidths,

  visitedViews: (state: RootState) => state.tagsView.visitedViews,
  cachedViews: (state: RootState) => state.tagsView.cachedViews,

  // Named differently from its field, `routes`; a search for one name doesn't find the other.
  permissionRoutes: (state: RootState) => state.permission.routes,
  modRoutes: (state: RootState) => state.permission.modRoutes,
  activeRoute: (state: RootState) => state.permission.activeRoute,

  errorLogs: (state: RootState) => state.errorLog.logs,

  fileSelector: (state: RootState) => state.selector.fileSelector,
  propKey: (state: RootState) => state.selector.propKey,
  fileType: (state: RootState) => state.selector.fileType,

  // 0 while no shop is chosen.
  merchantId: (state: RootState) => state.merchant.merchantId,
  // An empty string, not null, until the shop has been read and again after a change of shop; test
  // it before reading a member.
  merchantInfo: (state: RootState) => state.merchant.merchantInfo,
  merchantStoreConfig: (state: RootState) => state.merchant.merchantStoreConfig,
  orderChannel: (state: RootState) => state.merchant.orderChannel,
  tableOrder: (state: RootState) => state.merchant.tableOrder,
  queueCall: (state: RootState) => state.merchant.queueCall,
  queueRefresh: (state: RootState) => state.merchant.queueRefresh,

  areaId: (state: RootState) => state.agent.areaId,
  areaInfo: (state: RootState) => state.agent.areaInfo,

  // Not every dispatch setting has a getter: `showMap` and `viewMode`, for example, are read from
  // `state.dispatch`.
  showDeliverer: (state: RootState) => state.dispatch.showDeliverer,
  showOrderPanel: (state: RootState) => state.dispatch.showOrderPanel,
  showOrderReceive: (state: RootState) => state.dispatch.showOrderReceive,
  showOrderLine: (state: RootState) => state.dispatch.showOrderLine,
  showOfflineDeliverer: (state: RootState) => state.dispatch.showOfflineDeliverer,
  showPathPlanning: (state: RootState) => state.dispatch.showPathPlanning,
  showHeatmapDeliverer: (state: RootState) => state.dispatch.showHeatmapDeliverer,

  getMsgList: (state: RootState) => state.im.getMsgList,
}
