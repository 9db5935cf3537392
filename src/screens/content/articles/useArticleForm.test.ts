// @vitest-environment happy-dom
import { createApp, h, KeepAlive, nextTick, ref, type App } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Article } from '@/api/FileApi'
import { knownDraft, newDraftKey, ownDraft, ownDraftKey, removeDraft } from '@/components/editor/drafts'
import { announceConnectedAgain } from '@/core/connection'
import { confirmBox } from '@/core/confirm'
import { RequestError } from '@/core/request'
import { blankArticle } from './articleForm'
import { useArticleForm } from './useArticleForm'

vi.mock('@/core/notice')
vi.mock('@/core/confirm', () => ({ confirmBox: vi.fn(async () => false) }))
const server = vi.hoisted(() => ({ documents: new Map<number, object>(), writing: Promise.resolve(), tellsIds: true }))
vi.mock('@/api/FileApi', () => ({
  fetchArticle: async (id: number) => ({ item: server.documents.get(id) && { ...server.documents.get(id) } }),
  async updateArticle(article: Article) {
    await server.writing
    server.documents.set(article.id!, article)
  },
  async createArticle(article: Article) {
    await server.writing
    server.documents.set(9, { ...article, id: 9 })
    return server.tellsIds ? { item: { ...article, id: 9 } } : {}
  },
}))

const stored = { ...blankArticle(1), title: '旧', content: '<p>a</p>' }
const shownId = ref<number>()
const shownFolder = ref(1)
const newCount = ref(0)
const isShown = ref(true)
let isUploading = false
const draftKey = (name: string) => `${ownDraftKey('shop-0')} ${name}`
const settled = () => new Promise((resolve) => setTimeout(resolve))

let app: App
async function mountEditor(id?: number) {
  shownId.value = id
  isShown.value = true
  let state!: ReturnType<typeof useArticleForm>
  const Editor = {
    name: 'Editor',
    setup() {
      const onSaved = (article: { id?: number }, shown: boolean) =>
        shown && (shownId.value = article.id ?? shownId.value)
      const options = {
        id: () => shownId.value,
        groupId: () => shownFolder.value,
        newCount: () => newCount.value,
        isEdit: () => false,
        onSaved,
      }
      const editor = { isUploading: () => isUploading, tellLatest() {} }
      state = useArticleForm({ ...options, editor: ref(editor) as never })
      return () => h('div')
    },
  }
  app = createApp(() => h(KeepAlive, () => (isShown.value ? h(Editor) : h({ render: () => h('p') }))))
  app.mount(document.createElement('div'))
  await vi.waitFor(() => expect(state.status.value).toBe('ready'))
  return state
}

afterEach(() => app.unmount())
beforeEach(() => {
  for (const key of ['article-5', 'article-6', 'article-9']) removeDraft(draftKey(key))
  const newKey = () => newDraftKey(draftKey('article-create-1'))
  while (ownDraft(newKey())) removeDraft(newKey())
  shownFolder.value = 1
  server.documents.clear()
  server.documents.set(5, { ...stored, id: 5 })
  server.documents.set(6, { ...stored, id: 6, title: '另一篇' })
})

it('returning to a document shows what another screen has saved, and keeps what was typed', async () => {
  const { form, save } = await mountEditor(5)
  async function leaveAndReturn() {
    isShown.value = false
    await nextTick()
    isShown.value = true
    await settled()
  }
  form.value.title = '新'
  await save()
  await settled()
  form.value.title = '还没保存'
  await leaveAndReturn()
  expect(form.value.title).toBe('还没保存')
  server.documents.set(5, { ...server.documents.get(5), content: '<p>b</p>' })
  await leaveAndReturn()
  expect(form.value).toMatchObject({ title: '还没保存', content: '<p>b</p>' })
})

it('title and summary wait for their document while another one is open', async () => {
  const { form } = await mountEditor(5)
  Object.assign(form.value, { title: '改了', abstract: '摘要' })
  await nextTick()
  shownId.value = 6
  await vi.waitFor(() => expect(form.value).toMatchObject({ title: '另一篇', abstract: '' }))
  shownId.value = 5
  await vi.waitFor(() => expect(form.value).toMatchObject({ title: '改了', abstract: '摘要' }))
})

it.each([undefined, 5])('what is typed during the save of document %s stays, and is saved next', async (id) => {
  const { form, save } = await mountEditor(id)
  Object.assign(form.value, { title: '一', content: '<p>一</p>' })
  let release = () => {}
  server.writing = new Promise((resolve) => (release = resolve))
  const saving = save()
  await settled()
  Object.assign(form.value, { title: '二', content: '<p>二</p>' })
  release()
  await saving
  await settled()
  expect(form.value).toMatchObject({ id: id ?? 9, title: '二', content: '<p>二</p>' })
  expect(knownDraft(draftKey(`article-${id ?? 9}`))?.fields).toEqual({ title: '二', content: '<p>二</p>' })
  await save()
  expect(server.documents.get(id ?? 9)).toMatchObject({ title: '二', content: '<p>二</p>' })
  expect(server.documents.size).toBe(id ? 2 : 3)
})

