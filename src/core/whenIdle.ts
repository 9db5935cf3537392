const longestWait = 3000
const waitWithoutIdle = 1000

/** For what may wait until the page stands and has nothing else to do. */
export function whenIdle(run: () => void) {
  if ('requestIdleCallback' in window) requestIdleCallback(run, { timeout: longestWait })
  else setTimeout(run, waitWithoutIdle)
}
