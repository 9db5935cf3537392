import type { Plugin } from 'vite'
import { asyncRoutes, constantRoutes } from './src/shell/routes/index.ts'
import type { RouteRecord } from './src/shell/routes/types.ts'

const names = new Set<string>()
function collect(routes: RouteRecord[]) {
  for (const { screen, frame, children = [] } of routes) {
    for (const name of [screen, frame]) if (name) names.add(name)
    collect(children)
  }
}
collect([...constantRoutes, ...asyncRoutes])

/** In a build only what a route shows is a download of its own; parts of screens travel with them. */
export const routedScreens: Plugin = {
  name: 'routed-screens',
  apply: 'build',
  enforce: 'pre',
  transform: {
    filter: { id: /src\/shell\/(screens|permittedRoutes)\.ts$/ },
    handler: (code) => code.replaceAll('/*.vue', `/{${[...names].join()}}.vue`),
  },
}
