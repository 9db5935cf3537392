import { constants } from 'node:fs'
import { mkdir, open, readlink, realpath, stat, type FileHandle } from 'node:fs/promises'
import { homedir } from 'node:os'
import { basename, dirname, isAbsolute, join, relative, resolve } from 'node:path'
import { isNetworkPath, steersCommands } from '../../core/surroundings'
import { confirmInHost } from './approvalBox'
import { aiToolText, type ToolArguments } from './limits'

const AI_TOOL_WORKSPACE = join(homedir(), 'rarezu')

/** As many as Linux follows in one path. */
const maxLinks = 40

const refusal = () => new Error('访问工作区外文件需要用户确认')

function aiToolExpandHome(path: string): string {
  if (isNetworkPath(path)) throw new Error('不能访问网络或设备路径')
  if (path === '~') return homedir()
  return /^~[\\/]/.test(path) ? join(homedir(), path.slice(2)) : path
}

/** The folder that relative paths start from: the workspace, or one named from there. */
export async function aiToolCwd(cwd: unknown): Promise<string> {
  const named = aiToolText(cwd)
  if (named) return resolve(AI_TOOL_WORKSPACE, aiToolExpandHome(named))
  await mkdir(AI_TOOL_WORKSPACE, { recursive: true })
  return AI_TOOL_WORKSPACE
}

export async function aiToolPath(path: unknown, cwd: unknown): Promise<string> {
  const named = aiToolExpandHome(aiToolText(path))
  if (!named) throw new Error('缺少 path 或 file_path')
  return resolve(await aiToolCwd(cwd), named)
}

export const aiToolApproved = (args: ToolArguments) => args.approved === true

async function aiToolWorkspaceRealPath(): Promise<string> {
  await mkdir(AI_TOOL_WORKSPACE, { recursive: true })
  return realpath(AI_TOOL_WORKSPACE)
}

const fromWorkspace = async (realPath: string) => relative(await aiToolWorkspaceRealPath(), realPath)
export async function aiToolIsInWorkspace(realPath: string): Promise<boolean> {
  const path = await fromWorkspace(realPath)
  return !path.startsWith('..') && !isAbsolute(path)
}

/** Where a path leads that may not exist yet. A link counts as what it points to, even when that is missing. */
async function aiToolRealTarget(path: string, links = { followed: 0 }): Promise<string> {
  const found = await realpath(path).catch(ifMissing)
  if (found) return found
  const folder = dirname(path)
  if (folder === path) throw new Error('找不到可用的父目录')
  const place = await aiToolRealTarget(folder, links)
  const link = await readlink(path).catch(() => undefined)
  if (link === undefined) return join(place, basename(path))
  if (++links.followed > maxLinks) throw new Error('符号链接层数过多')
  return aiToolRealTarget(resolve(place, link), links)
}

function ifMissing(error: NodeJS.ErrnoException) {
  if (error.code !== 'ENOENT') throw error
  return undefined
}

/**
 * Refuses what lies outside the workspace, and to write there what a later command obeys, unless the user agreed. Use the
 * path it returns: it holds no links that could be turned elsewhere.
 */
export async function aiToolAssertWorkspacePath(
  target: string,
  args: ToolArguments,
  mode: 'read' | 'write' = 'read',
): Promise<string> {
  const place = mode === 'write' ? await aiToolRealTarget(target) : await realpath(target)
  const isInside = await aiToolIsInWorkspace(place)
  if (isInside && (mode === 'read' || !steersCommands(await fromWorkspace(place)))) return place
  if (!aiToolApproved(args)) throw isInside ? new Error('写入会影响命令执行的文件需要用户确认') : refusal()
  await confirmInHost(
    isInside
      ? '允许写入以下文件吗？它会影响之后执行的命令。'
      : `允许${mode === 'write' ? '写入' : '读取'}工作区外的以下位置吗？`,
    place === target ? place : `${target}\n\n实际位置：${place}`,
  )
  return place
}

const onLinux = process.platform === 'linux'
/** macOS can refuse a link anywhere on the way (O_NOFOLLOW_ANY), others only as the last step. */
const withoutLinks = process.platform === 'darwin' ? 0x2000_0000 : (constants.O_NOFOLLOW ?? 0)

/**
 * Works in a tested folder while it is held open, under a path that stays with it: Linux reaches an open folder by its number.
 * So a folder that is swapped for a link after the test leads nowhere else.
 */
export async function inTestedFolder<Result>(folder: string, work: (path: string) => Promise<Result>): Promise<Result> {
  if (!onLinux) {
    if ((await realpath(folder)) !== folder) throw refusal()
    return work(folder)
  }
  const held = await open(folder, constants.O_RDONLY | constants.O_DIRECTORY)
  try {
    const path = `/proc/self/fd/${held.fd}`
    if ((await readlink(path)) !== folder) throw refusal()
    return await work(path)
  } finally {
    await held.close()
  }
}

/** Creates a tested folder and its missing parents, each while its own parent is held open. */
export async function makeTestedFolder(folder: string): Promise<void> {
  if (await stat(folder).catch(ifMissing)) return
  await makeTestedFolder(dirname(folder))
  await inTestedFolder(dirname(folder), (parent) =>
    mkdir(join(parent, basename(folder))).catch((error: NodeJS.ErrnoException) => {
      if (error.code !== 'EEXIST') throw error
    }),
  )
}

/** Opens a file whose path was tested. */
export const openTested = (path: string, flags: number): Promise<FileHandle> =>
  inTestedFolder(dirname(path), (folder) => open(join(folder, basename(path)), flags | withoutLinks))
