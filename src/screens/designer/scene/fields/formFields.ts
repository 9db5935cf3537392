/*
 * Builds the settings rows that the editors of several form fields have in common. The small
 * makers fix the wording or options of the generic rows, and the groups below combine them into
 * arrays to be spread into an editor's list. A row's path names the property it edits, and `parse`
 * turns typed text into the value for it.
 */
import { decimalText } from '@/core/decimalText'
import { alignments } from '../../shared/commonFields'
import {
  caption,
  choice,
  color,
  either,
  image,
  link,
  named,
  slider,
  text,
  type FieldOptions,
} from '../../shared/fields'

// Rows that several kinds of form field have.

export const switchOf = (on: string, off: string) => (label: string, path: string, more?: FieldOptions) =>
  either(label, path, [true, on], [false, off], more)
export const shown = switchOf('显示', '不显示')
export const yesNo = switchOf('是', '否')
export const example = (label: string, path: string, words: string) => text(label, path, { placeholder: `如 ${words}` })
export const icon = (label: string, path: string) => image(label, path, { tip: '建议尺寸200*200px' })

const trimmed = (typed: string) => typed.trim()

/** The number that the text begins with; otherwise the text as typed. */
export function leadingNumber(typed: string) {
  // `parseFloat` knows only ASCII digits and a plain point, so `decimalText` has to come first:
  // "１。5" then gives 1.5.
  const number = Number.parseFloat(decimalText(typed))
  // An empty text yields NaN and stays empty, so clearing a bound doesn't turn it into 0.
  return Number.isFinite(number) ? number : typed
}

const identifierHelp =
  '此参数必填，不设置将不会录入用户填写内容，设置后请勿随意修改，请勿与其他组件命名重复，请勿使用 - , . ( ) * / 等特殊字符，请使用英文、数字、下划线等字符，建议使用英文字义符合开发者习惯的字段名称。'

/**
 * The price formula and the rules refer to a field by `prop`: "n" becomes `{{ .n }}`. Renaming it
 * leaves them naming a missing variable, and trimming keeps stray blanks out of the name.
 */
export const identity = (title: string, examples: string) => [
  caption(title),
  text('字段标识', 'prop', { required: true, parse: trimmed, tip: identifierHelp + examples }),
  text('字段名称', 'label', { required: true, parse: trimmed }),
  switchOf('必填', '非必填')('是否必填', 'required'),
  text('必填验证提醒', 'requiredMsg'),
  text('字段提示', 'tipMsg'),
]

export const bounds = (least = '最小', most = '最大', message = '大小验证提醒') => [
  text(least, 'min', { parse: leadingNumber }),
  text(most, 'max', { parse: leadingNumber }),
  text(message, 'lenMsg'),
]

export const labelPosition = choice('字段名称位置', 'labelPosition', named({ left: '左方', top: '上方' }))
export const labelLook = [
  choice('字段名称对齐', 'labelAlign', alignments),
  slider('字段名称宽度', 'labelWidth', [30, 300, 2]),
]
export const underline = shown('下划线边框', 'borderBottom')
/**
 * The path after the spread replaces the one from `link`, so that the left and right links are
 * kept apart.
 */
export const leftSide = [icon('左边图标', 'leftIcon'), { ...link('左边跳转链接'), path: 'labelClick' }]

/**
 * The link on the right applies while `rightScan` is falsy, which includes a field that has no
 * value for it yet.
 */
export const entryLook = (placeholder: string) => [
  caption('输入框设置'),
  labelPosition,
  ...labelLook,
  choice('内容对齐方式', 'inputAlign', alignments),
  slider('输入框高度', 'inputHeight', [64, 120, 2]),
  underline,
  color('输入框背景颜色', 'background'),
  slider('输入框圆角幅度', 'borderRadius', [10, 200, 2]),
  shown('输入框边框', 'inputBorder'),
  color('输入框边框颜色', 'inputBorderColor'),
  example('占位文字内容', 'placeholder', placeholder),
  color('占位文字颜色', 'placeholderColor'),
  ...leftSide,
  icon('右边图标', 'rightIcon'),
  switchOf('扫码', '跳转')('右边点击操作', 'rightScan'),
  { ...link('右边跳转链接', { when: ({ rightScan }) => !rightScan }), path: 'rightClick' },
]

export const timeFormat = (label: string, words: string) =>
  text(label, 'format', {
    placeholder: `如 ${words}`,
    tip: '年 yyyy 月 mm 日 dd 时 hh 分 MM 注意大小写敏感，默认显示 yyyy-mm-dd',
  })
export const timeValidator = [
  choice('验证器', 'validate', named({ '': '-', gtnow: '大于当前时间', ltnow: '小于当前时间' })),
  text('验证器提醒', 'validateMsg'),
]
