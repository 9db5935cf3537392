// @vitest-environment happy-dom
import { afterEach, expect, test } from 'vitest'
import { createApp, shallowRef } from 'vue'
import {
  collectAIRoutes,
  getAIPageContext,
  leaveDocument,
  needsConfirm,
  registerAIProvider,
  runPageAction,
  unregisterAIProvider,
  usePageActions,
  type DocumentProvider,
  type TaskScope,
} from './pageActions'

// The provider list is one module variable that outlives a test, so both ids used here are taken
// out after each; unregistering an absent id changes nothing.
afterEach(() => ['a', 'b'].forEach(unregisterAIProvider))

test('the first provider with the action runs it, and one registered again moves to the end', async () => {
  const a = { id: 'a', actions: { 'form.fill': () => 'a' }, getContext: () => undefined }
  registerAIProvider(a)
  registerAIProvider({
    id: 'b',
    actions: { 'form.fill': (payload) => payload },
    getContext: async () => ({ page: 'b' }),
  })
  expect(await runPageAction(' form.fill ')).toBe('a')
  registerAIProvider(a)
  // Registering `a` again drops its old entry and appends the new one, so `b` now comes first. Its
  // action returns the payload, which shows that null reaches an action as an empty object.
  expect(await runPageAction('form.fill', null)).toEqual({})
  expect(await getAIPageContext()).toMatchObject({ runtime: [{ id: 'b' }, { id: 'a' }], pages: [{ page: 'b' }] })
})

// Each row fails at a different step: a blank name before any lookup, "constructor" because only
// own keys count, and "broken" because its own entry is the number 1 and not a function.
test.each([
  [' ', '缺少页面动作名称'],
  ['constructor', '当前页面不支持动作：constructor'],
  ['broken', '当前页面动作不可执行：broken'],
])('the action "%s" is refused', async (name, message) => {
  registerAIProvider({ id: 'a', actions: { broken: 1 as never } })
  await expect(runPageAction(name)).rejects.toThrow(message)
})

// An `actionMeta` entry overrides the name. Without one, the part after the last dot decides:
// "GetRefund" begins with a reading verb, which outweighs "refund", while "save." has nothing
// after its dot and is judged whole.
test.each([
  ['article.set_fields', false],
  ['article.look', true],
  ['order.quickRefund', true],
  ['order.GetRefund', false],
  ['article.open_create', true],
  ['save.', true],
  ['page.scroll', false],
  ['', true],
])('"%s" needs approval: %s', (name, needed) => {
  registerAIProvider({
    id: 'a',
    actionMeta: { 'article.set_fields': { confirm: false }, 'article.look': { confirm: true } },
  })
  expect(needsConfirm(name)).toBe(needed)
})

test('routes for the assistant come with their full paths', () => {
  const meta = { ai: { entity: 'member', desc: '', intents: [], actions: [] } }
  const routes = [{ path: '/member/', children: [{ path: 'list', meta }, { path: 'bill' }, { path: '/own', meta }] }]
  expect(collectAIRoutes(routes).map(({ path }) => path)).toEqual(['/member/list', '/own'])
})

test('a screen that goes takes only its own actions along', async () => {
  const [older, newer] = ['older', 'newer'].map((name) => {
    const app = createApp({
      setup: () => usePageActions(() => ({ id: 'a', actions: { who: () => name } })),
      render: () => null,
    })
    app.mount(document.createElement('div'))
    return app
  })
  // Both screens registered the id "a", and the newer provider replaced the older. Ownership is
  // checked by object, not by id, so this unmount leaves the newer one in place.
  older!.unmount()
  expect(await runPageAction('who')).toBe('newer')
  newer!.unmount()
  await expect(runPageAction('who')).rejects.toThrow('当前页面不支持动作：who')
})

test('a task goes on with its document while another one is shown, and after its page was left', async () => {
  const paper = (name: string): DocumentProvider => ({
    id: 'b',
    actions: { read: () => name },
    getContext: () => name,
    // Having this method is what makes a provider count as a document.
    endWriting() {},
  })
  const task: TaskScope = { id: 'task' }
  const shown = shallowRef(paper('first'))
  const app = createApp({ setup: () => usePageActions(() => shown.value), render: () => null })
  leaveDocument(task)
  app.mount(document.createElement('div'))
  // The swap runs synchronously through `register`, not `leave`, so "first" isn't handed to the
  // task; its first read below settles on "second".
  shown.value = paper('second')
  expect(await runPageAction('read', {}, task)).toBe('second')
  shown.value = paper('third')
  expect(await runPageAction('read', {}, task)).toBe('second')
  expect((await getAIPageContext(undefined, task)).pages).toEqual(['second'])
  // Clears "second" and marks the task as waiting, without which the unmount wouldn't hand it
  // "third".
  leaveDocument(task)
  app.unmount()
  expect(await runPageAction('read', {}, task)).toBe('third')
  await expect(runPageAction('read', {}, { id: 'other' })).rejects.toThrow('当前页面不支持动作：read')
})
