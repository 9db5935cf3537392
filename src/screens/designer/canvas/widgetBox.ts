import { onMounted, onUpdated, useTemplateRef, watch, type CSSProperties } from 'vue'
import type { PosterPage, PosterWidget } from './design'
import { poster } from './posterStore'

/** What the canvas gives a widget's component: its record itself, and the page or group that holds it. */
export interface WidgetProps {
  params: PosterWidget
  parent: PosterPage | PosterWidget
}

export const px = (length = 0) => `${length}px`

export const placeStyle = ({ params, parent }: WidgetProps): CSSProperties => ({
  position: 'absolute',
  left: px(params.left - parent.left),
  top: px(params.top - parent.top),
  opacity: params.opacity,
})

export const sizeStyle = ({ width, height }: PosterWidget) => ({ width: px(width), height: px(height) })

export const borderStyle = (widget: PosterWidget): CSSProperties => ({
  boxSizing: 'border-box',
  border: `${px(widget.borderWidth)} solid ${widget.borderColor || ''}`,
  borderRadius: [
    widget.borderTopLeftRadius,
    widget.borderTopRightRadius,
    widget.borderBottomRightRadius,
    widget.borderBottomLeftRadius,
  ]
    .map((radius) => px(radius ?? 0))
    .join(' '),
})

/** Keeps `record` at the drawn size of the element with `ref="box"`, while the widget is the active one. */
export function useMeasuredBox(props: WidgetProps, minimums?: () => { minWidth: number; minHeight: number }) {
  const box = useTemplateRef<HTMLElement>('box')
  const isActive = () => poster.dActiveElement === props.params

  function updateRecord() {
    // A drag changes no size, and measuring would force a layout at every move.
    if (!isActive() || !box.value || poster.dMoving) return
    Object.assign(props.params.record, { width: box.value.offsetWidth, height: box.value.offsetHeight }, minimums?.())
  }
  onMounted(updateRecord)
  onUpdated(updateRecord)
  watch(isActive, updateRecord, { flush: 'post' })
}
