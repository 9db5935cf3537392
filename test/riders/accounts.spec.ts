/*
 * Drives the rider account list in a browser, from filters and editor to area binding,
 * registration and deletion, against a demo platform. Through `demo` a test reaches the platform's
 * records as live objects: what it writes there the page reads next, and what the page saves can
 * be read back. Requests are checked through `queryOf` and `sentBy`, which take the action that
 * causes them, so the action belongs inside the callback.
 */
import { md5 } from 'js-md5'
import { chooseOption, expect, test } from '../fixtures'
import { button, field, queryOf, row, sentBy } from '../page'
import { outwaitClickGuard } from '../twoClicks'

const address = '/takeout/delivery/account/list'

test('"不限" and the two sorts reach the back end as it expects them', async ({ open }) => {
  const page = await open(`${address}?is_rest=1`, { as: 'admin' })
  const query = (action: () => Promise<unknown>) => queryOf(page, 'delivererAccounts', action)
  await expect(page.getByText('共 2 条')).toBeVisible()
  await chooseOption(page, '工作状态', '不限')
  await chooseOption(page, '审核状态', '不限')
  const all = await query(() => button(page, '查找').click())
  // The two filters say "no limit" in different ways: `status` goes out as '0', while `is_rest`,
  // set to 1 by the address, has to vanish.
  expect([all.status, all.is_rest]).toEqual(['0', undefined])
  await expect(page.getByText('共 22 条')).toBeVisible()

  await page.getByRole('columnheader', { name: '余额' }).locator('.descending').click()
  // The first sort is still on when the second is clicked, so one request must carry both: '2' for
  // ascending, '1' for descending.
  const sorted = await query(() => page.getByRole('columnheader', { name: 'ID' }).locator('.ascending').click())
  expect(sorted).toMatchObject({ sort_id: '2', sort_balance: '1' })
})

test('the editor sends no empty password, no repetition and no masked number', async ({ open, demo }) => {
  const rider = demo.platform.records.deliverers.get(20)
  const page = await open(address, { as: 'admin' })
  const editor = page.getByRole('dialog', { name: '编辑配送员' })
  const save = () => sentBy(page, 'delivererAccount', () => button(editor, '保存').click())

  await button(row(page, rider.mobile), '编辑').click()
  await field(editor, '昵称').fill('飞毛腿')
  const body = await save()
  // Looks for the keys, not their values, so an empty string sent along would fail as well.
  expect(['password', 'confirm', 'id_card'].filter((key) => key in body)).toEqual([])
  await expect(row(page, rider.mobile)).toContainText('飞毛腿')

  await button(row(page, rider.mobile), '编辑').click()
  // Five characters against six break both rules at once. Adding the sixth character to the first
  // field then mends both, as the repetition already reads 123456.
  await editor.getByLabel('登录密码').fill('12345')
  await editor.getByLabel('确认密码').fill('123456')
  await button(editor, '保存').click()
  await expect(editor.getByText('密码不能少于6位')).toBeVisible()
  await expect(editor.getByText('两次密码不相同')).toBeVisible()
  await editor.getByLabel('登录密码').fill('123456')
  const { password, confirm } = await save()
  expect([password, confirm]).toEqual([md5('123456'), undefined])
})

test('adjusting either balance keeps what was typed in the editor', async ({ open, demo }) => {
  const rider = demo.platform.records.deliverers.get(20)
  const page = await open(address, { as: 'admin' })
  const editor = page.getByRole('dialog', { name: '编辑配送员' })
  await button(row(page, rider.mobile), '编辑').click()
  await field(editor, '昵称').fill('飞毛腿')

  for (const [account, amount] of [
    ['账户余额', '88.50'],
    ['运营账户余额', '7.00'],
  ] as const) {
    // The name must match exactly, since 账户余额 is also part of 运营账户余额 and would find both cards.
    const card = editor.getByRole('region', { name: account, exact: true })
    await button(card, '调整').click()
    const drawer = page.getByRole('dialog', { name: `调整${account}` })
    // With 最终 the amount is the new balance and not a difference: 88.50 typed gives 88.5 in the
    // record.
    await drawer.getByText('最终').click()
    await field(drawer, '金额').fill(amount)
    await outwaitClickGuard(page)
    await button(drawer, '确认').click()
    await expect(card).toContainText(`￥${amount}`)
  }
  expect(rider.balance).toBe(88.5)
  await expect(field(editor, '昵称')).toHaveValue('飞毛腿')
})

