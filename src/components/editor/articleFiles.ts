import { environment } from '@/core/environment'
import type { StorageService } from '@/core/storedFile'
import { store } from '@/store'
import { sysConfig } from '@/store/globalState'

export interface ArticlePicture {
  width: number
  quality: number
}

const asIs = /^(\/|http)/

/** The address of a file inside an article: only its width is limited, because a text's pictures are as tall as they like. */
export function articleFileUrl(
  key: string,
  { id, url, bucket = '' }: StorageService,
  picture?: ArticlePicture,
  ossDomain = '',
): string {
  const resized = picture && !key.includes('.gif') ? picture : undefined
  const { width = 0, quality = 0 } = resized ?? {}
  if (id === 3)
    return `https://${url}/${resized ? `p/${width}x,fit,q${quality}/` : ''}${key.includes(bucket) ? '' : `${bucket}/`}${key}`
  const file = `${url}/${key}`
  if (!resized) return file
  switch (id) {
    case 0: {
      const foreign =
        ossDomain && url.includes(ossDomain) ? '' : `&image_process=resize,w_${width}/quality,q_${quality}`
      return `${file}?x-oss-process=image/interlace,1/resize,m_lfit,w_${width}/quality,q_${quality}${foreign}`
    }
    case 1:
      return `${file}?imageView2/2/w/${width}/q/${quality}`
    case 4:
      return `${file}?imageMogr2/thumbnail/${width}x5000>/quality/${quality}`
    default:
      return file
  }
}

/** Empty until the system configuration is there; it is asked for then. */
export function fullUrlArticle(key: string | null | undefined, process = true, width = 800, quality = 100): string {
  if (!key || asIs.test(key)) return key ?? ''
  const { storage } = sysConfig.value
  if (storage) return articleFileUrl(key, storage, process ? { width, quality } : undefined, environment.ossDomain)
  store.dispatch('config/getSysConfig').catch(() => {})
  return ''
}
