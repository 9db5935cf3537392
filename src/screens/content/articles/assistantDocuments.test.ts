// @vitest-environment happy-dom
import fc from 'fast-check'
import { createApp, h, nextTick, ref, type App } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Article } from '@/api/FileApi'
import { RequestError } from '@/core/request'

// There is one window, which is loaded anew now and then.
vi.hoisted(() => {
  Reflect.deleteProperty(globalThis, 'BroadcastChannel')
  const request = async (_name: string, options: LockOptions, hold?: (lock: unknown) => unknown) => hold?.(options)
  Object.defineProperty(navigator, 'locks', { value: { request } })
})
vi.mock('@/core/notice')
vi.mock('@/core/confirm', () => ({ confirmBox: async () => true, choiceBox: async () => 'confirm' }))
vi.mock('@/screens/messaging/tools/clientTools', () => ({
  async runClientTool(tool: string, { task }: { task: never }, args: { action: string }) {
    const { getAIPageContext, leaveDocument, runPageAction } = pageActions
    if (tool === 'run_page_action') return runPageAction(args.action, {}, task)
    beginNew()
    await nextTick()
    leaveDocument(task)
    return getAIPageContext(undefined, task)
  },
}))
const server = vi.hoisted(() => ({ documents: new Map<number, Partial<Article>>(), answering: Promise.resolve() }))
vi.mock('@/api/FileApi', () => ({
  fetchArticle: async (id: number) => ({ item: { ...server.documents.get(id) } }),
  async updateArticle(article: Article) {
    await server.answering
    server.documents.set(article.id!, article)
  },
  async createArticle(article: Article) {
    await server.answering
    const id = 10 + server.documents.size
    server.documents.set(id, { ...article, id })
    return { item: { ...article, id } }
  },
}))

let pageActions: typeof import('@/components/chat/pageActions')
let beginNew = () => {}

const conversation = 'si_0:0:1_1:0:1'
const prompts: object[] = []
vi.mock('@/api/ImApi', () => ({
  pullImMessagesBySeq: async () => ({ msgs: { [conversation]: { is_end: true, msgs: prompts.slice(-1) } } }),
}))
const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
const settled = () => vi.advanceTimersByTimeAsync(1200)
const listeners: Parameters<typeof window.removeEventListener>[] = []
let frames = 0

/** A page with the chat beside one editor, as the knowledge base has it. */
async function loadPage(id?: number) {
  vi.resetModules()
  const { store } = await import('@/store')
  Object.assign(store.state.app, { source: 'SYS' })
  store.state.admin.id = 1
  const answers: { result: unknown; error: string }[] = []
  const msgHandler = async (answer: never, type: number) => type === 3003 && answers.push(answer)
  store.$ws = { on() {}, msgHandler } as never
  const tasks = await import('@/screens/messaging/assistant/tasks')
  pageActions = await import('@/components/chat/pageActions')
  const { useArticleForm } = await import('./useArticleForm')
  const { useArticleActions } = await import('./useArticleActions')
  const [shownId, newCount] = [ref(id), ref(0)]
  let state!: ReturnType<typeof useArticleForm>
  const setup = () => {
    state = useArticleForm({
      id: () => shownId.value,
      groupId: () => 1,
      newCount: () => newCount.value,
      isEdit: () => false,
      editor: ref({ isUploading: () => false, tellLatest() {}, getEditor() {} }) as never,
      onSaved: (article, isShown) => isShown && (shownId.value = article.id ?? shownId.value),
    })
    useArticleActions(state)
    return () => h('div')
  }
  let app: App
  function open() {
    app = createApp({ setup })
    app.mount(document.createElement('div'))
  }
  open()
  tasks.showConversation(ref(conversation), router)
  await settled()
  function say(content: object) {
    const msg = { client_msg_id: `frame${++frames}`, send_id: '0:0:1', send_time: 1, session_type: 1 }
    tasks.follow(conversation, { ...msg, content_type: 10602, content } as never)
  }
  return {
    state: () => state,
    shownId,
    newCount,
    tasks,
    say,
    answers,
    open,
    close: () => app.unmount(),
    leave() {
      window.dispatchEvent(new Event('pagehide'))
      app.unmount()
      for (const one of listeners.splice(0)) window.removeEventListener(...one)
    },
  }
}

