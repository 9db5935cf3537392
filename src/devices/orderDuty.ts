/**
 * Several windows may show the same shop, but only one of them prints, accepts and rings: the one that holds the shop's
 * lock. When it closes, the next takes over.
 */
export function createOrderDuty(takeOver: () => void) {
  let shop = 0
  let held = false
  let leave = () => {}

  function begin() {
    held = true
    takeOver()
  }

  return {
    get held() {
      return held
    },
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
