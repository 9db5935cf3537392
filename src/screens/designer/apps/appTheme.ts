/*
 * Supplies the default theme of three apps and the form inputs that edit it. One flat record holds
 * all three: the first app's fields have no prefix, the others start with a letter. The picture
 * table feeds both the blank values and the image inputs. `withGradients` changes the theme it is
 * given in place, replacing bar backgrounds that fail the gradient check.
 */
import type { AppTheme } from '@/api/DiyApi'
import { isGradient, normalizeGradient } from '@/core/background'
import { caption, choice, flag, image, named, opaqueColor, slot, wholeNumber } from '../shared/fields'

const blueGradient = 'linear-gradient(45deg, #4B95FE, #5669F9)'
const defaultGradients = {
  navBackground: 'linear-gradient(45deg, #fed000, #fead00)',
  mNavBackground: blueGradient,
  dNavBackground: blueGradient,
}

/**
 * Outer keys become captions and inner keys are the theme's field names, so renaming an inner key
 * makes its input edit another field.
 */
const pictureGroups = {
  背景图片: {
    userBg: '用户端背景',
    merchantBg: '商户端背景',
    deliveryBg: '配送端背景',
    pageTopImage: '页面顶部图片',
    activityImage: '活动图片',
  },
  空状态图片: {
    defaultEmpty: '默认',
    avatarEmpty: '头像',
    takeoutEmpty: '外卖',
    pickupEmpty: '自取',
    signEmpty: '签到',
    goodsEmpty: '商品',
    addressEmpty: '地址',
    orderEmpty: '订单',
    cartEmpty: '购物车',
    articleEmpty: '文章',
  },
  入驻: { settleBg: '入驻页背景', settle: '入驻图片', settleActive: '入驻图片（选中）' },
  地图: { markMerchant: '商户标记', markDeliverer: '骑手标记', markUser: '用户标记' },
}

/** The shops' app has the prefix "m", the riders' "d". */
const blueTheme = (prefix: string) => ({
  [`${prefix}Background`]: '#2979ff',
  [`${prefix}DarkColor`]: '#2979ff',
  [`${prefix}LightColor`]: '#ecf5ff',
  [`${prefix}Color`]: '#fff',
  [`${prefix}BorderColor`]: '#2979ff',
})

export const blankTheme = (): AppTheme => ({
  ...defaultGradients,
  background: '#fead00',
  subColor: '#fed000',
  darkColor: '#ff9900',
  lightColor: '#fdfaec',
  color: '#000000',
  borderColor: '#fead00',
  ...blueTheme('m'),
  ...blueTheme('d'),
  ...Object.fromEntries(
    Object.values(pictureGroups)
      .flatMap(Object.keys)
      .map((field) => [field, '']),
  ),
  settlePopup: 'center',
  deliverySpeed: false,
  mapHeight: 0,
})

/** The apps' top bars take nothing but a gradient. */
export function withGradients(theme: AppTheme): AppTheme {
  for (const [field, standard] of Object.entries(defaultGradients)) {
    // Without the fallback, a missing field would turn into the text "undefined" or "null".
    const stored = String(theme[field] ?? '')
    theme[field] = isGradient(stored) ? normalizeGradient(stored) : standard
  }
  return theme
}

export const themedApps = Object.entries({ 用户端: '', 商户端: 'm', 配送端: 'd' }).map(([title, prefix]) => {
  // `background` stays as it is without a prefix and becomes `mBackground` with "m"; likewise
  // `navBackground` gives `mNavBackground`, a key of `defaultGradients`. The empty prefix needs
  // its own case, or the name would come out capitalised.
  const fieldOf = (name: string) => (prefix ? prefix + name[0]!.toUpperCase() + name.slice(1) : name)
  // `blankTheme` sets no `mSubColor` or `dSubColor`, so that input's condition holds only for the
  // app without a prefix.
  const fields = [
    slot('gradient', '导航栏渐变'),
    opaqueColor('主题色', fieldOf('background')),
    opaqueColor('辅助色', 'subColor', { when: () => !prefix }),
    opaqueColor('深色', fieldOf('darkColor')),
    opaqueColor('浅色', fieldOf('lightColor')),
    opaqueColor('文字颜色', fieldOf('color'), { tip: '主题色上的文字' }),
    opaqueColor('边框颜色', fieldOf('borderColor')),
  ]
  return { title, fieldOf, fields }
})

const pictures = (group: keyof typeof pictureGroups) => [
  caption(group),
  ...Object.entries(pictureGroups[group]).map(([field, label]) => image(label, field)),
]

export const otherSections = {
  图片: [...pictures('背景图片'), ...pictures('空状态图片')],
  入驻与地图: [
    ...pictures('入驻'),
    choice('弹窗位置', 'settlePopup', named({ center: '居中', bottom: '底部', top: '顶部' })),
    ...pictures('地图'),
    wholeNumber('地图高度', 'mapHeight', [0, 2000], { empty: 0, tip: '0为默认高度' }),
    flag('显示配送速度', 'deliverySpeed'),
  ],
}
