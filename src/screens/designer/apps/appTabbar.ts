import type { TabbarConfig } from '@/api/DiyApi'
import { deepClone } from '@/core/tools'
import type { AddressOf } from '@/store/fileAddresses'
import { searchData, whiteCard } from '../page/pagePalette'
import type { DiyRecord, PageDesign } from '../shared/diyPage'
import { activityTag, entries, searchTag } from '../frame/paletteEntries'
import { defaultTabs, tabbarLook } from '../page/tabbar'

export const blankTabbar = (): TabbarConfig => ({
  ...tabbarLook,
  list: deepClone(defaultTabs),
  goodsIconPath: '',
  selectedGoodsIconPath: '',
  merchant: {},
  delivery: {},
})

export const tabLinks = {
  'pages/index/index': '首页',
  'pages/index/order': '我的订单',
  'pages/index/mine': '个人中心',
  'pages/index/diy': '自定义（需基础设置）',
  'pages/index/sign': '签到',
  'pages/index/cart': '平台购物车',
  'pages/merchant/search': '搜索',
  'pages/merchant/activityList': '天天特价活动页',
}

const iconSize = 80
/** Turns these fields' file keys into addresses. */
function convert(owner: DiyRecord, fields: string[], addressOf: AddressOf) {
  for (const field of fields) if (owner[field]) owner[field] = addressOf(String(owner[field]), iconSize)
}

export const convertTabIcons = (tab: DiyRecord, addressOf: AddressOf) =>
  convert(tab, ['iconPath', 'selectedIconPath'], addressOf)

export function convertCustomerIcons(bar: TabbarConfig, addressOf: AddressOf): TabbarConfig {
  for (const tab of bar.list) convertTabIcons(tab, addressOf)
  convert(bar, ['goodsIconPath', 'selectedGoodsIconPath'], addressOf)
  return bar
}

/** The bar as the release service compiles it into the apps: every icon is an address. */
export function releasedTabbar(form: TabbarConfig, addressOf: AddressOf): TabbarConfig & { channel: string } {
  const bar = convertCustomerIcons(deepClone(form), addressOf)
  for (const icons of [bar.merchant ?? {}, bar.delivery ?? {}]) convert(icons, Object.keys(icons), addressOf)
  return { channel: 'user', ...bar }
}

const { grid, tags, banner } = entries

/** Stands above the bar while the platform has no home page of its own. */
export const sampleHome = (): PageDesign => ({
  layout: {
    title: '',
    scroll: 400,
    navBackground: 'linear-gradient(45deg, #fed000, #fead00)',
    navFontColor: '#000',
    navColor: '#000',
    navBgColor: '#fff',
    pageBgColor: '#fcfcfc',
    background: '#fead00',
    color: '#000',
    borderColor: '#fed000',
    addressFixed: false,
    addressText: '-',
    merchant: false,
  },
  data: [
    {
      key: 'search',
      styles: { background: 'linear-gradient(45deg, rgb(254, 208, 0), rgb(254, 173, 0))' },
      data: searchData,
    },
    {
      key: 'tags',
      styles: { paddingBottom: '10rpx', paddingLeft: '20rpx', paddingRight: '20rpx' },
      data: { ...tags.data, tags: [activityTag('#fff'), ...['奶茶', '烧烤', '汉堡', '早餐'].map(searchTag)] },
    },
    {
      key: 'grid',
      styles: { ...whiteCard, borderRadius: '20rpx' },
      data: {
        ...grid.data,
        scroll: 2,
        bgColor: '#fff',
        gridTB: 16,
        indicatorColor: '#8799a3',
        indicatorActiveColor: '#fead00',
      },
    },
    { key: 'banner', styles: banner.styles, data: banner.data },
  ],
})
