/*
 * Makes the field rows and option lists that several widget editors share. The rows are plain
 * data: each names a path in the edited record, and a `when` reads the same record to tell whether
 * its row applies. Where a function takes `inner`, the switch lies in that inner record, so its
 * path and the `when` that depends on it must use the same name.
 */
import type { DiyRecord } from './diyPage'
import {
  between,
  choice,
  duration,
  either,
  flag,
  image,
  named,
  toggles,
  writePath,
  type Field,
  type Option,
} from './fields'

// Rows that several editors have.

export const visibilityFields: Field[] = [
  toggles(
    '显示渠道',
    'channel',
    named({
      h5_wx: '微信公众号',
      h5: 'H5',
      mp_wx: '微信小程序',
      mp_ali: '支付宝小程序',
      mp_tt: '抖音小程序',
      mp_ks: '快手小程序',
      mp_qq: 'QQ小程序',
      app: 'APP',
    }),
    { max: 6, tip: '不设置则为全选。若设置，仅在选择渠道显示，其他渠道不显示' },
  ),
  toggles('显示机型', 'model', named({ android: 'Android', ios: 'iOS' }), {
    max: 1,
    tip: '不设置则为全选。若设置，仅在选择机型显示，其他机型不显示',
  }),
  between('显示时间', 'time', [0, 24], '点', { stops: true }),
]

/** Twelfths of the page's width. */
export const spans: Option[] = [
  [12, '100%'],
  [10, '5/6'],
  [8, '2/3'],
  [6, '1/2'],
  [4, '1/3'],
  [3, '1/4'],
  [2, '1/6'],
]
export const alignments = named({ left: '左对齐', center: '居中', right: '右对齐' })
export const pictureShapes = named({ square: '方形', circle: '圆形' })
export const negativeMarginTip = '外边距允许为负值，但在不同端上可能会有偏差，请谨慎使用。'

export const scaleModes = named({
  scaleToFill: '缩放1',
  aspectFit: '缩放2',
  aspectFill: '缩放3',
  widthFix: '缩放4',
  heightFix: '缩放5',
})
export const cropModes = named({ top: '裁剪1', bottom: '裁剪2', center: '裁剪3', left: '裁剪4', right: '裁剪5' })
/**
 * One stored value covers both lists, so a scale mode and a crop mode must not share a key.
 */
export const displayMode = (path: string) => choice('图片显示模式', path, [...scaleModes, ...cropModes])

/**
 * An empty name means the record itself. The cast checks nothing: an inner record may be absent,
 * which is why callers read it with `?.` and their row then stays hidden.
 */
const innerRecord = (record: DiyRecord, name: string) => (name ? (record[name] as DiyRecord | undefined) : record)
/**
 * For the field `fade`, an inner name `img` gives 'img.fade' and an empty one gives 'fade'.
 * `writePath` creates the inner record if it is absent.
 */
const innerPath = (name: string, field: string) => (name ? `${name}.${field}` : field)

/** The switches may lie in an inner record; the icons always lie at the top. */
export const placeholderIcons = (inner = '') =>
  (
    [
      ['显示加载中图标', 'showLoading', 'loadingIcon'],
      ['显示加载错误图标', 'showError', 'errorIcon'],
    ] as const
  ).flatMap(([label, shown, icon]) => [
    flag(label, innerPath(inner, shown)),
    image('自定义图标', icon, { tip: '建议尺寸200*200px', when: (record) => innerRecord(record, inner)?.[shown] }),
  ])

export const fadeFields = (inner = '') => [
  flag('淡入效果', innerPath(inner, 'fade')),
  duration('淡入过渡时间', innerPath(inner, 'duration'), [50, 5000, 50], {
    tip: '淡入过渡时间，单位ms',
    when: (record) => innerRecord(record, inner)?.fade,
  }),
]

export const playFields = [
  flag('自动播放', 'autoplay'),
  duration('自动轮播时间间隔', 'interval', [1000, 10000, 500], {
    tip: '自动轮播时间间隔，单位ms',
    when: ({ autoplay }) => autoplay,
  }),
  duration('轮播切换时间间隔', 'duration', [500, 5000, 500], { tip: '切换一张轮播图所需的时间，单位ms' }),
  flag('衔接播放', 'circular'),
]

/**
 * The options follow the record's `list`: two items give 0 for 第1项 and 1 for 第2项. The stored index
 * counts from 0, and without a list there is nothing to choose.
 */
export const firstShownItem = choice(
  '默认显示',
  'current',
  ({ list }) => (Array.isArray(list) ? list.map((_, index): Option => [index, `第${index + 1}项`]) : []),
  { tip: '初始化时，默认显示第几项' },
)

/** A field that holds the name of a built-in icon (undefined: it is absent), or else a file key. */
export function customIcon(label: string, path: string, builtIn: string | undefined): Field[] {
  // This takes `path` as one top-level name, while `writePath` splits it at dots, so callers must
  // pass a path without dots.
  const isCustom = (record: DiyRecord) => record[path] !== builtIn
  return [
    either(label, path, [true, '自定义'], [false, '默认'], {
      read: isCustom,
      // Switching back to the default overwrites the chosen file key with the built-in name, or
      // deletes the field if `builtIn` is undefined. Either way `isCustom` is false again.
      write: (record, custom) => writePath(record, path, custom ? '' : builtIn),
    }),
    image('自定义图标', path, { tip: '建议尺寸100*100px', when: isCustom }),
  ]
}
