// @vitest-environment happy-dom
import type { Editor } from 'tinymce'
import { createApp } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { confirmBox } from '@/core/confirm'
import { draftTime, readDraft, removeDraft, storeDraft } from './drafts'
import { useDrafts } from './useDrafts'

vi.mock('@/core/confirm', () => ({ confirmBox: vi.fn() }))
afterEach(() => {
  vi.restoreAllMocks()
})

it('a browser that forbids the storage keeps no drafts, and stops no editor', () => {
  storeDraft('article-1', 'text')
  expect(readDraft('article-1')).toBe('text')
  vi.spyOn(window, 'localStorage', 'get').mockImplementation(() => {
    throw new DOMException('denied', 'SecurityError')
  })
  storeDraft('article-1', 'more')
  removeDraft('article-1')
  expect([draftTime('article-1'), readDraft('article-1')]).toEqual([0, undefined])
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
  drafts.storeNow()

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
