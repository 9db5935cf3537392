import { getCurrentScope } from 'vue'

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
