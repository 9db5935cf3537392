import { readJson } from './storedJson'
import { randomId } from './tools'

/** The upload URL and its signed form fields; `key` is the file's future storage key. */
export interface UploadTicket {
  url: string
  data: { key: string } & Record<string, string>
}

/** After this time without progress, or without the storage's answer, an upload has failed. */
const stallLimit = 60_000

/**
 * Uploads a file directly to the storage service. Resolves with the data of the back end's envelope, if the storage
 * returns one; rejects with a message for the user.
 */
export function uploadFile<Answer = unknown>(
  file: Blob,
  name: string,
  { url, data }: UploadTicket,
  { progress, signal }: { progress?: (percent: number) => void; signal?: AbortSignal } = {},
): Promise<Answer | undefined> {
  const form = new FormData()
  // The signature covers the fields, so they come before the file.
  for (const [field, value] of Object.entries(data)) form.append(field, value)
  form.append('file', file, name)

  return new Promise((resolve, reject) => {
    const xhr = new XMLHttpRequest()
    xhr.open('POST', url)
    let stalled: ReturnType<typeof setTimeout> | undefined
    function awaitProgress() {
      clearTimeout(stalled)
      stalled = setTimeout(() => {
        reject(new Error('上传长时间没有进展，请检查网络后重试'))
        xhr.abort()
      }, stallLimit)
    }
    xhr.upload.onprogress = ({ loaded, total }) => {
      awaitProgress()
      progress?.(total ? Math.round((loaded / total) * 100) : 0)
    }
    xhr.onloadend = () => clearTimeout(stalled)
    xhr.onabort = () => reject(new Error('上传已取消'))
    signal?.addEventListener('abort', () => xhr.abort())
    xhr.onerror = () => reject(new Error('网络异常，请重试'))
    xhr.onload = () => {
      const { stored, answer, message } = storageAnswer(xhr.status, xhr.responseText.trim())
      if (stored) resolve(answer as Answer | undefined)
      else reject(new Error(message || 'Error'))
    }
    awaitProgress()
    xhr.send(form)
  })
}

interface StorageAnswer {
  stored: boolean
  answer?: unknown
  message?: string
}
const accepted = new Set([200, 201, 204, 303])

/** From it on, the back end's own codes are refusals. A storage service may name its own success 0 or 200. */
const lowestRefusal = 40000

/**
 * The status tells whether the storage has the file, whatever it says: services answer "OK", the key or nothing at all. Only
 * a refusal, or a page that isn't the storage's, such as that of a network one has to sign in to, is a failure anyway.
 */
export function storageAnswer(status: number, text: string): StorageAnswer {
  const mayBeStored = accepted.has(status)
  if (text.startsWith('<')) {
    const answer = new DOMParser().parseFromString(text, 'application/xml')
    const isPage = /<(!doctype html|html|head|body|script)\b/i.test(text)
    return {
      stored: mayBeStored && !isPage && answer.documentElement.localName !== 'Error',
      message: answer.querySelector('Error > Message')?.textContent ?? undefined,
    }
  }
  const { code, msg, data } = readJson<{ code?: number; msg?: string; data?: unknown }>(() => text, {})
  return { stored: mayBeStored && !(Number(code) >= lowestRefusal), answer: data, message: msg }
}

/** The file name in a picture's URL, or a random one if it has none. */
export function fileNameOf(address: string): string {
  const last = address.split(/[?#]/)[0]!.split('/').at(-1) ?? ''
  return last.includes('.') ? last : `${randomId(6, false)}.png`
}
