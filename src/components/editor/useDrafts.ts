import { onBeforeUnmount, onMounted, watch } from 'vue'
import type { Editor } from 'tinymce'
import { debounce } from '@/core/tools'
import { useUnsavedInput } from '../overlays/unsavedInput'
import { fingerprintOf, isOutdated, isWantedBack, knownDraft, removeDraft, storeDraft, type Draft } from './drafts'

const pauseInTyping = 1000
const longestGap = 30_000

/** Keeps what is written as a draft on this computer. Without a key nothing is kept. The host calls `findDraft` first. */
export function useDrafts(
  editor: () => Editor | undefined,
  content: () => string,
  key: () => string,
  tell: (time: number) => void,
) {
  /** The text as it came, from which a draft is begun. */
  let base = ''
  /** Whose drafts were written here. */
  const keys = new Set<string>()

  const sync = () => tell((editor() && key() && knownDraft(key())?.time) || 0)
  function store(under: string, html: string) {
    keys.add(under)
    storeDraft(under, { fields: { content: html }, known: [{ content: fingerprintOf(base) }], time: Date.now() })
    sync()
  }
  /** Only what a person changed: a draft would outlast a newer text from the server. */
  function storeChanges(under = key()) {
    if (!under || !editor()?.isDirty()) return
    const html = content()
    if (html === knownDraft(under)?.fields.content) return
    if (html !== base) return store(under, html)
    // All of it was taken back.
    removeDraft(under)
    sync()
  }
  type Show = (html: string) => void
  /** Nobody has saved the draft, so it counts as changed. */
  function put({ fields }: Draft, show: Show) {
    const html = String(fields.content)
    if (html !== content()) show(html)
    keys.add(key())
    editor()!.setDirty(true)
    sync()
    return html
  }
  /** Gives the stored draft to `show`; one that would undo what others have written since, only after a question. */
  function restore(show: Show): string | undefined {
    const draft = key() ? knownDraft(key()) : undefined
    if (!editor() || !draft) return undefined
    if (!isOutdated(draft, content())) return put(draft, show)
    void offer(draft, show)
    return undefined
  }
  async function offer(draft: Draft, show: Show) {
    const [shownKey, shownText] = [key(), content()]
    const isWanted = await isWantedBack(shownKey, draft)
    if (!editor() || key() !== shownKey || content() !== shownText) return
    if (isWanted) store(shownKey, put(draft, show))
    else sync()
  }
  /** What the back end holds stands in the editor: another draft begins from it. */
  function begin() {
    base = content()
  }
  /** What was typed since `saved` is a draft that begins from there. */
  function discard(saved = content()) {
    removeDraft(key())
    base = saved
    editor()?.setDirty(content() !== saved)
    storeChanges()
    sync()
  }
  useUnsavedInput({
    // The form around it tells.
    isChanged: () => false,
    discard() {
      for (const written of keys) removeDraft(written)
      editor()?.setDirty(false)
      tell(0)
    },
  })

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
    if (key() && editor()?.isDirty() && content() !== base) event.preventDefault()
  }
  let timer: ReturnType<typeof setInterval> | undefined
  const storeLatest = () => storeChanges()
  onMounted(() => {
    window.addEventListener('beforeunload', ask)
    window.addEventListener('pagehide', storeLatest)
    timer = setInterval(storeLatest, longestGap)
  })
  onBeforeUnmount(() => {
    window.removeEventListener('beforeunload', ask)
    window.removeEventListener('pagehide', storeLatest)
    clearInterval(timer)
  })

  return { begin, sync, storeChanges, restore, discard, queue: debounce(storeLatest, pauseInTyping) }
}
