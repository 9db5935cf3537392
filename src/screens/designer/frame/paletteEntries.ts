/*
 * Supplies the starting state of the widgets that a designer can add: key, limit, layout, styles
 * and sample data. Shared looks and small builders come first, the entries spread or reference
 * them, and the document group then picks some of those same entries. A widget list later finds a
 * widget's entry by `key` and, where entries share one, by `data.mode` for cards or `data.type`
 * for the rest. The plain objects are built once on import and shared by all importers, while
 * `defaultRights` builds its data anew at each call.
 */
import {
  corners,
  defaultStyles,
  linkText,
  noMargins,
  paddings,
  type PaletteEntry,
  type PaletteGroup,
} from '../shared/diyPage'

// The display widgets as every designer's palette offers them.

export const wide = { span: 12 }
/**
 * Several entries, such as `banner` and `parse`, hold this very object as their `styles`. Writing
 * into it would change the defaults of them all, so a variation needs an object of its own, as
 * `snug` is.
 */
export const roomy = paddings(16, 10, 20)
const snug = paddings(10, 10, 20)

const pictureLook = { fade: true, shape: 'square', showError: true, showLoading: true, loadingIcon: '', errorIcon: '' }
/**
 * `grid` holds this object itself, whereas `defaultRights` spreads it into a copy. A field added
 * to `pictureLook` reaches this one and `singleData` alike.
 */
export const imageBlock = { height: 88, width: 88, ...pictureLook }
/**
 * Used at two depths: it is the whole `data` of `single`, but sits in `data.data` of `advertise`,
 * beside that widget's mode and styles. Both refer to the same object.
 */
const singleData = { src: 'assets/diy/demo/banner-01.png', height: 200, ...pictureLook }
const activityLink = linkText('activity', '特价商品活动', 'pages/merchant/activityList')
export const searchLink = linkText('search', '商品商户搜索', 'pages/merchant/search')

/**
 * The picture's number follows from the position of its title: the third of `grid` gets
 * `grid-03.png`. Reordering titles therefore pairs them with other pictures, and each new title
 * needs a picture of the next number. The zero is fixed text, so a tenth would ask for
 * `grid-010.png`.
 */
const numbered = (picture: string, titles: string[]) =>
  titles.map((title, index) => ({ thumb: `assets/diy/demo/${picture}-0${index + 1}.png`, title }))
/**
 * The border takes the background's colour, so a caller gives one colour for both and no outline
 * stands out.
 */
const tag = (text: string, color: string, bgColor: string, url: string) => ({
  text,
  shape: 'circle',
  color,
  bgColor,
  borderColor: bgColor,
  closeable: false,
  url,
})
export const activityTag = (color: string) => tag('特价活动', color, '#f45e33', activityLink)
export const searchTag = (text: string) => tag(text, '#000000', '#F4F5F7', searchLink)

/**
 * Spread into `card` and `fanGroup`, so each has its own copy, and since all values are plain the
 * copies share nothing. What an entry writes after the spread wins: `fanGroup` sets `bodyPadding`
 * to 20 in place of the 10 here. Moved above the spread, its 20 would be lost.
 */
const cardLook = {
  titleSize: 32,
  titleBold: true,
  subTitleColor: '#909399',
  subTitleSize: 26,
  bodyBgColor: '',
  bodyPadding: 10,
  paddingTB: 0,
  paddingLR: 10,
  marginTop: 10,
  marginBottom: 10,
  marginLeft: 10,
  marginRight: 10,
  borderRadius: 10,
  headBorderBottom: false,
  footBorderTop: false,
  thumbWidth: 36,
  padding: 20,
  showHead: true,
  showFoot: false,
  footIcon: 'checkmark-circle',
}
/**
 * The common look of `merchantGroup` and `goodsGroup`. Their own fields stand around the spread
 * and share no name with it, so a field added here under a name such as `span` would replace
 * theirs.
 */
export const listLook = {
  borderRadius: 20,
  padding: 20,
  marginBottom: 10,
  titleFontSize: 16,
  titleColor: '#000',
  descFontSize: 10,
  descColor: '#909399',
  thumbBorderRadius: 10,
  thumbHeight: 160,
  thumbWidth: 160,
  lineMargin: 5,
}

