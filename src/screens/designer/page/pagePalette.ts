/*
 * Defines the components that the page designer offers and arranges them in titled groups. Entries
 * that only pages use are built here; the rest come from the shared frame entries, some of them
 * copied with other data. The groups refer to these entries by reference, and the flat list at the
 * end is derived from the groups, so a new component has to be put in a group to appear in either.
 */
import { DiyPageType } from '@/api/codes/designer'
import {
  corners,
  linkText,
  noMargins,
  paddings,
  type DiyRecord,
  type PaletteEntry,
  type PaletteGroup,
} from '../shared/diyPage'
import { defaultRights, documentGroup, entries, roomy, searchLink, wide } from '../frame/paletteEntries'

/**
 * One object shared by several entries as their `styles`. Spread it to change a value, as the
 * templates do, because a write to it would restyle them all.
 */
export const whiteCard = {
  marginTop: '16rpx',
  marginBottom: '10rpx',
  marginLeft: '20rpx',
  marginRight: '20rpx',
  borderRadius: corners(20),
  background: '#fff',
}

/**
 * Everything not overridden stays that of the base entry, its `key` included. The meal, coupon and
 * film groups are thus all goods groups, told apart by `data.type`. The merge is one level deep: a
 * nested object in `data` replaces the base's whole.
 */
const variant = (entry: PaletteEntry, name: string, icon: string, data: DiyRecord): PaletteEntry => ({
  ...entry,
  name,
  icon,
  layout: wide,
  data: { ...entry.data, ...data },
})
const cell = (title: string, type: string, path: string) => ({
  title,
  icon: '',
  center: true,
  arrow: true,
  arrowDirection: 'right',
  url: linkText(type, title, path),
})
/**
 * Spread before an entry's own values, so those win: films end up with a `thumbHeight` of 260,
 * packages keep 180.
 */
const blocks = { card: true, span: 4, gutter: 10, scroll: 1, thumbHeight: 180, titleFontSize: 13 }

/**
 * Lacks a height and a link, which the search entry adds below.
 */
export const searchData = {
  styles: {
    ...noMargins,
    ...roomy,
    borderRadius: '40rpx 40rpx 0 0',
    background: 'linear-gradient(180deg, #fff, #fcfcfc)',
  },
  placeholder: '搜索商家或者商品',
  bgColor: '#f2f2f2',
  color: '#606266',
  placeholderColor: '#909399',
  shape: 'round',
  clearAble: true,
  showAction: false,
  actionText: '搜索',
  disabled: true,
  inputAlign: 'left',
  searchIcon: 'search',
}

/**
 * `satisfies` checks each entry but keeps the exact keys, so a misspelt `pageEntries` name fails
 * to compile.
 */
export const pageEntries = {
  search: {
    key: 'search',
    name: '搜索框',
    total: 1,
    layout: {},
    styles: {},
    data: { ...searchData, height: 64, url: searchLink },
  },
  cell: {
    key: 'cell',
    name: '单元格',
    icon: 'todo',
    total: 10,
    layout: {},
    styles: whiteCard,
    data: {
      list: [
        cell('我的订单', 'order', 'pages/index/order'),
        cell('特价活动', 'activity', 'pages/merchant/activityList'),
      ],
      border: false,
      borderBottom: true,
      borderTop: false,
      title: 'u-cell-hover',
      iconSize: 40,
      arrowColor: '#909399',
    },
  },
  info: {
    key: 'info',
    name: '个人信息',
    icon: 'b-mine',
    total: 1,
    type: [DiyPageType.mine],
    layout: {},
    styles: paddings(24, 16, 30),
    data: {
      list: [
        { title: '余额', type: 'balance', url: '' },
        { title: '积分', type: 'score', url: '' },
        { title: '红包', type: 'red', url: '' },
      ],
    },
  },
  vip: {
    key: 'vip',
    name: '会员权益',
    icon: 'b-vip',
    total: 1,
    type: [DiyPageType.vip],
    layout: {},
    styles: whiteCard,
    data: { grid: defaultRights() },
  },
  sign: {
    key: 'sign',
    name: '签到',
    icon: 'b-sign-in',
    total: 1,
    type: [DiyPageType.signIn],
    layout: {},
    styles: whiteCard,
    data: {},
  },
  meals: variant(entries.goodsGroup, '套餐组', 'b-mealCombo', { type: 'meal' }),
  packages: variant(entries.goodsGroup, '券包组', 'coupon', {
    type: 'combo',
    ...blocks,
    title: '超值券包',
    subTitle: '吃喝玩乐都能用 无门槛～',
    goodsThumbHeight: 130,
  }),
  films: variant(entries.goodsGroup, '电影组', 'kuaishou', {
    type: 'movie',
    mode: 'hot',
    ...blocks,
    thumbHeight: 260,
    btnText: '购票',
  }),
  pointCard: variant(entries.card, '集点卡', 'b-ticket', { mode: 'pointCard', title: '集点领好礼', list: [] }),
  ticket: variant(entries.card, '会员红包', 'b-hongbao', { mode: 'ticket', title: '会员专享红包', list: [] }),
  shopCard: variant(entries.card, '会员卡', 'clerk', { mode: 'merchant', title: '我的会员卡', list: [] }),
} satisfies Record<string, PaletteEntry>

/**
 * The first group is for three kinds of page, and the `type` of each of its entries narrows that
 * to one.
 */
export const componentsData: PaletteGroup[] = [
  {
    title: '页面组件',
    type: [DiyPageType.mine, DiyPageType.vip, DiyPageType.signIn],
    components: [pageEntries.info, pageEntries.vip, pageEntries.sign],
  },
  {
    title: '基础组件',
    components: [pageEntries.search, entries.grid, entries.titleBar, entries.bBtn, pageEntries.cell, entries.gap],
  },
  documentGroup,
  {
    title: '数据组件',
    components: [entries.merchantGroup, entries.goodsGroup, pageEntries.meals, pageEntries.packages, pageEntries.films],
  },
  {
    title: '营销组件',
    components: [entries.advertise, entries.fanGroup, pageEntries.pointCard, pageEntries.ticket, pageEntries.shopCard],
  },
]

/**
 * In group order. Variants share their base's `key`, so a search by key alone meets the base entry
 * first: `goodsGroup` stands before meals, packages and films.
 */
export const componentsList = componentsData.flatMap(({ components }) => components)
