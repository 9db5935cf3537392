import { eachRoute } from '../../src/core/routeTree'
import type { RouteRecord } from '../../src/core/routeTypes'
import { asyncRoutes, constantRoutes } from '../../src/shell/routes'
import { expect, test, type AccountName } from '../fixtures'
import type { Demo } from '../signIn'
import { recordOf, walked } from './records'
import { createVisitor, type Visitor } from './visitor'

const laptop = { width: 1024, height: 600 }
const phone = { width: 390, height: 800 }
/** Where an account ends that may not open an address. */
const elsewhere = ['/401', '/404', '/dashboard']

interface Stop {
  route: RouteRecord
  /** The full path, with its parameters. */
  pattern: string
  /** The top-level record above it. */
  menu: RouteRecord
}

const isInShop = ({ menu }: Stop) => menu.meta?.app === 'business'
const isDesigner = ({ menu }: Stop) => menu.meta?.app === 'diy' || menu.meta?.app === 'scene'
const isOperatorModule = ({ menu }: Stop) => menu.frame === 'ModuleLayout' && !menu.meta?.app
const dropsShop = (stop: Stop) => stop.menu.frame === 'Layout' || isOperatorModule(stop)
/** The account that must be able to open a screen. `onlyRoles` shuts out even the administrator. */
const ownerOf = ({ route }: Stop): AccountName => (route.meta?.onlyRoles?.includes('agent') ? 'agent' : 'admin')

/** Every screen that needs a sign-in, in its menu group. */
function menuGroups() {
  const groups = new Map<string, Stop[]>()
  for (const menu of [...constantRoutes, ...asyncRoutes])
    eachRoute([menu], (route, pattern) => {
      if (route.screen && route.screen !== 'Redirect' && !route.meta?.white)
        groups.set(menu.path, [...(groups.get(menu.path) ?? []), { route, pattern, menu }])
    })
  return [...groups.values()]
}

/** Starting a page takes longer than opening a screen, so short menu groups share a walk. */
const shortWalk = 20
function walksOf(account: AccountName) {
  const isShopAccount = account === 'merchant' || account === 'clerk'
  const walks: Stop[][][] = []
  for (const stops of menuGroups()) {
    if (isShopAccount && stops.every(isOperatorModule)) continue
    const last = walks.at(-1)
    if (last && last.flat().length + stops.length <= shortWalk) last.push(stops)
    else walks.push([stops])
  }
  return walks
}

function addressOf(stop: Stop, account: AccountName, { platform }: Demo) {
  const { name = '', screen = '' } = stop.route
  const fields = { ...(recordOf[name] ?? recordOf[screen])?.(platform.records) }
  const path = stop.pattern.replace(/:(\w+)(\(.*?\))?\??/g, (_parameter, key: string) => {
    const value = fields[key] ?? 1
    delete fields[key]
    return String(value)
  })
  if (isInShop(stop)) fields.mid = walked.shop
  if (account === 'agent') fields.area = walked.area
  const query = new URLSearchParams(Object.entries(fields).map(([key, value]) => [key, String(value)]))
  return { path, address: `${path}?${query}` }
}

/** The packaging service has no other way to say that an app's key is still to be made. */
const expectedRefusal = '该应用还没有签名'

/** Collects the requests that the platform refuses. */
function watchRefusals({ platform }: Demo) {
  const refusals: string[] = []
  const answer = platform.answer.bind(platform)
  platform.answer = async (request) => {
    const outcome = await answer(request)
    const { code, msg } = outcome.body as { code: number; msg: string }
    if (code !== 20000 && msg !== expectedRefusal) refusals.push(`${request.method} ${request.path} is refused: ${msg}`)
    return outcome
  }
  return refusals
}

/** Whether a fault stays: layouts and masks take a moment. On a busy machine, the last look may come long after the one before. */
const lasts = (isFaulty: () => Promise<boolean>) =>
  expect
    .poll(isFaulty)
    .toBe(false)
    .then(() => false, isFaulty)

