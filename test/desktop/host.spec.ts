/*
 * Tests the desktop host from the outside: its menus and windows, the bridge it gives the page,
 * the network answers it lets through, and its commands and serial ports. `desktop.panel` shows
 * the host's own menus and boxes, `page` is the console's window, and `desktop.ask` calls a
 * handler of the host directly with an event made up by the test. Much of this reaches the page
 * with a delay, so results are polled, and events are listened for before the step that causes
 * them.
 */
import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from '@playwright/test'
import { startDesktop } from '../../demo/desktop/desktop'
import { persistedKey } from '../../src/core/persistedKey'
import { expect, openTerminal, test } from './fixtures'

const chooseFromMenu = (panel: Page, menu: string, item: string) =>
  panel.getByRole('menu', { name: menu }).getByRole('button', { name: item }).click()

test("the menus lead to the workbench and to each role's login page, but not while somebody is signed in", async ({
  start,
}) => {
  const {
    desktop: { panel },
    page,
  } = await start()
  // A mark that lives in the loaded document. If it is still there at the end, the menus changed
  // the route without loading the page again.
  await page.evaluate(() => {
    document.body.dataset.loaded = 'once'
  })
  await chooseFromMenu(panel, '窗口', '工作台')
  await expect(page.getByRole('heading')).toHaveText('/dashboard')
  for (const [role, route] of [
    ['平台', '/login'],
    ['代理', '/agentLogin'],
    ['商户', '/merchant'],
  ] as const) {
    await chooseFromMenu(panel, '角色', role)
    await expect(page.getByRole('heading')).toHaveText(route)
  }
  for (const saved of ['not JSON', '{"admin":{"token":""}}', '{"admin":{"token":"t"}}'])
    await page.evaluate(([key, text]) => localStorage.setItem(key!, text!), [persistedKey, saved])
  // The text stored last holds the token `t`, which counts as signed in. The menu must show its
  // notice and leave the route at `/merchant`, the last one chosen.
  await chooseFromMenu(panel, '角色', '平台')
  const box = panel.getByRole('dialog', { name: '提示' })
  await expect(box).toContainText('请退出登录后再切换角色')
  await box.getByRole('button', { name: '确定' }).click()
  await expect(box).toBeHidden()
  await expect(page.getByRole('heading')).toHaveText('/merchant')
  await expect(page.locator('body')).toHaveAttribute('data-loaded', 'once')
})

test('the customer display follows the chosen shop onto the second screen', async ({ start }) => {
  const { desktop, page } = await start({ displays: 2 })
  const report = (data: object) => page.evaluate((sent) => window.electronAPI!.updateSecondaryScreen(sent), data)
  const shown = () => desktop.windows.map((window) => window.webContents.getURL().split('#')[1])

  await report({ merchantId: 12, source: 'MERCHANT' })
  await expect.poll(shown).toEqual(['/', '/business/store/secondaryScreen?type=1&mid=12&source=MERCHANT'])
  const display = await desktop.page(1)
  // The display has to cover the second screen, which starts at x 1600 and measures 1600 by 900.
  await expect.poll(() => display.evaluate(() => [screenX, innerWidth, innerHeight])).toEqual([1600, 1600, 900])
  // The customer display must not get the bridge that the main page has.
  expect(await display.evaluate(() => 'electronAPI' in window)).toBe(false)

  // Put into the address as they are, these would do more than name a shop: `12&x=1` adds a
  // parameter and `x&type=2` sets the type a second time. The last one has an id below zero. The
  // valid report after them must be the one that counts.
  for (const unusable of [
    { merchantId: '12&x=1', source: 'SYS' },
    { merchantId: 13, source: 'x&type=2' },
    { merchantId: -1, source: 'SYS' },
  ])
    await report(unusable)
  await report({ merchantId: 15, source: 'SYS' })
  await expect.poll(shown).toEqual(['/', '/business/store/secondaryScreen?type=1&mid=15&source=SYS'])
  // Shop 0 means that no shop is chosen, and closes the display.
  await report({ merchantId: 0, source: 'SYS' })
  await expect.poll(shown).toEqual(['/'])

  // Opened once more, to show that closing the console's window takes the display with it.
  await report({ merchantId: 15, source: 'SYS' })
  await expect.poll(shown).toHaveLength(2)
  await page.close()
  await expect.poll(shown).toEqual([])
})

