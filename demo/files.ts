import { randomUUID } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { join, normalize } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Platform } from './platform'
import { readBody, sendFile, sendJson } from './server'
import { storageOf } from './storage'

const assets = fileURLToPath(new URL('./assets', import.meta.url))
/** What a browser may show by itself; anything else is only handed over. */
const shown = /^(image\/(png|jpeg|gif|webp)|audio\/[\w-]+|video\/mp4|application\/pdf)$/
const largest = 300 * 1024 * 1024

/** Stored files under "/storage": what ships with the demo, and what was uploaded since its start. Processing parameters are ignored. */
export async function serveFiles(
  platform: Platform,
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
): Promise<boolean> {
  const { files } = storageOf(platform)
  if (url.pathname === '/storage' && request.method === 'POST') return await receive(platform, request, response)
  const inStorage = url.pathname.startsWith('/storage/')
  const key = inStorage ? decodeURIComponent(url.pathname.slice('/storage/'.length)) : `web/${url.pathname.slice(1)}`
  const uploaded = files.get(key)
  if (!uploaded && !inStorage) return false
  const file = join(assets, normalize('/' + key.replace(/^assets\//, '')))
  if (uploaded)
    response
      .writeHead(200, {
        'Content-Type': uploaded.type,
        'Content-Length': uploaded.body.length,
        'X-Content-Type-Options': 'nosniff',
      })
      .end(uploaded.body)
  else if (file.startsWith(assets)) sendFile(file, request, response, 'public, max-age=600')
  else response.writeHead(404).end()
  return true
}

/** Answers as storages do: an XML text for a refusal, nothing for a file, and the library's record where the back end is called back. */
async function receive(platform: Platform, request: IncomingMessage, response: ServerResponse) {
  const refuse = (status: number, code: string, message: string) => {
    response
      .writeHead(status, { 'Content-Type': 'application/xml; charset=utf-8' })
      .end(
        `<?xml version="1.0" encoding="UTF-8"?><Error><Code>${code}</Code><Message>${message}</Message><RequestId>${randomUUID()}</RequestId></Error>`,
      )
    return true
  }
  const { tickets, files } = storageOf(platform)
  const form = await new Response(new Uint8Array(await readBody(request)), {
    headers: { 'Content-Type': request.headers['content-type'] ?? '' },
  })
    .formData()
    .catch(() => undefined)
  const file = form?.get('file')
  if (!form || !file || typeof file === 'string')
    return refuse(400, 'MalformedPOSTRequest', 'The body of the request holds no file')
  const signature = String(form.get('signature'))
  const ticket = tickets.get(signature)
  if (!ticket || ticket.key !== form.get('key'))
    return refuse(403, 'AccessDenied', 'Invalid according to Policy: Policy expired')
  if (file.size > largest) return refuse(400, 'EntityTooLarge', 'Your proposed upload exceeds the maximum allowed size')
  tickets.delete(signature)
  files.set(ticket.key, {
    type: shown.test(file.type) ? file.type : 'application/octet-stream',
    body: Buffer.from(await file.arrayBuffer()),
  })
  if (ticket.received) sendJson(response, { code: 20000, msg: 'ok', data: { item: ticket.received(file.size) } })
  else response.writeHead(204).end()
  return true
}
