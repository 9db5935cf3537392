import type { Order } from '@/api/OrderApi'
import { OrderStatus } from '@/api/codes/order'
import type { Computer } from '@/core/computer'
import { orderPrefix } from '@/core/fullStorage'
import { isSame } from '@/core/merge'
import { readJson } from '@/core/storedJson'
import { ringsUntilTaken } from './orderRules'

/**
 * What an incoming order waits for: nothing → one of the two acceptances → handled. Steps may be left out, but none is taken
 * back: an order that was handled never waits again.
 */
export const IncomingState = {
  /** It isn't paid yet. */
  nothing: 0,
  /** The shop has to accept it, and isn't called by a sound. */
  acceptance: 1,
  /** It rings until the shop accepts it. */
  acceptanceAloud: 2,
  /** It was accepted, cancelled or finished. */
  handled: 3,
}

export function stateOf(order: Order, isShopStaff: boolean) {
  if (order.status === OrderStatus.toAccept)
    return ringsUntilTaken(order, isShopStaff) ? IncomingState.acceptanceAloud : IncomingState.acceptance
  return [OrderStatus.toPay, OrderStatus.paying].includes(order.status) ? IncomingState.nothing : IncomingState.handled
}

/**
 * What this computer knows of an order: its state, and how far it was announced (`told`) and printed (`tickets`). Several
 * windows write at the same time, so each number only grows, and the records of two windows can be merged in any order.
 */
export interface OrderRecord {
  /** As people call it. */
  number: string
  /** An `IncomingState`. */
  state: number
  /** When (ms) it came here. */
  cameAt: number
  /** The id of its newest line of goods; 0 until it has come. What guests at a table add is told and printed, too. */
  lastLine: number
  /** The last line that the shop was told of. */
  told: number
  /** By the key of each printer that is to print it: the last line that it has printed. */
  tickets: Record<string, number>
  /** The last line whose tickets nobody needs any more, printed or not. */
  givenUp: number
  /** The computer leaves it to people: somebody has printed it, or the back end refuses to accept it or to show it here. */
  byHand: number
  /** When (ms) somebody began to decide about it, and stopped. */
  pausedAt: number
  resumedAt: number
}
export type OrderFacts = Partial<OrderRecord>

const unknown: OrderRecord = {
  number: '',
  state: IncomingState.nothing,
  cameAt: 0,
  lastLine: 0,
  told: 0,
  tickets: {},
  givenUp: 0,
  byHand: 0,
  pausedAt: 0,
  resumedAt: 0,
}

/** Between these moments (ms) the book of a shop holds every order. */
interface Moments {
  beganAt: number
  completeUntil: number
}

const recordKey = new RegExp(`^${orderPrefix}\\d+-(\\d+)$`)
/** In milliseconds. */
const keptFor = 3 * 86_400_000
/** In milliseconds. So far back orders are looked for after the clock was set back. */
const longestDoubt = 600_000
const waiting = [IncomingState.acceptance, IncomingState.acceptanceAloud]
export const isWaiting = ({ state }: OrderRecord) => waiting.includes(state)

type Numbers = Record<string, number>
function grown(one: Numbers, other: Numbers = {}) {
  const result = { ...one }
  for (const [key, value] of Object.entries(other)) result[key] = Math.max(result[key] ?? 0, value)
  return result
}
const merged = ({ number, tickets, ...one }: OrderRecord, { number: name, tickets: more, ...other }: OrderFacts) =>
  ({ ...grown(one, other as Numbers), number: number || name || '', tickets: grown(tickets, more) }) as OrderRecord

const isDone = ({ state, tickets, lastLine, givenUp }: OrderRecord) =>
  state === IncomingState.handled && Object.values(tickets).every((last) => Math.max(last, givenUp) >= lastLine)
/**
 * `lastLine` is stored as `round`: a window that was opened before an update may still read and write it. With a `time`, an
 * entry gives way when the storage is full.
 */
const textOf = (record: OrderRecord) =>
  JSON.stringify({
    ...record,
    lastLine: undefined,
    round: record.lastLine,
    time: isDone(record) ? record.cameAt : undefined,
  })
function factsIn(text: string | null): OrderFacts {
  const { round = 0, time: _time, ...facts } = readJson<OrderFacts & { round?: number; time?: number }>(() => text, {})
  return { ...facts, lastLine: round }
}

/** The shops that were opened on this computer. */
export const openedShops = ({ storage }: Computer) =>
  storage.keys().flatMap((key) => Number(new RegExp(`^${orderPrefix}(\\d+)$`).exec(key)?.[1]) || [])

/**
 * The orders of one shop as all windows of this computer know them. It outlives the windows. Without a storage it is this
 * window's own.
 */
export function openOrderBook(
  shop: number,
  { storage, clock }: Computer,
  changed: (record: OrderRecord, before?: OrderRecord) => void,
) {
  const momentsKey = `${orderPrefix}${shop}`
  const keyOf = (id: number) => `${momentsKey}-${id}`
  const idIn = (key: string) => (key.startsWith(`${momentsKey}-`) ? Number(recordKey.exec(key)?.[1]) : 0)

  const records = new Map<number, OrderRecord>()
  const isOver = (record: OrderRecord) => !isWaiting(record) && record.cameAt + keptFor < clock.now()
  for (const key of storage.keys().filter((one) => recordKey.test(one))) {
    const record = merged(unknown, factsIn(storage.read(key)))
    if (isOver(record)) storage.remove(key)
    else if (idIn(key)) records.set(idIn(key), record)
  }
  function forgetOld() {
    for (const [id, record] of records) {
      if (!isOver(record)) continue
      records.delete(id)
      storage.remove(keyOf(id))
    }
  }

  // A new book lacks what waits already.
  let known: Moments = { beganAt: clock.now(), completeUntil: 0 }
  function write(moments: Moments) {
    known = moments
    storage.write(momentsKey, JSON.stringify(moments))
  }
  /** As far as any window of this computer knows. */
  function moments(): Moments {
    known = readJson(() => storage.read(momentsKey), known)
    const { beganAt, completeUntil } = known
    const setBack = Math.max(beganAt, completeUntil) - clock.now()
    if (setBack > 0) {
      // The clock was set back. How far the book goes is uncertain now, but it has been kept for as long as before.
      const began = beganAt - setBack
      const certain = Math.max(began, clock.now() - longestDoubt)
      write({ beganAt: began, completeUntil: Math.min(completeUntil, certain) })
    }
    return known
  }
  write(moments())

  /** Adds what other windows know, and tells them what they lack. */
  function learn(id: number, facts: OrderFacts, stored = storage.read(keyOf(id))) {
    const before = records.get(id)
    const others = factsIn(stored)
    const known = merged(before ?? unknown, others)
    const record = merged(known, { cameAt: known.cameAt || clock.now(), ...facts })
    if (!isSame(record, others)) storage.write(keyOf(id), textOf(record))
    if (isSame(record, before)) return
    records.set(id, record)
    changed(record, before)
  }

  const stopFollowing = storage.follow((key, text) => {
    if (idIn(key) && text) learn(idIn(key), {}, text)
  })

  return {
    moments,
    get entries() {
      return [...records]
    },
    get: (id: number) => records.get(id) ?? unknown,
    add: (id: number, facts: OrderFacts) => learn(id, facts),

    /** All orders that came until then (ms) are in the book. */
    complete(until: number) {
      const { beganAt, completeUntil } = moments()
      if (until <= completeUntil || until > clock.now()) return
      write({ beganAt, completeUntil: until })
      forgetOld()
    },
    close: stopFollowing,
  }
}
