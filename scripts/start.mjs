/*
 * Serves the demo once the port proves free, `install` has run and, without `--dev`, the builds
 * are done.
 */
import { createServer } from 'node:net'
import { build, buildSamples, install, stop, useDemoServices } from './prepare.mjs'

const port = Number(process.env.PORT) || 9000
const isFree = await new Promise((resolve) => {
  // The probe closes before the answer is true, so that `serve` finds the port released.
  const probe = createServer()
    .once('error', () => resolve(false))
    .listen(port, '127.0.0.1', () => probe.close(() => resolve(true)))
})
if (!isFree) stop(`Port ${port} is in use. End the program that holds it, or choose another: PORT=9001 npm start`)

install()
useDemoServices()
const isDevelopment = process.argv.includes('--dev')
if (!isDevelopment) {
  build()
  buildSamples()
}

const { register } = await import('tsx/esm/api')
// Has to come before the import below, whose TypeScript goes through tsx's hooks.
register()
const { serve } = await import('../demo/start.ts')
await serve(port, isDevelopment)
