/*
 * Works through the admin's list of short links: editing, renewing, creating in batches and
 * declaring a shop's code to Alipay. The checks look at three places: the body of the request that
 * a press sends, the record in the demo platform and, for batches, the downloaded workbook.
 * Refusals are tested by saving too early or with a wrong value, then correcting it in the same
 * dialog.
 */
import type { Page } from '@playwright/test'
import ExcelJS from 'exceljs'
import { expect, test } from '../fixtures'
import { button, sentBy } from '../page'
import { outwaitClickGuard } from '../twoClicks'

const address = '/takeout/app/short_link/list'
const edit = (page: Page, title: string) =>
  page.getByRole('row').filter({ hasText: title }).getByRole('button', { name: '编辑' }).click()

test('editing a short link changes its target, keeps its key and sends the days that are left', async ({
  open,
  demo,
}) => {
  const stored = demo.platform.records.linkCodes.rows.find(({ title }) => title === '春日活动短链')!
  // Makes the time left slightly shorter than stored. The form must still show 60 days and send
  // 60, so saving an untouched expiry doesn't cost a day.
  stored.expiration_time! -= 5000
  // A copy is needed because the stored record itself is changed by the save. The form edits code,
  // the target, while path has to come through unchanged.
  const before = { ...stored }
  const page = await open(address, { as: 'admin' })
  await edit(page, stored.title)
  await expect(page.getByLabel('过期时间')).toHaveValue('60')
  await expect(page.getByLabel('跳转路径')).toHaveValue(before.code!)
  await page.getByLabel('跳转路径').fill('pages/activity/summer')
  const sent = await sentBy(page, 'merchant/updateLinkCode', () => button(page, '确认').click())
  expect(sent).toMatchObject({ id: stored.id, expiration_time: 60 })
  await expect(page.getByRole('cell', { name: 'pages/activity/summer' })).toBeVisible()
  expect(stored.path).toBe(before.path)
})

test('a link that has expired asks for a new expiry', async ({ open }) => {
  const page = await open(address, { as: 'admin' })
  await edit(page, '去年中秋短链')
  // Only the title is changed at first, which shows that an expired link can't be saved on its old
  // expiry even if the edit is about something else.
  await page.getByLabel('标题').fill('今年中秋短链')
  await button(page, '确认').click()
  await expect(page.getByText('链接已过期，请填写新的过期时间')).toBeVisible()
  await page.getByLabel('过期时间').fill('7')
  const sent = await sentBy(page, 'merchant/updateLinkCode', () => button(page, '确认').click())
  expect(sent).toMatchObject({ title: '今年中秋短链', expiration_time: 7 })
})

test('an expiry beyond the limit is refused, not cut', async ({ open, demo }) => {
  const page = await open(address, { as: 'admin' })
  await button(page, '添加链接').click()
  await page.getByText('关注二维码', { exact: true }).last().click()
  await page.getByLabel('过期时间').fill('31')
  await page.getByLabel('过期时间').blur()
  await button(page, '确认').click()
  await expect(page.getByText('过期时间需小于30天')).toBeVisible()
  // The refused 31 must stay in the field after it loses focus. Cut to the limit, it would be
  // saved as something nobody typed.
  await expect(page.getByLabel('过期时间')).toHaveValue('31')
  // The missing first letter is deliberate: inkCode matches both LinkCode and linkCode. Reading
  // the list is allowed, hence the exception for GET.
  expect(demo.platform.seen.some(({ path, method }) => method !== 'GET' && path.includes('inkCode'))).toBe(false)
})

test('a batch of empty codes is written to a file at once', async ({ open }) => {
  const page = await open(address, { as: 'admin' })
  await button(page, '添加链接').click()
  await button(page, '批量生成空码').click()
  await page.getByLabel('空码前缀').fill('桌码')
  await button(page, '保存').click()
  await expect(page.getByText('请输入起始号码', { exact: true })).toBeVisible()
  await page.getByPlaceholder('起始号码').fill('1')
  await page.getByPlaceholder('结束号码').fill('20')
  const downloading = page.waitForEvent('download')
  await button(page, '保存').click()
  const file = await downloading
  expect(file.suggestedFilename()).toMatch(/^链接_活码/)
  const sheet = (await new ExcelJS.Workbook().xlsx.readFile(await file.path())).worksheets[0]!
  // One heading row and the codes 1 to 20 make 21.
  expect(sheet.rowCount).toBe(21)
  // Row values in ExcelJS start at index 1, so slicing from 2 drops the empty slot and the first
  // column.
  expect((sheet.getRow(2).values as unknown[]).slice(2)).toEqual([
    '桌码1',
    '聚合码',
    '永久',
    expect.stringMatching(/redirect\?mode=urllink&scene=\d+$/),
  ])
  await expect(page.getByText('桌码20')).toBeVisible()
})

test("a shop's code is declared to Alipay with the shop's name", async ({ open, demo }) => {
  const page = await open(address, { as: 'admin' })
  await edit(page, '门口立牌')
  await expect(page.getByLabel('门店名称')).toHaveValue(demo.platform.records.merchants.get(2).title)
  await page.getByLabel('蚂蚁门店ID').fill('')
  await button(page, '物料申报').click()
  await expect(page.getByText('请先输入蚂蚁门店信息')).toBeVisible()
  await page.getByLabel('蚂蚁门店ID').fill('2088')
  // Tab moves the focus on from the field, and Enter then has to trigger the declaration from the
  // keyboard.
  await page.getByLabel('蚂蚁门店ID').press('Tab')
  const sent = page.waitForRequest(/declareLinkCodeToAlipay/)
  await page.keyboard.press('Enter')
  await expect(page.getByText('申报成功')).toBeVisible()
  expect((await sent).postDataJSON()).toMatchObject({
    ali_shop_id: '2088',
    url: expect.stringContaining('mode=urllink'),
  })

  // Recognised by the link's title in its body. The shop id must be saved with the link too, not
  // just declared.
  const saved = page.waitForRequest((request) => !!request.postData()?.includes('门口立牌'))
  await outwaitClickGuard(page)
  await button(page, '确认').click()
  expect((await saved).postDataJSON()).toMatchObject({ ali_shop_id: '2088' })
})
