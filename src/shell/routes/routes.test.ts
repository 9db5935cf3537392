/*
 * Checks the finished route tables and the functions that trim them for an account. The first
 * group of tests walks all the records for rules that types cannot express: unique names and
 * addresses, redirects and menu marks that lead somewhere, known icons. The second cuts the tables
 * down to a few screens and looks at what `settledRoutes` makes of the rest. The last two use
 * small tables of their own.
 */
import { describe, expect, it } from 'vitest'
import { icons } from '@/components/icons/icons'
import { eachRoute, matchesPath, missingScreens, settledRoutes } from '@/core/routeTree'
import { asyncRoutes, constantRoutes } from './index'
import type { RouteRecord } from './types'

const all = [...constantRoutes, ...asyncRoutes]
/**
 * `eachRoute` hands over the full address, so a child 'list' under /member is collected as
 * /member/list.
 */
const addressesOf = (routes: RouteRecord[]) => {
  const addresses: string[] = []
  eachRoute(routes, (_route, path) => addresses.push(path))
  return addresses
}
/**
 * Compares the address as written in the table, so a parameter is looked up as ':id'. Gives
 * undefined where nothing matches.
 */
const routeAt = (routes: RouteRecord[], wanted: string) => {
  let found: RouteRecord | undefined
  eachRoute(routes, (route, path) => {
    if (path === wanted) found = route
  })
  return found
}

