/*
 * Tests the order desk without a browser, a back end or real time. `startClock` is the only source
 * of time: requests, print jobs, pings and storage events are jobs on it and go on only while a
 * test calls `pass`. The first test has fast-check make up stories, and `play` runs each on two
 * simulated computers, comparing bells and tickets with a model of its own. The other tests use
 * `startShop`, whose storage outlives its desks, so calling `open` again plays a return to the
 * shop. In both, a desk is opened before it first hears of its connection.
 */
import fc from 'fast-check'
import { expect, it, vi } from 'vitest'
import type { Order } from '@/api/OrderApi'
import { Flag } from '@/api/codes/flag'
import { OrderStatus, OrderType } from '@/api/codes/order'
import { createMemory, type Computer } from '@/core/computer'
import { openOrderDesk, type OrderDesk } from './orderDesk'
import { comingTime } from './orderRules'

/** Two computers of a shop with two windows and two printers each, played by a clock of their own against what people expect. */
const shop = 1
/**
 * Not a whole second: order times are rounded down to seconds, so an order placed at this moment
 * is dated 400 ms earlier and looks older than it is.
 */
const start = 1_800_000_000_400
/**
 * One way of a request or message takes this long (ms), so an answer is back after 40 ms.
 */
const tick = 20
const connectingTime = 300
const pingTime = 25_000
/** After trouble, a computer tries again within this time. */
const longestPause = 65_000
/** An order that somebody decides about rings again after this time. */
const longestDecision = 125_000

/**
 * Jobs run one by one in order of time, and for equal times in the order they were added. Even
 * with a delay of 0, a job runs only inside `pass`, never inside `after`.
 */
function startClock() {
  let now = start
  let jobs: { at: number; run: () => void }[] = []
  return {
    now: () => now,
    after(delay: number, run: () => void) {
      const job = { at: now + delay, run }
      jobs.push(job)
      return () => void (jobs = jobs.filter((one) => one !== job))
    },
    async pass(time: number) {
      const end = now + time
      for (;;) {
        // Lets promises settle before the next job is picked, because code after an `await` may
        // add an earlier one. With jobs at 20 and 50, the first may lead to another at 40; without
        // this pause the clock would jump to 50 too soon.
        await new Promise(setImmediate)
        const next = jobs.reduce<(typeof jobs)[number] | undefined>((a, b) => (a && a.at <= b.at ? a : b), undefined)
        if (!next || next.at > end) break
        jobs = jobs.filter((one) => one !== next)
        // While a job runs, the clock shows that job's time, so delays it adds count from there
        // and may still fall within this `pass`.
        now = next.at
        next.run()
      }
      now = end
    },
  }
}

/**
 * Plain data, so that fast-check can shrink and print a failing story. `windows` counts those open
 * on each computer at the beginning; steps may open the second later.
 */
interface Story {
  automatic: boolean
  hasLocks: boolean
  windows: number
  printTime: number
  /** What happens, and how long (ms) nothing does after it. */
  steps: [Step, number][]
}
type Place = { computer: 0 | 1; window: 0 | 1 }
/**
 * `order` is a pick, not an id: it is taken modulo the number of orders so far, so 5 means the
 * third of three. With none yet, `5 % 0` is NaN and the step does nothing.
 */
type Step =
  /** `due`: in seconds, for one that was placed yesterday. */
  | { do: 'order'; types: number; due?: number }
  /** The money goes back, or the guest doesn't get it. */
  | { do: 'refund'; order: number; isGiven: boolean }
  | { do: 'more'; order: number }
  | { do: 'accept'; order: number; by?: Place }
  | (({ do: 'cut'; time: number } | { do: 'reload' | 'close' | 'open' | 'leave' | 'refused' }) & Place)
  | { do: 'break' | 'mend'; computer: 0 | 1; printer: Printer }
  /** Its clock is set, and runs so far (ms) ahead then. */
  | { do: 'clock'; computer: 0 | 1; ahead: number }
  | { do: 'outage'; computer: 0 | 1; time: number }
  /** The connection stands, but answers fail, or come so late (ms). */
  | { do: 'trouble'; computer: 0 | 1; time: number; late: number }
  | { do: 'automatic'; isOn: boolean }
  /** Somebody decides about an order, and takes so long (ms). */
  | ({ do: 'decide'; order: number; takes: number } & Place)

const printerNames = ['counter', 'kitchen'] as const
type Printer = (typeof printerNames)[number]

const place = { computer: fc.constantFrom(0 as const, 1 as const), window: fc.constantFrom(0 as const, 1 as const) }
/**
 * Only 70_000 and 400_000 exceed `longestPause`, so within a story `checkBells` runs after those
 * waits alone. The short ones put steps into the middle of requests and prints.
 */
const someTime = fc.constantFrom(0, tick, 100, 400, 3000, 70_000, 400_000)
/**
 * The weights add up to 22, so about 4 of 22 steps are new orders. `open` stands twice among the
 * window steps to make up for `close` and `leave`, which would otherwise leave many stories
 * without a desk.
 */
