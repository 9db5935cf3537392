// @vitest-environment happy-dom
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { createApp, h, nextTick, reactive, ref, type Component } from 'vue'
import { store } from '@/store'
import { blankTheme, withGradients } from './apps/appTheme'
import { sourcesOf } from './dataWidgets/goodsGroupFields'
import { bindPage, bindToShop, copyForShop } from './dataWidgets/shopBinding'
import { pageRights, posterRights } from './lists/designKinds'
import { componentsList } from './page/pagePalette'
import { defaultLayout, readPage } from './page/pageRecord'
import { fillIn, useBoundRecord } from './shared/boundRecord'
import type { DiyRecord, DiyWidget } from './shared/diyPage'
import { entries } from './frame/paletteEntries'
import { normalizeBackground } from './shared/storedBackground'
import { contentOf } from './frame/unsavedDesign'
import { useWidgetList } from './frame/widgetList'

/**
 * Vitest lifts `vi.mock` above the imports, so the mock function has to be made in `vi.hoisted`;
 * an ordinary constant would not be initialised yet when the factory needs it.
 */
const { notifyError } = vi.hoisted(() => ({ notifyError: vi.fn() }))
vi.mock('@/core/notice', () => ({ notifyError }))
// Without this, calls would add up across tests, and the limit test below could not count its
// notices.
beforeEach(() => notifyError.mockClear())

describe('a stored page', () => {
  test('loses its nulls, gets the default box, and replaces groups of settings whole', () => {
    // The null beside the widget is dropped, which leaves one entry of two, and the null
    // `marginTop` gives way to the default 0.
    const component = '[{"key":"gap","data":{},"styles":{"marginTop":null,"background":"#fff"}},null]'
    const layout = '{"merchant":true,"toBackData":{"size":9},"suspenData":{"time":[8,20]}}'
    const page = readPage({ component, layout }, defaultLayout(4))!
    expect(page.data).toHaveLength(1)
    expect(page.data[0]!.styles).toMatchObject({
      marginTop: 0,
      background: '#fff',
      borderRadius: '0rpx 0rpx 0rpx 0rpx',
    })
    // The stored text has no `popupData`, which comes from the default layout, and its
    // `suspenData` has no `model`, which is filled in as an empty list.
    expect(page.layout).toMatchObject({
      merchant: true,
      popupData: { mask: true },
      suspenData: { time: [8, 20], model: [] },
    })
    // `toEqual` is needed here: `toMatchObject` would let default keys merged into the stored
    // group pass unnoticed.
    expect(page.layout.toBackData).toEqual({ size: 9 })
  })

  // In turn: broken JSON, components that are no array, a component that is no object, and a
  // layout that is an array. Each makes the whole page unreadable, unlike a null component, which
  // is only dropped.
  test.each([
    ['[{', '{}'],
    ['{}', '{}'],
    ['[1]', '{}'],
    ['[]', '[]'],
  ])('with the texts %s and %s is unreadable', (component, layout) => {
    expect(readPage({ component, layout }, {})).toBeUndefined()
  })
})

describe('the widgets of a page', () => {
  // Widgets go in through `addComponent`, so limits apply, and the page can end up with fewer
  // widgets than keys given.
  function pageOf(...keys: (keyof typeof entries)[]) {
    const widgets = ref<DiyWidget[]>([])
    const list = useWidgetList(() => widgets.value, componentsList)
    for (const key of keys) list.addComponent(entries[key])
    return { list, widgets, keys: () => widgets.value.map(({ key }) => key) }
  }

  test('are added behind the active one, which follows a move and a deletion', () => {
    const { list, keys } = pageOf('gap', 'banner')
    // The new tags lands behind gap, at index 1. Moving gap from 0 to 2 then leaves tags, banner,
    // gap, and the active index 0 shows that tags became active and stayed so.
    list.active.value = 0
    list.addComponent(entries.tags)
    list.moveComponent(0, 2)
    expect([keys(), list.active.value]).toEqual([['tags', 'banner', 'gap'], 0])
    list.active.value = 2
    // Deleting the last of three makes its neighbour at 1 active, then the one at 0; the emptied
    // list ends at -1.
    for (const left of [1, 0, -1]) {
      list.removeComponent()
      expect(list.active.value).toBe(left)
    }
  })

  test('stop at their limit: silently from the palette, with a notice when copied', () => {
    // Three is the limit, so the fourth is refused without a word.
    const { list, keys } = pageOf('alertTips', 'alertTips', 'alertTips', 'alertTips')
    expect(notifyError).not.toHaveBeenCalled()
    list.copyComponent()
    expect(keys()).toHaveLength(3)
    expect(notifyError).toHaveBeenCalledOnce()
    // With two left there is room again: the copy brings the count back to three, which a refusal
    // would not.
    list.removeComponent()
    list.copyComponent()
    expect(keys()).toHaveLength(3)
  })

  test('share nothing with the palette or with their copies', () => {
    const { list, widgets } = pageOf('banner')
    // Shortening one list must leave the other widget and the palette entry at three items; a
    // shallow copy at either step would shorten them together.
    list.copyComponent()
    ;(widgets.value[0]!.data.list as unknown[]).pop()
    expect(widgets.value[1]!.data.list).toHaveLength(3)
    expect(entries.banner.data.list).toHaveLength(3)
  })
})