test('with one display there is no customer display', async ({ start }) => {
  const { desktop, page } = await start()
  await page.evaluate(() => window.electronAPI!.updateSecondaryScreen({ merchantId: 12, source: 'MERCHANT' }))
  // A round trip to the host after the report, so that the windows are not counted before the
  // report has arrived.
  await page.evaluate(() => window.electronAPI!.runAIClientTool('LS'))
  expect(desktop.windows).toHaveLength(1)
})

test('the window stays on the console: its own pages load there, others open in the system, the rest nowhere', async ({
  start,
}) => {
  const { desktop, page } = await start()
  const own = await page.evaluate(() => location.origin)
  // The page gets no window object back; the host loads the address in the existing window
  // instead, as the heading shows.
  expect(await page.evaluate(() => window.open('/#/business/index?mid=3&noGoBack=1'))).toBeNull()
  await expect(page.getByRole('heading')).toHaveText('/business/index?mid=3&noGoBack=1')
  await page.evaluate(() => window.open(`${location.origin}/#/message`))
  await expect(page.getByRole('heading')).toHaveText('/message')

  const outside = [
    'https://help.example/a?b=1#c',
    'http://localhost:9/x',
    'tel:10086',
    'mailto:a@example.com',
    'wxwork://message',
  ]
  const nowhere = [
    'file:///etc/hostname',
    'smb://server/share',
    'ms-settings:',
    'javascript:document.title="run"',
    'data:text/html,x',
  ]
  // The addresses that must open nowhere go first. Once the others have arrived, a wrongly opened
  // one would already stand before them in the list.
  for (const address of [...nowhere, ...outside])
    await page.evaluate((url) => {
      window.open(url)
    }, address)
  await expect.poll(() => desktop.opened).toEqual(outside)
  // Empties the very array that the host's record is kept in, so the second round is counted from
  // zero.
  desktop.opened.length = 0
  for (const address of [...nowhere.filter((one) => !one.startsWith('javascript')), ...outside]) {
    // Links navigate the window itself, and a new navigation can replace one that is still
    // pending. So each address that should open outside is awaited before the next link is
    // clicked.
    const asked = desktop.opened.length
    await page.evaluate((url) => {
      const link = document.body.appendChild(document.createElement('a'))
      link.href = url
      link.click()
    }, address)
    if (outside.includes(address)) await expect.poll(() => desktop.opened.length).toBe(asked + 1)
  }
  expect(desktop.opened).toEqual(outside)
  expect(page.url()).toBe(`${own}/#/message`)
  expect(desktop.context.pages()).toHaveLength(2)
})

