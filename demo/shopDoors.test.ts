import { expect, it } from 'vitest'
import { Platform } from './platform'

const platform = new Platform()
platform.sessions.set('agent', { accountId: 2 })
platform.sessions.set('owner', { accountId: 3 })

interface Question {
  shop?: number
  [field: string]: unknown
}
async function ask(request: string, { shop, ...input }: Question = {}, who: object = { 'x-token': 'owner' }) {
  const [method = '', path = ''] = request.split(' ')
  const headers = { ...who, ...(shop && { 'merchant-id': String(shop) }) }
  const { body } = await platform.answer({ method, path, query: input, body: input, headers })
  return body as { code: number; data?: { total: number } }
}

const categoryElsewhere = platform.records.goodsTypes.rows.find((one) => one.merchant_id === 7)!.id
const announcement = platform.records.merchantInforms.add({
  ...platform.records.merchantInforms.get(1),
  id: 0,
  merchant_id: 7,
}).id
const folder = platform.records.articleGroups.add({ title: '空文件夹', merchant_id: 7 }).id
const [allowed, refused, shutOut] = [20000, 40000, 40003]

it.each<[what: string, request: string, input: Parameters<typeof ask>[1], code: number]>([
  ['his shop', 'GET admin/info', { shop: 1 }, allowed],
  ["somebody else's shop", 'GET admin/info', { shop: 7 }, shutOut],
  ['a shop that there never was', 'GET admin/info', { shop: 99999 }, shutOut],
  ['all members, without a shop', 'GET member/memberFilter', {}, refused],
  ["the platform's administrators", 'GET admin/adminList', { shop: 1 }, refused],
  ["a member's record at the platform", 'PUT member/member', { shop: 1, id: 5, mobile: '1' }, refused],
  ["the platform's level", 'DELETE member/level', { shop: 1, id: 4 }, refused],
  ["another shop's category", 'PUT merchant/updateGoodsType', { shop: 1, id: categoryElsewhere, title: '' }, refused],
  [
    "another shop's announcement",
    'PUT merchant/updateMerchantInformStatus',
    { shop: 1, id: announcement, status: 2 },
    refused,
  ],
  ['an announcement of his own', 'PUT merchant/updateMerchantInformStatus', { shop: 1, id: 1, status: 1 }, allowed],
  [
    "the platform's document as his announcement",
    'POST merchant/createMerchantInform',
    { shop: 1, article_id: 1 },
    refused,
  ],
  ["another shop's folder", 'DELETE file/articleGroup', { shop: 1, id: folder }, refused],
  ["the platform's settings", 'PUT config/order', { shop: 1 }, refused],
  ['those that his console reads', 'GET config/order', { shop: 1 }, allowed],
  ["the installation's server", 'POST system/cli', { shop: 1, method: 'GET', url: '/app/userInfo' }, refused],
])("a shop's owner asks for %s", async (_what, request, input, code) => {
  expect((await ask(request, input)).code).toBe(code)
})

it("a shop's owner finds the members and contracts of his shop only", async () => {
  const members = await ask('GET member/memberFilter', { shop: 1 })
  expect(members.data!.total).toBe(platform.records.memberships.rows.filter((one) => one.merchant_id === 1).length)
  const contracts = await ask('POST open/cli', { shop: 1, method: 'GET', url: '/agreement/list', page: 1, limit: 10 })
  expect(contracts.data!.total).toBe(1)
})

it('an agent works in his areas only', async () => {
  const codeIn = async (area: number) =>
    (await ask('GET admin/info', {}, { 'x-token': 'agent', 'x-area': String(area) })).code
  expect([await codeIn(2), await codeIn(3)]).toEqual([allowed, shutOut])
})
