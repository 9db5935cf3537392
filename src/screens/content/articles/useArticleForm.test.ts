import { createApp, h, KeepAlive, nextTick, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { blankArticle } from './articleForm'
import { useArticleForm } from './useArticleForm'

const stored = vi.hoisted(() => ({ document: {} }))
vi.mock('@/api/FileApi', () => ({
  fetchArticle: async () => ({ item: { ...stored.document } }),
  updateArticle: async (article: object) => void (stored.document = article),
}))

it('returning to a document reads it again only if another screen has saved it, and keeps what was typed', async () => {
  stored.document = { ...blankArticle(1), id: 5, title: '旧', content: '<p>a</p>' }
  const isShown = ref(true)
  const states: ReturnType<typeof useArticleForm>[] = []
  const Editor = {
    setup() {
      const options = { id: () => 5, groupId: () => 1, isEdit: () => true, onLoaded() {}, onSaved() {} }
      states.push(useArticleForm({ ...options, editor: ref(null) }))
      return () => h('div')
    },
  }
  const app = createApp(() => h(KeepAlive, () => (isShown.value ? h(Editor) : h({ render: () => h('p') }))))
  app.mount(document.createElement('div'))
  const { form, status, save } = states[0]!
  await vi.waitFor(() => expect(status.value).toBe('ready'))

  async function leaveAndReturn() {
    isShown.value = false
    await nextTick()
    isShown.value = true
    await new Promise((resolve) => setTimeout(resolve))
  }
  form.value.title = '新'
  await save()
  form.value.title = '还没保存'
  await leaveAndReturn()
  expect(form.value.title).toBe('还没保存')
  stored.document = { ...stored.document, content: '<p>b</p>' }
  await leaveAndReturn()
  expect(form.value).toMatchObject({ title: '还没保存', content: '<p>b</p>' })
})
