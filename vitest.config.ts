import { defineConfig } from 'vitest/config'
import { alias, plugins } from './vite.plugins'

export default defineConfig({
  plugins,
  resolve: { alias },
  test: { include: ['{src,demo}/**/*.test.ts'], environment: 'happy-dom' },
})
