import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest'
import { aiToolIsInternalUrl, aiToolNormalizeUrl } from './addresses'
import { aiToolReadUrl } from './webPage'

// A name whose owner lets it lead to this machine.
const confirmInHost = vi.hoisted(() => vi.fn(async (_question: string, _subject: string) => {}))
vi.mock('./approvalBox', () => ({ confirmInHost }))

vi.mock('node:dns', async (original) => ({
  ...(await original<typeof import('node:dns')>()),
  lookup: (_host: string, _options: object, done: (error: null, found: object[]) => void) =>
    done(null, [{ address: '127.0.0.1', family: 4 }]),
}))
// A public host, played by the server below.
vi.mock('node:http', async (original) => {
  const { default: http } = await original<{ default: typeof import('node:http') }>()
  return {
    createServer: http.createServer,
    default: {
      ...http,
      get: (address: string, ...more: [object, () => void]) =>
        http.get(address.replace('public.example', '127.0.0.1'), ...more),
    },
  }
})

let server: Server
let origin: string
beforeAll(async () => {
  server = createServer((request, response) => {
    const path = request.url!
    const hops = /^\/hop\/(\d+)$/.exec(path)
    if (hops) response.writeHead(302, { Location: hops[1] === '0' ? '/page' : `/hop/${Number(hops[1]) - 1}` }).end()
    else if (path === '/to-file') response.writeHead(302, { Location: 'file:///etc/passwd' }).end()
    else if (path === '/to-local') response.writeHead(302, { Location: `${origin}/page` }).end()
    else if (path === '/large') response.end('x'.repeat(2 * 1024 * 1024 + 1))
    else if (path === '/json') response.writeHead(200, { 'Content-Type': 'application/json' }).end(' {"a":1} ')
    else if (path === '/headers') response.end(JSON.stringify(request.headers))
    else
      response
        .writeHead(path === '/page' ? 200 : 404, { 'Content-Type': 'text/html' })
        .end('<title>A &amp; B</title><p>text</p>')
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
})
afterAll(() => server.close())

const read = (path: string, more = {}) => aiToolReadUrl({ url: origin + path, approved: true, ...more })

describe('a web page', () => {
  it('is read as text, whatever its status', async () => {
    expect(await read('/page')).toMatchObject({ status: 200, title: 'A & B', text: 'A & B\n\ntext', truncated: false })
    expect(await read('/none', { max_length: 3 })).toMatchObject({
      status: 404,
      status_text: 'Not Found',
      text: 'A &',
      truncated: true,
    })
    expect(await read('/json')).toMatchObject({ title: '', text: '{"a":1}', bytes: 9 })
  })

  it('is found after five redirects, not after six', async () => {
    expect(await read('/hop/4')).toMatchObject({ url: `${origin}/hop/4`, final_url: `${origin}/page` })
    await expect(read('/hop/5')).rejects.toThrow('URL重定向次数过多')
    await expect(read('/to-file')).rejects.toThrow('仅支持HTTP/HTTPS链接')
  })

  it('is refused when it is too large', () => expect(read('/large')).rejects.toThrow('网页内容过大'))

  it('learns no password from its address', async () => {
    const { text } = await aiToolReadUrl({ url: `${origin.replace('//', '//user:word@')}/headers`, approved: true })
    expect(JSON.parse(text)).not.toHaveProperty('authorization')
  })

  it('on this machine needs the user, also behind a public name or a redirect', async () => {
    const refused = '读取本机或内网地址需要用户确认'
    const publicOrigin = origin.replace('127.0.0.1', 'public.example')
    expect(await aiToolReadUrl({ url: `${publicOrigin}/page` })).toMatchObject({ status: 200 })
    for (const url of [origin, origin.replace('127.0.0.1', 'shop.example'), `${publicOrigin}/to-local`])
      await expect(aiToolReadUrl({ url })).rejects.toThrow(refused)
    expect(await read('/to-local')).toMatchObject({ status: 200 })
  })
})

it.each([
  ['localhost', true],
  ['printer.local', true],
  ['10.1.2.3', true],
  ['172.31.0.1', true],
  ['172.32.0.1', false],
  ['192.168.1.1', true],
  ['169.254.1.1', true],
  ['0.0.0.0', true],
  ['2130706433', true],
  ['0x7f.1', true],
  ['8.8.8.8', false],
  ['fd.example', false],
  ['[::1]', true],
  ['[::]', true],
  ['[fd00::1]', true],
  ['[fe80::1]', true],
  ['[2001:db8::1]', false],
  ['[::ffff:127.0.0.1]', true],
  ['[::ffff:a00:1]', true],
  ['[::ffff:8.8.8.8]', false],
  ['[64:ff9b::192.168.1.1]', true],
  ['[64:ff9b::8.8.8.8]', false],
])('%s is internal: %s', (host, internal) => expect(aiToolIsInternalUrl(`http://${host}/`)).toBe(internal))

it('an address gets https unless it says otherwise', () => {
  expect(aiToolNormalizeUrl(' a.example/b ')).toBe('https://a.example/b')
  expect(aiToolNormalizeUrl('HTTP://u:p@a.example')).toBe('http://a.example/')
  expect(() => aiToolNormalizeUrl(' ')).toThrow('缺少URL')
})

it("an internal address is read only after the host's box has shown it", async () => {
  confirmInHost.mockRejectedValueOnce(new Error('denied'))
  await expect(read('/headers')).rejects.toThrow('denied')
  expect(confirmInHost.mock.lastCall![1]).toBe(`${origin}/headers`)
})
