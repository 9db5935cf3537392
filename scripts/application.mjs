import { cp, readFile, writeFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { build, root } from './prepare.mjs'

// Built one by one: the bridge's sandbox loads no second file, and the native part is loaded only if it can be.
const programs = ['main', 'bridge', 'nativeSerial']

/** The hosts that the console loads scripts from. The map fetches its parts from several hosts of its domain. */
function scriptOrigins(apiOrigin) {
  const { CONSOLE_MAP_SCRIPT, CONSOLE_MAP_UI_SCRIPT, CONSOLE_EDITOR_SCRIPT } = process.env
  const set = [CONSOLE_MAP_SCRIPT, CONSOLE_MAP_UI_SCRIPT, CONSOLE_EDITOR_SCRIPT].filter((address) =>
    /^https?:/.test(address),
  )
  return [...new Set(['https://*.amap.com', apiOrigin, ...set.map((address) => new URL(address).origin)])].join(' ')
}

/**
 * Builds the desktop host into `application`/host. It carries all its libraries, so the application needs no node_modules.
 * @param {string} application
 * @param {{ apiHost: string, title?: string, development?: boolean }} settings
 */
export async function buildHost(application, { apiHost, title = '', development = false }) {
  const { build: bundle } = await import('vite')
  const apiOrigin = new URL(apiHost).origin
  await Promise.all(
    programs.map((name) =>
      bundle({
        configFile: false,
        publicDir: false,
        logLevel: 'warn',
        define: {
          'process.env.CONSOLE_TITLE': JSON.stringify(title),
          'process.env.CONSOLE_API_ORIGIN': JSON.stringify(apiOrigin),
          'process.env.CONSOLE_SCRIPT_ORIGINS': JSON.stringify(scriptOrigins(apiOrigin)),
          'process.env.CONSOLE_MODE': JSON.stringify(development ? 'development' : ''),
        },
        ssr: { noExternal: true, external: ['electron'], target: 'node' },
        build: {
          ssr: join(root, 'src/host', `${name}.ts`),
          outDir: join(application, 'host'),
          emptyOutDir: false,
          target: 'node20',
          minify: false,
          rolldownOptions: {
            external: [/\/nativeSerial$/],
            output: {
              format: 'cjs',
              dynamicImportInCjs: false,
              entryFileNames: '[name].cjs',
              paths: (id) => (id.endsWith('/nativeSerial') ? './nativeSerial.cjs' : id),
            },
          },
        },
      }),
    ),
  )
  // The serial module looks for its native parts one folder above its own file.
  const bindings = dirname(
    createRequire(createRequire(import.meta.url).resolve('serialport')).resolve(
      '@serialport/bindings-cpp/package.json',
    ),
  )
  await cp(join(bindings, 'prebuilds'), join(application, 'prebuilds'), { recursive: true })
}

/**
 * Lays out the whole desktop application in a folder: host, console and the package file that names its start.
 * @param {string} folder below the project's
 * @param {{ apiHost: string, development?: boolean }} settings
 * @returns {Promise<string>} the folder's full path
 */
export async function buildApplication(folder, { apiHost, development = false }) {
  const application = join(root, folder)
  const title = process.env.CONSOLE_TITLE || 'Lumaro外卖'
  build(`${folder}/dist`, { CONSOLE_API_HOST: apiHost })
  await buildHost(application, { apiHost, title, development })
  const { version } = JSON.parse(await readFile(join(root, 'package.json'), 'utf8'))
  await writeFile(
    join(application, 'package.json'),
    JSON.stringify(
      { name: 'lumaro-console', productName: title, version, main: 'host/main.cjs', description: title, author: title },
      undefined,
      2,
    ),
  )
  return application
}
