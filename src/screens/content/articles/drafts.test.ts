// @vitest-environment happy-dom
import fc from 'fast-check'
import { createApp, h, nextTick, ref } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import type { Article } from '@/api/FileApi'
import { getAIPageContext, runPageAction, shownDocument, type TaskScope } from '@/components/chat/pageActions'
import {
  findDraft,
  fingerprintOf,
  knownDraft,
  ownDraftKey,
  removeDraft,
  setDraftAside,
  storeDraft,
} from '@/components/editor/drafts'
import { provideFormHolder, type FormHolder } from '@/components/overlays/unsavedInput'
import { choiceBox, confirmBox } from '@/core/confirm'
import { conflictNotice } from '@/core/merge'
import { notifyWarning } from '@/core/notice'
import { LostAnswer, RequestError } from '@/core/request'
import { blankArticle } from './articleForm'
import { useArticleActions } from './useArticleActions'
import { useArticleForm } from './useArticleForm'

vi.mock('@/core/notice')
vi.mock('@/core/confirm', () => ({ confirmBox: vi.fn(async () => true), choiceBox: vi.fn(async () => 'confirm') }))
const server = vi.hoisted(() => ({ documents: new Map<number, Partial<Article>>(), writing: Promise.resolve() }))
vi.mock('@/api/FileApi', () => ({
  fetchArticle: async (id: number) => ({ item: { ...server.documents.get(id) } }),
  async updateArticle(article: Article) {
    await server.writing
    server.documents.set(article.id!, article)
  },
  async createArticle(article: Article) {
    server.documents.set(9, { ...article, id: 9 })
    return { item: { ...article, id: 9 } }
  },
}))

const ids = [5, 6]
const draftKey = (name: string) => `${ownDraftKey('shop-0')} ${name}`
const settled = () => vi.advanceTimersByTimeAsync(1100)

function openEditor(id: number) {
  const shownId = ref(id)
  let state!: ReturnType<typeof useArticleForm>
  const editor = ref({ isUploading: () => false, tellLatest() {}, getEditor() {} })
  const options = {
    id: () => shownId.value,
    groupId: () => 1,
    newCount: () => 0,
    isEdit: () => false,
    onSaved() {},
  }
  const setup = () => {
    state = useArticleForm({ ...options, editor: editor as never })
    useArticleActions(state)
    return () => h('div')
  }
  let input!: FormHolder
  const app = createApp({
    setup: () => void (input = provideFormHolder()),
    render: () => h({ setup }),
  })
  app.mount(document.createElement('div'))
  return { state, shownId, input, close: () => app.unmount() }
}

/** What people expect of a document: the text that is stored, and over it what was typed or written, each to be had back. */
interface Expected {
  stored: string
  over: string[]
}

const typeOver = ({ over }: Expected, text: string) => over.splice(Math.max(0, over.length - 1), 1, text)

