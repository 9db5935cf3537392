// @vitest-environment happy-dom
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { store } from '@/store'
import type { SerialDevices } from '@/store/serial'
import { isAppShell, postToAppShell, type AppShellMessage } from '../appShell'
import { createSerialDevices } from './appShellDevices'

const { merchant } = store.state
const posted: AppShellMessage[] = []
const bridge = { postMessage: vi.fn(({ data }: { data: AppShellMessage }) => void posted.push(data)) }
const setBridge = (webView: unknown) => Object.assign(window, { uni: webView && { webView } })
const asBrowser = (userAgent: string) => vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent)
const shell = 'Mozilla/5.0 (Linux; Android 13) uni-app Html5Plus/1.0'
const base64 = (...bytes: number[]) => btoa(String.fromCharCode(...bytes))

/**
 * All tests share this one set of devices and the store behind it, so what one test binds, closes
 * or sends is still there for the next.
 */
let devices: SerialDevices
let early: string[]
beforeAll(async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  asBrowser(shell)
  devices = createSerialDevices()
  // The cash box is started last, so once its port is saved the other two have been started as
  // well. No bridge stands yet, which is why nothing may have been posted.
  await vi.waitFor(() => expect(merchant.cashBoxPortInfo).not.toBeNull())
  expect(posted).toEqual([])
  setBridge(bridge)
  document.dispatchEvent(new Event('UniAppJSBridgeReady'))
  await vi.waitFor(() => expect(posted).toHaveLength(2))
  // Emptying the list here lets each test count its own messages from zero.
  early = posted.splice(0).map(({ type, device }) => `${type} ${String(device)}`)
})
beforeEach(() => void asBrowser(shell))
afterEach(() => {
  posted.length = 0
  setBridge(bridge)
})

it('all three are bound from the start, and what was sent before the bridge stood arrives', () => {
  // The cash box is missing because its start saves the port and sends nothing.
  expect(early).toEqual(['serialStartRead scale', 'serialWrite display'])
  expect([merchant.scalePortInfo, merchant.displayPortInfo?.path, merchant.cashBoxPortInfo?.path]).toEqual([
    { path: '/dev/ttyS2', title: 'Android App 默认电子秤', baudRate: 9600, appWebview: true },
    '/dev/ttyS3',
    '/dev/ttyS1',
  ])
})

it.each([
  ['Mozilla/5.0 (Linux; Android 13)', false],
  [shell, true],
  ['Mozilla/5.0 (iPhone) Html5Plus/1.0', false],
  ['ANDROID UNI-APP', true],
])('%s: %s', async (userAgent, inside) => {
  asBrowser(userAgent)
  expect(isAppShell()).toBe(inside)
  // Outside the application the call has to reject, not wait for a bridge.
  if (!inside) await expect(postToAppShell({ type: 'ticketPrint' })).rejects.toThrow('不在安卓App内')
  expect(posted).toEqual([])
})

it('a bridge that is ready without being there fails at once; one that comes without a word is found when the wait ends', async () => {
  setBridge(undefined)
  // The expectation is attached before the event is sent, so the rejection already has a handler
  // when it comes.
  const failing = expect(postToAppShell({ type: 'a' })).rejects.toThrow('App通信桥未就绪')
  document.dispatchEvent(new Event('UniAppJSBridgeReady'))
  await failing
  // The clock has to be replaced before the call, or its wait would run on real timers and
  // advancing by 3000 ms would not end it.
  vi.useFakeTimers()
  const waiting = postToAppShell({ type: 'b' })
  setBridge(bridge)
  await vi.advanceTimersByTimeAsync(3000)
  vi.useRealTimers()
  expect(await waiting).toBe(true)
  expect(posted).toEqual([{ type: 'b' }])
})

it('the weight comes from the application, never from a page inside this one', async () => {
  const say = (data: unknown, source: Window | null = window) =>
    window.dispatchEvent(new MessageEvent('message', { data, source }))
  const inside = {} as Window
  say({ type: 'serialData', device: 'scale', data: '9kg' }, inside)
  say({ type: 'serialData', device: 'display', data: '8kg' })
  // This message is wrapped in another object and the next one comes through the global function,
  // yet both feed the same collector: "1.2" and "50kg" join to 1.250 kg, or 1250 grams. The two
  // messages before them must add nothing to that text.
  say({ data: { type: 'serialData', device: 'scale', data: '1.2' } })
  window.__ZOZADIZE_APP_MESSAGE__!({ type: 'serialData', device: 'scale', data: '50kg' })
  for (const nothing of [null, 'text', {}, { data: null }]) say(nothing)
  await vi.waitFor(() => expect(merchant.scaleValue).toBe(1250))
})

it('the display and the cash box are written to through the application', async () => {
  // With no port saved, the write below must fall back on the usual path and 2400 baud. The new
  // price goes out by the watcher alone, as the frame for "3.00".
  await devices.closeDisplay()
  await store.dispatch('merchant/setPendingOrder', { payPrice: 3 })
  const port = { path: '/dev/ttyS3', baudRate: 2400 }
  expect(posted).toEqual([
    { type: 'serialWrite', device: 'display', ...port, data: base64(0x1b, 0x51, 0x41, 0x33, 0x2e, 0x30, 0x30, 0x0d) },
  ])
  expect(await devices.triggerCashBox()).toBe(true)
  expect(posted.slice(1).map(({ device, path, data }) => [device, path, data])).toEqual(
    [[0x1b, 0x70, 0, 0x19, 0xff], [0x1b, 0x70, 0, 0x32, 0x32], Array<number>(8).fill(0x55), [7], [0x1b, 7]].map(
      (bytes) => ['cashBox', '/dev/ttyS1', base64(...bytes)],
    ),
  )

  posted.length = 0
  // The first command gets through and the second throws. One posted message at the end shows that
  // the other three are not tried after a failure.
  bridge.postMessage
    .mockImplementationOnce(({ data }) => void posted.push(data))
    .mockImplementationOnce(() => {
      throw new Error('gone')
    })
  await expect(devices.triggerCashBox()).rejects.toThrow('gone')
  expect(posted).toHaveLength(1)
})

it('the display shows the cart again when the cashier comes back to the front', async () => {
  // The order in the store still has the price 3 from the test before, so two frames with "12.50"
  // show that the amount sent last wins over the order's price.
  await devices.sendToDisplay(12.5)
  await devices.initDisplay()
  expect(posted.map(({ data }) => data)).toEqual(
    Array(2).fill(base64(0x1b, 0x51, 0x41, 0x31, 0x32, 0x2e, 0x35, 0x30, 0x0d)),
  )
})

// This leaves the scale unread, so a test that needs a weight has to come before it or start the
// scale again.
it('a scale that is closed is forgotten until the next start', async () => {
  store.commit('merchant/SET_SCALE_VALUE', 500)
  await devices.closeScale()
  window.__ZOZADIZE_APP_MESSAGE__!({ type: 'serialData', device: 'scale', data: '0.5kg' })
  // A weight can reach the store with some delay, so the test waits a moment before it checks that
  // none came.
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect([posted, merchant.scalePortInfo]).toEqual([[{ type: 'serialStopRead', device: 'scale' }], null])
  expect(merchant.scaleValue).toBe(0)
})
