/*
 * Turns a stored page into a design that the editor can work with, and supplies the settings of a
 * new one. `readPage` is the full path: it parses both JSON texts, checks their shape, lays the
 * settings over the given layout and completes the floating button. Unreadable records give
 * undefined instead of an error, so callers have to handle that.
 */
import type { DiyPage } from '@/api/DiyApi'
import { DiyPageType } from '@/api/codes/designer'
import { removeNulls } from '@/core/tools'
import {
  defaultVisibility,
  isRecord,
  linkText,
  noMargins,
  paddings,
  withDefaultStyles,
  type DiyRecord,
  type DiyWidget,
  type PageDesign,
} from '../shared/diyPage'
import { listLook, roomy } from '../frame/paletteEntries'
import { defaultTabs, tabbarLook } from './tabbar'

/**
 * Spread first in both styles below, so that the paddings after it win where keys meet.
 */
const plainBox = { ...noMargins, background: '', color: '' }

/** The settings of a new page. Only the platform's home lists the shops. */
export const defaultLayout = (type = DiyPageType.home): DiyRecord => ({
  title: '',
  desc: '',
  cover: '',
  scroll: 400,
  pageGray: false,
  pageBgImage: '',
  pageBgColor: '#fcfcfc',
  color: '#000',
  skeletonColor: '#e5e5e5',
  skeletonRadius: 40,
  navBackground: 'linear-gradient(45deg, #fed000, #fead00)',
  navBgColor: '#fff',
  navFontColor: '#000',
  navColor: '#000',
  navIcon: '',
  diy: false,
  titleShow: false,
  titleBold: false,
  isBack: false,
  backText: '返回',
  rightText: '搜索商户或商品',
  borderBottom: false,
  immersive: false,
  banLocation: false,
  addressFixed: false,
  addressText: '-',
  toBack: true,
  toBackData: {
    icon: 'arrow-upward',
    mode: 'circle',
    color: '#909399',
    bgColor: '#f4f5f7',
    size: 70,
    bottom: 150,
    right: 40,
  },
  suspen: false,
  suspenData: { size: 70, bottom: 260, right: 40, ...defaultVisibility(), imageData: {} },
  tabs: false,
  tabsData: { imageData: {} },
  merchant: type === DiyPageType.home,
  merchantList: {
    ...listLook,
    filter: true,
    goodsThumbHeight: 120,
    goodsThumbWidth: 140,
    offset: 175,
    showGoods: true,
    showGoodsLimit: 1,
    showSaleLimit: 9999,
  },
  merchantStyles: { ...plainBox, ...roomy },
  copyright: false,
  copyrightStyles: { ...plainBox, ...paddings(20, 20, 20) },
  copyrightData: '',
  popup: false,
  popupData: { mask: true, zoom: true, maskCloseAble: true, data: { src: '' }, contentData: {} },
  tabbar: false,
  tabbarData: {
    current: 0,
    ...tabbarLook,
    midButtonSize: 45,
    midButton: false,
    list: defaultTabs.map((tab) => ({ ...tab, url: linkText(tab.url.split('/').at(-1)!, tab.text, tab.url) })),
  },
  keywords: [],
})

/** A stored page with its settings laid over `layout`; nothing when its texts can't be read. */
export function parseDesign(
  page: Pick<DiyPage, 'component' | 'layout'> | undefined,
  layout: DiyRecord,
): PageDesign | undefined {
  if (!page) return undefined
  let widgets: unknown, settings: unknown
  try {
    // An empty or missing text stands for a page without widgets, not for a broken one.
    widgets = removeNulls(JSON.parse(page.component || '[]'))
    settings = removeNulls(JSON.parse(page.layout || '{}'))
  } catch {
    return undefined
  }
  // Valid JSON may still have the wrong shape: a `component` of `{}` is no list, and `[1]` holds
  // no records. Either one refuses the whole page.
  if (!Array.isArray(widgets) || !widgets.every(isRecord) || !isRecord(settings)) return undefined
  // Settings are merged one level deep. A stored `toBackData` of `{"size":80}` replaces the
  // default object whole, while a setting that isn't stored keeps the value from `layout`.
  return {
    data: (widgets as unknown as DiyWidget[]).map(withDefaultStyles),
    layout: { ...layout, ...settings },
  }
}

/**
 * Takes its parameters from `parseDesign`, so the two signatures can't drift apart.
 */
export function readPage(...stored: Parameters<typeof parseDesign>): PageDesign | undefined {
  const design = parseDesign(...stored)
  return design && { ...design, layout: initLayout(design.layout) }
}

/** Pages from before the floating button had a visibility lack it. */
function initLayout(layout: DiyRecord): DiyRecord {
  // Stored values come last and win; only missing ones are filled in. Spreading an undefined
  // `suspenData` adds nothing, so layouts without one work too.
  return { ...layout, suspenData: { ...defaultVisibility(), ...(layout.suspenData as DiyRecord) } }
}
