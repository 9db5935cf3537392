import { defineConfig } from 'vitest/config'
import { alias, plugins } from './scripts/vite/plugins.ts'

export default defineConfig({
  plugins,
  resolve: { alias },
  test: {
    include: ['{src,demo}/**/*.test.ts'],
    environment: 'happy-dom',
    testTimeout: 20_000,
    hookTimeout: 30_000,
    server: { deps: { inline: ['element-plus'] } },
  },
})
