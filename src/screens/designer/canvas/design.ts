// The records of a poster or label design, as they are stored.
import { deepClone, randomId } from '@/core/tools'

/** Names the page wherever a widget's uuid is expected. */
export const pageUuid = '-1'

export interface Size {
  width: number
  height: number
}
export interface Box extends Size {
  left: number
  top: number
}

export interface PosterPage extends Box {
  name: string
  type: 'poster' | 'printer'
  /** The kind of poster. */
  types?: number
  uuid: string
  background: string
  opacity: number
  /** Toggles between 0 and 0.01, so that the scaled canvas paints again. */
  tag: number
  record: object
  cover?: string
  /** Brochures: 99 is the first page, 0 the last. */
  sort?: number
  group_id?: number
  /** Brochures: 0 promotion, 1 bill. */
  mode?: number
  timeRange?: [number, number] | null
  animation?: string
  bgm?: string
  /** Labels: 1 forward, 0 reverse. */
  direction?: number
}

export type PosterWidgetType = 'w-text' | 'w-image' | 'w-view' | 'w-group' | 'p-text' | 'p-image'

export interface FormatOption {
  value?: number
  label: string | null
}

/** `left` and `top` are page coordinates, inside a group too. */
export interface PosterWidget extends Box {
  uuid: string
  type: PosterWidgetType
  parent: string
  isContainer?: boolean
  name?: string
  title?: string
  icon?: string
  /** The drawn size, measured while the widget is active; the limits and handles for resizing. */
  record: Size & { minWidth: number; minHeight: number; dir: 'all' | 'horizontal' | 'vertical' | 'none' }
  opacity?: number
  borderWidth?: number
  borderColor?: string
  borderTopLeftRadius?: number
  borderTopRightRadius?: number
  borderBottomRightRadius?: number
  borderBottomLeftRadius?: number
  background?: string
  animation?: string
  link?: string
  /** What replaces the sample content when the design is shown or printed. */
  data?: string
  format?: string
  formatOptions?: FormatOption[]
  color?: string

  text?: string
  fontSize?: number
  lineHeight?: number
  lineClamp?: number
  textAlign?: 'left' | 'center' | 'right'
  fontWeight?: string
  textDecoration?: string
  fontClass?: string

  src?: string
  objectFit?: 'contain' | 'cover' | 'fill' | ''
  qrType?: string
  qrAppid?: string
  qrUser?: string
  poster?: number
  remark?: string
  qrTitle?: string
  qrDesc?: string
  qrThumb?: string
  qrMpThumb?: string

  /** Labels: seconds added to a time, and the printer's width and height factors. */
  offset?: number
  w?: number
  h?: number
}

export type NewWidget = Omit<PosterWidget, 'uuid'>
export interface CatalogueEntry extends NewWidget {
  /** The kinds of design that offer it; all without. */
  available?: number[]
  /** What a group comes with. */
  children?: NewWidget[]
}
export interface CatalogueGroup {
  title: string
  type?: number[]
  widget: CatalogueEntry[]
}

export const newUuid = () => randomId(12)

/** The widgets that an entry puts into a design: itself, then a group's children. */
export function withUuids(entry: CatalogueEntry): PosterWidget[] {
  const { children = [], available: _, ...widget } = deepClone(entry)
  const uuid = newUuid()
  return [{ ...widget, uuid }, ...children.map((child) => ({ ...child, uuid: newUuid(), parent: uuid }))]
}

export const isWidget = (element: PosterPage | PosterWidget): element is PosterWidget => element.uuid !== pageUuid

/** The drawn box. A widget that was never active has no measured size yet. */
export const boxOf = ({ left, top, width, height, record }: PosterWidget): Box => ({
  left,
  top,
  width: record.width || width || 0,
  height: record.height || height || 0,
})

export const blankPage = (page: Pick<PosterPage, 'name' | 'type' | 'types' | 'width' | 'height'>): PosterPage => ({
  ...page,
  uuid: pageUuid,
  left: 0,
  top: 0,
  background: '#fff',
  opacity: 1,
  tag: 0,
  record: {},
})
