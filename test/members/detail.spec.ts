/*
 * Works through a member's detail page, first as the platform's admin and then as a shop, and
 * checks balance, points, group, card, inviter, bills and orders against the demo records. The
 * admin's address carries the member's id, while a shop's carries the id of the membership, which
 * has a balance of its own. The tests on final balances wait until the drawer shows the current
 * amount, since a final value is judged against it. Records changed behind an open page show
 * whether it reads them again.
 */
import { yuan } from '../../src/core/money'
import { chooseOption, expect, goTo, test } from '../fixtures'
import { button } from '../page'
import { answerSpeeds, expectOneAction } from '../twoClicks'

const address = '/takeout/member/detail/1'

for (const speed of answerSpeeds)
  test(`a balance is raised once, and the bill shows (${speed} answer)`, async ({ open, demo }) => {
    // The number is taken before the page opens, because the action changes the stored member.
    const before = demo.platform.records.members.get(1).balance
    const page = await open(address, { as: 'admin' })
    await button(page, '修改余额').click()
    const drawer = page.getByRole('dialog', { name: '修改余额' })
    await expect(drawer.getByRole('button', { name: '确认' })).toBeDisabled()
    await drawer.getByPlaceholder('请输入金额').fill('12.5')
    await drawer.getByLabel('备注').fill('配送超时补偿')
    await expectOneAction(demo, drawer.getByRole('button', { name: '确认' }), ['member/balanceScore'], speed)
    // The total goes through the program's own formatter, while the bill is checked as literal
    // text: 12.5 must appear there as +12.50, with its sign and two decimals.
    await expect(page.getByRole('region', { name: '余额' })).toContainText(yuan(before + 12.5))
    await page.getByRole('tab', { name: '余额明细' }).click()
    await expect(page.getByRole('row').filter({ hasText: '配送超时补偿' })).toContainText('+12.50')
  })

test('points are set to 0; the balance doesn’t offer that operation’s code', async ({ open, demo }) => {
  const page = await open(address, { as: 'admin' })
  await button(page, '修改积分').click()
  await expect(page.getByRole('dialog').locator('.current')).toBeVisible()
  await page.getByText('最终', { exact: true }).click()
  await page.getByPlaceholder('请输入积分').fill('0')
  await button(page, '确认').click()
  // Zero is a valid final value and must not be treated as an empty field.
  await expect(page.getByRole('region', { name: '积分' }).locator('b')).toHaveText('0')
  expect(demo.platform.records.members.get(1).balance).toBeGreaterThan(0)
  await button(page, '修改余额').click()
  // The points were last changed with 最终. The balance drawer must start from 增加 and not take over
  // that choice.
  await expect(page.getByRole('radio', { name: '增加' })).toBeChecked()
})

test('group, card and inviter are changed', async ({ open, demo }) => {
  const page = await open(address, { as: 'admin' })
  const card = page.getByRole('region', { name: '会员身份' })
  await button(page, '修改会员组').click()
  await chooseOption(page.getByRole('dialog', { name: '修改会员组' }), '会员组', '街坊邻居')
  await button(page, '确认').click()
  await expect(card).toContainText('街坊邻居')

  await button(page, '绑定实体卡').click()
  // keyboard.type() sends its keys to whatever has the focus, as a card reader does, so the field
  // must have it before the number is typed.
  await expect(page.getByPlaceholder('请刷卡或输入卡号')).toBeFocused()
  await page.keyboard.type('90020002')
  await page.getByRole('dialog', { name: '绑定实体卡' }).getByRole('button', { name: '确认' }).click()
  await expect(card).toContainText('90020002')

  await button(page, '修改邀请人').click()
  await page.getByPlaceholder('请输入用户昵称/手机号/ID').fill(demo.platform.records.members.get(500).mobile)
  await page.keyboard.press('Enter')
  await page
    .getByRole('dialog', { name: '选择邀请人' })
    .getByRole('button', { name: '选择', exact: true })
    .first()
    .click()
  await expect(card).toContainText('[500]')
  const { members, memberLogs } = demo.platform.records
  expect(members.get(1)).toMatchObject({ group_id: 4, entity_code: '90020002', inviter_id: 500 })

  // What was booked while another tab was open is in the bills too.
  await goTo(page, '/takeout/member/list')
  // Picks the last bill of member 1 that belongs to no shop, as these are the ones the platform's
  // page lists. The remark changes while the list page is open, so the detail must load its bills
  // again on return.
  memberLogs.rows.filter(({ uid, merchant_id }) => uid === 1 && !merchant_id).at(-1)!.remark = '刚刚更正'
  await goTo(page, address)
  await page.getByRole('tab', { name: '余额明细' }).click()
  await expect(page.getByText('刚刚更正')).toBeVisible()
})

