// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { notifySuccess } from '@/core/notice'
import { useActivityEditor } from './activityEditor'
import { newTerms, type Terms } from './activityTerms'
import { toSubsidies } from './afterSave'

/**
 * Vitest lifts vi.mock calls above the imports, so the object their factories share has to be
 * created by vi.hoisted. The mocks read source and id when they are called, so a test can change
 * either one before it opens an editor.
 */
const session = vi.hoisted(() => ({ source: 'SYS', id: '7', replace: vi.fn() }))
vi.mock('vue-router', () => ({
  useRoute: () => ({ path: '/editor', params: { id: session.id }, meta: {} }),
  // The same path as useRoute gives. With another one leave() would take the user to be in a
  // different tab and never call replace.
  useRouter: () => ({ currentRoute: { value: { path: '/editor' } }, replace: session.replace }),
}))
vi.mock('@/core/canOpen', () => ({ canOpen: () => true }))
vi.mock('@/core/notice')
// A merchantId of 0 puts each editor opened here on the platform side.
vi.mock('@/store', () => ({ store: { getters: { merchantId: 0 } } }))
vi.mock('@/store/access', () => ({ elSource: (wanted: string[]) => wanted.includes(session.source) }))

beforeEach(() => {
  session.source = 'SYS'
  session.id = '7'
})

/**
 * Opens an editor and waits until its first read has ended, whether it succeeded or failed. Each
 * read answers with the very object passed in, so a test that changes it afterwards plays the
 * other window. The save answers without an id, so savedId can only come from the form.
 */
async function open(stored: Terms, options = {}) {
  const save = vi.fn(async (_form: Terms) => undefined)
  const editor = useActivityEditor({ blank: newTerms, read: async () => stored, save, ...options })
  await vi.waitFor(() => expect(editor.state.loading.value).toBe(false))
  return { editor, save }
}

// areaRangeOf works out the choice from is_all and area_ids and overrides a stored select: the
// second case stores 1 and sends 2. withAreaRange then sends a list only for chosen areas, so the
// [3] beside is_all 1 goes out as undefined.
test.each([
  [
    { is_all: 1, area_ids: [3] },
    { select: 1, is_all: 1, area_ids: undefined },
  ],
  [
    { is_all: 2, select: 1 },
    { select: 2, is_all: 2, area_ids: undefined },
  ],
  [
    { is_all: 2, area_ids: [3, 4], area_id: 3 },
    { select: 3, is_all: 2, area_ids: [3, 4] },
  ],
])('the areas of %j are saved as they were stored', async (stored, sent) => {
  const { editor, save } = await open({ id: 7, ...stored })
  expect(editor.firstProblem()).toBeUndefined()
  await editor.state.save()
  expect(save).toHaveBeenCalledWith(expect.objectContaining({ id: 7, ...sent }))
})

// An empty list still counts as chosen areas, so checkAreas finds a choice with nothing in it. For
// AGENT the editor drops that check and sends the form without withAreaRange, which is what would
// add is_all.
test("only the platform's operators are asked for areas, and set them", async () => {
  const stored = { id: 7, area_ids: [] }
  expect((await open(stored)).editor.firstProblem()).toMatchObject({ message: '请选择区域' })
  session.source = 'AGENT'
  const { editor, save } = await open(stored)
  expect(editor.firstProblem()).toBeUndefined()
  await editor.state.save()
  expect(save.mock.lastCall![0]).not.toHaveProperty('is_all')
})

// withCommonFields replaces a falsy goods_share by 1, but only where the stored activity has the
// field at all.
test('a stored activity that never chose shares with goods activities, as the form shows', async () => {
  const { editor } = await open({ id: 7, goods_share: 0 })
  expect(editor.form.value.goods_share).toBe(1)
})

