import { expect, it, vi } from 'vitest'
import { printerKinds, printScenes } from '@/devices/printing/kinds'
import { renderTicketTemplate } from '@/devices/printing/ticket'
import { dataOptions } from '@/screens/designer/printer/dataFields'
import { enTemplate, parseTemplate } from '@/screens/designer/printer/templateLines'
import { Platform } from '../../platform'
import { showOrder } from '../orders/orderRecords'
import { systemTemplate } from './ticketTemplates'

vi.mock('@/core/html', () => ({ cleanHtml: (html: string) => html }))
const { records } = new Platform()

it.each(printScenes.flatMap(({ key }) => (['ticket', 'ezt'] as const).map((kind) => [kind, key] as const)))(
  '%s for "%s" prints any order',
  async (kind, scene) => {
    for (const order of records.orders.rows.slice(-60)) {
      expect(
        await renderTicketTemplate(
          showOrder(records, order),
          systemTemplate(kind, scene),
          printerKinds[kind].columns,
          true,
        ),
      ).toContain(order.order_number.slice(0, scene === 'queue' ? 0 : 22))
    }
  },
)

it.each(printScenes.flatMap(({ key }) => (['ticket', 'ezt', 'voice'] as const).map((kind) => [kind, key] as const)))(
  'the editor knows every expression of %s for "%s"',
  (kind, scene) => {
    const fields = dataOptions(kind, scene)
    for (const line of parseTemplate(systemTemplate(kind, scene), fields, []))
      expect(enTemplate(line, fields)).toBe(line.en)
  },
)
