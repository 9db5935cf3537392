// @vitest-environment happy-dom
import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { Order } from '@/api/OrderApi'
import { RequestError } from '@/core/request'
import { store } from '@/store'
import { printAndAccept, type PrintJob } from './index'
import { openCashBox, printOrderTicket } from './PrintEngine'

/** Every call of the print service, by name. */
const calls: [string, ...unknown[]][] = []
/**
 * Name of the one print-service call that throws. It throws before it is recorded, so the failed
 * call is missing from `calls`.
 */
let broken = ''
/**
 * The answer of every service call. Set to false, it stands for a service that refuses what it is
 * given.
 */
let takesTasks = true
/**
 * Any method name works on this service and is recorded with its arguments, so the tests compare
 * the exact order of calls.
 */
const service = new Proxy(
  {},
  {
    // `then` must not be a function here: the mocks below hand the service out of async functions,
    // and a promise that resolves with a thenable calls its `then` and waits for it. This one
    // would never call back, so each print would hang.
    get: (_, name: string) =>
      name !== 'then' &&
      ((...given: unknown[]) => {
        if (name === broken) throw new Error('offline')
        calls.push([name, ...given])
        return takesTasks
      }),
  },
)
/**
 * What looking for the service yields: `undefined` means that none is installed, and a promise
 * that never settles means that the search still goes on.
 */
let found: object | undefined
// Vitest hoists this mock above the imports. `found` is read inside the functions only, at the
// time of the call, so each test can change it after the modules are loaded.
vi.mock('./printService', () => ({
  serviceForPrinting: async () => found,
  findService: async () => found,
  loadLocalPrinters: async () => [],
  choosePrinter: (to: { SET_PRINTER_INDEX: (id: number) => void }, { id }: { id: number }) => to.SET_PRINTER_INDEX(id),
}))
// Passes the HTML through untouched, so the expected pages show just what the templates render.
vi.mock('@/core/html', () => ({ cleanHtml: (html: string) => html }))
const warned: string[] = []
// Warnings and errors share one list, because the tests ask only whether the user was told and in
// which words.
vi.mock('@/core/notice', () => ({
  notifyWarning: (text: string) => warned.push(text),
  notifyError: (text: string) => warned.push(text),
}))

/** `overtaken`: the state that somebody else gives the order while the back end refuses. */
const stored = { template: '', status: 2, overtaken: 0 }
const asked: string[] = []
/**
 * Paths, without their query, that the back end refuses.
 */
const refused = new Set<string>()
// Only `request` is replaced. The real `RequestError` has to stay, because the print code tells
// refusals apart with `instanceof`.
vi.mock('@/core/request', async (original) => ({
  ...(await original<object>()),
  request: async ({ url, params, data }: { url: string; params?: object; data?: object }) => {
    // Recorded before the refusal below, so `asked` also holds requests that failed.
    asked.push(
      `${url}${params ? `?${new URLSearchParams(params as never)}` : ''}${data ? ` ${JSON.stringify(data)}` : ''}`,
    )
    if (refused.has(url.split('?')[0]!)) {
      // The state changes at the moment of the refusal: the status read before it is still the old
      // one, and the one read after it is the new one.
      stored.status = stored.overtaken || stored.status
      throw new RequestError('云打印机离线')
    }
    if (url === 'order/order') return { item: { status: stored.status } }
    return { item: url === 'order/tmpl' ? stored.template : '' }
  },
}))

/**
 * Switched on, with one copy and no occasion ticked, so by default it prints orders of every type.
 */
const printer = (kind: string, more: object = {}) => ({
  id: 3,
  title: kind,
  type: 'local',
  printer: kind,
  times: 1,
  status: true,
  action_type: [] as string[],
  ...more,
})
/**
 * The text is the label's number and the total. The position and size come back converted in the
 * label test: top 8 as 1.00mm, left 20 as 2.50mm and font size 20 as 9.09.
 */
const label = JSON.stringify({
  component: [{ type: 'p-text', data: '{{ $v.Id }}/{{ $.GoodsNum }}', top: 8, left: 20, fontSize: 20 }],
})
/**
 * Two lines with 3 and 2 pieces make the 5 labels that the tests count. Status 3 is past
 * acceptance; tests about accepting use a copy with status 2.
 */