const step: fc.Arbitrary<Step> = fc.oneof(
  {
    weight: 4,
    arbitrary: fc.record(
      { do: fc.constant('order' as const), types: fc.constantFrom(1, 2, 3), due: fc.constantFrom(600, 7000) },
      { requiredKeys: ['do', 'types'] },
    ),
  },
  {
    weight: 1,
    arbitrary: fc.record({ do: fc.constant('refund' as const), order: fc.nat(5), isGiven: fc.boolean() }),
  },
  { weight: 2, arbitrary: fc.record({ do: fc.constant('more' as const), order: fc.nat(5) }) },
  {
    weight: 1,
    arbitrary: fc.record(
      { do: fc.constant('accept' as const), order: fc.nat(5), by: fc.record(place) },
      { requiredKeys: ['do', 'order'] },
    ),
  },
  { weight: 1, arbitrary: fc.record({ do: fc.constant('cut' as const), time: someTime, ...place }) },
  {
    weight: 2,
    arbitrary: fc.record({ do: fc.constant('outage' as const), time: someTime, computer: place.computer }),
  },
  {
    weight: 2,
    arbitrary: fc.record({
      do: fc.constant('trouble' as const),
      computer: place.computer,
      time: someTime,
      late: fc.constantFrom(0, 2500),
    }),
  },
  { weight: 1, arbitrary: fc.record({ do: fc.constant('automatic' as const), isOn: fc.boolean() }) },
  {
    weight: 1,
    arbitrary: fc.record({ do: fc.constant('decide' as const), order: fc.nat(5), takes: someTime, ...place }),
  },
  {
    weight: 4,
    arbitrary: fc.record({
      do: fc.constantFrom('reload' as const, 'close', 'open', 'open', 'leave', 'refused'),
      ...place,
    }),
  },
  {
    weight: 2,
    arbitrary: fc.record({
      do: fc.constantFrom('break' as const, 'mend'),
      computer: place.computer,
      printer: fc.constantFrom(...printerNames),
    }),
  },
  {
    weight: 1,
    arbitrary: fc.record({
      do: fc.constant('clock' as const),
      computer: place.computer,
      ahead: fc.constantFrom(0, -5, -40_000, -600_000, 600_000, -8 * 3_600_000, 8 * 3_600_000),
    }),
  },
)
const story: fc.Arbitrary<Story> = fc.record({
  automatic: fc.boolean(),
  hasLocks: fc.boolean(),
  windows: fc.constantFrom(1, 2),
  printTime: fc.constantFrom(100, 1500),
  steps: fc.array(fc.tuple(step, someTime), { maxLength: 10 }),
})

/**
 * `stored` is the back end's truth, and steps change it directly; windows get only copies, by
 * message or by request. After the last step everything is mended, ten minutes pass, and tickets
 * are counted for each dish. An expectation that fails throws, which fast-check takes as a failing
 * story.
 */
