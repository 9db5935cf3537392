/** The storage service, as the system configuration names it. */
export interface StorageService {
  id: number
  url: string
  bucket?: string
}

export interface Watermark {
  /** "image" for a picture, anything else for text. */
  type?: string
  /** The picture's key, or the text. */
  content?: string
  /** A small icon before the text. */
  image?: string
  /** A picture's percent of the base picture, or the font size. */
  size?: number
  /** Six hexadecimal digits. */
  color?: string
  /** Over the whole picture instead of one corner. */
  fill?: boolean | number
  y?: number
}

export interface PictureSize {
  width: number
  height: number
  quality: number
}

const kinds = { oss: 0, kodo: 1, proxied: 3, cos: 4 }
const usualFontSize = 24
const longestText = 61

/** Tells a storage key from a path or URL, which is used unchanged. */
export const isStorageKey = (key: string) => !/^(\/|http|wxfile)/.test(key) && /[.$]/.test(key)

/** Whether an address leads into the storage service. */
export function isStoredFile(address: string, storage?: StorageService): boolean {
  if (!storage?.url || !URL.canParse(address, location.href)) return false
  const base = storage.id === kinds.proxied ? `https://${storage.url}` : storage.url
  const place = new URL(base.replace(/\/*$/, '/'), location.href)
  const file = new URL(address, location.href)
  return /^https?:$/.test(file.protocol) && file.host === place.host && file.pathname.startsWith(place.pathname)
}

/** The URL of a stored file as it is. */
export const fileAddress = (key: string, storage: StorageService) =>
  isStorageKey(key) ? storedFileUrl(key, storage) : key

export function base64Url(text: string): string {
  const bytes = new TextEncoder().encode(text)
  return btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replace(/=+$/, '')
}

/** Shortens a watermark text to the storage service's limit in UTF-8 bytes. */
export function cutText(text: string): string {
  const encoder = new TextEncoder()
  if (encoder.encode(text).length <= longestText) return text
  let cut = ''
  let length = 0
  for (const character of text) {
    length += encoder.encode(character).length
    if (length > longestText) break
    cut += character
  }
  return `${cut}...`
}

const isForeignPicture = (key: string) => /^(\/|http)/.test(key)
const present = (watermarks: readonly Watermark[]) =>
  watermarks.filter(({ content }) => content) as (Watermark & { content: string })[]

function ossWatermarks(watermarks: readonly Watermark[], { width, height }: PictureSize): string {
  let offset = 20
  let chain = ''
  for (const { type, content, image, size, color, fill, y } of present(watermarks)) {
    if (type === 'image') {
      if (isForeignPicture(content)) continue
      chain += `/watermark,image_${base64Url(`${content}?x-oss-process=image/resize,P_${size || 10}`)}${fill ? `,t_60,x_${width * 0.1},y_${height * 0.1}` : ',g_se,x_20,y_20'}`
      continue
    }
    const fontSize = size || usualFontSize
    if (image)
      chain += `/watermark,image_${base64Url(`${image}?x-oss-process=image/resize,h_${fontSize}`)},g_sw,x_18,y_${offset - 2}`
    chain += `/watermark,text_${base64Url(cutText(content))},type_d3F5LW1pY3JvaGVp,size_${fontSize}${color ? `,color_${color}` : ',color_ffffff,shadow_100'}`
    if (fill) {
      chain += ',fill_1,rotate_330,t_30,x_20,y_50'
      continue
    }
    offset += y || 0
    chain += `,g_sw,x_${image ? fontSize + 26 : 20},y_${offset}`
    offset += fontSize + (y || 6)
  }
  return chain
}

function kodoWatermarks(watermarks: readonly Watermark[], { width, height }: PictureSize, bucket: string): string {
  let offset = 10
  let pending = ''
  let chain = ''
  for (const { type, content, size, color, fill, y } of present(watermarks)) {
    if (type === 'image') {
      if (isForeignPicture(content)) continue
      pending += `/image/${base64Url(`kodo://${bucket}/${content}`)}/ws/${size ? size / 100 : 0.1}`
      pending += fill
        ? `/wst/1/dissolve/60/gravity/SouthEast/dx/${width * 0.1}/dy/${height * 0.1}`
        : '/gravity/SouthEast/dx/20/dy/20'
      continue
    }
    const fontSize = size || usualFontSize
    offset += (y || 0) / 10
    pending += `/text/${base64Url(content)}/font/U291cmNlIEhhbiBTYW5zIFND/fontstyle/${fontSize < 24 ? 'bWVkaXVt' : 'Ym9sZA'}/fontsize/${fontSize * 20}`
    pending += `/fill/${color ? base64Url(`#${color}`) : 'I0ZGRkZGRg'}`
    if (fill) {
      chain += `|watermark/4${pending}/dissolve/30/rotate/-30/uw/180/uh/180/ignore-error/1`
      pending = ''
      continue
    }
    offset += y || 0
    pending += `/gravity/SouthWest/dx/20/dy/${offset}`
    offset += fontSize + (y || 6)
  }
  return pending ? `${chain}|watermark/3${pending}/ignore-error/1` : chain
}

function cosWatermarks(watermarks: readonly Watermark[], { width, height }: PictureSize): string {
  let offset = 20
  let chain = ''
  for (const { type, content, size, color, fill, y } of present(watermarks)) {
    if (type === 'image') {
      if (isForeignPicture(content)) continue
      chain += `|watermark/1/image_key/${base64Url(content)}${fill ? `/dx/${width * 0.1}/dy/${height * 0.1}/blogo/1/dissolve/60` : '/gravity/southeast/dx/20/dy/20'}`
      continue
    }
    const fontSize = size || usualFontSize
    offset += y || 0
    chain += `|watermark/2/text/${base64Url(content)}/fontsize/${fontSize}/fill/${color ? base64Url(`#${color}`) : 'I0ZGRkZGRg'}`
    if (fill) {
      chain += '/dissolve/30/dx/20/dy/50/batch/1/degree/330'
      continue
    }
    offset += y || 0
    chain += `/gravity/southwest/dx/20/dy/${offset}`
    offset += fontSize + (y || 6)
  }
  return chain
}

const resizeBy = (width: number, height: number) =>
  width > height ? `h_${height}` : width < height ? `w_${width}` : `s_${width}`

/** The URL of a stored file. `picture` adds resizing and watermarks, except for GIFs. */
export function storedFileUrl(
  key: string,
  { id, url, bucket = '' }: StorageService,
  picture?: PictureSize,
  watermarks: readonly Watermark[] = [],
  ossDomain = '',
): string {
  const base = `${url}/`
  const resized = picture && !key.includes('.gif') ? picture : undefined
  if (id === kinds.proxied) {
    const box = resized ? `p/${resized.width}x${resized.height},fit,q${resized.quality}/` : ''
    return `https://${base}${box}${key.startsWith(bucket) ? '' : `${bucket}/`}${key}`
  }
  if (!resized) return base + key
  const { width, height, quality } = resized
  switch (id) {
    case kinds.oss: {
      const foreign =
        ossDomain && url.includes(ossDomain)
          ? ''
          : `&image_process=resize,${resizeBy(width, height)}/quality,q_${quality}`
      return `${base}${key}?x-oss-process=image/interlace,1/resize,m_lfit,w_${width},h_${height}/quality,q_${quality}${ossWatermarks(watermarks, resized)}${foreign}`
    }
    case kinds.kodo:
      return `${base}${key}?imageView2/2/w/${width}/h/${height}/q/${quality}${kodoWatermarks(watermarks, resized, bucket)}`
    case kinds.cos:
      return `${base}${key}?imageMogr2/thumbnail/${width}x${height}>/quality/${quality}${cosWatermarks(watermarks, resized)}`
    default:
      return base + key
  }
}
