import { expect, test } from '../fixtures'

test('the base information is checked and saved', async ({ open, demo }) => {
  const page = await open('/business/config/index/baseConfig?mid=1', { as: 'merchant' })
  await page.getByLabel('卖家说').fill('一二三四五六七八九十一二三')
  await page.getByRole('button', { name: '保存' }).click()
  await expect(page.getByText('卖家说太长啦')).toBeVisible()
  await page.getByLabel('卖家说').fill('现炒现卖')
  await page.getByRole('button', { name: '保存' }).click()
  await expect(page.getByText('保存配置成功')).toBeVisible()
  expect(demo.platform.records.merchants.get(1).seller_said).toBe('现炒现卖')
})

test('an application is filled from a picture and filed; opening it again keeps the corrections', async ({
  open,
  demo,
}) => {
  demo.platform.settings.set('incoming:1', { status: 2, reason: [{ reject_reason: '<b>照片不清</b>' }] })
  demo.platform.records.merchants.get(1).business_license = 'image/license.png'
  const page = await open('/business/config/index/baseConfig?active=2&mid=1', { as: 'merchant' })
  await expect(page.getByText('<b>照片不清</b>')).toBeVisible()
  await expect(page.getByLabel('身份证姓名')).toHaveValue('林晓峰')

  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '上传人像面' }).click()
  await (await chooser).setFiles({ name: 'card.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await expect(page.getByLabel('管理员证件号')).toHaveValue('530900199005120016')

  await page.getByLabel('开户名称').fill('手填的户名')
  await page.getByLabel('商户名称').fill('改过的名称')
  await expect(page.getByLabel('门店名称')).toHaveValue('改过的名称')
  await page.getByRole('button', { name: '提交进件资料' }).click()
  await expect(page.getByText('平台初审中')).toBeVisible()

  const recognized = page.waitForResponse(/recognizeLicenseImage/)
  await page.reload()
  await (await recognized).finished()
  await expect(page.getByLabel('开户名称')).toHaveValue('手填的户名')
  await expect(page.getByLabel('商户名称')).toHaveValue('改过的名称')
})
