import { EventEmitter } from 'node:events'
import type { BrowserWindow } from 'electron'
import { expect, it, vi } from 'vitest'
import { keepToConsole } from './navigation'

const openExternal = vi.hoisted(() => vi.fn(async (_address: string) => {}))
vi.mock('electron', () => ({ shell: { openExternal } }))

const webContents = Object.assign(new EventEmitter(), { setWindowOpenHandler() {} })
keepToConsole({ webContents } as unknown as BrowserWindow)

/** What becomes of a navigation: the page goes there, the system opens it, or nothing happens. */
function go(kind: string, url: string, isMainFrame: boolean) {
  openExternal.mockClear()
  const preventDefault = vi.fn()
  // The general event comes for every frame, the other one only for the page itself.
  const kinds = kind === 'link' ? ['will-frame-navigate', ...(isMainFrame ? ['will-navigate'] : [])] : ['will-redirect']
  for (const one of kinds) webContents.emit(one, { url, isMainFrame, preventDefault })
  if (openExternal.mock.calls.length) return 'opened outside'
  return preventDefault.mock.calls.length ? 'refused' : 'gone'
}

it.each([
  ['https://help.example/', 'gone', 'opened outside'],
  ['blob:https://help.example/1', 'gone', 'refused'],
  ['tel:10086', 'refused', 'opened outside'],
  ['mailto:a@example.com', 'refused', 'opened outside'],
  ['wxwork://message', 'refused', 'opened outside'],
  ['ms-msdt:/id', 'refused', 'refused'],
  ['file:///etc/hostname', 'refused', 'refused'],
  ['lumaro://console/#/finance', 'refused', 'gone'],
])('%s: a frame is %s, the page is %s', (url, frame, page) => {
  for (const kind of ['link', 'redirect']) expect([go(kind, url, false), go(kind, url, true)]).toEqual([frame, page])
})
