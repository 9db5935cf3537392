import { computed, nextTick, ref, shallowReactive, watch, type Ref } from 'vue'
import type { Router } from 'vue-router'
import { pullImMessagesBySeq } from '@/api/ImApi'
import { ImContentType } from '@/api/codes/im'
import { isAIConversationId, isSameConversation } from '@/components/chat/chatIds'
import { isOwnAIConversationId } from '@/components/chat/ownParty'
import { runPageAction, shownDocument, type DocumentProvider, type TaskScope } from '@/components/chat/pageActions'
import { connectionCount, isConnectionLost } from '@/core/connection'
import { notifyError, notifyMessage, notifyWarning } from '@/core/notice'
import { quietIf } from '@/core/request'
import { randomId, sleep } from '@/core/tools'
import { documentAgain } from '@/screens/content/articles/useArticleActions'
import { store } from '@/store'
import { readMessage } from '@/store/messages'
import { isSwitchingWorkplace } from '@/store/ownWindow'
import {
  isAIConfirmMsg,
  isAIControlFrame,
  isAIFrame,
  isAIInterrupt,
  isStreamFrame,
  isWholeAnswer,
  msgText,
  readMsg,
  type ChatMsg,
} from '../conversation/messages'
import { lastIndexOf } from '../conversation/msgLists'
import { workplace } from '../conversation/workplace'
import { shouldConfirmAIClientTool } from '../tools/approvalRules'
import { runClientTool } from '../tools/clientTools'
import { describe, logEvent } from '../tools/log'
import { serveTools } from '../tools/registration'
import * as browserWindows from './browserWindows'
import { isOpen, isOver, opensPage, requestKey, toolArguments, ToolStatus, type CallState } from './calls'
import { askedBeforeReload, forgetTask, keepTask, keptTasks, rememberAsked, type KeptTask } from './keptTasks'
import { rememberPrompt, workplaceOf } from './sentPrompts'
import { getAIClientToolDisplaySummary } from './toolLines'

// The assistant's work belongs to the page: it goes on whatever the chat windows show, and they only show it.

/** Something that the assistant asks of the page or of its user. */
interface Call {
  msg: ChatMsg
  state: CallState
  /** The connection by which it came. */
  connection: number
  /** When (ms) it came; 0 if it was already open then. */
  at: number
}

/** One prompt and all that follows from it. */
interface Task {
  conversation: string
  /**
   * - asked: the prompt goes out, and nothing has come back.
   * - writing: the reply is coming.
   * - done: the reply is over, but some of its calls may still wait or run.
   * - interrupted: the reply has ended early. The user may still answer its question, or ask anew.
   * - broken: the assistant isn't heard any more. If it is after all, the task goes on.
   * - stopped: the user has stopped it. Whatever still comes is ignored.
   */
  state: 'asked' | 'writing' | 'done' | 'interrupted' | 'broken' | 'stopped'
  startedAt: number
  prompt: string
  /** Who has asked, and where, follows from it. Empty when nobody has. */
  promptId: string
  /** The connection since which no newer prompt can have been missed. */
  connection: number
  scope: TaskScope
  calls: Map<string, Call>
  /** The article's frames so far have reached their document. */
  written: Promise<unknown>
  silence?: ReturnType<typeof setTimeout>
}

/** How long (ms) nothing may come after a dropped connection. */
const longestSilence = 30_000
/** Within this time (ms) come the pieces of a text that the end of their reply, or a question, has overtaken. */
const lastPiecesTime = 2000

/** So many tasks that are over still tell how their calls ended, and which addresses their prompts have named. */
const longestMemory = 100

const tasks = shallowReactive<Task[]>([])
const tasksOf = (id: string) => tasks.filter(({ conversation }) => isSameConversation(conversation, id))
export const taskOf = (id: string) => tasksOf(id).at(-1)

/** Where the task was asked: its calls are for there. Empty when nobody has asked, undefined when another device has. */
const placeOf = ({ promptId }: Task) => promptId && workplaceOf(promptId)
/** Those that are for this device. */
const callsOf = (task: Task) => (placeOf(task) === undefined ? noCalls : task.calls)
const noCalls: Task['calls'] = new Map()

