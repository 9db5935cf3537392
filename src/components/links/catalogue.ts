/*
 * Holds the table of links that can be offered, grouped by module, and picks from it what suits a
 * module, a context and the paid apps in use. A chosen entry goes to `beginLink`, which copies it
 * without `icon` and `app`; the copy is what the form edits, so the entries here stay as they are
 * and can begin many links. A key in `data` with a null or empty value marks a parameter to be
 * filled in later, and `missingPart` refuses some kinds while theirs is still empty. An unknown
 * module offers an empty list, and so does one whose entries are all filtered out.
 */
import type { PageLink } from '@/core/pageLink'
import { elModApp } from '@/store/access'

/** A kind of link on offer: the link as it begins, and how its card looks. */
export interface LinkKind extends PageLink {
  /**
   * Required here, though a plain `PageLink` may lack it, because the form looks things up by it:
   * `linkFields`, `typedPaths`, `linkedActivities` and `missingPart` all go by this text, so a
   * changed type loses its fields and checks without an error. It isn't unique: `address` and
   * `open` each stand twice under `sys`, and `kf` stands under both `im` and `scrm`. Entries that
   * share a type share its fields too, and a search by type alone finds just the first, so it
   * can't serve as the key of a card.
   */
  type: string
  /**
   * Unlike the icon, it goes along into the new link as its first name, so it is part of what is
   * handed out and not only the caption of the card. Where entries share a type within a module,
   * as the two `open` ones do, it helps to tell them apart.
   */
  title: string
  /** The type's own icon unless named. */
  icon?: string
  /** The paid app without which the page doesn't exist. */
  app?: string
}

/** Kinds that act in the app's window itself, so a setting that keeps a plain address can't use them. */
const mode = ['open']
/**
 * Lets entries write `merchant_id` in short form, so that the key is present in `data` before a
 * shop is chosen. Null differs from leaving the key out: the route of a fresh `goods` link reads
 * `merchant_id=&share=true&private=false`, while an undefined parameter doesn't appear in a route.
 * `missingPart` takes null as not chosen and refuses `goods`, `storeOrder` and `merchantRecharge`
 * with it; other kinds, such as `search` or `orderHistory`, pass without a shop. As the value is a
 * primitive, sharing the constant between entries ties none of them together.
 */
const merchant_id = null

