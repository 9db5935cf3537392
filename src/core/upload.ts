import { responseCodes } from './request'
import { randomId } from './tools'

/** The address that takes the file, and the signed fields that travel with it; `key` is where it will lie. */
export interface UploadTicket { url: string; data: { key: string } & Record<string, string> }

const accepted = new Set([200, 201, 204, 303])

/**
 * Sends a file straight to the storage service. The services answer differently: with nothing, with an envelope that may
 * refuse after all, or with an error as XML. Resolves with the envelope's data, if there is any.
 */
export function uploadFile<Answer = unknown>(file: Blob, name: string, { url, data }: UploadTicket, progress: (percent: number) => void = () => {}): Promise<Answer | undefined> {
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
      const answer = envelopeIn(sending.responseText)
      const refused = !accepted.has(sending.status) || (answer?.code !== undefined && answer.code !== responseCodes.success)
      if (refused) reject(new Error(/<Message>([^<]+)<\/Message>/.exec(sending.responseText)?.[1] || answer?.msg || 'Error'))
      else resolve(answer?.data as Answer | undefined)
    }
    sending.send(form)
  })
}

function envelopeIn(text: string): { code?: number; msg?: string; data?: unknown } | undefined {
  try {
    return (JSON.parse(text) as object | null) ?? undefined
  } catch {
    return undefined
  }
}

/** A name for a picture fetched from an address: its own, or a drawn one when it has none. */
export function fileNameOf(address: string): string {
  const last = address.split(/[?#]/)[0]!.split('/').at(-1) ?? ''
  return last.includes('.') ? last : `${randomId(6, false)}.png`
}