test('editors that complete parts of one record in the same tick lose nothing', async () => {
  // Stands in for an editor of one field. `model` is written back after `useBoundRecord` has run,
  // so the owner receives the completed record during setup.
  const part = (defaults: DiyRecord, owner: DiyRecord, field: string): Component => ({
    setup() {
      const model = ref(owner[field])
      const form = useBoundRecord(model, (record) => fillIn(record, defaults))
      owner[field] = model.value
      return () => String(form.value.size)
    },
  })
  // Three starting points: a record with one value set, an array where a record belongs, and a
  // field that is absent. Only the first has a value to keep, its size 5.
  const popup = reactive<DiyRecord>({ data: { size: 5 }, styles: [] })
  const parts = ['data', 'styles', 'closeStyle'].map((field) => part({ size: 0, color: '' }, popup, field))
  // One render mounts all three editors, so their writes to `popup` fall in the same tick.
  createApp({ render: () => parts.map((one) => h(one)) }).mount(document.createElement('div'))
  await nextTick()
  expect(popup).toEqual({
    data: { size: 5, color: '' },
    styles: { size: 0, color: '' },
    closeStyle: { size: 0, color: '' },
  })
})

// Opaque colours become hex, as 254, 208, 0 gives #fed000, while a half-transparent one stays
// rgba. A path from the root is wrapped in `url()`, but a relative upload path is left as it is.
test.each([
  ['linear-gradient(45deg,rgb(254, 208, 0),#fff)', 'linear-gradient(45deg, #fed000, #fff)'],
  ['linear-gradient(to right, rgba(0, 0, 0, 0.5), #fff)', 'linear-gradient(to right, rgba(0, 0, 0, 0.5), #fff)'],
  ['/static/tabbar/index.png', 'url("/static/tabbar/index.png")'],
  ['url("")', 'url("")'],
  ['upload/a.png', 'upload/a.png'],
  [undefined, ''],
])('without the storage settings the background %s opens as %s', (stored, opened) => {
  // The stubbed dispatch resolves to nothing, which is how the storage settings come to be absent.
  vi.spyOn(store, 'dispatch').mockResolvedValue(undefined)
  expect(normalizeBackground(stored)).toBe(opened)
})

test('what an editor writes as it opens is no change of the design', () => {
  const stored = {
    data: {},
    styles: { marginTop: '4', borderRadius: '8px', background: 'linear-gradient(45deg,rgb(254, 208, 0),#fff)' },
  }
  const opened = {
    guid: 'u1',
    data: { channel: [], time: [0, 24], color: '' },
    styles: {
      marginTop: '4rpx',
      borderRadius: '8rpx',
      background: 'linear-gradient(45deg, #fed000, #fff)',
      backgroundSize: '',
    },
  }
  // Both must reduce to the same content, although the opened one has gained a `guid`, empty
  // values and the time range 0 to 24, and writes 4 and 8px as 4rpx and 8rpx.
  expect(contentOf(opened)).toEqual(contentOf(stored))
  // The counterpart: without it, a `contentOf` that gave the same result for every design would
  // pass.
  expect(contentOf({ ...opened, styles: { background: '#fff' } })).not.toEqual(contentOf(stored))
})

// The order of the sources is part of the expectation, since `toEqual` compares arrays by
// position.
test.each([
  ['meal', false, ['merchant', 'activity', 'ids', 'type']],
  ['meal', true, ['merchant', 'ids', 'type']],
  ['goods', true, ['ids', 'type']],
  ['combo', false, ['activity', 'merchant', 'ids']],
  ['combo', true, ['activity', 'merchant', 'ids']],
])('the sources of %s (on a shop page: %s)', (kind, isShopPage, sources) => {
  expect(sourcesOf(kind, isShopPage).map(([source]) => source)).toEqual(sources)
})

// `type_id` wins over `ids`, and an empty `ids` still counts, as an empty array is truthy. A mode
// that fits a shop stays, unless the record names another shop: a choice made at 7 is dropped for
// 12, whether the id is in a list or a plain string.
test.each([
  [{ mode: 'activity' }, 'merchant'],
  [{ ids: [] }, 'ids'],
  [{ ids: [1], type_id: 2 }, 'type'],
  [{ mode: 'ids', ids: [1], type_id: 2 }, 'ids'],
  [{ mode: 'ids', ids: [1], merchant_id: [12] }, 'ids'],
  [{ mode: 'ids', ids: [1], merchant_id: [7] }, 'merchant'],
  [{ mode: 'type', type_id: 2, merchant_id: '7' }, 'merchant'],
])("on a shop's page %o takes its goods by %s", (record: DiyRecord, mode) => {
  bindToShop(record, 12)
  expect(record).toMatchObject({ mode, merchant_id: [12] })
})

