import { expect, goTo, test } from '../fixtures'
import { button } from '../page'
import { answerSpeeds, expectOneAction, outwaitClickGuard } from '../twoClicks'

test('files are moved and deleted; a type without folders takes no upload until it has one', async ({ open, demo }) => {
  const page = await open('/file/index', { as: 'admin' })
  const cards = page.getByRole('list', { name: '文件', exact: true }).getByRole('listitem')
  await expect(cards).toHaveCount(12)
  await cards.nth(0).click()
  await cards.nth(1).click()
  await button(page, '移动').click()
  await expect(page.getByRole('menuitem', { name: '商户门头' })).toBeDisabled()
  demo.platform.troubles.push({ path: 'file/files', times: 1, code: 50000, msg: '稍后再试' })
  await page.getByRole('menuitem', { name: '待整理' }).click()
  await expect(page.getByText('稍后再试')).toBeVisible()
  await expect(page.getByText('2/12 已选')).toBeVisible()
  await outwaitClickGuard(page)
  await button(page, '移动').click()
  await page.getByRole('menuitem', { name: '待整理' }).click()
  await expect(page.getByText('移动成功')).toBeVisible()
  await button(page, '待整理').click()
  await expect(cards).toHaveCount(2)

  const search = page.getByRole('textbox', { name: '请输入文件名' })
  await search.fill('没有这个文件')
  await search.press('Enter')
  await expect(cards).toHaveCount(0)
  await search.fill('')
  await button(page, '商户门头').click()
  await expect(cards).not.toHaveCount(0)

  await page.getByRole('tab', { name: '其他文件' }).click()
  await expect(cards).toHaveCount(1)
  await button(page, '全选').click()
  await button(page, '删除').click()
  await button(page, '确定').click()
  await button(page, '删除文件夹合同文件').click()
  await button(page, '确定').click()
  await expect(page.getByText('文件列表')).toBeVisible()
  await expect(button(page, '上传文件')).toBeDisabled()

  await button(page, '新建文件夹').click()
  await expect(page.getByPlaceholder('请输入文件夹名')).toBeFocused()
  await page.keyboard.type('资料')
  await page.keyboard.press('Enter')
  await button(page, '上传文件').click()
  const file = (name: string) => ({ name, mimeType: 'text/plain', buffer: Buffer.from(name) })
  await page.locator('input[type=file]').setInputFiles([file('a.txt'), file('b.txt')])
  await expect(page.locator('.file-card')).toHaveCount(2)
})

test('the contract list searches by the address, asks before a lost start is repeated, and leads on to the registration', async ({
  open,
  demo,
}) => {
  const signed = demo.platform.records.signFlows.rows.at(-1)!
  signed.start -= 90 * 86400
  const { title, signers } = signed
  const mobile = signers[1]!.psnSigner!.psnAccount!.accountMobile
  const page = await open(`/file/agreement/list?keyword=${mobile}&keywordType=1`, { as: 'admin' })
  await page
    .getByRole('row')
    .filter({ hasText: `个人 ${mobile}` })
    .first()
    .getByRole('button', { name: '下载' })
    .click()
  await expect(page.getByRole('region', { name: '合同' })).toContainText(`${title}.pdf`)
  await page.keyboard.press('Escape')

  await button(page, '发起合同').click()
  const subject = page.getByPlaceholder('请输入合同主题')
  await subject.fill('场地合同')
  await subject.press('Enter')
  await expect.poll(() => demo.platform.records.signFlows.rows.at(-1)!.title).toBe('场地合同')
  const flows = demo.platform.records.signFlows.rows.length
  await outwaitClickGuard(page)
  await button(page, '确 定').click()
  await expect(page.getByText('这份合同已经发起')).toBeVisible()
  await outwaitClickGuard(page)
  await button(page, '不用了').click()
  expect(demo.platform.records.signFlows.rows).toHaveLength(flows)
  // What was sent is not unsaved.
  expect(await goTo(page, '/file/index')).toBe('/file/index')
  await goTo(page, '/file/agreement/list')
  await button(page, '发起合同').click()
  demo.platform.troubles.push({ path: 'open/cli', times: 9, drop: true })
  await subject.fill('供货合同')
  await button(page, '确 定').click()
  await expect(page.getByText('未收到结果，请核对后再试')).toBeVisible()
  demo.platform.troubles.length = 0
  await subject.fill('供货合同二')
  await outwaitClickGuard(page)
  await button(page, '确 定').click()
  await expect(page.getByText('刚才的发起签署未收到系统响应')).toBeVisible()
  await page.getByRole('dialog', { name: '再次发起签署' }).getByRole('button', { name: '先去核对' }).click()
  await button(page, '取 消').click()

  demo.platform.settings.set('signing', { stage: 'profile' })
  await button(page, '查找').click()
  await expect(button(page, '前去处理')).toBeVisible()
})

for (const speed of answerSpeeds) {
  test(`two clicks start one charged flow (${speed})`, async ({ open, demo }) => {
    const page = await open('/article/agreement/split?fp=甲公司&fpName=张三&sp=商户_李四&mno=7', { as: 'admin' })
    await expect(page.frameLocator('iframe').first().locator('body')).toContainText('李四')
    await button(page, '发起合同').click()
    await expectOneAction(demo, button(page, '我已知晓，发起合同'), ['file/token'], speed)
    await expect(button(page, '合同发起成功未跳转？点此跳转')).toBeVisible()
    const { docs, signers } = demo.platform.records.signFlows.rows.at(-1)!
    expect(signers).toMatchObject([{ orgSigner: { orgName: '甲公司' } }, { psnSigner: { name: '李四' } }])
    expect(docs[0]!.fileName).toBe('平台商家合作与分账协议7.pdf')
    expect(await (await fetch(docs[0]!.downloadUrl!)).text()).toMatch(/^%PDF/)
  })
}

test("a shop's settings take a signed contract from the list", async ({ open }) => {
  const page = await open('/takeout/merchant/base/accountConfig/1', { as: 'admin' })
  await page.getByRole('region', { name: '随行付商户 3991' }).getByRole('button', { name: '分账签约' }).click()
  const dialog = page.getByRole('dialog', { name: '分账签约' })
  await dialog.getByRole('radiogroup').getByText(/函/).click()
  await button(page, '选择已签合同').click()
  await expect(button(page, '发起合同')).toHaveCount(0)
  await button(page, '选择').first().click()
  await page.getByRole('region', { name: '合同', exact: true }).getByRole('button', { name: '选择' }).click()
  await expect(dialog.getByRole('listitem', { name: '文件1' })).toBeVisible()
})

test('the SMS authorisation is printed only once its red placeholder is replaced', async ({ open }) => {
  const page = await open('/article/agreement/sms?fp=<b>甲公司&sign=青禾', { as: 'admin' })
  const text = page.frameLocator('iframe').first().locator('body')
  await expect(text).toContainText('<b>甲公司')
  await text.evaluate((body) => void (window.print = () => body.setAttribute('data-printed', 'yes')))
  await button(page, '打印').click()
  await expect(page.getByText('请修改红色字体内容')).toBeVisible()
  await expect(text).not.toHaveAttribute('data-printed')

  await text.getByText('被授权方').selectText()
  await page.keyboard.insertText('乙公司')
  await button(page, '打印').click()
  await expect(text).toHaveAttribute('data-printed')
  expect(await goTo(page, '/dashboard')).toBe('/dashboard')
})
