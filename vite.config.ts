/*
 * Sets up Vite for development and builds, with the plugins, aliases and control files taken from
 * scripts/vite.
 */
import { defineConfig } from 'vite'
import { chunkSizes } from './scripts/vite/chunkSizes.ts'
import { compileAhead } from './scripts/vite/compileAhead.ts'
import { richTextEditor } from './scripts/vite/editor.ts'
import { alias, controlFiles, plugins } from './scripts/vite/plugins.ts'
import { frameChunk } from './scripts/vite/frame.ts'
import { routedScreens } from './scripts/vite/screens.ts'
import { checkedSettings } from './scripts/vite/settings.ts'

/**
 * Client code sees only environment variables that start with envPrefix; one named otherwise is
 * undefined there.
 */
export default defineConfig({
  plugins: [checkedSettings, routedScreens, frameChunk, richTextEditor, ...plugins, compileAhead, chunkSizes],
  resolve: { alias },
  envPrefix: 'CONSOLE_',
  optimizeDeps: { entries: ['index.html', 'demo/components/index.html'], include: controlFiles },
  // The oldest browser that shops still run.
  build: { target: 'chrome109' },
})
