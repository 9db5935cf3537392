// @vitest-environment happy-dom
import fc from 'fast-check'
import { createApp, h, ref } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import type { Article } from '@/api/FileApi'
import { ownDraftKey, removeDraft } from '@/components/editor/drafts'
import { provideFormHolder, type FormHolder } from '@/components/overlays/unsavedInput'
import { choiceBox, confirmBox } from '@/core/confirm'
import { RequestError } from '@/core/request'
import { blankArticle } from './articleForm'
import { formOn } from './documentForm'
import { useArticleForm } from './useArticleForm'

vi.mock('@/core/notice')
vi.mock('@/core/confirm', () => ({ confirmBox: vi.fn(async () => true), choiceBox: vi.fn(async () => 'confirm') }))
const server = vi.hoisted(() => ({
  documents: new Map<number, Partial<Article>>(),
  answering: Promise.resolve(),
  /** Reading takes its time. */
  isSlow: false,
}))
vi.mock('@/api/FileApi', () => ({
  async fetchArticle(id: number) {
    if (server.isSlow) await new Promise((resolve) => setTimeout(resolve, readTime))
    return { item: { ...server.documents.get(id) } }
  },
  async updateArticle(article: Article) {
    await server.answering
    server.documents.set(article.id!, article)
  },
}))
const readTime = 1300
const answersPass = () => vi.advanceTimersByTimeAsync(10)
const settled = () => vi.advanceTimersByTimeAsync(readTime + 1100)

function openEditor(id: number) {
  const shownId = ref(id)
  let state!: ReturnType<typeof useArticleForm>
  const editor = ref({ isUploading: () => false, tellLatest() {} })
  const options = {
    id: () => shownId.value,
    groupId: () => 1,
    newCount: () => 0,
    isEdit: () => false,
    onSaved() {},
  }
  const setup = () => {
    state = useArticleForm({ ...options, editor: editor as never })
    return () => h('div')
  }
  let input!: FormHolder
  const app = createApp({ setup: () => void (input = provideFormHolder()), render: () => h({ setup }) })
  app.mount(document.createElement('div'))
  return { state, shownId, input, close: () => app.unmount() }
}
type Editor = ReturnType<typeof openEditor>

/** What is stored, and over it what was typed in one editor after the other. */
interface Expected {
  stored: string
  typed: { by: Editor; text: string }[]
}
interface Saving {
  id: number
  by: Editor
  text: string
  isRefused: boolean
  answer: () => Promise<void>
}
interface Act {
  what: string
  /** Which document, or whether a save is refused. */
  which: number
  /** The next thing is done at once. */
  isHasty: boolean
}
const ids = [5, 6]
let story = ''

