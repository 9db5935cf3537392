import { spawn } from 'node:child_process'
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { availableParallelism, constants, setPriority, tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, install, root, stop, testBrowser, useDemoServices } from './prepare.mjs'

/** The test files below these folders that lie in a folder of one of these names. */
const testsOf = (areas, folders, ending) =>
  folders
    .flatMap((folder) => readdirSync(join(root, folder), { recursive: true }).map((file) => `${folder}/${file}`))
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => file.endsWith(ending) && areas.some((area) => file.includes(`/${area}/`)))
const unitTestsOf = (areas) => testsOf(areas, ['src', 'demo'], '.test.ts')
const browserTestsOf = (areas) => testsOf(areas, ['test'], '.spec.ts')

// "npm test -- orders" runs only the unit and browser tests of that area.
const areas = process.argv.slice(2)
for (const area of areas)
  if (!unitTestsOf([area]).length && !browserTestsOf([area]).length)
    stop(`There are no tests in a folder "${area}" below src, demo or test.`)

install()
useDemoServices()
process.env.TEST_BROWSER ??= testBrowser()
const reports = mkdtempSync(join(tmpdir(), 'console-tests-'))
const unitReport = join(reports, 'unit.json')
const browserReport = join(reports, 'browser.json')
const failedChecks = []

/** What runs, with how far it has come. */
const running = new Map()
const reportInterval = 30_000
function reportProgress() {
  const all = [...running].map(([name, { started, done }]) => `${name} ${done || duration(started)}`)
  if (all.length) console.log(`… ${all.join(', ')}`)
}
const duration = (started) => `${((Date.now() - started) / 1000).toFixed(0)} s`
setInterval(reportProgress, reportInterval).unref()

/** Runs one check and prints what it said in one piece, so that those running beside it don't mix with it. */
function check(name, ...args) {
  const started = Date.now()
  const progress = { started, done: '' }
  running.set(name, progress)
  return new Promise((resolve) => {
    const child = spawn('npm', ['run', '--silent', ...args], {
      cwd: root,
      shell: process.platform === 'win32',
      env: { ...process.env, FORCE_COLOR: '0', PLAYWRIGHT_JSON_OUTPUT_NAME: browserReport },
    })
    // Notices go by themselves, whether a test has seen them or not: the other checks leave it the first turn.
    if (child.pid && !name.endsWith('tests')) setPriority(child.pid, constants.priority.PRIORITY_LOW)
    let said = ''
    for (const stream of [child.stdout, child.stderr])
      stream.on('data', (part) => {
        said += part
        // The browser tests number their lines: "[312/929]".
        const [, done, all] = String(part).match(/\[(\d+)\/(\d+)\]/) ?? []
        if (all) progress.done = `${done} of ${all}`
      })
    child.on('close', (code) => {
      running.delete(name)
      console.log(
        `\n── ${name}: ${code === 0 ? 'fine' : 'FAILED'} (${duration(started)})\n${code === 0 ? said.trim().split('\n').slice(-6).join('\n') : said.trim()}`,
      )
      if (code !== 0) failedChecks.push(name)
      resolve()
    })
  })
}

function checkUnits(files = []) {
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${unitReport}`]
  return check('unit tests', 'unit', '--', ...reporters, ...files)
}

function checkInBrowser(files = []) {
  build()
  // A page keeps more than one core busy: more workers take as long and only make each other wait.
  const workers = Math.max(2, Math.round(availableParallelism() * 0.75))
  return check('browser tests', 'browser', '--', `--workers=${workers}`, '--reporter=line,json', ...files)
}

/** The browser tests take longest, and nothing else should hold up the build that they wait for. */
const checkAll = () => [
  checkInBrowser(),
  checkUnits(),
  check('format', 'format:check'),
  check('types', 'types'),
  check('lint', 'lint'),
]

function checkAreas() {
  const [unitFiles, browserFiles] = [unitTestsOf(areas), browserTestsOf(areas)]
  return [browserFiles.length && checkInBrowser(browserFiles), unitFiles.length && checkUnits(unitFiles)]
}

/** A run that was left out or broke off has no report. */
const readReport = (file) => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {})

const flakyTests = ({ suites = [], specs = [] }) => [
  ...specs.filter(({ tests }) => tests.some(({ status }) => status === 'flaky')),
  ...suites.flatMap(flakyTests),
]

await Promise.all(areas.length ? checkAreas() : checkAll())
const { numPassedTests = 0, numFailedTests = 0 } = readReport(unitReport)
const browserRun = readReport(browserReport)
const { expected = 0, flaky = 0, unexpected = 0 } = browserRun.stats ?? {}
rmSync(reports, { recursive: true, force: true })

console.log()
for (const { file, line, title, tests } of flakyTests(browserRun)) {
  const firstError = tests.flatMap(({ results }) => results).find(({ error }) => error)?.error
  console.log(`flaky, passed only at the second try: test/${file}:${line} ${title}\n${firstError?.message ?? ''}`)
}
if (failedChecks.length) console.log(`FAILED: ${failedChecks.join(', ')}`)
console.log(`${numPassedTests + expected + flaky} passed, ${numFailedTests + unexpected} failed`)
process.exit(failedChecks.length ? 1 : 0)
