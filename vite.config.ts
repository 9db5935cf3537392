import { defineConfig } from 'vite'
import { richTextEditor } from './vite.editor.ts'
import { alias, plugins } from './vite.plugins.ts'
import { routedScreens } from './vite.screens.ts'

export default defineConfig({
  plugins: [routedScreens, richTextEditor, ...plugins],
  resolve: { alias },
  envPrefix: 'CONSOLE_',
  optimizeDeps: { entries: ['index.html', 'demo/components/index.html'] },
  // The oldest browser that shops still run.
  build: { target: 'chrome109', chunkSizeWarningLimit: 500 },
})
