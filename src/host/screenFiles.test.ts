/*
 * Checks which addresses lead to a file of the screens' folder, against a real temporary folder
 * with a file beside dist and a link that leads out to it. Nothing but regular files within dist
 * may be found.
 */
import { mkdir, mkdtemp, realpath, rm, symlink, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { screenFile, serveScreens } from './screenFiles'

let folder: string
beforeAll(async () => {
  // The system's temporary folder may itself be a link. screenFile answers with resolved paths, so
  // the expected ones must start from a resolved folder.
  folder = await realpath(await mkdtemp(join(tmpdir(), 'screens-')))
  await mkdir(join(folder, 'dist/assets'), { recursive: true })
  for (const name of ['secret.txt', 'dist/index.html', 'dist/assets/公告.png', 'dist/100%.txt'])
    await writeFile(join(folder, name), name)
  await symlink(join(folder, 'secret.txt'), join(folder, 'dist/link.txt'))
})
afterAll(() => rm(folder, { recursive: true }))

// The URL parser itself resolves "..", also as "%2e%2e", so those addresses end at a missing
// dist/secret.txt. "..%2f" stays as it is and makes the conversion to a path throw.
it.each([
  ['/', 'index.html'],
  ['/#/dashboard', 'index.html'],
  ['/?a=/b#/c', 'index.html'],
  ['/assets/%E5%85%AC%E5%91%8A.png?v=2', 'assets/公告.png'],
  ['/100%25.txt', '100%.txt'],
  ['/none.png', undefined],
  ['/assets', undefined],
  ['/assets/', undefined],
  ['/link.txt', undefined],
  ['/index.html%00', undefined],
  ['/%', undefined],
  ['/../secret.txt', undefined],
  ['/%2e%2e/secret.txt', undefined],
  ['/assets/..%2f..%2fsecret.txt', undefined],
  ['//etc/hostname', undefined],
  ['/C:/Windows/win.ini', undefined],
])('%s leads to %s', async (address, file) => {
  expect(await screenFile(`lumaro://console${address}`, join(folder, 'dist'))).toBe(file && join(folder, 'dist', file))
})

it('an address without a scheme is sent on to its own host', async () => {
  const { href } = new URL('//files.example/a.png?w=1', 'lumaro://console/')
  const { status, headers } = await serveScreens({ url: href, headers: new Headers() })
  expect([status, headers.get('location')]).toEqual([307, 'https://files.example/a.png?w=1'])
})