async function play(told: Story, openDesk: typeof openOrderDesk) {
  const { hasLocks, windows: opened, printTime, steps } = told
  let { automatic } = told
  const clock = startClock()
  const stored: Order[] = []
  /** Somebody decides about these orders, perhaps in a window that was closed since. */
  const silentUntil = new Map<number, number>()
  let reads = 0
  // The value is worked out when the answer leaves, and copied, so later changes to `stored` don't
  // reach into a window. The job is the clock's, not the window's: what a window has sent still
  // takes effect if it closes meanwhile.
  const answer = <Value>(value: () => Value) =>
    new Promise<Value>((resolve) => clock.after(tick, () => resolve(structuredClone(value()))))

  // Windows of one computer share storage, lock queue, printers and clock. `heardAt` is true time,
  // not the computer's. It stays `start` until a window on duty hears a second ping of its
  // connection, 25.3 s after the opening at the earliest.
  const computers = [0, 1].map((number) => {
    const texts = new Map<string, string>()
    const windows: (ReturnType<typeof open> | undefined)[] = []
    const queue: { window: object; begin: () => void }[] = []
    const printed: Record<Printer, number[]> = { counter: [], kitchen: [] }
    const broken = new Set<string>()
    const trouble = { until: 0, late: 0 }
    const computer = { number, windows, open, printed, broken, trouble, heardAt: start, ahead: 0, leapt: 0 }
    const now = () => clock.now() + computer.ahead

    /** Nothing that a window has begun goes on after it has gone. */
    function open() {
      let isThere = true
      let isCut = false
      let connectedAt = 0
      /** The same by the computer's clock. */
      let heardSince = 0
      const own = {}
      const listeners = new Set<(key: string, text: string | null) => void>()
      // Asked when the job runs, not when it is added, so jobs already waiting fall away with the
      // window. A `wait` then stays pending for good, and the code after it never runs.
      const ifThere = (run: () => void) => () => isThere && run()
      const after = (delay: number, run: () => void) => clock.after(delay, ifThere(run))
      const wait = (delay: number) => new Promise<void>((resolve) => after(delay, resolve))
      // As with a browser's storage events, the window that writes isn't told. The others are told
      // 5 ms later, though they can read the new text at once.
      const tellOthers = (key: string, text: string | null) => {
        for (const other of windows) if (other && other !== window) other.hearStorage(key, text)
      }
      const device: Computer = {
        clock: { now, after },
        storage: {
          keys: () => [...texts.keys()],
          read: (key) => texts.get(key) ?? null,
          write(key, text) {
            texts.set(key, text)
            tellOthers(key, text)
          },
          remove(key) {
            texts.delete(key)
            tellOthers(key, null)
          },
          follow(listener) {
            listeners.add(listener)
            return () => listeners.delete(listener)
          },
        },
        locks: hasLocks
          ? {
              request: ((_: string, { signal }: LockOptions, hold: () => Promise<void> | undefined) => {
                // There is one queue for each computer, whatever the lock's name. Its first entry
                // holds the lock until its `hold` promise ends, its signal aborts or its window
                // dies. A `hold` that returns nothing gives the lock back at once.
                const begin = () => after(1, () => void Promise.resolve(hold()).then(leaveQueue))
                queue.push({ window: own, begin })
                signal?.addEventListener('abort', leaveQueue)
                if (queue.length === 1) begin()
                return new Promise(() => {})
              }) as never,
            }
          : undefined,
      }
      // May be called when the window has no entry any more, and then does nothing. The next one
      // begins only if the first leaves; a window that gives up while it queues mustn't start a
      // second holder.
      function leaveQueue() {
        const position = queue.findIndex((one) => one.window === own)
        if (position >= 0) queue.splice(position, 1)
        if (position === 0) queue[0]?.begin()
      }
      // Moves the back end's time onto this computer's clock. With `ahead` at -40_000, an order of
      // this moment is dated 40 s back, just as `now()` is.
      const cameAt = (order: Order) => comingTime(order) + computer.ahead
      const ask = async <Value>(value: () => Value) => {
        // Cuts and failures are looked at on arrival, after 20 ms, so a cut that comes later lets
        // the answer through. With `late` at 2500, the answer comes after 2540 ms and tells what
        // was true at 40 ms.
        await wait(tick)
        const { until, late } = computer.trouble
        const isTroubled = clock.now() < until
        if (isCut || (isTroubled && !late)) throw new Error('offline')
        const found = await answer(value)
        if (isTroubled) await wait(late)
        return found
      }

      const window = {
        rings: false,
        waiting: [] as number[],
        lacksTickets: false,
        desk: undefined as OrderDesk | undefined,
        enter() {
          window.desk = openDesk(shop, {
            computer: device,
            isShopStaff: true,
            // Only the first computer accepts by itself. `automatic` is read anew at each call, so
            // a step that changes it also reaches desks that are open.
            acceptsByItself: () => automatic && number === 0,
            printers: {
              isOn: () => true,
              of: () => [...printerNames],
              async reach(printer) {
                if (computer.broken.has(printer)) throw new Error('broken')
              },
              async print({ goods }, printer) {
                await wait(printTime)
                // Asked again after the print time, so a printer that breaks meanwhile gives no
                // ticket. Neither does a window that dies during the wait.
                if (computer.broken.has(printer)) throw new Error('broken')
                printed[printer as Printer].push(...goods!.map(({ id }) => id))
              },
            },
            orders: {
              cameAt,
              read: (id) => ask(() => stored.find((order) => order.id === id)),
              readSince(time) {
                // Counted before the request, so attempts that fail count towards the limit at the
                // end, too.
                reads++
                return ask(() =>
                  stored.filter(
                    (order) =>
                      order.status === OrderStatus.toAccept ||
                      order.types === OrderType.inStore ||
                      order.is_scheduled === Flag.on ||
                      cameAt(order) >= time,
                  ),
                )
              },
              accept: (id) =>
                ask(() => {
                  // The outer `accept`, which leaves an order alone that no longer waits; the
                  // answer is 'accepted' in that case, too.
                  accept(id)
                  return 'accepted' as const
                }),
            },
            signals: {
              showWaiting: (ids) => void (window.waiting = [...ids].sort((a, b) => a - b)),
              ring: (isOn) => void (window.rings = isOn),
              announce: () => {},
              tellAccepted: () => {},
              askToAccept: () => {},
              showUnprinted: (tickets) => void (window.lacksTickets = tickets.length > 0),
            },
          })
          // Comes after the desk is set, because `connect` tells it at once if the connection has
          // outlived the desk before it.
          connect()
        },
        leave() {
          // At the choice of shops the connection stays.
          window.desk?.close()
          window.desk = undefined
        },
        die() {
          // The desk isn't closed here, since a page that vanishes has no time to tidy up. Its
          // lock has to go back, though, or no other window could take over.
          isThere = false
          windows[windows.indexOf(window)] = undefined
          leaveQueue()
        },
        cut(time: number) {
          isCut = true
          // Zero stands for no connection. It ends the row of pings and drops messages that are
          // still under way.
          connectedAt = 0
          after(time, () => {
            isCut = false
            connect()
          })
        },
        decide(order: Order | undefined, takes: number) {
          const { desk } = window
          if (!order || !desk) return
          desk.pause(order.id)
          // Silence is allowed for 125 s at most, even if the decision takes 400 s. Once it is
          // made, 20 ms more are allowed. If the window dies first, that job falls away and the
          // 125 s stand.
          silentUntil.set(order.id, clock.now() + longestDecision)
          after(takes, () => {
            if (window.desk === desk) desk.resume(order.id)
            silentUntil.set(order.id, clock.now() + tick)
          })
        },
        // The connection has to stand both when a message is sent and when it arrives. The second
        // window hears it 1 ms after the first, so the two don't act on it in the same moment.
        hear: (run: (desk: OrderDesk) => void) =>
          connectedAt && after(tick + windows.indexOf(window), () => connectedAt && window.desk && run(window.desk)),
        hearStorage: (key: string, text: string | null) =>
          after(5, () => {
            for (const listener of listeners) listener(key, text)
          }),
      }
      function connect() {
        if (connectedAt) window.desk?.hear(heardSince, now())
        after(connectingTime, () => {
          // Another `connect` may have succeeded in these 300 ms, and connecting twice would start
          // a second row of pings.
          if (isCut || connectedAt) return
          connectedAt = clock.now()
          heardSince = now()
          ping(connectedAt)
        })
      }
      function ping(connection: number) {
        // A row of pings belongs to one connection. After a cut and a new connection,
        // `connectedAt` differs, and the old row ends here instead of running beside the new one.
        if (connection !== connectedAt) return
        window.desk?.hear(heardSince, now())
        // The ping at the moment of connecting doesn't count, as it leaves the desk no time to
        // read what it missed.
        if (window.desk?.isOnDuty && connection < clock.now()) computer.heardAt = clock.now()
        after(pingTime, () => ping(connection))
      }
      return window
    }
    return computer
  })

  const everyWindow = () => computers.flatMap(({ windows }) => windows.flatMap((window) => window ?? []))
  const tell = (run: (desk: OrderDesk) => void) => everyWindow().forEach((window) => window.hear(run))
  function accept(id: number) {
    const order = stored.find((one) => one.id === id)
    if (order?.status !== OrderStatus.toAccept) return
    order.status = OrderStatus.preparing
    tell((desk) => desk.handled(id))
  }
  const showing = ({ windows }: (typeof computers)[number]) => windows.filter((window) => window?.desk)
  const openWindow = ({ computer, window }: Place) => {
    const { windows, open } = computers[computer]!
    // A place may hold nothing, a window at the choice of shops, or one with a desk. The last is
    // left alone, because a second `enter` would leave its old desk running beside the new one.
    windows[window] ??= open()
    if (!windows[window].desk) windows[window].enter()
  }
  /** What was ordered, when (ms), and the computers that were in use then. */
  const dishes: { id: number; order: Order; at: number; inUse: number[] }[] = []
  // Has to run before the order's news is copied, since it puts the dish into `goods`; until then,
  // empty `goods` mean a new order. `inUse` fixes who owes a ticket at this moment. Computers
  // opened later may print it but needn't.
  function addDish(order: Order) {
    const { goods } = order
    const id = dishes.length + 1
    // Whoever comes back later can't tell what guests have added just now.
    const isTold = ({ heardAt }: (typeof computers)[number]) => !goods!.length || clock.now() - heardAt < 300_000
    // In a shop's first opening, nobody can tell whether a scheduled order came just before it.
    const isNews = ({ heardAt }: (typeof computers)[number]) => order.is_scheduled !== Flag.on || heardAt > start
    const inUse = computers
      .filter((one) => showing(one).length && isTold(one) && isNews(one))
      .map(({ number }) => number)
    dishes.push({ id, order, at: clock.now(), inUse })
    goods!.push({ id } as never)
  }

  // Only leaps forward are added up, because they make orders look older. From -600_000 to 0 and
  // on to 600_000 makes 1_200_000; the way back adds nothing.
  function setClock(computer: (typeof computers)[number], ahead: number) {
    computer.leapt += Math.max(0, ahead - computer.ahead)
    computer.ahead = ahead
  }

  // A step that finds no window, order or desk it needs does nothing, so any made-up story can be
  // played and shrunk.
  function take(one: Step) {
    const windows = 'computer' in one ? computers[one.computer]!.windows : []
    const window = 'window' in one ? windows[one.window] : undefined
    // A shop's first opening takes some seconds.
    if ((one.do === 'clock' || one.do === 'trouble') && computers[one.computer]!.heardAt === start) return
    if (one.do === 'order') {
      const id = stored.length + 1
      const isEaten = one.types === OrderType.inStore
      const now = Math.floor(clock.now() / 1000)
      const time = one.due ? now - 86_400 : now
      const schedule = one.due ? { is_scheduled: Flag.on, scheduled_time: now + one.due } : { is_scheduled: Flag.off }
      const order = {
        ...{ id, types: one.types, merchant_id: shop, channel: 1, source: '', goods: [], ...schedule },
        ...{ order_time: time, pay_at: time, status: isEaten ? OrderStatus.preparing : OrderStatus.toAccept },
      } as unknown as Order
      stored.push(order)
      addDish(order)
      // Copied when it is sent, as the stored order may have changed by the time the message
      // arrives.
      const news = structuredClone(order)
      tell((desk) => desk.receive(news))
    } else if (one.do === 'more') {
      const order = stored[one.order % stored.length]
      if (order?.types !== OrderType.inStore) return
      addDish(order)
      // An addition is told under the same order id with `types` 100 and only the new goods, while
      // `stored` keeps them all.
      const news = structuredClone({ ...order, types: 100, goods: order.goods!.slice(-1) })
      tell((desk) => desk.receive(news))
    } else if (one.do === 'accept') {
      const order = stored[one.order % stored.length]
      if (!order) return
      accept(order.id)
      // The window where somebody accepted knows at once, even offline. It may hear the same again
      // by message, which must do no harm.
      if (one.by) computers[one.by.computer]!.windows[one.by.window]?.desk?.handled(order.id)
    } else if (one.do === 'refund') {
      const order = stored[one.order % stored.length]
      if (!order) return
      // The desks are told either way, so the message alone doesn't tell them whether the order is
      // cancelled; its status does.
      if (one.isGiven) order.status = OrderStatus.cancelledByShop
      tell((desk) => void desk.refunded(order.id))
    } else if (one.do === 'break') computers[one.computer]!.broken.add(one.printer)
    else if (one.do === 'mend') computers[one.computer]!.broken.delete(one.printer)
    else if (one.do === 'clock') setClock(computers[one.computer]!, one.ahead)
    else if (one.do === 'cut') window?.cut(one.time)
    else if (one.do === 'outage') for (const shown of windows) shown?.cut(one.time)
    else if (one.do === 'trouble') computers[one.computer]!.trouble = { until: clock.now() + one.time, late: one.late }
    else if (one.do === 'automatic') automatic = one.isOn
    else if (one.do === 'decide') window?.decide(stored[one.order % stored.length], one.takes)
    else if (one.do === 'leave') window?.leave()
    else if (one.do === 'refused') void window?.desk?.refused()
    else if (one.do === 'open') openWindow(one)
    else if (one.do === 'close') window?.die()
    else if (one.do === 'reload' && window) {
      window.die()
      openWindow(one)
    }
  }

  /** One window of each computer rings for what its windows show. Without trouble, that is whatever waits. */
  function checkBells(isTroubled: boolean) {
    const waiting = stored.flatMap(({ id, status }) => (status === OrderStatus.toAccept ? id : []))
    const mayBeSilent = (id: number) => (silentUntil.get(id) ?? 0) >= clock.now()
    for (const computer of computers) {
      const windows = showing(computer)
      // In trouble a computer may lag behind the back end, but its windows must still agree with
      // each other, so the first one sets the measure.
      const shown = (isTroubled ? windows[0]?.waiting : waiting) ?? []
      for (const window of windows)
        expect(window!.waiting, `what a window of computer ${computer.number} shows`).toEqual(shown)
      // Silence is excused only if every order shown is being decided about: with 1 paused and 2
      // waiting, the bell has to ring. The length is asked first because `every` is true for an
      // empty list, where silence is required.
      if (shown.length && shown.every(mayBeSilent)) continue
      const ringing = windows.filter((window) => window!.rings).length
      expect(ringing, `computer ${computer.number} rings for ${shown}`).toBe(windows.length && shown.length ? 1 : 0)
    }
  }

  for (const computer of [0, 1] as const)
    for (const window of [0, 1] as const) if (window < opened) openWindow({ computer, window })
  let troubledUntil = 0
  for (const [one, time] of steps) {
    take(one)
    // Cuts, outages and trouble have a `time`. One of 400 ms excuses 65_400 ms, so after a wait of
    // 70_000 the bells must match the back end again.
    if ('time' in one) troubledUntil = Math.max(troubledUntil, clock.now() + one.time + longestPause)
    await clock.pass(time)
    for (const { windows } of computers)
      expect(windows.filter((window) => window?.rings).length, 'windows that ring at once').toBeLessThan(2)
    if (time > longestPause) checkBells(clock.now() < troubledUntil)
  }
  for (const computer of computers) computer.broken.clear()
  // Reckons with the story's longest trouble, as if it began now. Its 400_000 ms at most and the
  // pause of 65_000 fit into the 600_000 that follow, so nothing is excused at the end.
  const mendedAt = clock.now() + Math.max(0, ...steps.map(([one]) => ('time' in one ? one.time : 0)))
  await clock.pass(600_000)

  // Ten steps of 400 s and the last 600 s make 184 pings in a window, so a desk that read the list
  // at each ping would exceed this.
  expect(reads, 'lists that the windows have read').toBeLessThan(60)
  checkBells(false)
  const { windows, printed } = computers[0]!
  if (automatic && windows.some((window) => window?.desk)) {
    const isPrinted = ({ id }: { id: number }) => printerNames.some((printer) => printed[printer].includes(id))
    const left = dishes.filter((dish) => dish.order.status === OrderStatus.toAccept && isPrinted(dish))
    expect(left, 'what was printed, but not accepted by itself').toEqual([])
  }
  for (const computer of computers) {
    const lacking = computer.windows.filter((window) => window?.lacksTickets).length
    expect(lacking, `windows of computer ${computer.number} that miss tickets`).toBe(0)
    for (const { id, order, at, inUse } of dishes) {
      // Leaps of the clock count as time. A dish ordered 100_000 ms before the repair may lack its
      // ticket on a computer that leapt 600_000, since 700_000 exceeds 480_000.
      const isTooLate = order.types === OrderType.inStore && mendedAt - at + computer.leapt > 480_000
      const isCancelled = order.status === OrderStatus.cancelledByShop
      const isWanted = inUse.includes(computer.number) && !isTooLate && !isCancelled && showing(computer).length > 0
      for (const printer of printerNames) {
        const tickets = computer.printed[printer].filter((one) => one === id).length
        const name = `tickets of dish ${id} from the ${printer} of computer ${computer.number}`
        // A second ticket is wrong in any case, also for a late or cancelled dish; a missing one
        // is wrong only where it was wanted.
        expect(tickets, name).toBeOneOf(isWanted ? [1] : [0, 1])
      }
    }
  }
}

