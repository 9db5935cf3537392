// @vitest-environment happy-dom
import { describe, expect, it } from 'vitest'
import type { DiyRecord } from '../shared/diyPage'
import { leadingNumber } from './fields/formFields'
import { handlesFor, missingInRules, newAction, newControl, newRule } from './logicRules'
import { canBeReckoned, dataOptionsOf, enComputed, missingVariables, parseComputed, repeatedKeys } from './priceFormula'
import { layoutToSave, pageTypeOf, readScene } from './sceneRecord'
import { pagesData } from './sceneTemplates'

/**
 * Has only what the tested functions read of a widget; a guid is added where an action must find
 * it.
 */
const field = (kind: string, data: DiyRecord) => ({ key: `form-${kind}`, data })

describe('the stored scene', () => {
  it('is completed without merging into its inner records', () => {
    // The null component must vanish, as only two widgets are expected, and a mode of 0 must count
    // as not set.
    const { data, layout } = readScene({
      component: JSON.stringify([null, { key: 'gap', styles: { marginTop: '4rpx' } }, { key: 'gap', guid: 'uKept1' }]),
      layout: JSON.stringify({
        crowd: null,
        later: 7,
        scene_fee_mode: 0,
        after_score_mode: 1,
        toBackData: { right: 2 },
        suspenData: { size: 50 },
        controls: [{ rules: null, actions: [{ handle: 'full', address: null }] }],
      }),
    })!
    // A missing guid is made up, but a stored one has to stay, because actions find their widget
    // by it.
    expect(data).toMatchObject([
      { guid: expect.stringMatching(/^u\w{5}$/), data: {}, styles: { marginTop: '4rpx', marginLeft: 0 } },
      { guid: 'uKept1' },
    ])
    expect(layout).toMatchObject({
      crowd: null,
      later: 7,
      scene_fee_mode: 1,
      after_score_mode: 1,
      before_score_mode: 2,
    })
    // `toEqual` is needed here: `toMatchObject` would overlook default keys that were merged into
    // the stored record.
    expect(layout.toBackData).toEqual({ right: 2 })
    // Only `channel` and `time` are filled in, while the stored size wins.
    expect(layout.suspenData).toEqual({ size: 50, channel: [], time: [0, 24] })
    expect(layout.controls).toEqual([{ rules: [], actions: [{ handle: 'full', address: {} }] }])
    // The page's own settings are taken out of the defaults, so a scene that never had a tab bar
    // doesn't gain one.
    expect(layout).not.toHaveProperty('tabbar')
  })

  it('is saved by its service, and without an area by an agent', () => {
    expect([105, 1, 2].map((server_type) => pageTypeOf({ server_type }))).toEqual([8, 0, 0])
    // All three calls must leave this object alone: if the agent's call emptied the area in place,
    // the second result would lose its id.
    const layout = { area: { id: 3 } }
    expect([layoutToSave(layout, 'AGENT'), layoutToSave(layout, 'SYS'), layoutToSave({}, 'AGENT')]).toEqual([
      { area: {} },
      { area: { id: 3 } },
      {},
    ])
  })
})

