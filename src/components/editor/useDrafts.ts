import { onBeforeUnmount, onMounted, watch } from 'vue'
import type { Editor } from 'tinymce'
import { debounce } from '@/core/tools'
import { draftTime, readDraft, removeDraft, storeDraft } from './drafts'

const pauseInTyping = 1000
const longestGap = 30_000

/** Keeps what is written as a draft on this computer. Without a key nothing is kept. */
export function useDrafts(
  editor: () => Editor | undefined,
  content: () => string,
  key: () => string,
  tell: (time: number) => void,
) {
  let stored = ''

  const sync = () => tell(editor() && key() ? draftTime(key()) : 0)
  function store(under: string, html: string) {
    if (!under) return
    stored = html
    storeDraft(under, html)
    sync()
  }
  /** Only what a person changed: a draft would outlast a newer text from the server. */
  function storeChanges(under = key()) {
    const html = under && editor()?.isDirty() ? content() : stored
    if (html !== stored) store(under, html)
  }
  /** Gives the stored draft to `show`. Nobody has saved it, so it counts as changed. */
  function restore(show: (html: string) => void): string | undefined {
    const draft = readDraft(key())
    if (!editor() || draft === undefined) return undefined
    if (draft !== content()) show(draft)
    stored = content()
    editor()!.setDirty(true)
    sync()
    return draft
  }
  function discard() {
    editor()?.setDirty(false)
    removeDraft(key())
    tell(0)
  }

  // The editor goes on with another text: what was written belongs to the old one.
  watch(
    key,
    (_, old) => {
      storeChanges(old)
      editor()?.setDirty(false)
      editor()?.undoManager.reset()
    },
    { flush: 'sync' },
  )

  const ask = (event: BeforeUnloadEvent) => {
    if (key() && editor()?.isDirty()) event.preventDefault()
  }
  let timer: ReturnType<typeof setInterval> | undefined
  onMounted(() => {
    window.addEventListener('beforeunload', ask)
    timer = setInterval(() => storeChanges(), longestGap)
  })
  onBeforeUnmount(() => {
    window.removeEventListener('beforeunload', ask)
    clearInterval(timer)
  })

  return {
    sync,
    storeNow: () => {
      if (editor()) store(key(), content())
    },
    storeChanges,
    restore,
    discard,
    queue: debounce(() => storeChanges(), pauseInTyping),
  }
}
