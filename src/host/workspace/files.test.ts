import { constants } from 'node:fs'
import { mkdir, mkdtemp, readdir, readFile, rename, rm, symlink, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest'

const confirmInHost = vi.hoisted(() => vi.fn(async (_question: string, _subject: string) => {}))
vi.mock('./approvalBox', () => ({ confirmInHost }))

// A worker thread can't change the home folder by its environment.
vi.mock('node:os', async (original) => ({ ...(await original<typeof import('node:os')>()), homedir: () => home }))

let home: string
let tools: typeof import('./tools')
let paths: typeof import('./paths')

beforeAll(async () => {
  home = await mkdtemp(join(tmpdir(), 'home-'))
  tools = await import('./tools')
  paths = await import('./paths')
  await mkdir(join(home, 'rarezu/notes'), { recursive: true })
  await mkdir(join(home, 'private'))
  await writeFile(join(home, 'private/secret.txt'), 'secret')
  const links = {
    file: 'private/secret.txt',
    folder: 'private',
    missing: 'private/new.txt',
    missingFolder: 'nowhere',
    inside: 'rarezu/notes/later.txt',
  }
  for (const [name, target] of Object.entries(links)) await symlink(join(home, target), join(home, 'rarezu', name))
})
afterAll(() => rm(home, { recursive: true }))

const run = (tool: string, args: object) => tools.runAIClientTool(tool, args) as Promise<Record<string, unknown>>

describe('files in the workspace', () => {
  it('are written, added to, read in parts and listed', async () => {
    expect(await run('Write', { file_path: 'new/folder/a.txt', content: '你好，' })).toMatchObject({
      bytes: 9,
      append: false,
    })
    await run('Write', { path: '~/rarezu/new/folder/a.txt', content: 'world', append: true })
    expect(await run('Read', { file_path: 'a.txt', cwd: 'new/folder', offset: 1, limit: 3 })).toMatchObject({
      content: '好，w',
      size: 14,
      truncated: true,
    })
    expect(await run('Read', { path: 'new/folder/a.txt', offset: 99 })).toMatchObject({ content: '', truncated: false })
    await run('Write', { file_path: 'new/folder/a.txt', content: 'short' })
    expect(await readFile(join(home, 'rarezu/new/folder/a.txt'), 'utf8')).toBe('short')
    expect(await run('LS', { path: 'new' })).toMatchObject({
      truncated: false,
      entries: [{ name: 'folder', path: join(home, 'rarezu/new/folder'), type: 'directory' }],
    })
    const { entries, truncated } = (await run('LS', { limit: 1 })) as { entries: object[]; truncated: boolean }
    expect([entries.length, truncated]).toEqual([1, true])
  })

  it('are not written through a link that points to itself', async () => {
    await symlink('none/../loop', join(home, 'rarezu/loop'))
    await expect(run('Write', { path: 'loop', content: 'x' })).rejects.toThrow('符号链接层数过多')
  })

  it('may be reached by a link that stays inside', async () => {
    await run('Write', { file_path: 'inside', content: 'x' })
    expect(await readFile(join(home, 'rarezu/notes/later.txt'), 'utf8')).toBe('x')
  })
})

it.each(['.git/config', 'notes/.vscode/tasks.json', 'git.exe', 'notes/GIT.Cmd', 'git.bat.', 'x/HEAD', 'x/config'])(
  'writing %s, which a later command obeys, needs the user',
  async (path) => {
    await expect(run('Write', { path, content: 'x' })).rejects.toThrow('需要用户确认')
    confirmInHost.mockRejectedValueOnce(new Error('denied'))
    await expect(run('Write', { path, content: 'x', approved: true })).rejects.toThrow('denied')
    await expect(run('Read', { path })).rejects.toThrow('ENOENT')
  },
)

describe('what lies outside the workspace', () => {
  it.each([
    ['Read', '/etc/hostname'],
    ['Read', '~/private/secret.txt'],
    ['Read', '../private/secret.txt'],
    ['Read', 'file'],
    ['Read', 'folder/secret.txt'],
    ['Write', '~/private/new.txt'],
    ['Write', 'notes/../../private/new.txt'],
    ['Write', 'file'],
    ['Write', 'folder/new.txt'],
    ['Write', 'missing'],
    ['Write', 'missingFolder/new.txt'],
    ['LS', '~'],
    ['LS', 'folder'],
  ])('%s %s needs the user', async (tool, path) => {
    for (const approved of [undefined, 'true', 1])
      await expect(run(tool, { path, content: 'changed', approved })).rejects.toThrow('访问工作区外文件需要用户确认')
    expect(await readFile(join(home, 'private/secret.txt'), 'utf8')).toBe('secret')
    await expect(readFile(join(home, 'private/new.txt'))).rejects.toThrow('ENOENT')
  })

  it('is open to an approved call', async () => {
    expect(await run('Read', { path: 'file', approved: true })).toMatchObject({ content: 'secret' })
    await run('Write', { path: '~/approved/new.txt', content: 'x', approved: true })
    expect(await readFile(join(home, 'approved/new.txt'), 'utf8')).toBe('x')
  })

  it("is confirmed in the host's box by its real location, which the workspace never needs", async () => {
    confirmInHost.mockClear()
    await run('Write', { path: 'notes/own.txt', content: 'x', approved: true })
    expect(confirmInHost).not.toHaveBeenCalled()
    for (const [tool, path] of [
      ['Read', 'file'],
      ['Write', 'folder/sub/new.txt'],
      ['LS', 'folder'],
    ] as const) {
      confirmInHost.mockRejectedValueOnce(new Error('denied'))
      await expect(run(tool, { path, approved: true })).rejects.toThrow('denied')
      expect(confirmInHost.mock.lastCall![1]).toContain(join(home, 'private'))
    }
    expect(await readdir(join(home, 'private'))).toEqual(['secret.txt'])
  })

  it('stays out of reach when a tested folder is swapped for a link', async () => {
    const folder = join(home, 'rarezu/swapped')
    await mkdir(folder)
    const tested = await paths.aiToolAssertWorkspacePath(join(folder, 'secret.txt'), {}, 'write')
    await rename(folder, `${folder}-away`)
    await symlink(join(home, 'private'), folder)
    await expect(paths.openTested(tested, constants.O_WRONLY | constants.O_TRUNC)).rejects.toThrow()
    await expect(paths.makeTestedFolder(join(folder, 'a/b'))).rejects.toThrow('需要用户确认')
    expect(await readdir(join(home, 'private'))).toEqual(['secret.txt'])
    expect(await readFile(join(home, 'private/secret.txt'), 'utf8')).toBe('secret')
  })
})

it("a command's box names the programs that were written where it runs", async () => {
  for (const path of ['tools/text/__init__.py', 'tools/json.py', 'tools/orders.json', 'sort.py'])
    await run('Write', { path, content: 'x' })
  await run('Bash', { command: 'python3 --version', cwd: 'tools', approved: true })
  expect(confirmInHost.mock.lastCall![1]).toMatch(/：json\.py、text\/__init__\.py$/)
})

it.each([
  ['Read', { path: '\\\\host\\share\\a.txt' }],
  ['Write', { file_path: '//host/share/a.txt' }],
  ['LS', { path: '/\\host/share' }],
  ['Read', { path: 'a.txt', cwd: '\\\\host\\share' }],
  ['Read', { path: '/etc/hostname', cwd: '//host/share' }],
  ['Bash', { command: 'true', cwd: '//host/share' }],
])('%s %j is refused before anything looks for it, whoever agreed', async (tool, args) => {
  confirmInHost.mockClear()
  await expect(run(tool, { ...args, approved: true })).rejects.toThrow('不能访问网络或设备路径')
  expect(confirmInHost).not.toHaveBeenCalled()
})

it.each([
  ['nothing', {}, '未知客户端工具：nothing'],
  ['constructor', {}, '未知客户端工具：constructor'],
  ['Read', {}, '缺少 path 或 file_path'],
  ['Read', { path: 'none.txt' }, 'ENOENT'],
  ['Write', { path: 'a', content: { a: 1 } }, '参数必须是文本'],
])('%s %j fails with "%s"', (tool, args, message) => expect(run(tool, args)).rejects.toThrow(message))
