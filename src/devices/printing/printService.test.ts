// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'

/**
 * The messages of all prompts, in order, so that tests can tell how often somebody was asked.
 */
const asked: string[] = []
const opened = vi.fn()
/**
 * Answers the prompt opened last. It is set only once a prompt has appeared.
 */
let answerPrompt: (agrees: boolean) => void
vi.mock('element-plus/es/components/message-box/style/css.mjs', () => ({}))
vi.mock('element-plus/es/components/message-box/index.mjs', () => ({
  ElMessageBox: {
    // Stays pending until a test answers, then resolves on consent and rejects on refusal.
    confirm: (message: string) =>
      new Promise<void>((resolve, reject) => {
        asked.push(message)
        answerPrompt = (agrees) => (agrees ? resolve() : reject(new Error('cancel')))
      }),
  },
}))
vi.mock('./ticket', () => ({ ticketTools: async () => {} }))
/**
 * Shared by the tests and the module under test, which reads the address here and reports here
 * whether there is a service.
 */
const merchant = { lodopBaseURL: '', lodopStatus: true }
vi.mock('@/store', () => ({
  store: {
    state: { merchant },
    // Ignores the name of the action and writes the change straight into `merchant`, where the
    // tests can read it.
    dispatch: async (_: string, change?: { key: string; value: unknown }) => {
      if (change) Object.assign(merchant, { [change.key]: change.value })
    },
  },
}))

const printers = ['前台', '后厨']
const service = { GET_PRINTER_COUNT: () => printers.length, GET_PRINTER_NAME: (index: number) => printers[index] }
/** What the endpoints do when they are loaded. */
let load: (address: string) => boolean
const loaded: string[] = []

/** Each test begins in a fresh window. */
async function start({ lodopBaseURL = 'localhost', lodopStatus = true } = {}) {
  // The module remembers its service and its running search, so each test needs a new copy of it.
  // The settings are written first, to be in place when it loads.
  vi.resetModules()
  Object.assign(merchant, { lodopBaseURL, lodopStatus })
  return import('./printService')
}
/**
 * Builds a `load` that acts like a client script which has arrived: it sets the two globals and
 * reports success. With null for `found` the client is there but its service is stopped.
 */
const client =
  (version = '6.5.0.1', found: object | null = service) =>
  () => {
    window.CLODOP = { CVERSION: version }
    window.getCLodop = () => found as never
    return true
  }

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'log').mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Keeps scripts off the network. The address is noted, and 20ms later the script reports "load"
  // or "error", as `load` decides.
  vi.spyOn(document.head, 'append').mockImplementation((script) => {
    const { src } = script as HTMLScriptElement
    loaded.push(src)
    setTimeout(() => (script as HTMLScriptElement).dispatchEvent(new Event(load(src) ? 'load' : 'error')), 20)
  })
  vi.stubGlobal('open', opened)
  // Unless a test says otherwise, no endpoint answers.
  load = () => false
  asked.length = loaded.length = 0
})
// The globals live on the window, which outlasts the reset of modules, and would make the next
// test find a client at once.
afterEach(() => {
  delete window.getCLodop
  delete window.CLODOP
  vi.useRealTimers()
  vi.restoreAllMocks()
})

// Starts from a status of false, to show that a successful search sets it back to true without a
// prompt.
it('finds the printers of this computer without a wait', async () => {
  const engine = await start({ lodopStatus: false })
  load = client()
  const listing = engine.loadLocalPrinters()
  await vi.advanceTimersByTimeAsync(100)
  expect(await listing).toEqual([
    { id: 0, title: '前台', type: 'local' },
    { id: 1, title: '后厨', type: 'local' },
  ])
  expect(loaded).toEqual(['http://localhost:8000/CLodopfuncs.js?priority=1', 'http://localhost:18000/CLodopfuncs.js'])
  expect(merchant.lodopStatus).toBe(true)
  expect(asked).toEqual([])
})