const hasEnded = ({ state }: Task) => state === 'broken' || state === 'stopped'
const callsIn = (task: Task | undefined, ...states: CallState[]) =>
  task && !hasEnded(task) ? [...callsOf(task).values()].filter(({ state }) => states.includes(state)) : []

function isAtWork(task?: Task) {
  if (!task || hasEnded(task) || task.state === 'interrupted') return false
  return task.state !== 'done' || [...callsOf(task).values()].some(({ state }) => !isOver(state))
}
export const isWorking = (id: string) => isAtWork(taskOf(id))
/** The oldest request that waits for the user's answer. */
export const waitingRequest = (id: string) => callsIn(taskOf(id), 'asks')[0]?.msg

/** Calls are answered by one browser window: one of the place where the task was asked, if that is known. */
function isLed(task: Task) {
  const place = placeOf(task)
  return place !== undefined && browserWindows.leads(task.conversation, place)
}
function takeLead(conversation: string) {
  for (const place of [workplace(), '']) browserWindows.take(conversation, place)
}
const isElsewhere = (task: Task) => !!placeOf(task) && placeOf(task) !== workplace()

function begin(conversation: string, known?: Partial<Task>): Task {
  const former = taskOf(conversation)
  if (former) leaveUnanswered(former)
  if (isAtWork(former)) end(former!, 'broken')
  const task = shallowReactive<Task>({
    conversation,
    state: 'asked',
    startedAt: Date.now(),
    prompt: '',
    promptId: '',
    connection: connectionCount.value,
    scope: { id: randomId(16) },
    calls: shallowReactive(new Map()),
    written: Promise.resolve(),
    ...known,
  })
  const ended = tasks.filter((one) => !isAtWork(one))
  if (ended.length >= longestMemory) tasks.splice(tasks.indexOf(ended[0]!), 1)
  tasks.push(task)
  return task
}

/** The document of another browser window. Until its text is shown here, nothing is written there. */
const elsewhere: DocumentProvider = {
  id: 'elsewhere',
  desc: '用户提问的浏览器窗口里的内容',
  endWriting() {},
}

/** The user's prompt is about to go out. One that is sent again is still about its own selection. */
export function ask(conversation: string, prompt: string, promptId: string, selection?: string) {
  const sentBefore = tasks.find((task) => task.promptId === promptId)
  rememberPrompt(promptId, workplace())
  // What still waits was for a former prompt.
  held.delete(conversation)
  const task = begin(conversation, { prompt, promptId })
  task.scope.document = shownDocument()
  task.scope.selection = sentBefore ? sentBefore.scope.selection : selection
  takeLead(conversation)
  // Other windows hear of the prompt as soon as it is out.
  keepTask(toKeep(task))
}

function toKeep({ conversation, startedAt, prompt, promptId, scope, calls }: Task): KeptTask {
  const { document, ...rest } = scope
  return {
    conversation,
    startedAt,
    prompt,
    promptId,
    scope: rest,
    document: document?.name?.(),
    calls: [...calls.values()].filter(({ state }) => !isOver(state)).map(({ msg, state }) => [msg, state]),
  }
}

/** Goes on with what another window, or this one before a reload, knows of a task. */
function resume({ scope, document, calls, ...task }: KeptTask, isOwn: boolean) {
  const open = calls.map(([msg, state]): [string, Call] => [
    requestKey(msg),
    { msg, state: isOpen(state) ? state : 'elsewhere', connection: -1, at: 0 },
  ])
  begin(task.conversation, {
    ...task,
    connection: -1,
    state: 'writing',
    scope: { ...scope, document: isOwn ? document && documentAgain(document) : elsewhere },
    calls: shallowReactive(new Map(open)),
  })
}

function end(task: Task, state: 'broken' | 'stopped') {
  clearTimeout(task.silence)
  task.state = state
  withdrawCalls(task)
  endWriting(task)
}

/** Nothing more is done about these calls. */
function withdrawCalls(task: Task, isMeant: (call: Call) => boolean = () => true) {
  for (const [key, call] of task.calls) if (isOpen(call.state) && isMeant(call)) change(task, key, ToolStatus.cancelled)
}

/** It went on without an answer to what came before that time (ms). If the assistant still waits for one, it is "no". */
function leaveUnanswered(task: Task, before = Infinity) {
  const isMeant = ({ at }: Call) => at < before
  if (isLed(task))
    for (const call of task.calls.values())
      if (call.state === 'asks' && isMeant(call)) tellRefusal(task, call.msg).catch(() => {})
  withdrawCalls(task, isMeant)
}

