import { expect, it } from 'vitest'
import { FileType } from '@/api/codes/file'
import { ActivityType } from '@/api/codes/marketing'
import { Platform } from './platform'

const platform = new Platform()
platform.sessions.set('admin', { accountId: 1 })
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
const elsewhere = platform.records.bargainPrices.rows.find((one) => one.area_id === 3)!.id
const packetElsewhere = platform.records.activities.add({
  ...platform.records.activities.get(1),
  id: 0,
  merchant_id: 7,
}).id
const toEverybody = (red_id: number) => ({ shop: 1, item: { red_id, red_type: 12, select_type: 8, is_notify: 2 } })
const saleElsewhere = platform.records.couponPackageLogs.rows.find((one) => one.area_id === 3)!.pay_id
const folder = platform.records.articleGroups.add({ title: '空文件夹', merchant_id: 7 }).id
const packetOfArea = platform.records.redPacketLogs.rows.find((one) => !one.merchant_id && one.area_id)!.id
const ofShop = (name: 'attachFees' | 'bargainPrices' | 'cloudPrinters' | 'deliveryOrders' | 'diningTables' | 'goods') =>
  platform.records[name].rows.find((one) => one.merchant_id === 7)!.id
const voucher = platform.records.combos.rows.find(
  (one) => one.merchant_id === 1 && one.set_meal_title.includes('代金券'),
)!
const packet = platform.records.activities.rows.find(
  (one) => one.merchant_id === 1 && one.types === ActivityType.redPacket,
)!.id
const anotherFolder = platform.records.fileGroups.add({ title: '门头', types: FileType.picture, agent_id: 1 }).id
const fileOfAgent = platform.records.files.rows.find((one) => one.agent_id === 1)!.id
const clerkOf = (shop: number) =>
  platform.records.clerks.rows.find(({ roles }) => Object.keys(roles).join() === `${shop}`)!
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
  ["another shop's table", 'DELETE merchant/table', { shop: 1, ids: [ofShop('diningTables')] }, refused],
  ["another shop's guests", 'POST merchant/clearTable', { shop: 1, id: ofShop('diningTables') }, refused],
  ["another shop's surcharge", 'DELETE merchant/removeAttachFee', { shop: 1, id: ofShop('attachFees') }, refused],
  ["another shop's printer", 'DELETE merchant/unbindCloudPrinter', { shop: 1, id: ofShop('cloudPrinters') }, refused],
  ["another shop's goods", 'DELETE merchant/unbindGoodsLibrary', { shop: 1, goods_ids: [ofShop('goods')] }, refused],
  ["another shop's special price", 'POST merchant/goodsActivity', { shop: 1, id: ofShop('bargainPrices') }, refused],
  ["another shop's rider", 'POST delivery/orderAward', { shop: 1, id: ofShop('deliveryOrders') }, refused],
  ["another shop's statistics", 'GET admin/merchantOrderStatistic', { shop: 1, merchant_id: 7 }, refused],
  ["its branch's statistics", 'GET admin/merchantOrderStatistic', { shop: 1, merchant_id: 4 }, allowed],
  ["a guest's red packet of his area", 'GET merchant/redPacketLog', { shop: 1, id: packetOfArea }, allowed],
  ["another shop's red packet for his guests", 'POST advertise/notify', toEverybody(packetElsewhere), refused],
  ["another shop's goods, to import them", 'GET merchant/fetchGoods', { shop: 1, id: ofShop('goods') }, allowed],
  [
    'his voucher with a red packet',
    'PUT merchant/updateActivitySetMeal',
    { shop: 1, item: { ...voucher, red_id: packet } },
    allowed,
  ],
  [
    'a clerk of this shop',
    'PUT merchant/updateMerchantClerkStatus',
    { shop: 1, id: clerkOf(1).id, status: 1 },
    allowed,
  ],
  [
    'one of his other shop',
    'PUT merchant/updateMerchantClerkStatus',
    { shop: 1, id: clerkOf(2).id, status: 2 },
    refused,
  ],
  ['a draw that has gone', 'DELETE merchant/luckyDraw', { shop: 1, id: 9999 }, refused],
  ["the platform's settings", 'PUT config/order', { shop: 1 }, refused],
  ['those that his console reads', 'GET config/order', { shop: 1 }, allowed],
  [
    'code of his shell',
    'POST system/cli',
    { shop: 1, method: 'PUT', url: '/app/appInfo', channel: 'webview' },
    allowed,
  ],
  ["the platform's app", 'POST system/cli', { shop: 1, method: 'PUT', url: '/app/appInfo', channel: 'user' }, refused],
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

it("whoever imports another shop's dish gets none of its members' prices", async () => {
  const dish = platform.records.goods.rows.find((one) => one.merchant_id === 7)!
  dish.level_list = platform.records.goods.get(1).level_list
  expect((await ask('GET merchant/fetchGoodsLevelList', { shop: 1, id: dish.id })).data!.total).toBe(0)
  expect((await ask('GET merchant/fetchGoodsLevelList', { shop: 1, id: 1 })).data!.total).toBe(1)
})

