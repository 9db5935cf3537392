// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { registerAIProvider } from '@/components/chat/pageActions'
import { sleep } from '@/core/tools'
import { store } from '@/store'
import { normalizeMsgContent, type ChatMsg } from '../conversation/messages'
import * as tasks from './tasks'
import { getAIClientToolText } from './toolLines'

// Tests run side by side, and would hear each other.
vi.hoisted(() => Reflect.deleteProperty(globalThis, 'BroadcastChannel'))
// Vitest hoists this above the imports, so the modules under test load the mocked notices too.
vi.mock('@/core/notice')

/**
 * Only the first route carries `meta.ai`. The tests below expect '/secret', which lacks it, to be
 * refused although the router knows its path.
 */
const ai = { entity: 'article', desc: '', intents: [], actions: [] }
const routes = [
  { path: '/articles', name: 'Articles', meta: { ai } },
  { path: '/secret', name: 'Secret' },
]
/**
 * The router gets path and name but not `meta`, so the `ai` mark can be found only in the store's
 * routes.
 */
const router = createRouter({
  history: createMemoryHistory(),
  routes: routes.map(({ path, name }) => ({ path, name, component: {} })),
})
const conversation = 'si_0:0:1_1:0:1'
const msgHandler = vi.fn()
/**
 * Counts on through the whole file and is never reset, so message ids stay unique across tests.
 */
let calls = 0

const frame = (content: object): ChatMsg =>
  normalizeMsgContent({
    client_msg_id: `m${++calls}`,
    send_id: '0:0:1',
    send_time: 1,
    session_type: 1,
    content_type: 10602,
    content: { ...content },
  })
/**
 * The call id is built before `frame` raises the counter: the first request has call_id 'c0' and
 * client_msg_id 'm1'. Two requests in a row therefore never share an id.
 */
const request = (tool: string, args = {}) =>
  frame({ type: 'client_tool_request', call_id: `c${calls}`, tool, arguments: args })
const lineOf = (msg: ChatMsg) => getAIClientToolText(tasks.withControlStatus(msg))
/**
 * Answers go out asynchronously, so a test has to wait for the first one before it looks at the
 * calls.
 */
const answered = () => vi.waitFor(() => expect(msgHandler).toHaveBeenCalled())

/**
 * Messages of this type bypass the mock. Otherwise `answered` could end too early and the exact
 * lists of calls would contain more than answers.
 */
const announcement = 3002
store.$ws = {
  ...store.$ws,
  on() {},
  msgHandler: async (data, types) => types !== announcement && msgHandler(data, types),
} as typeof store.$ws
Object.assign(store.state.app, { source: 'SYS' })
store.state.admin.id = 1
store.state.permission.routes = routes
tasks.showConversation(ref(conversation), router)

// The reset also drops a rejection that an earlier test has set. Asking anew gives each test a
// running task, even after one that ended with a stop.
beforeEach(() => {
  msgHandler.mockReset()
  vi.spyOn(console, 'info').mockImplementation(() => {})
  tasks.ask(conversation, '你好', `prompt${calls}`)
})

// The first row is a name that every plain object inherits, so a bare property lookup would
// wrongly find a tool. A blank city is reported as missing, while no arguments at all lead to the
// error about the position.
it.each([
  ['constructor', {}, '未知客户端工具：constructor'],
  ['navigate_app_route', {}, '缺少路由 name 或 path'],
  ['navigate_app_route', { path: '/secret' }, '页面路由不存在或不可用'],
  ['amap_weather', { city: '  ' }, '缺少城市或经纬度'],
  ['amap_weather', {}, '当前没有可用的位置'],
  ['read_url', { url: 'example.com' }, '当前客户端无法直接读取网页'],
  ['get_editor_selection_context', {}, '选中正文已失效'],
])('%s with %j answers its error', async (tool, args, error) => {
  tasks.follow(conversation, request(tool, args))
  await answered()
  // The outer array must match in length, so this also proves that only one answer was sent.
  expect(msgHandler.mock.calls).toMatchObject([[{ result: null, error: expect.stringContaining(error) }, 3003]])
})

