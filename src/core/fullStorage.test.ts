// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { thisComputer } from './computer'
import { draftPrefix, orderPrefix } from './fullStorage'
import { readJson } from './storedJson'

/**
 * Counts the characters of all values together, without their names.
 */
const room = 1000
/**
 * Taken before the spy replaces it: the mock stores through it and would otherwise call itself.
 */
const put = Storage.prototype.setItem
const { storage } = thisComputer()
const held = 'Held-1-1'
const sized = (length: number, more: object) => JSON.stringify({ ...more, text: 'x'.repeat(length) })

beforeEach(() => {
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, name: string, value: string) {
    const others = Object.keys(localStorage).filter((one) => one !== name)
    const used = others.reduce((sum, one) => sum + localStorage.getItem(one)!.length, value.length)
    if (used > room) throw new DOMException('full', 'QuotaExceededError')
    put.call(this, name, value)
  })
})
afterEach(() => {
  for (const key of storage.keys()) storage.remove(key)
  document.body.replaceChildren()
})

// The first four values are 220, 221, 220 and 220 long, 881 together, so the held one with 411
// doesn't fit. Removing time 1 leaves 191 to find and time 2 covers that, so time 3 stays. The
// order without a time is no candidate.
it('old drafts and handled orders make room for a held order, those in use stay', () => {
  storage.write(`${orderPrefix}1-1`, sized(200, { time: 1 }))
  storage.write(`${orderPrefix}1-2`, sized(200, { state: 2 }))
  storage.write(`${draftPrefix}a`, sized(200, { time: 2 }))
  storage.write(`${draftPrefix}b`, sized(200, { time: 3 }))
  storage.write(held, sized(400, {}))
  expect(Object.keys(localStorage).sort()).toEqual([held, `${draftPrefix}b`, `${orderPrefix}1-2`].sort())
  expect(document.body.textContent).toBe('')
})

// Neither name has a prefix that gives way, and 911 and 311 don't fit together.
it('what finds no room is told, stays in this window, and is stored when there is room again', () => {
  storage.write('settings', sized(900, {}))
  storage.write(held, sized(300, {}))
  expect(document.body.textContent).toContain('浏览器存储空间已满')
  expect([localStorage.getItem(held), storage.read(held)]).toEqual([null, sized(300, {})])
  storage.remove('settings')
  // The held text must reach localStorage although its caller doesn't write it again.
  storage.write('other', '{}')
  expect(localStorage.getItem(held)).toBe(sized(300, {}))
})

// Where a list is expected, an object gives the fallback, just as broken text or a missing entry
// does.
it.each([
  ['[1]', [1]],
  ['{"a":1}', []],
  ['null', []],
  ['{', []],
  [null, []],
])('a stored list %s reads %j', (text, value) => {
  expect(readJson<unknown[]>(() => text, [])).toEqual(value)
})
