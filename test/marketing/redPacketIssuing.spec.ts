/*
 * Hands out red packets and packages from the pages that offer it, then follows them through the
 * records, the history, refunds and notices. The usual path is to choose a packet or a receiver,
 * confirm, and compare the request caught by `sentBy` with the full body expected. Exact
 * comparison matters here, because an extra key could widen who receives something. `pickMember`
 * only makes the choice in the drawer: where several users can be chosen, the test has to confirm
 * the drawer itself.
 */
import { chooseOption, expect, test } from '../fixtures'
import { button, chooseRadio, confirm, field, sentBy } from '../page'
import { answerSpeeds, expectOneAction, outwaitClickGuard } from '../twoClicks'
import { pickMember } from './packetSteps'

const issuing = '/takeout/marketing/platform/red_packet/addRedLog/'

test('a member gets a red packet from the member list', async ({ open, demo }) => {
  const page = await open('/takeout/member/list', { as: 'admin' })
  await button(page, '发券').first().click()
  const drawer = page.getByRole('dialog', { name: '发券' })
  // Demands a name followed by a mobile number of eleven digits that starts with 1, so an empty
  // receiver doesn't pass.
  await expect(drawer.getByText('发放给')).toHaveText(/发放给 .+ 1\d{10}/)
  await button(drawer.getByRole('row', { name: '周末红包雨' }), '发券').click()
  // The member's id isn't known in advance. It is split off so that the rest can be compared
  // exactly, and then used to check that the newest log belongs to the same member.
  const { member_id, ...body } = await sentBy(page, 'activityLog', () => confirm(page))
  expect(body).toEqual({ activity_id: expect.any(Number), red_num: 1 })
  await expect(drawer).toBeHidden()
  expect(demo.platform.records.redPacketLogs.rows.at(-1)).toMatchObject({ uid: member_id, title: '周末红包雨' })
})

test('a shop gives its own red packets first', async ({ open }) => {
  const page = await open('/business/member/list?mid=1', { as: 'merchant' })
  await button(page, '发券').first().click()
  const sources = page.getByRole('dialog', { name: '发券' }).getByRole('radiogroup', { name: '红包来源' })
  // The shop's own packets must be the preselected source, with the platform's only as the
  // alternative.
  await expect(sources.getByRole('radio', { name: /老街牛肉面/ })).toBeChecked()
  await expect(sources.getByRole('radio', { name: '平台' })).not.toBeChecked()
})

test('the receivers of ticked delivery orders get one each', async ({ open }) => {
  const page = await open('/takeout/delivery/order/list', { as: 'admin' })
  await page.getByLabel('勾选第1行').click()
  await button(page, '发券').click()
  await button(page.getByRole('dialog', { name: '发券' }), '发券')
    .first()
    .click()
  await expect(page.getByText('确定发券给这些用户吗？')).toBeVisible()
  const body = await sentBy(page, 'activityLog', () => confirm(page))
  // One row was ticked, so the list holds exactly one receiver. Ids of orders that weren't ticked
  // would make the comparison fail.
  expect(body).toEqual({ activity_id: expect.any(Number), red_num: 1, member_ids: [expect.any(Number)] })
  await expect(page.getByText('发放成功')).toBeVisible()
})

test("an area's packet goes to chosen users, each listed once, or to all of the area", async ({ open, demo }) => {
  const { id } = demo.platform.records.activities.rows.find((one) => one.title === '午间手气红包')!
  const page = await open(issuing + id, { as: 'admin' })
  await button(page, '发放红包').click()
  await expect(page.getByText('请选择发放用户')).toBeVisible()
  await button(page, '选择用户').click()
  // A choice that is cancelled must leave nothing behind. The loop then confirms the same member
  // twice, and the request must still list that member once.
  const cancelled = await pickMember(page)
  await button(cancelled, '取 消').click()
  await expect(cancelled).toBeHidden()
  for (let round = 0; round < 2; round++) {
    await button(page, '选择用户').click()
    const drawer = await pickMember(page)
    await button(drawer, '确 定').click()
    await expect(drawer).toBeHidden()
  }
  // 9 is more than may be given at once: the request below carries 5.
  await field(page, '发放个数').fill('9')
  const body = await sentBy(page, 'activityLog', () => button(page, '发放红包').click())
  expect(body).toEqual({ activity_id: id, red_num: 5, area_id: 1, member_ids: [expect.any(Number)] })
  // Once the packets are issued the chosen users are cleared, so another click can't give them the
  // same packet again.
  await expect(page.getByText('还没有选择用户')).toBeVisible()

  // Issuing to everyone takes another path: after a confirmation it is sent as a notice, with the
  // packet in `red_id`. It must still name area 1, as the packet belongs to that area.
  await chooseRadio(page, '全部用户', '发放方式')
  await button(page, '发放红包').click()
  await expect(page.getByText(/^确定给全部用户发放/)).toBeVisible()
  await outwaitClickGuard(page)
  const { item } = await sentBy(page, 'notify', () => button(page, '确定').click())
  expect(item).toMatchObject({ is_notify: 2, red_id: id, red_type: 11, select_type: 8, area_id: 1 })
})