test("two members have tabs of their own names; a detail's lists are his alone", async ({ open, demo }) => {
  const { members, scoreLogs } = demo.platform.records
  const first = members.get(1)
  // Taking the second member from a points log ensures that his list has at least one row to
  // check.
  const second = members.get(scoreLogs.rows.find(({ uid, merchant_id }) => uid !== 1 && !merchant_id)!.uid)
  const page = await open(address, { as: 'admin' })
  const tabOf = ({ user_name }: { user_name: string }) => page.getByRole('link', { name: `会员详情-${user_name}` })
  await expect(tabOf(first)).toBeVisible()
  await goTo(page, `/takeout/member/detail/${second.id}`)
  for (const member of [first, second]) await expect(tabOf(member)).toBeVisible()

  await page.getByRole('tab', { name: '积分账单' }).click()
  const points = page.getByRole('tabpanel', { name: '积分账单' })
  // Row 0 is the header, so row 1 is the first bill. It must be there before the next check, which
  // an empty table would pass.
  await expect(points.getByRole('row').nth(1)).toBeVisible()
  await expect(points).not.toContainText(second.mobile)
  await chooseOption(points, '账单类型', '签到获取')
  // The wait begins after the type is chosen, so the request it catches is the one from the search
  // button.
  const asked = page.waitForRequest(/scoreLogList/)
  await points.getByRole('button', { name: '查找' }).click()
  expect(new URL((await asked).url()).searchParams.get('source')).toBe('1')
})

test('a broken form hides no order', async ({ open, demo }) => {
  const order = demo.platform.records.orders.rows.at(-1)!
  // Parsing this text as JSON throws, and the order must be shown nonetheless. The row is changed
  // before the page opens, so the first read already contains it.
  Object.assign(order, { scene_id: 1, scene_form: '{broken' })
  const page = await open(`/takeout/member/detail/${order.uid}`, { as: 'admin' })
  await page.getByRole('tab', { name: '订单记录' }).click()
  await expect(page.getByRole('article', { name: order.order_number })).toContainText('付款信息')
})

test('a shop asks by the member’s id, and lowers no balance unless it may', async ({ open, demo, page }) => {
  const membership = demo.platform.records.memberships.rows.find((one) => one.merchant_id === 1)!
  // Answers the order settings with an empty item, so nothing in them permits lowering a balance.
  // The route has to be in place before open(), which triggers the read.
  await page.route(/config\/order/, (route) => route.fulfill({ json: { code: 20000, data: { item: {} } } }))
  const counted = page.waitForRequest(/member\/redMemberNum/)
  await open(`/business/member/detail/${membership.id}`, { as: 'merchant', saved: { merchant: { merchantId: 1 } } })
  // The address holds the membership's id, but the count must be asked for with the user's id;
  // mixing them up would count another person's packets.
  expect(new URL((await counted).url()).searchParams.get('uid')).toBe(String(membership.user_id))

  await button(page, '修改余额').click()
  // 增加 and 最终 are both used in these tests, so a count of two leaves no option for lowering.
  await expect(page.getByRole('radio')).toHaveCount(2)
  await expect(page.getByRole('dialog').locator('.current')).toBeVisible()
  await page.getByText('最终', { exact: true }).click()
  // A final value could lower the balance by a detour, so 1 is refused for being below the current
  // amount, while 9000 is accepted further down.
  await page.getByPlaceholder('请输入金额').fill('1')
  await button(page, '确认').click()
  await expect(page.getByText('最终余额不能低于当前余额')).toBeVisible()
  await page.getByPlaceholder('请输入金额').fill('9000')
  await button(page, '确认').click()
  await expect(page.getByRole('region', { name: '余额' })).toContainText('9000.00')
  expect(membership.balance).toBe(9000)

  // The next correction may be the opposite.
  await button(page, '修改余额').click()
  await expect(page.getByRole('radio', { name: '增加' })).toBeChecked()
})

test('a shop sets no final balance against an outdated one', async ({ open, demo, page }) => {
  const membership = demo.platform.records.memberships.rows.find((one) => one.merchant_id === 1)!
  const before = membership.balance
  await page.route(/config\/order/, (route) => route.fulfill({ json: { code: 20000, data: { item: {} } } }))
  await open(`/business/member/detail/${membership.id}`, { as: 'merchant', saved: { merchant: { merchantId: 1 } } })
  await button(page, '修改余额').click()
  await expect(page.getByRole('dialog').locator('.current')).toBeVisible()
  // Added after the page has loaded, so the failure hits the next read of the membership, the one
  // that follows the correction, and leaves the page with the old balance.
  demo.platform.troubles.push({ path: 'member/merchantMember', times: 1, code: 50000, msg: '稍后再试' })
  await page.getByPlaceholder('请输入金额').fill('100')
  await button(page, '确认').click()
  await expect(button(page, '重新加载')).toBeVisible()

  await button(page, '修改余额').click()
  await expect(page.getByRole('dialog').locator('.current')).toBeVisible()
  await page.getByText('最终', { exact: true }).click()
  // This lies above the outdated balance and below the real one. If the balance was 50, it is now
  // 150, and 51 would pass a comparison with 50 but must be refused.
  await page.getByPlaceholder('请输入金额').fill(String(before + 1))
  await button(page, '确认').click()
  await expect(page.getByText('最终余额不能低于当前余额')).toBeVisible()
  // The refused value left the first correction in place. toBeCloseTo allows for rounding in the
  // sum of decimals.
  expect(membership.balance).toBeCloseTo(before + 100)
})
