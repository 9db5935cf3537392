import type { Order } from '@/api/OrderApi'
import type { LocalPrinter } from '@/store/merchant'
import { printerKinds } from './kinds'
import { choosePrinter, type PrintService } from './printService'
import { renderTicketTemplate } from './ticket'

/** Fonts of the computers that print, narrow letters half as wide as Chinese characters. */
const pageStyle = `<style>body{word-break:break-all;font-family:'仿宋_GB2312','FangSong_GB2312','FangSong',STFangsong,serif}</style>`

/**
 * The lines of a template as one continuous ticket: each begins a line of its own, and one that came out empty, also
 * inside its layout tags, takes no room.
 */
export function joinLines(html: string): string {
  return html
    .split(/@{3,}/)
    .filter((line) => line.replace(/<\/?(?:span|div|b)\b[^>]*>/g, ''))
    .reduce(
      (ticket, line) =>
        ticket + (!ticket || /(<br>|<\/div>)$/.test(ticket) || line.startsWith('<div') ? '' : '<br>') + line,
      '',
    )
}

/** Prints the order as a receipt, one page a copy. */
export async function printReceipt(
  service: PrintService,
  printer: LocalPrinter,
  kind: 'ticket' | 'ezt',
  order: Order,
  template: string,
  task: string,
): Promise<void> {
  const { paper, columns } = printerKinds[kind]
  const ticket = joinLines(await renderTicketTemplate(order, template, columns, true))
  if (!ticket) throw new Error('The ticket is empty')
  // From here on nothing may be waited for: the service keeps one task at a time.
  service.PRINT_INIT(task)
  choosePrinter(service, printer)
  service.SET_PRINT_PAGESIZE(3, paper * 10)
  for (let copy = 0; copy < (printer.times || 1); copy++) {
    service.NEWPAGEA()
    service.SET_PRINT_STYLE('FontName', '仿宋_GB2312')
    service.ADD_PRINT_HTM(0, '1mm', '100%', 'BottomMargin:5mm', `${pageStyle}${ticket}<br><br>`)
  }
  if (service.PRINT() === false) throw new Error('The print service refused the task')
}
