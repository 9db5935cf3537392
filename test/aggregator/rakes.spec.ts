/*
 * Checks the body that the pull and push rake screens send when they are saved. Both tests go
 * through one helper, which returns the parsed request, so they assert on what leaves the browser
 * and not on what is stored.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { notice } from '../page'
import { outwaitClickGuard } from '../twoClicks'

/**
 * The name is that of the button that finally sends: the save button itself, or 确定 when a
 * confirmation was opened beforehand. Without a request this waits until it times out, so a
 * refused save can't go through it.
 */
async function save(page: Page, name = '保存配置') {
  await outwaitClickGuard(page)
  const sent = page.waitForRequest(/merchant\/pu(ll|sh)RakeList/)
  await page.getByRole('button', { name, exact: true }).click()
  return (await sent).postDataJSON()
}

test('whatever is changed ticks the rule, and picks travel only with their scope', async ({ open }) => {
  const page = await open('/sv/config/merchant/pullRake', { as: 'admin' })
  const tick = page.getByRole('checkbox', { name: '抽成方式' })
  await expect(page.getByText('请勾选要同步的设置')).toBeVisible()
  await page.getByLabel('至低抽成').fill('0.3')
  await expect(tick).toBeChecked()
  await page.getByText('固定金额').click()
  await page.getByRole('textbox', { name: '固定金额' }).fill('1.5')

  await page.getByText('指定商户').click()
  // Pressed directly, since the missing shops stop this save before anything is sent.
  await page.getByRole('button', { name: '保存配置' }).click()
  await expect(notice(page, '请选择商户')).toBeVisible()
  await page.getByRole('row').nth(1).locator('.el-checkbox').click()
  await page.getByRole('button', { name: '确认选择' }).click()
  await page.getByRole('button', { name: '选择应用' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '选择', exact: true }).first().click()
  // The keys cover the whole rule, even fields left alone here such as rake_max.
  expect(await save(page)).toMatchObject({
    pull_rake: { rake_method: 1, rake_fix: 1.5, rake_min: 0.3 },
    keys: ['rake_method', 'rake_fix', 'rake_min', 'rake_max', 'rake_delivery_percent', 'area_list'],
    merchant_ids: [expect.any(Number)],
    app_bind_area_id: expect.any(Number),
    is_default: 2,
  })

  // Shops and app were picked for that save alone.
  await expect(tick).not.toBeChecked()
  await page.getByLabel('至低抽成').fill('0.4')
  await page.getByText('全部商户').click()
  await page.getByRole('button', { name: '保存配置' }).click()
  // The exact list of names is compared, because a partial match would let a leftover merchant_ids
  // or app_bind_area_id pass unnoticed.
  expect(Object.keys(await save(page, '确定')).sort()).toEqual([
    'area_list',
    'is_default',
    'keys',
    'pull_rake',
    'select',
  ])
})

test('the push rake is saved under its own field', async ({ open }) => {
  const page = await open('/sv/config/merchant/pushRake', { as: 'admin' })
  await page.getByLabel('抽成比例').fill('4')
  await page.getByRole('switch', { name: '是否设为默认' }).press('Space')
  expect(await save(page)).toMatchObject({ push_rake: { rake_delivery_percent: 4 } })
})