interface Text {
  text: string
  by: 'person' | 'task'
  task?: object
  /** What the assistant came upon there when it was to write something else. */
  found?: Text
}

/** A document as its people know it: what is stored, and what was typed or written and isn't saved. */
interface Paper {
  id?: number
  unsaved?: Text
  /** When it was opened last. One that was given up is found only with a new text. */
  opened: number
}

async function play(story: string[]) {
  localStorage.clear()
  sessionStorage.clear()
  server.documents.clear()
  server.answering = Promise.resolve()
  server.documents.set(5, { id: 5, title: '5', content: '<p>5</p>', group_id: 1 })
  const stored = new Map([[5, '<p>5</p>']])
  const papers: Paper[] = [{ id: 5, opened: 0 }]
  let [shown, time] = [papers[0]!, 0]
  let task: { paper: Paper; isAsking: boolean; isOpening?: boolean } | undefined
  let page = await loadPage(5)
  let told = ''

  const textOf = ({ id, unsaved }: Paper) => unsaved?.text ?? stored.get(id ?? 0) ?? ''
  const type = (paper: Paper, text: string) => void (paper.unsaved = { ...paper.unsaved, text, by: 'person' })
  function fill({ paper, isOpening }: NonNullable<typeof task>, text: string) {
    const former = paper.unsaved
    const found = former?.task === task ? former?.found : isOpening && !paper.id ? former : undefined
    paper.unsaved = { text, by: 'task', task, found }
  }
  function save(paper: Paper) {
    if (!paper.unsaved) return
    paper.id ??= 10 + stored.size
    stored.set(paper.id, paper.unsaved.text)
    const { found } = paper.unsaved
    if (found) papers.push({ unsaved: found, opened: -++time })
    paper.unsaved = undefined
  }
  /** The new document that was opened last waits for whoever begins one. */
  function newPaper(besides?: Paper) {
    const waiting = papers.filter((one) => !one.id && (one.unsaved || one.opened) && one !== besides)
    const [last = { opened: 0 }] = waiting.sort(
      (a, b) => Number(!!b.unsaved) - Number(!!a.unsaved) || b.opened - a.opened,
    )
    if (!papers.includes(last)) papers.push(last)
    last.opened = ++time
    return last
  }
  async function write(text: string, meanwhile: () => Promise<unknown> = settled) {
    page.say({ type: 'article_draft_start', payload: { title: text } })
    await meanwhile()
    page.say({ type: 'article_draft_delta', content: text })
    page.say({ type: 'article_draft_done' })
    await settled()
  }
  beginNew = () => {
    page.shownId.value = undefined
    page.newCount.value++
  }
  async function begin() {
    beginNew()
    await settled()
  }

  /** The editor is closed, and the assistant goes on. */
  async function meanwhile() {
    if (!task) return
    const text = `<p>unseen ${++time}</p>`
    await write(text)
    fill(task, text)
  }

  async function act(what: string, at: number) {
    told = story.slice(0, at + 1).join(', ')
    const text = `<p>${what} ${at}</p>`
    const { form } = page.state()
    if (what === 'type') {
      Object.assign(form.value, { title: text, content: text })
      type(shown, text)
    } else if (what === 'retitle' && shown.unsaved) {
      form.value.title = text
      type(shown, shown.unsaved.text)
    } else if (what === 'type and undo') {
      const { title, content } = form.value
      Object.assign(form.value, { title: text, content: text })
      await settled()
      Object.assign(form.value, { title, content })
    } else if (what === 'take back' && shown.unsaved?.by === 'person') {
      Object.assign(form.value, { title: '', content: '', ...server.documents.get(shown.id ?? 0) })
      shown.unsaved = undefined
    } else if (what === 'new') {
      await begin()
      if (shown.id || !shown.unsaved) shown = newPaper()
    } else if (what === 'open' && task && !task.isAsking) {
      page.say({ type: 'client_tool_request', call_id: `call${++frames}`, tool: 'navigate_app_route', arguments: {} })
      await settled()
      if (shown.id || !shown.unsaved) shown = newPaper()
      Object.assign(task, { paper: shown, isOpening: true })
    } else if (what === 'look') {
      page.shownId.value = 5
      shown = papers[0]!
    } else if (what === 'ask') {
      const client_msg_id = `prompt${++frames}`
      prompts.push({ client_msg_id, send_id: '1:0:1', send_time: 1, content_type: 101, content: '{"content":"写"}' })
      page.tasks.ask(conversation, '写', client_msg_id)
      task = { paper: shown, isAsking: false }
    } else if (what === 'write' && task) {
      await write(text)
      fill(task, text)
    } else if (what === 'sum up' && task?.paper.unsaved) {
      page.say({ type: 'article_set_fields', payload: { abstract: text } })
    } else if (what === 'new during a text' && task) {
      const isWritten = shown === task.paper
      await write(text, async () => {
        await settled()
        await begin()
      })
      fill(task, text)
      if (isWritten || shown.id || !shown.unsaved) shown = newPaper(isWritten ? task.paper : undefined)
    } else if (what === 'request' && task && !task.isAsking) {
      const tool = { tool: 'run_page_action', arguments: { action: 'article.submit' } }
      page.say({ type: 'client_tool_request', call_id: `call${++frames}`, ...tool })
      task.isAsking = true
    } else if (what === 'yes' && task?.isAsking) {
      const { paper } = task
      const isRight = paper.unsaved ? paper === shown || paper.unsaved.by === 'task' : !!paper.id
      page.answers.length = 0
      page.tasks.answer(page.tasks.waitingRequest(conversation)!, true)
      await settled()
      expect(page.answers, told).toMatchObject([{ error: isRight ? '' : expect.stringMatching(/./) }])
      if (isRight) save(paper)
      task.isAsking = false
    } else if (what === 'save' && shown.unsaved) {
      await page.state().save()
      save(shown)
    } else if ((what === 'save slowly' || what === 'refused') && shown.unsaved) {
      let answer = () => {}
      const isRefused = what === 'refused'
      server.answering = new Promise((resolve, reject) => {
        answer = () => (isRefused ? reject(new RequestError('busy')) : resolve())
      })
      const saving = page
        .state()
        .save()
        .catch(() => {})
      await settled()
      await begin()
      const saved = shown
      shown = newPaper(saved)
      if (shown.unsaved?.by !== 'task') {
        Object.assign(page.state().form.value, { title: text, content: text })
        type(shown, text)
      }
      await settled()
      answer()
      await saving
      server.answering = Promise.resolve()
      if (!isRefused) save(saved)
    } else if (what === 'give up' && shown.unsaved) {
      while (page.state().draft.value) await page.state().discardDraft()
      Object.assign(shown, { unsaved: undefined, opened: 0 })
      if (!shown.id) papers.push((shown = { opened: ++time }))
    } else if (what === 'leave') {
      page.close()
      await settled()
      await meanwhile()
      page.open()
      if (!shown.id) shown = newPaper()
    } else if (what === 'reload') {
      page.leave()
      page = await loadPage(page.shownId.value)
      if (!shown.id) shown = newPaper()
    }
    await settled()
    expect(page.state().form.value.content, told).toBe(textOf(shown))
    expect(new Map([...server.documents].map(([id, { content }]) => [id, content])), told).toEqual(stored)
  }
  try {
    for (const [at, what] of story.entries()) await act(what, at)
  } finally {
    page.leave()
  }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'info').mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const listen = window.addEventListener.bind(window)
  vi.spyOn(window, 'addEventListener').mockImplementation((...listener: Parameters<typeof listen>) => {
    listeners.push(listener as never)
    listen(...listener)
  })
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

it('the assistant writes and saves the document that it was asked in, and never another one', async () => {
  const often = ['type', 'new', 'write', 'request', 'yes', 'yes', 'open']
  const rarely = [
    'look',
    'ask',
    'save',
    'save slowly',
    'refused',
    'new during a text',
    'give up',
    'take back',
    'retitle',
    'type and undo',
    'sum up',
    'leave',
    'reload',
  ]
  const story = fc.array(fc.constantFrom(...often, ...rarely), { maxLength: 14 })
  await fc.assert(
    fc.asyncProperty(story, (acts) => play(['new', 'ask', ...acts])),
    {
      seed: 7,
      numRuns: 150,
      examples: [
        [['type', 'open', 'write', 'request', 'yes', 'new']],
        [['write', 'type and undo', 'look', 'request', 'yes']],
      ],
    },
  )
})