/**
 * The limit `total` counts widgets by `key`, not by the name in this record. `card` and `fanGroup`
 * share the key `card`, so 30 cards and 20 fan groups together reach the 50 of both; their modes
 * `default` and `chat` tell them apart, and must stay different. These defaults are also what a
 * widget is compared with to see whether somebody has worked on it: after a change of `interval`
 * from 2500, an untouched banner with the old value counts as filled.
 */
export const entries = {
  gap: {
    key: 'gap',
    name: '分隔符',
    total: 100,
    layout: {},
    styles: { height: '30rpx' },
    data: { direction: 'row', length: 100, hairLine: false, borderStyle: 'solid' },
  },
  bBtn: {
    key: 'bBtn',
    name: '按钮',
    total: 20,
    icon: 'grid',
    layout: {},
    styles: roomy,
    data: {
      ripple: true,
      rippleBgColor: 'rgba(0, 0, 0, 0.15)',
      styles: {
        height: '70rpx',
        ...noMargins,
        paddingTop: 0,
        paddingBottom: 0,
        paddingLeft: 0,
        paddingRight: 0,
        borderRadius: corners(10),
        color: '#fff',
        background: 'linear-gradient(90deg, #FD9C28, #FF5C2F, #FFA82C, #FF9900)',
        bgMove: true,
        fontSize: '16px',
        borderColor: 'transparent',
      },
    },
  },
  grid: {
    key: 'grid',
    name: '按钮组',
    total: 10,
    layout: {},
    styles: { fontSize: '14px' },
    data: {
      list: numbered('grid', ['美食', '奶茶', '汉堡', '鸡腿', '披萨']),
      content: 1,
      align: 'left',
      col: 5,
      row: 1,
      border: false,
      scroll: 0,
      bgColor: 'none',
      mode: 'round',
      gridTB: 28,
      height: 206,
      indicatorColor: '#f2f2f2',
      indicatorActiveColor: '#ff9900',
      imageBottom: 12,
      imageData: imageBlock,
    },
  },
  titleBar: {
    key: 'titleBar',
    name: '标题栏',
    total: 10,
    icon: 'title',
    layout: wide,
    styles: roomy,
    data: {
      title: '附近商户',
      bold: true,
      fontSize: 32,
      color: '#303133',
      showLine: true,
      right: true,
      arrow: true,
      subTitle: '更多',
      subColor: '#909399',
      icon: 'column-line',
    },
  },
  banner: {
    key: 'banner',
    name: '轮播图',
    total: 6,
    layout: wide,
    styles: roomy,
    data: {
      list: numbered('banner', ['外卖新时代', '火锅送到家', '免接触配送 吃得更放心']),
      height: 200,
      mode: 'round',
      indicatorPos: 'bottomCenter',
      borderRadius: 20,
      autoplay: true,
      interval: 2500,
      circular: true,
      duration: 500,
    },
  },
  single: { key: 'single', name: '单图', total: 50, layout: wide, styles: roomy, data: singleData },
  tags: {
    key: 'tags',
    name: '标签组',
    total: 10,
    layout: {},
    styles: snug,
    data: { tags: [activityTag('#ffffff'), searchTag('奶茶')], size: 'default' },
  },
  parse: {
    key: 'parse',
    name: '富文本',
    total: 1,
    layout: {},
    styles: roomy,
    data: { id: 0, content: '', animation: true },
  },
  card: {
    key: 'card',
    name: '卡片',
    total: 50,
    layout: { span: 6 },
    data: {
      mode: 'default',
      list: [{ height: 360, borderRadius: 10, thumb: 'assets/diy/demo/splash.png' }],
      title: '吃货节',
      ...cardLook,
    },
  },
  noticeBar: {
    key: 'noticeBar',
    name: '滚动公告',
    total: 1,
    icon: 'notice',
    layout: {},
    styles: snug,
    data: {
      mode: 'horizontal',
      list: [{ title: '特价活动优惠来袭，赶紧来看看吧。', url: activityLink }],
      volumeIcon: true,
      icon: 'volume-fill',
      autoplay: true,
      color: '#ff9900',
      bgColor: '#fdf6ec',
      duration: 2000,
      speed: 160,
      paddingTB: 18,
      paddingLR: 24,
      noListHidden: true,
    },
  },
  alertTips: {
    key: 'alertTips',
    name: '提示公告',
    total: 3,
    icon: 'alert',
    layout: {},
    styles: snug,
    data: {
      type: 'warning',
      title: '雨天路滑 感谢理解',
      description: '当前路面较滑，骑手正飞速前往，请给骑手多一点时间哦！',
      iconFontSize: 18,
      iconColor: '#ff9900',
      titleFontSize: 15,
      descFontSize: 14,
    },
  },
  merchantGroup: {
    key: 'merchantGroup',
    name: '商户组',
    total: 3,
    icon: 'merchant',
    layout: wide,
    data: { mode: 'ids', col: true, span: 12, ...listLook, offset: 175 },
  },
  goodsGroup: {
    key: 'goodsGroup',
    name: '商品组',
    total: 3,
    layout: wide,
    data: { mode: 'activity', col: true, span: 12, ...listLook, showGoods: true },
  },
  fanGroup: {
    key: 'card',
    name: '粉丝群',
    total: 50,
    mod: 'scrm',
    layout: wide,
    data: {
      mode: 'chat',
      list: [
        {
          height: 200,
          type: 3,
          title: '恭喜您被评为优质客户，获得进群资格。进群即可领券，不定时有优惠活动，立即加入享特权！',
          bgColor: '#FDFAEC',
          color: '#F37B1D',
        },
        { height: 200, thumb: 'assets/scrm/join-group-1.jpeg' },
      ],
      ...cardLook,
      bodyPadding: 20,
    },
  },
  advertise: {
    key: 'advertise',
    name: '广告',
    total: 3,
    layout: {},
    styles: {},
    data: { styles: defaultStyles(), mode: 'single', data: singleData },
  },
} satisfies Record<string, PaletteEntry>