/** A page's editor, and over it now and then that of a picker. */
async function play(acts: Act[]) {
  const expected = new Map<number, Expected>()
  for (const id of ids) {
    removeDraft(`${ownDraftKey('shop-0')} article-${id}`)
    server.documents.set(id, { ...blankArticle(1), title: 'title', publish_at: 1, content: `<p>${id}</p>` })
    expected.set(id, { stored: `<p>${id}</p>`, typed: [] })
  }
  const page = openEditor(5)
  let picker: Editor | undefined
  const saves = new Map<number, Saving>()
  const textOf = ({ stored, typed }: Expected) => typed.at(-1)?.text ?? stored

  function type(editor: Editor, { typed }: Expected, text: string) {
    editor.state.form.value.content = text
    if (typed.at(-1)?.by === editor) typed.pop()
    typed.push({ by: editor, text })
  }
  /** Typed as it is stored, a text is none of its own. */
  function forgetStored({ stored, typed }: Expected) {
    if (typed.at(-1)?.text === stored) typed.length = 0
  }
  async function rest() {
    await settled()
    for (const id of ids) if (!saves.has(id)) forgetStored(expected.get(id)!)
  }
  function beginSave(by: Editor, id: number, isRefused: boolean): Saving {
    let settle = () => {}
    server.answering = new Promise((resolve, reject) => {
      settle = () => (isRefused ? reject(new RequestError('refused')) : resolve())
    })
    const ended = by.state.save().catch(() => {})
    const answer = async () => {
      settle()
      await ended
    }
    return { id, by, text: textOf(expected.get(id)!), isRefused, answer }
  }
  async function endSave({ id, text, isRefused, answer }: Saving) {
    await answer()
    const saved = expected.get(id)!
    if (!isRefused)
      Object.assign(saved, { stored: text, typed: saved.typed.slice(-1).filter((one) => one.text !== text) })
  }
  /** 不保存 leaves what is being saved, and what was typed in the other editor. */
  function giveUp(closing: Editor, id: number, { typed }: Expected) {
    const own = saves.get(id)?.by === closing ? saves.get(id)!.text : undefined
    const isTypedHere = typed.at(-1)?.by === closing && typed.at(-1)!.text !== own
    expect(closing.input.isChanged(), `${story} asks`).toBe(isTypedHere)
    if (!isTypedHere) return
    closing.input.discard()
    typed.pop()
    if (own !== undefined) typed.push({ by: closing, text: own })
  }

  await settled()
  for (const [at, { what, which, isHasty }] of acts.entries()) {
    const top = picker ?? page
    const id = top.shownId.value
    const shown = expected.get(id)!
    const isReady = top.state.status.value === 'ready'
    story = acts
      .slice(0, at + 1)
      .map((act) => `${act.what} ${act.which}${act.isHasty ? '!' : ''}`)
      .join(', ')
    server.isSlow = ['look', 'open picker'].includes(what)
    if (what === 'type' && isReady) type(top, shown, `<p>${id} ${at}</p>`)
    else if (what === 'type back' && isReady && top.state.form.value.content !== shown.stored)
      type(top, shown, shown.stored)
    else if (what === 'look') top.shownId.value = ids[which]!
    else if (what === 'open picker' && !picker) picker = openEditor(ids[which]!)
    else if (what === 'close picker' && picker) {
      await rest()
      giveUp(picker, id, shown)
      picker.close()
      picker = undefined
    } else if (what === 'save' && !saves.has(id) && isReady && top.state.form.value.content === textOf(shown)) {
      saves.set(id, beginSave(top, id, which === 1))
      await answersPass()
    } else if (what === 'answer' && saves.size) {
      const answered = saves.get(ids[which]!) ?? [...saves.values()][0]!
      await endSave(answered)
      saves.delete(answered.id)
    }
    if (isHasty && at < acts.length - 1) {
      await answersPass()
      continue
    }
    await rest()
    if (saves.size) continue
    for (const editor of picker ? [page, picker] : [page])
      expect(editor.state.form.value.content, story).toBe(textOf(expected.get(editor.shownId.value)!))
    for (const one of ids) expect(server.documents.get(one)!.content, story).toBe(expected.get(one)!.stored)
  }
  for (const { answer } of saves.values()) await answer()
  picker?.close()
  page.close()
  expect([vi.mocked(confirmBox).mock.calls, vi.mocked(choiceBox).mock.calls], `${story} asks nothing`).toEqual([[], []])
}

beforeEach(() => {
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

it('a body below another editor is drawn when that has gone, and the form goes with the last one, after its save', async () => {
  removeDraft(`${ownDraftKey('shop-0')} article-5`)
  server.documents.set(5, { ...blankArticle(1), title: 'title', content: '<p>old</p>' })
  const page = openEditor(5)
  await settled()
  expect(page.state.content.value).toBe('<p>old</p>')
  const picker = openEditor(5)
  await settled()
  picker.state.content.value = '<p>typed</p>'
  expect([page, picker].map(({ state }) => state.content.value)).toEqual(['<p>old</p>', '<p>typed</p>'])
  const { value: document } = page.state.document
  let answer = () => {}
  server.answering = new Promise((resolve) => (answer = resolve))
  const saving = picker.state.save()
  await answersPass()
  picker.close()
  expect(page.state.content.value).toBe('<p>typed</p>')
  page.close()
  expect(formOn(document)).toBeDefined()
  answer()
  await saving
  await answersPass()
  expect([!!formOn(document), server.documents.get(5)!.content]).toEqual([false, '<p>typed</p>'])
})

it('nothing that was typed is lost, swapped or comes back, wherever somebody looks during a save', async () => {
  const often = ['type', 'answer']
  const what = fc.constantFrom('type', 'type back', 'look', 'open picker', 'close picker', 'save', 'answer', ...often)
  const acts = fc.array(fc.record({ what, which: fc.nat(1), isHasty: fc.boolean() }), { maxLength: 14 })
  await fc.assert(fc.asyncProperty(acts, play), { seed: 3, numRuns: 1500 })
})
