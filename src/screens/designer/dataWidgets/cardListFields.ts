/*
 * Builds the settings fields that lists of goods and of shops share, as constants where they are
 * fixed and as functions where the caller has a say. Conditions look at the edited record, so its
 * `card` and `scroll` values decide which further fields appear. The scene helpers rest on one
 * number, `routerMode`, which holds either an order mode or a page id.
 */
import { elMod, elModApp } from '@/store/access'
import { spans } from '../shared/commonFields'
import type { DiyRecord } from '../shared/diyPage'
import { choice, color, either, flag, named, shownWhen, slider, wholeNumber, type Option } from '../shared/fields'

// Rows that the lists of goods and of shops have in common.

export const limitField = wholeNumber('显示条数', 'limit', [1, 20], {
  unit: '条',
  tip: '该组件最多只支持20条数据，更多需求请使用列表',
})

export const cardKindFields = [
  either('卡片类型', 'card', [true, '块'], [false, '列表']),
  slider('卡片上下间距', 'marginBottom', [0, 50, 2]),
]

/**
 * With 3 as `narrowestSpan`, spans below 3 are not offered. The single-row display needs a span
 * below 12, and the indicator fields need that display.
 */
export const blockFields = (narrowestSpan: number) =>
  shownWhen(
    ({ card }) => card,
    slider('卡片左右间距', 'gutter', [0, 40, 2]),
    choice(
      '宽度',
      'span',
      spans.filter(([span]) => Number(span) >= narrowestSpan),
    ),
    choice(
      '显示方式',
      'scroll',
      [
        [0, '固定显示'],
        [1, '单行滑动'],
      ],
      { when: ({ span }) => Number(span) < 12 },
    ),
    ...shownWhen(
      ({ scroll }) => scroll === 1,
      choice('指示器样式', 'indicator', named({ round: '圆角', none: '不显示' })),
      color('指示器默认颜色', 'indicatorColor'),
      color('选中指示器颜色', 'indicatorActiveColor'),
    ),
  )

export const logoFields = [
  slider('LOGO宽', 'thumbWidth', [0, 350, 2], { when: ({ card }) => !card }),
  slider('LOGO高', 'thumbHeight', [0, 700, 2]),
  slider('LOGO圆角幅度', 'thumbBorderRadius', [0, 200, 2]),
]

export const cardTextFields = (titleName: string) => [
  slider('卡片内边距', 'padding', [0, 50, 2]),
  slider('卡片圆角幅度', 'borderRadius', [0, 200, 2]),
  slider(`${titleName}字体大小`, 'titleFontSize', [12, 72]),
  color(`${titleName}字体颜色`, 'titleColor'),
  slider('描述字体大小', 'descFontSize', [10, 72]),
  color('描述字体颜色', 'descColor'),
  color('卡片背景颜色', 'bgColor'),
  slider('行间距', 'lineMargin', [0, 50, 2]),
]

export const shopGoodsFields = [
  flag('显示商品组', 'showGoods'),
  wholeNumber('显示条件', 'showGoodsLimit', [1, 5], {
    unit: '条',
    tip: '推荐商品超过多少个的时候显示',
    when: ({ showGoods }) => showGoods,
  }),
  slider('商品组偏移', 'offset', [0, 750, 2]),
  slider('商品图宽', 'goodsThumbWidth', [0, 350, 2]),
  slider('商品图高', 'goodsThumbHeight', [0, 700, 2]),
]

/** "超级场景" before its page is picked; afterwards `routerMode` is the page's id. */
export const sceneMode = 1
/**
 * Zero and the negative order modes fail here; `sceneMode` and page ids pass, provided that
 * `elModApp` agrees.
 */
export const opensScene = ({ routerMode }: DiyRecord) => Number(routerMode) > 0 && elModApp(['takeout_scene'])

/**
 * A stored page id matches none of the options, so `read` turns every positive value into
 * `sceneMode`: 57 shows as 超级场景, while -9 stays -9. The options are a function, so the access
 * checks run when it is called and not when the field is made.
 */
export const routerModeField = (more: Option[], inStore: Option[]) =>
  choice(
    '跳转方式',
    'routerMode',
    () => [
      [0, '默认下单'],
      [-9, '外卖下单'],
      [-1, '自取下单'],
      ...more,
      ...(elMod(['store']) ? inStore : []),
      ...(elModApp(['takeout_scene']) ? [[sceneMode, '超级场景'] as const] : []),
    ],
    { read: ({ routerMode }) => (Number(routerMode) > 0 ? sceneMode : routerMode) },
  )
