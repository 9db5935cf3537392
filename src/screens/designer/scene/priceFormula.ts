import { escapeText } from '@/core/escapeText'
import { tokenOf } from '@/components/editor/templateLine'
import type { DiyWidget } from '../shared/diyPage'

/** A variable of the price formula. Rules may use those of the type "form". */
export interface SceneDataOption {
  type: 'time' | 'common' | 'form'
  value: string
  label: string
}

const variable = (type: SceneDataOption['type'], name: string, label: string): SceneDataOption => ({
  type,
  value: `{{ .${name} }}`,
  label,
})

const builtIn = [
  variable('time', 'now_timestamp', '当前时间 / 秒'),
  variable('time', 'arrive_time', '预计完成时间 / 秒'),
  variable('common', 'distance', '起止位置距离 / 米'),
  variable('common', 'duration', '订单所需时间 / 秒'),
  variable('common', 'delivery_duration', '配送所需时间 / 秒'),
  variable('common', 'goods_number', '商品数量'),
  variable('common', 'goods_price', '商品价格'),
  variable('common', 'weight', '商品重量 / 克'),
  variable('common', 'package_price', '打包费'),
  variable('common', 'box_price', '餐盒费'),
]
/** Fields with these keys feed the built-in variable of the same name. */
const feedingKeys = ['weight', 'goods_price']

/** What follows the field's key, and what follows its label. */
type Ending = readonly [name: string, label: string]
const plain: Ending[] = [['', '']]
const seconds: Ending[] = [['', ' / 秒']]
const period: Ending[] = [
  ['_start', '（开始） / 秒'],
  ['_end', '（结束） / 秒'],
]
const ofAllOptions: Ending[] = [
  ['_len', '（总数量）'],
  ['_sum', '（总求和）'],
  ['_mul', '（总乘积）'],
]
const ofChosenOptions: Ending[] = [
  ['_check_len', '（选择数量）'],
  ['_check_sum', '（选择求和）'],
  ['_check_mul', '（选择乘积）'],
]

function variablesOf({ key, data: { prop, label, type } }: DiyWidget) {
  const named = (group: SceneDataOption['type'], unnamed: string, endings: Ending[]) =>
    endings.map(([name, words]) => variable(group, `${prop}${name}`, `${label || unnamed} ${prop}${words}`))
  switch (key) {
    case 'form-number':
      return named('form', '未命名步进器', plain)
    case 'form-input':
      return type === 'number' || type === 'digit' ? named('form', '未命名输入框', plain) : []
    case 'form-radio':
      return named('form', '未命名单选框', [...plain, ...ofAllOptions])
    case 'form-checkbox':
      return named('form', '未命名多选框', [...ofChosenOptions, ...ofAllOptions])
    case 'form-calendar':
      return named('time', '未命名日期选择', type === 'range' ? period : seconds)
    case 'form-time':
      return named('time', '未命名时间选择', seconds)
    default:
      return []
  }
}

const keyedFields = (widgets: DiyWidget[]) =>
  widgets.filter(({ data: { prop } }) => prop && !feedingKeys.includes(String(prop)))

export const dataOptionsOf = (widgets: DiyWidget[]) => [...builtIn, ...keyedFields(widgets).flatMap(variablesOf)]

/** A key for each field that has the key of an earlier one. */
export const repeatedKeys = (widgets: DiyWidget[]) =>
  keyedFields(widgets)
    .map(({ data }) => String(data.prop))
    .filter((key, index, keys) => keys.indexOf(key) < index)

/** The formula's variables that don't exist: the keys of fields that were deleted or renamed. */
export function missingVariables(formula: string, dataOptions: SceneDataOption[]) {
  const known = new Set(dataOptions.map(({ value }) => value))
  const named = [...formula.matchAll(/\{\{ *\.?(.*?) *\}\}?/gs)].map(([, name]) => name!)
  return [...new Set(named)].filter((name) => !known.has(`{{ .${name} }}`))
}

const variablePattern = /(\{\{.*?\}\}?)/gs

/** A Chinese keyboard writes signs and digits in full width. */
const plainSigns = (formula: string) =>
  formula
    .split(variablePattern)
    .map((part, index) =>
      index % 2 ? part : part.normalize('NFKC').replaceAll('。', '.').replaceAll('×', '*').replaceAll('÷', '/'),
    )
    .join('')

/** Whether numbers, signs and brackets fit together. Which functions there are is known to the back end alone. */
export function canBeReckoned(formula: string) {
  // Each text fits in one way only. With more, a long formula with a mistake would take minutes.
  const value = String.raw`\s*(?:[-+]\s*)?(?:\d+(?:\.\d+)?|\.\d+)\s*`
  const sum = `${value}(?:[-+*/]${value})*`
  const innermost = new RegExp(String.raw`[a-z]\w*\s*\(${sum}(?:,${sum})*\)|\(${sum}\)`, 'i')
  let rest = formula.replace(variablePattern, ' 1 ')
  while (innermost.test(rest)) rest = rest.replace(innermost, ' 1 ')
  return new RegExp(`^${sum}$`).test(rest)
}

const asHtml = (text: string) => escapeText(text).replace(/\s/g, '&nbsp;')
const literally = (text: string) => text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')

/** The formula for the editor, with a chip for each variable. Variables that don't exist are left out. */
export function parseComputed(formula: string, dataOptions: SceneDataOption[]) {
  // The question mark makes the last brace optional.
  const variables = new RegExp(`(${dataOptions.map(({ value }) => `${literally(value)}?`).join('|')})`)
  const chip = (found: string) =>
    tokenOf(
      dataOptions.find(({ value }) => value === found || value === `${found}}`)!,
      asHtml,
    )
  return formula
    .split(variables)
    .map((part, index) => (index % 2 ? chip(part) : asHtml(part.replace(/\{\{.*?\}\}/gs, ''))))
    .join('')
}

/** The formula to store. Chips are found as elements, because the editor rewrites their markup and blanks. */
export function enComputed(html: string, dataOptions: SceneDataOption[]) {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  const evenBlanks = (text: string | null) => (text ?? '').replace(/\s+/g, ' ')
  for (const chip of body.querySelectorAll('.nonEditable')) {
    const shown = evenBlanks(chip.textContent)
    chip.replaceWith(dataOptions.find(({ label }) => evenBlanks(`[${label}]`) === shown)?.value ?? '')
  }
  return plainSigns((body.textContent ?? '').replace(/\u00a0/g, ' '))
}