/** By platform module, in the order shown. Empty data are filled in when the link is chosen. */
export const linkCatalogue: Record<string, LinkKind[]> = {
  sys: [
    { type: 'home', title: '首页', path: 'pages/index/index', data: {}, icon: 'b-home' },
    { type: 'order', title: '订单列表', path: 'pages/index/order', icon: 'b-order' },
    { type: 'mine', title: '个人中心', path: 'pages/index/mine', icon: 'b-mine' },
    { type: 'location', title: '地理位置', path: 'pages/index/index', data: { address: '' }, icon: 'b-location' },
    { type: 'article', title: '文档内容', path: 'pages/index/article', data: { id: null }, icon: 'b-article' },
    { type: 'custom', title: '客服链接', path: '', icon: 'b-feedback', mode, gid: '', tel: '' },
    { type: 'help', title: '帮助中心', path: 'pages/auth/help', icon: 'b-help' },
    { type: 'feedback', title: '反馈意见', path: 'pages/auth/feedback', icon: 'b-feedback' },
    { type: 'address', title: '选择地址', path: 'pages/address/address', icon: 'b-map-location' },
    { type: 'address', title: '地址管理', path: 'pages/address/mine', icon: 'b-floor' },
    { type: 'collect', title: '收藏', path: 'pages/auth/collect', icon: 'b-collect' },
    { type: 'setting', title: '个人设置', path: 'pages/auth/setting', data: { mode: '' }, icon: 'b-person-setting' },
    { type: 'settle', title: '加盟合作(仅H5)', path: 'pages/auth/settle', icon: 'b-settle' },
    { type: 'wallet', title: '钱包', path: 'pages/auth/wallet', icon: 'b-wallet' },
    { type: 'ticket', title: '卡券', path: 'pages/auth/ticket', icon: 'b-ticket' },
    { type: 'scoreLogList', title: '积分账单', path: 'pages/auth/rechargeHistory', data: { types: 1 }, icon: 'b-task' },
    { type: 'wifi', title: 'WIFI', icon: 'b-coffee', mode, bssid: '', pwd: '' },
    { type: 'tel', title: '拨打电话', path: null, icon: 'b-tel', mode },
    { type: 'copy', title: '复制内容', path: '', icon: 'b-copy', mode },
    { type: 'scan', title: '扫码', path: 'pages/index/webview', icon: 'b-scan', mode },
    { type: 'poly', title: '聚合码', path: '', icon: 'b-scan' },
    { type: 'poster', title: '分享海报', path: 'pages/activity/poster', data: {}, icon: 'b-share' },
    { type: 'flyer', title: '宣传册', path: 'pages/activity/poster', data: { type: 9, group_id: 0 }, icon: 'b-share' },
    { type: 'app', title: 'APP', data: {}, icon: 'b-app', mode, app_id: '', gid: '' },
    { type: 'mpwx', title: '小程序', data: {}, mode, app_id: '', gid: '' },
    { type: 'open', title: '开放接口', path: 'openSetting', data: {}, icon: 'mpwx', mode },
    { type: 'open', title: '视频号', path: 'openChannelsUserProfile', data: {}, icon: 'b-scan', mode },
    { type: 'links', title: '外部链接', inside: false },
    { type: 'back', title: '返回上一页', path: 'pages/index/index', icon: 'b-back' },
  ],
  takeout: [
    { type: 'bd', title: '商户分类', path: 'pages/business/bd', data: { id: null } },
    {
      type: 'merchant',
      title: '商户首页',
      path: 'pages/diy/index',
      data: { merchant_id, private: false },
      icon: 'b-merchant',
    },
    {
      type: 'license',
      title: '商户亮照',
      path: 'pages/business/license',
      data: { merchant_id, private: false },
      icon: 'b-merchant',
    },
    {
      type: 'goods',
      title: '商户点单',
      path: 'pages/merchant/goodsList',
      data: { merchant_id, share: true, private: false },
      icon: 'b-goods',
    },
    {
      type: 'goodsD',
      title: '商品详细',
      path: 'pages/merchant/goodsDetail',
      data: { goods_id: null, share: true },
      icon: 'b-goods',
    },
    { type: 'cart', title: '购物车', path: 'pages/order/cart', data: {}, icon: 'b-cart' },
    {
      type: 'orderHistory',
      title: '历史订单',
      path: 'pages/auth/orderList',
      data: { types: 1, merchant_id },
      icon: 'b-order',
    },
    {
      type: 'search',
      title: '搜索',
      path: 'pages/merchant/search',
      data: { keyword: null, merchant_id, private: false },
      icon: 'b-search',
    },
    { type: 'activity', title: '特价活动', path: 'pages/merchant/activityList', data: {}, icon: 'b-activity' },
    { type: 'sign', title: '签到/积分', path: 'pages/diy/sign', data: {}, icon: 'b-sign-in' },
    { type: 'redComboList', title: '券包集市', path: 'pages/activity/redComboList', data: {}, icon: 'b-hongbao' },
    { type: 'redCombo', title: '超值券包', path: 'pages/activity/redCombo', data: { id: null }, icon: 'b-hongbao' },
    { type: 'share', title: '红包领取', path: 'pages/activity/redShare', data: { red_id: null }, icon: 'b-hongbao' },
    { type: 'lucky', title: '抽奖', path: 'pages/activity/lucky', data: { lucky_id: null }, icon: 'b-lucky' },
    { type: 'pointCard', title: '集点卡', path: 'pages/activity/pointCard', data: { id: null }, icon: 'b-lucky' },
    { type: 'diy', title: '自定义页面', path: 'pages/diy/index', data: { id: null }, app: 'takeout_diy' },
    { type: 'scene', title: '超级场景', path: 'pages/scene/index', data: { id: null }, icon: 'diy' },
    { type: 'svip', title: '超级会员', path: 'pages/diy/vip', icon: 'b-vip', app: 'takeout_vip' },
  ],
  store: [
    { type: 'fpay', title: '当面付', path: 'pages/scene/fpay', data: { merchant_id }, icon: 'b-cashier' },
    {
      type: 'storeOrder',
      title: '扫码点餐',
      path: 'pages/merchant/goodsList',
      data: { merchant_id, share: true, private: true, mode: -4 },
      icon: 'b-scan',
    },
    { type: 'mealCombo', title: '套餐', path: 'pages/activity/mealCombo', data: { merchant_id }, icon: 'b-mealCombo' },
    {
      type: 'exchangeCombo',
      title: '抖音券兑换',
      path: 'pages/activity/exchangeCombo',
      data: { merchant_id },
      icon: 'tiktok',
    },
    { type: 'memberCode', title: '会员码', path: 'pages/auth/memberCode', data: { merchant_id }, icon: 'qrcode' },
    {
      type: 'merchantRecharge',
      title: '钱包充值',
      path: 'pages/auth/recharge',
      data: { merchant_id },
      icon: 'balance',
    },
  ],
  im: [
    { type: 'kf', title: '客服对话', path: '', data: { types: 0, scene: 'b2b' }, icon: 'b-feedback', mode, tel: '' },
  ],
  scrm: [
    { type: 'distribute', title: '推广中心', path: 'pages/auth/scrm/mine', icon: 'store-tableManager' },
    { type: 'chat', title: '加入群组', path: '', icon: 'b-feedback', mode, wx: '', ali: '', poster: 0 },
    {
      type: 'kf',
      title: '客服对话',
      path: '',
      data: { types: 0, scene: 'default' },
      icon: 'b-feedback',
      mode,
      tel: '',
    },
  ],
}

/** What a module offers in a context such as "config"; in no particular one, everything. */
export const offeredLinks = (module: string, context = '') =>
  (linkCatalogue[module] ?? []).filter(
    (kind) => (!context || !kind.mode || kind.mode.includes(context)) && (!kind.app || elModApp([kind.app])),
  )