it('every order rings until somebody takes it, and is printed once on every computer', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // The fixed seed gives the same 1000 stories on each run as long as the arbitraries stay the
  // same, so a failure can be repeated.
  await fc.assert(
    fc.asyncProperty(story, (told) => play(told, openOrderDesk)),
    { seed: 58, numRuns: 1000 },
  )
})

/** One window, whose computer keeps what it wrote. */
function startShop(printers: Record<string, boolean> = { counter: true }) {
  const clock = startClock()
  /** How far (ms) its clock was set back. */
  const wrong = { by: 0 }
  const now = () => clock.now() - wrong.by
  const storage = createMemory()
  const reading = { count: 0, lists: 0, fails: false }
  const stored: Order[] = []
  const printed: string[] = []
  const accepted: number[] = []
  const unprinted: string[] = []
  const bell = { rings: false }
  // Returns the stored object itself, so a test that changes it changes the back end's order. The
  // defaults make an order that waits, and `age` (ms) dates it back.
  const place = (more: Partial<Order> = {}, age = 0) => {
    const time = Math.floor((clock.now() - age) / 1000)
    const order = { id: stored.length + 1, types: 1, status: 2, channel: 1, source: '', order_time: time, pay_at: time }
    stored.push({ ...order, ...more } as Order)
    return stored.at(-1)!
  }
  /** The connection may be there first. */
  const open = async ({ connectingTime = 1000, automatic = false, printTime = 0 } = {}) => {
    const waiting: number[] = []
    // This computer has no `locks`, as in browsers over plain http, so these tests take the way
    // without them.
    const desk = openOrderDesk(shop, {
      computer: { clock: { ...clock, now }, storage },
      isShopStaff: true,
      acceptsByItself: () => automatic,
      printers: {
        // A printer set to `false` is on but broken, so its tickets stay owed. One that isn't a
        // key doesn't exist: `startShop({})` owes no tickets at all.
        isOn: (printer) => printer in printers,
        of: () => Object.keys(printers),
        async reach(printer) {
          if (!printers[printer]) throw new Error('broken')
        },
        async print({ id, goods = [] }, printer) {
          if (!printers[printer]) throw new Error('broken')
          await new Promise<void>((resolve) => clock.after(printTime, resolve))
          // `counter 1 3` means printer, order id and the ids of the goods on the ticket.
          printed.push([printer, id, ...goods.map((line) => line.id)].join(' '))
        },
      },
      orders: {
        cameAt: comingTime,
        async read(id) {
          reading.count++
          if (reading.fails) throw new Error('offline')
          return stored.find((order) => order.id === id)
        },
        async readSince(time) {
          reading.lists++
          await new Promise<void>((resolve) => clock.after(tick, resolve))
          return stored.filter((order) => order.status === 2 || order.types === 3 || comingTime(order) >= time)
        },
        async accept(id) {
          // `accepted` lists attempts. The answer is a refusal each time, so the stored order
          // keeps its status.
          accepted.push(id)
          return 'refused'
        },
      },
      signals: {
        showWaiting: (ids) => void waiting.splice(0, waiting.length, ...ids),
        ring: (isOn) => void (bell.rings = isOn),
        announce: () => {},
        tellAccepted: () => {},
        askToAccept: () => {},
        showUnprinted(tickets) {
          unprinted.splice(0, unprinted.length, ...tickets.map(({ printer }) => printer))
        },
      },
    })
    // With the defaults, opening takes 6 s of the clock: one to connect and five to read and
    // print.
    await clock.pass(connectingTime)
    desk.hear(now(), now())
    await clock.pass(5000)
    return { desk, waiting }
  }
  return { clock, wrong, storage, reading, stored, printed, accepted, unprinted, bell, printers, place, open }
}
const [hour, minute] = [3_600_000, 60_000]

