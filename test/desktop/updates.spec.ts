/*
 * Plays an update of an installed Linux application against a local HTTP feed, once with a digest
 * that fits the download and once with one that doesn't. `offerVersion` fills a temporary folder
 * with the installed file and the update settings and starts the feed. The tests start the
 * application with the returned options, then watch its dialogs, its log and the files in that
 * folder. Each test closes the feed at its end.
 */
import { createHash } from 'node:crypto'
import { chmod, mkdtemp, readFile, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from './fixtures'

test.skip(process.platform !== 'linux', 'The installed application is an AppImage here.')

/** An installed application and the feed that offers it a new version, which writes its name when it is started. */
async function offerVersion(digestOf: (content: string) => string) {
  const folder = await mkdtemp(join(tmpdir(), 'installed-'))
  const installed = join(folder, 'console.AppImage')
  await writeFile(installed, 'old')
  await chmod(installed, 0o755)
  // Running this script leaves "new\n" in `started`, which shows that the new version was really
  // started and not just downloaded.
  const version = `#!/bin/sh\necho new > ${folder}/started\n`
  // Only the hashed text passes through `digestOf`; the served file stays the same. The identity
  // gives a matching digest, any other text a well-formed one that doesn't match.
  const sha512 = createHash('sha512').update(digestOf(version)).digest('base64')
  const feed = createServer((request, response) => {
    // A query may follow the name of the version file, so only its beginning is compared.
    if (request.url!.startsWith('/latest-linux.yml'))
      response.end(
        `version: 2.0.0\nfiles:\n  - url: new.AppImage\n    sha512: ${sha512}\n    size: ${version.length}\n`,
      )
    else if (request.url === '/new.AppImage') response.end(version)
    else response.writeHead(404).end()
  })
  // Port 0 lets the system pick a free one, so the settings that name it can be written only after
  // this.
  await new Promise<void>((resolve) => feed.listen(0, resolve))
  await writeFile(
    join(folder, 'app-update.yml'),
    `provider: generic\nurl: http://localhost:${(feed.address() as AddressInfo).port}\nupdaterCacheDirName: updates\n`,
  )
  const said: string[] = []
  return {
    folder,
    feed,
    said,
    options: {
      resources: folder,
      log: (text: string) => {
        said.push(text)
      },
      env: { APPIMAGE: installed, XDG_CACHE_HOME: join(folder, 'cache') },
    },
  }
}

test('a new version is offered once it is here, and installed when the user wants it', async ({ start }) => {
  const { folder, feed, options } = await offerVersion((content) => content)
  const { desktop } = await start(options)
  await desktop.panel.getByRole('dialog', { name: '发现新版本' }).getByRole('button', { name: '确定' }).click()
  await desktop.panel.getByRole('dialog', { name: '更新已就绪' }).getByRole('button', { name: '立即重启' }).click()
  // Reading fails until the script has run; the empty string keeps the poll going.
  await expect.poll(() => readFile(join(folder, 'started'), 'utf8').catch(() => '')).toBe('new\n')
  feed.close()
})

test('a version whose digest is wrong is never offered', async ({ start }) => {
  const { folder, feed, said, options } = await offerVersion((content) => `${content}, changed on the way`)
  const { desktop } = await start(options)
  // The mismatch has to be logged first: before that the ready dialog would be hidden anyway, and
  // its absence would prove nothing.
  await expect.poll(() => said.join()).toContain('checksum mismatch')
  await expect(desktop.panel.getByRole('dialog', { name: '发现新版本' })).toBeVisible()
  await expect(desktop.panel.getByRole('dialog', { name: '更新已就绪' })).toBeHidden()
  expect(await readFile(join(folder, 'console.AppImage'), 'utf8')).toBe('old')
  feed.close()
})
