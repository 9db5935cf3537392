import { readFile, realpath, stat } from 'node:fs/promises'
import { extname, isAbsolute, join, relative } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { isConsolePage } from './consolePages'
import { screensFolder, scriptOrigins } from './settings'

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.webm': 'video/webm',
}

// A script in this page can use the host's bridge, so text that slipped into it as HTML must not become one.
// Scripts are files: the console's own, the map's, and the print service's one, whose host each shop sets.
// The map evaluates its parts.
const scriptSources = ["'self'", "'unsafe-eval'", 'blob:', scriptOrigins, 'http://*:*/CLodopfuncs.js']
const pagePolicy = [
  `script-src ${scriptSources.filter(Boolean).join(' ')}`,
  "object-src 'none'",
  "base-uri 'self'",
  "form-action 'self'",
  "frame-ancestors 'none'",
].join('; ')

/** Answers a request for one of the console's files. */
export async function serveScreens(request: { url: string; headers: Headers }): Promise<Response> {
  // "//host/a.png" in a page inherits our scheme, but means that host on the web.
  if (!isConsolePage(request.url)) return Response.redirect(request.url.replace(/^[^:]+:/, 'https:'), 307)
  const file = await screenFile(request.url)
  if (!file)
    return new Response('没有这个文件', { status: 404, headers: { 'Content-Type': 'text/plain; charset=utf-8' } })
  const content = await readFile(file)
  const headers: Record<string, string> = {
    'Content-Type': types[extname(file).toLowerCase()] ?? 'application/octet-stream',
    'Cache-Control': 'no-cache',
    'Accept-Ranges': 'bytes',
  }
  if (headers['Content-Type']!.startsWith('text/html')) headers['Content-Security-Policy'] = pagePolicy

  const range = /^bytes=(\d+)-(\d*)$/.exec(request.headers.get('range') ?? '')
  if (!range) return new Response(content, { headers })
  // A film is asked for in pieces.
  const start = Number(range[1])
  const end = Math.min(range[2] ? Number(range[2]) : Infinity, content.length - 1)
  if (start > end) return new Response(null, { status: 416, headers: { 'Content-Range': `bytes */${content.length}` } })
  return new Response(content.subarray(start, end + 1), {
    status: 206,
    headers: { ...headers, 'Content-Range': `bytes ${start}-${end}/${content.length}` },
  })
}

/** The file that an address names: only regular files that really lie in the screens' folder. */
export async function screenFile(address: string, folder = screensFolder): Promise<string | undefined> {
  try {
    const { pathname } = new URL(address)
    const file = await realpath(
      fileURLToPath(new URL(pathname === '/' ? 'index.html' : `.${pathname}`, pathToFileURL(join(folder, '/')))),
    )
    const inside = relative(await realpath(folder), file)
    return !inside.startsWith('..') && !isAbsolute(inside) && (await stat(file)).isFile() ? file : undefined
  } catch {
    return undefined
  }
}