it("a shop's packet for everybody reaches its own guests", async () => {
  const { activities, memberships, redPacketLogs } = platform.records
  const packet = activities.rows.find((one) => one.merchant_id === 1 && one.types === ActivityType.redPacket)!
  const before = redPacketLogs.rows.length
  expect((await ask('POST advertise/notify', toEverybody(packet.id))).code).toBe(allowed)
  expect(new Set(redPacketLogs.rows.slice(before).map(({ uid }) => uid))).toEqual(
    new Set(memberships.rows.filter((one) => one.merchant_id === 1).map((one) => one.user_id)),
  )
})

it.each<[what: string, request: string, input: Parameters<typeof ask>[1], code: number]>([
  ["his area's order settings", 'PUT config/order', { disable_delivery_merchant: 9 }, allowed],
  ['the texts for sharing', 'GET takeout/shareConfig', {}, allowed],
  ['other texts for sharing', 'PUT takeout/shareConfig', { title: '' }, refused],
  ['an end of the promotion', 'PUT config/distribute', { is_distribute: 2 }, refused],
  ['the keys for private numbers', 'GET config/axn', {}, refused],
  ["a promoter's payout", 'POST member/checkWithdrawDistributor', { list: [9], status: 2 }, refused],
  ["the platform's document", 'DELETE file/article', { ids: [1] }, refused],
  ["an announcement of his area's shop", 'POST file/article', { shop: 1, title: '停业一天' }, allowed],
  ['a document of his own', 'POST file/article', { title: '新店须知' }, allowed],
  ['a folder of his own', 'POST file/articleGroup', { title: '培训资料' }, allowed],
  ['his file in another folder', 'PUT file/files', { id: anotherFolder, ids: [fileOfAgent] }, allowed],
  ["a banner for his area's shop", 'POST takeout/banner', { merchant_id: 1, title: '门头' }, allowed],
  ["a banner for another area's shop", 'POST takeout/banner', { merchant_id: 13, title: '门头' }, refused],
  ["the platform's banner", 'POST takeout/banner', { title: '门头' }, refused],
  ['his team', 'POST delivery/ccUnBind', { id: 8 }, allowed],
  ["another area's team", 'POST delivery/ccUnBind', { id: 10 }, refused],
  ['a rider for his other area', 'PUT delivery/bindDeliverer', { ids: [1], team_id: 2, types: 2 }, allowed],
  ["a rider for another's area", 'PUT delivery/bindDeliverer', { ids: [1], team_id: 3, types: 2 }, refused],
  ["the platform's team", 'POST merchant/teamCity', { id: 4 }, refused],
  ["the platform's red packet for a customer", 'POST merchant/activityLog', { activity_id: 1, member_id: 2 }, allowed],
  ["a copy of the platform's page", 'GET diy/copyDiyPage', { id: 11 }, allowed],
  ["another area's shop", 'GET merchant/fetchMerchantWallet', { merchant_id: 13 }, refused],
  ["another area's shop, in its console", 'GET merchant/fetchGoodsList', { shop: 13 }, shutOut],
  ['an offer of a shop that has left his area', 'PUT merchant/fullReduction', { shop: 13, items: [] }, shutOut],
  ['his account, while his console still names that shop', 'GET admin/info', { shop: 13 }, allowed],
  ["another area's special price", 'GET merchant/bargainPriceDetail', { id: elsewhere }, refused],
  ["money back for another area's package", 'POST order/refundPayment', { id: saleElsewhere }, refused],
  ["another agent's terms", 'PUT agent/agentBase', { id: 2 }, refused],
])('an agent asks for %s', async (_what, request, input, code) => {
  expect((await ask(request, input, { 'x-token': 'agent', 'x-area': '1' })).code).toBe(code)
})

it("an agent's settings hold in his area, and its shops follow them", async () => {
  const readBy = async (who: object, shop?: number) => {
    const { data } = await ask('GET config/order', { shop }, who)
    return (data as unknown as { item: { disable_delivery_merchant: number } }).item.disable_delivery_merchant
  }
  await ask('PUT config/order', { disable_delivery_merchant: 7 }, { 'x-token': 'agent', 'x-area': '1' })
  expect([
    await readBy({ 'x-token': 'owner' }, 1),
    await readBy({ 'x-token': 'agent', 'x-area': '2' }),
    await readBy({ 'x-token': 'admin' }),
  ]).toEqual([7, 20, 20])
})

it('an agent works in his areas only', async () => {
  const codeIn = async (area: number) =>
    (await ask('GET admin/info', {}, { 'x-token': 'agent', 'x-area': String(area) })).code
  expect([await codeIn(2), await codeIn(3)]).toEqual([allowed, shutOut])
})
