import { checkOnce, run } from './prepare.mjs'

/** The screens, and apart from them the demo platform, tests and scripts: together they outgrow one process. */
const projects = ['tsconfig.json', 'tsconfig.tools.json']
/** With more room for new objects and one thread to clear up, it takes a fifth less computing. */
const memory = ['--max-old-space-size=8192', '--max-semi-space-size=256', '--single-threaded-gc']

const sources = [
  'src',
  'demo',
  'test',
  'scripts',
  'package-lock.json',
  'playwright.config.ts',
  'vite.config.ts',
  'vitest.config.ts',
  ...projects,
]

/** After a change, only what depends on it is checked again, but reading all files still takes most of a minute. */
const check = (project) =>
  run(
    process.execPath,
    [
      ...memory,
      'node_modules/vue-tsc/bin/vue-tsc.js',
      ...['--project', project],
      ...['--incremental', '--tsBuildInfoFile', `node_modules/.cache/types/${project}.tsbuildinfo`],
    ],
    { shell: false },
  )

checkOnce('types', sources, () => {
  const results = projects.map(check)
  if (!results.every(Boolean)) process.exit(1)
})
