import { thisComputer } from '@/core/computer'
import { persistedKey } from '@/core/persistedKey'
import { readJson } from '@/core/storedJson'
import type { AwaitOrder } from './merchant'

/** Each order that is held at a counter has an entry of its own, so windows can't undo each other's changes. */
const entriesOf = (shop: number) => `${persistedKey}-Held-${shop}-`
const keyOf = (shop: number, { await_id }: AwaitOrder) => entriesOf(shop) + await_id

/** What was taken away here. If it comes back, another window has changed it before it heard of that. */
const removed = new Set<string>()

function write(key: string, text: string) {
  removed.delete(key)
  thisComputer().storage.write(key, text)
}
function remove(key: string) {
  removed.add(key)
  thisComputer().storage.remove(key)
}

/** The orders that are held at a shop, the newest first. Their guests still have to pay, so they outlive a sign-out. */
export function heldOrdersOf(shop: number): AwaitOrder[] {
  const { storage } = thisComputer()
  const keys = new Set(storage.keys().filter((key) => key.startsWith(entriesOf(shop))))
  // Nothing that was taken back just now.
  for (const key of removed) if (keys.delete(key)) remove(key)
  return [...keys]
    .flatMap((key) => readJson<AwaitOrder>(() => storage.read(key)) ?? [])
    .sort((one, other) => other.created_at - one.created_at)
}

/** Whether a change of this entry, which another window has made, is one of the shop's held orders. */
export const isHeldAt = (shop: number, key: string | null) => !!key?.startsWith(entriesOf(shop))

/** Writes what this window has changed since `known`, and nothing else. */
export function saveHeldOrders(shop: number, known: readonly AwaitOrder[], orders: readonly AwaitOrder[]) {
  if (!shop) return
  const textsOf = (list: readonly AwaitOrder[]) => new Map(list.map((one) => [keyOf(shop, one), JSON.stringify(one)]))
  const [before, now] = [textsOf(known), textsOf(orders)]
  for (const key of before.keys()) if (!now.has(key)) remove(key)
  for (const [key, text] of now) if (before.get(key) !== text) write(key, text)
}

/** Takes over a list that an earlier version has stored. Tells whether that is needed no more. */
export function takeOverHeldOrders(shop: number, orders: readonly AwaitOrder[]): boolean {
  const known = new Set(heldOrdersOf(shop).map((one) => keyOf(shop, one)))
  const missing = orders.filter((one) => !known.has(keyOf(shop, one)))
  saveHeldOrders(shop, [], missing)
  return missing.every((one) => localStorage.getItem(keyOf(shop, one)))
}
