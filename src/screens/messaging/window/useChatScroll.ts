import { computed, nextTick, ref, shallowRef, watch } from 'vue'
import type { ChatCache } from '../conversation/useChatCache'

export type ChatScroll = ReturnType<typeof useChatScroll>

/** This near to an end, in pixels, counts as having come back to it. */
const edge = 48

interface Parts {
  cache: ChatCache
  onTop: () => void
  onBottom: () => void
}

/** Keeps the end of the chat in view while it grows, unless the user reads further up. */
export function useChatScroll({ cache, onTop, onBottom }: Parts) {
  const body = shallowRef<HTMLElement>()
  /** The user sees the last of the shown messages. */
  const isAtBottom = ref(true)
  /** The user sees the end of the chat. */
  const isAtEnd = computed(() => isAtBottom.value && !cache.activeChat.value?.passage)
  /** How many messages came since the user left the end. */
  const newCount = ref(0)
  /** The row that a jump leads to: until it is over, scrolling says nothing about the user. */
  let heldRow: Element | undefined
  let lastTop = 0

  watch(isAtEnd, (isThere) => {
    if (isThere) newCount.value = 0
  })

  const distanceToEnd = ({ scrollHeight, scrollTop, clientHeight }: HTMLElement) =>
    scrollHeight - scrollTop - clientHeight

  function scrollTo(element: HTMLElement, top: number) {
    element.scrollTop = top
    // The event of this move must not look like one of the user's.
    lastTop = element.scrollTop
  }

  function keepPlace() {
    const element = body.value
    if (!element?.clientHeight) return
    if (heldRow) return heldRow.scrollIntoView({ block: 'center' })
    // In a window that became larger everything may fit, and nobody can scroll to the end any more.
    if (element.scrollHeight <= element.clientHeight) isAtBottom.value = true
    if (isAtEnd.value) scrollTo(element, element.scrollHeight)
  }

  // Streamed text, pictures and order cards all grow after their row was drawn.
  watch(body, (element, _, onCleanup) => {
    if (!element) return
    const observer = new ResizeObserver(keepPlace)
    for (const watched of [element, ...element.children]) observer.observe(watched)
    onCleanup(() => observer.disconnect())
  })

  function countNew(count: number) {
    if (!isAtEnd.value) newCount.value += count
  }

  /** Leads to the live end, also from a passage. */
  function scrollToBottom() {
    heldRow = undefined
    if (cache.activeChat.value) cache.activeChat.value.passage = undefined
    isAtBottom.value = true
    requestAnimationFrame(keepPlace)
  }

  /** Leads to a row and keeps it in view until `letGo`. */
  function holdRow(row: Element) {
    heldRow = row
    isAtBottom.value = false
    row.scrollIntoView({ behavior: 'smooth', block: 'center' })
  }

  function letGo() {
    if (!heldRow || !body.value) return
    heldRow = undefined
    isAtBottom.value = distanceToEnd(body.value) < edge
  }

  function onScroll() {
    const element = body.value
    if (!element) return
    const moved = element.scrollTop - lastTop
    lastTop = element.scrollTop
    if (heldRow) return
    const distance = distanceToEnd(element)
    if (moved > 0 && distance < edge) {
      isAtBottom.value = true
      onBottom()
    }
    // A chat that became shorter also moves up, but stays at its end.
    else if (moved < 0 && distance > 1) {
      isAtBottom.value = false
      if (element.scrollTop < edge) onTop()
    }
  }

  /** Makes a change above the visible messages without moving them. */
  async function keepInView(change: () => void) {
    const element = body.value
    const fromEnd = element ? element.scrollHeight - element.scrollTop : 0
    change()
    await nextTick()
    if (element) scrollTo(element, element.scrollHeight - fromEnd)
  }

  /** Makes a change below the visible messages, without following it. */
  function addBelow(change: () => void) {
    isAtBottom.value = false
    change()
  }

  return { body, isAtEnd, newCount, countNew, scrollToBottom, holdRow, letGo, onScroll, keepInView, addBelow }
}
