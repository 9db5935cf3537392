/*
 * Tests the pick-up lockers of a delivery station, as admin and as an area's agent. Adding,
 * editing and viewing all go through one drawer, which `lockerDrawer` looks up afresh each time,
 * so the tests also check that nothing from its last use stays behind. What was saved is compared
 * with the demo platform's records, and the search for orders with the request it sends.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { row } from '../page'

const address = '/takeout/delivery/station/locker'
const lockerDrawer = (page: Page) => page.getByRole('dialog', { name: '取货柜' })

test('lockers are added one by one, changed and removed', async ({ open, demo: { platform } }) => {
  const page = await open(address, { as: 'admin' })
  // On the second call the empty name shows that the form kept nothing of the locker added before.
  // Each call also tries to save without a name first, which must be refused.
  const add = async (name: string) => {
    await page.getByRole('button', { name: '添加' }).click()
    await expect(lockerDrawer(page).getByLabel('名称')).toHaveValue('')
    await lockerDrawer(page).getByRole('button', { name: '保存' }).click()
    await expect(page.getByText('请填写取货柜名称')).toBeVisible()
    await lockerDrawer(page).getByLabel('名称').fill(name)
    await lockerDrawer(page).getByLabel('设备ID').fill(' D-1 ')
    await lockerDrawer(page).getByRole('button', { name: '保存' }).click()
    await expect(row(page, name)).toContainText('D-1')
  }
  await add('东门取货柜')
  await add('西门取货柜')
  // The id was typed as ' D-1 ' and is stored without the spaces. Type and area were never
  // touched, so 3 and 0 are the form's own values.
  expect(platform.records.lockers.rows.slice(-2)).toMatchObject([
    { title: '东门取货柜', device_id: 'D-1', types: 3, area_id: 0 },
    { title: '西门取货柜' },
  ])

  // Lets one loading of the locker fail. Saving stays disabled until the reload succeeds, so a
  // form that was never filled can't overwrite the record.
  platform.troubles.push({ path: 'delivery/box', times: 1, code: 50000, msg: '稍后再试' })
  await row(page, '东门取货柜').getByRole('button', { name: '编辑' }).click()
  await expect(lockerDrawer(page).getByRole('button', { name: '保存' })).toBeDisabled()
  await lockerDrawer(page).getByRole('button', { name: '重新加载' }).click()
  await expect(lockerDrawer(page).getByLabel('名称')).toHaveValue('东门取货柜')
  await lockerDrawer(page).getByText('百为', { exact: true }).click()
  await lockerDrawer(page).getByRole('button', { name: '保存' }).click()
  await expect(row(page, '东门取货柜')).toContainText('百为')

  await row(page, '西门取货柜').getByRole('button', { name: '删除' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(row(page, '西门取货柜')).toHaveCount(0)
  // Clicks the element around the checkbox instead of the input itself. With a row selected, the
  // search button must be gone.
  await row(page, '东门取货柜').getByRole('checkbox').locator('..').click()
  await expect(page.getByRole('button', { name: '查找' })).toBeHidden()
})

test('a locker tells its cells, its place and its orders', async ({ open, demo: { platform } }) => {
  const page = await open(`${address}?area_id=2`, { as: 'admin' })
  // The header counts as a row, so 2 means a single locker in area 2; in the same way, the 11 rows
  // of the history below are ten orders.
  await expect(page.getByRole('row')).toHaveCount(2)
  await row(page, '科创中心').getByRole('button', { name: '查看设备' }).click()
  await expect(lockerDrawer(page).getByText('小格剩余数量15')).toBeVisible()
  await expect(lockerDrawer(page).locator('.map-select')).toBeVisible()
  await lockerDrawer(page).getByRole('tab', { name: '订单历史' }).click()
  await expect(lockerDrawer(page).getByRole('row')).toHaveCount(11)
  // Registered before the search is sent, since a request that had already left would not be seen.
  const asked = page.waitForRequest((request) => request.url().includes('boxOrderList'))
  await lockerDrawer(page).getByPlaceholder('开始日期').fill('2026-01-05')
  await lockerDrawer(page).getByPlaceholder('结束日期').fill('2026-01-06')
  await page.keyboard.press('Enter')
  await lockerDrawer(page).getByRole('button', { name: '查找' }).click()
  const query = Object.fromEntries(new URL((await asked).url()).searchParams)
  // The chosen days count in full, from the first second of the 5th to the last of the 6th, in
  // local time. Each bound is sent under two names, so `start` equals `timeStart`.
  const [start, end] = ['2026-01-05T00:00:00', '2026-01-06T23:59:59'].map((time) => String(Date.parse(time)))
  expect(query).toEqual({ id: '2', page: '1', start, end, timeStart: start, timeEnd: end })

  await page.keyboard.press('Escape')
  // Changed behind the page's back: the drawer must load the locker again when it is reopened, and
  // then shows no position.
  platform.records.lockers.get(2).status = 2
  await row(page, '科创中心').getByRole('button', { name: '查看设备' }).click()
  await expect(lockerDrawer(page).getByText('暂无定位')).toBeVisible()
})

test('an agent sees the lockers of its area, without a choice of areas', async ({ open }) => {
  // The agent's area comes from the saved state and not from the address, so lockers of area 2
  // such as 科创中心 must be missing.
  const page = await open(address, { as: 'agent', saved: { agent: { areaId: 1 } } })
  await expect(row(page, '学府佳园')).toBeVisible()
  await expect(row(page, '科创中心')).toHaveCount(0)
  await expect(page.getByText('区域信息')).toBeHidden()
})