it("a shop's first opening rings for what waits, and prints nothing older", async () => {
  const { place, open, printed } = startShop()
  place({}, hour)
  place({ status: 3 }, minute)
  const { desk, waiting } = await open({ connectingTime: 0 })
  expect([waiting, printed]).toEqual([[1], []])
  desk.receive(place())
  // No time passes after `receive`: a new order has to be shown at once.
  expect(waiting).toEqual([1, 3])
})

it.each<[string, number, string[]]>([
  ['a moment', minute, ['counter 1', 'counter 2', 'counter 3', 'counter 5']],
  ['a night', 12 * hour, ['counter 1', 'counter 2']],
  ['a weekend', 48 * hour, ['counter 1']],
])('after %s off: what is cooked by now and what was eaten long ago need no ticket', async (_, time, expected) => {
  const { clock, place, open, printed } = startShop()
  const { desk } = await open()
  desk.close()
  await clock.pass(time)
  // Dates the orders 5 s after the desk was closed, so they fall into the absence; after a minute
  // off they are 55 s old. Ids follow the order of placing: 4 (`status` 5) and 6 (`status` 11) are
  // expected nowhere.
  const age = time - 5000
  place({}, age)
  place({ status: 3 }, age)
  place({ types: 3, status: 3 }, age)
  place({ status: 5 }, age)
  place({ types: 4, status: 5 }, age)
  place({ status: 11 }, age)
  await open()
  expect(printed.sort()).toEqual(expected)
})

