import { tokenOf, type LineFormat } from '@/components/editor/templateLine'
import { escapeText, unescapeText } from '@/core/escapeText'
import type { PrintDataOption } from './dataFields'

export interface QrPreset {
  label: string
  /** A whole code line. */
  value: string
}

export type LineFlags = Omit<LineFormat, 'index'>
export interface PrintTemplateLine extends LineFlags {
  /** What the editor holds: text and chips; for a code line, a preset's value or the code's content. */
  de: string
  /** The line as it is saved. It changes only when the line is edited. */
  en: string
  type?: 'qr'
}

export const lineSeparator = '@@@'

export const emptyLine = (): PrintTemplateLine => ({
  de: '',
  en: '',
  align: 'left',
  big: 0,
  len: 0,
  width: 0,
  bold: false,
})

export const joinTemplate = (lines: PrintTemplateLine[]) => lines.map(({ en }) => en).join(lineSeparator)

/** Brings the conditions of older templates up to date. */
export const upgradeTemplate = (text: string) =>
  text
    .replaceAll('.DeliveryMethod 3 -', '.Types 2 -')
    .replaceAll(
      '{{- if eq .Types 2 -}}{{ .PickUpMobile }}{{- else -}}{{ .Mobile }}{{- end -}}',
      '{{- if .PickUpMobile -}}{{ .PickUpMobile }}{{- else -}}{{ .Mobile }}{{- end -}}',
    )
    .replace(/[\r\n]/g, '')

/** Puts a text into tags, which are named outermost first: "CB B". */
const inTags = (tags: string, text: string) =>
  tags.split(' ').reduceRight((inner, tag) => `<${tag}>${inner}</${tag}>`, text)
const element = (tags: string) => new RegExp(inTags(tags, '(.*?)'), 'g')

/** A later entry overrules an earlier one. */
const flagsByTags: [string, Partial<LineFlags>][] = [
  ['BOLD', { bold: true }],
  ['B', { big: 1 }],
  ['L', { len: 1 }],
  ['W', { width: 1 }],
  ['B B', { big: 2 }],
  ['L L', { len: 2 }],
  ['W W', { width: 2 }],
  ['RIGHT', { align: 'right' }],
  ['C', { align: 'center' }],
  ['CB', { big: 1, align: 'center' }],
  ['CB B', { big: 2, align: 'center' }],
]
const layoutTags = ['CB B', 'B B', 'L L', 'W W', 'CB', 'C', 'RIGHT', 'B', 'L', 'W', 'BOLD']