// The first row has a trailing slash and a query, yet '/articles' is reported. In the second the
// name wins over a path that would be refused.
it.each([{ path: '/articles/', query: { page: '2' } }, { name: 'Articles', path: '/secret' }, { name: 'Articles' }])(
  'navigating by %j reaches the permitted page',
  async (args) => {
    tasks.follow(conversation, request('navigate_app_route', args))
    await answered()
    expect(msgHandler.mock.lastCall![0]).toMatchObject({ result: { matched: true, path: '/articles' }, error: '' })
  },
)

it('a call that is delivered twice runs once, and a result that could not be sent is told', async () => {
  const call = request('get_platform_config')
  msgHandler.mockRejectedValue(new Error('offline'))
  // The very same frame arrives twice. The failed sending must not free it for another run, hence
  // the single call expected below.
  for (const one of [call, call]) tasks.follow(conversation, one)
  await vi.waitFor(() => expect(lineOf(call)).toBe('读取平台信息回传失败'))
  expect(msgHandler).toHaveBeenCalledOnce()
})

it('a denied request, and one whose reply was stopped, can no longer be approved', async () => {
  const [denied, overtaken] = [request('Bash'), request('Bash')]
  for (const call of [denied, overtaken]) tasks.follow(conversation, call)
  tasks.answer(denied, false)
  await answered()
  // The stop cancels the request that is still unanswered and sends nothing for it. Both later
  // approvals must change neither the calls nor the two lines.
  tasks.stop(conversation)
  for (const call of [denied, overtaken]) tasks.answer(call, true)
  expect(msgHandler.mock.calls).toMatchObject([[{ result: null, error: '用户拒绝执行客户端工具' }, 3003]])
  expect([denied, overtaken].map(lineOf)).toEqual(['运行命令已拒绝', '运行命令已取消'])
})

it('a call that still comes after a stop is not run', async () => {
  tasks.stop(conversation)
  tasks.follow(conversation, request('get_platform_config'))
  // Nothing signals that a call was skipped, so the test leaves a wrong run some time to show.
  await sleep(50)
  expect(msgHandler).not.toHaveBeenCalled()
  expect(tasks.isWorking(conversation)).toBe(false)
})

/**
 * Keyed by the event names of the table below. The prompt id is read when the function runs; the
 * two frames have raised the counter by then, so it differs from the id asked in `beforeEach`.
 */
const goOn = {
  'the user allows it': (question: ChatMsg) => tasks.answer(question, true),
  'he asks anew': () => tasks.ask(conversation, '再来', `prompt${calls}`),
  'the assistant writes on': () =>
    tasks.follow(conversation, { ...frame({ content: '那就算了' }), content_type: 10601 }),
}
it.each([
  ['the user allows it', true],
  ['he asks anew', false],
  ['the assistant writes on', false],
] as const)('a question that an interrupt has left open is answered when %s: %s', async (event, approved) => {
  // Only the date is faked, so real timers still drive the waiting.
  vi.useFakeTimers({ toFake: ['Date'] })
  const question = frame({ type: 'confirm_request', confirm_id: event })
  tasks.follow(conversation, question)
  tasks.follow(conversation, frame({ type: 'interrupt' }))
  // After the interrupt the assistant no longer works, but its question stays open.
  expect([tasks.isWorking(conversation), tasks.waitingRequest(conversation)]).toEqual([false, question])
  vi.setSystemTime(Date.now() + 3000)
  goOn[event](question)
  vi.useRealTimers()
  await answered()
  // Going on without a yes still sends an answer, with `approved` false. The event's name serves
  // as the id, which ties the answer to its row.
  expect(msgHandler.mock.calls).toMatchObject([[{ confirm_id: event, approved }, 3004]])
  expect(tasks.waitingRequest(conversation)).toBeUndefined()
})

