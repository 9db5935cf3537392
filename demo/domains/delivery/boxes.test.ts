import { expect, it } from 'vitest'
import { Platform } from '../../platform'

it("a box's rider is among those to whom the platform can give it again", async () => {
  const platform = new Platform()
  const { accounts, orderBoxes } = platform.records
  platform.sessions.set('platform', { accountId: accounts.rows.find(({ source }) => source === 'SYS')!.id })
  const query = { types: 2, limit: 100 }
  const { body } = await platform.answer({
    method: 'GET',
    path: 'delivery/deliverers',
    query,
    body: {},
    headers: { 'x-token': 'platform' },
  })
  const offered = (body as { data: { items: { id: number }[] } }).data.items.map(({ id }) => id)
  const riders = orderBoxes.rows.flatMap(({ deliverer_id }) => deliverer_id || [])
  expect(riders).toHaveLength(2)
  expect(offered).toEqual(expect.arrayContaining(riders))
})
