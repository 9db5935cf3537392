import type { Order } from '@/api/OrderApi'
import { Flag } from '@/api/codes/flag'
import { OrderStatus, OrderType } from '@/api/codes/order'
import type { Computer } from '@/core/computer'
import { claimDuty } from '@/core/duty'
import { IncomingState, isWaiting, openOrderBook, stateOf, type OrderRecord } from './orderBook'
import { isAddition, lastLineOf, needsTicket, orderedAfter } from './orderRules'

/** The printers that print by themselves, by their keys. */
export interface TicketPrinters {
  isOn(printer: string): boolean
  /** Those that print an order like this. */
  of(order: Order): string[]
  /** Both fail with the reason in words. */
  reach(printer: string): Promise<void>
  print(order: Order, printer: string): Promise<void>
}

/** The back end. Each call fails when no answer comes. */
export interface OrderSource {
  /** When (ms, by this computer's clock) an order came that nobody has heard. */
  cameAt(order: Order): number
  /** Finds nothing when the order is gone or may not be read. */
  read(id: number): Promise<Order | undefined>
  /**
   * Everything that waits to be accepted, what else has come since this time (ms), and the tables that may have ordered
   * more. Nothing where this account may not read orders.
   */
  readSince(time: number): Promise<Order[] | undefined>
  accept(id: number): Promise<'accepted' | 'cancelled' | 'refused'>
}

/** What the people at this window see and hear. */
export interface ShopSignals {
  showWaiting(ids: number[]): void
  ring(isOn: boolean): void
  announce(order: Order): void
  tellAccepted(order: Order): void
  /** Somebody has to accept an order that was to be accepted by itself: it has no printer, or the back end refuses. */
  askToAccept(order: Order, isPrinted: boolean): void
  showUnprinted(tickets: UnprintedTickets[]): void
}
export interface UnprintedTickets {
  printer: string
  reason: string
  orders: OrderRecord[]
  /** Somebody has to accept one of them. */
  needPeople: boolean
}

interface DeskTools {
  computer: Computer
  printers: TicketPrinters
  orders: OrderSource
  signals: ShopSignals
  /** Operators who look into a shop hear of its orders, but aren't called to accept them. */
  isShopStaff: boolean
  acceptsByItself(): boolean
}

/** In milliseconds. */
const times = {
  /** While something is left to do. */
  betweenLooks: 1000,
  /** When another window has heard of an order, this one usually does in a moment. */
  ownNews: 1000,
  firstPause: 2000,
  longestPause: 60_000,
  /** Somebody may forget the dialog in which he decides about an order. */
  longestDecision: 2 * 60_000,
  /** The clocks of shop and server may differ by as much. */
  clockDifference: 5 * 60_000,
  /** Longer ago nobody cooks what was accepted. */
  longestAbsence: 24 * 3_600_000,
}
const backEnd = 'back end'

/**
 * Handles the orders of one shop in one of its windows. Whatever happens only adds to the shop's book; then `follow` does
 * what is still to be done for each order.
 */
