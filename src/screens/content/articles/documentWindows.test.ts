// @vitest-environment happy-dom
import fc from 'fast-check'
import { createApp, h, ref } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import type { Article } from '@/api/FileApi'
import { blankArticle } from './articleForm'

vi.mock('@/core/notice')
// Whoever is asked learns that there is another text, and wants his own.
vi.mock('@/core/confirm', () => ({
  confirmBox: async () => !!learnStoredTexts(),
  choiceBox: async () => learnStoredTexts() && 'confirm',
}))
const server = vi.hoisted(() => ({
  documents: new Map<number, Article>(),
  save: async (_: Article): Promise<void> => {},
}))
vi.mock('@/api/FileApi', () => ({
  fetchArticle: async (id: number) => ({ item: { ...server.documents.get(id) } }),
  updateArticle: (article: Article) => server.save(article),
}))
const storedText = (id: number) => server.documents.get(id)!.content
const settled = () => vi.advanceTimersByTimeAsync(1200)

interface Typed {
  text: string
  at: number
}
/** A window of the browser, with what people expect of it. */
interface Window {
  page: Awaited<ReturnType<typeof loadPage>>
  /** It outlives the page. */
  session: Record<string, string>
  /** They tell the others that the window is open. */
  locks: string[]
  onLeaving: (() => void)[]
  /** By document, the text that was typed here and isn't stored. */
  unsaved: Map<number, Typed>
  /** The texts that were shown or told of here. */
  seen: Set<string>
}
let open: Window[] = []
/** The one in which somebody acts. */
let acting: Window
const learnStoredTexts = () => [...server.documents.keys()].every((id) => acting.seen.add(storedText(id)))

Reflect.deleteProperty(globalThis, 'BroadcastChannel')
Object.defineProperty(navigator, 'locks', {
  value: {
    async request(name: string, options: LockOptions | (() => void), run?: (lock: unknown) => unknown) {
      if (!run) return acting.locks.push(name)
      const isFree = !open.some(({ locks }) => locks.includes(name))
      if (!isFree && !(options as LockOptions).ifAvailable) throw new DOMException('', 'TimeoutError')
      return run(isFree || null)
    },
  },
})

async function loadPage(id: number) {
  vi.resetModules()
  sessionStorage.clear()
  for (const [name, text] of Object.entries(acting.session)) sessionStorage.setItem(name, text)
  const { LostAnswer, RequestError } = await import('@/core/request')
  const { useArticleForm } = await import('./useArticleForm')
  const shownId = ref(id)
  let state!: ReturnType<typeof useArticleForm>
  const setup = () => {
    state = useArticleForm({
      id: () => shownId.value,
      groupId: () => 1,
      newCount: () => 0,
      isEdit: () => false,
      editor: ref({ isUploading: () => false, tellLatest() {} }) as never,
      onSaved() {},
    })
    return () => h('div')
  }
  const app = createApp({ setup })
  app.mount(document.createElement('div'))
  await settled()
  return { state, shownId, close: () => app.unmount(), LostAnswer, RequestError }
}

function leavePage({ page, onLeaving }: Window) {
  for (const listener of onLeaving.splice(0)) listener()
  Object.assign(acting, { session: { ...sessionStorage }, locks: [] })
  page.close()
}

interface Act {
  what: string
  /** In which window. */
  where: number
  isOther: boolean
}

