import { existsSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { join, normalize } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Platform } from './platform'
import { sendFile } from './server'

const assets = fileURLToPath(new URL('./assets', import.meta.url))

/** Stored files under "/storage": what ships with the demo, and what was uploaded since its start. Processing parameters are ignored. */
export async function serveFiles(_platform: Platform, request: IncomingMessage, response: ServerResponse, url: URL): Promise<boolean> {
  if (!url.pathname.startsWith('/storage/')) return false
  const file = join(assets, normalize('/' + decodeURIComponent(url.pathname.slice('/storage/'.length)).replace(/^assets\//, '')))
  if (file.startsWith(assets) && existsSync(file)) sendFile(file, request, response, 'public, max-age=600')
  else response.writeHead(404).end()
  return true
}
