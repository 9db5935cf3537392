import { onBeforeUnmount, onMounted, watch } from 'vue'
import type { Editor } from 'tinymce'
import { debounce } from '@/core/tools'
import { draftTime, readDraft, removeDraft, storeDraft } from './drafts'

const pauseInTyping = 1000
const longestGap = 30_000

/** Keeps what is written as a draft on this computer. Without a key nothing is kept. */
export function useDrafts(editor: () => Editor | undefined, content: () => string, key: () => string, tell: (time: number) => void) {
  let stored = ''

  const sync = () => tell(editor() && key() ? draftTime(key()) : 0)
  function storeNow(under = key()) {
    if (!under || !editor()) return
    stored = content()
    storeDraft(under, stored)
    sync()
  }
  /** Only what a person changed: a draft would outlast a newer text from the server. */
  function storeChanges(under?: string) {
    if (editor()?.isDirty() && content() !== stored) storeNow(under)
  }
  function discard() {
    editor()?.setDirty(false)
    removeDraft(key())
    tell(0)
  }

  // The editor goes on with another text: what was written belongs to the old one.
  watch(key, (_, old) => {
    storeChanges(old)
    editor()?.setDirty(false)
    editor()?.undoManager.clear()
  }, { flush: 'sync' })

  const ask = (event: BeforeUnloadEvent) => { if (key() && editor()?.isDirty()) event.preventDefault() }
  let timer: ReturnType<typeof setInterval> | undefined
  onMounted(() => {
    window.addEventListener('beforeunload', ask)
    timer = setInterval(() => storeChanges(), longestGap)
  })
  onBeforeUnmount(() => {
    window.removeEventListener('beforeunload', ask)
    clearInterval(timer)
  })

  return { sync, storeNow, storeChanges, discard, read: () => readDraft(key()), queue: debounce(() => storeChanges(), pauseInTyping) }
}
