import http from 'node:http'
import https from 'node:https'
import { aiToolIsInternalUrl, aiToolNormalizeUrl, InternalAddressError, lookupPublic, webAddress } from './addresses'
import { confirmInHost } from './approvalBox'
import {
  AI_TOOL_DEFAULT_TIMEOUT,
  AI_TOOL_MAX_URL_BYTES,
  AI_TOOL_MAX_URL_REDIRECTS,
  aiToolLimit,
  type ToolArguments,
} from './limits'
import { aiToolUrlText, aiToolUrlTitle } from './pageText'
import { aiToolApproved } from './paths'

const redirects = [301, 302, 303, 307, 308]
const headers = {
  'User-Agent': 'RarezU-Agent/1.0',
  'Accept-Encoding': 'identity',
  Accept: 'text/html,text/plain,application/json,application/xhtml+xml,*/*;q=0.8',
}

interface Page {
  address: string
  status: number
  statusText: string
  contentType: string
  body: string
}

export async function aiToolReadUrl(args: ToolArguments) {
  const url = aiToolNormalizeUrl(args.url)
  const limit = aiToolLimit(args.max_length, 20_000, 50_000)
  const started = Date.now()
  const page = await aiToolFetchUrl(url, 0, aiToolApproved(args))
  const text = aiToolUrlText(page.body, page.contentType)
  return {
    url,
    final_url: page.address,
    status: page.status,
    status_text: page.statusText,
    content_type: page.contentType,
    title: aiToolUrlTitle(page.body, page.contentType),
    text: text.slice(0, limit),
    truncated: text.length > limit,
    bytes: Buffer.byteLength(page.body),
    duration_ms: Date.now() - started,
  }
}

/** Reads one address, following its redirects. Every address on the way is tested, by its name and by what it is connected to. */
async function aiToolFetchUrl(address: string, followed: number, approved: boolean): Promise<Page> {
  const answer = await fetchOnce(address, false).catch(async (error: unknown) => {
    if (!approved || !(error instanceof InternalAddressError)) throw error
    await confirmInHost('允许读取以下本机或内网地址吗？', address)
    return fetchOnce(address, true)
  })
  if (!('location' in answer)) return answer
  if (followed >= AI_TOOL_MAX_URL_REDIRECTS) throw new Error('URL重定向次数过多')
  return aiToolFetchUrl(webAddress(new URL(answer.location, address)), followed + 1, approved)
}

function fetchOnce(address: string, allowInternal: boolean): Promise<Page | { location: string }> {
  return new Promise((resolve, reject) => {
    if (!allowInternal && aiToolIsInternalUrl(address)) return reject(new InternalAddressError())
    const options: http.RequestOptions = {
      headers,
      timeout: AI_TOOL_DEFAULT_TIMEOUT,
      // A kept connection could be one that the user agreed to for another call.
      agent: false,
      ...(!allowInternal && { lookup: lookupPublic }),
    }
    const request = (address.startsWith('https:') ? https : http).get(address, options, (response) => {
      const { statusCode = 0, statusMessage = '', headers: answered } = response
      if (redirects.includes(statusCode) && answered.location) {
        request.destroy()
        return resolve({ location: answered.location })
      }
      const chunks: Buffer[] = []
      let size = 0
      response.on('data', (chunk: Buffer) => {
        chunks.push(chunk)
        size += chunk.length
        if (size > AI_TOOL_MAX_URL_BYTES) request.destroy(new Error('网页内容过大'))
      })
      response.on('error', reject)
      response.on('end', () =>
        resolve({
          address,
          status: statusCode,
          statusText: statusMessage,
          contentType: answered['content-type'] ?? '',
          body: Buffer.concat(chunks).toString(),
        }),
      )
    })
    request.on('timeout', () => request.destroy(new Error('读取URL超时')))
    request.on('error', reject)
  })
}
