import { defineConfig } from 'vite'
import { alias, plugins } from './vite.plugins.ts'

export default defineConfig({
  plugins,
  resolve: { alias },
  envPrefix: 'CONSOLE_',
  // The oldest browser that shops still run.
  build: { target: 'chrome109', chunkSizeWarningLimit: 500 },
})