test('issuing one way leaves alone who was chosen for another', async ({ open, demo }) => {
  const { id } = demo.platform.records.activities.rows.find((one) => one.title === '午间手气红包')!
  const page = await open(issuing + id, { as: 'admin' })
  await button(page, '选择用户').click()
  const drawer = await pickMember(page)
  await button(drawer, '确 定').click()
  await expect(drawer).toBeHidden()
  await chooseRadio(page, '单个发放', '发放方式')
  await button(page, '选择用户').click()
  // A single choice takes effect at once, so there is no confirming click here, unlike the batch
  // choice above.
  await pickMember(page)
  const body = await sentBy(page, 'activityLog', () => button(page, '发放红包').click())
  // Issuing to one user sends `member_id`, while a batch sends the list `member_ids`.
  expect(body).toMatchObject({ member_id: expect.any(Number) })
  await expect(page.getByText('发放成功')).toBeVisible()
  // Only the single choice is cleared by the success. Back in batch mode, the one remaining cancel
  // button stands for the user chosen at the start.
  await expect(page.getByPlaceholder('请选择用户')).toHaveValue('')
  await chooseRadio(page, '批量发放', '发放方式')
  await expect(button(page, '取消')).toHaveCount(1)
})

test("a shop's packet goes to the users behind its members", async ({ open, demo }) => {
  const { activities, memberships } = demo.platform.records
  const { id } = activities.rows.find((one) => one.merchant_id === 1 && one.types === 1)!
  const page = await open(`/business/marketing/merchant/red_packet/addRedLog/${id}?mid=1`, { as: 'merchant' })
  await button(page, '选择用户').click()
  const drawer = page.getByRole('dialog', { name: '选择用户' })
  // Takes a membership whose own id differs from its user's id. If the two were equal, sending the
  // wrong one would go unnoticed.
  const member = memberships.rows.find((one) => one.merchant_id === 1 && one.user_id !== one.id && one.status === 1)!
  // The search uses the mobile number of the user behind the membership, so that the first result
  // is the member expected in the request.
  await drawer
    .getByPlaceholder('请输入用户昵称/手机号/ID')
    .fill(demo.platform.records.members.get(member.user_id).mobile)
  await page.keyboard.press('Enter')
  await button(drawer, '选择').click()
  await button(drawer, '确 定').click()
  const body = await sentBy(page, 'activityLog', () => button(page, '发放红包').click())
  expect(body).toMatchObject({ activity_id: id, member_ids: [member.user_id] })
})

for (const speed of answerSpeeds)
  test(`a segment gets its red packets once, and the history shows them (${speed})`, async ({ open, demo }) => {
    const page = await open('/takeout/member/customerFlow', { as: 'admin' })
    await button(page.getByRole('article', { name: '流失的潜力顾客' }), '立刻发券').click()
    await button(page, '发送').click()
    await expect(page.getByText('请选择红包')).toBeVisible()
    await page.getByRole('radiogroup').getByText('选择红包', { exact: true }).click()
    await button(page.getByRole('row', { name: '午间手气红包' }), '确认').click()
    // The picker has to be gone before sending, as it would otherwise still lie over the form.
    await expect(page.getByRole('dialog', { name: '选择红包' })).toBeHidden()
    await button(page, '发送').click()
    await outwaitClickGuard(page)
    // Looks at the confirming click, the one that really sends. The newest log must then be marked
    // as issued by the system, with type 4.
    await expectOneAction(demo, button(page, '确定'), ['advertise/notify'], speed)
    expect(demo.platform.records.redPacketLogs.rows.at(-1)).toMatchObject({ is_sys: 1, sys_type: 4 })

    await page.getByRole('tab', { name: '营销历史' }).click()
    // The history is narrowed to the same segment, so the packet found there comes from this kind
    // of issuing.
    await chooseOption(page, '营销类型', '流失的潜力顾客')
    await button(page, '查找').click()
    await expect(page.getByRole('row', { name: '午间手气红包' }).first()).toBeVisible()
  })

