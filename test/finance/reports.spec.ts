/*
 * Checks what the report screens hand out: workbooks, a PDF and documents sent off for signing.
 * The exports are parsed from the downloaded files and compared cell by cell, while the signing
 * tests watch the request to `open/cli`. Failures are staged inside the browser, by replacing
 * `window.open` or answering a route, so each staged answer stays in force for the later attempts
 * of its test.
 */
import { readFileSync } from 'node:fs'
import { chooseOption, expect, test } from '../fixtures'
import { button, chooseRadio, confirm } from '../page'
import { outwaitClickGuard } from '../twoClicks'
import { bodyRows, exported } from './financePage'

const reports = '/takeout/finance/report'
const admin = { as: 'admin' } as const
const agreement = '我已知晓，发起签章'

test('the income report names the quarter of its rows, and an empty quarter makes no file', async ({ open }) => {
  const page = await open(`${reports}/income`, admin)
  await expect(page.getByRole('columnheader', { name: '特许权使用费' })).toBeAttached()
  await chooseOption(page, '年份', '2025年')
  // The year brings its newest quarter, so no other rows ever stand under its name.
  await expect(page.getByText('该数据来源于2025-Q4季度')).toBeVisible()
  await expect(bodyRows(page)).toHaveCount(10)
  const { name, sheet, cells } = await exported(page, '导出全部')
  expect(name).toBe('平台内的经营者和从业人员收入信息报送表2025Q4.xlsx')
  expect(sheet.getCell(4, 16).text).toBe('收入所属期间：2025年10月01日至2025年12月31日')
  // Three rows follow the data, which begins in row 10. The serial number is therefore the row
  // less 9: row 1500 would carry 1491.
  const last = sheet.rowCount - 3
  // The page shows 10 rows, yet the file must hold the whole quarter.
  expect(last - 9).toBeGreaterThan(1000)
  expect(cells(last).slice(0, 2)).toEqual([last - 9, '否'])
  expect(cells(last)).toHaveLength(31)
  expect(sheet.getCell(last, 2).dataValidation.formulae).toEqual(['"是,否"'])
  expect(sheet.getCell(last + 2, 15).text).toContain('互联网平台企业（签章）：')

  await chooseOption(page, '季度', '第三季度 (7-9月)')
  await outwaitClickGuard(page)
  await button(page, '电子签章').press('Enter')
  await confirm(page, agreement)
  await expect(page.getByText('导出失败')).toBeVisible()
})

test('both identity forms fill their templates', async ({ open }) => {
  const page = await open(`${reports}/operator`, admin)
  const tax = await exported(page, '导出全部')
  expect(tax.cells(6)).toHaveLength(23)
  expect(tax.sheet.getCell(3, 1).text).toContain('云岭青禾')
  await chooseRadio(page, '工商')
  await expect(bodyRows(page).first()).toContainText('食品经营许可证')
  await outwaitClickGuard(page)
  const market = await exported(page, '导出全部')
  // Row 3 holds the field names and row 4 the first record. A repeated name would collapse into
  // one key and miss the count of 57.
  const record = Object.fromEntries(market.cells(3).map((field, index) => [field, market.cells(4)[index]]))
  expect(Object.keys(record)).toHaveLength(57)
  expect(record).toMatchObject({
    id: 1,
    main_type: 1,
    bus_sdate: '2025年10月1日',
    site_url: expect.stringMatching(/merchant_id=1$/),
  })
})

test('a seal tells a blocked window, an empty address and a refused upload', async ({ open }) => {
  const page = await open(`${reports}/income`, admin)
  // A blocked window also makes `window.open` return null. `void` keeps `evaluate` from trying to
  // return the function itself.
  await page.evaluate(() => void (window.open = () => null))
  const seal = async () => {
    await outwaitClickGuard(page)
    // The last notice may still cover the button.
    await button(page, '电子签章').press('Enter')
    await confirm(page, agreement)
  }
  const again = button(page, '签章发起成功未跳转？点此跳转')
  const [flow] = await Promise.all([page.waitForRequest('**/open/cli'), seal()])
  // The signing service fetches the file from there, though its name has no ending.
  const stored = await fetch(flow.postDataJSON().docs[0].downloadUrl)
  // An xlsx workbook is a ZIP archive, and those begin with the letters PK.
  expect(Buffer.from(await stored.arrayBuffer()).toString('latin1', 0, 2)).toBe('PK')
  await expect(page.getByText('签章发起成功，请点击页面上方按钮跳转')).toBeVisible()
  await expect(again).toBeVisible()

  await page.route('**/open/cli', (route) => route.fulfill({ json: { code: 20000, data: { url: '' } } }))
  await seal()
  await expect(page.getByText('签署链接为空')).toBeVisible()
  // The button led to the earlier contract, so it has to go once a newer attempt has failed.
  await expect(again).toHaveCount(0)

  // 202 lies in the success range, yet the page must report the upload as failed.
  await page.route(/\/storage\/?[^.]*$/, (route) => route.fulfill({ status: 202, body: '' }))
  await seal()
  await expect(page.getByText('上传失败')).toBeVisible()
})

test('the enterprise report is saved as a PDF without its scripts, and signed', async ({ open, demo }) => {
  // The cell's height pushes the PDF onto a second page, and the image's handler would leave `ran`
  // on the window if it were run.
  const values = `<table><tr><td style="height: 1500px">高表格<img src="/favicon.ico" onload="window.ran = true"></td></tr></table>`
  demo.platform.settings.set('config/finance', { values })
  const page = await open(`${reports}/enterprise`, admin)
  await expect(page.frameLocator('.tox-edit-area iframe').getByText('高表格')).toBeAttached()
  await button(page, '导出并发起签章').click()
  // All the waits begin before the confirmation, as its effects may come in any order.
  const [download, signing, flow] = await Promise.all([
    page.waitForEvent('download'),
    page.waitForEvent('popup'),
    page.waitForRequest('**/open/cli'),
    confirm(page, agreement),
    // A slow new window would outlast the notice.
    expect(page.getByText('合同发起成功,即将跳转')).toBeVisible(),
  ])
  const name = download.suggestedFilename()
  expect(name).toMatch(/^互联网平台企业基本信息报送表\d{4}Q\d\.pdf$/)
  // The word boundary keeps `/Type /Pages`, the node of the page tree, out of the count.
  expect(readFileSync(await download.path(), 'latin1').match(/\/Type \/Page\b/g)).toHaveLength(2)
  expect(flow.postDataJSON()).toMatchObject({ title: name.slice(0, -4), docs: [{ fileName: name }] })
  await signing.waitForURL(/sign/)
  expect(await signing.evaluate(() => window.opener)).toBeNull()
  expect(await page.evaluate(() => 'ran' in window)).toBe(false)
  await expect(page.locator('.pdf-source')).toHaveCount(0)
})