/** Matches a field's expression, with its parameter as the first group. Older templates lack some last braces. */
const expressionOf = ({ value }: PrintDataOption) =>
  new RegExp(
    value
      .split('$data')
      .map((part) => part.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&'))
      .join('([^}]*?)') + '?',
    'g',
  )

/** A full-width blank stays: as a plain one it would lose a column. */
const asEditorText = (text: string) => escapeText(text.replace(/\{\{.*?\}\}/g, '')).replace(/[^\S\u3000]/g, '&nbsp;')

/** The editor's content for a text: the fields as chips, without the expressions that no field describes. */
function decodeText(text: string, fields: PrintDataOption[]): string {
  for (const field of fields) {
    const found = [...text.matchAll(expressionOf(field))].find(({ index }) => !isInsideExpression(text, index))
    if (!found) continue
    return (
      decodeText(text.slice(0, found.index), fields) +
      tokenOf({ ...field, default: found[1] }, escapeText) +
      decodeText(text.slice(found.index + found[0].length), fields)
    )
  }
  return asEditorText(text)
}

/** The line break that a function gets as an argument is none of the line's own. */
function isInsideExpression(text: string, index: number) {
  const before = text.slice(0, index)
  return before.lastIndexOf('{{') > before.lastIndexOf('}}')
}

function parseLine(en: string, fields: PrintDataOption[], presets: QrPreset[]): PrintTemplateLine {
  const line = { ...emptyLine(), en }
  if (element('QR').test(en))
    return { ...line, type: 'qr', de: presets.some(({ value }) => value === en) ? en : withoutQrTags(en) }
  if (element('BC128_C').test(en)) return { ...line, type: 'qr', de: en }

  for (const [tags, flags] of flagsByTags) if (element(tags).test(en)) Object.assign(line, flags)
  return { ...line, de: decodeText(withoutLayout(en), fields) }
}

const withoutLayout = (en: string) => layoutTags.reduce((rest, tags) => rest.replace(element(tags), '$1'), en)
const withoutQrTags = (text: string) => text.replace('<QR>', '').replace('</QR>', '')

export const parseTemplate = (text: string, fields: PrintDataOption[], presets: QrPreset[]) =>
  text.split(lineSeparator).map((segment) => parseLine(segment, fields, presets))

const markup = /<(?:[^>"]|"[^"]*")*>/g
const chip = /(<strong\b(?:[^>"]|"[^"]*")*>.*?<\/strong>)/

const textOf = (html: string) =>
  unescapeText(
    html
      .replace(markup, '')
      .replace(/&nbsp;|\u00a0/g, ' ')
      .replaceAll('&ldquo;', '“')
      .replaceAll('&rdquo;', '”'),
  )
const attributeOf = (html: string, name: string) => {
  const [, value = ''] = new RegExp(`\\s${name}="([^"]*)"`).exec(html) ?? []
  return unescapeText(value.replaceAll('&nbsp;', ' '))
}

/** The template text of an editor's content, without the layout tags. */
export function encodeContent(html: string, fields: PrintDataOption[]): string {
  const used = new Set<PrintDataOption>()
  const parts = html.split(chip).map((part, index) => {
    const field = index % 2 ? fields.find(({ label }) => `[${label}]` === textOf(part)) : undefined
    if (!field) return textOf(part)
    used.add(field)
    const parameter = attributeOf(part, 'data-type') === field.data ? attributeOf(part, 'data-value') : ''
    return field.value.replaceAll('$data', () => parameter)
  })
  return fields
    .filter((field) => used.has(field))
    .reduce((line, { encode }) => encode?.replace('$content', () => line) ?? line, parts.join(''))
    .replaceAll('$data', '')
}

/** The tags of a line, outermost first. */
function tagsOf({ align, big, len, width, bold }: LineFlags): string[] {
  const sizes = align === 'center' ? ['C', 'CB', 'CB B'] : ['', 'B', 'B B']
  return [
    align === 'right' && 'RIGHT',
    sizes[big],
    ['', 'W', 'W W'][width],
    ['', 'L', 'L L'][len],
    bold && 'BOLD',
  ].filter((tags): tags is string => Boolean(tags))
}

/** The text that an edited line is saved as. */
export function enTemplate(line: PrintTemplateLine, fields: PrintDataOption[]): string {
  if (line.type === 'qr') return /<QR>|<BC128_C>/.test(line.de) ? line.de : inTags('QR', line.de)
  return tagsOf(line).reduceRight((text, tags) => inTags(tags, text), encodeContent(line.de, fields))
}

/** The line in its present format. Its text stays as it is stored: the editor doesn't show every expression in it. */
export const reformatted = (line: PrintTemplateLine) =>
  tagsOf(line).reduceRight((text, tags) => inTags(tags, text), withoutLayout(line.en))

/** One missing value keeps such a line, with its other values, from being printed. */
export const hidesOtherValues = ({ en, type }: PrintTemplateLine) =>
  !type && en.startsWith('{{- if') && en.split('{{ ').length > 2

export const hasVisibleText = (html: string) => textOf(html).trim() !== ''

const noSample = '无演示数据'

/** HTML for a row of the preview that came out without text. */
export function previewLineFallback(line: PrintTemplateLine, presets: QrPreset[]): string {
  if (line.type !== 'qr') return hasVisibleText(line.de) ? line.de : noSample
  return escapeText(presets.find(({ value }) => value === line.de)?.label ?? (withoutQrTags(line.de) || '二维码'))
}

/** Gives the fallback the size that the print engine gives the line. */
export function previewLineFallbackStyle({ big, len, width, bold }: LineFlags) {
  const wider = [1, 1.15, 1.3][width] ?? 1
  const points = [0, 15, 20][big]
  const height = ([1, 0.85, 0.8][width] ?? 1) * ([1, 1.25, 1.5][len] ?? 1)
  return {
    fontWeight: bold ? 'bold' : undefined,
    fontSize: points ? `${points * wider}pt` : width ? `${Math.round(100 * wider)}%` : undefined,
    transform: `scaleY(${height})`,
  }
}
