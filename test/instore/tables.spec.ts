import { chooseOption, expect, goTo, test } from '../fixtures'
import { button, confirm, row } from '../page'
import { outwaitClickGuard } from '../twoClicks'

test('a batch of tables is checked and added', async ({ open, demo }) => {
  const page = await open('/business/store/table/list?mid=1', { as: 'merchant' })
  await page.getByRole('button', { name: '批量新增桌台' }).click()
  const drawer = page.getByRole('dialog', { name: '批量添加' })
  await chooseOption(drawer, '区域', '大厅')
  await chooseOption(drawer, '类型', '小桌')
  await drawer.getByPlaceholder('请输入桌号前缀').fill('C')
  await drawer.getByPlaceholder('起始号码').fill('5')
  await drawer.getByPlaceholder('结束号码').fill('3')
  await drawer.getByRole('button', { name: '确认' }).click()
  await expect(drawer.getByText('请输入正确的桌号范围')).toBeVisible()
  await drawer.getByPlaceholder('结束号码').fill('7')
  await drawer.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('批量添加成功')).toBeVisible()
  expect(demo.platform.records.diningTables.rows.filter(({ title }) => title.startsWith('C'))).toHaveLength(3)

  // How many guests a type of table seats may be left open.
  await goTo(page, '/business/store/table/types')
  await page.getByRole('row', { name: '小桌' }).getByRole('button', { name: '编辑' }).click()
  const type = page.getByRole('dialog')
  await type.getByLabel('最多人数').fill('')
  await type.getByRole('button', { name: '确认' }).click()
  await expect(type).toBeHidden()
  expect(demo.platform.records.tableTypes.rows.find(({ title }) => title === '小桌')!.max).toBeNull()
})

test('a batch of settings applies what was changed', async ({ open }) => {
  const page = await open('/takeout/config/merchant/store', { as: 'admin' })
  await page.getByPlaceholder('请输入自动确认取餐时间').fill('45')
  await page.getByText('全部商户').click()
  await page.getByRole('button', { name: '保存配置' }).click()
  await expect(page.getByText('全部商户单独设置过的内容将被覆盖')).toBeVisible()
  await outwaitClickGuard(page)
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await expect(page.getByText('保存配置成功')).toBeVisible()

  const shop = await open('/business/store/config?mid=1', { as: 'merchant' })
  await expect(shop.getByPlaceholder('请输入自动确认取餐时间')).toHaveValue('45')
})

test("a table's links and the displays' links are copied", async ({ open, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const page = await open('/business/store/table/list?mid=1', { as: 'merchant' })
  const copied = () => page.evaluate(() => navigator.clipboard.readText())
  await page.getByRole('button', { name: '链接/码/海报' }).first().hover()
  await page.getByRole('button', { name: '微信明文Scheme' }).click()
  await expect.poll(copied).toMatch(/^weixin:.*query=q=mode%3Dpoly/)

  await goTo(page, '/business/store/config')
  await page.getByRole('tab', { name: '店内入口' }).click()
  await page.getByRole('button', { name: /收银排队 / }).click()
  await expect
    .poll(copied)
    .toMatch(
      /^http:\/\/localhost:\d+\/#\/business\/store\/queue\/process\?type=2&mid=1&mobile=\d+&source=MERCHANT&safeToken=.+/,
    )
})

test('a table with guests is not deleted: its open bill would leave the floor', async ({ open, demo }) => {
  const page = await open('/business/store/table/list?mid=1', { as: 'merchant' })
  const { diningTables } = demo.platform.records
  const remove = async (title: string) => {
    await button(row(page, title), '删除').click()
    await confirm(page)
  }
  await remove('A03')
  await expect(page.getByText('A03 正在使用，请先结账清台')).toBeVisible()
  await remove('A05')
  await expect(page.getByText('删除成功')).toBeVisible()
  const titles = diningTables.rows.filter(({ merchant_id }) => merchant_id === 1).map(({ title }) => title)
  expect(titles).toContain('A03')
  expect(titles).not.toContain('A05')
})
