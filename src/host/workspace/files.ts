import { constants } from 'node:fs'
import { readdir, stat, type FileHandle } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { aiToolLimit, aiToolText, type ToolArguments } from './limits'
import { aiToolAssertWorkspacePath, aiToolPath, inTestedFolder, makeTestedFolder, openTested } from './paths'

export async function aiToolRead(args: ToolArguments) {
  const path = await aiToolPath(args.file_path || args.path, args.cwd)
  const place = await aiToolAssertWorkspacePath(path, args)
  const limit = aiToolLimit(args.limit, 20_000, 200_000)
  const offset = Math.max(0, Math.trunc(Number(args.offset)) || 0)
  const text = await withFile(place, constants.O_RDONLY, (file) => file.readFile('utf8'))
  return {
    file_path: path,
    content: text.slice(offset, offset + limit),
    size: Buffer.byteLength(text),
    offset,
    limit,
    truncated: offset + limit < text.length,
  }
}

export async function aiToolWrite(args: ToolArguments) {
  const path = await aiToolPath(args.file_path || args.path, args.cwd)
  const content = aiToolText(args.content)
  const append = Boolean(args.append)
  const place = await aiToolAssertWorkspacePath(path, args, 'write')
  await makeTestedFolder(dirname(place))
  await withFile(
    place,
    constants.O_WRONLY | constants.O_CREAT | (append ? constants.O_APPEND : constants.O_TRUNC),
    (file) => file.writeFile(content),
  )
  return { file_path: path, bytes: Buffer.byteLength(content), append }
}

async function withFile<Result>(
  path: string,
  flags: number,
  use: (file: FileHandle) => Promise<Result>,
): Promise<Result> {
  const file = await openTested(path, flags)
  try {
    return await use(file)
  } finally {
    await file.close()
  }
}

export async function aiToolLS(args: ToolArguments) {
  const path = await aiToolPath(args.path || '.', args.cwd)
  const place = await aiToolAssertWorkspacePath(path, args)
  const limit = aiToolLimit(args.limit, 200, 1000)
  const list = async (folder: string) => {
    const found = await readdir(folder, { withFileTypes: true })
    const entries = await Promise.all(
      found.slice(0, limit).map(async (entry) => {
        const details = await stat(join(folder, entry.name)).catch(() => undefined)
        return {
          name: entry.name,
          path: join(path, entry.name),
          type: entry.isDirectory() ? 'directory' : entry.isFile() ? 'file' : 'other',
          size: details?.size ?? 0,
          mtime: details?.mtime.toISOString() ?? '',
        }
      }),
    )
    return { path, entries, truncated: found.length > limit }
  }
  return inTestedFolder(place, list)
}