function interrupt(task: Task) {
  task.state = 'interrupted'
  withdrawCalls(task, ({ state }) => state !== 'asks')
  endWriting(task)
}

/** Pieces that wait for their document to be read come first, or they would begin the text anew. */
function endWriting(task: Task) {
  task.written = task.written.then(() => task.scope.document?.endWriting(task.scope))
}

/** The prompt didn't arrive, or the assistant is heard no more. */
export function breakOff(id: string) {
  const task = taskOf(id)
  if (isAtWork(task)) end(task!, 'broken')
}
export const stop = (id: string) => end(taskOf(id) ?? begin(id), 'stopped')

/** Nobody may wait for an assistant that has gone: unless something is heard, the task ends. */
function expectNews(task: Task) {
  clearTimeout(task.silence)
  task.silence = setTimeout(
    () => {
      if (held.has(task.conversation) || callsIn(task, 'asks', 'free', 'allowed', 'runs').length) return
      if (!isAtWork(task)) return endWriting(task)
      // The wait begins anew once the connection is back.
      if (isConnectionLost.value) return
      if (task.state !== 'done' && isShown(task.conversation)) notifyWarning('AI助手未响应，请重新提问')
      end(task, 'broken')
    },
    task.state === 'done' ? lastPiecesTime : longestSilence,
  )
}

const articleActions = new Map([
  ['article_set_fields', 'article.set_fields'],
  ['article_draft_start', 'article.stream_draft_start'],
  ['article_draft_delta', 'article.stream_draft_delta'],
  ['article_draft_done', 'article.stream_draft_done'],
])
const articleAction = (msg: ChatMsg) =>
  isAIControlFrame(msg) ? articleActions.get(msg.content?.type ?? '') : undefined
/** It goes into a document, and not into the chat. */
export const isArticleFrame = (msg: ChatMsg) => !!articleAction(msg)

/** Hands a piece of an article to its document, after those before it. */
function write({ scope }: Task, action: string, { content }: ChatMsg) {
  const text = action.endsWith('delta') && { content: msgText({ content }) }
  return runPageAction(action, { ...content?.payload, ...text }, scope).catch((error: unknown) =>
    logEvent('article_draft_frame_failed', { type: content?.type, error }, 'warn'),
  )
}

const isPrompt = (msg: ChatMsg) => msg.content_type === ImContentType.text && !isWholeAnswer(msg)

/** Another browser window has asked, about what it shows itself, or another device. */
function hearPrompt(id: string, msg: ChatMsg, isPast: boolean) {
  const promptId = msg.client_msg_id
  if (taskOf(id)?.promptId !== promptId) {
    if (tasksOf(id).some((task) => task.promptId === promptId)) return
    const asked = keptTasks().find((task) => task.promptId === promptId)
    if (asked) resume(asked, false)
    else begin(id, { promptId, prompt: msgText(msg) }).scope.document = elsewhere
  }
  taskOf(id)!.connection = isPast ? -1 : connectionCount.value
  if (!isPast) release(id)
}

/** No newer prompt than its own can have been missed. */
const isCurrent = (task?: Task) => task?.connection === connectionCount.value

/** What came before it was known which prompt it follows. */
const held = new Map<string, Parameters<typeof serve>[]>()

function hold(...frame: Parameters<typeof serve>) {
  const [id] = frame
  if (held.has(id)) return void held.get(id)!.push(frame)
  held.set(id, [frame])
  void findPrompt(id)
}

function release(id: string) {
  const frames = held.get(id) ?? []
  held.delete(id)
  for (const frame of frames) serve(...frame)
}

/** Between two prompts, the assistant may store many replies. */
const promptPageSize = 100
/** In milliseconds. */
const pauseAfterFailure = 3000

/** Nothing when it can't be read. */
async function readNewestPage(id: string) {
  const page = { conversation_id: id, num: promptPageSize, end: 0 }
  try {
    const answer = await quietIf(true, pullImMessagesBySeq({ seq_ranges: [page] }))
    const read = answer?.msgs ? answer.msgs[id] : { msgs: [] }
    return read && (read.msgs ?? []).filter(Boolean).map(readMsg)
  } catch {
    return undefined
  }
}

