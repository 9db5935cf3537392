// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { registerAIProvider } from '@/components/chat/pageActions'
import { store } from '@/store'
import { normalizeMsgContent, type ChatMsg } from '../conversation/messages'
import { handleAIArticleDraftFrame } from './articleFrames'
import * as requests from './requests'
import { getAIClientToolText } from './toolLines'

/**
 * Of the two routes, only this one carries meta.ai. The tests expect '/articles' to be reached and
 * '/secret' to be refused.
 */
const ai = { entity: 'article', desc: '', intents: [], actions: [] }
const routes = [
  { path: '/articles', name: 'Articles', meta: { ai } },
  { path: '/secret', name: 'Secret' },
]
/**
 * The router knows both paths, so it would resolve '/secret' as well. The refusal has to come from
 * the routes that beforeEach puts into the store.
 */
const router = createRouter({
  history: createMemoryHistory(),
  routes: routes.map(({ path, name }) => ({ path, name, component: {} })),
})
const context = { router, conversationId: 'si_0:0:1_1:0:1' }
const msgHandler = vi.fn()
let calls = 0

/**
 * Which calls were handled is kept in the module and outlasts a single test, so no id may come
 * twice. The counter goes up with each frame: the first request gets call id c0 and message id m1,
 * because its call id is read before the frame is built.
 */
const frame = (content: object): ChatMsg =>
  normalizeMsgContent({
    client_msg_id: `m${++calls}`,
    send_id: '0:0:1',
    send_time: 1,
    session_type: 1,
    content_type: 10602,
    content: { ...content },
  })
const request = (tool: string, args = {}) =>
  frame({ type: 'client_tool_request', call_id: `c${calls}`, tool, arguments: args })
/**
 * The status is looked up when this is called, and the message itself stays unchanged. It
 * therefore has to be called after the run or the answer.
 */
const lineOf = (msg: ChatMsg) => getAIClientToolText(requests.withControlStatus(msg))

beforeEach(() => {
  msgHandler.mockReset()
  vi.spyOn(console, 'info').mockImplementation(() => {})
  store.$ws = { ...store.$ws, msgHandler }
  store.state.permission.routes = routes
})

// 'constructor' is a name that plain objects inherit, so a bare property lookup would find
// something for it. A blank city is told apart from no city at all: the first is a bad argument,
// the second asks for the position.
it.each([
  ['constructor', {}, '未知客户端工具：constructor'],
  ['navigate_app_route', {}, '缺少路由 name 或 path'],
  ['navigate_app_route', { path: '/secret' }, '页面路由不存在或不可用'],
  ['amap_weather', { city: '  ' }, '缺少城市或经纬度'],
  ['amap_weather', {}, '当前没有可用的位置'],
  ['read_url', { url: 'example.com' }, '当前客户端无法直接读取网页'],
  ['get_editor_selection_context', {}, '选中正文已失效'],
])('%s with %j answers its error', async (tool, args, error) => {
  // No approval is passed. A tool that needed one would return here without sending anything, and
  // the next check would fail.
  await requests.executeAIClientTool(request(tool, args), context)
  // The outer array must match in length too, so exactly one message went out.
  expect(msgHandler.mock.calls).toMatchObject([[{ result: null, error: expect.stringContaining(error) }, 3003]])
})

// The rows cover a path with a trailing slash and a query, a name that wins over a path to the
// refused page, and a name alone.
it.each([{ path: '/articles/', query: { page: '2' } }, { name: 'Articles', path: '/secret' }, { name: 'Articles' }])(
  'navigating by %j reaches the permitted page',
  async (args) => {
    await requests.executeAIClientTool(request('navigate_app_route', args), context)
    expect(msgHandler.mock.lastCall![0]).toMatchObject({ result: { matched: true, path: '/articles' }, error: '' })
  },
)

it('two windows run a call once, and a result that could not be sent is told', async () => {
  const call = request('get_platform_config')
  msgHandler.mockRejectedValue(new Error('offline'))
  // The first run marks the call as handled before its first await, so the second one finds it
  // closed and returns. The rejected send is caught and becomes the status.
  await Promise.all([requests.executeAIClientTool(call, context), requests.executeAIClientTool(call, context)])
  expect(msgHandler).toHaveBeenCalledOnce()
  expect(lineOf(call)).toBe('读取平台信息回传失败')
})

it('a denied request, and one whose reply is over, can no longer be approved', async () => {
  const [denied, overtaken] = [request('Bash'), request('Bash')]
  for (const call of [denied, overtaken]) requests.noteRequest(context.conversationId, call)
  // This settles the denied call and takes it off the waiting list. The cancelling that follows
  // therefore touches only the other one, and sends nothing for it.
  await requests.denyAIClientTool(denied, context.conversationId)
  requests.cancelWaitingRequests(context.conversationId)
  // Even with the user's approval both calls stay closed, so the denial remains the only message.
  for (const call of [denied, overtaken]) await requests.executeAIClientTool(call, context, true)
  expect(msgHandler.mock.calls).toMatchObject([[{ result: null, error: '用户拒绝执行客户端工具' }, 3003]])
  expect([denied, overtaken].map(lineOf)).toEqual(['运行命令已拒绝', '运行命令已取消'])
})

it('article frames reach the page once each, one after the other', async () => {
  const written: unknown[] = []
  const write = async ({ content, wait }: Record<string, unknown>) => {
    await new Promise((resolve) => setTimeout(resolve, Number(wait)))
    written.push(content)
  }
  registerAIProvider({ id: 'editor', actions: { 'article.stream_draft_delta': write } })
  // The first piece takes 20 ms to write and the second none. Written side by side, they would
  // arrive as '0', '20'.
  const [slow, quick] = [20, 0].map((wait) =>
    frame({ type: 'article_draft_delta', content: `${wait}`, payload: { wait } }),
  )
  for (const one of [slow!, slow!, quick!]) handleAIArticleDraftFrame(one)
  await vi.waitFor(() => expect(written).toEqual(['20', '0']))
})

it('a text is not continued after a piece that came while another chat was shown', async () => {
  const written: unknown[] = []
  const write = ({ content }: Record<string, unknown>) => void written.push(content)
  registerAIProvider({
    id: 'editor',
    actions: { 'article.stream_draft_start': () => {}, 'article.stream_draft_delta': write },
  })
  const piece = (content: string) => frame({ type: 'article_draft_delta', content })
  const start = () => frame({ type: 'article_draft_start' })
  const [first, lost, next, further, again] = [piece('1'), piece('2'), piece('3'), piece('4'), piece('5')]
  const frames = [start(), first, lost, next, further, start(), again]
  // The list holds all seven frames, but the handler below gets six. Pieces 3 and 4 follow the
  // missing one and are dropped; the second start begins a new text, so 5 is written again.
  store.commit('im/SET_GET_MSG_LIST', { talk: frames as never })
  for (const one of frames) if (one !== lost) handleAIArticleDraftFrame(one)
  await vi.waitFor(() => expect(written).toEqual(['1', '5']))
})

it('a prompt that is sent again is still about its own selection', () => {
  requests.notePrompt('si_0:0:1_1:0:1', '润色', 'prompt', 'first')
  // The first selection noted for a message id is kept, so 'second' is not taken over.
  requests.notePrompt('si_0:0:1_1:0:1', '润色', 'prompt', 'second')
  expect(requests.promptedSelection('si_0:0:1_1:0:1')).toBe('first')
})
