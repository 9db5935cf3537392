import { defineConfig } from 'vite'
import { alias, plugins } from '../../scripts/vite/plugins.ts'

/** The page at "/demo/components": built beside the console, never into it. */
export default defineConfig({
  plugins,
  resolve: { alias },
  envPrefix: 'CONSOLE_',
  publicDir: false,
  build: {
    target: 'chrome109',
    assetsDir: 'demo/components/assets',
    chunkSizeWarningLimit: 2000,
    rolldownOptions: { input: 'demo/components/index.html' },
  },
})