async function play(story: { what: string; where: number }[]) {
  const expected = new Map<number, Expected>()
  localStorage.clear()
  for (const id of ids) {
    removeDraft(draftKey(`article-${id}`))
    server.documents.set(id, { ...blankArticle(1), title: `${id}`, content: `<p>${id}</p>` })
    expected.set(id, { stored: `<p>${id}</p>`, over: [] })
  }
  let desk = openEditor(5)
  let texts = 0
  let task: { scope: TaskScope; id: number } | undefined
  await settled()

  async function write(text: string, meanwhile = () => {}) {
    if (!task) return meanwhile()
    await runPageAction('article.stream_draft_start', {}, task.scope)
    meanwhile()
    await runPageAction('article.stream_draft_delta', { content: text }, task.scope)
    await runPageAction('article.stream_draft_done', {}, task.scope)
    expected.get(task.id)!.over.push(text)
    task = undefined
  }

  for (const { what, where } of story) {
    const { state, shownId } = desk
    const shown = expected.get(shownId.value)!
    const text = `<p>${what} ${++texts}</p>`
    if (what === 'type') {
      state.form.value.content = text
      typeOver(shown, text)
    } else if (what === 'ask') {
      task = { scope: { id: `task${texts}` }, id: shownId.value }
      await getAIPageContext(undefined, task.scope)
    } else if (what === 'write') await write(text)
    else if (what === 'agree' && task) {
      const { id, scope } = task
      await write(text, () => (shownId.value = ids[where]!))
      await settled()
      await runPageAction('article.submit', {}, scope)
      Object.assign(expected.get(id)!, { stored: text, over: [] })
    } else if (what === 'look') shownId.value = ids[where]!
    else if (what === 'glance') {
      const before = shownId.value
      shownId.value = ids[where]!
      await nextTick()
      shownId.value = before
    } else if (what === 'discard' && shown.over.length) {
      await state.discardDraft()
      shown.over.pop()
    } else if (what === 'save') {
      state.form.value.title = text
      await state.save()
      Object.assign(shown, { stored: shown.over.at(-1) ?? shown.stored, over: [] })
    } else if (what === 'save slowly') {
      state.form.value.title = text
      let release = () => {}
      server.writing = new Promise((resolve) => (release = resolve))
      const saving = state.save()
      await settled()
      state.form.value.content = text
      await nextTick()
      shownId.value = ids[where]!
      await settled()
      release()
      await saving
      Object.assign(shown, { stored: shown.over.at(-1) ?? shown.stored, over: [text] })
    } else if (what === 'leave') {
      await write(text, desk.close)
      await settled()
      desk = openEditor(shownId.value)
    } else if (what === 'type elsewhere' || what === 'give up elsewhere') {
      const other = openEditor(shownId.value)
      await settled()
      other.state.form.value.content = text
      if (what === 'type elsewhere') typeOver(shown, text)
      else other.input.discard()
      other.close()
    } else if (what === 'reload') {
      desk.close()
      for (const id of ids) {
        setDraftAside(draftKey(`article-${id}`))
        await findDraft(draftKey(`article-${id}`))
      }
      desk = openEditor(shownId.value)
    }
    await settled()
    const { stored, over } = expected.get(desk.shownId.value)!
    if (desk.state.form.value.content === (over.at(-1) ?? stored)) continue
    desk.close()
    expect.fail(`after "${what}" it shows ${desk.state.form.value.content} instead of ${over.at(-1) ?? stored}`)
  }
  desk.close()
}

/** Types into a document, sets the draft aside, and stores what a colleague has saved since. */
async function leaveDraft(typed: Partial<Article>, savedSince: Partial<Article>) {
  removeDraft(draftKey('article-5'))
  const stored = { ...blankArticle(1), title: 'old', content: '<p>old</p>' }
  server.documents.set(5, stored)
  const { state, close } = openEditor(5)
  await settled()
  Object.assign(state.form.value, typed)
  await settled()
  close()
  setDraftAside(draftKey('article-5'))
  server.documents.set(5, { ...stored, ...savedSince })
}

