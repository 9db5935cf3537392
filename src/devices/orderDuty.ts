interface Handled {
  shop: number
  id: number
}

/** The broadcast can overtake the order event itself, so the other windows wait before they drop the order. */
const forgetDelay = 1000

/**
 * Several windows may show the same shop, but only one of them prints, accepts and rings: the one that holds the shop's
 * lock. When it closes, the next takes over.
 */
export function createOrderDuty({ takeOver, forget }: { takeOver: () => void; forget: (orderId: number) => void }) {
  let shop = 0
  let held = false
  let leave = () => {}

  const channel = 'BroadcastChannel' in globalThis ? new BroadcastChannel('handled-orders') : undefined
  channel?.addEventListener('message', ({ data }: MessageEvent<Handled>) => {
    setTimeout(() => {
      if (data.shop === shop) forget(data.id)
    }, forgetDelay)
  })

  function begin() {
    held = true
    takeOver()
  }

  return {
    get held() {
      return held
    },
    /** The windows that wait must not ring for this order when they take over. */
    broadcastHandled: (handled: Handled) => channel?.postMessage(handled),
    /** 0: this window takes no part. */
    claim(merchantId: number) {
      if (merchantId === shop) return
      leave()
      leave = () => {}
      held = false
      shop = merchantId
      if (!merchantId) return
      // Pages opened over plain http have no locks.
      if (!navigator.locks) return begin()
      const waiting = new AbortController()
      leave = () => waiting.abort()
      navigator.locks
        .request(
          `orders-of-shop-${merchantId}`,
          { signal: waiting.signal },
          () =>
            new Promise<void>((release) => {
              if (waiting.signal.aborted) return release()
              leave = release
              begin()
            }),
        )
        .catch(() => {
          if (!waiting.signal.aborted) begin()
        })
    },
  }
}
