import type { Socket } from 'socket.io-client'

const firstDelay = 1000
const longestDelay = 30_000

/**
 * The socket client reconnects by itself after a network failure, but gives up when the server ends or refuses the
 * connection. This retries in those cases, with a growing delay. Returns a function that stops the retries.
 */
export function reconnectWhenDropped(socket: Socket, report: { lost: () => void; restored: () => void }): () => void {
  let attempts = 0
  let connectedAt = 0
  let isReported = false
  let isStopped = false
  let timer: ReturnType<typeof setTimeout> | undefined

  function retry() {
    if (isStopped || socket.active) return
    // A single drop that the first retry mends is not worth a notice.
    if (attempts && !isReported) {
      isReported = true
      report.lost()
    }
    clearTimeout(timer)
    timer = setTimeout(() => socket.connect(), Math.min(firstDelay * 2 ** attempts++, longestDelay))
  }

  socket.on('connect', () => {
    connectedAt = Date.now()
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
    clearTimeout(timer)
  }
}