async function findPrompt(id: string) {
  while (held.has(id)) {
    const connection = connectionCount.value
    const page = await readNewestPage(id)
    if (page) catchUp(id, page, connection)
    else await sleep(pauseAfterFailure)
  }
}

/**
 * Follows a message that has just come, whatever the windows show. What came before the page's first chat window may have
 * been done elsewhere, but its questions are still open.
 */
export function follow(id: string, msg: ChatMsg, isPast = false) {
  if (!isAIConversationId(id) || msg.content_type === ImContentType.receipt) return
  if (isPrompt(msg)) return hearPrompt(id, msg, isPast)
  if (!isAIFrame(msg) && !isWholeAnswer(msg)) return
  const isOwn = isOwnAIConversationId(id)
  const task = taskOf(id) ?? begin(id, { connection: -1 })
  if (task.state === 'stopped') return
  // New text: it goes on without an answer. A past one may be older than a question of which another window has told.
  if (isStreamFrame(msg) && msgText(msg) && !isPast) leaveUnanswered(task, Date.now() - lastPiecesTime)
  clearTimeout(task.silence)
  if (isAIInterrupt(msg)) return interrupt(task)
  const isReplyOver = isWholeAnswer(msg) || (isStreamFrame(msg) && msg.stream_done)
  if (isReplyOver && task.state === 'interrupted') return
  task.state = isReplyOver ? 'done' : 'writing'
  if (isReplyOver) return expectNews(task)
  if (isOwn) serve(id, msg, isPast)
}

/** Calls, and the pieces of an article. */
function serve(id: string, msg: ChatMsg, isPast: boolean) {
  const [task, action] = [taskOf(id)!, articleAction(msg)]
  if (hasEnded(task) || !(requestKey(msg) || action)) return
  if (!isCurrent(task)) return hold(id, msg, isPast)
  if (requestKey(msg)) takeCall(task, msg, isPast && !needsApproval(task, msg) ? ToolStatus.past : undefined)
  else if (action && !isPast && isLed(task) && (task.scope.document || !isElsewhere(task)))
    task.written = task.written.then(() => write(task, action, msg))
}

function takeCall(task: Task, msg: ChatMsg, state?: CallState) {
  const key = requestKey(msg)
  if (tasksOf(task.conversation).some(({ calls }) => calls.has(key))) return
  const isAsked = needsApproval(task, msg)
  // What is asked about is settled now, wherever the user looks when he answers.
  if (isAsked && isLed(task) && !isElsewhere(task)) task.scope.document ??= shownDocument()
  task.calls.set(key, {
    msg,
    state: state ?? (isAsked ? 'asks' : 'free'),
    connection: connectionCount.value,
    at: Date.now(),
  })
  goOn()
}

function needsApproval({ conversation, scope }: Task, msg: ChatMsg) {
  const prompts = tasksOf(conversation).map(({ prompt }) => prompt)
  return (
    isAIConfirmMsg(msg) ||
    shouldConfirmAIClientTool(msg.content?.tool ?? '', toolArguments(msg), prompts.join('\n'), scope)
  )
}

function change(task: Task, key: string, state: CallState) {
  const call = task.calls.get(key)!
  task.calls.set(key, { ...call, state })
  // After a cut, the assistant may have given up the question.
  if (isOver(state) && isAtWork(task) && call.connection !== connectionCount.value) expectNews(task)
  if (isLed(task) || call.state === 'runs')
    browserWindows.tellOtherWindows({ conversation: task.conversation, msg: call.msg, state })
}

/** The chat windows of this page with the conversations that they show. The one that was used last comes last. */
const windows = shallowReactive(new Set<Readonly<Ref<string>>>())
const windowWith = (id: string) => [...windows].find((shown) => isSameConversation(shown.value, id))
const isShown = (id: string) => !!windowWith(id)
/** The user isn't in another chat beside it. */
const isAttended = (id: string) => isSameConversation([...windows].filter(({ value }) => value).at(-1)?.value ?? '', id)
/** The user is in this chat window now. */
export function enterWindow(shown?: Readonly<Ref<string>>) {
  if (shown && ![...windows].slice(-1).includes(shown) && windows.delete(shown)) windows.add(shown)
}

