/*
 * Supplies the settings of a grid and of its items, with `isTabs` switching both to the variant
 * for tabs. `blankItem` gives a new item its starting values, `itemFields` edits one item and
 * `gridFields` the grid around them. The numbers in `gridScroll` are what the record keeps in
 * `scroll`, and the predicates on them decide which indicator, paging and corner settings show.
 */
import {
  alignments,
  displayMode,
  fadeFields,
  pictureShapes,
  placeholderIcons,
  playFields,
  visibilityFields,
} from '../shared/commonFields'
import { defaultVisibility, type DiyRecord } from '../shared/diyPage'
import {
  caption,
  choice,
  color,
  either,
  flag,
  image,
  link,
  named,
  shownWhen,
  sidesOf,
  slider,
  sliders,
  slot,
  text,
} from '../shared/fields'

/**
 * A function and not a constant, so that each item owns its `filterForm`; with a shared object, a
 * query set in one item would show up in the others.
 */
export const blankItem = () => ({
  title: '',
  thumb: '',
  url: '',
  badge: 'count',
  badgeImage: '',
  badgeWidth: 14,
  badgeHeight: 14,
  badgeContent: 0,
  badgeSize: 'default',
  badgeColor: '',
  badgeBgColor: '',
  offsetTop: 14,
  offsetRight: 14,
  filterForm: {},
  ...defaultVisibility(),
})

/**
 * A tab holds a query, edited through the slot, where a grid item holds a link. The badge settings
 * follow `badge`: a dot has content, size and background colour, but the font colour needs
 * `count`.
 */
export const itemFields = (isTabs: boolean) => [
  text('标题', 'title'),
  text('副标题', 'subTitle', { when: () => !isTabs }),
  image('图片', 'thumb', { tip: '建议尺寸200*200px' }),
  isTabs ? slot('query') : link(),
  either('卡片类型', 'filterForm.card', [true, '块'], [false, '列表']),
  choice('角标', 'badge', named({ count: '数字/文字', dot: '圆点', image: '图片' })),
  ...shownWhen(
    ({ badge }) => badge === 'image',
    image('角标图片', 'badgeImage', { tip: '建议尺寸50*50px' }),
    sliders('图片大小', { 宽: 'badgeWidth', 高: 'badgeHeight' }, [10, 100, 2]),
  ),
  ...shownWhen(
    ({ badge }) => badge === 'count' || badge === 'dot',
    text('角标内容', 'badgeContent'),
    choice('角标大小', 'badgeSize', named({ default: '默认', mini: '迷你' })),
    color('角标字体颜色', 'badgeColor', { when: ({ badge }) => badge === 'count' }),
    color('角标背景颜色', 'badgeBgColor'),
  ),
  sliders('位置偏移', { 上: 'offsetTop', 右: 'offsetRight' }, [-200, 200, 2]),
  ...visibilityFields,
]

export const gridScroll = { fixed: 0, sliding: 1, paged: 2 }
const isSliding = ({ scroll }: DiyRecord) => scroll === gridScroll.sliding
const isPaged = ({ scroll }: DiyRecord) => scroll === gridScroll.paged
/**
 * The value of `content` at which the whole block of picture settings is hidden.
 */
const textOnly = 2

/**
 * The border and the card radius exclude each other: sliding shows the radius, the other displays
 * show the border. Sliding and paging share the indicator colours, while rows, height and play
 * settings belong to paging alone. Column and row titles are stored as index plus one, so 三列 gives
 * 3.
 */
export const gridFields = (isTabs: boolean) => [
  choice('显示内容', 'content', [
    [1, '图片+文字'],
    [0, '图片'],
    [textOnly, '文字'],
  ]),
  flag('边框', 'border', { when: (record) => !isSliding(record) }),
  choice('对齐方式', 'align', alignments),
  color('背景颜色', 'bgColor'),
  ...shownWhen(
    () => !isTabs,
    slider('副标题大小', 'subFontSize', [12, 60]),
    color('副标题颜色', 'subColor'),
    choice('显示方式', 'scroll', [
      [gridScroll.fixed, '固定显示'],
      [gridScroll.sliding, '单行滑动'],
      [gridScroll.paged, '分页滑动'],
    ]),
  ),
  sliders('边距', { 上下: 'gridTB', 左右: 'gridLR' }, [0, 300, 2]),
  slider('卡片圆角', 'borderRadius', [0, 300, 2], { when: isSliding }),
  choice(
    '列数',
    'col',
    ['一列', '两列', '三列', '四列', '五列'].map((title, index) => [index + 1, title]),
  ),
  ...shownWhen(
    (record) => isSliding(record) || isPaged(record),
    choice(
      '指示器样式',
      'mode',
      (record) => named({ round: '圆角', ...(isSliding(record) && { dot: '圆点' }), none: '不显示' }),
      { when: () => !isTabs },
    ),
    color('指示器默认颜色', 'indicatorColor'),
    color('选中指示器颜色', 'indicatorActiveColor'),
  ),
  ...shownWhen(
    isPaged,
    choice(
      '每页行数',
      'row',
      ['一行', '两行', '三行'].map((title, index) => [index + 1, title]),
    ),
    slider('轮播图高度', 'height', [100, 1440, 2]),
    ...playFields,
  ),
  ...shownWhen(
    ({ content }) => content !== textOnly,
    caption('图片设置'),
    slider('高度', 'imageData.height', [50, 480, 2]),
    slider('宽度', 'imageData.width', [50, 360, 2]),
    choice('图片形状', 'imageData.shape', pictureShapes),
    slider('圆角幅度', 'imageData.borderRadius', [0, 200, 2]),
    sliders('边距', sidesOf('image'), [0, 300, 2]),
    ...placeholderIcons('imageData'),
    ...fadeFields('imageData'),
    displayMode('imageData.mode'),
    color('背景颜色', 'imageData.bgColor'),
  ),
]