/** One person in up to two windows, on two documents in which a colleague writes, too. */
async function play(story: Act[]) {
  localStorage.clear()
  for (const id of [5, 6])
    server.documents.set(id, { ...blankArticle(1), id, title: 'title', publish_at: 1, content: `<p>${id}</p>` })
  const titles = new Map([5, 6].map((id) => [id, 'title']))
  const replacedUnseen: string[] = []
  /** What closed windows have left. */
  let left: { id: number; typed: Typed; seen: Set<string> }[] = []

  /** Found stored, a text is none of its own any more, though no answer came. */
  function forgetStored(id: number) {
    if (acting.unsaved.get(id)?.text === storedText(id)) acting.unsaved.delete(id)
  }
  /** Who opens a document finds his text there, or else the latest that a closed window has left. */
  function find(id: number) {
    const { unsaved, seen } = acting
    const [found] = left.filter((one) => one.id === id).sort((one, other) => other.typed.at - one.typed.at)
    if (found && !unsaved.has(id)) {
      left = left.filter((one) => one !== found)
      unsaved.set(id, found.typed)
      found.seen.forEach((text) => seen.add(text))
    }
    forgetStored(id)
  }
  async function load(id: number) {
    acting.page = await loadPage(id)
    find(id)
  }
  async function openWindow(id: number) {
    const blank = { session: {}, locks: [], onLeaving: [], unsaved: new Map(), seen: new Set<string>() }
    acting = blank as Partial<Window> as Window
    open.push(acting)
    await load(id)
  }
  async function save(ending: 'saved' | 'refused' | 'lost' | 'stored without an answer' | 'left') {
    const { state, shownId, LostAnswer, RequestError } = acting.page
    // A text that is sent again when the page goes is found there. What closed windows have left comes at the next opening.
    if (ending !== 'left') forgetStored(shownId.value)
    server.save = async (article) => {
      const replaced = storedText(article.id!)
      if (replaced !== article.content && !acting.seen.has(replaced)) replacedUnseen.push(replaced)
      if (ending === 'refused') throw new RequestError('refused')
      if (ending !== 'lost') server.documents.set(article.id!, article)
      if (ending === 'left') await new Promise(() => {})
      if (ending !== 'saved') throw new LostAnswer('')
    }
    const saving = state.save().catch(() => {})
    await (ending === 'left' ? settled() : saving)
  }

  /** Returns whether the document was read, and so shows the stored text of now where none was typed. */
  async function act({ what, isOther }: Act, at: number) {
    const { state, shownId } = acting.page
    const { unsaved } = acting
    const id = shownId.value
    const otherId = 11 - id
    function type() {
      const text = `<p>${id} ${at}</p>`
      state.form.value.content = text
      unsaved.set(id, { text, at })
    }
    if (what === 'type') type()
    else if (what === 'colleague') {
      if (isOther) titles.set(id, `title ${at}`)
      const content = isOther ? storedText(id) : `<p>${id} by a colleague ${at}</p>`
      server.documents.set(id, { ...server.documents.get(id)!, title: titles.get(id)!, content })
    } else if (what === 'look') {
      shownId.value = otherId
      await settled()
      find(otherId)
      return true
    } else if (what === 'saved') {
      await save(what)
      unsaved.delete(id)
      return true
    } else if (what === 'refused' || what === 'lost' || what === 'stored without an answer') {
      await save(what)
      return true
    } else if (what === 'give up' && state.draft.value) {
      await state.discardDraft()
      unsaved.delete(id)
      find(id)
      return true
    } else if (what === 'reload' || what === 'reload during a save') {
      if (what !== 'reload') {
        await save('left')
        acting.seen.add(state.form.value.content)
        if (isOther) type()
      }
      leavePage(acting)
      await load(id)
      return true
    } else if (what === 'close') {
      leavePage(acting)
      open = open.filter((one) => one !== acting)
      for (const [id, typed] of unsaved) left.push({ id, typed, seen: acting.seen })
      if (!open.length) await openWindow(id)
    } else if (what === 'open' && open.length < 2) await openWindow(isOther ? otherId : id)
  }

  open = []
  await openWindow(5)
  acting.seen.add('<p>5</p>')
  for (const [at, one] of story.entries()) {
    acting = open[one.where % open.length]!
    const isRead = await act(one, at)
    await settled()
    const told = story.slice(0, at + 1).map(({ what, where, isOther }) => `${what} ${where}${isOther ? ' other' : ''}`)
    const { state, shownId } = acting.page
    const shown = state.form.value.content
    const typed = acting.unsaved.get(shownId.value)?.text
    if (typed || isRead) expect(shown, told.join(', ')).toBe(typed ?? storedText(shownId.value))
    acting.seen.add(shown)
    expect(replacedUnseen, told.join(', ')).toEqual([])
    for (const [id, title] of titles) expect(server.documents.get(id)!.title, told.join(', ')).toBe(title)
  }
  for (acting of open) leavePage(acting)
}

beforeEach(() => {
  vi.useFakeTimers()
  const listen = (event: string, listener: () => void) => event === 'pagehide' && acting.onLeaving.push(listener)
  vi.spyOn(globalThis, 'addEventListener').mockImplementation(listen as never)
  return () => {
    vi.useRealTimers()
    vi.restoreAllMocks()
  }
})

it('in several windows no text is lost, and none replaces one that nobody has seen there', async () => {
  const often = ['type', 'type', 'look', 'saved', 'colleague', 'reload']
  const rarely = ['refused', 'lost', 'stored without an answer', 'reload during a save', 'give up', 'close', 'open']
  const act = fc.record({ what: fc.constantFrom(...often, ...rarely), where: fc.nat(1), isOther: fc.boolean() })
  const story = fc.array(act, { minLength: 10, maxLength: 20 })
  await fc.assert(fc.asyncProperty(story, play), { seed: 1, numRuns: 60 })
})
