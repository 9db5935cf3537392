/*
 * Checks addresses used in the code against the route tables. The full paths of the tables are
 * collected once, at load; one test then scans the source files for quoted addresses, the other
 * builds the activity addresses for types 1 to 18. Both compare the addresses without a route to
 * an empty list, so a failure prints them.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { eachRoute, matchesPath } from '@/core/routeTree'
import { createPath, detailPath, listPath } from '@/screens/marketing/shared/activityRoutes'
import { asyncRoutes, constantRoutes } from './index'

const paths: string[] = []
// The last record of `asyncRoutes` stays out: an address that only it would match counts as having
// no route.
eachRoute([...constantRoutes, ...asyncRoutes.slice(0, -1)], (_route, path) => paths.push(path))
const hasRoute = (address: string) => paths.some((path) => matchesPath(path, address))

const source = join(import.meta.dirname, '../..')
/** These hold paths of the back end and of other services, or the tables themselves. */
const notLinks = /^(api|host|shell\/routes|screens\/goods\/parsers)\/|\.test\.ts$/
const firstSegments = [...new Set(paths.map((path) => path.split('/')[1]))].filter((one) => one && one !== 'redirect')
/** A quoted address, whose last segment may be an id. Beginnings that end with "/" don't match. */
const quotedAddress = new RegExp(
  `['"\`](?:/#)?(/(?:${firstSegments.join('|')})(?:/[\\w-]+)*(?:/\\$\\{[\\w.?]*id\\})?)(?=['"\`?])`,
  'g',
)

test('every address written in the code has a route', () => {
  const written = readdirSync(source, { recursive: true, encoding: 'utf8' })
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => /\.(ts|vue)$/.test(file) && !notLinks.test(file))
    .flatMap((file) =>
      [...readFileSync(join(source, file), 'utf8').matchAll(quotedAddress)].map(([, address]) => ({
        file,
        address: address!.replace(/\$\{.*/, '1'),
      })),
    )
  // Proves that the scan finds something: with no file read or nothing matched, the next
  // expectation would pass on an empty list.
  expect(written).toContainEqual({ file: 'main.ts', address: '/401' })
  expect(written.filter(({ address }) => !hasRoute(address))).toEqual([])
})

test.each(['platform', 'shop'] as const)('every address of an activity has a route: %s', (side) => {
  const addresses = Array.from({ length: 18 }, (_, index) => index + 1).flatMap((types) => [
    createPath(side, types),
    detailPath(side, { types, id: 1 }),
    listPath(side, types),
  ])
  // An empty result of the path builders means no address for that type, and is skipped.
  expect(addresses.filter((address) => address && !hasRoute(address))).toEqual([])
})
