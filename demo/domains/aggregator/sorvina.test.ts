import { expect, it } from 'vitest'
import { Platform } from '../../platform'

const platform = new Platform()
const { accounts } = platform.records
platform.sessions.set('platform', { accountId: accounts.rows.find(({ source }) => source === 'SYS')!.id })
const agent = accounts.rows.find(({ source }) => source === 'AGENT')!
platform.sessions.set('agent', { accountId: agent.id })

async function ask(as: string, request: string, input: object = {}, area = 0) {
  const [method = '', path = ''] = request.split(' ')
  const headers = { 'x-token': as, 'x-area': String(area) }
  const { body } = await platform.answer({ method, path, query: { ...input }, body: { ...input }, headers })
  return body as { code: number; data: { items: { num: number }[]; item: { pull_rake: { rake_fix: number } } } }
}
const standardOf = async (as: string, area?: number) =>
  (await ask(as, 'GET config/pullRakeConfig', {}, area)).data.item.pull_rake.rake_fix

it("an agent's standard commission is his area's, and begins with the platform's", async () => {
  const save = (as: string, rake_fix: number) =>
    ask(as, 'PUT merchant/pullRakeList', { keys: [], select: 1, is_default: 1, pull_rake: { rake_fix } })
  await save('platform', 2)
  expect(await standardOf('agent', agent.area_ids[0])).toBe(2)
  await save('agent', 5)
  expect([await standardOf('platform'), await standardOf('agent', agent.area_ids[0])]).toEqual([2, 5])
})

it('a bill counts the orders that its app brought, or that its carrier took', async () => {
  const { orders, appTypes } = platform.records
  const count = async (app_id?: number) =>
    (await ask('platform', 'GET order/orderStatistics', { app_id, limit: 1000 })).data.items.reduce(
      (sum, { num }) => sum + num,
      0,
    )
  const [byApp, byCarrier] = [0, 1].map((kind) => appTypes.rows.filter(({ types }) => types === kind))
  const together = async (apps = byApp!) => (await Promise.all(apps.map(({ id }) => count(id)))).reduce((a, b) => a + b)
  const [all, brought, carried] = [await count(), await together(), await together(byCarrier)]
  const fromOutside = orders.rows.filter(({ channel, delivery_method }) => channel > 100 && delivery_method === 4)
  expect(brought).toBeGreaterThan(0)
  expect(brought).toBeLessThanOrEqual(fromOutside.length)
  expect(carried).toBeGreaterThan(0)
  expect(carried).toBeLessThanOrEqual(all)
})
