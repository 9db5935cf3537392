import { responseCodes } from './request'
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

/**
 * Storage services report success with an empty body, with the key as JSON or XML, or with the back end's envelope, which
 * may still be a refusal. Anything else, such as a captive portal's page, is a failure.
 */
export function storageAnswer(status: number, text: string): StorageAnswer {
  const mayBeStored = accepted.has(status)
  if (!text) return { stored: mayBeStored }
  if (text.startsWith('<')) {
    const answer = new DOMParser().parseFromString(text, 'application/xml')
    return {
      stored: mayBeStored && answer.documentElement.localName === 'PostResponse',
      message: answer.querySelector('Error > Message')?.textContent ?? undefined,
    }
  }
  const { code, msg, data, key } = jsonIn(text)
  return {
    stored: mayBeStored && (code === undefined ? !!key : code === responseCodes.success),
    answer: data,
    message: msg,
  }
}

function jsonIn(text: string): { code?: number; msg?: string; data?: unknown; key?: unknown } {
  try {
    return (JSON.parse(text) as object | null) ?? {}
  } catch {
    return {}
  }
}

/** The file name in a picture's URL, or a random one if it has none. */
export function fileNameOf(address: string): string {
  const last = address.split(/[?#]/)[0]!.split('/').at(-1) ?? ''
  return last.includes('.') ? last : `${randomId(6, false)}.png`
}
