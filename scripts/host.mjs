import { cp } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { build } from 'vite'

const host = fileURLToPath(new URL('../src/host/', import.meta.url))
// Built one by one: the bridge's sandbox loads no second file, and the native part is loaded only if it can be.
const programs = ['main', 'bridge', 'nativeSerial']

/**
 * Builds the desktop host into `application`/host. It carries all its libraries, so the application needs no node_modules.
 * @param {string} application
 * @param {{ title?: string, development?: boolean }} settings
 */
export async function buildHost(application, { title = '', development = false } = {}) {
  await Promise.all(programs.map((name) => build({
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    define: { 'process.env.CONSOLE_TITLE': JSON.stringify(title), 'process.env.CONSOLE_MODE': JSON.stringify(development ? 'development' : '') },
    ssr: { noExternal: true, external: ['electron'], target: 'node' },
    build: {
      ssr: join(host, `${name}.ts`),
      outDir: join(application, 'host'),
      emptyOutDir: false,
      target: 'node20',
      minify: false,
      rolldownOptions: { external: [/\/nativeSerial$/], output: { format: 'cjs', dynamicImportInCjs: false, entryFileNames: '[name].cjs', paths: (id) => (id.endsWith('/nativeSerial') ? './nativeSerial.cjs' : id) } },
    },
  })))
  // The serial module looks for its native parts one folder above its own file.
  const bindings = dirname(createRequire(createRequire(import.meta.url).resolve('serialport')).resolve('@serialport/bindings-cpp/package.json'))
  await cp(join(bindings, 'prebuilds'), join(application, 'prebuilds'), { recursive: true })
}