/**
 * `satisfies` checks the entries without widening their names to any string, so taking out one
 * that no longer exists fails the type check instead of putting undefined into the group.
 */
const { banner, single, tags, parse, card, noticeBar, alertTips } = entries
/**
 * The components are the same objects as in `entries`, not copies, so a changed default holds in
 * both places.
 */
export const documentGroup: PaletteGroup = {
  title: '文档组件',
  components: [banner, single, tags, parse, card, noticeBar, alertTips],
}

/**
 * The order within a row matters: the middle part of the picture's file name, the title, the
 * subtitle. All three are plain strings, so the compiler won't notice two that are swapped.
 */
const rights = [
  ['hongbao', '无门槛红包', '0元x6张'],
  ['shengji', '升级红包', '立省更多'],
  ['jialiang', '加量包', '低价买红包'],
  ['zhekou', '会员日', '专属折扣'],
  ['mianpei', '免配红包', '0元x1张'],
]
/**
 * A function, so that each caller gets a list and an `imageData` of its own and may edit them
 * without touching another widget's defaults or the shared `imageBlock`. The first row becomes
 * `assets/takeout/vip-hongbao.jpg` with its two texts. `col` is 5 and there are five rows in
 * `rights`, so they fit one line.
 */
export const defaultRights = () => ({
  list: rights.map(([picture, title, subTitle]) => ({ thumb: `assets/takeout/vip-${picture}.jpg`, title, subTitle })),
  content: 1,
  align: 'left',
  col: 5,
  row: 1,
  border: false,
  scroll: 1,
  bgColor: '#FAFAFA',
  subColor: '#909399',
  subFontSize: 14,
  borderRadius: 20,
  gridLR: 10,
  height: 206,
  indicatorColor: '#f2f2f2',
  indicatorActiveColor: '#ff9900',
  imageTop: 0,
  imageBottom: 12,
  imageLeft: 24,
  imageRight: 24,
  imageData: { ...imageBlock },
})
