/** A part of a design. The client apps read these records; the designer keeps the fields that it doesn't know. */
export type DiyRecord = Record<string, unknown>

export interface DiyWidget {
  key: string
  /** On scenes, whose rules name widgets by it. */
  guid?: string
  data: DiyRecord
  layout?: DiyRecord
  /** The most widgets of this key on one page. */
  total?: number
  styles?: DiyRecord
}

export interface PageDesign {
  data: DiyWidget[]
  layout: DiyRecord
}

export interface DesignTemplate {
  name: string
  /** It is shown by its picture, or else by an icon and a line of text. */
  thumb?: string
  icon?: string
  description?: string
  layout: DiyRecord
  components: DiyWidget[]
}

export interface PaletteEntry extends DiyWidget {
  layout: DiyRecord
  name: string
  /** The key unless given. */
  icon?: string
  /** Offered only on these kinds of page, with this module, with this app. */
  type?: number[]
  mod?: string
  app?: string
}

export interface PaletteGroup {
  title: string
  type?: number[]
  components: PaletteEntry[]
}

export const isRecord = (value: unknown): value is DiyRecord =>
  !!value && typeof value === 'object' && !Array.isArray(value)

export const noMargins = { marginTop: 0, marginBottom: 0, marginLeft: 0, marginRight: 0 }
export const paddings = (top: number, bottom: number, sides: number) => ({
  paddingTop: `${top}rpx`,
  paddingBottom: `${bottom}rpx`,
  paddingLeft: `${sides}rpx`,
  paddingRight: `${sides}rpx`,
})
export const corners = (radius: number) => Array<string>(4).fill(`${radius}rpx`).join(' ')

export const defaultStyles = () => ({
  ...noMargins,
  paddingTop: 0,
  paddingBottom: 0,
  paddingLeft: 0,
  paddingRight: 0,
  background: '',
  borderRadius: corners(0),
  color: '',
})

/** Shown on every channel and model, all day. */
export const defaultVisibility = () => ({ channel: [], model: [], time: [0, 24] })

export const withDefaultStyles = <Widget extends DiyWidget>(widget: Widget): Widget => ({
  ...widget,
  styles: { ...defaultStyles(), ...widget.styles },
})

export const widgetOf = ({ key, data, layout, total, styles }: PaletteEntry): DiyWidget =>
  withDefaultStyles(structuredClone({ key, data, layout, total, styles }))

export const linkText = (type: string, title: string, path: string, data?: object) =>
  JSON.stringify({ type, title, path, data })
