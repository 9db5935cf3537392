import type { Plugin } from 'vite'

/** What more screens than this import comes with the frame around them. */
const screensThatShare = 60

/** All modules that the login pages load. */
const forLogin = new Set<string>()

/**
 * Tables, forms and drawers stand on most screens. Each in a download of its own, the first screen would wait for a hundred
 * of them; so they come in one. What the login pages use stays apart, or these would load it all.
 */
export const frameChunk: Plugin = {
  name: 'frame-chunk',
  apply: 'build',
  buildEnd() {
    forLogin.clear()
    const found = [...this.getModuleIds()].filter((id) => /\/src\/(main\.ts|shell\/login\/\w+\.vue)$/.test(id))
    for (let id = found.pop(); id; id = found.pop()) {
      if (forLogin.has(id)) continue
      forLogin.add(id)
      found.push(...(this.getModuleInfo(id)?.importedIds ?? []))
    }
  },
  config: () => ({
    build: {
      rolldownOptions: {
        output: {
          codeSplitting: {
            groups: [
              { name: 'start', tags: ['$initial'] },
              {
                name: 'frame',
                minShareCount: screensThatShare,
                test: (id: string) => !forLogin.has(id),
                includeDependenciesRecursively: false,
              },
            ],
          },
        },
      },
    },
  }),
}
