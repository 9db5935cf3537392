/*
 * Assembles the settings form of a goods widget from the shared card fields and some of its own.
 * The kind of goods and the type of page decide, as the list is built, which groups are spread
 * into it and which data sources `sourcesOf` offers. Conditions on the edited record are left to
 * the fields themselves, through `when` and `shownWhen`.
 */
import { placeholderIcons } from '../shared/commonFields'
import {
  caption,
  choice,
  color,
  either,
  image,
  named,
  shownWhen,
  slider,
  slot,
  text,
  toggles,
  wholeNumber,
} from '../shared/fields'
import {
  blockFields,
  cardKindFields,
  cardTextFields,
  limitField,
  logoFields,
  opensScene,
  routerModeField,
} from './cardListFields'

const kindTitles: Record<string, string> = { goods: '商品', meal: '套餐', combo: '券包', movie: '电影' }

/**
 * On a shop's page `activity` is false, and spreading false adds no key, so special offers drop
 * out. Goods lose `merchant` there as well and keep `ids` and `type`; meals keep `merchant`.
 * Packages and films have the same sources on both sorts of page.
 */
export function sourcesOf(kind: string, isShopPage: boolean) {
  if (kind === 'combo') return named({ activity: '默认', merchant: '指定商户', ids: '指定券包' })
  if (kind === 'movie') return named({ hot: '正在热映' })
  const activity = !isShopPage && { activity: '特价活动' }
  const chosenGoods = { ids: '指定商品', type: '指定分类' }
  if (kind === 'meal') return named({ merchant: '指定商户', ...activity, ...chosenGoods })
  return named({ ...activity, ...(!isShopPage && { merchant: '指定商户' }), ...chosenGoods })
}

const choosePicture = { placeholder: '请上传/选择图片' }
const packageFields = [
  image('卡片LOGO', 'thumb', choosePicture),
  text('标题文字', 'title', { placeholder: '如 超值券包' }),
  text('描述文字', 'subTitle', { placeholder: '如 吃喝玩乐都能用 无门槛～' }),
  image('卡片背景', 'cardBg', choosePicture),
  image('券包背景', 'comboCardBg', choosePicture),
  slider('背景图宽', 'goodsThumbWidth', [0, 350, 2]),
  slider('背景图高', 'goodsThumbHeight', [0, 700, 2]),
]

/**
 * Once `activity` is among the hidden parts, the button's own settings go too. A `hideMap` that is
 * not an array counts as hiding nothing.
 */
const hidingFields = [
  toggles(
    '隐藏数据',
    'hideMap',
    named({ sales: '销量', typeTag: '类型标签', delivery: '描述信息', tags: '介绍标签', activity: '加购按钮' }),
  ),
  ...shownWhen(
    ({ hideMap }) => !(Array.isArray(hideMap) && hideMap.includes('activity')),
    text('按钮文字', 'btnText', { placeholder: '如 去购买' }),
    color('按钮背景颜色', 'btnBackground'),
    color('按钮字体颜色', 'btnColor'),
    color('按钮边框颜色', 'btnBorderColor'),
  ),
]

/**
 * `kind` and `isShopPage` are read while the list is built, so a change of either needs a new
 * call. An unknown kind is titled `-`.
 */
export function goodsGroupFields(kind: string, isShopPage: boolean) {
  const title = kindTitles[kind] ?? '-'
  const isPackage = kind === 'combo'
  return [
    caption(`${title}数据`),
    wholeNumber('数据页码', 'page', [1, Infinity], {
      unit: '页',
      tip: '获取第几页内容，默认为1，设置其他可能导致不显示，更多需求请使用列表',
    }),
    limitField,
    choice(
      '排序',
      'sort',
      [
        [0, '随机排序'],
        [7, '推荐指数'],
      ],
      { tip: '若为指定商户，默认为推荐指数；其它情况，默认为随机排序' },
    ),
    choice('数据来源', 'mode', sourcesOf(kind, isShopPage)),
    slot('source'),
    caption(`${title}卡片设置`),
    ...(isPackage ? [] : cardKindFields),
    ...blockFields(3),
    ...logoFields,
    ...(isPackage ? packageFields : []),
    either('商户信息', 'showGoods', [true, '详细'], [false, '简单'], {
      when: () => kind === 'goods' || kind === 'meal',
    }),
    ...(kind === 'goods' ? [routerModeField([], [[-4, '店内下单']]), slot('scene', '', { when: opensScene })] : []),
    ...(isPackage ? [] : hidingFields),
    ...cardTextFields(`${title}名`),
    ...placeholderIcons(),
  ]
}