it('a confirmation waits for its user although he goes to another shop', async () => {
  const confirmation = frame({ type: 'confirm_request', confirm_id: 'c' })
  tasks.follow(conversation, confirmation)
  // The change of shop must neither answer the confirmation nor drop it.
  store.state.merchant.merchantId = 7
  await sleep(10)
  expect(msgHandler).not.toHaveBeenCalled()
  tasks.answer(confirmation, true)
  await answered()
  expect(msgHandler.mock.calls).toMatchObject([[{ confirm_id: 'c', approved: true }, 3004]])
  // The store is shared by all tests here, so the shop is set back.
  store.state.merchant.merchantId = 0
})

it('what the desktop host refuses without a yes is asked in the chat, and run with it', async () => {
  // Without `approved` the host throws, which turns the call into a waiting one. The user's yes
  // runs it a second time with `approved` set, and only that result is sent.
  const runAIClientTool = vi.fn(async (_tool: string, { approved }: { approved?: boolean }) => {
    if (!approved) throw new Error('访问工作区外文件需要用户确认')
    return { content: 'ok' }
  })
  window.electronAPI = { runAIClientTool, aiWorkspace: '/home/me/rarezu' } as never
  const call = request('Read', { path: 'link/notes.txt' })
  tasks.follow(conversation, call)
  await vi.waitFor(() => expect(tasks.waitingRequest(conversation)).toEqual(call))
  tasks.answer(call, true)
  await answered()
  expect(msgHandler.mock.calls).toMatchObject([[{ result: { content: 'ok' }, error: '' }, 3003]])
  // Later tests must again find a window without a desktop host.
  delete window.electronAPI
})

it('the pieces of an article reach the page one after the other', async () => {
  const written: unknown[] = []
  const write = async ({ content, wait }: Record<string, unknown>) => {
    await new Promise((resolve) => setTimeout(resolve, Number(wait)))
    written.push(content)
  }
  registerAIProvider({ id: 'editor', actions: { 'article.stream_draft_delta': write } })
  // The first piece takes 20 ms and the second none. Run side by side they would be written as
  // '0', '20'; only a queue yields '20', '0'.
  for (const wait of [20, 0])
    tasks.follow(conversation, frame({ type: 'article_draft_delta', content: `${wait}`, payload: { wait } }))
  await vi.waitFor(() => expect(written).toEqual(['20', '0']))
})

it.each([
  ['comes', 'si_0:0:2_1:0:1', tasks.follow],
  ['came before this window listened', 'si_0:0:3_1:0:1', (id: string, msg: ChatMsg) => tasks.catchUp(id, [msg], 0)],
])("what follows from another device's prompt that %s is answered there", async (_, id, hear) => {
  // This window never asked in these conversations, which differ from the one used in
  // `beforeEach`. It learns of the prompt only from this message.
  hear(id, { client_msg_id: 'asked elsewhere', content_type: 101, send_id: '1:0:1', send_time: 1, session_type: 1 })
  const confirmation = frame({ type: 'confirm_request', confirm_id: 'c' })
  for (const call of [request('get_platform_config'), request('Bash'), confirmation]) tasks.follow(id, call)
  expect(tasks.waitingRequest(id)).toBeUndefined()
  // Without locks, a window leads half a second after it has begun to.
  await sleep(600)
  // Checked after the wait, when this window could have begun to lead: even then it must leave all
  // three requests to the other device.
  expect(msgHandler).not.toHaveBeenCalled()
  tasks.follow(id, { ...frame({}), content_type: 106 })
  expect(tasks.isWorking(id)).toBe(false)
})

it('a prompt that is sent again is still about its own selection', () => {
  // Both rounds use the same prompt id, so the second counts as a repetition and its selection is
  // ignored.
  for (const selection of ['first', 'second']) tasks.ask(conversation, '润色', 'prompt', selection)
  expect(tasks.taskOf(conversation)?.scope.selection).toBe('first')
})
