/*
 * Turns a set meal into values for the attributes of a Douyin category, and those values into the
 * texts that are sent. generateFormFields makes one record of start values by attribute key,
 * controlOf chooses the input for a row, and fillTemplate passes the rows through convert until
 * one has a problem. Both sides of the template read from that same record. The value type steers
 * all three steps, with compositeTypes supplying the start, fields, check and trimming of
 * structured types. A new type therefore needs a start value that its control and its conversion
 * can both handle.
 */
import type { ProductTemplateAttr as Attribute } from '@/api/MerchantApi'
import { Flag } from '@/api/codes/flag'
import { parseTime } from '@/core/time'
import type { ComboForm } from '../comboForm'
import { codeSources, compositeTypes, feeItems } from './compositeTypes'
import { isRecord, numbered, type Control, type Fields, type Option } from './controls'
import { dishGroups, valueText } from './products'

/** A Douyin category's attributes. */
export interface Template {
  product: Attribute[]
  sku: Attribute[]
}
export type AttributeSide = keyof Template

/**
 * Functions, so that rows don't share one record. The form keeps a list of pictures as plain
 * addresses, and convert lays each address over such a record when sending.
 */
const pictureRecords: Record<string, () => Fields> = {
  IMAGE: () => ({ name: '', url: '' }),
  SERVICE_ITEM_IMAGE: () => ({ name: '', uri: '', url: '', item_id: '' }),
}
/**
 * Types whose whole check is that a required text isn't empty. Other types go through the check of
 * their composite type, if there is one.
 */
const checkedWhenRequired = ['INT64', 'DOUBLE', 'BOOL', 'STRING']
const feeType = 'CHARGE_POLICY'
const dishType = 'COMMODITY'

const choice = (placeholder: string, options: Option[]): Control => ({ kind: 'select', placeholder, options })
/** Numbers that are codes. Those with a select start at 1. */
const keyedControls: Record<string, Control> = {
  code_source_type: choice('选择券码类型', codeSources),
  settle_type: choice('选择结算方式', numbered('总店结算', '分店结算')),
  use_type: choice('选择团购使用方式', numbered('到店核销')),
  MpSettleType: choice('选择小程序分账类型', numbered('包销', '代销')),
  show_channel: choice('选择投放渠道', [...numbered('不限制', '仅直播间可见'), [5, '仅线下'], [8, '仅线上']]),
  EntryType: choice('选择入口类型', numbered('H5', '小程序', '抖音', 'lynx')),
  delivery_method: { kind: 'checks', options: [...numbered('自配送'), [7, '平台配送']] },
}

/**
 * The start of one entry, not yet wrapped in a list. A code with a select starts at 1 because 0 is
 * none of its options. A type that no table knows starts as an empty text.
 */
function singleStart({ key, value_type }: Attribute): unknown {
  if (value_type === 'INT64') return keyedControls[key]?.kind === 'select' ? 1 : 0
  if (value_type === 'DOUBLE') return 0
  if (value_type === 'BOOL') return false
  if (value_type === feeType) return []
  return pictureRecords[value_type]?.() ?? compositeTypes[value_type]?.start() ?? ''
}

function startOf(attribute: Attribute): unknown {
  const { value_type, is_multi } = attribute
  if (!is_multi || value_type === '<UNSET>') return singleStart(attribute)
  // Texts and pictures begin with no entries, while a multiple INT64, for example, begins as [0],
  // so that there is an entry to fill in.
  return value_type === 'STRING' || value_type in pictureRecords ? [] : [singleStart(attribute)]
}

/** The product attributes that start from the set meal, whatever their type. */
function keyedStarts(combo: ComboForm): Fields {
  // A missing or zero time gives an empty text instead of a date in 1970.
  const day = (moment?: number) => (moment ? parseTime(moment, '{y}-{m}-{d}') : '')
  const hasPeriods = combo.is_period === Flag.on
  const description = combo.set_meal_remark ?? ''
  return {
    can_delivery: combo.scene.includes(1),
    free_pack: combo.scene.includes(2),
    delivery_method: [1],
    show_channel: 1,
    refund_need_merchant_confirm: true,
    superimposed_discounts: false,
    SubTitle: '',
    SortWeight: combo.sort ?? 0,
    RecommendWord: combo.reason,
    FrontCategoryTag: combo.reason ? [combo.reason] : [],
    RefundPolicy: combo.is_refund,
    rec_person_num: combo.tableware_num,
    rec_person_num_max: combo.tableware_num,
    description_rich_text: [{ note_type: 1, content: description }],
    Notification: [{ content: description }],
    catering_voucher_limit_use_rule: { limit_type: combo.limit_types, limit_use_num: combo.max_number },
    use_date: { use_date_type: 1, use_start_date: day(combo.start_at), use_end_date: day(combo.end_at) },
    use_time: {
      use_time_type: hasPeriods ? 2 : 1,
      time_period_list: (hasPeriods ? combo.period_at : []).map(({ s, e }) => ({
        use_start_time: s,
        use_end_time: e,
        end_time_is_next_day: e < s,
      })),
    },
  }
}

/** The form's values by attribute key. A key in both lists has one value, the SKU's. */
export function generateFormFields({ product, sku }: Template, combo: ComboForm): Fields {
  // Asks for the key and not for a value, so a field the set meal leaves undefined, such as a
  // missing reason, stays undefined and doesn't get the start of its type. The SKU entries come
  // second and so overwrite a product entry of the same key.
  const keyed = keyedStarts(combo)
  return Object.fromEntries([
    ...product.map((one) => [one.key, Object.hasOwn(keyed, one.key) ? keyed[one.key] : startOf(one)]),
    ...sku.map((one) => [one.key, one.value_type === dishType ? dishGroups(combo.set_meal) : startOf(one)]),
  ])
}

