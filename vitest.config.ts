import { availableParallelism } from 'node:os'
import { defineConfig } from 'vitest/config'
import { longestTest, longestWait } from './scripts/timeLimits.ts'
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

/**
 * A context of its own costs a test file half of what a thread costs. But it has no BroadcastChannel, its lists can't be
 * cloned, some packages don't load there, and drawing codes takes twenty times as long. Such tests are named here.
 */
const needThreads = [
  'demo/domains/merchants/ticketTemplates.test.ts',
  'src/components/{actions/actions,editor/drafts,forms/twoWindows,preview/WebFrame}.test.ts',
  'src/core/{excel,export,record}.test.ts',
  'src/{devices/serial/pageDevices,host/serialPolyfill,screens/messaging/assistant/browserWindows}.test.ts',
]

export default defineConfig({
  plugins,
  // The form's checks come with a module for Node whose default import the bundle takes for something else.
  resolve: { alias: { ...alias, 'async-validator': 'async-validator/dist-web/index.js' } },
  test: {
    // A test that needs a page says so in its first line: "@vitest-environment happy-dom". Three of four files don't.
    environment: 'node',
    // A single worker would run all files in one context, where each finds what the others have left.
    maxWorkers: Math.max(2, availableParallelism() - 1),
    testTimeout: longestTest,
    hookTimeout: longestTest,
    expect: { poll: { timeout: longestWait } },
    setupFiles: 'scripts/patientWaits.ts',
    server: { deps: { inline: ['element-plus'] } },
    deps: { optimizer: { ssr: bundled, client: bundled } },
    projects: [
      {
        extends: true,
        test: { name: 'contexts', pool: 'vmThreads', include: ['{src,demo}/**/*.test.ts'], exclude: needThreads },
      },
      { extends: true, test: { name: 'threads', pool: 'threads', include: needThreads } },
    ],
  },
})
