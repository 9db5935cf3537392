import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { delimiter, join, relative } from 'node:path'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))
const stamps = join(root, 'node_modules/.cache/console')

/** Says what is wrong in one line and ends: a stack trace helps nobody here. */
export function stop(message) {
  console.error(`\n${message}\n`)
  process.exit(1)
}

export function run(command, args, options = {}) {
  return (
    spawnSync(command, args, { cwd: root, stdio: 'inherit', shell: process.platform === 'win32', ...options })
      .status === 0
  )
}

const digest = (text) => createHash('sha256').update(text).digest('hex')

function isAlive(pid) {
  try {
    return process.kill(pid, 0)
  } catch {
    return false
  }
}

/** The process that holds a lock; 0 when it has just been released. */
function holderOf(lock) {
  try {
    return Number(readFileSync(lock, 'utf8'))
  } catch {
    return 0
  }
}

/** One process at a time: two test runs may want the same build. */
function exclusively(name, work) {
  const lock = join(stamps, `${name}.lock`)
  mkdirSync(stamps, { recursive: true })
  for (;;) {
    try {
      writeFileSync(lock, String(process.pid), { flag: 'wx' })
      break
    } catch {
      const holder = holderOf(lock)
      if (holder && !isAlive(holder)) rmSync(lock, { force: true })
      else Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 300)
    }
  }
  try {
    work()
  } finally {
    rmSync(lock, { force: true })
  }
}

/** Does the work unless it was done for the same input, and `result` still gives what it gave then. */
function once(name, input, work, result = () => '') {
  const stamp = join(stamps, name)
  const state = () => digest(input + result())
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === state()) return
  work()
  mkdirSync(stamps, { recursive: true })
  writeFileSync(stamp, state())
}

/** Whether all packages are there, by npm's own list of what it has installed. */
function hasPackages() {
  const installed = join(root, 'node_modules/.package-lock.json')
  if (!existsSync(installed)) return false
  const [wanted, there] = [join(root, 'package-lock.json'), installed].map(
    (file) => JSON.parse(readFileSync(file, 'utf8')).packages,
  )
  return Object.entries(wanted).every(
    ([path, { version, optional }]) => !path || optional || there[path]?.version === version,
  )
}

export function install() {
  const [major, minor] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19))
    stop(`Node.js 20.19 or newer is needed; this is ${process.versions.node}.`)
  if (hasPackages()) return
  console.log('Installing packages …')
  // The desktop binary is large and only wanted by "npm run desktop".
  const env = { ...process.env, ELECTRON_SKIP_BINARY_DOWNLOAD: '1' }
  const quickly = ['--prefer-offline', '--no-audit', '--no-fund']
  if (!run('npm', ['ci', ...quickly, '--loglevel=error'], { env }))
    stop('The packages could not be installed. The first start needs a network.')
}

function* filesBelow(path) {
  if (!existsSync(path)) return
  if (statSync(path).isFile()) yield path
  else for (const name of readdirSync(path).sort()) yield* filesBelow(join(path, name))
}

/** By content: another checkout of the same files has the same state, whatever their times are. */
const stateOf = (paths) =>
  paths
    .flatMap((path) => [...filesBelow(join(root, path))])
    .map((file) => `${relative(root, file)} ${digest(readFileSync(file))}`)
    .join('\n')

const shared = ['src', 'scripts/vite', 'package-lock.json']
const settingsOf = (env) =>
  Object.entries(env)
    .filter(([name]) => name.startsWith('CONSOLE_'))
    .sort()
    .join()

/** Runs a check unless it passed for just these files. */
export const checkOnce = (name, paths, work) => once(name, stateOf(paths), work)

/** Runs Vite unless the folder holds what these sources give. */
const bundle = (what, folder, ...build) =>
  exclusively(`built ${folder.replaceAll('/', ' ')}`, () => bundleNow(what, folder, ...build))

const hour = 60 * 60_000

