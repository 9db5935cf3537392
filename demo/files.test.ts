import { afterAll, beforeAll, expect, it } from 'vitest'
import { startDemo } from './server'
import { signUpload } from './storage'

let demo: Awaited<ReturnType<typeof startDemo>>
beforeAll(async () => {
  demo = await startDemo()
})
afterAll(() => demo.close())

async function send({ url, data }: ReturnType<typeof signUpload>) {
  const form = new FormData()
  for (const [name, value] of Object.entries(data)) form.append(name, value)
  form.append('file', new Blob(['<b>hello</b>'], { type: 'text/html' }), 'hello.html')
  const answer = await fetch(url, { method: 'POST', body: form })
  return { status: answer.status, body: await answer.text() }
}

it('a signed form stores one file once and answers as its caller expects', async () => {
  const plain = signUpload(demo.platform, 'hello.html')
  expect(await send(plain)).toEqual({ status: 204, body: '' })
  expect(await send(plain)).toMatchObject({ status: 403, body: expect.stringContaining('<Code>AccessDenied</Code>') })
  const library = signUpload(demo.platform, 'hello.html', (key, size) => ({ key, size }))
  expect(JSON.parse((await send(library)).body)).toMatchObject({
    code: 20000,
    data: { item: { key: library.data.key, size: 12 } },
  })
  expect(await send({ ...library, data: { ...library.data, signature: 'guessed' } })).toMatchObject({ status: 403 })
  const stored = await fetch(`${demo.origin}/storage/${plain.data.key}?x-oss-process=image/resize,w_300`)
  // What somebody uploaded never runs as a page of the platform.
  expect([stored.status, stored.headers.get('content-type'), await stored.text()]).toEqual([
    200,
    'application/octet-stream',
    '<b>hello</b>',
  ])
})

it('the file library shows only what is there', async () => {
  const missing = await Promise.all(
    demo.platform.records.files.rows.map(async ({ key }) =>
      (await fetch(`${demo.origin}/storage/${key}`, { method: 'HEAD' })).ok ? [] : key,
    ),
  )
  expect(missing.flat()).toEqual([])
})

it.each([
  ['a folder', '/storage/assets/', 404],
  ['a wrong address', '/%', 500],
  ['a code that is too long to draw', `/demo/people/code?text=${'x'.repeat(9000)}`, 500],
])('goes on after a request for %s', async (_, address, status) => {
  expect((await fetch(demo.origin + address)).status).toBe(status)
  expect((await fetch(`${demo.origin}/demo/people`)).status).toBe(200)
})
