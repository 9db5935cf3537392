import type { IncomingMessage, ServerResponse } from 'node:http'
import { createRequire } from 'node:module'
import { fileURLToPath } from 'node:url'

const entry = fileURLToPath(new URL('./amap.ts', import.meta.url))
let script: Promise<string> | undefined

/** The map's script, put together when it is asked for the first time. The bundler is the one that tsx, which runs the demo, brings along. */
async function build() {
  const { build: bundle } = createRequire(createRequire(import.meta.url).resolve('tsx'))(
    'esbuild',
  ) as typeof import('esbuild')
  const { outputFiles } = await bundle({
    entryPoints: [entry],
    bundle: true,
    write: false,
    minify: true,
    format: 'iife',
    globalName: 'standInMap',
    target: 'es2022',
    charset: 'utf8',
    loader: { '.css': 'text' },
  })
  return outputFiles[0]!.text
}

/** Answers under "/map/" what the map service answers under its own addresses: its script, its UI library, a position by network address. */
export async function serveMap(_request: IncomingMessage, response: ServerResponse, url: URL) {
  if (url.pathname === '/map/position') {
    return void response
      .writeHead(200, { 'Content-Type': 'application/json' })
      .end(JSON.stringify({ latitude: '26.44702', longitude: '106.67791' }))
  }
  const answers: Record<string, () => Promise<string>> = {
    '/map/maps': async () =>
      `${await (script ??= build())}\nstandInMap.install(${JSON.stringify(Object.fromEntries(url.searchParams)).replaceAll('<', '\\u003c')})`,
    // The UI library came along with the map; its own script only hands it over.
    '/map/ui/1.1/main.js': async () => 'window.AMapUI = window.AMap.ui',
  }
  const answer = answers[url.pathname]
  if (!answer) return void response.writeHead(404).end()
  const body = await answer()
  response.writeHead(200, { 'Content-Type': 'text/javascript; charset=utf-8', 'Cache-Control': 'no-cache' }).end(body)
}
