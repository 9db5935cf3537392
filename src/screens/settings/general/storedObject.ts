import { refuseAnswer } from '@/core/request'

/** A record that may come as JSON text. One that can't be read fails the load: an empty form would overwrite it. */
export function storedObject<Stored extends object>(stored: string | Stored | null | undefined): Partial<Stored> {
  if (typeof stored !== 'string') return stored ?? {}
  try {
    const parsed: unknown = JSON.parse(stored || 'null') ?? {}
    if (typeof parsed === 'object') return { ...parsed }
  } catch {
    // Refused below, like JSON that is no record.
  }
  throw refuseAnswer('已保存的设置无法解析')
}