function* checkShop(stop: Stop, requests: Demo['platform']['seen']) {
  if (!isInShop(stop) && !dropsShop(stop)) return
  const expected = isInShop(stop) ? String(walked.shop) : undefined
  for (const { path, headers } of requests) {
    const sent = headers['merchant-id']
    if (sent !== expected && (isInShop(stop) || sent === String(walked.otherShop)))
      yield `asks ${path} with Merchant-ID ${sent}`
  }
}

async function* checkWidths(stop: Stop, visitor: Visitor) {
  if (await lasts(visitor.overflows)) yield `overflows at ${laptop.width}`
  if (isDesigner(stop)) return
  await visitor.resize(phone)
  await visitor.settle()
  if (await lasts(visitor.overflows)) yield `overflows at ${phone.width}`
  await visitor.resize(laptop)
  await visitor.unfoldMenu()
}

async function* checkRefusedReads(address: string, answeredContent: string, visitor: Visitor, { platform }: Demo) {
  await visitor.openFrame(address)
  const seenBefore = platform.seen.length
  platform.troubles.push({ path: '*', times: Infinity, code: 50000 })
  await visitor.open(address)

  // A screen that looks the same without its answers read only what it doesn't show yet, such as a select's options.
  const hidesFailure = async () =>
    !(await visitor.offersReadAgain()) &&
    ((await visitor.showsEmptyList()) || (await visitor.content()) !== answeredContent)
  if (await lasts(visitor.isLoading)) yield `keeps its mask when its reads are refused: ${await visitor.loadingParts()}`
  else if (platform.seen.length > seenBefore && (await lasts(hidesFailure)))
    yield 'offers no "重新加载" when its reads are refused'
  platform.troubles.length = 0
}

async function* examine(stop: Stop, account: AccountName, visitor: Visitor, demo: Demo, refusals: string[]) {
  const { path, address } = addressOf(stop, account, demo)
  // The costly checks run once a screen, as its owner. Only the dashboard differs by account.
  const isOwner = account === ownerOf(stop)
  const isThorough = isOwner || path === '/dashboard'

  refusals.length = 0
  const seenBefore = demo.platform.seen.length
  const arrived = await visitor.open(address)
  if (arrived !== path) {
    if (isOwner || !elsewhere.includes(arrived)) yield `leads to ${arrived}`
    return
  }
  if (await lasts(visitor.isBlank)) yield 'is blank'
  if (await lasts(visitor.isLoading)) yield `keeps its mask: ${await visitor.loadingParts()}`
  yield* refusals
  yield* checkShop(stop, demo.platform.seen.slice(seenBefore))
  if (!isThorough) return
  const content = await visitor.content()
  yield* checkWidths(stop, visitor)
  yield* checkRefusedReads(address, content, visitor, demo)
}

test.use({ viewport: laptop })

for (const account of ['admin', 'agent', 'merchant', 'clerk'] as const)
  for (const groups of walksOf(account))
    test(`${account} walks through ${groups.map(([first]) => first!.menu.path).join(' ')}`, async ({
      demo,
      open,
      page,
      pageErrors,
    }) => {
      const visitor = createVisitor(page)
      const refusals = watchRefusals(demo)
      await open('/404', { as: account })
      await expect(page.locator('#app')).toHaveText(/\S/)
      await visitor.settle()

      // Whoever comes from there must not take its shop along, and whoever goes there is asked about unsaved forms.
      const enterOtherShop = async () => {
        if (account === 'admin') await visitor.openFrame(`/business/index?mid=${walked.otherShop}`)
      }

      const faults = new Set<string>()
      for (const stops of groups) {
        await enterOtherShop()
        for (const stop of stops)
          await test.step(stop.pattern, async () => {
            for await (const fault of examine(stop, account, visitor, demo, refusals))
              faults.add(`${stop.pattern} ${fault}`)
            for (const error of pageErrors.splice(0)) faults.add(`${stop.pattern} throws ${error}`)
          })
      }
      await enterOtherShop()
      expect([...faults]).toEqual([])
    })
