import type { Plugin, Rollup } from 'vite'

/** What so many screens import comes with the frame around them, the rest that so many import with the first screen. */
const mostScreens = 80
const severalScreens = 20

/** The modules that these load without being asked for more. `background` is what the frame starts by itself in a shop. */
let [main, loginPage, loginPages, frame, background] = Array<Set<string>>(5).fill(new Set())

function importsOf(build: Rollup.PluginContext, start: RegExp) {
  const all = new Set<string>()
  const found = [...build.getModuleIds()].filter((id) => start.test(id))
  for (let id = found.pop(); id; id = found.pop()) {
    if (all.has(id)) continue
    all.add(id)
    found.push(...(build.getModuleInfo(id)?.importedIds ?? []))
  }
  return all
}

/**
 * Tables, forms and drawers stand on most screens. Each in a download of its own, the first screen would wait for a hundred
 * of them, and every other one for a dozen more. What the login pages use stays apart, or these would load it all.
 */
export const frameChunk: Plugin = {
  name: 'frame-chunk',
  apply: 'build',
  buildEnd() {
    main = importsOf(this, /\/src\/main\.ts$/)
    loginPage = importsOf(this, /\/src\/shell\/login\/Login\.vue$/)
    loginPages = importsOf(this, /\/src\/shell\/login\/\w+\.vue$/)
    frame = importsOf(this, /\/src\/shell\/frames\/Layout\.vue$/)
    background = importsOf(this, /\/incomingOrders\/handleOrders\.ts$/)
  },
  config: () => ({
    build: {
      rolldownOptions: {
        output: {
          codeSplitting: {
            includeDependenciesRecursively: false,
            groups: [
              { name: 'start', tags: ['$initial'] },
              { name: 'lodash', minShareCount: 2, test: /\/lodash-es\// },
              {
                name: 'shared',
                test: (id: string) => loginPage.has(id) && frame.has(id) && !id.includes('/node_modules/'),
              },
              {
                name: 'frame',
                test: (id: string) => frame.has(id) && !main.has(id) && !loginPages.has(id),
              },
              {
                name: 'frame',
                minShareCount: mostScreens,
                test: (id: string) => !main.has(id) && !loginPages.has(id),
              },
              {
                name: 'background',
                test: (id: string) => background.has(id) && !main.has(id) && !loginPages.has(id),
              },
              {
                name: 'parts',
                minShareCount: severalScreens,
                test: (id: string) => !main.has(id) && !loginPages.has(id),
              },
            ],
          },
        },
      },
    },
  }),
}
