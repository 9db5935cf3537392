/*
 * Drives the list of cloud devices in the browser and compares what it shows with the records that
 * the demo platform keeps. The same list is opened as merchant, clerk and admin, because the role
 * decides what may be done there. The tests lean on devices the demo already has, such as 前台小票机,
 * and find them by their title. Failures are queued in `platform.troubles` before the click that
 * should meet them.
 */
import { chooseOption, expect, test } from '../fixtures'
import { button, row } from '../page'
import { outwaitClickGuard } from '../twoClicks'

const address = '/business/config/printer/list'
const saved = { merchant: { merchantId: 1 } }

test('a device is added, changed and deleted; the form follows its model', async ({ open, demo: { platform } }) => {
  const page = await open(address, { as: 'merchant', saved })
  await page.getByRole('button', { name: '添加设备' }).click()
  const form = page.getByRole('dialog', { name: '添加' })
  // Confirming the untouched form must bring up all three messages together, not one after
  // another.
  await button(page, '确认').click()
  for (const text of ['名称不能为空', '设备编号不能为空', '设备密钥不能为空'])
    await expect(form.getByText(text)).toBeVisible()

  // Walks down a nested menu, one click per level: first the brand, then the kind of device. The
  // exact match keeps a title from also matching a longer one that contains it.
  const choose = async (...path: string[]) => {
    await form.getByLabel('设备品牌').click()
    for (const title of path) await page.getByRole('menuitem', { name: title, exact: true }).click()
  }
  // The speaker comes first to show that the fields follow the model: it has a version, preset to
  // 1, and no copies. Changing to the label printer brings the copies back.
  await choose('博瑞皓科', '云音箱')
  await expect(form.getByLabel('版本号')).toHaveValue('1')
  await expect(form.getByText('打印次数')).toBeHidden()
  await choose('飞鹅云', '标签')
  await form.getByLabel('设备名称').fill('杯贴机')
  // The spaces are deliberate: the record below must hold '9981' without them.
  await form.getByLabel('设备编号').fill(' 9981 ')
  await form.getByLabel('设备密钥').fill('key')
  await form.getByText('整单', { exact: true }).click()
  // The copies are left empty here, yet the stored device gets `times: 99`, so an empty box still
  // ends up as a number.
  await expect(form.getByRole('textbox', { name: '打印次数' })).toHaveValue('')
  await button(page, '确认').click()
  await expect(page.getByText('添加成功')).toBeVisible()
  await expect(row(page, '杯贴机')).toContainText('飞鹅云/标签')
  expect(platform.records.cloudPrinters.rows.at(-1)).toMatchObject({
    merchant_id: 1,
    brand: 8,
    status: 1,
    print_data: { sn: '9981', title: '杯贴机', times: 99, action_type: [] },
  })

  // A cancelled edit must leave no trace, neither in the row nor in the form when it is opened
  // again. Only the second, confirmed edit changes the row.
  await row(page, '杯贴机').getByRole('button', { name: '编辑' }).click()
  const editing = page.getByRole('dialog', { name: '编辑' })
  await editing.getByLabel('备注/位置').fill('吧台')
  await editing.getByRole('button', { name: '取消' }).click()
  await expect(row(page, '杯贴机')).not.toContainText('吧台')
  await row(page, '杯贴机').getByRole('button', { name: '编辑' }).click()
  await expect(editing.getByLabel('备注/位置')).toHaveValue('')
  await editing.getByLabel('备注/位置').fill('吧台')
  await button(page, '确认').click()
  await expect(row(page, '杯贴机')).toContainText('吧台')

  await row(page, '杯贴机').getByRole('button', { name: '删除' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('删除成功')).toBeVisible()
  await expect(row(page, '杯贴机')).toHaveCount(0)
})

test('devices are filtered, watched and, with the permission, switched', async ({
  open,
  page,
  browser,
  demo: { platform },
}) => {
  await open(address, { as: 'merchant', saved })
  await row(page, '后厨摄像头').getByRole('button', { name: '直播' }).click()
  await expect(page.getByRole('dialog', { name: '后厨摄像头直播' }).locator('video')).toHaveAttribute(
    'src',
    /login\.mp4$/,
  )
  await page.keyboard.press('Escape')
  // Closing the dialog has to remove the video element altogether, not just hide it.
  await expect(page.locator('video')).toHaveCount(0)

  // Looks the record up anew at each call, so it can be polled and shows what the server holds,
  // whatever the switch looks like.
  const stored = () => platform.records.cloudPrinters.rows.find(({ title }) => title === '前台小票机')!.status
  await row(page, '前台小票机').locator('.el-switch').click()
  await expect(row(page, '前台小票机').getByRole('switch')).not.toBeChecked()
  // The switch turns before the answer comes.
  await expect.poll(stored).toBe(2)
  // Fails just the next status change. The switch is off by now, so the refused click tries to
  // turn it on, and it must end up off again.
  platform.troubles.push({ path: 'merchant/updateCloudPrinterStatus', times: 1, code: 50000, msg: '设备忙' })
  await outwaitClickGuard(page)
  await row(page, '前台小票机').locator('.el-switch').click()
  await expect(page.getByText('设备忙')).toBeVisible()
  await expect(row(page, '前台小票机').getByRole('switch')).not.toBeChecked()
  // The device is off, so filtering by the normal state must drop it from the list.
  await chooseOption(page, '状态', '正常')
  await page.getByRole('button', { name: '查找' }).click()
  await expect(row(page, '前台小票机')).toHaveCount(0)

  // The clerk gets a browser context of its own, so that its storage and sign-in don't mix with
  // the merchant's, whose page stays open.
  const clerk = await open(address, {
    as: 'clerk',
    saved,
    page: await (await browser.newContext({ locale: 'zh-CN' })).newPage(),
  })
  await row(clerk, '前台小票机').locator('.el-switch').click()
  await expect(clerk.getByText('您没有此权限，请联系店主')).toBeVisible()
  // The status is still the 2 that the merchant left: the refused click changed nothing on the
  // server.
  expect(stored()).toBe(2)
})

test('the platform releases a device from its own account at the vendor', async ({ open }) => {
  const page = await open(address, { as: 'admin', saved })
  await row(page, '前台小票机').getByRole('button', { name: '编辑' }).click()
  await page.getByRole('button', { name: '解绑' }).click()
  await expect(page.getByText('解绑成功')).toBeVisible()
})

test("a printer's copies don't become a speaker's version; the help lines are shown", async ({ open, demo }) => {
  const page = await open(address, { as: 'admin', saved })
  await row(page, '前台小票机').locator('.device-state').hover()
  await expect(page.getByRole('tooltip').getByText('正常 设备在线且工作正常', { exact: true })).toBeVisible()
  await row(page, '前台小票机').getByRole('button', { name: '编辑' }).click()
  const form = page.getByRole('dialog', { name: '编辑' })
  await expect(form).toContainText('若包含内容“[非收银]” 则该设备不处理结算订单')
  await expect(form).toContainText('超级管理员可以在 系统设置 > 云设备密钥中 设置默认的ID和密钥')
  // A printer's copies and a speaker's version share the field `print_data.times`. The copies are
  // touched here before the brand changes, so a value carried over would show up in the record; it
  // must be the speaker's own 1.
  await form.getByText('每商品', { exact: true }).click()
  await form.getByLabel('设备品牌').click()
  for (const name of ['博瑞皓科', '云音箱']) await page.getByRole('menuitem', { name, exact: true }).click()
  await button(page, '确认').click()
  await expect
    .poll(() => demo.platform.records.cloudPrinters.rows.find(({ title }) => title === '前台小票机'))
    .toMatchObject({ brand: 100, print_data: { times: 1 } })
})