/** The user's own conversations in which the assistant may call: those he sees, and those where it works. */
function ownConversations() {
  const working = tasks.filter(isAtWork).map(({ conversation }) => conversation)
  return [...new Set([...windows].map(({ value }) => value).concat(working))].filter(isOwnAIConversationId)
}
serveTools(ownConversations)

// One window stands ready before the first piece of an article comes: the others show something else.
watch(
  () => ownConversations().flatMap((id) => [workplace(), ''].map((place): browserWindows.Post => [id, place])),
  // After its reply, the assistant may still go on where it was asked.
  (posts) => browserWindows.standAt(posts, tasks.map(({ conversation }) => conversation).filter(isOwnAIConversationId)),
)

// The page that the assistant opens for its user may belong to another shop or area: task and conversation go on there. The
// side panel, which shows each place its own conversation, must already know that.
watch(
  workplace,
  () => {
    for (const task of tasks) {
      if (!isElsewhere(task) || !callsIn(task, 'runs').some(({ msg }) => opensPage(msg))) continue
      rememberPrompt(task.promptId, workplace())
      takeLead(task.conversation)
      void store.dispatch('im/setAIConversationId', task.conversation)
    }
  },
  { flush: 'sync' },
)

// What another window, or this one after a reload, would need.
const ledTasks = () => tasks.filter((task) => isAtWork(task) && isLed(task))
watch(
  () => ledTasks().map(toKeep),
  (now, before = []) => {
    now.forEach(keepTask)
    for (const { conversation } of before) if (!isWorking(conversation)) forgetTask(conversation)
  },
)
window.addEventListener('pagehide', ({ persisted }) => {
  rememberAsked(ledTasks().map(({ conversation }) => conversation))
  if (!persisted) browserWindows.standAt([], [])
})

/** Whatever can go on now does. It follows every change of a call, of the user's place and of the leading window. */
function goOn() {
  // The old screens are gone, and the new ones aren't there yet.
  if (isSwitchingWorkplace.value) return
  for (const task of tasks) {
    if (hasEnded(task) || !isLed(task)) continue
    const isOwn = isOwnAIConversationId(task.conversation)
    for (const [key, { msg, state }] of task.calls) {
      // The back end carries it out, wherever its user says yes.
      const isForHere = !isElsewhere(task) || (isOwn && isAIConfirmMsg(msg))
      if (state === 'elsewhere') void reply(task, key, '执行它的窗口已关闭，结果未知')
      else if (!isOpen(state)) continue
      else if (!isForHere) void reply(task, key, '用户已切换到其他账号、店铺或区域，没有执行')
      else if (state !== 'asks' && (!opensPage(msg) || isAttended(task.conversation))) void run(task, key)
    }
  }
}
watch(
  () => [isSwitchingWorkplace.value, workplace(), ...[...windows].map(({ value }) => value), ...tasks.map(isLed)],
  () => void nextTick(goOn),
)

/** Answers a call that isn't run. */
function reply(task: Task, key: string, error: string, status: CallState = ToolStatus.cancelled) {
  const { msg } = task.calls.get(key)!
  return isAIConfirmMsg(msg) ? confirm(task, key, false) : send(task, key, { result: null, error }, status)
}

interface Outcome {
  result: unknown
  error: string
}
function tellOutcome({ conversation }: Task, { content }: ChatMsg, outcome: Outcome) {
  const { call_id, tool } = content ?? {}
  return store.$ws.msgHandler({ call_id, tool, conversation_id: conversation, ...outcome }, 3003)
}
function tellDecision({ conversation }: Task, { content }: ChatMsg, approved: boolean) {
  const { confirm_id, arguments: args } = content ?? {}
  return store.$ws.msgHandler({ confirm_id, conversation_id: conversation, approved, arguments: args ?? {} }, 3004)
}
const refusal: Outcome = { result: null, error: '用户拒绝执行客户端工具' }
const tellRefusal = (task: Task, msg: ChatMsg) =>
  isAIConfirmMsg(msg) ? tellDecision(task, msg, false) : tellOutcome(task, msg, refusal)

async function send(task: Task, key: string, outcome: Outcome, status: CallState) {
  const { msg } = task.calls.get(key)!
  change(task, key, 'runs')
  try {
    await tellOutcome(task, msg, outcome)
    change(task, key, status)
  } catch {
    change(task, key, ToolStatus.unsent)
  }
}