beforeEach(() => {
  localStorage.clear()
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

it('a draft that was set aside for a newer text does not come back with what the assistant writes', async () => {
  await leaveDraft({ content: '<p>typed</p>' }, { content: '<p>newer</p>' })
  vi.mocked(choiceBox).mockResolvedValueOnce('close')
  const { state, close } = openEditor(5)
  await settled()
  await runPageAction('article.set_fields', { title: 'new title' }, { id: 'task' })
  expect(state.form.value).toMatchObject({ title: 'new title', content: '<p>newer</p>' })
  close()
})

it('a draft that was set aside is offered again, whatever was typed, given up or saved meanwhile', async () => {
  await leaveDraft({ content: '<p>typed</p>' }, { content: '<p>newer</p>' })
  vi.mocked(choiceBox).mockClear().mockResolvedValueOnce('close')
  const first = openEditor(5)
  await settled()
  first.state.form.value.content = '<p>newer, corrected</p>'
  await settled()
  first.close()
  const second = openEditor(5)
  await settled()
  expect(choiceBox).toHaveBeenCalledOnce()
  expect(second.state.form.value.content).toBe('<p>newer, corrected</p>')

  vi.mocked(choiceBox).mockResolvedValueOnce('close')
  await second.state.discardDraft()
  await settled()
  expect(choiceBox).toHaveBeenCalledTimes(2)
  expect(second.state.form.value.content).toBe('<p>newer</p>')
  second.state.form.value.title = 'new title'
  await second.state.save()
  second.close()
  const third = openEditor(5)
  await settled()
  expect(choiceBox).toHaveBeenCalledTimes(3)
  expect(third.state.form.value).toMatchObject({ title: 'new title', content: '<p>typed</p>' })
  third.close()
})

it('an editor asks only for what was typed there, and leaves another one on the document its text', async () => {
  removeDraft(draftKey('article-5'))
  server.documents.set(5, { ...blankArticle(1), content: '<p>old</p>' })
  const known = [{ content: fingerprintOf('<p>old</p>') }]
  const left = { fields: { content: '<p>left</p>' }, known, time: Date.now() }
  storeDraft(draftKey('article-5'), left)
  async function openAnother(text?: string) {
    const editor = openEditor(5)
    await settled()
    if (text) editor.state.form.value.content = text
    return editor
  }
  async function giveUp({ input, close }: ReturnType<typeof openEditor>) {
    const isAsked = input.isChanged()
    input.discard()
    close()
    await settled()
    return isAsked
  }
  expect(await giveUp(await openAnother())).toBe(false)
  const first = await openAnother()
  const shown = () => first.state.form.value.content
  const kept = () => knownDraft(draftKey('article-5'))?.fields.content
  expect([await giveUp(await openAnother()), shown()]).toEqual([false, '<p>left</p>'])
  first.state.form.value.content = '<p>typed</p>'
  await settled()
  expect([await giveUp(await openAnother()), shown()]).toEqual([false, '<p>typed</p>'])
  expect([await giveUp(await openAnother('<p>given up</p>')), shown()]).toEqual([true, '<p>typed</p>'])
  expect(kept()).toBe('<p>typed</p>')
  // What a closed window had left is not given up with what was typed over it.
  expect([await giveUp(first), kept()]).toEqual([true, '<p>left</p>'])

  const second = await openAnother()
  const third = await openAnother('<p>typed there</p>')
  expect(second.input.isChanged()).toBe(false)
  third.close()
  // What was left there waits, as after a reload.
  expect([await giveUp(second), kept()]).toEqual([false, '<p>typed there</p>'])
})

it('what is just being saved asks for nothing, what is typed meanwhile does', async () => {
  removeDraft(draftKey('article-5'))
  server.documents.set(5, { ...blankArticle(1), title: 'old', content: '<p>old</p>' })
  const { state, input, close } = openEditor(5)
  await settled()
  state.form.value.content = '<p>typed</p>'
  await settled()
  const questions = [input.isChanged()]
  let release = () => {}
  server.writing = new Promise((resolve) => (release = resolve))
  const saving = state.save()
  await settled()
  questions.push(input.isChanged())
  state.form.value.content = '<p>typed on</p>'
  questions.push(input.isChanged())
  release()
  await saving
  expect([...questions, state.form.value.content]).toEqual([true, false, true, '<p>typed on</p>'])

  // Refused, it is unsaved again, though a part of it was taken back meanwhile.
  state.form.value.title = 'new'
  await settled()
  server.writing = new Promise((_, reject) => (release = () => reject(new RequestError('refused'))))
  const refused = state.save().catch(() => {})
  await settled()
  state.form.value.title = 'old'
  await settled()
  release()
  await refused
  expect([input.isChanged(), state.form.value]).toMatchObject([true, { title: 'old', content: '<p>typed on</p>' }])
  server.writing = Promise.resolve()
  close()
})

it('a title that is typed back to the old one during a save is the next draft, also when the document is left', async () => {
  removeDraft(draftKey('article-5'))
  server.documents.set(5, { ...blankArticle(1), title: 'old', content: '<p>old</p>' })
  const { state, shownId, close } = openEditor(5)
  await settled()
  state.form.value.title = 'new'
  let release = () => {}
  server.writing = new Promise((resolve) => (release = resolve))
  const saving = state.save()
  await settled()
  state.form.value.title = 'old'
  shownId.value = 6
  await settled()
  release()
  await saving
  shownId.value = 5
  await settled()
  expect([server.documents.get(5)!.title, state.form.value.title]).toEqual(['new', 'old'])
  close()
})

it('what one editor saves is stored for the others on the document, too', async () => {
  removeDraft(draftKey('article-5'))
  server.documents.set(5, { ...blankArticle(1), title: 'old', content: '<p>old</p>' })
  const [beneath, picker] = [openEditor(5), openEditor(5)]
  await settled()
  picker.state.form.value.content = '<p>saved</p>'
  await settled()
  await picker.state.save()
  await settled()
  expect(beneath.input.isChanged()).toBe(false)
  beneath.state.form.value.content = '<p>typed on</p>'
  await settled()
  expect(knownDraft(draftKey('article-5'))?.known).toMatchObject([{ content: fingerprintOf('<p>saved</p>') }])
  for (const { close } of [beneath, picker]) close()
})

it('a draft that is given up for a newer text goes from every editor on the document', async () => {
  removeDraft(draftKey('article-5'))
  server.documents.set(5, { ...blankArticle(1), content: '<p>old</p>' })
  const first = openEditor(5)
  await settled()
  first.state.form.value.content = '<p>typed</p>'
  await settled()
  server.documents.set(5, { ...blankArticle(1), content: '<p>newer</p>' })
  vi.mocked(choiceBox).mockResolvedValueOnce('cancel')
  const second = openEditor(5)
  await settled()
  expect([first, second].map(({ state }) => state.form.value.content)).toEqual(['<p>newer</p>', '<p>newer</p>'])
  for (const { close } of [first, second]) close()
})

it('a draft that is found again leaves the fields that others have changed since as they are', async () => {
  await leaveDraft({ title: 'typed', abstract: 'typed', publish_at: 1_700_000_000_000 }, { title: 'renamed' })
  const { state, close } = openEditor(5)
  await settled()
  expect(state.form.value).toMatchObject({ title: 'renamed', abstract: 'typed', publish_at: 1_700_000_000_000 })
  expect(notifyWarning).toHaveBeenCalledExactlyOnceWith(conflictNotice)
  close()
})

it("a draft that was found again keeps its title after a failed save, though somebody else's is stored by then", async () => {
  await leaveDraft({ title: 'typed' }, {})
  const { state, close } = openEditor(5)
  await settled()
  vi.mocked(notifyWarning).mockClear()
  Object.assign(server.documents.get(5)!, { title: 'renamed' })
  server.writing = Promise.reject(new RequestError('refused'))
  await expect(state.save()).rejects.toThrow()
  server.writing = Promise.resolve()
  expect([state.form.value.title, state.draft.value?.fields]).toEqual(['typed', { title: 'typed' }])
  expect(notifyWarning).not.toHaveBeenCalled()
  close()
})

it('what was typed after a save without an answer is found again, whether that was stored or not', async () => {
  vi.mocked(choiceBox).mockClear()
  for (const isStored of [true, false]) {
    removeDraft(draftKey('article-5'))
    server.documents.set(5, { ...blankArticle(1), title: 'old', content: '<p>old</p>' })
    const first = openEditor(5)
    await settled()
    Object.assign(first.state.form.value, { title: 'sent', content: '<p>sent</p>' })
    server.writing = Promise.reject(new LostAnswer(''))
    await expect(first.state.save()).rejects.toThrow()
    server.writing = Promise.resolve()
    if (isStored) Object.assign(server.documents.get(5)!, { title: 'sent', content: '<p>sent</p>' })
    Object.assign(first.state.form.value, { title: 'typed since', content: '<p>typed since</p>' })
    await settled()
    first.close()
    setDraftAside(draftKey('article-5'))
    const { state, close } = openEditor(5)
    await settled()
    expect(state.form.value).toMatchObject({ title: 'typed since', content: '<p>typed since</p>' })
    expect(choiceBox).not.toHaveBeenCalled()
    close()
  }
})

it("a draft that is found again replaces another person's layout of the same words only after a question", async () => {
  await leaveDraft({ content: '<p>old, typed on</p>' }, { content: '<h1>old</h1>' })
  vi.mocked(choiceBox).mockClear()
  vi.mocked(choiceBox).mockResolvedValueOnce('cancel')
  const { state, close } = openEditor(5)
  await settled()
  expect([vi.mocked(choiceBox).mock.calls.length, state.form.value.content]).toEqual([1, '<h1>old</h1>'])
  close()
})

it('a draft that is given up for a newer text keeps what was typed beside that', async () => {
  await leaveDraft({ title: 'typed', content: '<p>typed</p>' }, { content: '<p>newer</p>' })
  vi.mocked(choiceBox).mockResolvedValueOnce('cancel')
  const { state, close } = openEditor(5)
  await settled()
  expect(state.form.value).toMatchObject({ title: 'typed', content: '<p>newer</p>' })
  close()
})

it('what somebody types between the changes of one task is a step of its own only where it is replaced', async () => {
  removeDraft(draftKey('article-5'))
  server.documents.set(5, { ...blankArticle(1), title: 'old', content: '<p>old</p>' })
  const { state, close } = openEditor(5)
  const typeInto = async (fields: Partial<Article>) => {
    Object.assign(state.form.value, fields)
    await settled()
  }
  const change = (fields: Partial<Article>) => runPageAction('article.set_fields', fields, { id: 'task' })
  await settled()
  await typeInto({ content: '<p>typed</p>' })
  await change({ title: 'by the assistant' })
  await typeInto({ content: '<p>typed on</p>' })
  await change({ abstract: 'by the assistant' })
  await typeInto({ title: 'typed' })
  await change({ title: 'by the assistant again' })
  expect(state.form.value).toMatchObject({ title: 'by the assistant again', content: '<p>typed on</p>' })
  for (const shown of [
    { title: 'typed', abstract: 'by the assistant', content: '<p>typed on</p>' },
    { title: 'old', abstract: '', content: '<p>typed</p>' },
    { title: 'old', abstract: '', content: '<p>old</p>' },
  ]) {
    await state.discardDraft()
    expect(state.form.value).toMatchObject(shown)
  }
  close()
})

it('one step takes back all that a task has put over what somebody had typed', async () => {
  removeDraft(draftKey('article-5'))
  server.documents.set(5, { ...blankArticle(1), title: 'old', content: '<p>old</p>' })
  const { state, close } = openEditor(5)
  await settled()
  Object.assign(state.form.value, { content: '<p>typed</p>' })
  await settled()
  for (const [action, fields] of Object.entries({
    'article.set_fields': { title: 'by the assistant' },
    'article.fill_draft': { content: '<p>by the assistant</p>' },
  }))
    await runPageAction(action, fields, { id: 'task' })
  expect(state.form.value).toMatchObject({ title: 'by the assistant', content: '<p>by the assistant</p>' })
  await state.discardDraft()
  expect(state.form.value).toMatchObject({ title: 'old', content: '<p>typed</p>' })
  close()
})

it('a text that becomes whole while the question about its half stands is saved whole', async () => {
  server.documents.set(5, { ...blankArticle(1), title: 'old', content: '<p>old</p>' })
  const { state, close } = openEditor(5)
  await settled()
  const write = (step: string, content = '') =>
    runPageAction(`article.stream_draft_${step}`, { content }, { id: 'task' })
  await write('start')
  await write('delta', 'half')
  await settled()
  vi.mocked(confirmBox).mockImplementationOnce(async () => {
    await write('delta', ' and whole')
    await write('done')
    return true
  })
  await state.save()
  expect(server.documents.get(5)!.content).toContain('half and whole')
  close()
})

it('a text that was broken off and undone is whole, and what is typed on too, until it is done again', async () => {
  removeDraft(draftKey('article-5'))
  server.documents.set(5, { ...blankArticle(1), title: 'old', content: '<p>old</p>\n<p>text</p>' })
  const { state, close } = openEditor(5)
  await settled()
  const scope = { id: 'task' }
  for (const [step, content] of Object.entries({ start: '', delta: '<p>half' }))
    await runPageAction(`article.stream_draft_${step}`, { content }, scope)
  shownDocument()!.endWriting(scope)
  expect(state.draft.value?.text).toBe('cut')
  const half = state.form.value.content
  for (const [content, text] of [
    ['<p>old</p>\n<p>text</p>', undefined],
    [half, 'cut'],
    // As the editor writes it.
    ['<p>old</p><p>text</p>', undefined],
    ['<p>old</p><p>text, typed on</p>', undefined],
    [half, 'cut'],
    ['<p>old</p><p>text</p>', undefined],
    // Done again and typed on before the next pause.
    [half.replace('half', 'half a text'), 'cut'],
  ] as const) {
    state.form.value.content = content
    await settled()
    expect(state.draft.value?.text).toBe(text)
  }
  state.acceptText()
  for (const content of [`${half}<p>typed on</p>`, half]) {
    state.form.value.content = content
    await settled()
    expect(state.draft.value?.text).toBeUndefined()
  }
  close()
})

it('whatever was typed or written can be had back, in its own document', async () => {
  const what = fc.constantFrom(
    'type',
    'type elsewhere',
    'give up elsewhere',
    'ask',
    'write',
    'write',
    'agree',
    'look',
    'glance',
    'discard',
    'save',
    'save slowly',
    'leave',
    'reload',
  )
  const story = fc.array(fc.record({ what, where: fc.nat(1) }), { maxLength: 20 })
  await fc.assert(fc.asyncProperty(story, play), { seed: 61, numRuns: 300 })
})

it.each([0, 1])(
  'of two texts for a new document, the assistant calls only the saved one saved (%i first)',
  async (first) => {
    server.documents.delete(9)
    const { close } = openEditor(0)
    await settled()
    const tasks: TaskScope[] = [{ id: 'one' }, { id: 'two' }]
    for (const task of tasks) {
      await getAIPageContext(undefined, task)
      task.hasFoundIt = true
      await runPageAction('article.fill_draft', { title: task.id, content: `<p>${task.id}</p>` }, task)
    }
    const submit = (index: number) => runPageAction('article.submit', {}, tasks[index])
    if (first) await submit(1)
    await expect(submit(0)).rejects.toThrow('没有保存')
    if (!first) await submit(1)
    expect(server.documents.get(9)).toMatchObject({ title: 'two', content: '<p>two</p>' })
    close()
  },
)
