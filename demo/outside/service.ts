/*
 * Answers requests by path: first the sample page, then pictures, then whatever menuAnswer knows.
 * The host is worked out from the request's own origin and goes into samples and answers alike, so
 * their picture addresses lead back here.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import { fileURLToPath } from 'node:url'
import { readBody, sendFile, sendJson } from '../server'
import { menuAnswer } from './menuAnswers'
import { outsideHost } from './outsideHost'
import { sampleMenus } from './sampleMenus'

function sendPicture(request: IncomingMessage, response: ServerResponse, path: string) {
  // Reads the number from both spellings: dish-23.webp, and a hash name that ends in 23webp.webp.
  const number = /(\d\d)(webp)?\.webp$/.exec(path)?.[1]
  const file = fileURLToPath(new URL(`../assets/demo/dish-${number}.webp`, import.meta.url))
  // Has to come before sendFile, because a header can't be taken back once sent.
  if (path.startsWith('/outside/guarded-pictures/')) response.removeHeader('Access-Control-Allow-Origin')
  sendFile(file, request, response)
}

function sendSamples(response: ServerResponse, host: string) {
  const sections = Object.entries(sampleMenus(host).pastes).map(
    ([name, paste]) =>
      `<label><h3>${name}</h3><textarea readonly rows="4" style="width:100%" onfocus="select()">${paste.replaceAll('&', '&amp;')}</textarea></label>`,
  )
  response
    .writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' })
    .end(
      `<!doctype html><title>示例菜单</title><body style="max-width:900px;margin:24px auto;font-family:sans-serif"><h1>示例菜单</h1>${sections.join('')}`,
    )
}

/** The platforms from which menus are imported: their pictures, their menus, and a page of samples to paste. */
export async function serveOutside(request: IncomingMessage, response: ServerResponse, url: URL) {
  const host = outsideHost(url.origin)
  if (url.pathname === '/outside/menus') return sendSamples(response, host)
  if (url.pathname.includes('pictures/')) return sendPicture(request, response, url.pathname)
  const answer = menuAnswer(host, url, (await readBody(request)).toString())
  // A refusal that menuAnswer words itself still goes out with 200; only undefined becomes a 404
  // with an empty object.
  sendJson(response, answer ?? {}, answer ? 200 : 404)
}
