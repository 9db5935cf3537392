// @vitest-environment happy-dom
import fc from 'fast-check'
import { nextTick, ref } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { pullImMessagesBySeq } from '@/api/ImApi'
import { currentAIConversationId } from '@/components/chat/ownParty'
import { registerAIProvider, shownDocument, type DocumentProvider } from '@/components/chat/pageActions'
import { connectionCount } from '@/core/connection'
import { sleep } from '@/core/tools'
import { store } from '@/store'
import { normalizeMsgContent, type ChatMsg } from '../conversation/messages'
import { runClientTool } from '../tools/clientTools'
import * as tasks from './tasks'

// Tests run side by side, and would hear each other.
vi.hoisted(() => {
  // Hoisted code runs before the imports, so the modules already find no BroadcastChannel when
  // they load.
  Reflect.deleteProperty(globalThis, 'BroadcastChannel')
  // There is no other window that could hold one.
  const request = async (_name: string, _options: unknown, hold?: () => unknown) => hold?.()
  // A lock is granted at once, so this window can lead for the conversations it stands for.
  Object.defineProperty(navigator, 'locks', { value: { request } })
})
vi.mock('@/api/ImApi', async (original) => ({ ...(await original<object>()), pullImMessagesBySeq: vi.fn() }))
vi.mock('../tools/clientTools', () => ({ runClientTool: vi.fn() }))
vi.mock('@/core/notice')

const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
const home = 7
const customer = 'si_3:7:0_4:0:9'
/**
 * The tasks live in the module and outlast a test. Each desk takes the next number for its
 * conversation, so that it doesn't meet the tasks of a former one.
 */
let stories = 0

/** A document as a screen offers it: what the assistant has written there, and whether that is all. */
function paper() {
  // The old text stays until a start action clears it, so finding it at the end means that nothing
  // was written here.
  const state = { text: '旧', isWhole: true }
  const provider: DocumentProvider = {
    id: 'paper',
    // Breaking off leaves isWhole as it is. Only the done action makes a text whole again, which
    // lets the final check tell a broken text from a finished one.
    endWriting: () => {},
    actions: {
      'article.stream_draft_start': () => void Object.assign(state, { text: '', isWhole: false }),
      'article.stream_draft_delta': ({ content }) => void (state.text += String(content)),
      'article.stream_draft_done': () => void (state.isWhole = true),
    },
  }
  return { state, provider }
}

type Step = { type: string; tool?: string; content?: string } | 'end'
/**
 * Nine steps, 0 to 8: two calls, the start at 2, the pieces at 3 to 5, the end of the text at 6, a
 * command at 7 and the end of the reply. The counter in the desk is an index into this list.
 */
const script: Step[] = [
  { type: 'client_tool_request', tool: 'navigate_app_route' },
  { type: 'client_tool_request', tool: 'get_page_context' },
  { type: 'article_draft_start' },
  ...['甲', '乙', '丙'].map((content) => ({ type: 'article_draft_delta', content })),
  { type: 'article_draft_done' },
  { type: 'client_tool_request', tool: 'Bash' },
  'end',
]

type Listener = (event: { msg: object; conversation: string }) => void
/** The page listens once, whatever comes later. */
let push: Listener = () => {}

/**
 * A desk with one window, the assistant behind it, and what happens there. Its user may also ask from another device. The
 * back end names the conversation with its own prefix.
 */