async function confirm(task: Task, key: string, approved: boolean) {
  const { msg } = task.calls.get(key)!
  change(task, key, 'runs')
  try {
    await tellDecision(task, msg, approved)
    change(task, key, approved ? 'approved' : 'denied')
  } catch (error) {
    notifyError(describe(error))
    change(task, key, hasEnded(task) ? ToolStatus.cancelled : 'asks')
  }
}

let router: Router | undefined
/** The desktop host refuses so what it finds to lead elsewhere than its text says. */
const isApprovalMissing = /需要用户确认$/

async function run(task: Task, key: string) {
  const { msg, state } = task.calls.get(key)!
  const approved = state === 'allowed'
  if (isAIConfirmMsg(msg)) return confirm(task, key, approved)
  change(task, key, 'runs')
  const { tool = '', call_id } = msg.content ?? {}
  const { conversation, scope } = task
  const call = { tool, call_id, conversation_id: conversation }
  const startedAt = Date.now()
  logEvent('client_tool_start', call)
  let result: unknown = null
  let error = ''
  try {
    const args = { ...toolArguments(msg), ...(approved && { approved }) }
    result = (await runClientTool(tool, { router: router!, conversationId: conversation, task: scope }, args)) ?? null
  } catch (failure) {
    error = describe(failure) || ToolStatus.failed
  }
  const status = error ? 'error' : 'success'
  logEvent('client_tool_end', { ...call, duration_ms: Date.now() - startedAt, status, error })
  if (!approved && !hasEnded(task) && isApprovalMissing.test(error)) return change(task, key, 'asks')
  await send(task, key, { result, error }, error ? ToolStatus.failed : ToolStatus.done)
}

/** The user has answered a request. Where another browser window leads, that one acts on it. */
export function answer(msg: ChatMsg, isAllowed: boolean) {
  const key = requestKey(msg)
  const task = tasks.find(({ calls }) => calls.get(key)?.state === 'asks')
  if (!task || hasEnded(task)) return
  if (!isLed(task)) return browserWindows.tellOtherWindows({ conversation: task.conversation, msg, isAllowed })
  // The reply before the request may be over: the assistant goes on now, unless a cut or an interrupt has ended its question.
  task.state = task.state === 'interrupted' ? 'done' : 'writing'
  if (!isAllowed) return void reply(task, key, refusal.error, ToolStatus.denied)
  change(task, key, 'allowed')
  goOn()
}

browserWindows.hearOtherWindows((news) => {
  const key = requestKey(news.msg)
  const known = tasksOf(news.conversation).find(({ calls }) => calls.has(key))
  if ('isAllowed' in news) return known && isLed(known) && answer(news.msg, news.isAllowed)
  const task = known ?? taskOf(news.conversation) ?? begin(news.conversation, { connection: -1 })
  const state = news.state === 'runs' ? 'elsewhere' : news.state
  if (known) task.calls.set(key, { ...task.calls.get(key)!, state })
  else takeCall(task, news.msg, state)
})

// What was sent during a cut never comes: a text has a gap then, and a reply may be over.
watch([connectionCount, isConnectionLost], () => {
  for (const task of tasks) {
    endWriting(task)
    if (isAtWork(task)) expectNews(task)
  }
})

// A sign-out ends the tasks: the next account gets neither their notices nor their questions.
watch(
  () => store.state.admin.token,
  (token) => {
    if (token) return
    held.clear()
    tasks.filter(isAtWork).forEach((task) => end(task, 'broken'))
  },
)

/**
 * The newest page of a conversation was read over this connection. It tells of a prompt, and of a whole answer, that came
 * while nobody listened here. The prompt may stand further back.
 */
