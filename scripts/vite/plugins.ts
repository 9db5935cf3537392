import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import Components from 'unplugin-vue-components/vite'
import type { Plugin } from 'vite'
import { patchedControls } from './patches.ts'

// Each control is imported from its own folder: through the package's index, the bundler would put
// every control that any screen uses into the first download.
const controls = new Map(
  [
    ...readFileSync(new URL('../../node_modules/element-plus/es/component.mjs', import.meta.url), 'utf8').matchAll(
      /import \{([^}]+)\} from "\.\/(components\/[\w-]+)\/index\.mjs"/g,
    ),
  ].flatMap(([, names, folder]) => names!.split(',').map((name) => [name.trim(), folder] as const)),
)
const elementPlus = {
  type: 'component' as const,
  resolve: (name: string) => {
    const folder = controls.get(name)
    // A part, such as a form's item, comes from its control's folder but has a style of its own.
    const part = `components/${name
      .slice(2)
      .replace(/\B[A-Z]/g, '-$&')
      .toLowerCase()}`
    const style = existsSync(new URL(`../../node_modules/element-plus/es/${part}/style`, import.meta.url))
      ? part
      : folder
    return (
      folder && {
        name,
        from: `element-plus/es/${folder}/index.mjs`,
        sideEffects: `element-plus/es/${style}/style/css.mjs`,
      }
    )
  },
}
/** Templates name their controls without an import. If Vite found them one by one, it would reload the page for each. */
export const controlFiles = readdirSync(new URL('../../node_modules/element-plus/es/components', import.meta.url))
  .flatMap((folder) => [`components/${folder}/index.mjs`, `components/${folder}/style/css.mjs`])
  .filter((file) => existsSync(new URL(`../../node_modules/element-plus/es/${file}`, import.meta.url)))
  .map((file) => `element-plus/es/${file}`)
const loadingMask = {
  type: 'directive' as const,
  resolve: (name: string) =>
    name === 'Loading'
      ? {
          name: 'vLoading',
          from: 'element-plus/es/components/loading/index.mjs',
          sideEffects: 'element-plus/es/components/loading/style/css.mjs',
        }
      : undefined,
}

/** Our own components that templates use without an import. */
const autoImported = readFileSync(new URL('../../src/components/autoImported.ts', import.meta.url), 'utf8')
const files = new Map(
  [...autoImported.matchAll(/default as (\w+) } from '\.\/(.+)\.vue'/g)].map(([, name, file]) => [name, file] as const),
)
const ownControls = {
  type: 'component' as const,
  resolve: (name: string) =>
    files.has(name) ? { name: 'default', from: `@/components/${files.get(name)}.vue` } : undefined,
}

/** Element Plus brings its English texts as the default. Nobody sees them, and the login page would load them. */
const chineseTexts: Plugin = {
  name: 'chinese-texts',
  enforce: 'pre',
  resolveId: {
    filter: { id: /\/locale\/lang\/en\.mjs$/ },
    handler(source, importer) {
      return this.resolve(source.replace(/en\.mjs$/, 'zh-cn.mjs'), importer)
    },
  },
}

export const alias = { '@': fileURLToPath(new URL('../../src', import.meta.url)) }
export const plugins = [
  patchedControls,
  chineseTexts,
  vue(),
  Components({ dirs: [], dts: false, directives: true, resolvers: [ownControls, elementPlus, loadingMask] }),
]