function openDesk(prefix = 'n_') {
  const parties = `0:0:${++stories}_2:${home}:1`
  const conversation = `si_${parties}`
  // The desk asks under the prefix "si_", while messages arrive under the given one. Both must
  // lead to the same task.
  const hear = (msg: object) => push({ msg, conversation: prefix + parties })
  const shown = ref(conversation)
  const [mine, other] = [paper(), paper()]
  const answers = new Map<string, number>()
  const asked = new Map<string, string>()
  const allowed = new Set<string>()
  const faults: string[] = []
  // The counter starts behind the last step, so the assistant says nothing before a prompt.
  let [at, frames, prompts, commands] = [script.length, 0, 0, 0]
  let waitsFor = ''
  let isCut = false
  let hasGap = false
  let askedAt = home
  let isAskedElsewhere = false
  const stored: object[] = []
  const prompt = (client_msg_id: string) => {
    const from = { client_msg_id, send_id: `2:${home}:1`, send_time: 1, session_type: 1 }
    return { ...from, content_type: 101, content: '{"content":"写一篇文章"}' }
  }
  // The stored page holds prompts only, those of the other device included. After a cut, this is
  // how the page learns which prompt is the newest.
  vi.mocked(pullImMessagesBySeq).mockImplementation(async () => ({
    msgs: { [conversation]: { is_end: true, msgs: stored as never } },
  }))

  store.$ws = {
    on: (_: string, listener: Listener) => void (push = listener),
    async msgHandler({ call_id, error }: { call_id?: string; error?: string } = {}, types: number) {
      if (types !== 3003 || !call_id) return
      // A "no" does no harm where the assistant has just given its own call up.
      const isLateNo = !!error && call_id.startsWith(conversation)
      // An answer counts as a fault if the call is not one of this desk's open questions. That
      // catches calls meant for the other device, whose ids are never entered in asked.
      if (!asked.has(call_id) && !isLateNo) faults.push('a call was answered that nobody waits for here')
      answers.set(call_id, (answers.get(call_id) ?? 0) + 1)
      // The answer lets the assistant take its next step.
      if (waitsFor === call_id) waitsFor = ''
    },
  } as never
  vi.mocked(runClientTool).mockImplementation(async (tool, { conversationId }) => {
    // Tasks of former desks may still have something to run. It isn't this desk's concern.
    if (conversationId !== conversation) return
    if (store.state.merchant.merchantId !== askedAt) faults.push(`${tool} ran in another shop`)
    if (tool === 'navigate_app_route' && shown.value !== conversation) faults.push('a page opened over a customer')
    // Each approved call id pays for one command. Without any yes, the first command counts 1
    // against 0 and is a fault.
    if (tool === 'Bash' && ++commands > allowed.size) faults.push('a command ran without a yes')
  })

  const say = (content_type: number, content: object) => {
    const msg = { client_msg_id: `${conversation}${++frames}`, send_id: '0:0:1', send_time: 1, session_type: 1 }
    hear({ ...msg, content_type, content: JSON.stringify(content) })
  }
  // Five milliseconds of fake time let short timers and promises finish, and the tick after them
  // lets watchers act.
  async function settle() {
    await vi.advanceTimersByTimeAsync(5)
    await nextTick()
  }
  const stopWindow = tasks.showConversation(shown, router)
  const desk = {
    conversation,
    faults,
    ask() {
      // The own document has to be on show before the prompt goes out, because the task takes the
      // shown document as its own at that moment.
      registerAIProvider(mine.provider)
      const id = `prompt${conversation}${++prompts}`
      tasks.ask(conversation, '写一篇文章', id)
      stored.push(prompt(id))
      ;[at, waitsFor, askedAt, isAskedElsewhere] = [0, '', store.state.merchant.merchantId, false]
    },
    askElsewhere() {
      const sent = prompt(`elsewhere${conversation}${stored.length}`)
      // During a cut the prompt is stored but not heard, so only reading the newest page can tell
      // of it.
      stored.push(sent)
      if (!isCut) hear(sent)
      ;[at, waitsFor, isAskedElsewhere] = [0, '', true]
    },
    /** The assistant goes on by one step, unless it waits for an answer. */
    next() {
      const step = waitsFor ? undefined : script[at]
      if (!step) return
      at++
      if (isAskedElsewhere) {
        if (isCut) return
        // Every piece for the other device reads '别'. If that turns up in this desk's document,
        // the text went to the wrong place.
        const content = { ...(step === 'end' ? {} : step), ...(step !== 'end' && step.content && { content: '别' }) }
        return step === 'end'
          ? say(106, { content: '好了' })
          : say(10602, { ...content, call_id: `elsewhere${frames}` })
      }
      if (isCut) {
        // A lost piece of the article leaves a gap and the assistant goes on. A lost call ends the
        // script, since its answer would never come.
        if (step !== 'end' && step.type !== 'client_tool_request') hasGap = true
        // Nobody has heard the question, so nothing comes any more.
        else at = script.length
        return
      }
      if (step === 'end') return say(106, { content: '好了' })
      // A start that is heard begins the text anew, so an earlier gap no longer matters.
      if (step.type === 'article_draft_start') hasGap = false
      const call_id = `${conversation}call${frames}`
      // The call is noted before its frame goes out, so that an answer finds somebody waiting for
      // it.
      if (step.tool) asked.set((waitsFor = call_id), step.tool)
      say(10602, { ...step, call_id })
      // The end of the text before it may come late.
      if (step.tool) say(10601, { content: '。' })
    },
    /** The assistant has waited long enough. During a cut, nobody hears that it goes on. */
    giveUp() {
      if (!waitsFor) return
      at = script.length
      // The page can't know that the assistant has given up, so it still owes an answer; waitsFor
      // stays set to check that.
      if (isCut) return
      // New text withdraws only questions older than two seconds, because younger ones may just
      // have overtaken the end of their text. The clock jumps five minutes ahead to make this
      // question old enough.
      vi.setSystemTime(Date.now() + 300_000)
      // From here on only a "no" to this call is accepted; a result would be a fault.
      asked.delete(waitsFor)
      waitsFor = ''
      say(10601, { content: '这一步没有完成' })
      say(106, { content: '这一步没有完成' })
      if (tasks.waitingRequest(conversation)) faults.push('a question outlived its assistant')
    },
    show: (what: string) => void (shown.value = what),
    look: (where: 'mine' | 'other') => registerAIProvider((where === 'mine' ? mine : other).provider),
    cut: () => void (isCut = true),
    connect() {
      // From 4 to 7, the first piece is out and the command has not come yet. A cut within that
      // stretch may cost the text something, so the final check no longer demands all of it.
      if (isCut && at > 3 && at < 8) hasGap = true
      // The new count makes what the tasks know out of date: calls and pieces are held until the
      // newest page has been read.
      if (isCut) connectionCount.value++
      isCut = false
    },
    enter: (shop: number) => void (store.state.merchant.merchantId = shop),
    answer(isAllowed: boolean) {
      const waiting = tasks.waitingRequest(conversation)
      if (!waiting) return
      // The yes is noted first, because answering starts the command at once, before the call
      // below returns.
      if (isAllowed) allowed.add(String(waiting.content?.call_id))
      void tasks.answer(waiting, isAllowed)
    },
    settle,
    /** Everybody is back at his place, and the assistant comes to its end. */
    async finish() {
      desk.connect()
      // The shop where the prompt was asked, which need not be the first one. Elsewhere its calls
      // would be refused.
      desk.enter(askedAt)
      desk.show(conversation)
      // Nine steps get ten rounds, so that what the last step leaves open is still settled and
      // answered. Each round answers before it goes on, as a step does nothing while a call waits.
      for (let steps = 0; steps <= script.length; steps++) {
        await settle()
        desk.answer(true)
        await settle()
        desk.next()
      }
      // A minute is longer than the 30 seconds of silence after which a task is given up. Whatever
      // still seems at work then would stay so.
      await vi.advanceTimersByTimeAsync(60_000)
      // The list of windows belongs to the module too, so this one must leave before the next desk
      // opens.
      stopWindow()
      const unanswered = waitsFor ? [`${asked.get(waitsFor)} was never answered`] : []
      const twice = [...answers].filter(([, count]) => count > 1).map(([id]) => `${asked.get(id)} was answered twice`)
      if (tasks.isWorking(conversation)) faults.push('it seems to work for ever')
      if (other.state.text !== '旧') faults.push('another document was written')
      if (mine.state.text.includes('别')) faults.push("another device's text was written here")
      // A text that was broken off may stay incomplete, but it must not be marked as whole. The
      // check applies only where no piece was lost and the script has come to its end.
      if (
        !hasGap &&
        prompts &&
        at === script.length &&
        mine.state.isWhole &&
        !['甲乙丙', '旧'].includes(mine.state.text)
      )
        faults.push(`"${mine.state.text}" passes for a whole text`)
      return { faults: [...faults, ...unanswered, ...twice], text: mine.state.text, hasGap }
    },
  }
  return desk
}
type Desk = ReturnType<typeof openDesk>