/**
 * The control for one entry. Keys with a control of their own are looked up before the plain
 * number input. An unknown type ends in undefined, which controlOf passes on.
 */
function singleControl({ key, value_type, desc, value_demo }: Attribute, side: AttributeSide): Control | undefined {
  switch (value_type) {
    case 'INT64':
      return keyedControls[key] ?? { kind: 'number', min: 0, precision: 0, tip: value_demo }
    case 'DOUBLE':
      return keyedControls[key] ?? { kind: 'number', min: 0, precision: 2, step: 0.1, tip: value_demo }
    case 'BOOL':
      return { kind: 'switch', texts: ['是', '否'], codes: side === 'sku' ? [1, 2] : undefined }
    case 'STRING':
    case '<UNSET>':
    case 'CONSUMPTION_SCENE':
      return { kind: 'text', placeholder: desc }
    case 'IMAGE':
    case 'SERVICE_ITEM_IMAGE':
      return { kind: 'record', fields: [{ kind: 'file', field: 'url' }] }
    case 'DATE':
      return { kind: 'date', placeholder: '选择日期' }
    case 'TIME':
      return { kind: 'time', placeholder: '选择时间' }
    case 'MEMBER_EXCLUSIVE_PRODUCT':
      return { kind: 'fixed', text: '暂无' }
    case feeType:
      return feeItems
    default:
      return compositeTypes[value_type] && { kind: 'record', fields: compositeTypes[value_type].fields }
  }
}

/** Goes by the value too: one that started from the set meal may be a list where the template says it isn't. */
export function controlOf(attribute: Attribute, side: AttributeSide, value: unknown): Control | undefined {
  const { value_type, is_multi, desc } = attribute
  // A fee value is a list even when the attribute is single, so its shape says nothing and the
  // template decides. For other types the value decides.
  const isList = value_type === feeType ? is_multi : Array.isArray(value)
  // Either sign of a list is enough. A multiple <UNSET> attribute starts as an empty text, not as
  // a list, and still gets this control.
  if (['STRING', '<UNSET>'].includes(value_type) && (isList || is_multi)) return { kind: 'entries', placeholder: desc }
  const single = singleControl(attribute, side)
  // Checkboxes take the whole list as their value: delivery_method starts as [1] and must not be
  // split into one control per entry.
  if (!single || !isList || single.kind === 'checks') return single
  if (value_type in pictureRecords) return { kind: 'pictures' }
  const composite = compositeTypes[value_type]
  // Without composite fields there is nothing to build rows from. A multiple BOOL holding [false],
  // for instance, keeps its switch, wrapped for a list.
  if (!composite || value_type === 'NOTIFICATION') return { kind: 'firstOf', entry: single }
  const isDishGroups = value_type === dishType
  return {
    kind: 'rows',
    fields: composite.fields,
    blank: composite.start,
    boxed: true,
    keepsFirst: !(isDishGroups && side === 'sku'),
    addText: isDishGroups ? '添加商品组' : '添加一项',
    removeText: isDishGroups ? '删除商品组' : '删除此项',
  }
}

type Converted = { text: string } | { problem: string }

/**
 * Gives the text to send for one value, or the problem that stops it, and leaves the value
 * unchanged. The branches depend on their order: lists that go out whole, then simple types, then
 * fees, then structured types.
 */
export function convert(attribute: Attribute, side: AttributeSide, value: unknown): Converted {
  const { name, value_type, is_multi, is_required } = attribute
  // On the SKU side the dishes are a list whatever the template says. A list that enters here is
  // returned as JSON and doesn't reach the checks further down.
  if (Array.isArray(value) && (is_multi || (value_type === dishType && side === 'sku'))) {
    const picture = pictureRecords[value_type]
    return { text: JSON.stringify(picture ? value.map((url: unknown) => ({ ...picture(), url })) : value) }
  }
  if (checkedWhenRequired.includes(value_type)) {
    // The text is tested and not the value, so 0 and false count as filled in. A list in a single
    // attribute is joined: [1, 7] becomes 1,7.
    const text = Array.isArray(value) ? value.join(',') : valueText(value)
    return is_required && !text ? { problem: `请输入${name}` } : { text }
  }
  if (value_type === feeType && !(value as unknown[]).length) return { problem: '费用项列表不能为空' }

  const { problem, trim = (record: Fields) => record } = compositeTypes[value_type] ?? {}
  // Flattening lets a single record and a list of records take the same path. Anything that isn't
  // a record is left out of the check but still sent.
  const records = [value].flat().filter(isRecord)
  // The first problem in the order of the records is the one told.
  const found = problem && records.map(problem).find(Boolean)
  if (found) return { problem: found }
  const trimmed = (one: unknown) => (isRecord(one) ? trim(one) : one)
  return { text: valueText(Array.isArray(value) ? value.map(trimmed) : trimmed(value)) }
}

/** Every attribute as received with its value as text, or the first problem in the order of the rows. */
export function fillTemplate(template: Template, values: Fields): Template | { problem: string; key: string } {
  const filled: Template = { product: [], sku: [] }
  for (const side of ['product', 'sku'] as const)
    for (const attribute of template[side]) {
      // A key on both sides reads the same value twice, but the side can change how it is
      // converted.
      const converted = convert(attribute, side, values[attribute.key])
      // Rows filled so far are given up, so the caller gets either a complete template or a
      // problem with the key of its row. Product rows are tried before SKU rows.
      if ('problem' in converted) return { ...converted, key: attribute.key }
      // The row is copied, so the template received stays without values and can be filled again
      // after a correction.
      filled[side].push({ ...attribute, value: converted.text })
    }
  return filled
}
