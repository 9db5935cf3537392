import { defineConfig } from 'vitest/config'
import { alias, plugins } from './scripts/vite/plugins.ts'

export default defineConfig({
  plugins,
  resolve: { alias },
  test: {
    include: ['{src,demo}/**/*.test.ts'],
    // A test that needs a page says so in its first line: "@vitest-environment happy-dom". Three of four files don't.
    environment: 'node',
    pool: 'threads',
    testTimeout: 20_000,
    hookTimeout: 30_000,
    server: { deps: { inline: ['element-plus'] } },
  },
})