const happenings: Record<string, (desk: Desk) => unknown> = {
  'a prompt': (desk) => desk.ask(),
  'a prompt from another device': (desk) => desk.askElsewhere(),
  'a step': (desk) => desk.next(),
  'two steps': async (desk) => {
    // The time between the two steps lets a call be answered; otherwise the second step would do
    // nothing.
    desk.next()
    await desk.settle()
    desk.next()
  },
  "a customer's chat": (desk) => desk.show(customer),
  'the assistant': (desk) => desk.show(desk.conversation),
  'a closed panel': (desk) => desk.show(''),
  'another document': (desk) => desk.look('other'),
  'its document': (desk) => desk.look('mine'),
  'a cut': (desk) => desk.cut(),
  'a connection': (desk) => desk.connect(),
  'another shop': (desk) => desk.enter(home + 1),
  'its shop': (desk) => desk.enter(home),
  'a yes': (desk) => desk.answer(true),
  'a no': (desk) => desk.answer(false),
  'a wait that is too long': (desk) => desk.giveUp(),
}

beforeEach(() => {
  // The waits of the task code, up to 30 seconds, pass at once this way.
  vi.useFakeTimers()
  vi.spyOn(console, 'info').mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  Object.assign(store.state.app, { source: 'AGENT' })
  Object.assign(store.state.admin, { id: 1 })
  store.state.merchant.merchantId = home
})
afterEach(() => {
  vi.useRealTimers()
})

async function play(story: string[], prefix?: string) {
  const desk = openDesk(prefix)
  for (const happening of story) {
    await happenings[happening]!(desk)
    await desk.settle()
  }
  return desk.finish()
}