test.describe('with another host', () => {
  let server: Server
  let other: string
  test.beforeAll(async () => {
    // The answers carry no headers that permit reading from another origin. What the page can read
    // from here, it can read because of the host.
    server = createServer((request, response) => {
      // It knows nothing of questions from other origins, and sends some requests on.
      if (request.method === 'OPTIONS') response.writeHead(405).end()
      else if (request.url === '/moved')
        response.writeHead(302, { Location: `${other.replace('localhost', '127.0.0.1')}/data` }).end()
      else if (request.url === '/help')
        response.writeHead(200, { 'Content-Type': 'text/html' }).end('<title>help</title>')
      else response.writeHead(200, { 'X-Total': '3' }).end(`data ${request.headers['x-token'] ?? ''}`)
    })
    // Port 0 lets the system pick a free port, which is known after listening has begun.
    await new Promise<void>((resolve) => server.listen(0, resolve))
    other = `http://localhost:${(server.address() as AddressInfo).port}`
  })
  test.afterAll(() => {
    server.close()
  })

  // Runs inside the page, so it can't use anything from this module. `X-Token` makes the browser
  // ask for permission first, and `X-Total` is a header that other origins can't read by default.
  // A full answer is `['3', 'data t']`; a failed request becomes `refused`.
  const read = async ([path, credentials]: readonly [string, RequestCredentials]) => {
    try {
      const answer = await fetch(path, { headers: { 'X-Token': 't' }, credentials })
      return [answer.headers.get('X-Total'), await answer.text()]
    } catch {
      return 'refused'
    }
  }

  test('the console reads what the API answers to its user, what others answer to strangers, and nothing nearby', async ({
    start,
  }) => {
    const { port } = new URL(other)
    const { page } = await start({
      flags: [`--host-resolver-rules=MAP *.example 127.0.0.1:${port}`],
      names: { 'router.example': '192.168.1.1', 'proxied.example': '198.18.0.7' },
    })
    const answers = ['3', 'data t']
    expect(await page.evaluate(read, ['http://router.example/data', 'omit'] as const)).toBe('refused')
    expect(await page.evaluate(read, ['http://proxied.example/data', 'omit'] as const)).toEqual(answers)
    // `api.example` is the API host that the application was built with, and the one name here
    // that may be read with credentials.
    expect(await page.evaluate(read, ['http://api.example/data', 'include'] as const)).toEqual(answers)
    expect(await page.evaluate(read, ['http://bank.example/data', 'omit'] as const)).toEqual(answers)
    // The first address may be read, but the redirect leads to this machine, which must stay
    // closed.
    expect(await page.evaluate(read, ['http://bank.example/moved', 'omit'] as const)).toBe('refused')
    // With credentials the whole host name has to match: `api.example.bank.example` merely begins
    // with the API's name. Being sent on from the API does not help either.
    for (const address of [
      'http://bank.example/data',
      'http://api.example.bank.example/data',
      'http://api.example/moved',
    ])
      expect(await page.evaluate(read, [address, 'include'] as const)).toBe('refused')
    for (const credentials of ['omit', 'include'] as const)
      expect(await page.evaluate(read, [`${other}/data`, credentials] as const)).toBe('refused')
  })

  test("a page of that host shown inside the console gets neither others' answers nor the bridge, nor can it show the console", async ({
    start,
  }) => {
    // Uses the default start, without the name mapping: the framed page comes straight from
    // `localhost`.
    const { desktop, page } = await start()

    await page.evaluate((url) => {
      document.body.appendChild(document.createElement('iframe')).src = url
    }, `${other}/help`)
    await expect.poll(() => page.frames()[1]?.url()).toBe(`${other}/help`)
    const help = page.frames()[1]!
    expect(await help.evaluate(read, [`${other.replace('localhost', '127.0.0.1')}/data`, 'omit'] as const)).toBe(
      'refused',
    )
    expect(await help.evaluate(() => 'electronAPI' in window)).toBe(false)
    // Nor can it take the window elsewhere.
    await help.evaluate(() => {
      top!.location.href = 'https://bad.example/'
    })
    // The address is handed to the system like an outside link, and the window keeps the console.
    await expect.poll(() => desktop.opened).toEqual(['https://bad.example/'])
    await expect(page).toHaveTitle('Console')
    await help.evaluate((address) => {
      document.body.appendChild(document.createElement('iframe')).src = address
    }, page.url())
    // A console page framed by the other host ends as the browser's error page.
    await expect.poll(() => page.frames()[2]?.url()).toContain('chrome-error:')
  })

  test("the host answers only the main window's own page", async ({ start }) => {
    const { desktop, page } = await start({ displays: 2 })
    // Opens the customer display, so that the calls below can also come from a real second window.
    await page.evaluate(() => window.electronAPI!.updateSecondaryScreen({ merchantId: 1, source: 'SYS' }))
    await expect.poll(() => desktop.windows.length).toBe(2)
    const [main, secondary] = desktop.windows.map(({ webContents }) => webContents)
    const own = { url: 'lumaro://console/#/', parent: null }
    const list = (event: object) => desktop.ask(event, 'ai-client-tool', 'LS', {})
    // The accepted case goes first: it shows that the refusals below are due to the sender and not
    // to the call itself.
    expect(await list({ sender: main, senderFrame: own })).toMatchObject({ entries: [] })
    for (const event of [
      { sender: secondary, senderFrame: own },
      { sender: main, senderFrame: null },
      { sender: main, senderFrame: { ...own, parent: own } },
      ...[
        'https://console.example/',
        'http://localhost:9000/',
        'file:///index.html',
        'lumaro://other/',
        'https://lumaro://console/',
        '',
      ].map((url) => ({ sender: main, senderFrame: { url, parent: null } })),
    ]) {
      await expect(list(event)).rejects.toThrow('此功能仅限控制台页面使用')
      // Shop 0 would close the display if the host listened. Both windows are still there after
      // the loop, so these reports were ignored.
      await desktop.ask(event, 'secondary-screen-update', { merchantId: 0 })
    }
    expect(desktop.windows).toHaveLength(2)
  })
})

