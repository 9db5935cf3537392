import { spawn } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { availableParallelism, tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, chromium, install, root, useDemoServices } from './prepare.mjs'

install()
useDemoServices()
process.env.CHROMIUM = chromium()
const reports = mkdtempSync(join(tmpdir(), 'console-tests-'))
const unitReport = join(reports, 'unit.json')
const browserReport = join(reports, 'browser.json')

/** Runs one check and prints what it said in one piece, so that those running beside it don't mix with it. */
function check(name, command, ...args) {
  const started = Date.now()
  return new Promise((resolve) => {
    const child = spawn('npx', ['--no-install', command, ...args], {
      cwd: root,
      shell: process.platform === 'win32',
      env: { ...process.env, FORCE_COLOR: '0', PLAYWRIGHT_JSON_OUTPUT_NAME: browserReport },
    })
    let said = ''
    for (const stream of [child.stdout, child.stderr])
      stream.on('data', (part) => {
        said += part
      })
    child.on('close', (code) => {
      const seconds = ((Date.now() - started) / 1000).toFixed(0)
      console.log(
        `\n── ${name}: ${code === 0 ? 'fine' : 'FAILED'} (${seconds} s)\n${code === 0 ? said.trim().split('\n').slice(-6).join('\n') : said.trim()}`,
      )
      resolve(code === 0)
    })
  })
}

const counted = (file, count) => {
  try {
    return count(JSON.parse(readFileSync(file, 'utf8')))
  } catch {
    return [0, 1]
  }
}

const quick = Promise.all([
  check('types', 'vue-tsc', '--noEmit', '-p', 'tsconfig.json'),
  check('lint', 'eslint', '.', '--max-warnings', '0', '--cache', '--cache-location', 'node_modules/.cache/eslint/'),
  check('unit tests', 'vitest', 'run', '--reporter=default', '--reporter=json', `--outputFile.json=${unitReport}`),
])
build()
const results = [
  await check(
    'browser tests',
    'playwright',
    'test',
    `--workers=${Math.max(2, availableParallelism() - 2)}`,
    '--reporter=line,json',
  ),
  ...(await quick),
]

const [unitPassed, unitFailed] = counted(unitReport, (report) => [report.numPassedTests, report.numFailedTests])
const [browserPassed, browserFailed] = counted(browserReport, ({ stats }) => [
  stats.expected + stats.flaky,
  stats.unexpected,
])
rmSync(reports, { recursive: true, force: true })
console.log(`\n${unitPassed + browserPassed} passed, ${unitFailed + browserFailed} failed`)
process.exit(results.every(Boolean) ? 0 : 1)
