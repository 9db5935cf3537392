import { readFileSync } from 'node:fs'
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { readBody } from '../server'
import { drawPaper, type Job } from './paper'

/** Hardware of a shop's counter, in the service's order. */
const usualPrinters = ['前台小票机 XP-58', '后厨小票机 XP-80', '标签打印机 GP-2120']
const kept = 200
const file = (name: string) => readFileSync(new URL(name, import.meta.url), 'utf8')

export interface PrintServiceOptions {
  /** 0 takes any free port. */
  ports?: number[]
  version?: string
}

/** Stands in for the program that drives a shop's printers: it keeps what was printed, as pages to look at. */
export async function startPrintService({ ports = [8000, 18000], version = '6.6.1.0' }: PrintServiceOptions = {}) {
  const jobs: Job[] = []
  const printers = [...usualPrinters]
  const written: { port: string; bytes: number[]; at: number }[] = []
  const listeners = new Set<ServerResponse>()
  const told = ({ id, title, printer, width, at }: Job) =>
    `event: job\ndata: ${JSON.stringify({ id, title, printer: printers[printer] ?? '默认打印机', width, at })}\n\n`
  const tell = (event: string) => {
    for (const listener of listeners) listener.write(event)
  }

  async function answer(request: IncomingMessage, response: ServerResponse) {
    const { pathname } = new URL(request.url ?? '/', 'http://localhost')
    const send = (type: string, body: string, status = 200) =>
      response
        .writeHead(status, {
          'Content-Type': `${type}; charset=utf-8`,
          'Access-Control-Allow-Origin': '*',
          'Cache-Control': 'no-store',
        })
        .end(body)
    if (request.method === 'POST') {
      const sent = JSON.parse((await readBody(request)).toString()) as never
      if (pathname === '/jobs') {
        const job: Job = { ...(sent as Job), id: (jobs.at(-1)?.id ?? 0) + 1, at: Date.now() }
        jobs.push(job)
        if (jobs.length > kept) jobs.shift()
        tell(told(job))
      } else if (pathname === '/ports') {
        written.push({ ...(sent as (typeof written)[number]), at: Date.now() })
        tell(`event: port\ndata: ${JSON.stringify(written.at(-1))}\n\n`)
      }
      return send('application/json', '{}')
    }
    if (pathname === '/CLodopfuncs.js')
      return send('text/javascript', `{const service=${JSON.stringify({ version })};${file('client.js')}}`)
    if (pathname === '/printers') return send('application/json', JSON.stringify(printers))
    if (pathname === '/') return send('text/html', file('desk.html'))
    if (pathname === '/desk.css') return send('text/css', file('../desk.css'))
    if (pathname === '/events') {
      response
        .writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' })
        .write(jobs.map(told).join('') || '\n')
      listeners.add(response)
      return response.on('close', () => listeners.delete(response))
    }
    const job = jobs.find(({ id }) => pathname === `/jobs/${id}`)
    return job ? send('text/html', await drawPaper(job)) : send('text/plain', '没有这个打印任务', 404)
  }

  const servers: Server[] = []
  const close = () =>
    Promise.all(
      servers.map(
        (server) =>
          new Promise((resolve) => {
            server.close(resolve).closeAllConnections()
          }),
      ),
    )
  try {
    for (const port of ports) {
      const server = createServer((request, response) => void answer(request, response).catch(() => response.destroy()))
      await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, '127.0.0.1', resolve))
      servers.push(server)
    }
  } catch (error) {
    await close()
    throw error
  }
  const [port] = servers.map((server) => (server.address() as AddressInfo).port)
  return { origin: `http://localhost:${port}`, printers, jobs, written, close }
}