it('over plain http, a ticket that takes long is printed once, though its shop is left and opened again', async () => {
  const { clock, place, open, printed } = startShop()
  const { desk } = await open({ printTime: 20_000 })
  desk.receive(place())
  await clock.pass(1000)
  desk.close()
  // This desk prints without delay, so if it took over the ticket, there would be two: the print
  // begun before still comes out after its 20 s.
  await open()
  await clock.pass(minute)
  expect(printed).toEqual(['counter 1'])
})

it('only the printer that failed tries again; a ticket that somebody printed there counts', async () => {
  const { clock, place, open, printed, printers, unprinted } = startShop({ counter: true, kitchen: false })
  const { desk } = await open()
  const byHand = place()
  desk.receive(byHand)
  desk.receive(place())
  await clock.pass(30_000)
  expect([printed, unprinted]).toEqual([['counter 1', 'counter 2'], ['kitchen']])
  desk.printed(byHand, 'kitchen')
  printers.kitchen = true
  await clock.pass(60_000)
  expect([printed.slice(2), unprinted]).toEqual([['kitchen 2'], []])
})

it.each([
  ["a table's order", 3, ['counter 1'], [1]],
  ['a set meal', 5, [], []],
])('%s that nobody has accepted is never accepted without its late ticket', async (_, types, tickets, taken) => {
  const { clock, place, open, printed, accepted, printers } = startShop({ counter: false })
  const { desk } = await open({ automatic: true })
  desk.receive(place({ types }))
  await clock.pass(11 * minute)
  expect(accepted).toEqual([])
  printers.counter = true
  await clock.pass(2 * minute)
  expect([printed, accepted]).toEqual([tickets, taken])
})

