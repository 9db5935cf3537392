import type { PosterWidget } from '../canvas/design'
import { formatSeconds, isTimeFormat } from '../canvas/timeFormats'

const wholeNumber = (value: unknown) => Number.parseInt(String(value), 10) || 0

/** What a text widget shows on the canvas. The `text` of a time is a sample in Unix seconds. */
export const textFormat = ({ text, format, offset }: Pick<PosterWidget, 'text' | 'format' | 'offset'>) =>
  text && isTimeFormat(format) ? formatSeconds(wholeNumber(text) + wholeNumber(offset), format!) : text
