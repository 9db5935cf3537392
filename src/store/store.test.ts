// @vitest-environment happy-dom
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { closeMessages } from '@/core/notice'
import type { PermissionCode } from '@/core/permissionCodes'
import { persistedKey } from '@/core/persistedKey'
import type { RouteMeta, RouteRecord } from '@/core/routeTypes'
import { elPermission } from './access'
import { normaliseModels } from './im'
import { store } from './index'
import { readMessage } from './messages'
import { filterAsyncRoutes, hasPermission, navigation } from './permission'
import { mergeSaved, persistedState } from './persisted'

/**
 * What the fake back end answers, by path without the leading slash. A path with no entry resolves
 * to undefined, and an Error is thrown as a failed request would be.
 */
const answers: Record<string, unknown> = {}
const asked: string[] = []
// With `spy` the notices keep their real behaviour while their calls are recorded, so
// `closeMessages` can be counted below.
vi.mock('@/core/notice', { spy: true })
// Only `request` is replaced; the module's other exports stay real for the code that imports them.
vi.mock('@/core/request', async (original) => ({
  ...(await original<object>()),
  request: async ({ url }: { url: string }) => {
    asked.push(url.replace(/^\//, ''))
    const answer = answers[url.replace(/^\//, '')]
    if (answer instanceof Error) throw answer
    return answer
  },
}))

/**
 * Kept as text, so that `beforeEach` parses a fresh copy each time. A shared object would carry
 * one test's changes into the next.
 */
const initial = JSON.stringify(store.state)
beforeEach(() => {
  store.replaceState(JSON.parse(initial))
  asked.length = 0
  // Emptied in place, because the mocked `request` holds on to this very object.
  for (const path of Object.keys(answers)) delete answers[path]
})
const modules = (...keys: string[]) => keys.map((key, index) => ({ id: index, title: key, keys: key })) as never

describe('the signed-in account', () => {
  it('signs in with a token alone, and with a code instead of a password', async () => {
    await store.dispatch('admin/login', 'given')
    // A string is taken as the token itself: nothing is asked of the back end. The object further
    // down goes to 'admin/login', and the token comes from its answer.
    expect([store.state.admin.token, asked]).toEqual(['given', []])
    answers['admin/login'] = { token: 'fresh' }
    await store.dispatch('admin/login', { source: 'SYS', account: '13800000000', password: 'x', code: '1234' })
    expect(store.state.admin.token).toBe('fresh')
  })

  // An answer without `info` counts as a failed sign-in, while an account with an empty list of
  // roles is known but turned away. Either way no roles may be left in the store.
  it.each([
    [{}, '验证失败，请重新登录'],
    [{ info: { roles: [] } }, '该用户没有权限访问后台'],
  ])('refuses the account %j', async (answer, reason) => {
    answers['admin/info'] = answer
    await expect(store.dispatch('admin/getInfo')).rejects.toThrow(reason)
    expect(store.state.admin.roles).toEqual([])
  })

  // Conversations belong to the account. They go when it signs out or another token is given, but
  // stay when the same token comes again or `changeRoles` merely renews it, so a changed token
  // alone is no reason to clear them.
  it.each([
    ['signing out', () => store.dispatch('admin/logout'), false],
    ['an ended session', () => store.dispatch('admin/resetToken'), false],
    ['a link with another token', () => store.dispatch('admin/login', 'other'), false],
    ['a link with the same token', () => store.dispatch('admin/login', 'given'), true],
    ['a renewed token', () => store.dispatch('admin/changeRoles', { roles: ['admin'], token: 'renewed' }), true],
  ])('conversations after %s', async (_, act, areKept) => {
    await store.dispatch('admin/login', 'given')
    await store.dispatch('im/setAIConversationId', 'ai')
    await store.dispatch('im/setGetMsgList', { ai: [] })
    await store.dispatch('settings/changeSetting', { key: 'screenCompanionOptions', value: { conversationId: 'ai' } })
    // Signing in is part of the preparation, so calls it may have caused must not count.
    vi.mocked(closeMessages).mockClear()
    await act()
    expect(closeMessages).toHaveBeenCalledTimes(areKept ? 0 : 1)
    const { im, settings } = store.state
    expect([im.AIConversationId, im.getMsgList, settings.screenCompanionOptions]).toEqual(
      areKept ? ['ai', { ai: [] }, { conversationId: 'ai' }] : ['', {}, {}],
    )
  })

  // The request comes before the clearing: if it fails, the token is still there and the user can
  // try again.
  it('stays signed in when signing out fails', async () => {
    await store.dispatch('admin/login', 'given')
    answers['admin/logout'] = new Error('offline')
    await expect(store.dispatch('admin/logout')).rejects.toThrow('offline')
    expect(store.state.admin.token).toBe('given')
  })
})

describe('what an account may see', () => {
  const screen = (meta: RouteRecord['meta']): RouteRecord => ({ path: '/a', screen: 'A', meta })
  // 'admin' passes `roles` even when that list is empty, but gets no such pass from `onlyRoles`. A
  // missing list lets everybody in, whereas an empty one shuts out an ordinary account. The last
  // two rows have equal codes and differ in the role alone: 'agent' matches, '区域运营' does not.
  it.each<[codes: string[], meta: RouteMeta, opens: boolean, role?: string]>([
    [['admin'], { roles: ['GetMemberList'] }, true],
    [['admin'], { onlyRoles: ['GetMemberList'] }, false],
    [['GetMemberList'], {}, true],
    [['GetMemberList'], { roles: [] }, false],
    [['admin'], { roles: [] }, true],
    [['x'], { onlyRoles: [] }, false],
    [['x'], { onlyRoles: ['agent'] }, true, 'agent'],
    [['x'], { onlyRoles: ['agent'] }, false, '区域运营'],
  ])('%j opens %j: %s', (codes, meta, opens, role = '') => {
    // `hasPermission` is handed the codes only and takes the role from the store, so it has to be
    // set there first.
    store.replaceState({ ...store.state, admin: { ...store.state.admin, role } })
    expect(hasPermission(codes, { meta })).toBe(opens)
  })

  it('follows switched-on modules, drops groups left empty and leads to what is left', () => {
    // Only 'sys' is switched on, so screens that ask for 'scrm' or 'takeout' have to go whatever
    // the codes are.
    store.replaceState({ ...store.state, app: { ...store.state.app, modList: modules('sys') } })
    const group: RouteRecord = {
      path: '/group',
      frame: 'Layout',
      redirect: '/group/lost',
      children: [
        { path: 'lost', screen: 'Lost', meta: { keys: ['scrm'] } },
        { path: 'kept', screen: 'Kept' },
      ],
    }
    // Its single child needs 'GetOrderList', which the account lacks. The group would be left
    // empty and is dropped as a whole.
    const lost: RouteRecord = {
      path: '/lost',
      frame: 'Layout',
      redirect: '/lost/only',
      children: [{ path: 'only', screen: 'Only', meta: { roles: ['GetOrderList'] } }],
    }
    const routes = filterAsyncRoutes([group, lost, screen({ keys: ['takeout'] })], ['GetMemberList'])
    // '/group' used to lead to 'lost', which is gone, so its redirect must move to '/group/kept'
    // or opening the group would lead nowhere.
    expect(routes).toMatchObject([{ path: '/group', redirect: '/group/kept', children: [{ path: 'kept' }] }])
    expect(routes[0]!.children).toHaveLength(1)
  })

  // A role counts as a wanted code, but only for an account that has codes at all: 'superClerk'
  // fails with an empty list and passes once 'GetOrderList' is there. An empty list of wanted
  // codes fails even for 'admin'.
  it.each<[roles: string[], role: string, wanted: PermissionCode[], passes: boolean]>([
    [['admin'], '', ['GetOrderList'], true],
    [[], 'superClerk', ['superClerk'], false],
    [['GetOrderList'], 'superClerk', ['superClerk'], true],
    [['admin'], '', [], false],
  ])('codes %j and role "%s" pass %j: %s', (roles, role, wanted, passes) => {
    store.replaceState({ ...store.state, admin: { ...store.state.admin, roles, role } })
    expect(elPermission(wanted)).toBe(passes)
  })

  // Two modules are replaced by two others, 'sys' and 'im' by 'takeout' and 'sys'. Comparing the
  // number of modules would miss the change and leave the old routes in place.
  it('rebuilds the routes when other modules are switched on, even as many', async () => {
    vi.useFakeTimers()
    // Watched from before the sign-in, so the single call expected at the end covers the sign-in
    // and the new modules together.
    const add = vi.spyOn(navigation, 'add')
    store.replaceState({
      ...store.state,
      app: { ...store.state.app, modList: modules('sys', 'im'), appList: modules('short_link') },
    })
    await store.dispatch('admin/login', 'given')
    answers['admin/info'] = { info: { id: 1, roles: ['admin'] } }
    answers['mod/modList'] = { items: modules('takeout', 'sys') }
    await store.dispatch('app/getModList')
    // The answer names 'takeout' first, yet the store holds 'sys' first: the order of the answer
    // is not kept.
    expect(store.state.app.modList.map(({ keys }) => keys)).toEqual(['sys', 'takeout'])
    // The rebuild follows later, on a timer, so it is not yet certain when the action resolves.
    await vi.advanceTimersByTimeAsync(200)
    expect(add).toHaveBeenCalledTimes(1)
    vi.useRealTimers()
  })
})

describe('the chosen shop', () => {
  it('keeps nothing of the shop before', async () => {
    answers['merchant/storeConfig'] = { item: { people: 1 } }
    store.replaceState({
      ...store.state,
      merchant: {
        ...store.state.merchant,
        merchantId: 7,
        merchantStoreConfig: { id: 7 } as never,
        printerTmpl: { ticket: { order: 'seven' } },
      },
    })
    await store.dispatch('merchant/setMerchantId', 12)
    // All three groups are back and empty, though the former shop had filled only `ticket`. A
    // ticket template left from shop 7 would otherwise be printed for shop 12.
    expect(store.state.merchant.printerTmpl).toEqual({ ticket: {}, ezt: {}, label: {} })
    expect(store.state.merchant.merchantStoreConfig).toEqual({})
  })
  it('stays known when it is read again without an answer', async () => {
    const known = { merchantInfo: { id: 7 }, merchantStoreConfig: { order_mode: 2 } } as never as object
    answers['merchant/fetchMerchantInfo'] = answers['merchant/storeConfig'] = new Error('offline')
    store.replaceState({
      ...store.state,
      app: { ...store.state.app, modList: modules('store') },
      merchant: { ...store.state.merchant, merchantId: 7, ...known },
    })
    // Both reads fail. An action that emptied its field before asking would reject just the same,
    // but would leave the console without the shop it had.
    for (const read of ['merchant/getMerchantInfo', 'merchant/getMerchantStoreConfig'] as const)
      await expect(store.dispatch(read, true)).rejects.toThrow('offline')
    expect(store.state.merchant).toMatchObject(known)
  })
  it('the same orders that wait are no news', async () => {
    await store.dispatch('merchant/setOrderChannel', [5, 6])
    const { orderChannel } = store.state.merchant
    await store.dispatch('merchant/setOrderChannel', [5, 6])
    // `toBe` compares identity: an equal list must leave the old array in place, so that whoever
    // watches the reference is not woken. A shorter list, [6], does replace it.
    expect(store.state.merchant.orderChannel).toBe(orderChannel)
    await store.dispatch('merchant/setOrderChannel', [6])
    expect(store.state.merchant.orderChannel).toEqual([6])
  })
  it('ignores settings that it does not have', async () => {
    await store.dispatch('merchant/setPrinterSetting', { key: 'unknown', value: 1 } as never)
    // Looks for the key itself, since a check of the value could not tell a missing setting from
    // one that is undefined.
    expect('unknown' in store.state.merchant).toBe(false)
  })
})

describe('saved state', () => {
  // `text` and `flag` keep their defaults, because an object cannot replace 'x' and null cannot
  // replace true. `shop` and `port` do take an object, the saved list wins over the default one,
  // and `more` stays although no default knows it.
  it('lays saved values over the defaults, and drops what would break the console', () => {
    const defaults = { a: { list: [], text: 'x', flag: true }, shop: '', port: null }
    expect(
      mergeSaved(defaults, {
        a: { list: [1], text: { x: 5 }, flag: null, more: 1 },
        shop: { id: 1 },
        port: { path: 'COM1' },
      }),
    ).toEqual({ a: { list: [1], text: 'x', flag: true, more: 1 }, shop: { id: 1 }, port: { path: 'COM1' } })
  })

  it('writes only what this window changed, once for a task, and nothing for unsaved fields', async () => {
    localStorage.setItem(
      persistedKey,
      JSON.stringify({ admin: { token: 'old' }, settings: { screenCompanionOptions: { router: '/x' } } }),
    )
    persistedState(store)
    // The token is restored, but `screenCompanionOptions` is not, even though storage holds a
    // value for it: it is one of the unsaved fields.
    expect([store.state.admin.token, store.state.settings.screenCompanionOptions]).toEqual(['old', {}])
    // Another window signs out.
    localStorage.setItem(persistedKey, JSON.stringify({ admin: { token: '' }, agent: { areaId: 3 } }))
    // Writes through to the real storage while counting. It is bound because `setItem` needs its
    // storage as `this`, and fetched before the global is replaced, or it would call itself.
    const write = vi.fn(localStorage.setItem.bind(localStorage))
    vi.stubGlobal('localStorage', { getItem: localStorage.getItem.bind(localStorage), setItem: write })
    await store.dispatch('merchant/setOrderChannel', [1])
    // Writing is put off, so the test waits a few milliseconds before it may say that nothing was
    // written.
    await new Promise((resolve) => setTimeout(resolve, 5))
    expect(write).not.toHaveBeenCalled()
    // Two changes to saved fields with only promises between them fall into one task and must
    // share one write.
    await store.dispatch('app/toggleSideBar')
    await store.dispatch('merchant/setQueueMode', 0)
    await new Promise((resolve) => setTimeout(resolve, 5))
    expect(write).toHaveBeenCalledTimes(1)
    // `admin` and `agent` stand as the other window left them. This window had read the token
    // 'old' at its start; writing its whole state would bring that back and undo the sign-out.
    // Only the two fields changed here are added.
    expect(JSON.parse(localStorage.getItem(persistedKey)!)).toEqual({
      admin: { token: '' },
      agent: { areaId: 3 },
      app: { sidebar: { opened: false, withoutAnimation: false } },
      merchant: { queueMode: 0 },
    })
    // From here on storage refuses every write, as it does when it is full.
    write.mockImplementation(() => {
      throw new Error('full')
    })
    await store.dispatch('app/toggleSideBar')
    await new Promise((resolve) => setTimeout(resolve, 5))
    // The first toggle closed the sidebar and this one opens it again: a failed write must neither
    // undo the change nor reject the action.
    expect(store.state.app.sidebar.opened).toBe(true)
    vi.unstubAllGlobals()
  })
})

describe('messages', () => {
  // Wrapped as the back end does it: `content` is JSON text inside a message that is JSON text
  // itself. `more` lands beside `msg`, not inside it.
  const event = (content_type: number, content: unknown, more = {}) => ({
    msg: JSON.stringify({ content_type, content: JSON.stringify(content) }),
    ...more,
  })
  // The frame with 'raw' arrives as an object whose content is no JSON, and is read as plain text.
  // The question encoded twice needs one more round of parsing, but '1.50' must not get one: it
  // would become the number 1.5 and lose its last digit from the streamed text.
  it.each([
    ['text', event(101, { content: '你好' }), { preview: '你好' }, undefined],
    [
      'a script from a customer',
      event(105, { content: '<img src=x onerror=alert(1)>' }, { render: '<b>x</b>' }),
      { preview: '[订单消息]<img src=x onerror=alert(1)>' },
      undefined,
    ],
    // Cleaning loses the tags in this simulated page: the browser tests look at them.
    ['markdown', event(106, { content: '**b** <i>' }), {}, expect.stringContaining('b &lt;i&gt;')],
    ['an AI frame', { msg: { content_type: 10601, content: 'raw' } as never }, { preview: 'raw', isFrame: true }],
    [
      'an AI question',
      event(10602, { type: 'confirm_request', summary: '执行？' }),
      { preview: '执行？', isFrame: false },
    ],
    [
      'an AI question that was encoded twice',
      event(10602, JSON.stringify({ type: 'confirm_request', summary: '执行？' })),
      { preview: '执行？', isFrame: false },
    ],
    ['an AI frame of digits', event(10601, '1.50'), { record: { content: { content: '1.50' } } }],
    ['a receipt', event(2200, {}), { isReceipt: true }],
    ['something unknown', event(999, {}), { preview: '[未知消息]' }],
  ])('reads %s', async (_, given, read, html?: unknown) => {
    const message = readMessage(given)
    // Only the named fields are compared, so a row lists just what matters for its kind.
    expect(message).toMatchObject(read)
    // Rows without a fourth value expect undefined, meaning that such a message is shown as text
    // and brings no HTML.
    expect(await message.html()).toEqual(html)
  })
})

// Models may come as a plain list, as an object under `models` whose keys count, or as `items`
// that go by `name`. An item without a name is left out, and an answer of another kind gives an
// empty list instead of an error.
it.each([
  [
    ['a', 'b'],
    ['a', 'b'],
  ],
  [{ models: { x: 'X', y: '' } }, ['x', 'y']],
  [{ items: [{ name: 'n' }, { thumb: 't' }] }, ['n']],
  [undefined, []],
  [5, []],
])('the AI models %j are %j', (answer, keys) => expect(normaliseModels(answer).map(({ key }) => key)).toEqual(keys))