// The stored place counts only if the printer there still has the stored name. In the first case
// place 0 is now "PDF", so the name leads to 1; in the second, place 1 fits and is kept. Without a
// title no printer is set, and a name that is gone is an error that mentions it.
it('finds a printer by its name, and by its place only among equal names', async () => {
  const { choosePrinter } = await start()
  const chosen = vi.fn()
  const choose = (names: string[], id: number | undefined, title: string) => {
    // Cleared for each choice, or a call from the one before would hide that nothing was set.
    chosen.mockClear()
    const to = { GET_PRINTER_COUNT: () => names.length, GET_PRINTER_NAME: (place: number) => names[place] }
    choosePrinter({ ...to, SET_PRINTER_INDEX: chosen } as never, { id, title, type: 'local' } as never)
    return chosen.mock.lastCall?.[0] as number | undefined
  }
  expect(choose(['PDF', '前台', '后厨'], 0, '前台')).toBe(1)
  expect(choose(['前台', '前台'], 1, '前台')).toBe(1)
  expect(choose(['PDF', '前台', '前台'], 0, '前台')).toBe(1)
  expect(choose(['PDF'], undefined, '')).toBeUndefined()
  expect(() => choose(['PDF'], 0, '前台')).toThrow('前台')
})

// The first caller isn't left hanging: it gets the printers found at the new address. The old
// address was asked only at its two endpoints, and 20 more seconds add no attempt there.
it('is looked for at once at another address, and the old search ends', async () => {
  const engine = await start({ lodopBaseURL: '10.0.0.9' })
  const first = engine.loadLocalPrinters()
  await vi.advanceTimersByTimeAsync(3000)
  merchant.lodopBaseURL = 'localhost'
  engine.forgetService()
  load = client()
  const second = engine.loadLocalPrinters()
  await vi.advanceTimersByTimeAsync(100)
  expect(await second).toHaveLength(2)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(await first).toHaveLength(2)
  expect(loaded.filter((address) => address.includes('10.0.0.9'))).toHaveLength(2)
})

// Ten attempts of ten seconds end at about 100 seconds, so the status is still true at 99 and
// false at 101. The list comes out empty rather than failing, and nobody is asked.
it('tries ten times every ten seconds for a list, then the shop knows that there is no service', async () => {
  const engine = await start()
  const listing = engine.loadLocalPrinters()
  await vi.advanceTimersByTimeAsync(99_000)
  expect(merchant.lodopStatus).toBe(true)
  await vi.advanceTimersByTimeAsync(2000)
  expect([await listing, merchant.lodopStatus, asked]).toEqual([[], false, []])
})

it('callers within ten seconds share an attempt', async () => {
  const engine = await start()
  const first = engine.waitForLodop()
  await vi.advanceTimersByTimeAsync(3000)
  // The very same promise, not merely an equal result. At 12 seconds the attempt is over and a new
  // one begins.
  expect(engine.waitForLodop()).toBe(first)
  await vi.advanceTimersByTimeAsync(9000)
  expect(engine.waitForLodop()).not.toBe(first)
})

// Consent opens a page and the question comes once more, as the service is still stopped. After
// the refusal 30 seconds pass without another prompt, and the status is false.
it('asks once for a stopped service, and not again after a refusal', async () => {
  const engine = await start({ lodopBaseURL: '192.168.1.20' })
  load = client('6.5.0.1', null)
  void engine.waitForLodop()
  await vi.advanceTimersByTimeAsync(25_000)
  expect(loaded[0]).toBe('http://192.168.1.20:8000/CLodopfuncs.js?priority=1')
  expect(asked).toEqual([
    '您未安装/未启动打印驱动，这将会导致您不能使用驱动打印，您也可以正常使用云打印(安装后刷新本页面/重启浏览器)',
  ])
  answerPrompt(true)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(opened).toHaveBeenCalledWith(expect.stringMatching(/^https?:/), '_blank', 'noopener')
  expect(asked).toHaveLength(2)
  answerPrompt(false)
  await vi.advanceTimersByTimeAsync(30_000)
  expect([asked.length, merchant.lodopStatus]).toEqual([2, false])
})