const order = {
  id: 9,
  types: 1,
  status: 3,
  merchant_id: 1,
  merchant_number: 12,
  type_number: 'W012',
  goods_num: 5,
  merchant: { title: '老街牛肉面（总店）' },
  goods: [
    { id: 1, title: '面', goods_count: 3, price: 9 },
    { id: 2, title: '粉', goods_count: 2, price: 8 },
  ],
} as unknown as Order
/**
 * Prints as the computer does by itself: with `handle: false` no cloud printer is added to the
 * shop's own.
 */
const print = (job: Partial<PrintJob> = {}) => printOrderTicket({ order, handle: false, ...job })
/**
 * Task names, the last argument of both `PRINT_INIT` (receipts) and `PRINT_INITA` (labels).
 */
const tasks = () => calls.filter(([name]) => name.startsWith('PRINT_INIT')).map((call) => call.at(-1))
const named = (name: string) => calls.filter(([one]) => one === name).map(([, ...given]) => given)

/**
 * Shows shop 1 to its own staff and lists it in `automaticShops`, so whether orders are accepted
 * hangs on `automaticOrder` alone. `more` overrides any of the merchant's state.
 */
function shop(printerList: object[], more: object = {}) {
  // `@@@` parts the lines. The order has no remark, and the receipt test expects no blank line in
  // its place. The second text is for order types without an occasion.
  const texts = { order: '#{{ .MerchantNumber }}@@@{{ .Remark }}@@@<C>完</C>@@@尾', '': '其他' }
  store.replaceState({
    ...store.state,
    app: { ...store.state.app, source: 'MERCHANT' },
    merchant: {
      ...store.state.merchant,
      merchantId: 1,
      printerList,
      printerTmpl: { ticket: texts, ezt: texts, label: { order: label, '': label } },
      automaticCloud: true,
      automaticOrder: false,
      automaticShops: [1],
      ...more,
    } as never,
  })
}

