import { nextTick, shallowRef, watch } from 'vue'

export type ChatScroll = ReturnType<typeof useChatScroll>

/** This near to an end, in pixels, counts as being there. */
const edge = 48

/** Keeps the end of the chat in view while it grows, until the user scrolls up. */
export function useChatScroll(onTop: () => void) {
  const body = shallowRef<HTMLElement>()
  let allowAutoScroll = true
  let lastTop = 0

  function stayAtEnd() {
    if (allowAutoScroll && body.value) body.value.scrollTop = body.value.scrollHeight
  }

  // Streamed text, pictures and order cards all grow after their row was drawn.
  watch(body, (element, _, onCleanup) => {
    if (!element) return
    const observer = new ResizeObserver(stayAtEnd)
    for (const watched of [element, ...element.children]) observer.observe(watched)
    onCleanup(() => observer.disconnect())
  })

  function scrollToBottom() {
    allowAutoScroll = true
    requestAnimationFrame(stayAtEnd)
  }

  function holdPosition() {
    allowAutoScroll = false
  }

  function onScroll() {
    if (!body.value) return
    const { scrollTop, scrollHeight, clientHeight } = body.value
    if (scrollHeight - scrollTop - clientHeight < edge) allowAutoScroll = true
    else if (scrollTop < lastTop) {
      allowAutoScroll = false
      if (scrollTop < edge) onTop()
    }
    lastTop = scrollTop
  }

  /** Makes a change above the visible messages without moving them. */
  async function keepInView(change: () => void) {
    const element = body.value
    const fromEnd = element ? element.scrollHeight - element.scrollTop : 0
    holdPosition()
    change()
    await nextTick()
    if (element) element.scrollTop = element.scrollHeight - fromEnd
  }

  return { body, scrollToBottom, holdPosition, onScroll, keepInView }
}
