import type { Order } from '@/api/OrderApi'
import { fillTemplate } from './interpreter'
import { escapeText } from '@/core/escapeText'
import { readBack } from './markup'
import { ticketLibrary } from './ticketLibrary'

/** How far apart text stands from its neighbours when it is stretched: the box itself keeps its height. */
const stretched = (size: string, height: number) =>
  `<span style="display:inline-block;${size}transform:scaleY(${height})">$1</span>`

/** Layout tags in the order in which they are replaced; on paper the last four leave their text as it is. */
const sizedTags: [RegExp, string][] = [
  [/<CB><B>(.*?)<\/B><\/CB>/g, '<div style="text-align:center;font-size:20pt">$1</div>'],
  [/<CB>(.*?)<\/CB>/g, '<div style="text-align:center;font-size:15pt">$1</div>'],
  [/<C>(.*?)<\/C>/g, '<div style="text-align:center">$1</div>'],
  [/<RIGHT>(.*?)<\/RIGHT>/g, '<div style="text-align:right">$1</div>'],
  [/<B><B>(.*?)<\/B><\/B>/g, '<span style="font-size:20pt">$1</span>'],
  [/<B>(.*?)<\/B>/g, '<span style="font-size:15pt">$1</span>'],
  [/<BOLD>(.*?)<\/BOLD>/g, '<b>$1</b>'],
]
const stretchedTags: [RegExp, string][] = [
  [/<L><L>(.*?)<\/L><\/L>/g, stretched('', 1.5)],
  [/<W><W>(.*?)<\/W><\/W>/g, stretched('font-size:130%;', 0.8)],
  [/<L>(.*?)<\/L>/g, stretched('', 1.25)],
  [/<W>(.*?)<\/W>/g, stretched('font-size:115%;', 0.85)],
]

/** A "<" that its line doesn't close is text. Read as a tag, it would swallow the lines that follow. */
const loneBracket = /<(?!(?:(?!@@@)[^<>])*>)/g

/** Fetched as soon as there is a printer, so that no new order waits for a download. */
export const ticketTools = () => Promise.all([import('@/core/html'), import('qrcode')])

/**
 * The HTML of a ticket: the order filled into the shop's template, its lines still separated by "@@@". `width` counts
 * columns; `plain` is how paper wants it, without stretched text.
 */
export async function renderTicketTemplate(order: Order, template: string, width = 32, plain = false): Promise<string> {
  let text: string
  try {
    text = fillTemplate(
      template.replace(/[\r\n]/g, '').replaceAll('$TOTAL_WIDTH', String(width)),
      order,
      ticketLibrary(plain),
    )
  } catch (error) {
    console.error('[打印模板]', error, template, order)
    throw error
  }
  // A code holds its text as it was written, before blanks are made to last.
  const codes: string[] = []
  text = text.replace(/<QR>(.*?)<\/QR>/gs, (_, code: string) =>
    code ? `<QR>${codes.push(readBack(code)) - 1}</QR>` : '',
  )
  // A full-width blank lasts anyway, and would lose one of its two columns.
  text = text
    .replace(/[^\S\u3000]/g, '&nbsp;')
    .replace(loneBracket, '&lt;')
    .replace('<CUT>', '')
    .replace('<PLUGIN>', '')
  const [{ cleanHtml }, { toDataURL }] = await ticketTools()
  const pictures = await Promise.all(
    codes.map((code) => toDataURL(code, { width: 200, margin: 1, errorCorrectionLevel: 'L' })),
  )
  text = text.replace(/<QR>(\d+)<\/QR>/g, (_, index: string) => {
    // A line would end at three "@", also here.
    const name = escapeText(codes[Number(index)]!).replaceAll('@', '＠')
    return `<div style="text-align:center"><img src="${pictures[Number(index)]}" alt="${name}" style="width:130pt;height:130pt"></div>`
  })
  for (const [tag, html] of sizedTags) text = text.replace(tag, html)
  for (const [tag, html] of stretchedTags) text = text.replace(tag, plain ? '$1' : html)
  return cleanHtml(text.replaceAll('<BR>', '<br>'))
}