test('ticked riders are bound to an area, and a refused switch goes back', async ({ open, demo }) => {
  const rider = demo.platform.records.deliverers.get(22)
  const page = await open(address, { as: 'admin' })
  await button(page, '绑定代理区域').press('Enter')
  await expect(page.getByText('请先选择配送员')).toBeVisible()
  await row(page, rider.mobile).locator('.el-checkbox').click()
  await button(page, '绑定代理区域').press('Enter')
  const picker = page.getByRole('dialog', { name: '选择代理/区域' })
  // Giving up the choice leaves the ticks.
  await expect(picker).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(picker).toBeHidden()
  // Nothing is ticked again here. Had Escape cleared the ticks, the message would come back in
  // place of the picker.
  await button(page, '绑定代理区域').press('Enter')
  const area = demo.platform.records.areas.get(1)
  const agent = demo.platform.records.agents.get(area.agent_id)
  // Areas are listed under their agent, so his row has to be opened before the area can be chosen.
  await row(picker, agent.mobile).getByRole('button').click()
  await button(row(picker, area.title), '选择').click()
  await expect(picker).toBeHidden()
  await expect(row(page, rider.mobile)).toContainText(area.title)

  await outwaitClickGuard(page)
  // Makes the next status change fail once. The message is awaited before the row is checked,
  // since 待审 may stand there until the answer arrives and would pass too early.
  demo.platform.troubles.push({ path: 'delivery/delivererStatus', times: 1, code: 50000, msg: '稍后再试' })
  await row(page, rider.mobile).getByText('待审').click()
  await expect(page.getByText('稍后再试')).toBeVisible()
  await expect(row(page, rider.mobile)).toContainText('待审')
})

test('registering checks its fields and leaves an empty form', async ({ open, demo }) => {
  const member = demo.platform.records.members.rows.find((one) => one.mobile && one.user_name)!
  const page = await open('/takeout/delivery/add?type=register', { as: 'admin' })
  await button(page, '提交').click()
  await expect(page.getByText('请填写完整信息')).toBeVisible()
  // A list of texts must match in number and order, so a fifth error would fail too.
  await expect(page.locator('.el-form-item__error')).toHaveText([
    '请选择用户',
    '请输入真实姓名',
    '请输入手机号',
    '密码不能少于6位',
  ])

  await button(page, '选择用户').click()
  const picker = page.getByRole('dialog', { name: '选择用户' })
  await picker.getByRole('textbox').fill(member.mobile)
  await picker.getByRole('textbox').press('Enter')
  await button(row(picker, member.mobile), '选择').click()
  await field(page, '真实姓名').fill('周远')
  await field(page, '手机号').first().fill('13900001234')
  await page.getByLabel('登录密码').fill('secret1')
  await page.getByLabel('确认密码').fill('secret1')
  const body = await sentBy(page, 'registerDeliverer', () => button(page, '提交').click())
  // An exact match: the repeated password must not be sent, and `gender` and `age` go out with the
  // values of fields left alone.
  expect(body).toEqual({
    uid: member.id,
    names: member.user_name,
    avatar: member.avatar,
    real_name: '周远',
    mobile: '13900001234',
    password: md5('secret1'),
    gender: 1,
    age: '',
  })
  await expect(field(page, '真实姓名')).toHaveValue('')
  await expect(page.locator('.el-form-item__error')).toHaveCount(0)
})

test('deleting riders names the money and the teams that go with them', async ({ open, demo }) => {
  const { deliverers, delivererWithdrawals, deliveryOrders } = demo.platform.records
  const [rich, idle] = [deliverers.get(20), deliverers.get(22)]
  for (const order of deliveryOrders.rows) if ([20, 22].includes(order.deliverer_id)) order.status = 98
  const page = await open(address, { as: 'admin' })
  await expect(row(page, rich.mobile)).toBeVisible()
  // Earned since the list was read.
  rich.balance = 66.6
  idle.balance = 0
  // Moving the earlier withdrawals to status 2 leaves the added one alone with status 1, so the
  // pending sum is exactly 50.00.
  for (const earlier of delivererWithdrawals.rows) earlier.status = 2
  delivererWithdrawals.add({ ...delivererWithdrawals.rows[0]!, did: 20, status: 1, money: 50 })
  const question = page.getByRole('dialog', { name: '删除配送员' })
  await button(row(page, rich.mobile), '删除').click()
  await expect(question).toContainText('余额 ￥66.60，待审核提现 ￥50.00')
  await button(question, '不用了').click()

  for (const { mobile } of [rich, idle]) await row(page, mobile).locator('.el-checkbox').click()
  await outwaitClickGuard(page)
  await button(page, '批量删除').click()
  // The expected text stops after the amount, leaving open what follows in the bracket.
  await expect(question).toContainText(`这2个配送员账号吗？将一并失去：${rich.names}（余额 ￥66.60`)
  await outwaitClickGuard(page)
  await button(question, '确定').click()
  await expect(row(page, rich.mobile)).toHaveCount(0)
  expect(deliverers.rows.filter(({ id }) => [20, 22].includes(id))).toEqual([])
})