describe('the price formula', () => {
  // A field gives no variable without a key, with the key of a built-in variable, or as an input
  // for plain text.
  it.each([
    [field('number', { prop: 'n' }), ['form {{ .n }} 未命名步进器 n']],
    [field('input', { prop: 'n', label: '件数', type: 'digit' }), ['form {{ .n }} 件数 n']],
    [field('input', { prop: 'n', type: 'text' }), []],
    [field('number', { prop: 'weight' }), []],
    [field('number', {}), []],
    [
      field('calendar', { prop: 'd', label: '租期', type: 'range' }),
      ['time {{ .d_start }} 租期 d（开始） / 秒', 'time {{ .d_end }} 租期 d（结束） / 秒'],
    ],
  ])('takes its variables from %j', (widget, variables) => {
    // The ten built-in variables come first; this number has to follow when their list grows or
    // shrinks.
    const own = dataOptionsOf([widget]).slice(10)
    expect(own.map(({ type, value, label }) => `${type} ${value} ${label}`)).toEqual(variables)
  })

  it('finds repeated keys, but for those of built-in variables', () => {
    // Empty keys and "weight" are filtered out first. Of the three "a" that remain, the second and
    // third are repeats.
    const fields = ['a', 'weight', 'a', 'weight', '', '', 'a'].map((prop) => field('input', { prop }))
    expect(repeatedKeys(fields)).toEqual(['a', 'a'])
  })

  // The label is awkward on purpose: its markup must be escaped, its double blank must still match
  // after blanks are evened out, and its braces must not pass for a variable.
  const options = dataOptionsOf([field('number', { prop: 'n', label: 'A&B  <i>{{ $& }}' })])
  // A missing last brace is restored, an unknown variable is dropped, and full-width signs outside
  // the variables become plain ones.
  it.each([
    ['{{ .distance }} / 1000 * 2', '{{ .distance }} / 1000 * 2'],
    ['{{ .n }}+{{ .n }} < 3', '{{ .n }}+{{ .n }} < 3'],
    ['{{ .weight } + 1', '{{ .weight }} + 1'],
    ['1 + {{ .gone }}* {{ .n }}', '1 + * {{ .n }}'],
    ['（{{ .n }}＋１。５）×２÷３', '({{ .n }}+1.5)*2/3'],
  ])('brings %s back from the editor', (formula, stored) => {
    const html = parseComputed(formula, options)
    expect(html).not.toContain('<i>')
    expect(enComputed(html, options)).toBe(stored)
  })

  it('reads chips whose markup the editor has rewritten', () => {
    // The chip is recognised by its class and its text. Its no-break space counts as a blank, so
    // the text still equals the label in brackets.
    const html =
      '<p><span style="color: red">2&nbsp;*</span><br><strong contenteditable="false" class="nonEditable">[商品重量 /&nbsp;克]</strong></p>'
    expect(enComputed(html, options)).toBe('2 *{{ .weight }}')
  })

  it.each(pagesData)('of the template $name names only its own fields', ({ layout, components }) => {
    const own = dataOptionsOf(components)
    // A variable that no field of the template provides would be dropped on the way, and the
    // result would differ from the stored formula.
    expect(enComputed(parseComputed(String(layout.computed), own), own)).toBe(layout.computed)
    expect(canBeReckoned(String(layout.computed))).toBe(true)
  })

  // Variables and then innermost brackets are replaced by 1 until a plain sum is left: the first
  // formula ends as 5 + 1 * 1 * -.5. Two variables side by side fail for want of a sign between
  // them, and "(1, 2)" because only a function takes a comma. The long last formula would take
  // very long if its parts could be matched in more than one way.
  it.each([
    ['5 + gte({{ .weight }}, 5000) * ceil(({{ .weight } - 5000) / 1000) * -.5', true],
    ['2+', false],
    ['* 2', false],
    ['{{ .a }}{{ .b }}', false],
    ['(1 + 2', false],
    ['max(1, )', false],
    ['(1, 2)', false],
    ['5元', false],
    ['2（3）', false],
    ['{{ .n }} * 1000 + '.repeat(20), false],
  ])('%s can be reckoned: %j', (formula, can) => expect(canBeReckoned(formula)).toBe(can))
})

// An address can be filled without a key, other fields can't.
it.each([
  ['merchant_id', undefined, ['full']],
  ['u1', field('input', { prop: 'a' }), ['full', 'range', 'show']],
  ['u1', field('input', {}), ['show']],
  ['u1', field('time', { prop: 'a' }), ['full', 'show']],
  ['u1', field('address', {}), ['full', 'show']],
])('a rule may act on %s %j by %j', (component, widget, offered) => {
  expect(handlesFor(component, widget)).toEqual(offered)
})

it('what formula and rules name although it is gone is found', () => {
  // The text input provides no variable, yet a rule may still name it.
  const widgets = [{ ...field('number', { prop: 'n' }), guid: 'u1' }, field('input', { prop: 'words', type: 'text' })]
  const variables = dataOptionsOf(widgets)
  const formula = 'max({{ .n }}, {{ .size }}) + {{ .size } * {{ .weight }}'
  // "size" is named twice, once without its last brace, but reported once.
  expect([formula, '{{ .n }} * 2', ''].map((text) => missingVariables(text, variables))).toEqual([['size'], [], []])

  // The merchant, an existing widget and a target not yet chosen all count as present.
  const actions = ['merchant_id', 'u1', ''].map((component) => ({ ...newAction(), component, data: 'fixed' }))
  const control = {
    ...newControl(),
    rules: [{ ...newRule(), data: '{{ .n }}' }, { ...newRule(), data: '{{ .words }}' }, newRule()],
    actions,
  }
  const isGone = {
    ...control,
    rules: [{ ...newRule(), data: '{{ .size }}' }],
    actions: [{ ...newAction(), component: 'u2' }],
  }
  expect(missingInRules([control], widgets, variables)).toEqual([])
  expect(missingInRules([control, isGone], widgets, variables)).toEqual(['size', '已删除的组件'])
})

it('a bound is the number that its text begins with', () => {
  expect(['12ab', 'ab', '', '１。5'].map(leadingNumber)).toEqual([12, 'ab', '', 1.5])
})