it('an article arrives whole while customers are answered and another document is read', async () => {
  const steps = ['a step', 'a step', 'a step']
  // The three pieces come while a customer's chat and another document are shown. With the panel
  // closed, the text ends and the command comes; the last step does nothing, since the command
  // waits for the yes that finish gives.
  const away = ["a customer's chat", 'another document', ...steps, 'a closed panel', ...steps]
  expect(await play(['a prompt', ...steps, ...away])).toEqual({ faults: [], text: '甲乙丙', hasGap: false })
})

it('a call answered after a cut, when the assistant has given it up, leaves nothing at work for ever', async () => {
  const desk = openDesk()
  desk.ask()
  desk.show(customer)
  desk.next()
  desk.cut()
  desk.connect()
  await vi.advanceTimersByTimeAsync(60_000)
  // The call would open a page, so it waits until the user is back in this chat. As long as it
  // waits, silence doesn't end the task.
  expect(tasks.isWorking(desk.conversation)).toBe(true)
  desk.show(desk.conversation)
  // Now the call runs and is answered over another connection than the one it came by. That starts
  // the 30 seconds of silence, and nothing more is heard.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(tasks.isWorking(desk.conversation)).toBe(false)
})

it('a text that is stopped while its document is still being read does not begin afterwards', async () => {
  const desk = openDesk()
  const events: string[] = []
  desk.ask()
  const { actions, ...provider } = shownDocument()!
  // The task keeps its document in its scope, so a slow one can be put in its place after the
  // prompt.
  tasks.taskOf(desk.conversation)!.scope.document = {
    ...provider,
    actions: {
      ...actions,
      async 'article.stream_draft_start'() {
        await sleep(1000)
        events.push('begins')
      },
    },
    endWriting: () => void events.push('ends'),
  }
  // Two calls and the start of the text. The start is still sleeping when the task is stopped.
  for (let steps = 0; steps < 3; steps++) {
    desk.next()
    await desk.settle()
  }
  tasks.stop(desk.conversation)
  await vi.advanceTimersByTimeAsync(2000)
  // The end waits for the pieces before it. Were it to come first, the start would open the text
  // again after a second, and nobody would close it.
  expect(events).toEqual(['begins', 'ends'])
})

it('calls that come with a page of another shop run on that page, and their conversation goes on there', async () => {
  store.state.app.source = 'MERCHANT'
  const { conversation, ask } = openDesk()
  const shown: string[] = []
  const errors: unknown[] = []
  const msgHandler = async ({ error }: { error?: string }, types: number) => types === 3003 && errors.push(error)
  // Replaces the desk's own handler, so only the errors are collected here and none of the desk's
  // counts apply.
  store.$ws = { ...store.$ws, msgHandler } as never
  vi.mocked(runClientTool).mockImplementation(async (tool) => {
    if (tool !== 'navigate_app_route') return
    await sleep(10)
    // The shop changes while the call is still running. The conversation is carried over
    // synchronously, so the next line already reads it in the new shop.
    store.state.merchant.merchantId = home + 1
    shown.push(currentAIConversationId())
    await sleep(10)
  })
  ask()
  for (const tool of ['navigate_app_route', 'get_page_context', 'get_system_context']) {
    const content = { type: 'client_tool_request', tool, call_id: `${conversation}${tool}` }
    const frame = { client_msg_id: tool, send_id: '0:0:1', send_time: 1, session_type: 1, content_type: 10602, content }
    tasks.follow(conversation, normalizeMsgContent(frame) as ChatMsg)
    // The shop changes after 10 ms and the opening call ends after 20. The second call therefore
    // arrives at 12 ms, between the two.
    await vi.advanceTimersByTimeAsync(12)
  }
  await vi.advanceTimersByTimeAsync(100)
  // An empty error means that the call ran. None was refused because the user had gone to another
  // shop.
  expect(errors).toEqual(['', '', ''])
  // No call is opening a page this time, so the conversation doesn't come along, and shop 9 shows
  // its own.
  store.state.merchant.merchantId = home + 2
  shown.push(currentAIConversationId())
  expect(shown).toEqual([conversation, expect.stringMatching(/_2:9:1$/)])
})

it('whatever happens at the desk, each call is answered once, in its place', async () => {
  // The names of all happenings plus three repeats make 19 choices. A single step stands among
  // them three times and a double one twice, so that the script gets further between disturbances.
  const story = fc.array(fc.constantFrom(...Object.keys(happenings), 'a step', 'a step', 'two steps'), {
    maxLength: 25,
    size: 'max',
  })
  await fc.assert(
    fc.asyncProperty(story, fc.constantFrom('si_', 'n_', ''), async (happened, prefix) => {
      // Each story begins with a prompt. Text and gap depend on the story, so only the faults are
      // compared.
      expect((await play(['a prompt', ...happened], prefix)).faults).toEqual([])
    }),
    { seed: 61, numRuns: 150 },
  )
})
