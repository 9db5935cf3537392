import { readdirSync } from 'node:fs'
import { basename } from 'node:path'
import { fileURLToPath } from 'node:url'
import { missingScreens } from '@/core/routeTree'
import { asyncRoutes, constantRoutes } from '../src/shell/routes/index'
import type { RouteRecord } from '../src/shell/routes/types'

const source = fileURLToPath(new URL('../src', import.meta.url))
const screens = new Set(
  ['shell', 'screens']
    .flatMap((room) => readdirSync(`${source}/${room}`, { recursive: true, encoding: 'utf8' }))
    .filter((file) => file.endsWith('.vue'))
    .map((file) => basename(file, '.vue')),
)

const areas = new Map<string, RouteRecord[]>()
for (const route of [...constantRoutes, ...asyncRoutes]) {
  const area = route.meta?.app === 'business' ? 'business' : (route.meta?.mod ?? 'sys')
  areas.set(area, [...(areas.get(area) ?? []), route])
}

const report: string[] = []
const listed = new Set(screens)
for (const [area, routes] of areas) {
  const missing = missingScreens(routes, listed)
  for (const { screen } of missing) listed.add(screen)
  if (missing.length)
    report.push(
      `${area}: ${missing.length} missing`,
      ...missing.map(({ screen, title, path }) => `  ${screen.padEnd(40)} ${path.padEnd(48)} ${title}`),
      '',
    )
}
const total = listed.size - screens.size
console.log([...report, total ? `${total} screens are missing.` : 'Every route has its screen.'].join('\n'))
