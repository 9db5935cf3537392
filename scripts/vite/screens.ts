import { readdirSync } from 'node:fs'
import { basename } from 'node:path'
import { fileURLToPath } from 'node:url'
import { runnerImport, type Plugin } from 'vite'

const inProject = (path: string) => fileURLToPath(new URL(`../../${path}`, import.meta.url))
/** Through Vite's runner: Node itself can't resolve the console's imports. */
const load = async <T>(file: string) => (await runnerImport<T>(inProject(file))).module

const filesBelow = (folder: string, extension: string) => {
  const path = inProject(folder)
  return readdirSync(path, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith(extension))
    .map((file) => `${path}/${file}`)
}

/** The screens and frames that the route tables name. Each name must mean exactly one file. */
async function routedNames() {
  const { eachRoute, missingScreens } = await load<typeof import('../../src/core/routeTree')>('src/core/routeTree.ts')
  const { asyncRoutes, constantRoutes } =
    await load<typeof import('../../src/shell/routes')>('src/shell/routes/index.ts')
  const routes = [...constantRoutes, ...asyncRoutes]
  const named = new Set<string | undefined>()
  eachRoute(routes, ({ screen, frame }) => named.add(screen ?? frame))
  const files = new Map<string, string>()
  for (const file of ['src/shell', 'src/screens'].flatMap((folder) => filesBelow(folder, '.vue'))) {
    const name = basename(file, '.vue')
    if (files.has(name)) throw new Error(`Two files claim the routed name ${name}: ${files.get(name)} and ${file}`)
    if (named.has(name)) files.set(name, file)
  }
  const missing = missingScreens(routes, new Set(files.keys()))
  if (missing.length) throw new Error(missing.join('\n'))
  return [...files.keys()]
}

/** In a build only what a route shows is a download of its own; parts of screens travel with them. */
export const routedScreens: Plugin = {
  name: 'routed-screens',
  apply: 'build',
  enforce: 'pre',
  transform: {
    filter: { id: /src\/shell\/(screens|permittedRoutes)\.ts$/ },
    handler: async (code) => code.replaceAll('/*.vue', `/{${(await routedNames()).join()}}.vue`),
  },
}
