import { createReadStream, existsSync, readFileSync, statSync } from 'node:fs'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { extname, join, normalize } from 'node:path'
import { pipeline } from 'node:stream'
import { fileURLToPath } from 'node:url'
import { townFor } from './customer/town'
import { Counter } from './devices/counter'
import { attachDevices, withDevices } from './devices/lines'
import { orderNow } from './domains/orders/orderSeed'
import { deliverNow } from './domains/delivery/delivery'
import { applyForShop } from './domains/merchants/merchants'
import { authoriseTeam } from './domains/delivery/teams'
import { serveFiles } from './files'
import { queryOf, Refusal, type Fields } from './kit'
import { serveMap } from './map/service'
import { newsFor } from './people/people'
import { payAbilityOrder } from './domains/system/openPlatform'
import { serveOutside } from './outside/service'
import { Platform } from './platform'
import { drawCode } from './printing/codes'
import { attachRealtime } from './realtime'

const dist = fileURLToPath(new URL('../dist', import.meta.url))
const samples = fileURLToPath(new URL('../dist-demo', import.meta.url))
const ownFile = (name: string) => fileURLToPath(new URL(name, import.meta.url))
/** The demo platform's own pages. */
const ownPages: Record<string, string> = {
  '/demo/people': 'people/desk.html',
  '/demo/people/desk.js': 'people/desk.js',
  '/demo/devices': 'devices/desk.html',
  '/demo/desk.css': 'desk.css',
  '/demo/carrier': 'outside/carrier.html',
  '/demo/signing': 'outside/signing.html',
  '/demo/payment': 'outside/payment.html',
}
const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.webm': 'video/webm',
  '.xlsx': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
}

export interface DemoOptions {
  /** 0 takes any free port. */
  port?: number
  log?: (line: string) => void
  /** Serves the console itself; by default its build in dist/. */
  screens?: (request: IncomingMessage, response: ServerResponse) => unknown
}

/** The whole demo platform on one port of this machine: console, REST, realtime, stored files. */
export async function startDemo({ port = 0, log = () => {}, screens = serveConsole }: DemoOptions = {}) {
  const http = createServer()
  await new Promise<void>((resolve, reject) => http.once('error', reject).listen(port, '127.0.0.1', resolve))
  const origin = `http://localhost:${(http.address() as AddressInfo).port}`
  const platform = new Platform(origin, log)
  const realtime = attachRealtime(http, platform)
  const counter = new Counter()
  attachDevices(realtime, counter)

  http.on('request', async (request, response) => {
    try {
      const url = new URL(request.url ?? '/', origin)
      if (url.pathname.startsWith('/ws')) return
      allowOrigin(request, response)
      if (request.method === 'OPTIONS') response.writeHead(204).end()
      else if (url.pathname.startsWith('/sys/')) await answerRest(platform, request, response, url)
      else if (request.method === 'POST' && url.pathname.startsWith('/demo/'))
        await obey(platform, request, response, url)
      else if (url.pathname === '/demo/components')
        response.writeHead(302, { Location: `${url.pathname}/${url.search}` }).end()
      else if (/^\/app\/?$/.test(url.pathname)) sendFile(ownFile('customer/page.html'), request, response)
      else if (url.pathname === '/app/town')
        sendJson(response, townFor(platform.records, url.searchParams.get('route') ?? ''))
      else if (/^\/app\/\w+\.(js|css)$/.test(url.pathname))
        sendFile(ownFile(url.pathname.replace('/app', 'customer')), request, response)
      else if (url.pathname.startsWith('/demo/help/')) sendFile(ownFile('help/page.html'), request, response)
      else if (url.pathname in ownPages) sendFile(ownFile(ownPages[url.pathname]!), request, response)
      else if (url.pathname === '/demo/people/news') sendJson(response, newsFor(platform.records, url.searchParams))
      else if (url.pathname === '/demo/people/code')
        await drawCode('QRCode', url.searchParams.get('text') ?? '').then((code) =>
          response.writeHead(200, { 'Content-Type': types['.svg'] }).end(code),
        )
      else if (url.pathname.startsWith('/outside/')) await serveOutside(request, response, url)
      else if (url.pathname.startsWith('/map/')) await serveMap(request, response, url)
      else if (!(await serveFiles(platform, request, response, url))) await screens(request, response)
    } catch (error) {
      // A SyntaxError: the request is no JSON.
      if ((error instanceof Refusal || error instanceof SyntaxError) && !response.headersSent)
        return sendJson(response, { msg: error.message }, 400)
      log(`${request.method} ${request.url} failed: ${error instanceof Error ? error.stack : String(error)}`)
      if (response.headersSent) response.destroy()
      else response.writeHead(500).end()
    }
  })

  return {
    origin,
    platform,
    http,
    realtime,
    counter,
    close: () =>
      new Promise<void>((resolve) => {
        void realtime.close(() => resolve())
        http.closeAllConnections()
      }),
  }
}

function allowOrigin(request: IncomingMessage, response: ServerResponse) {
  if (!request.headers.origin) return
  response.setHeader('Access-Control-Allow-Origin', request.headers.origin)
  response.setHeader('Access-Control-Allow-Credentials', 'true')
  response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, DELETE')
  response.setHeader('Access-Control-Allow-Headers', 'Content-Type, X-Token, Merchant-ID, X-Area, X-Module, X-Source')
  response.setHeader('Access-Control-Expose-Headers', 'Date')
  response.setHeader('Vary', 'Origin')
}

