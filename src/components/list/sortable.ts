import Sortable from 'sortablejs'
import { watch, type Ref } from 'vue'

/** Takes an item out at one index and puts it in at another. False when that lies outside the list. */
export function moveItem(list: unknown[], from: number, to: number): boolean {
  if (from === to || to < 0 || to >= list.length) return false
  list.splice(to, 0, ...list.splice(from, 1))
  return true
}

/** Lets the children of an element be dragged. Give each a DragHandle too, for the keyboard. */
export function useSortable(container: Readonly<Ref<HTMLElement | null>>, move: (from: number, to: number) => void) {
  watch(
    container,
    (element, _, onCleanup) => {
      if (!element) return
      let follower: Node | null = null
      const sortable = Sortable.create(element, {
        animation: 150,
        // A finger that moves at once scrolls.
        delay: 150,
        delayOnTouchOnly: true,
        onChoose: ({ item }) => void (follower = item.nextSibling),
        onEnd({ item, oldIndex = 0, newIndex = oldIndex }) {
          // Vue orders the elements; it must find them as it left them.
          element.insertBefore(item, follower)
          move(oldIndex, newIndex)
        },
      })
      onCleanup(() => sortable.destroy())
    },
    { flush: 'post' },
  )
}
