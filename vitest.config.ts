import { defineConfig } from 'vitest/config'
import { alias, controlFiles, plugins } from './scripts/vite/plugins.ts'

/** Every test file loads the controls anew. Out of hundreds of files, that took longer than the tests. */
const bundled = {
  enabled: true,
  include: [
    'vue',
    'vue-router',
    'vuex',
    'axios',
    'element-plus',
    ...controlFiles.filter((file) => !file.includes('/style/')),
  ],
}

export default defineConfig({
  plugins,
  // The form's checks come with a module for Node whose default import the bundle takes for something else.
  resolve: { alias: { ...alias, 'async-validator': 'async-validator/dist-web/index.js' } },
  test: {
    include: ['{src,demo}/**/*.test.ts'],
    // A test that needs a page says so in its first line: "@vitest-environment happy-dom". Three of four files don't.
    environment: 'node',
    pool: 'threads',
    testTimeout: 20_000,
    hookTimeout: 30_000,
    server: { deps: { inline: ['element-plus'] } },
    deps: { optimizer: { ssr: bundled, client: bundled } },
  },
})
