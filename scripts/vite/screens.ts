import { readdirSync, readFileSync } from 'node:fs'
import { basename } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

const filesBelow = (folder: string, extension: string) => {
  const path = fileURLToPath(new URL(`../../${folder}`, import.meta.url))
  return readdirSync(path, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith(extension))
    .map((file) => `${path}/${file}`)
}

/** The screens and frames that the route tables name. */
function routedNames() {
  const words = new Set(
    filesBelow('src/shell/routes', '.ts').flatMap((file) => readFileSync(file, 'utf8').match(/(?<=')\w+(?=')/g) ?? []),
  )
  return ['src/shell', 'src/screens']
    .flatMap((folder) => filesBelow(folder, '.vue'))
    .map((file) => basename(file, '.vue'))
    .filter((name) => words.has(name))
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