export function openOrderDesk(
  shop: number,
  { computer, printers, orders, signals, isShopStaff, acceptsByItself }: DeskTools,
) {
  const { clock } = computer
  const book = openOrderBook(shop, computer, (record, before) => {
    // Whoever has printed on it, it is there again.
    for (const [printer, line] of Object.entries(record.tickets))
      if (line > (before?.tickets[printer] ?? 0)) pauses.delete(printer)
    follow()
  })
  const duty = claimDuty(`orders-of-shop-${shop}`, computer, follow)
  /** The orders that are worked on right now, and the tickets on their way to a printer. */
  const inHand = new Set<number>()
  const printing = new Set<Promise<void>>()
  /** Somebody decides about them in this window. */
  const paused = new Set<number>()
  /** What failed is left alone for a while, each time longer: a printer by its key, or the back end. */
  const pauses = new Map<string, { since: number; length: number; reason: string }>()
  /**
   * The connection by which this window hears, named by its beginning, with its last sign of life (ms). What was pushed
   * before it has to be read, once.
   */
  let connection: { since: number; until: number; isGapRead: boolean } | undefined
  let isReading = false
  let isClosed = false
  let stopWaiting = () => {}

  /** An order has come, or is seen as it stands now. What is past needs no ticket. */
  function enter(order: Order, cameAt = clock.now(), isPast = !needsTicket(order, clock.now() - cameAt)) {
    const before = book.get(order.id)
    const { lastLine: known } = before
    const state = Math.max(before.state, stateOf(order, isShopStaff))
    const lastLine = lastLineOf(order)
    if (lastLine <= known) {
      book.add(order.id, { state })
      if (!needsTicket(order, clock.now() - before.cameAt)) giveUp(order.id)
      return
    }
    // What nobody has accepted yet wasn't cooked.
    const isCooked = !isWaiting({ ...before, state })
    /** Until which line a printer needn't print it. One that already had to goes on from its own last line. */
    const printedBy = (printer: string) => (isCooked && !(printer in before.tickets) ? known : 0)
    const ordered = isPast ? [] : printers.of(orderedAfter(known, order))
    book.add(order.id, {
      state,
      lastLine,
      cameAt,
      number: String(order.type_number || order.merchant_number || order.id),
      told: isPast ? lastLine : 0,
      givenUp: isPast && isCooked ? lastLine : 0,
      tickets: Object.fromEntries(ordered.map((printer) => [printer, printedBy(printer)])),
    })
  }

  /** Not for hours where the clock was set back since then. */
  const isWithin = (since: number, length: number) => since <= clock.now() && clock.now() < since + length
  // What is left to do for an order: to tell of it, to print it, and then to accept it.
  const isToTell = ({ told, lastLine }: OrderRecord) => told < lastLine
  const unprintedBy = ({ tickets, lastLine, givenUp }: OrderRecord) =>
    Object.keys(tickets).filter((printer) => Math.max(tickets[printer]!, givenUp) < lastLine)
  const owing = (record: OrderRecord) => unprintedBy(record).filter(printers.isOn)
  const isPrinted = ({ tickets, lastLine }: OrderRecord) => Object.values(tickets).some((last) => last >= lastLine)
  const isToAccept = (record: OrderRecord) =>
    isWaiting(record) && !record.byHand && isPrinted(record) && acceptsByItself()
  /** `isPrintable` leaves out the printers that can't be reached. */
  const isUnfinished = (record: OrderRecord, isPrintable = owing(record).length > 0) =>
    isToTell(record) || isPrintable || isToAccept(record)

  /** No printer is to print it first. Where people accept all orders that is no news. */
  const isLeftToPeople = (record: OrderRecord) =>
    isWaiting(record) && acceptsByItself() && !isPrinted(record) && !owing(record).length
  /** What happens to it elsewhere still matters here. */
  const isPending = (record: OrderRecord) => isWaiting(record) || owing(record).length > 0
  const isDecidedAbout = ({ pausedAt, resumedAt }: OrderRecord) =>
    pausedAt > resumedAt && isWithin(pausedAt, times.longestDecision)
  const rings = (record: OrderRecord) => record.state === IncomingState.acceptanceAloud && !isDecidedAbout(record)

  /** Does what follows from the book, whatever has happened. */
  function follow() {
    stopWaiting()
    if (isClosed) return
    const { entries } = book
    const records = entries.map(([, record]) => record)
    signals.showWaiting(entries.flatMap(([id, record]) => (isWaiting(record) ? id : [])))
    signals.ring(duty.held && records.some(rings))
    signals.showUnprinted(duty.held ? unprinted(records) : [])
    if (!duty.held) return
    const hasGap = !!connection && !connection.isGapRead
    if (hasGap) void fillGap(connection!)
    else if (connection) book.complete(connection.until)
    for (const [id, record] of entries) if (isDue(record)) void handle(id)
    if (hasGap || records.some((record) => isUnfinished(record) || isDecidedAbout(record)))
      stopWaiting = clock.after(times.betweenLooks, follow)
  }
  const unprinted = (records: OrderRecord[]): UnprintedTickets[] =>
    [...pauses].flatMap(([printer, { reason }]) => {
      const missed = records.filter((record) => owing(record).includes(printer))
      const needPeople = missed.some((record) => isWaiting(record) && !isToAccept(record))
      return missed.length ? { printer, reason, orders: missed, needPeople } : []
    })

  function isPausing(what: string) {
    const pause = pauses.get(what)
    return !!pause && isWithin(pause.since, pause.length)
  }
  const rested = (record: OrderRecord) => owing(record).filter((printer) => !isPausing(printer))
  const isDue = (record: OrderRecord) =>
    !isPausing(backEnd) && !isWithin(record.cameAt, times.ownNews) && isUnfinished(record, rested(record).length > 0)

  /** Several orders may fail together: that counts once. */
  function leaveAlone(what: string, error: unknown) {
    if (isPausing(what)) return
    const length = Math.min((pauses.get(what)?.length ?? times.firstPause / 2) * 2, times.longestPause)
    pauses.set(what, { since: clock.now(), length, reason: String(error) })
  }
  async function attempt<Result>(what: string, run: () => Promise<Result>) {
    try {
      const result = await run()
      pauses.delete(what)
      return result
    } catch (error) {
      leaveAlone(what, error)
      throw error
    }
  }

  /** Tells of an order, prints it and accepts it, as far as that is still to be done. Without `news` it is read again. */
  async function handle(id: number, news?: Order) {
    if (inHand.has(id)) return
    inHand.add(id)
    try {
      const { lastLine } = book.get(id)
      const order = news ?? (await readAgain(id))
      if (!order || isClosed || !duty.held) return
      const isNew = isToTell(book.get(id))
      if (isNew) {
        book.add(id, { told: book.get(id).lastLine })
        signals.announce(order)
      }
      // Goods that guests add while it prints aren't on these tickets.
      await print(order, news ? lastLineOf(news) : Math.max(lastLine, lastLineOf(order)), !!news)
      if (isClosed) return
      if (isToAccept(book.get(id))) await accept(order)
      else if (isNew && isLeftToPeople(book.get(id))) signals.askToAccept(order, false)
    } catch (error) {
      // After a pause it is tried again.
      console.warn('[订单]', error)
    } finally {
      inHand.delete(id)
      follow()
    }
  }

  /** The order as it stands now, once something can be done for it. */
  async function readAgain(id: number) {
    const record = book.get(id)
    const reached = rested(record).map((printer) =>
      printers.reach(printer).then(
        () => true,
        (error: unknown) => leaveAlone(printer, error),
      ),
    )
    if (!isUnfinished(record, (await Promise.all(reached)).includes(true))) return undefined
    const order = await attempt(backEnd, () => orders.read(id))
    if (order) enter(order)
    else {
      giveUp(id)
      book.add(id, { byHand: 1 })
    }
    return order
  }

  /** Until this line. */
  async function print(order: Order, line: number, isNews: boolean) {
    for (const printer of owing(book.get(order.id))) {
      if (isClosed || (!isNews && isPausing(printer))) continue
      const { tickets, givenUp } = book.get(order.id)
      const last = Math.max(tickets[printer] ?? 0, givenUp)
      const lacking = orderedAfter(last, order)
      // It may print what guests order first, but not what they add.
      const isWanted = !last || (!!lacking.goods?.length && printers.of(lacking).includes(printer))
      const ticket = attempt(printer, async () => isWanted && printers.print(lacking, printer)).then(
        () => book.add(order.id, { tickets: { [printer]: line } }),
        () => {},
      )
      printing.add(ticket)
      await ticket
      printing.delete(ticket)
    }
  }
  /** Nobody needs its tickets any more. */
  function giveUp(id: number) {
    const { lastLine } = book.get(id)
    book.add(id, { told: lastLine, givenUp: lastLine })
  }

  async function accept(order: Order) {
    const outcome = await attempt(backEnd, () => orders.accept(order.id))
    book.add(order.id, outcome === 'refused' ? { byHand: 1 } : { state: IncomingState.handled })
    if (isClosed) return
    if (outcome === 'accepted') signals.tellAccepted(order)
    if (outcome === 'refused') signals.askToAccept(order, true)
  }

  /** Such orders are read long after they came, as guests may order more. */
  const isSeated = ({ types, is_scheduled }: Order) => types === OrderType.inStore && is_scheduled !== Flag.on

  /** Reads what was pushed while no window heard it. */
  async function fillGap(before: NonNullable<typeof connection>) {
    if (isReading || isPausing(backEnd)) return
    isReading = true
    const askedAt = clock.now()
    const { beganAt, completeUntil } = book.moments()
    // A shop that is opened here for the first time gets no tickets of earlier orders.
    const isNew = completeUntil < beganAt
    const pending = pendingOrders()
    const since = Math.max(beganAt, completeUntil - times.clockDifference, askedAt - times.longestAbsence)
    try {
      const found = await attempt(backEnd, () => orders.readSince(since))
      if (isClosed) return
      for (const order of found ?? []) {
        const cameAt = Math.min(orders.cameAt(order), askedAt)
        if (cameAt < since && !book.get(order.id).lastLine && (isNew || isSeated(order))) enter(order, cameAt, true)
        // What the book doesn't hold came after the time until which it was complete.
        else enter(order, order.is_scheduled === Flag.on ? askedAt : Math.max(cameAt, completeUntil))
        if (isUnfinished(book.get(order.id))) void handle(order.id, order)
      }
      for (const id of found ? pending : []) if (!found!.some((order) => order.id === id)) await check(id)
      if (isClosed) return
      before.isGapRead = true
      book.complete(askedAt)
    } catch (error) {
      // After a pause it is tried again.
      console.warn('[订单]', error)
    } finally {
      isReading = false
      follow()
    }
  }

  function resume(id: number) {
    paused.delete(id)
    if (isWaiting(book.get(id))) book.add(id, { resumedAt: clock.now() })
  }

  const pendingOrders = () => book.entries.flatMap(([id, record]) => (isPending(record) ? id : []))

  /** For an order that was pending until now, and seems to be over. */
  async function check(id: number) {
    const order = await attempt(backEnd, () => orders.read(id))
    if (order) return enter(order)
    book.add(id, { state: IncomingState.handled })
    giveUp(id)
  }

  return {
    get isOnDuty() {
      return duty.held
    },
    knows: (id: number) => book.get(id).lastLine > 0,
    /** An order was pushed. */
    receive(order: Order) {
      enter(order)
      // What guests add doesn't tell what else is owed.
      const news = isAddition(order) ? undefined : order
      if (duty.held && isUnfinished(book.get(order.id))) void handle(order.id, news)
    },
    /** Whatever was pushed between these moments (ms) has arrived here. */
    hear(since: number, until: number) {
      if (connection?.since !== since) connection = { since, until, isGapRead: false }
      connection.until = until
      follow()
    },
    /** Somebody has accepted, cancelled or finished it. */
    handled: (id: number) => book.add(id, { state: IncomingState.handled }),
    /** The back end has refused what somebody did here: during a cut, others may have handled what still rings. */
    async refused() {
      for (const [id, record] of book.entries) {
        // Nothing is found where this account may not read orders: they ring on.
        const order = isWaiting(record) && (await orders.read(id).catch(() => undefined))
        if (order) enter(order)
      }
    },
    /** Money went back, or was refused to go back: the order may still wait. */
    async refunded(id: number) {
      while (!isClosed && isPending(book.get(id))) {
        try {
          return await check(id)
        } catch {
          await new Promise<void>((resolve) => clock.after(pauses.get(backEnd)?.length ?? 0, resolve))
        }
      }
    },
    /** Somebody has printed the whole order on one of these printers, which also accepts it if it waits for that. */
    printed: (order: Order, printer: string) =>
      book.add(order.id, {
        tickets: { [printer]: lastLineOf(order) },
        byHand: Number(order.status === OrderStatus.toAccept),
      }),
    /** It came before this computer printed for its shop. */
    printToo: (order: Order) =>
      book.add(order.id, { tickets: Object.fromEntries(printers.of(order).map((printer) => [printer, 0])) }),
    /** The printers that owe tickets, by their keys, also those that were removed. */
    owingPrinters: () => book.entries.flatMap(([, record]) => unprintedBy(record)),
    /** While somebody decides about an order it needn't ring. */
    pause(id: number) {
      if (!isWaiting(book.get(id))) return
      paused.add(id)
      book.add(id, { pausedAt: clock.now() })
    },
    resume,
    /** Leaves the orders to the next window, but not a ticket that is half printed. */
    close() {
      isClosed = true
      stopWaiting()
      for (const id of paused) resume(id)
      book.close()
      signals.showWaiting([])
      signals.ring(false)
      signals.showUnprinted([])
      void Promise.all(printing).then(() => duty.leave())
    },
  }
}
export type OrderDesk = ReturnType<typeof openOrderDesk>
