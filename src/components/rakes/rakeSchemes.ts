import type { RakeStep } from '@/api/MerchantApi'
import { AreaRakeKind, DeliveryRakeMethod, RakeBase, ShopRakeMethod } from '@/api/codes/money'
import { codeTitle, type CodeTable } from '@/core/codeTable'
import { isMissing, type Amount } from '@/core/money'
import type { RecordProblem } from '@/core/record'

/** A shop's commission methods as lists name them. */
export const rakeMethods: CodeTable = {
  [ShopRakeMethod.fixed]: { title: '固定金额' },
  [ShopRakeMethod.ladder]: { title: '阶梯抽成' },
  [ShopRakeMethod.percentage]: { title: '百分比抽成' },
  [ShopRakeMethod.percentageByPart]: { title: '百分比抽成' },
  [ShopRakeMethod.ofPayment]: { title: '商户订单实付抽成' },
}
/** What a percentage commission is taken on. */
export const rakeBases: CodeTable = {
  [RakeBase.goods]: { title: '商品' },
  [RakeBase.box]: { title: '餐盒费' },
  [RakeBase.packaging]: { title: '包装费' },
  [RakeBase.ownDelivery]: { title: '配送费(商户自配送生效)' },
}
export const areaRakeKinds: CodeTable = {
  [AreaRakeKind.fixed]: { title: '固定金额' },
  [AreaRakeKind.ladder]: { title: '代理入账阶梯抽成' },
  [AreaRakeKind.paidByMember]: { title: '用户实付抽成' },
  [AreaRakeKind.merchantOrder]: { title: '商户订单抽成' },
}
const rakeRuleMethods: CodeTable = {
  [DeliveryRakeMethod.fixed]: { title: '固定金额' },
  [DeliveryRakeMethod.percentage]: { title: '配送费百分比' },
}

export interface RakeField {
  field: string
  label: string
  unit: string
  min?: number
  max?: number
}
export interface RakeMethodInputs {
  /** Where the code table's title doesn't tell two methods apart. */
  title?: string
  /** The `rakeBases` to choose from. */
  bases?: number[]
  amounts?: RakeField[]
  bounds?: RakeField[]
}
export interface LadderForm {
  field: string
  /** The inputs of one step. */
  step: RakeField[]
  hint: string
}
/** One family of commission records: where the method stands, and the inputs of each method. */
export interface RakeScheme {
  methodField: string
  titles: CodeTable
  methods: Record<number, RakeMethodInputs>
  /** Methods that are offered only to a record that has them already. */
  unusual?: number[]
  /** The ladder of `ladderMethod`. */
  ladder?: LadderForm
}

export const ladderMethod = 2
export const mostLadderSteps = 3

const fixedAmount: RakeMethodInputs = { amounts: [{ field: 'rake_fix', label: '固定金额', unit: '元' }] }
const percent = (field: string, label: string): RakeField => ({ field, label, unit: '%', max: 100 })
const boundsIn = (least: string, most: string, max?: number): RakeField[] => [
  { field: least, label: '至低抽成', unit: '元', max },
  { field: most, label: '至高抽成', unit: '元', max },
]
const stepPercent = percent('percent', '抽成')
const ladderHint = (amount: string) => `抽成阶梯请递增添加，最多支持添加三段，${amount}高于最后一段使用最后一段。`

/** In the order of `rakeBases`. */
const partPercents = [
  percent('rake_goods_percent', '商品抽成'),
  percent('rake_box_percent', '餐盒费抽成'),
  percent('rake_package_percent', '包装费抽成'),
  percent('rake_delivery_percent', '自配送费抽成'),
]
function shopScheme(bases: number[], unusual?: number[]): RakeScheme {
  const bounds = boundsIn('rake_min', 'rake_max')
  return {
    methodField: 'rake_method',
    titles: rakeMethods,
    methods: {
      [ShopRakeMethod.fixed]: fixedAmount,
      [ShopRakeMethod.ladder]: { bounds },
      [ShopRakeMethod.percentage]: { bases, amounts: [percent('rake_percent', '抽成比例')], bounds },
      [ShopRakeMethod.percentageByPart]: {
        title: '分项百分比抽成',
        amounts: partPercents.filter((_, index) => bases.includes(index + 1)),
        bounds,
      },
      [ShopRakeMethod.ofPayment]: { amounts: [percent('rake_pay_percent', '抽成比例')], bounds },
    },
    unusual,
    ladder: {
      field: 'rake_balance',
      step: [{ field: 'price', label: '订单满', unit: '元' }, stepPercent],
      hint: ladderHint('订单金额'),
    },
  }
}

