import Color from 'element-plus/es/components/color-picker-panel/src/utils/color.mjs'

/** Whether the picker shows both alike: it writes and rounds a stored colour in its own way. */
export function isSameColor(one?: string | null, other?: string | null, alpha = true) {
  const written = (value?: string | null) => new Color({ enableAlpha: alpha, value }).value
  return written(one) === written(other)
}
