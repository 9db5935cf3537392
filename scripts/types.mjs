import { run } from './prepare.mjs'

/** The screens, and apart from them the demo platform, tests and scripts: together they outgrow one process. */
const projects = ['tsconfig.json', 'tsconfig.tools.json']
const heapMegabytes = 8192

const results = projects.map((project) =>
  run(
    process.execPath,
    [
      `--max-old-space-size=${heapMegabytes}`,
      'node_modules/vue-tsc/bin/vue-tsc.js',
      ...['--project', project],
      ...['--incremental', '--tsBuildInfoFile', `node_modules/.cache/types/${project}.tsbuildinfo`],
    ],
    { shell: false },
  ),
)
process.exit(results.every(Boolean) ? 0 : 1)
