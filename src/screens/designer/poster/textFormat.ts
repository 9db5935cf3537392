/*
 * Turns a widget's sample text into what its format makes of it, a ranking phrase, a duration or a
 * time, and falls back to the text itself.
 */
import { parseTime } from '@/core/time'
import type { FormatOption, PosterWidget } from '../canvas/design'
import { formatSeconds, isTimeFormat } from '../canvas/timeFormats'

function rankedText(text: string, measure: number, options: FormatOption[]) {
  // The first limit that the measure exceeds wins, so options must run from high to low: with
  // limits 100 and 10, a measure of 50 takes the second. A measure equal to a limit does not pass
  // it, and one that is not a number ends at the last option.
  const option = options.find(({ value }) => measure > Number(value)) ?? options.at(-1)
  // The replacement is a function so that signs such as "$&" in the text are inserted literally.
  return option ? (option.label ?? '').replace('data', () => text) : text
}

/** A text widget's sample value as the client app would show it. What is no time stays as it is. */
export function textFormat(widget: Pick<PosterWidget, 'text' | 'format' | 'formatOptions'>): string {
  const text = String(widget.text ?? '')
  const { format, formatOptions } = widget
  if (!text || !format) return text
  if (format === 'rank') return rankedText(text, Number.parseFloat(text), formatOptions ?? [])
  // Here the text's length is measured, not its numeric value.
  if (format === 'rank-s') return rankedText(text, text.length, formatOptions ?? [])
  if (format === 'duration' || format === 'days') {
    const seconds = Number.parseInt(text, 10)
    return Number.isNaN(seconds) ? text : formatSeconds(seconds, format)
  }
  return (isTimeFormat(format) && parseTime(text, format, true)) || text
}
