import type { Plugin, Rollup } from 'vite'

/** What more screens than this import comes with the frame around them. */
const screensThatShare = 80

/** The modules that these load without being asked for more. */
let [main, loginPage, loginPages, frame] = Array<Set<string>>(4).fill(new Set())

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
 * of them; so they come in one with the frame. What the login pages use stays apart, or these would load it all.
 */
export const frameChunk: Plugin = {
  name: 'frame-chunk',
  apply: 'build',
  buildEnd() {
    main = importsOf(this, /\/src\/main\.ts$/)
    loginPage = importsOf(this, /\/src\/shell\/login\/Login\.vue$/)
    loginPages = importsOf(this, /\/src\/shell\/login\/\w+\.vue$/)
    frame = importsOf(this, /\/src\/shell\/frames\/Layout\.vue$/)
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
                minShareCount: screensThatShare,
                test: (id: string) => !main.has(id) && !loginPages.has(id),
              },
            ],
          },
        },
      },
    },
  }),
}
