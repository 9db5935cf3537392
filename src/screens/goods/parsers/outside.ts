import { fetchUploadToken } from '@/api/FileApi'
import { environment } from '@/core/environment'
import { required } from '@/core/request'
import { fileNameOf, uploadFile } from '@/core/upload'

const patience = 30_000
const hashLength = 32

/** Host and path with exactly one "/" between them. */
export const joinAddress = (host: string, path: string) => `${host.replace(/\/+$/, '')}/${path.replace(/^\/+/, '')}`

/** The address of an outside picture, given as an address or as a hash followed by its extension. */
export function outsideImageUrl(key: string | null | undefined): string {
  if (!key || /^(http|\/\/)/.test(key)) return key ?? ''
  if (!environment.eleImageHost) return ''
  return joinAddress(environment.eleImageHost, `${key[0]}/${key.slice(1, 3)}/${key.slice(3)}.${key.slice(hashLength)}`)
}

/** A request to another platform: no envelope, no cookies and none of the console's headers. */
export async function fetchOutside(address: string, options: RequestInit = {}): Promise<Response> {
  const answer = await fetch(address, { ...options, credentials: 'omit', signal: AbortSignal.timeout(patience) }).catch(
    (cause: unknown) => {
      throw new Error('无法连接对方站点，或对方不允许跨域读取', { cause })
    },
  )
  if (!answer.ok) throw new Error(`对方站点响应异常（${answer.status}）`)
  return answer
}

/** Copies a picture into the platform's storage and resolves with its key. Rejects with a message for the user. */
export async function transferPicture(address: string, name = fileNameOf(address)): Promise<string> {
  const picture = await (await fetchOutside(address)).blob()
  // Sites that forbid hot-linking often answer with a page.
  if (picture.type.startsWith('text/html')) throw new Error('对方站点没有返回图片')
  const ticket = required(await fetchUploadToken({ name }))
  await uploadFile(picture, name, ticket)
  return ticket.data.key
}
