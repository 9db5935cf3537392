import type { Socket } from 'socket.io-client'

const firstDelay = 1000
const longestDelay = 30_000
/** A shorter drop is not worth a notice. */
const reportAfter = 5000

/**
 * The socket client reconnects by itself after a network failure, but gives up when the server ends or refuses the
 * connection. This retries in those cases, with a growing delay, and reports every drop that lasts. Returns a function
 * that ends it.
 */
export function reconnectWhenDropped(socket: Socket, report: { lost: () => void; restored: () => void }): () => void {
  let attempts = 0
  let connectedAt = 0
  let isReported = false
  let isStopped = false
  let retryTimer: ReturnType<typeof setTimeout> | undefined
  let reportTimer: ReturnType<typeof setTimeout> | undefined

  function retry() {
    if (isStopped) return
    reportTimer ??= setTimeout(() => {
      isReported = true
      report.lost()
    }, reportAfter)
    if (socket.active) return
    clearTimeout(retryTimer)
    retryTimer = setTimeout(() => socket.connect(), Math.min(firstDelay * 2 ** attempts++, longestDelay))
  }

  socket.on('connect', () => {
    connectedAt = Date.now()
    clearTimeout(reportTimer)
    reportTimer = undefined
    if (isReported) report.restored()
    isReported = false
  })
  socket.on('connect_error', retry)
  socket.on('disconnect', () => {
    // A server that accepts and drops at once must not be asked every second.
    if (Date.now() - connectedAt >= longestDelay) attempts = 0
    retry()
  })

  return () => {
    isStopped = true
    clearTimeout(retryTimer)
    clearTimeout(reportTimer)
  }
}