const { ownDelivery, ...parts } = RakeBase
const bases = Object.values(parts)
/** `RakeRecord`. Only takeout orders have a delivery fee, and a face-to-face payment has no parts. */
export const shopRakes = {
  takeout: shopScheme([...bases, ownDelivery]),
  pickUp: shopScheme(bases),
  facePay: shopScheme(bases, [ShopRakeMethod.percentage, ShopRakeMethod.percentageByPart]),
  inStore: shopScheme(bases),
}

function areaScheme(hint: string): RakeScheme {
  const bounds = boundsIn('rake_agent_min', 'rake_agent_max', 100)
  return {
    methodField: 'rake_type',
    titles: areaRakeKinds,
    methods: {
      [AreaRakeKind.fixed]: fixedAmount,
      [AreaRakeKind.ladder]: { bounds },
      [AreaRakeKind.paidByMember]: { amounts: [percent('rake_agent_percent', '抽成')], bounds },
      [AreaRakeKind.merchantOrder]: { amounts: [percent('rake_pay_percent', '抽成')], bounds },
    },
    ladder: {
      field: 'ladder_list',
      step: [{ field: 'price', label: '入账', unit: '元内', min: 1 }, stepPercent],
      hint,
    },
  }
}
/** `AreaRake`. */
export const areaRakes = { takeout: areaScheme(ladderHint('订单金额')), inStore: areaScheme(ladderHint('抽成金额')) }

/** `RakeRule`, of the aggregated delivery service. */
export const rakeRule: RakeScheme = {
  methodField: 'rake_method',
  titles: rakeRuleMethods,
  methods: {
    [DeliveryRakeMethod.fixed]: fixedAmount,
    [DeliveryRakeMethod.percentage]: {
      amounts: [percent('rake_delivery_percent', '抽成比例')],
      bounds: boundsIn('rake_min', 'rake_max', 100),
    },
  },
}

/** A commission in words: its method, and the figures that count with it. */
export function rakeFigures({ methodField, titles, methods, ladder }: RakeScheme, rake: object): string[] {
  const read = <Value>(field: string) => Reflect.get(rake, field) as Value | undefined
  const method = read<number>(methodField) ?? 0
  const { title = codeTitle(titles, method), bases, amounts = [], bounds = [] } = methods[method] ?? {}
  const figure = ({ field, unit }: RakeField) => `${Number(read<Amount>(field) ?? 0)}${unit}`
  const named = (field: RakeField) => `${field.label} ${figure(field)}`
  const bound = (field: RakeField) => (Number(read(field.field)) ? named(field) : `${field.label}不限`)
  const chosenBases = [...(read<number[]>('rake_percent_types') ?? [])].sort()
  const steps = (method === ladderMethod && ladder && read<LadderStep[]>(ladder.field)) || []
  return [
    title || '未设置',
    ...steps.map(({ price, percent }) => `${Number(price ?? 0)}元 ${Number(percent ?? 0)}%`),
    ...(bases ? [chosenBases.map((base) => codeTitle(rakeBases, base)).join('+')] : []),
    ...(amounts.length > 1 ? amounts.map(named) : amounts.map(figure)),
    ...bounds.map(bound),
  ]
}

export type LadderStep = Partial<Record<keyof RakeStep, number | string | null>>

/** Whether the ladder is the chosen method and lacks a price or a percentage. 0 is a value. */
export function hasLadderGap({ methodField, ladder }: RakeScheme, rake?: object | null): boolean {
  if (!ladder || !rake || Reflect.get(rake, methodField) !== ladderMethod) return false
  const steps: LadderStep[] = Reflect.get(rake, ladder.field) ?? []
  return !steps.length || steps.some((step) => isMissing(step.price) || isMissing(step.percent))
}

/** Whether the method is set by an amount or a percentage and has none, so that it earns nothing. */
export function hasNoFigure({ methodField, methods }: RakeScheme, rake: object): boolean {
  const amounts = methods[Reflect.get(rake, methodField) as number]?.amounts
  return !!amounts && amounts.every(({ field }) => isMissing(Reflect.get(rake, field)))
}

export const noMethodProblem: RecordProblem = { type: 'error', message: '请选择抽成方式' }
