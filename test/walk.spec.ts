/*
 * Signs in as each of four accounts and opens every parameterless address of the route tree in a
 * single page. Listeners on the page gather script errors and refused answers into one list, while
 * a counter tells when the requests are all answered. The list is compared at the end, so one bad
 * address doesn't hide the others.
 */
import { readdirSync } from 'node:fs'
import { availableRoutes, eachRoute } from '../src/core/routeTree'
import { asyncRoutes, constantRoutes } from '../src/shell/routes'
import { expect, goTo, test, type AccountName } from './fixtures'

const files = readdirSync(new URL('../src', import.meta.url), { recursive: true, encoding: 'utf8' })
/**
 * Folders and the ending are cut off, with either slash: `a/b/Foo.vue` gives `Foo`.
 */
const screens = new Set(
  files.filter((file) => file.endsWith('.vue')).map((file) => file.replace(/^.*[\\/]/, '').replace('.vue', '')),
)

const addresses = new Set<string>()
eachRoute(availableRoutes([...constantRoutes, ...asyncRoutes], screens), ({ screen, meta }, path) => {
  if (screen && !path.includes(':') && !meta?.white) addresses.add(path)
})

const queries: Record<AccountName, string> = {
  admin: 'mid=1',
  agent: 'mid=1&area=1',
  merchant: 'mid=1',
  clerk: 'mid=1',
}
/** Where an account ends that may not open an address. */
const elsewhere = ['/401', '/404', '/dashboard']

for (const [account, query] of Object.entries(queries) as [AccountName, string][]) {
  test(`${account} opens every address`, async ({ open, page }) => {
    test.setTimeout(300_000)
    let address = '/dashboard'
    const wrong: string[] = []
    let waiting = 0
    page.on('pageerror', ({ message }) => wrong.push(`${address}: ${message}`))
    page.on('request', (request) => {
      if (request.url().includes('/sys/')) waiting++
    })
    page.on('requestfailed', (request) => {
      if (request.url().includes('/sys/')) waiting--
    })
    page.on('requestfinished', async (request) => {
      if (!request.url().includes('/sys/')) return
      const answer = await request
        .response()
        .then((response) => response?.json() as Promise<{ code: number; msg: string }>)
        .catch(() => undefined)
      if (answer && answer.code !== 20000)
        wrong.push(`${address}: ${request.method()} ${new URL(request.url()).pathname}: ${answer.msg}`)
      // Counted down after the answer is read, so a refusal is already in `wrong` when the poll
      // sees 0.
      waiting--
    })

    await open(address, { as: account })
    await expect(page.getByRole('button', { name: '账户' })).toBeVisible()
    // The loop assigns the outer `address`, which the listeners read to name the place of an
    // error.
    for (address of addresses) {
      const arrived = await goTo(page, `${address}?${query}`)
      // The administrator must arrive at the address itself; the others may also be sent to one of
      // `elsewhere`.
      if (account === 'admin' ? arrived !== address : ![address, ...elsewhere].includes(arrived))
        wrong.push(`${address}: leads to ${arrived}`)
      await expect.poll(() => waiting, { message: `${address}: every question is answered` }).toBe(0)
      await expect(page.locator('#app'), address).toHaveText(/\S/)
    }
    expect(wrong).toEqual([])
  })
}
