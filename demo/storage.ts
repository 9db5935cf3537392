import { randomUUID } from 'node:crypto'
import { extname } from 'node:path'
import type { UploadTicket } from '@/api/FileApi'
import type { Platform } from './platform'

interface Ticket {
  key: string
  /** Records the file and tells what the library shows of it. */ received?: (size: number) => unknown
}
interface Storage {
  tickets: Map<string, Ticket>
  files: Map<string, { type: string; body: Buffer }>
}
const storages = new WeakMap<Platform, Storage>()
/** What was uploaded since the start, and the forms that may still be used. */
export function storageOf(platform: Platform): Storage {
  const storage = storages.get(platform) ?? { tickets: new Map(), files: new Map() }
  storages.set(platform, storage)
  return storage
}

/** A signed form with which one file, once, goes straight to the storage. */
export function signUpload(
  platform: Platform,
  name: string,
  received?: (key: string, size: number) => unknown,
): UploadTicket {
  const key = `upload/${randomUUID()}${extname(name)
    .toLowerCase()
    .replace(/[^.\w]/g, '')}`
  const signature = randomUUID()
  storageOf(platform).tickets.set(signature, { key, received: received && ((size) => received(key, size)) })
  return {
    url: `${platform.origin}/storage`,
    data: { key, signature, success_action_status: received ? '200' : '204' },
  }
}

/** A file at the root of the web server, by which others check whose domain it is. */
export const placeOnWeb = (platform: Platform, name: string, content: string) =>
  storageOf(platform).files.set(`web/${name}`, { type: 'text/plain; charset=utf-8', body: Buffer.from(content) })
