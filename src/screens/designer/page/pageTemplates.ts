/*
 * Offers ready-made pages, each a partial layout with a list of widgets. The widgets come from the
 * same palette entries as those an editor adds by hand, with some data and styles replaced, so a
 * change to an entry's defaults reaches the templates as well. Everything is built once, when the
 * module loads; a change made to a template's objects would therefore show in each later use of
 * it.
 */
import { widgetOf, type DesignTemplate, type DiyRecord, type PaletteEntry } from '../shared/diyPage'
import { activityTag, entries, roomy, searchTag } from '../frame/paletteEntries'
import { pageEntries, whiteCard } from './pagePalette'

export interface PageTemplate extends DesignTemplate {
  /** The kinds of page that it is offered for. */
  type: number[]
}

/**
 * Overrides go one level deep and leave the palette entry untouched. A list is replaced, not
 * extended: the `tags` given below are all that the widget gets.
 */
const widget = (entry: PaletteEntry, data: DiyRecord = {}, styles: DiyRecord = {}) =>
  widgetOf({ ...entry, data: { ...entry.data, ...data }, styles: { ...entry.styles, ...styles } })
const heading = (title: string) => widget(entries.titleBar, { title })
/**
 * The picture height grows with `span`: 4 gives 168 and 6 gives 252.
 */
const goodsBlocks = (span: number, scroll: number) =>
  widget(
    entries.goodsGroup,
    {
      card: true,
      span,
      scroll,
      gutter: 10,
      limit: 6,
      padding: 12,
      thumbHeight: span * 42,
      titleFontSize: 13,
      showGoods: false,
    },
    roomy,
  )

/**
 * Shared by the navigation bar and the search box of the first template, so that the two run into
 * each other without a seam.
 */
const yellow = 'linear-gradient(45deg, #fed000, #fead00)'
/**
 * Title and icons of the navigation bar get one colour, so a dark bar needs only one light value.
 * Spread it first to override a value, as the campaign page does with `pageBgColor`.
 */
const titled = (title: string, navBackground: string, navFontColor: string) => ({
  title,
  navBackground,
  navFontColor,
  navColor: navFontColor,
  titleShow: true,
  titleBold: true,
  pageBgColor: '#f5f5f7',
})

/**
 * The first layout is written out because it hides the title, which `titled` would show.
 */
export const pagesData: PageTemplate[] = [
  {
    name: '外卖首页',
    thumb: 'assets/diy/default.png',
    type: [1, 4],
    layout: {
      title: '平台首页',
      navBackground: yellow,
      navFontColor: '#000',
      navColor: '#000',
      titleShow: false,
      pageBgColor: '#f5f5f7',
    },
    components: [
      widget(pageEntries.search, {}, { background: yellow }),
      widget(
        entries.tags,
        { tags: [activityTag('#ffffff'), ...['奶茶', '烧烤', '汉堡', '早餐'].map(searchTag)] },
        { background: '#fcfcfc' },
      ),
      widget(entries.grid, { gridTB: 18 }, { ...whiteCard, fontSize: '12px' }),
      widget(entries.banner),
      widget(entries.noticeBar, { borderRadius: 12 }),
      heading('天天特价'),
      goodsBlocks(4, 1),
    ],
  },
  {
    name: '活动专题',
    thumb: 'assets/diy/customize.png',
    type: [1, 3, 4],
    layout: { ...titled('吃货节', 'linear-gradient(90deg, #f5533d, #ff8a3d)', '#fff'), pageBgColor: '#fff3ea' },
    components: [
      widget(entries.single, { src: 'assets/diy/demo/banner-02.png', borderRadius: 20, mode: 'aspectFill' }),
      widget(pageEntries.packages, {}, roomy),
      heading('人气单品'),
      goodsBlocks(6, 0),
      widget(entries.bBtn, { content: '查看更多优惠' }),
    ],
  },
  {
    name: '店铺主页',
    thumb: '/static/shopPage.png',
    type: [3],
    layout: titled('欢迎光临', '#fff', '#000'),
    components: [
      widget(entries.banner),
      widget(pageEntries.shopCard, { borderRadius: 20, marginLeft: 20, marginRight: 20 }),
      heading('店长推荐'),
      goodsBlocks(6, 0),
    ],
  },
  {
    name: '个人中心',
    thumb: 'assets/diy/mine.png',
    type: [2],
    layout: titled('个人中心', yellow, '#000'),
    components: [
      widget(pageEntries.info, {}, { background: 'linear-gradient(180deg, #fed000, #f5f5f7)' }),
      widget(pageEntries.cell),
      widget(entries.single, { borderRadius: 20, mode: 'aspectFill' }),
    ],
  },
  {
    name: '超级会员',
    thumb: 'assets/diy/vip.png',
    type: [6],
    layout: titled('超级会员', 'linear-gradient(90deg, #3b3040, #1f1a24)', '#f7d9a0'),
    components: [widget(pageEntries.vip), heading('会员专享'), goodsBlocks(6, 0)],
  },
  {
    name: '签到有礼',
    thumb: 'assets/diy/signIn.png',
    type: [7],
    layout: titled('签到有礼', 'linear-gradient(90deg, #ff8a3d, #fead00)', '#fff'),
    components: [widget(pageEntries.sign), heading('积分好物'), goodsBlocks(6, 0)],
  },
]