describe('the tables', () => {
  it('give each address and each name once', () => {
    const names: string[] = []
    eachRoute(all, ({ name }) => {
      // A name is optional, and routes without one must not count as duplicates of each other.
      if (name) names.push(name)
    })
    // Keeps a text whose first position is not its own: in a, b, a the last has index 2 but
    // `indexOf` 0. Comparing with an empty list makes a failure print the repeated texts.
    const twice = (texts: string[]) => texts.filter((text, index) => texts.indexOf(text) !== index)
    expect(twice(names)).toEqual([])
    expect(twice(addressesOf(all))).toEqual([])
  })

  it('begin each top-level address with "/" and show something at each', () => {
    for (const route of all) expect(route.path).toMatch(/^\//)
    // The guard leads on from 'Redirect' before anything is shown.
    eachRoute(
      all.filter(({ name }) => name !== 'Redirect'),
      (route, path) => expect(!!(route.frame ?? route.screen ?? route.redirect), path).toBe(true),
    )
  })

  it('redirect to addresses that exist', () => {
    // The last address is the one that takes everything. Left in, it would match any redirect and
    // the test could not fail.
    const paths = addressesOf(all).slice(0, -1)
    eachRoute(all, ({ redirect }, path) => {
      if (redirect)
        expect(
          paths.some((known) => matchesPath(known, redirect)),
          `${path} → ${redirect}`,
        ).toBe(true)
    })
  })

  it('mark menu entries that exist, and show icons that exist', () => {
    // The catch-all is left out here too, for the same reason.
    const paths = addressesOf(all).slice(0, -1)
    eachRoute(all, ({ meta: { activeMenu, icon } = {} }, path) => {
      if (activeMenu)
        expect(
          paths.some((known) => matchesPath(known, activeMenu)),
          path,
        ).toBe(true)
      // The array makes the icon's name a single key; a plain string would be read as a path and
      // split at dots.
      if (icon) expect(icons, path).toHaveProperty([icon])
    })
  })

  it('name a module on every record that the module frames show', () => {
    for (const { path, frame, meta } of all)
      if (frame === 'ModuleLayout' || frame === 'StoreLayout') expect(meta?.mod, path).toBeTruthy()
  })

  it('say of each menu for whom it is', () => {
    // The final record is no menu, so it needs no `sources`.
    for (const { path, meta } of asyncRoutes.slice(0, -1)) expect(meta?.sources, path).toBeTruthy()
  })

  it('end with the address that takes whatever nothing else does', () => {
    expect(asyncRoutes.at(-1)).toMatchObject({ redirect: '/404', hidden: true })
  })
})

describe('cutting the tables to the screens that an account may open', () => {
  // Stands in for the cut by permission. Records without a screen stay, even groups left empty, so
  // that removing those is up to `settledRoutes`. Parents are copied, but records without children
  // are the same objects as in the table.
  const only = (routes: RouteRecord[], screens: string[]): RouteRecord[] =>
    routes
      .filter(({ screen }) => !screen || screens.includes(screen))
      .map((route) => (route.children ? { ...route, children: only(route.children, screens) } : route))
  const cut = (...screens: string[]) => settledRoutes(only(asyncRoutes, screens))

  it('drops the groups that hold none of them', () => {
    // The pattern also lets /file through, so the test would notice if that emptied group were
    // still there.
    expect(addressesOf(cut('MemberList')).filter((path) => /^\/(member|file)/.test(path))).toEqual([
      '/member',
      '/member/list',
    ])
  })

  // The order of the table decides, not that of `screens`: with `MemberGroupList` and
  // `MemberLevelList` left, /member leads to level, which stands before group.
  it.each([
    {
      what: 'keeps a redirect whose screen exists',
      group: '/member',
      screens: ['MemberList', 'MemberLevelList'],
      leadsTo: '/member/list',
    },
    {
      what: 'leads to the first screen left',
      group: '/member',
      screens: ['MemberGroupList', 'MemberLevelList'],
      leadsTo: '/member/level',
    },
    {
      what: 'leads into a nested group',
      group: '/takeout/config',
      screens: ['TakeoutAudioNotify'],
      leadsTo: '/takeout/config/notify/audioNotify',
    },
    {
      what: 'prefers a screen that the menus show',
      group: '/store/merchant/base',
      screens: ['AddMerchantForm', 'MerchantRecycleList'],
      leadsTo: '/store/merchant/base/recycle',
    },
    {
      what: 'takes a hidden screen where there is no other',
      group: '/store/merchant/base',
      screens: ['AddMerchantForm'],
      leadsTo: '/store/merchant/base/add',
    },
    {
      what: 'keeps a redirect out of the group',
      group: '/takeout/config/config',
      screens: ['TakeoutDeliveryConfigIndex'],
      leadsTo: '/takeout/delivery/config/index',
    },
    {
      what: 'gives a group without a redirect one',
      group: '/scrm/promotion/distributor',
      screens: ['ScrmPromotionDistributorList'],
      leadsTo: '/scrm/promotion/distributor/list',
    },
  ])('$what', ({ group, screens, leadsTo }) => {
    expect(routeAt(cut(...screens), group)?.redirect).toBe(leadsTo)
  })

  it('hides a group whose only screen needs an id', () => {
    const routes = cut('MemberDetail')
    // A redirect cannot supply an id, so the entry would lead nowhere; the page itself must remain
    // for links to it.
    expect(routeAt(routes, '/member')?.hidden).toBe(true)
    expect(routeAt(routes, '/member/detail/:id')).toBeDefined()
  })

  it('leaves the tables themselves as they are', () => {
    // Taken as text before the cut, because the trimmed routes share objects with the table and a
    // write to one would alter both.
    const before = JSON.stringify(asyncRoutes)
    cut('MemberLevelList')
    expect(JSON.stringify(asyncRoutes)).toBe(before)
  })
})

it('a group that lost all its children by other means goes too', () => {
  // The inner group is empty from the start. Once it is dropped, /a has no children left either
  // and must go as well.
  const routes: RouteRecord[] = [
    { path: '/a', frame: 'Layout', children: [{ path: 'b', frame: 'NestedRouteView', children: [] }] },
    { path: '/c', screen: 'C' },
  ]
  expect(settledRoutes(routes)).toEqual([{ path: '/c', screen: 'C' }])
})

it('a route without its file is named', () => {
  const routes: RouteRecord[] = [
    {
      path: '/a',
      frame: 'Layout',
      children: [
        { path: 'b', screen: 'B' },
        { path: 'c', screen: 'C' },
      ],
    },
  ]
  // The set holds the screens that exist. C is among them and gives no message; B is reported with
  // its full address.
  expect(missingScreens(routes, new Set(['C']))).toEqual(['The route /a/b has no screen: there is no B.vue'])
})
