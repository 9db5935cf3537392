// @vitest-environment happy-dom
import type { Editor } from 'tinymce'
import { createApp } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { confirmBox } from '@/core/confirm'
import { store } from '@/store'
import { ownDraftKey, readDraft, removeDraft, setDraftAside, storeDraft } from './drafts'
import { useDrafts } from './useDrafts'

vi.mock('@/core/confirm', () => ({ confirmBox: vi.fn() }))
afterEach(() => {
  vi.restoreAllMocks()
})

const draft = { fields: { content: 'text' }, base: '', time: Date.now() }

it('a browser that forbids the storage keeps drafts for the page, and stops no editor', () => {
  vi.spyOn(window, 'localStorage', 'get').mockImplementation(() => {
    throw new DOMException('denied', 'SecurityError')
  })
  storeDraft('article-1', draft)
  expect(readDraft('article-1')).toEqual(draft)
  removeDraft('article-1')
  expect(readDraft('article-1')).toBeUndefined()
})

it('a draft belongs to the account that wrote it', () => {
  const readAs = (id: number) => {
    store.state.admin.id = id
    return readDraft(ownDraftKey('article-1'))
  }
  readAs(1)
  storeDraft(ownDraftKey('article-1'), draft)
  expect([readAs(2), readAs(1)]).toEqual([undefined, draft])
})

it('whoever finds a text that was still growing when its page went is told that it is incomplete', () => {
  storeDraft('article-2', { ...draft, text: 'growing' })
  expect(readDraft('article-2')?.text).toBe('growing')
  setDraftAside('article-2')
  expect(readDraft('article-2')?.text).toBe('cut')
})

it('a draft undoes what others have written since only after a question', async () => {
  let text = '<p>旧</p>'
  let drafts!: ReturnType<typeof useDrafts>
  const editor = { isDirty: () => true, setDirty() {}, undoManager: { reset() {} } } as unknown as Editor
  const setup = () => {
    drafts = useDrafts(
      () => editor,
      () => text,
      () => 'article-5',
      () => {},
    )
    return () => null
  }
  const app = createApp({ setup })
  app.mount(document.createElement('div'))
  const open = (stored: string) => {
    text = stored
    drafts.begin()
    return drafts.restore((draft) => (text = draft))
  }
  drafts.begin()
  text = '<p>我的</p>'
  drafts.storeChanges()

  expect(open('<p>旧</p>')).toBe('<p>我的</p>')
  for (const [isWanted, shown] of [
    [false, '<p>别人的</p>'],
    [true, '<p>我的</p>'],
  ] as const) {
    vi.mocked(confirmBox).mockResolvedValueOnce(isWanted)
    expect(open('<p>别人的</p>')).toBeUndefined()
    await vi.waitFor(() => expect(text).toBe(shown))
  }
  expect(open('<p>别人的</p>')).toBe('<p>我的</p>')
  app.unmount()
})