test('records are filtered, exported and revoked', async ({ open, demo }) => {
  const page = await open('/takeout/marketing/redLog', { as: 'admin' })
  // Nothing is ticked yet, so even a confirmed revocation must stop with a message.
  await button(page, '批量撤销').click()
  await confirm(page)
  await expect(page.getByText('请选择红包记录')).toBeVisible()

  await chooseOption(page, '使用状态', '待使用')
  // Set up before the click so that the answer isn't missed. The pattern asks for status 1, which
  // passes over the unfiltered list loaded earlier.
  const asked = page.waitForResponse(/redLogList.*status=1/)
  await button(page, '查找').click()
  // The rows are displayed in the order of the answer, so the first two items are the two rows
  // ticked next.
  const [first, second] = (await (await asked).json()).data.items
  await page.getByLabel('勾选第1行').click()
  await page.getByLabel('勾选第2行').click()
  const download = page.waitForEvent('download')
  await button(page, '导出').click()
  expect((await download).suggestedFilename()).toMatch(/^红包记录\w+\.xlsx$/)
  // The export must leave the ticks in place: the revocation sends exactly the two ids, in the
  // order of the rows.
  await button(page, '批量撤销').click()
  expect(await sentBy(page, 'banRedLog', () => confirm(page))).toEqual({ ids: [first.id, second.id] })
  await expect(page.getByText('操作成功')).toBeVisible()
  expect(demo.platform.records.redPacketLogs.get(first.id).status).toBe(6)
})

test('a refused grant of a package keeps the user for another try', async ({ open, demo }) => {
  const page = await open('/takeout/marketing/redCombo/list', { as: 'admin' })
  await button(page, '发放').first().click()
  const drawer = page.getByRole('dialog', { name: '发放券包' })
  await button(drawer, '发放').click()
  await expect(page.getByText('请选择发放对象')).toBeVisible()
  await button(drawer, '选择用户').click()
  // `pickMember` returns the drawer, which closes by itself after a single choice.
  await expect(await pickMember(page)).toBeHidden()
  // Fails only the next grant. The drawer must stay open with its user, so the second click sends
  // a complete body without choosing again; only then does it close.
  demo.platform.troubles.push({ path: 'merchant/redComboByAdmin', times: 1, code: 50000, msg: '库存不足' })
  await button(drawer, '发放').click()
  await expect(page.getByText('库存不足')).toBeVisible()
  await outwaitClickGuard(page)
  const body = await sentBy(page, 'redComboByAdmin', () => button(drawer, '发放').click())
  expect(body).toEqual({ id: expect.any(Number), uid: expect.any(Number) })
  await expect(drawer).toBeHidden()
})

test("a package's purchases count their last day whole, and are refunded by their payment", async ({ open, demo }) => {
  const page = await open('/takeout/marketing/redCombo/logList', { as: 'admin' })
  const newest = demo.platform.records.couponPackageLogs.rows.at(-1)!
  // The list starts with the newest purchase, which is the last row in the records. Its first
  // refund button therefore belongs to `newest`.
  await button(page, '退款').first().click()
  const readAgain = page.waitForResponse(/redComboLogStatistic/)
  // The refund is addressed by the payment's id, not by the id of the purchase record. The totals
  // must be read again afterwards, which is why that wait is set up beforehand.
  expect(await sentBy(page, 'refundPayment', () => confirm(page))).toEqual({ id: newest.pay_id })
  await readAgain

  // Times are sent as Unix seconds, and those of May 2030 begin with 19. This singles out the
  // request made for the chosen dates.
  const totals = page.waitForRequest(/redComboLogStatistic.*start_at=19/)
  await page.getByPlaceholder('开始日期').fill('2030-05-01')
  await page.getByPlaceholder('结束日期').fill('2030-05-03')
  await page.getByPlaceholder('结束日期').press('Enter')
  const query = new URL((await totals).url()).searchParams
  // 1 to 3 May are three whole days, up to the last second of the third: 3 × 86400 − 1 = 259199.
  // An end at midnight of the 3rd would give only 172800.
  expect(Number(query.get('end_at')) - Number(query.get('start_at'))).toBe(3 * 86400 - 1)
  await expect(page.getByText('券包统计(所选日期)')).toBeVisible()
})

test('the notification form sends a copied notice again, without the zone that was dropped', async ({ open }) => {
  const page = await open('/demo/components/?as=admin#/sending/SendMessage')
  await chooseRadio(page, '指定用户', '通知对象')
  await button(page, '发送').click()
  await expect(page.getByRole('alert').getByText('请选择用户')).toBeVisible()
  await button(page, '复制一条通知').click()
  // Lifts the zone restriction that came with the copied notice. The exact comparison below would
  // fail if any key of it were still sent.
  await button(page, '取消限制').click()
  const { item } = await sentBy(page, 'notify', () => button(page, '发送').click())
  expect(item).toEqual({ notify_type: 3, source: 3, select_type: 2, ids: [1, 2], message: { title: '元旦营业时间' } })
})

test('the picker of packages hands them over in the order of choice', async ({ open }) => {
  const page = await open('/demo/components/?as=admin#/sending/RedComboList')
  // The names are clicked in this order, and the list handed over must keep it.
  for (const name of ['超值外卖券包', '工作日午餐券包']) await button(page.getByRole('row', { name }), '选择').click()
  await button(page, '确定').click()
  await expect(page.getByText('selectList ["超值外卖券包","工作日午餐券包"]')).toBeVisible()
  // After handing over, no package is left chosen, so the picker starts empty the next time.
  await expect(button(page, '取消')).toHaveCount(0)
})
