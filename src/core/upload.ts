import { responseCodes } from './request'
import { randomId } from './tools'

/** The address that takes the file, and the signed fields that travel with it; `key` is where it will lie. */
export interface UploadTicket {
  url: string
  data: { key: string } & Record<string, string>
}

/**
 * Sends a file straight to the storage service. Resolves with the data of the back end's envelope, where the storage hands one
 * on; rejects with a message for the user.
 */
export function uploadFile<Answer = unknown>(
  file: Blob,
  name: string,
  { url, data }: UploadTicket,
  progress: (percent: number) => void = () => {},
): Promise<Answer | undefined> {
  const form = new FormData()
  // The signature covers the fields, so they come before the file.
  for (const [field, value] of Object.entries(data)) form.append(field, value)
  form.append('file', file, name)

  return new Promise((resolve, reject) => {
    const sending = new XMLHttpRequest()
    sending.open('POST', url)
    sending.upload.onprogress = ({ loaded, total }) => progress(total ? Math.round((loaded / total) * 100) : 0)
    sending.onerror = () => reject(new Error('网络异常，请重试'))
    sending.onload = () => {
      const { stored, answer, message } = storageAnswer(sending.status, sending.responseText.trim())
      if (stored) resolve(answer as Answer | undefined)
      else reject(new Error(message || 'Error'))
    }
    sending.send(form)
  })
}

interface StorageAnswer {
  stored: boolean
  answer?: unknown
  message?: string
}
const accepted = new Set([200, 201, 204, 303])

/**
 * Services say it differently that they took a file: with nothing, with its key as JSON or XML, or with the envelope of the back
 * end, which may refuse after all. Anything else, such as the page of a network that wants a sign-in first, is a failure.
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

/** A name for a picture fetched from an address: its own, or a drawn one when it has none. */
export function fileNameOf(address: string): string {
  const last = address.split(/[?#]/)[0]!.split('/').at(-1) ?? ''
  return last.includes('.') ? last : `${randomId(6, false)}.png`
}
