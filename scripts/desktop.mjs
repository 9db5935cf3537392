/*
 * Builds the desktop application and opens it, in Electron where its binary can be had and
 * otherwise in a replacement from the demo. Packages are installed first, because the build and
 * the tsx loader need them. The TypeScript modules of the demo are imported dynamically, since
 * Node can load them only after `register()` has run. Without CONSOLE_API_HOST the console talks
 * to the demo platform, which is started in this process if nothing answers at its address yet.
 */
import { spawn, spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { buildApplication } from './application.mjs'
import { install, root, useDemoServices } from './prepare.mjs'

const demoHost = 'http://localhost:9000'
const asRoot = process.getuid?.() === 0
const development = process.env.CONSOLE_MODE === 'development'

install()
const apiHost = process.env.CONSOLE_API_HOST || demoHost
// Fills unset CONSOLE_ variables in `process.env`, so it has to come before the build.
if (apiHost === demoHost) useDemoServices()
const application = await buildApplication('release/desktop', { apiHost, development })
const { register } = await import('tsx/esm/api')
register()
if (apiHost === demoHost && !(await answers(demoHost))) {
  const { serve } = await import('../demo/start.ts')
  await serve(9000, development)
}

const electron = findElectron()
if (typeof electron === 'string') {
  console.log('Starting the desktop console with Electron.')
  // Chromium's sandbox refuses the root user, who should only try things.
  spawn(electron, [application, ...(asRoot ? ['--no-sandbox'] : [])], { stdio: 'inherit' }).on('close', (code) =>
    process.exit(code ?? 1),
  )
} else {
  console.log(`Starting the desktop console with the stand-in for Electron: ${electron.missing}.`)
  const { startDesktop } = await import('../demo/desktop/desktop.ts')
  const shown = hasDisplay()
  // Stays undefined when joining fails, because the catch in `counterAt` returns nothing; hence
  // the `?.` below.
  const counter = apiHost === demoHost && process.platform === 'linux' ? await counterAt(demoHost) : undefined
  const desktop = await startDesktop({
    application,
    shown,
    displays: 2,
    profile: join(root, 'release/profile'),
    ports: counter?.ports,
  })
  desktop.context.on('close', () => {
    counter?.close()
    process.exit()
  })
  if (!shown) {
    const picture = join(root, 'release/desktop.png')
    const page = await desktop.page()
    // A page that never falls quiet runs into the timeout, and the picture is taken all the same.
    await page.waitForLoadState('networkidle').catch(() => {})
    await page.screenshot({ path: picture })
    console.log(`There is no display to show its windows on. A picture of the first: ${picture}`)
  }
}

/** The demo platform's scale, customer display and cash box on serial ports. */
async function counterAt(address) {
  const { joinCounter } = await import('../demo/devices/terminals.ts')
  return joinCounter(address).catch((error) => console.log(`Without the demo's counter devices: ${error.message}`))
}

/** The binary's path, or why there is none. */
function findElectron() {
  if (!hasDisplay()) return { missing: 'Electron needs a display' }
  const folder = join(root, 'node_modules/electron')
  // A function, because it is asked twice: before the download and again after it.
  const binary = () => {
    const name = join(folder, 'path.txt')
    const path = existsSync(name) && join(folder, 'dist', readFileSync(name, 'utf8'))
    return path && existsSync(path) ? path : undefined
  }
  if (!binary()) {
    console.log('Fetching Electron …')
    // `install()` skips Electron's download, so it happens here; success is judged by the file,
    // not by the exit code.
    spawnSync(process.execPath, [join(folder, 'install.js')], { stdio: 'ignore' })
  }
  return binary() ?? { missing: 'its binary could not be fetched' }
}

function hasDisplay() {
  return process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)
}

/**
 * Any HTTP response counts, even a 404 or 500; only a failed request gives false.
 */
function answers(address) {
  return fetch(address).then(
    () => true,
    () => false,
  )
}
