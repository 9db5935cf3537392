import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { defineConfig } from 'vite'
import vue from '@vitejs/plugin-vue'
import Components from 'unplugin-vue-components/vite'

// Each control is imported from its own folder: through the package's index, the bundler would put
// every control that any screen uses into the first download.
const controls = new Map(
  [...readFileSync(new URL('node_modules/element-plus/es/component.mjs', import.meta.url), 'utf8').matchAll(/import \{([^}]+)\} from "\.\/(components\/[\w-]+)\/index\.mjs"/g)]
    .flatMap(([, names, folder]) => names!.split(',').map((name) => [name.trim(), folder] as const)),
)
const elementPlus = {
  type: 'component' as const,
  resolve: (name: string) => {
    const folder = controls.get(name)
    return folder && { name, from: `element-plus/es/${folder}/index.mjs`, sideEffects: `element-plus/es/${folder}/style/css.mjs` }
  },
}

export default defineConfig({
  plugins: [vue(), Components({ dirs: [], dts: false, resolvers: [elementPlus] })],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  envPrefix: 'CONSOLE_',
  build: { target: 'chrome109', chunkSizeWarningLimit: 500 },
})