/** What a request sent as JSON, or as a form with files. */
async function fieldsOf(request: IncomingMessage): Promise<Fields> {
  const type = request.headers['content-type'] ?? ''
  const body = await readBody(request)
  if (type.startsWith('multipart/'))
    return Object.fromEntries(
      await new Response(new Uint8Array(body), { headers: { 'Content-Type': type } }).formData(),
    )
  return type.includes('json') && body.length ? (JSON.parse(body.toString()) as Fields) : {}
}

async function answerRest(platform: Platform, request: IncomingMessage, response: ServerResponse, url: URL) {
  const body = await fieldsOf(request)
  const {
    status,
    delay,
    drop,
    body: answer,
  } = await platform.answer({
    method: request.method ?? 'GET',
    path: url.pathname.slice('/sys/'.length),
    query: queryOf(url),
    body,
    headers: request.headers as Record<string, string | undefined>,
  })
  if (delay) await new Promise((resolve) => setTimeout(resolve, delay))
  if (drop) return void request.socket.destroy()
  sendJson(response, answer, status)
}

/** Orders from tests and from people: trouble to make, events to send, a customer's order to place. */
async function obey(platform: Platform, request: IncomingMessage, response: ServerResponse, url: URL) {
  const order = JSON.parse((await readBody(request)).toString() || '{}') as never
  if (url.pathname === '/demo/answer')
    platform.troubles.push({ times: 1, ...(order as object) } as Platform['troubles'][number])
  else if (url.pathname === '/demo/event') platform.push(order)
  else if (url.pathname === '/demo/cut') platform.cut((order as { seconds: number }).seconds)
  else if (url.pathname === '/demo/carrier') authoriseTeam(platform.records, order)
  else if (url.pathname === '/demo/payment') payAbilityOrder(platform.records, order)
  else if (url.pathname === '/demo/order') return sendJson(response, orderNow(platform, order))
  else if (url.pathname === '/demo/delivery') deliverNow(platform.records, order)
  else if (url.pathname === '/demo/application') return sendJson(response, applyForShop(platform.records, order))
  else return sendJson(response, { msg: 'unknown' }, 404)
  sendJson(response, { done: true })
}

export function sendJson(response: ServerResponse, body: unknown, status = 200) {
  response
    .writeHead(status, { 'Content-Type': 'application/json; charset=utf-8', 'Cache-Control': 'no-store' })
    .end(typeof body === 'string' ? body : JSON.stringify(body))
}

export async function readBody(request: IncomingMessage): Promise<Buffer> {
  const parts: Buffer[] = []
  for await (const part of request) parts.push(part as Buffer)
  return Buffer.concat(parts)
}

const files = serveFolder(dist, samples)
/** "/demo/app" is the console as the Android application shows it. */
function serveConsole(request: IncomingMessage, response: ServerResponse) {
  const page = join(dist, 'index.html')
  if (!/^\/(index\.html|demo\/app)?(\?|$)/.test(request.url ?? '/') || !existsSync(page))
    return files(request, response)
  response
    .writeHead(200, { 'Content-Type': types['.html'], 'Cache-Control': 'no-cache' })
    .end(withDevices(readFileSync(page, 'utf8')))
}

/** Their names change with their content, so each is read once: every test's page loads them anew. */
const builtFiles = new Map<string, Buffer>()
function sendBuilt(file: string, response: ServerResponse) {
  const content = builtFiles.get(file) ?? readFileSync(file)
  builtFiles.set(file, content)
  response
    .writeHead(200, {
      'Content-Type': types[extname(file)] ?? 'application/octet-stream',
      'Content-Length': content.length,
      'Cache-Control': 'public, max-age=31536000, immutable',
    })
    .end(content)
}

/** Serves the files of these folders and nothing outside them. */
export function serveFolder(...folders: string[]) {
  return (request: IncomingMessage, response: ServerResponse) => {
    const path = decodeURIComponent(new URL(request.url ?? '/', 'http://localhost').pathname)
    const inside = normalize(path.endsWith('/') ? `${path}index.html` : path)
    const file = folders
      .map((folder) => join(folder, inside))
      .find((one, index) => one.startsWith(folders[index]!) && existsSync(one) && statSync(one).isFile())
    if (!file) return void response.writeHead(404, { 'Content-Type': 'text/plain; charset=utf-8' }).end('没有这个文件')
    if (path.startsWith('/assets/')) sendBuilt(file, response)
    else sendFile(file, request, response)
  }
}

/** A film is asked for in pieces, so ranges are answered. */
export function sendFile(file: string, request: IncomingMessage, response: ServerResponse, cache = 'no-cache') {
  const stats = statSync(file, { throwIfNoEntry: false })
  if (!stats?.isFile()) return void response.writeHead(404).end()
  const { size } = stats
  const headers = {
    'Content-Type': types[extname(file)] ?? 'application/octet-stream',
    'Cache-Control': cache,
    'Accept-Ranges': 'bytes',
  }
  const range = /^bytes=(\d+)-(\d*)$/.exec(request.headers.range ?? '')
  const send = (status: number, length: number, part = {}) =>
    // A file that breaks off, or a browser that leaves, ends only this answer.
    pipeline(
      createReadStream(file, part),
      response.writeHead(status, { ...headers, 'Content-Length': length }),
      () => {},
    )
  if (!range) return void send(200, size)
  const start = Number(range[1])
  const end = range[2] ? Math.min(Number(range[2]), size - 1) : size - 1
  if (start > end) return void response.writeHead(416, { 'Content-Range': `bytes */${size}` }).end()
  response.setHeader('Content-Range', `bytes ${start}-${end}/${size}`)
  send(206, end - start + 1, { start, end })
}
