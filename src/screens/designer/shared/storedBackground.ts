import { watch, type Ref } from 'vue'
import { fullUrl } from '@/components/globals/globals'
import { formatPicture, normalizeGradient, parsePicture } from '@/core/background'
import { sysConfig } from '@/store/globalState'
import type { DiyRecord } from './diyPage'

/** A background as the client apps read it. A picture whose address isn't known yet stays as stored. */
export function normalizeBackground(stored: unknown): string {
  const text = String(stored ?? '')
  const picture = parsePicture(text)
  if (picture === undefined) return normalizeGradient(text)
  const address = fullUrl(picture)
  return address ? formatPicture(address) : text
}

/** Writes each record's background anew when it is opened, and again once the storage's address has been read. */
export function useStoredBackground(form: Ref<DiyRecord>, write: (background: string) => void) {
  watch([form, () => !!sysConfig.value.storage], () => write(normalizeBackground(form.value.background)), {
    immediate: true,
  })
}