it('an order that the back end refuses to accept by itself is left to people', async () => {
  const { clock, place, open, printed, accepted, bell } = startShop()
  const { desk, waiting } = await open({ automatic: true })
  desk.receive(place())
  await clock.pass(minute)
  expect([printed, accepted, waiting, bell.rings]).toEqual([['counter 1'], [1], [1], true])
})

it('a ticket that somebody prints by hand, and accepts himself, brings the others of that printer along', async () => {
  const { clock, place, open, printed, accepted, printers } = startShop({ counter: false })
  const { desk } = await open({ automatic: true })
  const [byHand, other] = [place(), place()]
  for (const order of [byHand, other]) desk.receive(order)
  await clock.pass(10 * minute)
  printers.counter = true
  desk.printed(byHand, 'counter')
  // A ticket made by hand shows that the printer works, so the other has to follow within a
  // second. The first order isn't among the accepted, as that is left to whoever printed it.
  await clock.pass(1000)
  expect([printed, accepted]).toEqual([['counter 2'], [other.id]])
})

it.each([
  ['is told', ({ desk }: { desk: OrderDesk }) => desk.refunded(1)],
  ['comes out after a cut', ({ desk, now }: { desk: OrderDesk; now: number }) => desk.hear(now, now)],
])('an accepted order needs no ticket any more when its cancellation %s', async (_, learn) => {
  const { clock, place, open, unprinted } = startShop({ counter: false })
  const { desk } = await open()
  const order = place()
  desk.receive(order)
  desk.handled(order.id)
  await clock.pass(5000)
  expect(unprinted).toEqual(['counter'])
  order.status = 11
  // Not awaited, because it may need time that passes only with the next line. The status is
  // changed first, so that the desk finds it when it reads.
  void learn({ desk, now: clock.now() })
  await clock.pass(1000)
  expect(unprinted).toEqual([])
})

it('what others handled during a cut falls silent when the back end refuses it here', async () => {
  const { clock, stored, place, open } = startShop({})
  const { desk, waiting } = await open()
  for (const order of [place(), place()]) desk.receive(order)
  stored[0]!.status = 11
  void desk.refused()
  await clock.pass(100)
  expect(waiting).toEqual([2])
  // Now the back end returns no orders at all. Unlike a cancelled status, that is no proof here,
  // so order 2 has to go on waiting.
  stored.length = 0
  void desk.refused()
  await clock.pass(100)
  expect(waiting, 'where orders may not be read').toEqual([2])
})

it('an order rings on when its window is closed while somebody decides about it there', async () => {
  const { clock, place, open, bell } = startShop()
  const { desk } = await open()
  desk.receive(place())
  await clock.pass(1000)
  desk.pause(1)
  expect(bell.rings).toBe(false)
  desk.close()
  await open()
  expect(bell.rings).toBe(true)
})

it('what guests at a table order later is printed, too, but not what they only pay', async () => {
  const { clock, place, open, printed } = startShop()
  const { desk } = await open()
  const order = place({ types: 3, status: 3, goods: [{ id: 1 }] as Order['goods'] })
  // This news carries old and new goods together, so the desk itself has to find out that only 2
  // lacks a ticket.
  const more = { ...order, goods: [...order.goods!, { id: 2 }] as Order['goods'] }
  for (const news of [order, { ...order, status: 8 }, more]) {
    desk.receive(news)
    await clock.pass(2000)
  }
  expect(printed).toEqual(['counter 1 1', 'counter 1 2'])
})

it.each([
  ['pays after the meal', 1, 1, 'counter 1 3'],
  ['was served', 3, 3, 'counter 1 3'],
  ['is accepted without a ticket here', 2, 3, 'counter 1 3'],
  ['still waits', 2, 2, 'counter 1 1 2 3'],
])(
  'a table that ordered before the first opening and %s: what it adds is printed',
  async (_, status, later, ticket) => {
    const { clock, place, open, printed } = startShop()
    const order = place({ types: 3, status, goods: [{ id: 1 }, { id: 2 }] as Order['goods'] }, 20 * minute)
    const { desk } = await open()
    expect(printed).toEqual([])
    // Only the third case changes its status, from 2 to 3. Its goods 1 and 2 then stay off the
    // ticket, whereas those of an order that still waits come along.
    if (later !== status) desk.handled(order.id)
    order.status = later
    const added = [{ id: 3 }] as Order['goods']
    order.goods = [...order.goods!, ...added!]
    desk.receive({ ...order, types: 100, goods: added })
    await clock.pass(5000)
    expect(printed).toEqual([ticket])
  },
)