beforeEach(() => {
  // Emptied in place, since the mocks and helpers hold on to these same arrays.
  calls.length = asked.length = warned.length = 0
  Object.assign(stored, { template: '', status: 2, overtaken: 0 })
  refused.clear()
  broken = ''
  takesTasks = true
  found = service
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(console, 'log').mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

describe('a receipt', () => {
  it('is one task with a page a copy, and counted', async () => {
    shop([printer('ezt', { times: 2 })])
    await print()
    const page = [
      0,
      '1mm',
      '100%',
      'BottomMargin:5mm',
      expect.stringMatching(
        /^<style>body\{word-break:break-all;font-family:.*<\/style>#12<div style="text-align:center">完<\/div>尾<br><br>$/,
      ),
    ]
    // `times: 2` repeats these three calls within one task, and `PRINT` is called once at the end.
    const copy = [['NEWPAGEA'], ['SET_PRINT_STYLE', 'FontName', '仿宋_GB2312'], ['ADD_PRINT_HTM', ...page]]
    expect(calls).toEqual([
      ['PRINT_INIT', '80mm小票打印机 - W012'],
      ['SET_PRINTER_INDEX', 3],
      ['SET_PRINT_PAGESIZE', 3, 800],
      ...copy,
      ...copy,
      ['PRINT'],
    ])
    // The first request fetched the template. The print is counted once, though two copies came
    // out.
    expect(asked.slice(1)).toEqual(['order/printNum?id=9&remark=PC%E9%A9%B1%E5%8A%A8%E6%89%93%E5%8D%B0'])
  })

  it('follows the template as it is stored now, or else the last one', async () => {
    shop([printer('ticket')])
    stored.template = '新模板'
    await print()
    stored.template = ''
    await print()
    refused.add('order/tmpl')
    await print()
    // The second print gets an empty answer and the third a refusal. Both still show the new text,
    // so the fetched template has replaced the one that `shop` set.
    expect(named('ADD_PRINT_HTM').map((page) => String(page.at(-1)).includes('>新模板<'))).toEqual([true, true, true])
  })

  it('lines of a template begin lines on paper', async () => {
    // A separator after `<BR>`, a run of five `@` and a condition that fails must not add blank
    // lines: four texts give four lines.
    shop([printer('ticket')], {
      printerTmpl: { ticket: { order: '一@@@二<BR>@@@@@三@@@{{- if .Missing -}}无{{- end -}}@@@四' } },
    })
    await print()
    expect(named('ADD_PRINT_HTM')[0]!.at(-1)).toMatch(/>一<br>二<br>三<br>四<br><br>$/)
  })
})

describe('labels', () => {
  it('are numbered over the whole order', async () => {
    shop([printer('label')])
    await print()
    expect(calls.slice(0, 3)).toEqual([
      ['PRINT_INITA', '0mm', '0mm', '40mm', '30mm', '标签打印机 - W012'],
      ['SET_PRINTER_INDEX', 3],
      ['SET_PRINT_PAGESIZE', 0, 400, 300],
    ])
    // Numbers run on from one line of goods to the next: the first takes 1 to 3, the second 4 and
    // 5.
    expect(named('ADD_PRINT_TEXT')).toEqual(
      [1, 2, 3, 4, 5].map((number) => ['1.00mm', '2.50mm', '40.00mm', '4mm', `${number}/5`]),
    )
    expect([named('NEWPAGE').length, named('PRINT').length, named('SET_PRINT_STYLE')[1]]).toEqual([
      5,
      1,
      ['FontSize', 9.09],
    ])
  })
})

describe('where an order prints', () => {
  // Of these four, the second prints only for pickup, which this order is not, and the third is
  // switched off. That leaves one receipt and one label task.
  const all = [
    printer('ticket'),
    printer('ezt', { action_type: ['pickup'] }),
    printer('label', { status: false }),
    printer('label'),
  ]
  it.each([
    [
      'on every printer that is switched on and prints for the occasion',
      {},
      ['58mm小票打印机 - W012', '标签打印机 - W012'],
    ],
    ['receipts only', { printerType: 1 }, ['58mm小票打印机 - W012']],
    ['labels only', { printerType: 2 }, ['标签打印机 - W012']],
    ['where the user wants it', { channel: [printer('ezt')] }, ['80mm小票打印机 - W012']],
    [
      'a kind without occasion on printers without any ticked',
      { order: { ...order, types: 5 } },
      ['58mm小票打印机 - W012', '标签打印机 - W012'],
    ],
  ])('%s', async (_, job, printed) => {
    shop(all)
    await print(job)
    // `print` settles with the first printer, so the tasks of later ones have to be waited for.
    await vi.waitFor(() => expect(tasks()).toEqual(printed))
  })

  it('on cloud printers only when somebody asks', async () => {
    shop([])
    await expect(print()).rejects.toThrow('没有启用的打印机')
    await print({ handle: true })
    await print({ channel: [{ type: 'cloud', id: 0, ids: [4, 6], goods_list: [order.goods[1]!] }], plan: 2 })
    // Two requests for three prints: the first fails before it asks anything. The second adds the
    // cloud by itself because it is made by hand, and the third names two printers and one line of
    // goods.
    expect(asked).toEqual([
      'order/print?order_id=9&merchant_id=1&printer_type=0&plan=0',
      'order/print?order_id=9&merchant_id=1&goods_list=2&printer_ids=4&printer_ids=6&printer_type=0&plan=2',
    ])
  })

  it('only the chosen lines, and the order stays as it was', async () => {
    shop([printer('label')])
    await print({ goodsList: [order.goods[1]!] })
    // The chosen line has two pieces, hence two labels, while the caller's order keeps both its
    // lines.
    expect([named('NEWPAGE').length, order.goods.length]).toEqual([2, 2])
  })
})

describe('inside the Android application', () => {
  const posted: object[] = []
  beforeEach(() => {
    posted.length = 0
    vi.stubGlobal('navigator', { userAgent: 'Android 13 uni-app' })
    vi.stubGlobal('uni', { webView: { postMessage: ({ data }: { data: object }) => posted.push(data) } })
    // Vitest runs a function returned from `beforeEach` after the test, which gives the real
    // globals back.
    return () => vi.unstubAllGlobals()
  })

  it('the application prints', async () => {
    shop([printer('ticket')])
    await print({ goodsList: [order.goods[1]!], plan: 1 })
    // The order is already cut down to the chosen line, and the same line goes along as
    // `goods_list`.
    expect(posted).toEqual([
      {
        type: 'ticketPrint',
        order: { ...order, goods: [order.goods[1]] },
        printer_type: 0,
        handle: false,
        plan: 1,
        goods_list: [order.goods[1]],
      },
    ])
    expect(tasks()).toEqual([])
  })

  it('cloud printers print as everywhere, and a silent bridge is a reason', async () => {
    shop([])
    await print({ channel: [{ type: 'cloud', id: 0 }] })
    expect([posted.length, asked.length]).toEqual([0, 1])
    vi.useFakeTimers()
    vi.stubGlobal('uni', undefined)
    // The handler is attached before the clock moves; otherwise the rejection would count as
    // unhandled.
    const failure = print().catch(String)
    await vi.advanceTimersByTimeAsync(3000)
    vi.useRealTimers()
    expect(await failure).toBe('App通信桥未就绪')
  })
})

describe('no order is accepted unprinted', () => {
  // A copy that awaits acceptance. Its own status stays 2, even where a test lets the back end
  // know better through `stored`.
  const waiting = { ...order, status: 2 }
  const acceptance = 'order/orderStatus {"order_id":9,"status":3}'

  // Each row holds its title, the reason the user must read, and what to prepare.
  it.each<[string, string, () => void]>([
    [
      'every printer passes it over',
      '没有可打印此订单的打印机',
      () => shop([printer('ticket', { action_type: ['store'] })]),
    ],
    [
      'there is nothing to label',
      '没有可打印此订单的打印机',
      () => {
        // Without goods there is no label to draw. The printer then counts as passing the order
        // over, not as failing.
        shop([printer('label')])
        waiting.goods = []
      },
    ],
    [
      'there is no service',
      '未安装驱动，无法进行驱动打印',
      () => {
        shop([printer('ticket')])
        found = undefined
      },
    ],
    [
      'the service is gone',
      '打印错误 请确认打印机状态',
      () => {
        shop([printer('ticket')])
        broken = 'PRINT'
      },
    ],
    ...['ticket', 'label'].map((kind): [string, string, () => void] => [
      `the service refuses the ${kind}`,
      '打印错误 请确认打印机状态',
      () => {
        shop([printer(kind)])
        takesTasks = false
      },
    ]),
    [
      'the shop has no template',
      '打印错误 请确认打印机状态',
      () => shop([printer('ticket')], { printerTmpl: { ticket: {} } }),
    ],
    [
      'the template is broken',
      '打印错误 请确认打印机状态',
      () => shop([printer('ticket')], { printerTmpl: { ticket: { order: '{{- end -}}' } } }),
    ],
  ])('%s', async (_, reason, prepare) => {
    prepare()
    // Set after `prepare`, because `shop` replaces the state. With acceptance on, only the failed
    // print can hold the order back.
    store.state.merchant.automaticOrder = true
    const failure = await printAndAccept({ order: waiting, handle: false }).catch((error: unknown) => error)
    expect(String(failure)).toBe(reason)
    expect(asked).not.toContain(acceptance)
    waiting.goods = order.goods
  })

  it('and a printed one is, unless the shop accepts by hand or the back end refuses', async () => {
    shop([printer('ticket')], { automaticOrder: false })
    expect(await printAndAccept({ order: waiting, handle: false })).toBe(false)
    expect(asked).not.toContain(acceptance)
    shop([printer('ticket')], { automaticOrder: true })
    expect(await printAndAccept({ order: waiting, handle: false })).toBe(true)
    expect(asked.at(-1)).toBe(acceptance)
    refused.add('order/orderStatus')
    expect(await printAndAccept({ order: waiting, handle: false })).toBe(false)
    // `splice(0)` also empties the list, so the last check sees only what came afterwards.
    expect(warned.splice(0)).toEqual(['云打印机离线'])
    // The back end refuses again, but by then the order has status 3. Acceptance counts as done,
    // and nobody is bothered with the refusal.
    stored.overtaken = 3
    expect(await printAndAccept({ order: waiting, handle: false })).toBe(true)
    expect(warned).toEqual([])
  })

  it.each([
    ['accepted on a phone', 3, true],
    ['cancelled', 10, false],
  ])('one that was %s while it was printed stays so', async (_, status, isAccepted) => {
    shop([printer('ticket')], { automaticOrder: true })
    stored.status = status
    expect(await printAndAccept({ order: waiting, handle: false })).toBe(isAccepted)
    // The state is read again before accepting, and nothing is sent unless it is still 2.
    expect(asked).not.toContain(acceptance)
  })
})

describe('several targets', () => {
  const cloud = { type: 'cloud', id: 0 } as const

  it('the first failure is the answer, and the others print on', async () => {
    shop([])
    found = undefined
    await expect(print({ channel: [printer('ticket'), cloud] })).rejects.toThrow('未安装驱动，无法进行驱动打印')
    await vi.waitFor(() => expect(asked).toHaveLength(1))
    // The caller already got this failure as the answer, so it isn't told a second time.
    expect(warned).toEqual([])
  })

  it('after a print the result stands, and what fails then is told', async () => {
    shop([])
    refused.add('order/print')
    await print({ channel: [printer('ticket'), cloud, printer('label', { title: '杯贴' })] })
    broken = 'NEWPAGE'
    // Only the label's failure is told here. The cloud's refusal is a `RequestError`, which this
    // code leaves to the HTTP client.
    await vi.waitFor(() => expect(warned).toEqual(['杯贴：打印错误 请确认打印机状态']))
  })
})

describe('the cash box', () => {
  const open = async (serial: object | undefined, state: object = {}) => {
    shop([], state)
    Object.assign(store, { $serial: serial })
    // The serial devices are taken off the store again, whether the box opened or not.
    return openCashBox({ order }).finally(() => Object.assign(store, { $serial: undefined }))
  }

  // A saved path counts only if it looks like a COM port, in either case. Otherwise the driver
  // port is taken, and if that is empty, COM2.
  it.each([
    [{}, 'COM2'],
    [{ cashBoxPortInfo: { path: 'com3' } }, 'com3'],
    [{ cashBoxPortInfo: { path: '/dev/ttyS1' }, cashBoxDriverPort: 'COM5' }, 'COM5'],
    [{ cashBoxDriverPort: '' }, 'COM2'],
  ])('opens through the print service: %j at %s', async (state, port) => {
    expect(await open(undefined, state)).toBe(true)
    expect(calls).toEqual(
      ['\x1bp\0\x19\xff', '\x1bp\x0022', 'UUUUUUUU', '\x07', '\x1b\x07'].map((data) => ['WRITE_PORT_DATA', port, data]),
    )
    expect(asked).toEqual([`order/printNum?id=9&remark=${encodeURIComponent('打开钱箱')}`])
  })

  it('one way that works is enough, while the print service is still looked for; none is a failure', async () => {
    // The search never ends, so this test would time out if a serial success still waited for the
    // print service.
    found = new Promise(() => {})
    expect(
      await open({
        triggerCashBox: async () => {
          throw new Error('busy')
        },
        triggerCashBoxByDisplay: async () => true,
      }),
    ).toBe(true)
    asked.length = 0
    found = undefined
    await expect(open({ triggerCashBox: async () => false })).rejects.toThrow('未安装驱动，无法打开钱箱')
    // An opening that failed is not recorded with the order.
    expect(asked).toEqual([])
  })
})

it('another shop never prints with the tickets of the one before', async () => {
  shop([printer('ticket')])
  await store.dispatch('merchant/setMerchantId', 2)
  // Templates of the old shop would otherwise serve as the fallback when the new shop's can't be
  // fetched.
  expect(store.state.merchant.printerTmpl).toEqual({ ticket: {}, ezt: {}, label: {} })
})
