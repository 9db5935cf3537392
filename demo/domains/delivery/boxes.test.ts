import { expect, it } from 'vitest'
import { Platform } from '../../platform'

it.each([
  ['the platform', 'SYS', undefined, 2],
  ['an agent', 'AGENT', '1', 1],
])("a box's rider is among those to whom %s can give it again", async (_name, source, area, riders) => {
  const platform = new Platform()
  platform.sessions.set('me', { accountId: platform.records.accounts.rows.find((one) => one.source === source)!.id })
  async function read<Row>(path: string, query = {}) {
    const headers = { 'x-token': 'me', 'x-area': area }
    const { body } = await platform.answer({ method: 'GET', path, query, body: {}, headers })
    return (body as { data: { items: Row[] } }).data.items
  }
  const boxes = await read<{ deliverer?: { id: number } }>('delivery/orderBoxList')
  const bound = boxes.flatMap(({ deliverer }) => deliverer?.id || [])
  const offered = await read<{ id: number }>('delivery/deliverers', { types: 2, limit: 100 })
  expect(bound).toHaveLength(riders)
  expect(offered.map(({ id }) => id)).toEqual(expect.arrayContaining(bound))
})