export function catchUp(id: string, page: ChatMsg[], connection: number, hasMoreHistory = false) {
  if (!isAIConversationId(id)) return
  const prompts = page.filter(isPrompt)
  const newest = prompts.at(-1)
  const isStored = ({ promptId }: Task) => prompts.some(({ client_msg_id }) => client_msg_id === promptId)
  let task = taskOf(id)
  if (!isCurrent(task) && (newest || !hasMoreHistory)) {
    const isOnItsWay = task?.state === 'asked' && !isStored(task)
    if (!task || (newest && newest.client_msg_id !== task.promptId && !isOnItsWay))
      task = begin(id, { promptId: newest?.client_msg_id ?? '', prompt: msgText(newest), state: 'done' })
    task.connection = connection
  }
  const last = page[lastIndexOf(page, (msg) => !isAIFrame(msg))]
  const isAnswered = !!last && isWholeAnswer(last)
  const isItsPrompt = newest ? newest.client_msg_id === task?.promptId : task?.state !== 'asked'
  if (task && isAnswered && isItsPrompt && isAtWork(task) && !callsIn(task, 'asks').length) task.state = 'done'
  if (isCurrent(taskOf(id))) release(id)
}

function stateOf(msg: ChatMsg) {
  const key = requestKey(msg)
  return tasks.find((task) => callsOf(task).has(key))?.calls.get(key)?.state
}
export const isAwaitingApproval = (msg: ChatMsg) => stateOf(msg) === 'asks'

/** A request with the status that the page knows of it; any other message as it is. */
export function withControlStatus(msg: ChatMsg): ChatMsg {
  if (!msg.ai_control_frame) return msg
  const isHeld = [...held.values()].flat().some(([, one]) => requestKey(one) === requestKey(msg))
  const state = stateOf(msg) ?? (isHeld ? 'asks' : ToolStatus.past)
  const status = isOver(state) ? state : undefined
  return isAIConfirmMsg(msg) ? { ...msg, confirm_status: status } : { ...msg, client_tool_status: status }
}

/** The user may have asked in one browser window, and answer customers in another. */
const isFocused = ref(document.hasFocus())
for (const type of ['focus', 'blur']) window.addEventListener(type, () => (isFocused.value = type === 'focus'))

/** What waits for the user, who is elsewhere. A page opens only in the window that leads. */
const awaited = computed(() => {
  const requests = tasks.flatMap((task) =>
    !isShown(task.conversation) && (isLed(task) || isFocused.value) ? callsIn(task, 'asks') : [],
  )
  const pages = tasks.flatMap((task) =>
    !isAttended(task.conversation) && isLed(task) ? callsIn(task, 'free', 'allowed') : [],
  )
  return [...requests, ...pages.filter(({ msg }) => opensPage(msg))].at(0)?.msg
})
/** A confirmation comes as a message, which is told like any other for so long (ms). */
const messageNoticeTime = 5000

function tellAwaited(msg: ChatMsg) {
  const conversationId = tasks.find(({ calls }) => calls.has(requestKey(msg)))?.conversation
  return notifyMessage({
    type: 'warning',
    title: 'AI助手在等您',
    text: isAIConfirmMsg(msg) ? String(msg.content?.summary ?? '') : getAIClientToolDisplaySummary(msg),
    lasts: true,
    open() {
      void store.dispatch('settings/changeSetting', { key: 'screenCompanionOptions', value: { conversationId } })
      void nextTick(() => enterWindow(windowWith(conversationId ?? '')))
    },
  })
}
watch(awaited, (msg, _, onCleanup) => {
  if (!msg) return
  let close: ReturnType<typeof tellAwaited>
  const timer = setTimeout(() => (close = tellAwaited(msg)), isAIConfirmMsg(msg) ? messageNoticeTime : 0)
  onCleanup(() => {
    clearTimeout(timer)
    close?.()
  })
})

function listen() {
  for (const task of keptTasks()) {
    const isOwn = askedBeforeReload.includes(task.conversation)
    resume(task, isOwn)
    if (isOwn) takeLead(task.conversation)
  }
  for (const [id, list] of Object.entries(store.state.im.getMsgList))
    for (const entry of list) if (entry) follow(id, readMsg(entry), true)
  tasks.filter(isAtWork).forEach(expectNews)
  store.$ws.on('msg', (event) => {
    if (!event?.msg) return
    const { conversation, record } = readMessage(event)
    if (conversation) follow(conversation, readMsg(record))
  })
}

/** Goes on with what this page or another window knows of the assistant's work, though no chat window is shown yet. */
export function attend(pageRouter: Router) {
  if (!router) listen()
  router = pageRouter
}

/** Tells what a chat window shows, until the returned function is called. */
export function showConversation(shown: Readonly<Ref<string>>, pageRouter: Router) {
  attend(pageRouter)
  windows.add(shown)
  return () => void windows.delete(shown)
}