// Goes through four states in turn: client without service, no client, running service, and
// service stopped after it was found. In the last one the remembered service is still answered,
// until `hasFailed` makes the module look again.
it('what prints by itself finds a service that is started late, and asks nobody', async () => {
  const engine = await start()
  load = client('4.0.9.9', null)
  const look = async (hasFailed = false) => {
    const found = engine.findService(hasFailed)
    await vi.advanceTimersByTimeAsync(100)
    return found
  }
  expect(await look()).toBeUndefined()
  delete window.getCLodop
  load = () => false
  expect(await look()).toBeUndefined()
  load = client('4.0.9.9')
  expect(await look()).toBe(service)
  // It was stopped, and its client is still here.
  client('4.0.9.9', null)()
  expect([await look(), await look(true)]).toEqual([service, undefined])
  expect(asked).toEqual([])
})

// Being too old only brings a message; the service is handed out all the same.
it('an old service prints, and the shop hears that it is old', async () => {
  const engine = await start()
  load = client('4.0.9.9')
  const waiting = engine.waitForLodop()
  await vi.advanceTimersByTimeAsync(100)
  expect([await waiting, asked]).toEqual([service, ['您的CLodop打印服务驱动需要升级，请前去升级']])
})

describe('details', () => {
  it.each([
    ['4.0.9.9', true],
    ['4.1.0.4', false],
    ['6.5.0.1', false],
    ['10.0.0.1', false],
    ['4.1', true],
    ['', true],
  ])('version "%s" is too old: %s', async (version, old) =>
    expect((await start()).isOlder(version, '4.1.0.4')).toBe(old),
  )

  // An empty address means this computer, and a given scheme is kept. An address with its own port
  // gets just one endpoint, without the second port to fall back on.
  it.each([
    ['', ['http://localhost:8000/CLodopfuncs.js?priority=1', 'http://localhost:18000/CLodopfuncs.js']],
    [
      'https://till.example.com/',
      ['https://till.example.com:8000/CLodopfuncs.js?priority=1', 'https://till.example.com:18000/CLodopfuncs.js'],
    ],
    ['till:9221', ['http://till:9221/CLodopfuncs.js?priority=1']],
  ])('the client for "%s"', async (address, endpoints) =>
    expect((await start()).serviceEndpoints(address)).toEqual(endpoints),
  )

  const windows = 'Mozilla/5.0 (Windows NT 10.0; Win64; x64)'
  // The address matters as well as the browser: an old browser passes when the service is on
  // another computer. On this computer Chrome 40 on Windows NT 6.1 fails and Chrome 49 passes,
  // while the Linux and Android rows pass and the Macintosh one doesn't.
  it.each([
    ['Mozilla/4.0 (compatible; MSIE 8.0; Windows NT 6.1; Trident/4.0)', 'localhost', false],
    ['Mozilla/4.0 (compatible; MSIE 8.0)', '10.0.0.2', true],
    [`${windows} Chrome/109.0`, 'localhost', true],
    ['Mozilla/5.0 (Windows NT 6.1) Chrome/40.0', 'localhost', false],
    ['Mozilla/5.0 (Windows NT 6.1) Chrome/49.0', 'localhost', true],
    ['Mozilla/5.0 (Windows NT 6.1) Firefox/40.0', 'localhost', false],
    ['Mozilla/5.0 (X11; Linux x86_64) Firefox/38.0', 'localhost', true],
    ['Mozilla/5.0 (Windows NT 6.1) Chrome/44.0 OPR/31.0', 'localhost', false],
    ['Mozilla/5.0 (Linux; Android 13)', 'localhost', true],
    ['Mozilla/5.0 (Macintosh) Version/17 Safari/605', 'localhost', false],
  ])('%s at %s: %s', async (userAgent, address, usable) =>
    expect((await start()).useCLodopService({ userAgent } as Navigator, address)).toBe(usable),
  )
})
