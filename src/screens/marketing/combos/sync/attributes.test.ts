/*
 * Checks the way of a category's attributes from start value to sent text. The first tables feed
 * single values to convert and compare the text or the problem that comes out. The later cases
 * build the values from a set meal with generateFormFields and send them through fillTemplate, or
 * hand the set meal to kuaishouAttributes. They share one set meal with a period past midnight and
 * an optional group, so changing it affects several expectations.
 */
import { expect, it } from 'vitest'
import { newCombo, type ComboForm } from '../comboForm'
import { convert, fillTemplate, generateFormFields } from './attributes'
import { compositeTypes } from './compositeTypes'
import { kuaishouAttributes } from './products'

/**
 * Required and single by default, so that a case needs to state only how it differs.
 */
const attribute = (value_type: string, more = {}) => ({
  key: 'key',
  name: '名称',
  value_type,
  is_multi: false,
  is_required: true,
  desc: '',
  ...more,
})
const goods_list = [1, 2, 3].map((goods_id) => ({ goods_id, title: '面', thumb: '', price: 19.9, is_type: 1, num: 1 }))
/**
 * The first period ends after midnight and the second on the same day, which gives both outcomes
 * of end_time_is_next_day. Months count from 0 here, so the dates are 5 January and 6 February, in
 * seconds.
 */
const combo: ComboForm = {
  ...newCombo(),
  is_period: 1,
  period_at: [
    { s: '22:00', e: '02:00' },
    { s: '10:00', e: '14:00' },
  ],
  start_at: new Date(2030, 0, 5).getTime() / 1000,
  end_at: new Date(2030, 1, 6, 23, 59).getTime() / 1000,
  set_meal: [{ title: '主食', is_select: 1, select_num: 2, goods_list }],
}

// An expected object is the parsed text, an expected string the problem. Many cases fill in a
// field whose switch is off, such as total_buy_num 3 without a limit, and expect it to be gone
// from what is sent.
it.each<[string, object, object | string]>([
  ['USE_DATE', { use_date_type: 2, day_duration: 7 }, { use_date_type: 2, day_duration: 7 }],
  ['CAN_NO_USE_DATE', { holidays: [1] }, { enable: false }],
  ['APPOINTMENT', { ahead_day_num: 3 }, { need_appointment: false }],
  ['LIMIT_RULE', { total_buy_num: 3 }, { is_limit: false }],
  [
    'PREORDER_RULE',
    { time_type: 1, latest_order_sec_offset: 5, can_full_day_order: true, same_day_order_time: 5 },
    { time_type: 1, start_time: '08:00:00', end_time: '19:00:00', can_full_day_order: true },
  ],
  ['CUSTOM_POLICY', {}, { policy_rule_type: 1 }],
  ['DATE_RULE', {}, { unavailable_date: { not_available_on_holidays: false } }],
  ['NOTE', { note_type: 2, content: 'img/a.png' }, { note_type: 2, content: '' }],
  ['NOTE', { note_type: 2, content: 'https://a.test/a.png' }, { note_type: 2, content: 'https://a.test/a.png' }],
  ['BREAKFAST', { add_breakfast_rule: '两份' }, { can_add_breakfast: false, add_breakfast_rule: '' }],
  ['LIMIT_BUY_RULE', { rule_list: [{}] }, { enable_limit: false, rule_list: [] }],
  ['FACILITY', { value: '-1' }, '自定义设施名称不能为空'],
  ['COMMODITY', {}, '菜品列表不能为空'],
  ['PLAY_DAYS_AVAILABLE', { specific_time: { time_type: 3 } }, '请填写指定日期起天数'],
  ['TICKETS_RULE', {}, '请选择至少一种凭证方式'],
  ['ATTACH_ITEM_DETAIL', { attach_item_list: [{ item_name: '茶', item_count: null }] }, '请填写完整的附赠项目信息'],
  ['DOUYIN_MOVIE_LIMIT', { limit_type: 2 }, '请至少添加一个影片'],
  ['BREAK_RULES_DEPOSIT', {}, '请输入数值'],
  ['APPLICABLE_MODELS', {}, '请输入车型或选择适用车型'],
])('%s with %j gives %j, and leaves the value alone', (type, change, expected) => {
  const value = { ...compositeTypes[type]!.start(), ...change }
  // Trimming has to work on a copy: the same value is still shown in the form, and a field dropped
  // from it would be lost to the user.
  const before = structuredClone(value)
  const converted = convert(attribute(type), 'product', value)
  expect('text' in converted ? JSON.parse(converted.text) : converted.problem).toEqual(expected)
  expect(value).toEqual(before)
})