it('an order that is gone is asked for once, and rings no more after a cut', async () => {
  const { clock, reading, stored, place, printers, open } = startShop({ counter: false })
  const { desk, waiting } = await open({ automatic: true })
  desk.receive(place())
  stored.length = 0
  printers.counter = true
  await clock.pass(minute)
  // Not finding the order by its id doesn't silence it; the list read for the new connection does.
  expect([reading.count, waiting]).toEqual([1, [1]])
  desk.hear(clock.now(), clock.now())
  await clock.pass(1000)
  expect(waiting).toEqual([])
})

it('an order whose refund was refused waits on, also when that is told late', async () => {
  const { clock, reading, stored, place, open } = startShop({})
  const { desk, waiting } = await open()
  for (const order of [place(), place()]) desk.receive(order)
  reading.fails = true
  // Kept and awaited only after reading works again, as waiting here would stop the clock. Fewer
  // than 20 reads in a minute for both orders mean that failed tries are spaced out.
  const told = [desk.refunded(1), desk.refunded(2)]
  await clock.pass(minute)
  expect([waiting, reading.count < 20]).toEqual([[1, 2], true])
  stored[0]!.status = 11
  reading.fails = false
  await clock.pass(minute)
  await Promise.all(told)
  expect(waiting).toEqual([2])
})

it('what comes during a cut is found after the clock was set back, too', async () => {
  const { clock, wrong, reading, place, open, printed } = startShop()
  const { desk } = await open()
  const connectedAt = clock.now()
  await clock.pass(hour)
  desk.hear(connectedAt, clock.now())
  // The connection's time now lies 7 h ahead of the clock: an hour passed, then 8 h back. Pings
  // that carry it must still count as the same connection and read no list.
  wrong.by = 8 * hour
  const now = () => clock.now() - wrong.by
  const readBefore = reading.lists
  // Something happens before the next sign of life.
  desk.handled(1)
  await clock.pass(25_000)
  for (let ping = 0; ping < 4; ping++) {
    desk.hear(connectedAt, now())
    await clock.pass(25_000)
  }
  expect(reading.lists).toBe(readBefore)
  // `cameAt` doesn't shift times here, so the order is dated back by hand to fit the computer's
  // clock.
  place({ types: 3, status: 3 }, wrong.by)
  desk.hear(now(), now())
  await clock.pass(1000)
  expect(printed).toEqual(['counter 1'])
})

it.each([5000, 90_000])(
  'set back by %s ms after the first opening, the clock makes no older order print',
  async (by) => {
    const { clock, wrong, place, open, printed } = startShop()
    for (const age of [8, 2]) place({ status: 3 }, age * minute)
    const { desk } = await open()
    await clock.pass(45_000)
    desk.hear(clock.now(), clock.now())
    await clock.pass(1000)
    // With 90_000, the clock goes from 52 s after the opening to 38 s before it. Order 3 is dated
    // there and must be printed, while order 2, from 120 s before the opening, must not.
    wrong.by = by
    place({ types: 3, status: 3 }, by)
    desk.hear(clock.now() - by, clock.now() - by)
    await clock.pass(5000)
    expect(printed).toEqual(['counter 3'])
  },
)

it('the ticket of what a table adds after an absence leaves out what was eaten by then', async () => {
  const { clock, place, open, printed } = startShop()
  const dishes = (...ids: number[]) => ids.map((id) => ({ id })) as Order['goods']
  const before = await open()
  before.desk.close()
  await clock.pass(30 * minute)
  // Ordered ten minutes into an absence of thirty, so goods 1 and 2 are 20 minutes old at the
  // return and get no ticket. The addition mustn't bring them back.
  const order = place({ types: 3, status: 3, goods: dishes(1, 2) }, 20 * minute)
  const { desk } = await open()
  order.goods = dishes(1, 2, 3)
  desk.receive({ ...order, types: 100, goods: dishes(3) })
  await clock.pass(5000)
  expect(printed).toEqual(['counter 1 3'])
})

it('the book forgets after three days, but not what still waits', async () => {
  const { clock, storage, place, open } = startShop()
  const { desk } = await open()
  for (const status of [2, 3]) desk.receive(place({ status }))
  // Matches keys that end in shop and order id, such as `orders-of-shop-1-2`, but not the shop's
  // own `orders-of-shop-1`.
  const records = () => storage.keys().filter((key) => /-\d+-\d+$/.test(key))
  expect(records()).toHaveLength(2)
  await clock.pass(73 * hour)
  desk.hear(clock.now(), clock.now())
  await clock.pass(1000)
  expect(records()).toEqual(['orders-of-shop-1-1'])
})

it('a ticket that was owed before an update is printed after it', async () => {
  const { clock, storage, place, open, printed } = startShop()
  const order = place({}, minute)
  // Written out by hand and stored before the desk opens, as a book from before the update. Keep
  // these fields as they are when the desk's format changes, or the test no longer shows that old
  // books can be read.
  const stored = { number: '1', state: 2, cameAt: clock.now() - minute, round: 1, told: 1, tickets: { counter: 0 } }
  storage.write('orders-of-shop-1', JSON.stringify({ beganAt: 1, completeUntil: clock.now() }))
  storage.write(`orders-of-shop-1-${order.id}`, JSON.stringify(stored))
  const { waiting } = await open()
  expect([waiting, printed]).toEqual([[1], ['counter 1']])
})
