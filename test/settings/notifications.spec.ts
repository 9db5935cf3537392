/*
 * Covers the notification settings and the notices that are sent to shops. The first test fills
 * one drawer across two channel tabs and compares the saved entry, whose areas are stored as a
 * JSON string. The other two copy a sent notice into the form, where it must neither replace a
 * text in progress unasked nor bring along a channel the sender can't use.
 */
import { expect, test } from '../fixtures'
import { button, notice, sentBy } from '../page'
import { outwaitClickGuard } from '../twoClicks'

test('a robot address is cut to its key, an area can be silenced, and the card follows', async ({ open }) => {
  const key = '11111111-2222-4333-8444-555555555555'
  const page = await open('/takeout/config/notify/deliveryNotify', { as: 'admin' })
  const card = page.getByRole('button', { name: '订单改派' })
  await card.click()
  const drawer = page.getByRole('dialog', { name: '编辑通知设置' })
  await drawer.getByRole('tab', { name: '群机器人' }).click()
  await drawer.getByText('启用', { exact: true }).click()
  // The whole address is pasted in, and just the value of its `key` parameter is expected as
  // `template_id`.
  await drawer
    .getByLabel('Hook地址', { exact: true })
    .fill(`https://qyapi.weixin.qq.com/cgi-bin/webhook/send?key=${key}`)
  await drawer.getByText('平台配送').click()
  await drawer.getByText('聚合配送').click()
  await expect(drawer.getByText('企微', { exact: true })).toBeVisible()
  await expect(drawer.getByRole('checkbox', { name: '商户自配送' })).toBeDisabled()
  // Area 12 is added without an address and is stored as an empty string, which keeps it listed
  // but silent.
  await drawer.getByRole('textbox', { name: '区域ID' }).fill('12')
  await button(drawer, '添加设置').click()

  // An area that was typed for one channel isn't added to the one that is shown.
  await drawer.getByRole('textbox', { name: '区域ID', exact: true }).fill('13')
  await drawer.getByLabel('区域的Hook地址').fill('quiet')
  // The typed area 13 belongs to the robot tab. Saving from the SMS tab is refused and nothing is
  // lost: back on its own tab, the same save takes the area along without a click on the add
  // button.
  await drawer.getByRole('tab', { name: '短信' }).click()
  await button(drawer, '保存设置').click()
  await expect(notice(page, '请填写该区域的模板，或点击添加设置')).toBeVisible()
  await drawer.getByRole('tab', { name: '群机器人' }).click()

  const { item } = await sentBy(page, 'takeout/notify', () => button(drawer, '保存设置').click())
  // `values` is compared as text, so the order of its keys matters as well.
  expect(item.config_list.at(-1)).toMatchObject({
    template_id: key,
    values: '{"action_type":["d_platform","d_team"],"area":{"12":"","13":"quiet"}}',
  })
  await expect(card).toContainText(/群机器人\s*已启用/)
})

test('a sent notice is copied into the form and sent again', async ({ open, demo }) => {
  const page = await open('/takeout/config/notify/messageNotify', { as: 'admin' })
  // The locator stands for every row with this title: one at first, two once the copy has been
  // sent. Hence `first()` further down.
  const rows = page.getByRole('row', { name: '新版商户端上线' })
  await button(rows, '复制').click()
  await outwaitClickGuard(page)
  await button(page, '发送').click()
  await expect(page.getByText('确定发送给所选范围内的全部商户吗？')).toBeVisible()
  await outwaitClickGuard(page)
  // The answer is held back for 300 ms, so the next title is typed while the first notice is still
  // under way. Its late success must not clear the new text.
  demo.platform.troubles.push({ path: 'advertise/notify', times: 1, delay: 300 })
  expect((await sentBy(page, 'advertise/notify', () => button(page, '确定').click())).item).toMatchObject({
    source: 3,
    select_type: 8,
  })
  // A notice that is being written, even while the one before is still on its way, makes way for a copy only on purpose.
  const title = page.getByRole('tabpanel').getByRole('textbox').first()
  await title.fill('周末活动')
  await page.getByRole('tab', { name: '发送记录' }).click()
  // The second row shows that the sent notice has arrived in the record before the next copy is
  // tried.
  await expect(rows).toHaveCount(2)
  await button(rows.first(), '复制').click()
  await outwaitClickGuard(page)
  await button(page, '继续填写').click()
  await page.getByRole('tab', { name: '发送通知' }).click()
  await expect(title).toHaveValue('周末活动')
})

test("an agent can't send a copied notice by a channel that only the platform has", async ({ open }) => {
  const page = await open('/takeout/config/notify/messageNotify?area=1', { as: 'agent' })
  await button(page.getByRole('row', { name: '营业执照即将到期' }), '复制').click()
  await outwaitClickGuard(page)
  // The copied notice arrives without a channel, as its own isn't offered to an agent, so sending
  // is refused until one is picked.
  await button(page, '发送').click()
  await expect(page.getByText('请选择通知方式')).toBeVisible()
  await page.getByRole('radiogroup', { name: '通知方式' }).getByText('APP通知').click()
  await outwaitClickGuard(page)
  const { item } = await sentBy(page, 'advertise/notify', () => button(page, '发送').click())
  // Nobody picked shops in this test: the ids 1 and 2 come along with the copy.
  expect(item).toMatchObject({ notify_type: 3, source: 3, select_type: 2, ids: [1, 2] })
})
