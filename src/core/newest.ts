import { getCurrentScope, watch, type Ref } from 'vue'

/** Whether the component that asked for it is still there, for what goes on after an `await`. */
export function useStillHere() {
  const scope = getCurrentScope()
  return () => scope?.active !== false
}

/**
 * For answers that may come late or in another order: only the newest question's counts, and none after the component
 * has gone.
 *
 *     const reads = useNewest()
 *     async function load() {
 *       const isNewest = reads.begin()
 *       const answer = await fetchShop()
 *       if (isNewest()) shop.value = answer
 *     }
 */
export const useNewest = () => createNewest(useStillHere())

/** The same outside components, or where an answer counts also after the component has gone. */
export function createNewest(isWanted = () => true) {
  let newest = 0

  /** For what belongs to the question that was begun last, and ends with it. */
  function current() {
    const mine = newest
    return () => mine === newest && isWanted()
  }
  /** No answer is wanted any more. */
  function drop() {
    newest++
  }
  function begin() {
    drop()
    return current()
  }
  return { begin, current, drop }
}

/**
 * For an answer that closes the drawer or dialog that asked for it: what the user has opened there since stays open. The
 * result tells whether nothing was, so that the input may be emptied too.
 *
 *     const close = closeLater(isOpen)
 *     await addShops(picked.value)
 *     close()
 */
export function closeLater<Opened>(opened: Ref<Opened>) {
  let isSame = true
  const stop = watch(
    opened,
    (now, before) => {
      if (!now || before) return
      isSame = false
      stop()
    },
    { flush: 'sync' },
  )
  return () => {
    stop()
    if (isSame) opened.value = (typeof opened.value === 'boolean' ? false : undefined) as Opened
    return isSame
  }
}
