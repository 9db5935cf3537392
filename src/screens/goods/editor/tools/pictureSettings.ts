import { fullUrl } from '@/components/globals/globals'
import { store } from '@/store'

/** Only the storage can process pictures, and only its own. */
export const isStoredPicture = (key: string | undefined): key is string => !!key && !key.includes('://')
export const isUsableWatermark = (key: string) => isStoredPicture(key) && key.includes('.png')

/** The address at which the storage gives a picture compressed and watermarked by the saved settings. */
export function processedPictureUrl(key: string) {
  const { w, h, q, watermark } = store.state.merchant.crawlerZip
  return fullUrl(key, true, w, h, q, [{ type: 'image', content: watermark, fill: 1, size: 20 }])
}