// Each case gives the stored fields, the change made in this form and the change made elsewhere.
// Merged field by field, the last case would save 80 from here with 40 from there, 120 in all, so
// tied fields have to conflict as a group.
test.each([
  [
    'member groups never join the fan groups chosen there',
    { values: { crowd: 10, chat_list: ['1'] } },
    { values: { crowd: 10, chat_list: ['1', '4'] } },
    { values: { crowd: 7, chat_list: ['9'] } },
  ],
  [
    'three in all never become three a day',
    { limit_type: 1, limit_times: 2 },
    { limit_times: 3 },
    { limit_type: 2, limit_times: 1 },
  ],
  [
    'the shares never come to more than the whole',
    { platform_subsidy: 60, agent_subsidy: 20 },
    { platform_subsidy: 80 },
    { platform_subsidy: 60, agent_subsidy: 40 },
  ],
])('changed here and in another window, %s', async (_case, before, here, there) => {
  const stored = { id: 7, is_all: 1, ...before }
  const { editor, save } = await open(stored)
  Object.assign(editor.form.value, here)
  // Only after the form has loaded and been edited, so that the read before the save is the first
  // to meet the other window's values.
  Object.assign(stored, there)
  await editor.state.save()
  expect(save).not.toHaveBeenCalled()
  expect(editor.form.value).toMatchObject(there)
})

// write() sleeps 50 ms after the notice, and the save stays pending until then. Busy has to last
// through that pause, and the save still ends with true.
test('a form that is about to go takes no input while its notice is read', async () => {
  const { editor } = await open({ id: 7, is_all: 1 }, { leavesAfter: 50 })
  const saved = editor.state.save()
  await vi.waitFor(() => expect(notifySuccess).toHaveBeenCalled())
  expect(editor.state.busy.value).toBe(true)
  expect(await saved).toBe(true)
})

// readStored turns an answer without an id into undefined. If it were accepted as a form, write()
// would take the path for creating.
test('an answer without the activity is a failed read, and nothing is saved', async () => {
  const { editor, save } = await open({})
  expect(editor.state.failed.value).toBe(true)
  await editor.state.save()
  expect(save).not.toHaveBeenCalled()
})

test('only an activity with special merchants leads to their subsidies', async () => {
  const { editor } = await open(
    { id: 7, is_merchant: 2, platform_subsidy: 60 },
    { next: toSubsidies({ hideShares: true }) },
  )
  // A value of 2 isn't Flag.on, so the next screen would be the list. The computed follows the
  // form, so the button's text changes before anything is saved.
  expect(editor.leadsToSubsidies.value).toBe(false)
  editor.form.value.is_merchant = 1
  expect(editor.leadsToSubsidies.value).toBe(true)
  await editor.state.save()
  // Has to follow the save, which sets savedId to 7. With the initial 0 toSubsidies would answer
  // with the list.
  await editor.leave()
  expect(session.replace).toHaveBeenLastCalledWith({
    path: '/takeout/marketing/platform/merchantSubsidy',
    query: { activityId: 7, platformSubsidy: 60, agentSubsidy: 0, subsidy: 'false' },
  })
})

// While newForm is set, write() refuses a form that has an id and starts over. That clears
// newForm, so the next save goes through as a change of activity 9.
test('what another window created since is shown, and not created a second time', async () => {
  session.id = ''
  let stored: Terms = {}
  const { editor, save } = await open({}, { start: async () => stored })
  editor.form.value.scene = [2]
  stored = { id: 9, scene: [1] }
  await editor.state.save()
  expect(save).not.toHaveBeenCalled()
  // write() doesn't wait for the fresh start it sets off, so the form may show activity 9 only a
  // little later.
  await vi.waitFor(() => expect(editor.form.value).toMatchObject({ id: 9, scene: [1] }))

  editor.form.value.scene = [3]
  await editor.state.save()
  expect(save).toHaveBeenCalledWith(expect.objectContaining({ id: 9, scene: [3] }))
})

// The shop side goes to its list even with an id, and the platform side does so when no id is
// known to open the subsidies for. The const assertion keeps side as the literals that Side
// accepts, not a plain string.
test.each([
  ['shop', 7, '/business/marketing/list'],
  ['platform', 0, '/takeout/marketing/list'],
] as const)('on the side %s with the id %s special merchants lead to the list', (side, id, path) =>
  expect(toSubsidies()({ side, id, form: { is_merchant: 1 } })).toEqual({ path }),
)
