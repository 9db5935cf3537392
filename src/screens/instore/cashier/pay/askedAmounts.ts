const byShop = new Map<number, Set<string>>()

/**
 * The amounts without goods that a shop's guests were asked for in this window, by order number. They may pay by phone when the
 * cashier has gone on to the next guest, or to another table.
 */
export function askedAmountsOf(merchantId: number) {
  const asked = byShop.get(merchantId) ?? new Set()
  byShop.set(merchantId, asked)
  return asked
}