// The required 0 and false pass because their texts aren't empty, while an empty string is
// refused. The list [1, 7] in a single attribute is joined with a comma, but a list in a multiple
// one becomes JSON.
it.each<[string, object, unknown, object]>([
  ['STRING', {}, '', { problem: '请输入名称' }],
  ['INT64', {}, 0, { text: '0' }],
  ['INT64', { is_required: false }, undefined, { text: '' }],
  ['INT64', {}, [1, 7], { text: '1,7' }],
  ['BOOL', {}, false, { text: 'false' }],
  ['STRING', { is_multi: true }, ['a', 'b'], { text: '["a","b"]' }],
  ['IMAGE', { is_multi: true }, ['a.png'], { text: '[{"name":"","url":"a.png"}]' }],
  ['CHARGE_POLICY', {}, [], { problem: '费用项列表不能为空' }],
])('%s %j holding %j gives %j', (type, more, value, expected) => {
  expect(convert(attribute(type, more), 'product', value)).toEqual(expected)
})

it('starts from the set meal on the product side only, apart from the dishes', () => {
  const keyed = (key: string, type = 'BOOL') => attribute(type, { key })
  const product = [keyed('use_time'), keyed('use_date'), keyed('can_delivery'), keyed('free_pack')]
  // refund_need_merchant_confirm starts as true on the product side. Here it stands on the SKU
  // side, so the plain start of its type, false, is expected.
  const sku = [keyed('commodity', 'COMMODITY'), keyed('refund_need_merchant_confirm'), keyed('settle_type', 'INT64')]
  // From 22:00 to 02:00 runs into the next day, 10:00 to 14:00 doesn't. The dishes come from the
  // set meal's one group, with 3 goods of which 2 are chosen. settle_type starts at 1 because it
  // is a code with a select, not a quantity.
  expect(generateFormFields({ product, sku }, combo)).toMatchObject({
    use_time: { use_time_type: 2, time_period_list: [{ end_time_is_next_day: true }, { end_time_is_next_day: false }] },
    use_date: { use_start_date: '2030-01-05', use_end_date: '2030-02-06' },
    can_delivery: true,
    free_pack: false,
    commodity: [{ total_count: 3, option_count: 2, item_list: [{ price: 19.9 }, {}, {}] }],
    refund_need_merchant_confirm: false,
    settle_type: 1,
  })
})

it('sends every attribute of a long template', () => {
  const product = Array.from({ length: 40 }, (_, index) => attribute('INT64', { key: `key${index}` }))
  const template = { product, sku: [] }
  // None of the 40 rows may be dropped, and each keeps its other fields beside the new value. A
  // plain number starts at 0, which is sent as the text 0.
  const sent = product.map((one) => ({ ...one, value: '0' }))
  expect(fillTemplate(template, generateFormFields(template, combo))).toEqual({ product: sent, sku: [] })
})

it('gives Kuaishou texts, with prices in fen', () => {
  const { product_attrs, sku_attrs } = kuaishouAttributes(combo)
  expect(product_attrs).toContainEqual({ key: 'refund_rule', value: '8' })
  expect(product_attrs).toContainEqual({ key: 'limit_rule', value: '{"is_limit":false,"single_order_buy_num":0}' })
  // The price of 19.9 yuan has to arrive as the whole number 1990, not as a float close to it.
  expect(JSON.parse(sku_attrs[0]!.value)[0].item_list[0].price).toBe(1990)
  expect(sku_attrs[1]).toEqual({ key: 'rec_person_num', value: '' })
})
