/*
 * Checks which app cards each kind of account sees and in what order, and how the texts about
 * signing keys and build logs are cut up for display.
 */
import { expect, it } from 'vitest'
import type { AppEntry } from '@/api/ModApi'
import { appGroups } from './centre/appGroups'
import { formatBuildLog, formatKeystoreText } from './native/serviceTexts'

const app = (keys: string, types: number, title = keys) => ({ keys, types, title }) as AppEntry
const apps = [
  app('takeout_h5_user', 1, '用户端'),
  app('short_link', 4),
  app('takeout_scene', 4),
  app('takeout_diy', 4),
  app('takeout_app_user', 1, '用户端'),
  app('takeout_combo_purchase', 2),
]
/**
 * The first two share priority 8 and keep their input order; short_link has no priority, counts as
 * 0 and falls behind them.
 */
const tools = ['takeout_scene', 'takeout_diy', 'short_link']

it.each([
  ['SYS', true, [['takeout_app_user+takeout_h5_user'], ['takeout_combo_purchase'], tools]],
  ['SYS', false, [['takeout_combo_purchase'], tools]],
  ['AGENT', false, [tools]],
  ['MERCHANT', true, []],
])('the centre of %s (admin: %s)', (source, isAdmin, groups) => {
  // A merged card is written as its keys joined by a plus sign, in the order of its channelList.
  const shown = appGroups(apps, source, isAdmin).map(({ cards }) =>
    cards.map((card) => (card.channelList ?? [card]).map(({ keys }) => keys).join('+')),
  )
  expect(shown).toEqual(groups)
})

it('cuts a key’s description at its extensions, and only then into lines', () => {
  expect(formatKeystoreText('a\tb\nc')).toEqual([{ label: 'a\tb\nc' }])
  expect(formatKeystoreText('a\tb\tc\nd\te扩展 Extensions')).toEqual([
    { label: 'a', value: 'b\tc' },
    { label: 'd', value: 'e' },
  ])
})

it('links the addresses of a log, unless they begin it or are quoted', () => {
  // The first address has an empty piece before it and the second a quote, so neither is a link;
  // the closing full stop stays outside the third.
  const pieces = formatBuildLog('http://a.cn "http://b.cn"\nhttps://c.cn/x?y=1.')
  expect(pieces.filter(({ isLink }) => isLink).map(({ text }) => text)).toEqual(['https://c.cn/x?y=1'])
})
