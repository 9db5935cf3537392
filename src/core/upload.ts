import { randomId } from './tools'

/** Where the storage service takes a file: the address, the fields that go first, and the key that the file will have. */
export interface UploadTicket { url: string; key: string; data: Record<string, string> }

const accepted = new Set([200, 201, 204, 303])

/**
 * Sends a file straight to the storage service and resolves with its key. The services answer differently: nothing,
 * an envelope that may refuse after all, or an error as XML.
 */
export function uploadFile(file: Blob, name: string, { url, key, data }: UploadTicket, progress: (percent: number) => void = () => {}): Promise<string> {
  const form = new FormData()
  // The signature covers the fields, so they come before the file.
  for (const [field, value] of Object.entries(data)) form.append(field, value)
  form.append('file', file, name)

  return new Promise((resolve, reject) => {
    const sending = new XMLHttpRequest()
    sending.open('POST', url)
    sending.upload.onprogress = ({ loaded, total }) => progress(total ? Math.round((loaded / total) * 100) : 0)
    sending.onerror = () => reject(new Error('网络异常，上传失败'))
    sending.onload = () => {
      const refusal = accepted.has(sending.status) ? refusalIn(sending.responseText) : xmlMessage(sending.responseText) || `上传失败（${sending.status}）`
      if (refusal) reject(new Error(refusal))
      else resolve(key)
    }
    sending.send(form)
  })
}

function refusalIn(answer: string): string | undefined {
  if (!answer.startsWith('{')) return
  try {
    const { code, msg } = JSON.parse(answer) as { code?: number; msg?: string }
    return code !== undefined && code !== 20000 ? msg || '上传失败' : undefined
  } catch {
    return undefined
  }
}

const xmlMessage = (answer: string) => /<Message>([^<]+)<\/Message>/.exec(answer)?.[1]

/** A name for a picture fetched from an address: its own, or a drawn one when it has none. */
export function fileNameOf(address: string): string {
  const last = address.split(/[?#]/)[0]!.split('/').at(-1) ?? ''
  return last.includes('.') ? last : `${randomId(6, false)}.png`
}