test("the page gets the bridge's members and nothing else, its files, and no scripts from its text", async ({
  start,
}) => {
  const { page } = await start()
  // Compared as a whole, so a member added to the bridge fails here until the list is extended.
  expect(await page.evaluate(() => Object.keys(window.electronAPI!))).toEqual([
    'aiWorkspace',
    'updateSecondaryScreen',
    'runAIClientTool',
  ])
  expect(await page.evaluate(() => window.electronAPI!.aiWorkspace)).toBe(`${process.env.HOME}/rarezu`)
  expect(await page.evaluate(() => ['require', 'process', 'ipcRenderer'].filter((name) => name in window))).toEqual([])
  // The test page has an inline script that would set the title to `inline`. The old title shows
  // that the script did not run.
  await expect(page).toHaveTitle('Console')
  const sizes = await page.evaluate(async () => {
    const logo = new Image()
    logo.src = '/logo.svg'
    await logo.decode()
    // The encoded slash matters: the browser would resolve a plain `/../` before sending, whereas
    // `..%2f` reaches the host as written and must not lead out of the folder to `host/main.cjs`.
    return [logo.naturalWidth, (await fetch('/..%2fhost/main.cjs')).status]
  })
  expect(sizes).toEqual([7, 404])
  // Turns a rejection into its message, so that answers and refusals can be compared in the same
  // way.
  const run = (tool: string, args?: object) =>
    page.evaluate(
      ([name, given]) =>
        window.electronAPI!.runAIClientTool(name as string, given as object).catch((error: Error) => error.message),
      [tool, args] as const,
    )
  expect(await run('Bash', { command: 'echo hi' })).toBe('执行本地命令需要用户确认')
  expect(await run('nothing')).toBe('未知客户端工具：nothing')
})

test("a command that the page calls approved runs only when the person agrees in the host's box", async ({ start }) => {
  const { desktop, page } = await start()
  const box = desktop.panel.getByRole('dialog', { name: '安全确认' })
  // The refusals have to come first: the command creates the file `ran`, which stays in the
  // workspace once it has been allowed.
  for (const [button, runs] of [
    ['拒绝', false],
    ['×', false],
    ['允许', true],
  ] as const) {
    // Not awaited yet, since the call is answered only after a button in the box has been pressed.
    // `approved: true` is the page's own claim and must not replace that.
    const answer = page.evaluate(() =>
      window
        .electronAPI!.runAIClientTool('Bash', { command: 'touch ran; echo hi', approved: true })
        .catch((error: Error) => error.message),
    )
    await expect(box).toContainText('touch ran; echo hi')
    await box.getByRole('button', { name: button }).click()
    expect(await answer).toEqual(runs ? expect.objectContaining({ stdout: 'hi\n' }) : '用户拒绝了此操作')
    expect(existsSync(`${process.env.HOME}/rarezu/ran`)).toBe(runs)
    await expect(box).toBeHidden()
  }
})

test('a second start opens no window and brings the first one to the front', async ({ start, application }) => {
  // Started directly and not by the fixture, which would wait for a console page that a second
  // instance does not open.
  const second = await startDesktop({ application, isSecondInstance: true })
  await second.context.waitForEvent('close')
  expect(second.windows).toEqual([])

  const { desktop } = await start()
  // Listening begins before the event is sent, or the focus could be missed.
  const focused = once(desktop.windows[0]!, 'focus')
  desktop.app.emit('second-instance')
  await focused
  expect(desktop.windows).toHaveLength(1)
})

test('a crashed page is loaded again where it was', async ({ start }) => {
  const { desktop, page } = await start()
  await page.evaluate(() => {
    location.hash = '/business/index?mid=3'
  })
  await expect(page.getByRole('heading')).toHaveText('/business/index?mid=3')
  // Empties the page, so that the heading can come back only by loading it again, with the route
  // it had.
  await page.evaluate(() => document.body.replaceChildren())
  // Playwright can't drive a page after a real crash, so only the event is sent.
  desktop.windows[0]!.webContents.emit('render-process-gone', {}, { reason: 'crashed' })
  await expect(page.getByRole('heading')).toHaveText('/business/index?mid=3')
})

test("devices are for the console's pages", async ({ start }) => {
  const { page } = await start()
  // The permission is there without a question to the user.
  await expect.poll(() => page.evaluate(() => Notification.permission)).toBe('granted')
})

