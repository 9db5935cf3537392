import { expect, it, vi } from 'vitest'
import { draftTime, readDraft, removeDraft, storeDraft } from './drafts'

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
