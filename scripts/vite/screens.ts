import { readdirSync } from 'node:fs'
import { basename } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'
import { eachRoute } from '../../src/core/routeTree'
import { asyncRoutes, constantRoutes } from '../../src/shell/routes'

const filesBelow = (folder: string, extension: string) => {
  const path = fileURLToPath(new URL(`../../${folder}`, import.meta.url))
  return readdirSync(path, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith(extension))
    .map((file) => `${path}/${file}`)
}

/** The screens and frames that the route tables name and that exist. A name must mean one file. */
function routedNames() {
  const named = new Set<string | undefined>()
  eachRoute([...constantRoutes, ...asyncRoutes], ({ screen, frame }) => named.add(screen ?? frame))
  const files = new Map<string, string>()
  for (const file of ['src/shell', 'src/screens'].flatMap((folder) => filesBelow(folder, '.vue'))) {
    const name = basename(file, '.vue')
    if (files.has(name)) throw new Error(`Two files claim the routed name ${name}: ${files.get(name)} and ${file}`)
    if (named.has(name)) files.set(name, file)
  }
  return [...files.keys()]
}

/** In a build only what a route shows is a download of its own; parts of screens travel with them. */
export const routedScreens: Plugin = {
  name: 'routed-screens',
  apply: 'build',
  enforce: 'pre',
  transform: {
    filter: { id: /src\/shell\/(screens|permittedRoutes)\.ts$/ },
    handler: (code) => code.replaceAll('/*.vue', `/{${routedNames().join()}}.vue`),
  },
}
