/*
 * Checks activities that are already stored: that saving an untouched editor gives back the same
 * record, and that packets, their orders and their handing out stay tied to the right shop or
 * activity. The table of editors produces one test for each entry, and the tests after it stand
 * alone. The stored rows are live objects shared with the demo back end, so a test can alter them
 * while a page is open and later see what the page wrote.
 */
import { expect, leaveFor, test } from '../fixtures'
import { button, chooseRadio, field, sentBy } from '../page'
import { expectOneAction, outwaitClickGuard } from '../twoClicks'

const platform = '/takeout/marketing/platform/'
const shop = '/business/marketing/merchant/'

/**
 * The title has to match a stored activity exactly, since it is used to look the row up. "as
 * const" keeps the literal types, so that the account names fit what open() accepts.
 */
const editors = [
  ['admin', '首单立减红包', `${platform}red_packet/getRedPacket`, 'redActivity', '提交'],
  ['admin', '膨胀红包', `${platform}expand_red/getExpandRed`, 'redActivity', '提交'],
  ['admin', '每日签到', `${platform}sign_in/getSignIn`, 'redActivity', '提交'],
  ['admin', '超级会员红包', `${platform}vip_order_platform/getVipOrderPlatform`, 'vipOrderPlatform', '提交'],
  ['admin', '积分抵现', `${platform}scoreExchange/detail`, 'score', '提交'],
  ['agent', '午间手气红包', `${platform}red_packet/getRedPacket`, 'redActivity', '提交'],
  [
    'agent',
    '本地会员配送红包',
    `${platform}vip_delivery_platform/getVipDeliveryPlatform`,
    'vipDeliveryPlatform',
    '提交',
  ],
  ['merchant', '老街回头客红包', `${shop}red_packet/getRedPacket`, 'redActivity', '提交'],
  ['merchant', '满 50 送酸梅汤', `${shop}full_present/getFullPresent`, 'fullSend', '保存'],
] as const

for (const [account, title, path, endpoint, save] of editors)
  test(`${account} saves "${title}" once and as it was, after a slow read`, async ({ open, demo }) => {
    const { records, troubles } = demo.platform
    const stored = records.activities.rows.find((one) => one.title === title)!
    // The save changes the stored row itself, so a deep copy is needed; a plain reference would be
    // compared with itself and match whatever happened.
    const before = structuredClone(stored)
    const count = records.activities.rows.length
    // With times set to 1 the delay is used up by the first request to this endpoint, which is the
    // editor's read, and the later save isn't held up by it.
    troubles.push({ path: `merchant/${endpoint}`, times: 1, delay: 1000 })
    const page = await open(`${path}/${stored.id}`, {
      as: account,
      saved: {
        agent: { areaId: account === 'agent' ? 1 : 0 },
        merchant: { merchantId: account === 'merchant' ? 1 : 0 },
      },
    })
    await expect(page.getByRole('tab', { name: '基础设置' })).toBeVisible()
    // Another window revokes it.
    stored.status = before.status = 3
    await expectOneAction(demo, button(page, save), [`PUT merchant/${endpoint}`], 'slow')
    await expect(page).toHaveURL(/marketing\/list/)
    // The choice of areas is worked out anew at each read.
    expect(stored).toMatchObject({ ...before, select: expect.any(Number) })
    // An unchanged count shows that the save updated the row and didn't add a second one.
    expect(records.activities.rows).toHaveLength(count)
  })

test("a new packet's input stays in its shop", async ({ open }) => {
  const page = await open(`${shop}red_packet/addRedPacket?mid=1`, { as: 'admin' })
  await field(page, '红包名称').fill('一号店的')
  // The two addresses differ in mid alone, so a form reused for the same route would still show
  // the name typed for shop 1.
  await leaveFor(page, `${shop}red_packet/addRedPacket?mid=2`)
  await expect(field(page, '红包名称')).toHaveValue('')
})

test("an activity's orders are those that used it", async ({ open, demo }) => {
  const { activities, redPacketLogs } = demo.platform.records
  const { id } = activities.rows.find((one) => one.title === '周末红包雨')!
  // A log of another activity, or one without an order number, yields an empty array, which
  // flatMap drops. What remains is the set of orders that used this packet.
  const used = new Set(redPacketLogs.rows.flatMap((log) => (log.red_id === id && log.order_number) || []))
  const page = await open('/takeout/marketing/list?types=4', { as: 'admin' })
  const answered = page.waitForResponse((response) => response.url().includes(`activity_id=${id}`))
  await button(page.getByRole('row', { name: '周末红包雨' }), '查看订单').click()
  const { items } = (await (await answered).json()).data as { items: { order_number: string }[] }
  // An empty list would pass the next check without proving anything.
  expect(items.length).toBeGreaterThan(0)
  expect(items.filter((order) => !used.has(order.order_number))).toEqual([])
})

test("a shop owner gives the shop's packet to all its users", async ({ open }) => {
  const page = await open('/business/marketing/list?types=4&mid=1', { as: 'merchant' })
  await button(page.getByRole('row', { name: '老街回头客红包' }), '发放').click()
  await chooseRadio(page, '全部用户', '发放方式')
  await button(page, '发放红包').click()
  // The confirmation follows directly on the click before it, so the guard against double clicks
  // has to run out first.
  await outwaitClickGuard(page)
  const { item } = await sentBy(page, 'notify', () => button(page, '确定').click())
  expect(item).toMatchObject({ red_type: 12, merchant_id: 1 })
  await expect(page.getByText('发放成功')).toBeVisible()
})
