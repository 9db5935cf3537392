import { defineConfig } from 'vitest/config'
import { alias, plugins } from './vite.plugins.ts'

export default defineConfig({
  plugins,
  resolve: { alias },
  test: { include: ['{src,demo}/**/*.test.ts'], environment: 'happy-dom', server: { deps: { inline: ['element-plus'] } } },
})