function bundleNow(what, folder, page, sources, args, env = process.env) {
  const index = join(root, folder, page)
  // Pages that are open, and tests that run, still load the pieces of the build before.
  const isRecent = existsSync(index) && Date.now() - statSync(index).mtimeMs < hour
  const work = () => {
    console.log(`Building ${what} …`)
    if (
      !run(
        'npx',
        [
          'vite',
          'build',
          '--logLevel',
          'warn',
          '--outDir',
          folder,
          isRecent ? '--emptyOutDir=false' : '--emptyOutDir',
          '--bypass-lock',
          ...args,
        ],
        { env },
      )
    )
      stop(`Could not build ${what}.`)
  }
  // "npm run build" leaves another console in the same folder, such as one for a real back end.
  const result = () => (existsSync(index) ? readFileSync(index, 'utf8') : '')
  once(`built ${folder.replaceAll('/', ' ')}`, stateOf([...shared, ...sources]) + settingsOf(env), work, result)
}

/** The demo platform stands in for outside services, unless the environment names others. These addresses lie on the API host. */
export function useDemoServices() {
  process.env.CONSOLE_MAP_SCRIPT ||= '/map/maps'
  process.env.CONSOLE_MAP_UI_SCRIPT ||= '/map/ui/1.1/main.js'
  process.env.CONSOLE_SPLIT_AGREEMENT_FILE ||= 'demo-split-agreement'
  process.env.CONSOLE_USER_AGREEMENT ||= '/demo/help/agreement'
  process.env.CONSOLE_IP_POSITION ||= '/map/position'
  process.env.CONSOLE_SV_PARTNER_HOST ||= 'https://partner.example.com'
  process.env.CONSOLE_APP_ADDRESSES ||= JSON.stringify({
    pushPicture: 'assets/app/help-push.svg',
    versionPicture: 'assets/app/help-versions.svg',
    alipayKeyPicture: 'assets/app/help-alipay-key.svg',
  })
  for (const platform of ['ELE', '0XIAO', 'TXLD']) process.env[`CONSOLE_${platform}_IMAGE_HOST`] ||= '/outside/pictures'
  for (const platform of ['BL', 'ALY', 'TX']) process.env[`CONSOLE_${platform}_MENU_HOST`] ||= '/outside'
  for (const source of ['sys', 'agent', 'merchant'])
    process.env[`CONSOLE_HELP_${source.toUpperCase()}`] ||= `/demo/help/${source}`
}

/** Builds the console into a folder, with these settings besides those of the environment. */
export const build = (folder = 'dist', given = {}) =>
  bundle('the console', folder, 'index.html', ['public', 'index.html', 'vite.config.ts'], [], {
    ...process.env,
    ...given,
  })

/** Builds the demo platform's page that shows the shared pieces. */
export const buildSamples = () =>
  bundle(
    'the page of samples',
    'dist-demo',
    'demo/components/index.html',
    ['demo/components'],
    ['--config', 'demo/components/vite.config.ts'],
  )

const find = (names) =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => names.map((name) => join(folder, name)))
    .find((file) => existsSync(file))

const isDebianRoot = () => process.platform === 'linux' && process.getuid?.() === 0 && !!find(['apt-get'])

function installDebian(packages) {
  const quiet = { stdio: ['ignore', 'ignore', 'inherit'], env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } }
  return run('apt-get', ['update', '-qq'], quiet) && run('apt-get', ['install', '-y', '-qq', ...packages], quiet)
}

/** A browser that can show windows: CHROMIUM, or the one on the PATH, or Debian's. */
export function chromium() {
  const found = process.env.CHROMIUM || find(['chromium', 'chromium-browser', 'google-chrome'])
  const font = existsSync('/usr/share/fonts')
    ? [...filesBelow('/usr/share/fonts')].some((file) => /cjk|wqy|sc-|noto.*sc/i.test(file))
    : true
  if (found && font) return found
  if (isDebianRoot()) {
    console.log('Installing Chromium and a Chinese font …')
    if (installDebian(['chromium', 'fonts-noto-cjk'])) return chromium()
  }
  stop(
    "The browser tests need Chromium and a Chinese font. On Debian: apt-get install chromium fonts-noto-cjk. Elsewhere set CHROMIUM to the browser's path.",
  )
}

/** The browser for tests, which show nothing: Debian has a Chromium without windows that is a third faster. */
export function testBrowser() {
  const whole = chromium()
  if (process.env.CHROMIUM) return whole
  const withoutWindows = ['chromium-headless-shell']
  if (!find(withoutWindows) && isDebianRoot()) installDebian(withoutWindows)
  return find(withoutWindows) ?? whole
}
