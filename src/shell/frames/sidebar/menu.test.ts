/*
 * Checks how menus get their addresses and entries from routes. The first table joins a base and a
 * path with resolvePath; the second builds small route trees with page and group and compares what
 * menuEntry makes of them, with checkModule for "sys" deciding what shows.
 */
import { expect, it } from 'vitest'
import type { RouteRecord } from '@/core/routeTypes'
import { checkModule, menuEntry, resolvePath } from './menu'

// In the fourth row the parts are a, b, .., c, ., d and an empty one: the double dot takes b away,
// the single dot and the empty part are skipped, and /a/c/d remains. An outside address on either
// side is returned unchanged.
it.each([
  ['/member', 'list', '/member/list'],
  ['/member', '', '/member'],
  ['/member/', '/file/index', '/file/index'],
  ['/a/b', '../c/./d/', '/a/c/d'],
  ['/help', 'https://example.com/x', 'https://example.com/x'],
  ['https://example.com', 'list', 'https://example.com'],
])('%s and %s lead to %s', (basePath, path, address) => expect(resolvePath(basePath, path)).toBe(address))

/**
 * The rest is spread last, so a case can replace meta as a whole, even with undefined.
 */
const page = (path: string, title: string, rest: Partial<RouteRecord> = {}): RouteRecord => ({
  path,
  screen: 'Any',
  meta: { title },
  ...rest,
})
const group = (children: RouteRecord[], rest: Partial<RouteRecord> = {}): RouteRecord => ({
  path: '/shop',
  meta: { title: '商户', icon: 'store' },
  children,
  ...rest,
})

// A lone visible page replaces its group only if it has no children and the group isn't set to
// show always. The last case hides 乙 from SYS, the source it expects in the store, so 甲 alone
// stands for the group.
it.each<[string, RouteRecord, unknown]>([
  [
    'one page stands for its group, with the icon of the group',
    group([page('list', '列表'), page('edit', '编辑', { hidden: true })]),
    { path: '/shop/list', title: '列表', icon: 'store' },
  ],
  [
    'a group that always shows keeps its title',
    group([page('list', '列表')], { alwaysShow: true }),
    { path: '/shop', title: '商户', icon: 'store', children: [{ path: '/shop/list', title: '列表', icon: '' }] },
  ],
  ['a group without a visible page shows nothing', group([group([page('edit', '编辑', { hidden: true })])]), undefined],
  [
    'a group within a group stays one',
    group([page('more', '更多', { children: [page('a', '甲'), page('b', '乙')] })]),
    {
      path: '/shop',
      title: '商户',
      icon: 'store',
      children: [
        {
          path: '/shop/more',
          title: '更多',
          icon: '',
          children: [
            { path: '/shop/more/a', title: '甲', icon: '' },
            { path: '/shop/more/b', title: '乙', icon: '' },
          ],
        },
      ],
    },
  ],
  ['a page without a title of its own shows nothing', group([page('list', '', { meta: undefined })]), undefined],
  [
    'another module is not shown',
    group([page('list', '列表')], { meta: { title: '商户', mod: 'takeout' } }),
    undefined,
  ],
  [
    'pages may hide themselves from some',
    group([page('a', '甲'), page('b', '乙', { hidden: ({ source }) => source === 'SYS' })]),
    { path: '/shop/a', title: '甲', icon: 'store' },
  ],
])('%s', (_what, route, entry) => expect(menuEntry(route, route.path, (one) => checkModule(one, 'sys'))).toEqual(entry))