test("coupon packages of all shops stay on a shop's page, and a new widget begins with its own", () => {
  // Made anew for each use, because `bindPage` changes the widgets it is given.
  const packages = () => ({ key: 'goodsGroup', data: { type: 'combo', mode: 'activity' } }) as unknown as DiyWidget
  const page = { data: [packages()], layout: {} }
  bindPage(page, 12)
  // The widget already on the page is skipped and keeps `activity`. The new one has no
  // `merchant_id`, so it is bound, and as `activity` is no source of a shop its mode becomes
  // `merchant`.
  expect([page.data[0]!, copyForShop(packages(), 12)].map(({ data }) => data.mode)).toEqual(['activity', 'merchant'])
})

test("a shop page's tabs list its own goods, and keep what was chosen there", () => {
  const lists = [
    { type: 'goods', mode: 'ids', ids: [1], merchant_id: [7] },
    { type: 'goods', mode: 'type', goods_type_id: 2 },
    { type: 'meal', mode: 'merchant', merchant_id: [7] },
    { type: '', near: 3 },
  ]
  // The tabs hold the very objects of `lists`, which are changed in place and can be compared
  // afterwards. Only the first loses a choice; the second names no shop and keeps its category,
  // and the last has an empty type and is left alone.
  bindPage({ data: [], layout: { tabsData: { list: lists.map((filterForm) => ({ filterForm })) } } }, 12)
  expect(lists).toEqual([
    { type: 'goods', mode: 'merchant', merchant_id: [12] },
    { type: 'goods', mode: 'type', goods_type_id: 2, merchant_id: [12] },
    { type: 'meal', mode: 'merchant', merchant_id: [12] },
    { type: '', near: 3 },
  ])
})

test.each([
  ['SYS', { source: 1, status: 1, types: 1 }, ['edit']],
  ['SYS', { source: 3, status: 0, types: 3 }, ['edit', 'remove']],
  ['AGENT', { source: 1, status: 0, types: 1 }, ['apply']],
  ['AGENT', { source: 2, status: 1, types: 1 }, ['edit', 'withdraw']],
  ['AGENT', { source: 0, status: 0, types: 4 }, ['edit']],
  ['SYS', { source: 1, status: 1, types: 4 }, ['edit', 'remove']],
  ['AGENT', { source: 2, status: 1, types: 4 }, ['edit', 'remove']],
  ['MERCHANT', { source: 2, status: 0, types: 3 }, []],
  ['MERCHANT', { source: 3, status: 0, types: 3 }, ['apply', 'edit', 'remove']],
])('%s may on %o: %s', (user, row, rights) => {
  const given = pageRights({ id: 1, channel: 0, title: '', ...row }, user, user === 'MERCHANT')
  // Only the granted rights are kept, in the key order of the returned object, so the expected
  // lists have to follow that order.
  expect(Object.entries(given).flatMap(([name, may]) => (may ? name : []))).toEqual(rights)
})

test("agents only copy the platform's posters, and a shop changes all of its own", () => {
  const poster = { id: 1, channel: 2, types: 2, title: '', status: 1 }
  // `toEqual` checks all four rights each time, so one granted by mistake fails as surely as one
  // withheld.
  const none = { publish: false, edit: false, remove: false, withdraw: false }
  expect(posterRights({ ...poster, source: 1 }, 'AGENT')).toEqual(none)
  expect(posterRights({ ...poster, source: 2 }, 'AGENT')).toEqual({ ...none, edit: true, withdraw: true })
  expect(posterRights({ ...poster, source: 1 }, 'SYS')).toEqual({ ...none, edit: true, withdraw: true })
  // Source 1 gave the agent nothing above; with its `merchant_id`, the shop may edit and withdraw
  // the poster all the same.
  const ofShop = { ...poster, source: 1, merchant_id: 1 }
  expect(posterRights(ofShop, 'MERCHANT')).toEqual({ ...none, edit: true, withdraw: true })
})

test("a theme's top bars are gradients", () => {
  // A gradient is kept, with its colours rewritten as hex. The plain colour is not turned into a
  // gradient of itself but gives way to a fixed one.
  const theme = withGradients({
    ...blankTheme(),
    navBackground: 'linear-gradient(45deg, rgb(254, 208, 0), #000)',
    mNavBackground: '#fead00',
  })
  expect(theme).toMatchObject({
    navBackground: 'linear-gradient(45deg, #fed000, #000)',
    mNavBackground: 'linear-gradient(45deg, #4B95FE, #5669F9)',
  })
})
