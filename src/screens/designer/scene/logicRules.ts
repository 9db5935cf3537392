import { randomId } from '@/core/tools'
import type { DiyWidget } from '../shared/diyPage'
import { missingVariables, type SceneDataOption } from './priceFormula'

/** When its rules hold, the customer app carries out its actions. */
export interface SceneControl {
  guid: string
  logic: 'and' | 'or'
  rules: SceneRule[]
  actions: SceneAction[]
}

export interface SceneRule {
  guid: string
  /** A form variable, as the formula writes it. */
  data: string
  condition: string
  value?: number | string | null
}

export interface SceneAction {
  guid: string
  /** A widget's guid, or the order's merchant. */
  component: string
  handle: '' | Handle
  /** "fixed", "start", "end" or a form variable. */
  data: string
  value: string
  address: Partial<
    Record<'city' | 'province' | 'district' | 'title' | 'mobile', string> &
      Record<'longitude' | 'latitude', number | string | null>
  >
}

export const merchantTarget = 'merchant_id'

export const conditions = {
  '==': '等于',
  '!=': '不等于',
  '>': '大于',
  '>=': '大于等于',
  '<': '小于',
  '<=': '小于等于',
  empty: '为空',
  notEmpty: '不为空',
}
/** Not offered, but stored rules may have them. */
export const textConditions: Record<string, string> = {
  in: '属于',
  notIn: '不属于',
  between: '介于',
  notBetween: '不介于',
}

export function valueInputOf(condition: string) {
  if (Object.hasOwn(textConditions, condition)) return 'text'
  return condition === 'empty' || condition === 'notEmpty' ? undefined : 'number'
}

export const handles = {
  full: { title: '填入', help: '填入数据请满足组件的数据校验限制，避免影响用户体验' },
  range: { title: '循环', help: '即组件多次出现，组件标识将以 _1、_2、_3 ... 进行处理' },
  show: { title: '显示', help: '若不满足条件则隐藏，隐藏组件将恢复组件默认值' },
}
type Handle = keyof typeof handles

export const curData = (widgets: DiyWidget[], component: string) =>
  widgets.find(({ guid }) => !!component && guid === component)

export function handlesFor(component: string, widget?: DiyWidget): Handle[] {
  if (component === merchantTarget) return ['full']
  if (widget?.key !== 'form-address' && !widget?.data.prop) return ['show']
  return widget.key === 'form-input' ? ['full', 'range', 'show'] : ['full', 'show']
}

const plainSources = ['fixed', 'start', 'end']

/** What the rules name although it is gone: the keys of fields, and widgets that they act on. */
export function missingInRules(controls: SceneControl[], widgets: DiyWidget[], variables: SceneDataOption[]) {
  const actions = controls.flatMap((control) => control.actions)
  const named = [
    ...controls.flatMap(({ rules }) => rules.map(({ data }) => data)),
    ...actions.map(({ data }) => data).filter((data) => !plainSources.includes(data)),
  ]
  // A stored rule may also compare the text of a field, which is no variable of the formula.
  const isField = (key: string) => widgets.some(({ data }) => data.prop === key)
  const keys = missingVariables(named.join(''), variables).filter((key) => !isField(key))
  const actsOnNothing = actions.some(
    ({ component }) => component && component !== merchantTarget && !curData(widgets, component),
  )
  return [...keys, ...(actsOnNothing ? ['已删除的组件'] : [])]
}

export const newControl = (): SceneControl => ({ guid: randomId(), logic: 'and', rules: [], actions: [] })
export const newRule = (): SceneRule => ({ guid: randomId(), data: '', condition: '', value: '' })
export const newAction = (): SceneAction => ({
  guid: randomId(),
  component: '',
  handle: '',
  data: '',
  value: '',
  address: {},
})