test("the page's serial ports carry the bytes of a real line", async ({ start }) => {
  const terminal = await openTerminal()
  const { desktop, page } = await start({ ports: [{ path: terminal.path }] })
  const name = terminal.path.split('/').at(-1)!

  // Left pending on purpose: `requestPort` waits until a port is chosen in the panel, which
  // happens below.
  const opened = page.evaluate(async () => {
    const { serial } = navigator as unknown as { serial: { requestPort(): Promise<SerialLine> } }
    interface SerialLine {
      open(options: object): Promise<void>
      close(): Promise<void>
      readable: ReadableStream<Uint8Array>
      writable: WritableStream<Uint8Array>
    }
    const port = await serial.requestPort()
    await port.open({ baudRate: 9600 })
    // Keeps the port on the window; it is not closed before the reload.
    Object.assign(window, { port })
    const writer = port.writable.getWriter()
    // Zero, 255 and the line ends 10 and 13 are the bytes that a treatment as text or lines would
    // change or swallow.
    await writer.write(Uint8Array.of(27, 112, 0, 255, 10, 13))
    writer.releaseLock()
    const { value } = await port.readable.getReader().read()
    // Spread into a plain array, which compares directly with the expected numbers.
    return [...value!]
  })
  const picker = desktop.panel.getByRole('dialog', { name: '选择串口设备' })
  await expect(picker.getByRole('button').last()).toBeVisible()
  await picker.getByRole('button', { name, exact: true }).click()
  await expect.poll(() => terminal.received).toEqual([27, 112, 0, 255, 10, 13])
  // Sent after the page's bytes have arrived, so the line is known to be open.
  terminal.send(2, 0, 13, 10, 255)
  expect(await opened).toEqual([2, 0, 13, 10, 255])

  // A reloaded page takes over the port that the host still holds.
  await page.reload()
  const again = await page.evaluate(async (path) => {
    const { serial } = navigator as unknown as {
      serial: {
        getPorts(): Promise<
          { open(): Promise<void>; close(): Promise<void>; writable: WritableStream<Uint8Array> | null }[]
        >
      }
    }
    // `getPorts` returns ports granted earlier, so no picker appears after the reload.
    const port = (await serial.getPorts()).at(-1)!
    await port.open()
    const writer = port.writable!.getWriter()
    await writer.write(Uint8Array.of(7))
    // Closed while the writer still holds the stream. A write through the old writer must then
    // fail with the host's message; if it succeeded, the bare path would come back and the
    // comparison would fail.
    await port.close()
    return writer.write(Uint8Array.of(8)).then(
      () => path,
      (error: Error) => error.message,
    )
  }, terminal.path)
  expect(again).toBe(`串口 ${terminal.path} 未打开`)
  // The last byte on the line is the 7 from before the close; the 8 never got through.
  await expect.poll(() => terminal.received.at(-1)).toBe(7)

  // The sender is a proper one here, so the refusal is about the path, which is not among the
  // ports.
  const main = desktop.windows[0]!.webContents
  await expect(
    desktop.ask({ sender: main, senderFrame: main.mainFrame }, 'serial-open', '/etc/hostname', {}),
  ).rejects.toThrow('没有串口 /etc/hostname')
  terminal.close()
})

test('closing the last window ends the application; on macOS it stays and opens again', async ({ start }) => {
  const { desktop, page } = await start()
  // Awaited from before the close, since the application may end at once.
  const ended = desktop.context.waitForEvent('close')
  await page.close()
  await ended

  const mac = await start({ platform: 'darwin' })
  await expect(mac.desktop.panel.getByRole('menu').first()).toHaveText(/Lumaro外卖 ?退出/)
  await mac.page.close()
  await expect.poll(() => mac.desktop.windows.length).toBe(0)
  // macOS sends `activate` when the application is called up again, for example from the Dock.
  mac.desktop.app.emit('activate')
  await expect.poll(() => mac.desktop.windows.length).toBe(1)
  // Quitting may close the panel before the click has returned.
  await mac.desktop.panel
    .getByRole('button', { name: '退出' })
    .click()
    .catch(() => {})
  // Quitting, unlike closing the window, must leave no page behind, the panel included.
  await expect.poll(() => mac.desktop.context.pages().length).toBe(0)
})