it('a new document that is being saved leaves the next one blank, and keeps what was typed since', async () => {
  const { form, save } = await mountEditor()
  Object.assign(form.value, { title: '一', content: '<p>一</p>' })
  let release = () => {}
  server.writing = new Promise((resolve) => (release = resolve))
  const saving = save()
  await settled()
  form.value.content = '<p>二</p>'
  for (const id of [6, undefined]) {
    shownId.value = id
    await settled()
  }
  expect(form.value).toMatchObject({ title: '', content: '' })
  release()
  await saving
  expect(form.value).toMatchObject({ title: '', content: '' })
  shownId.value = 9
  await settled()
  expect(form.value).toMatchObject({ title: '一', content: '<p>二</p>' })
})

it('the next new document can be begun while one is being saved, but not before', async () => {
  const { form, save } = await mountEditor()
  Object.assign(form.value, { title: '一', content: '<p>一</p>' })
  newCount.value++
  await settled()
  expect(form.value).toMatchObject({ title: '一' })
  let release = () => {}
  server.writing = new Promise((resolve) => (release = resolve))
  const saving = save()
  await settled()
  newCount.value++
  await settled()
  expect(form.value).toMatchObject({ title: '', content: '' })
  form.value.title = '二'
  release()
  await saving
  await settled()
  expect([form.value.id, form.value.title, server.documents.get(9)]).toMatchObject([undefined, '二', { title: '一' }])

  // Refused while another document is looked at, it waits for the next new one.
  form.value.content = '<p>二</p>'
  let refuse = (_: Error) => {}
  server.writing = new Promise((_, reject) => (refuse = reject))
  const refused = save()
  await settled()
  shownId.value = 5
  await settled()
  refuse(new RequestError('busy'))
  await expect(refused).rejects.toThrow()
  server.writing = Promise.resolve()
  shownId.value = undefined
  await settled()
  expect(form.value).toMatchObject({ title: '二', content: '<p>二</p>' })

  // Refused while the next new one is still blank, it takes that one's place when it is asked for.
  server.writing = new Promise((_, reject) => (refuse = reject))
  const refusedAgain = save()
  await settled()
  newCount.value++
  await settled()
  expect(form.value).toMatchObject({ title: '', content: '' })
  refuse(new RequestError('busy'))
  await expect(refusedAgain).rejects.toThrow()
  server.writing = Promise.resolve()
  newCount.value++
  await settled()
  expect(form.value).toMatchObject({ title: '二', content: '<p>二</p>' })
})

it('a save that is asked for during another one stores what was written since', async () => {
  const { form, save } = await mountEditor(5)
  form.value.content = '<p>我</p>'
  let release = () => {}
  server.writing = new Promise((resolve) => (release = resolve))
  const saving = save()
  await settled()
  form.value.content = '<p>助手</p>'
  const next = save()
  release()
  await Promise.all([saving, next])
  expect(server.documents.get(5)).toMatchObject({ content: '<p>助手</p>' })
})

it("replaces another person's text only after a question", async () => {
  const { form, save } = await mountEditor(5)
  const content = () => (server.documents.get(5) as Article).content
  form.value.title = '新'
  server.documents.set(5, { ...stored, id: 5, content: '<p>他人</p>' })
  await save()
  expect([vi.mocked(confirmBox).mock.calls.length, content()]).toEqual([0, '<p>他人</p>'])

  await settled()
  form.value.content = '<p>我</p>'
  server.documents.set(5, { ...stored, id: 5, content: '<p>他人又写</p>' })
  announceConnectedAgain()
  await settled()
  await expect(save()).rejects.toThrow()
  expect(content()).toBe('<p>他人又写</p>')
  vi.mocked(confirmBox).mockResolvedValueOnce(true)
  await save()
  expect(content()).toBe('<p>我</p>')
})

it("goes on with another person's text, once that has taken the draft's place, without a question", async () => {
  const { form, save, discardDraft } = await mountEditor(5)
  form.value.content = '<p>我</p>'
  server.documents.set(5, { ...stored, id: 5, content: '<p>他人</p>' })
  await expect(save()).rejects.toThrow()
  await discardDraft()
  expect(form.value.content).toBe('<p>他人</p>')
  form.value.content = '<p>他人和我</p>'
  await save()
  expect(server.documents.get(5)).toMatchObject({ content: '<p>他人和我</p>' })
})

it('is saved only after its pasted pictures were stored', async () => {
  const { form, save } = await mountEditor(5)
  form.value.title = '新'
  isUploading = true
  await expect(save()).rejects.toThrow('图片正在上传，请稍候')
  isUploading = false
  await save()
  expect(server.documents.get(5)).toMatchObject({ title: '新' })
})

it('a new document whose id was never told is made again only after a question', async () => {
  const { form, save } = await mountEditor()
  Object.assign(form.value, { title: '一', content: '<p>一</p>' })
  server.tellsIds = false
  await expect(save()).rejects.toThrow()
  server.tellsIds = true
  server.documents.delete(9)
  vi.mocked(confirmBox).mockClear()
  await expect(save()).rejects.toThrow()
  expect([vi.mocked(confirmBox).mock.calls.length, server.documents.has(9)]).toEqual([1, false])
})

it('a document that was written before there was a folder goes into the first one', async () => {
  shownFolder.value = 0
  const { form } = await mountEditor()
  form.value.title = '今日开业'
  form.value.content = '<p>新客立减</p>'
  shownFolder.value = 1
  await vi.waitFor(() =>
    expect(form.value).toMatchObject({ group_id: 1, title: '今日开业', content: '<p>新客立减</p>' }),
  )
  expect(knownDraft(draftKey('article-create-default'))).toBeUndefined()
})
