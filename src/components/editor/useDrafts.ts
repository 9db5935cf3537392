import { onBeforeUnmount, onMounted, watch } from 'vue'
import type { Editor } from 'tinymce'
import { confirmBox } from '@/core/confirm'
import { parseTime } from '@/core/time'
import { debounce } from '@/core/tools'
import { draftTime, isOutdated, readDraft, removeDraft, storeDraft } from './drafts'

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
  /** The text as it came, from which a draft is begun. */
  let base = ''

  const sync = () => tell(editor() && key() ? draftTime(key()) : 0)
  function store(under: string, html: string) {
    if (!under) return
    stored = html
    storeDraft(under, html, base)
    sync()
  }
  /** Only what a person changed: a draft would outlast a newer text from the server. */
  function storeChanges(under = key()) {
    const html = under && editor()?.isDirty() ? content() : stored
    if (html !== stored) store(under, html)
  }
  type Show = (html: string) => void
  /** Nobody has saved the draft, so it counts as changed. */
  function put(draft: string, show: Show) {
    if (draft !== content()) show(draft)
    stored = content()
    editor()!.setDirty(true)
    sync()
    return draft
  }
  /** Gives the stored draft to `show`; one that would undo what others have written since, only after a question. */
  function restore(show: Show): string | undefined {
    const draft = readDraft(key())
    if (!editor() || draft === undefined) return undefined
    if (!isOutdated(key(), content())) return put(draft, show)
    void offer(draft, show)
    return undefined
  }
  async function offer(draft: string, show: Show) {
    const [shownKey, shownText] = [key(), content()]
    const time = parseTime(new Date(draftTime(shownKey)), '{h}:{i}')
    const isWanted = await confirmBox(`这段内容在 ${time} 的草稿之后被修改过，要换成草稿吗？`, {
      confirm: '换成草稿',
      cancel: '保留新内容',
    })
    if (!isWanted || !editor() || key() !== shownKey || content() !== shownText) return
    put(draft, show)
    storeDraft(shownKey, draft, base)
  }
  /** `text` is what the back end holds: another draft begins from it. */
  function begin(text = content()) {
    base = text
  }
  function discard(text?: string) {
    editor()?.setDirty(false)
    removeDraft(key())
    begin(text)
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
    begin,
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
