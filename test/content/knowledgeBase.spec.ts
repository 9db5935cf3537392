import type { Page } from '@playwright/test'
import { deliver, openChat } from '../../demo/domains/messaging/chats'
import { expect, goTo, leaveFor, test } from '../fixtures'
import { chatPanel } from '../messaging/chatPanel'
import { button } from '../page'
import { outwaitClickGuard } from '../twoClicks'

const address = '/file/article/list'
const title = (page: Page) => page.getByPlaceholder('请输入文档标题')
const body = (page: Page) => page.frameLocator('.article-detail iframe').first().locator('body')

test('a draft stays with its own document, wins at the next opening, and can be discarded', async ({ open }) => {
  const page = await open(address, { as: 'admin' })
  await expect(body(page)).toContainText('欢迎使用')
  await expect(page.locator('.tox-statusbar__wordcount')).toHaveText(/^[1-9]\d* 字/)
  for (const name of ['选择图片', '选择视频', '选择链接', 'AI创作']) await expect(button(page, name)).toBeVisible()
  await body(page).click()
  await page.keyboard.type('draft')
  await button(page, '隐私政策').click()
  await expect(body(page)).toContainText('隐私号码')
  await expect(body(page)).not.toContainText('draft')
  await expect(page.getByRole('button', { name: /^草稿/ })).toHaveCount(0)

  await button(page, 'Lumaro外卖用户服务协议').click()
  await expect(body(page)).toContainText('draft')
  await page.getByRole('button', { name: /^草稿 \d\d:\d\d/ }).click()
  await button(page, '弃用').click()
  await expect(body(page)).not.toContainText('draft')
  await expect(page.getByRole('button', { name: /^草稿/ })).toHaveCount(0)
})

test('a late or failed answer never fills or saves another document', async ({ open, demo }) => {
  const page = await open(address, { as: 'admin' })
  await expect(title(page)).toHaveValue('Lumaro外卖用户服务协议')
  const held = page.waitForRequest('**/file/article?*')
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  await page.route('**/file/article?*', (route) => released.then(() => route.continue()), { times: 1 })
  await button(page, '隐私政策').click()
  const late = await held
  await button(page, '骑手保险说明').click()
  await expect(title(page)).toHaveValue('骑手保险说明')
  release()
  await late.response()
  await expect(title(page)).toHaveValue('骑手保险说明')

  demo.platform.troubles.push({ path: 'file/article', times: 1, status: 500 })
  await button(page, '隐私政策').click()
  await expect(page.getByText('文档没有读取成功')).toBeVisible()
  await expect(button(page, '保存')).toBeHidden()
  await button(page, '重新读取').click()
  await expect(body(page)).toContainText('隐私号码')
})

test('a new folder gets a document, which is updated, deleted, and leaves the folder deletable', async ({
  open,
  demo,
}) => {
  const page = await open(address, { as: 'admin' })
  await button(page, '新建文件夹').click()
  await page.getByPlaceholder('请输入文件夹名').fill('临时')
  await button(page, '确认').click()
  await expect(button(page, '删除文件夹临时')).toBeVisible()
  await button(page, '保存').click()
  await expect(page.getByText('请输入文档标题')).toBeVisible()
  await title(page).fill('须知')
  await body(page).click()
  await page.keyboard.type('text')
  await button(page, '保存').click()
  await expect(button(page, '须知')).toHaveAttribute('aria-current', 'true')
  // The new document is read once more.
  await expect(page.locator('.article-detail > .el-loading-mask')).toBeHidden()
  await title(page).fill('新须知')
  await outwaitClickGuard(page)
  await button(page, '保存').click()
  await expect(button(page, '新须知')).toBeVisible()
  const stored = demo.platform.records.articles.rows.filter(
    (one) => one.title.endsWith('须知') && one.content === '<p>text</p>',
  )
  expect(stored).toHaveLength(1)
  expect(Math.abs(stored[0]!.publish_at - Date.now() / 1000)).toBeLessThan(600)

  await button(page, '删除新须知').click()
  await button(page, '确定').click()
  await button(page, '展开平台规则').click()
  await button(page, '删除文件夹临时').click()
  await button(page, '确定').click()
  await expect(title(page)).toHaveValue('春节期间配送安排')
})

test('a document of another folder stays selected after its save', async ({ open }) => {
  const page = await open(address, { as: 'admin' })
  await button(page, '展开骑手手册').click()
  await button(page, '取餐与送达规范').click()
  await expect(title(page)).toHaveValue('取餐与送达规范')
  await title(page).fill('送达规范')
  await button(page, '保存').click()
  await expect(button(page, '送达规范')).toHaveAttribute('aria-current', 'true')
})

test('the assistant drafts a document, saves it after approval, and opens the knowledge base', async ({
  open,
  demo,
}) => {
  const page = await open('/dashboard', { as: 'admin' })
  const { show, send, log, panel } = chatPanel(page)
  await show({ conversationId: 'si_0:0:1700000000_1:0:1' })
  await send('打开知识库')
  await expect(title(page)).toHaveValue('Lumaro外卖用户服务协议')
  await send('写一篇文章')
  await expect(body(page)).toContainText('预计超时请先联系顾客')
  await expect(page.getByRole('button', { name: /^草稿/ })).toBeVisible()
  await panel
    .getByRole('button', { name: /允许|同意|确认/ })
    .first()
    .click()
  await expect(log.getByText('文章已保存')).toBeVisible()
  await expect(page).toHaveURL(/file\/article\/list/)
  expect(demo.platform.records.articles.rows.at(-1)).toMatchObject({
    title: '雨天配送须知',
    content: expect.stringContaining('减速慢行'),
  })
})

test('what the assistant goes on writing after its document was left stays out of the next one', async ({
  open,
  demo,
}) => {
  const page = await open('/dashboard', { as: 'admin' })
  const { show, log } = chatPanel(page)
  const conversationId = 'si_0:0:1700000000_1:0:1'
  await show({ conversationId })
  await expect(log.getByText('试试对我说')).toBeVisible()
  await goTo(page, '/article/create')
  await expect(body(page)).toBeVisible()

  const chat = openChat(demo.platform.records, conversationId)
  const write = (client_msg_id: string, type: string, content = '') =>
    deliver(demo.platform, chat, {
      client_msg_id,
      send_id: '0:0:1700000000',
      send_time: 1,
      session_type: 1,
      content_type: 10602,
      content: JSON.stringify({ type, content }),
    })
  write('start', 'article_draft_start')
  write('first', 'article_draft_delta', '<p>雨天路滑。</p>')
  await expect(body(page)).toContainText('雨天路滑')

  await leaveFor(page, address)
  await expect(body(page)).toContainText('欢迎使用')
  const refused = page.waitForEvent('console', (message) => message.text().includes('article_draft_done'))
  write('second', 'article_draft_delta', '<p>请减速慢行。</p>')
  write('done', 'article_draft_done')
  await refused
  await expect(body(page)).toContainText('欢迎使用')
  await expect(page.getByRole('button', { name: /^草稿/ })).toBeHidden()
})

test('the assistant neither writes nor saves the document that the user looks at meanwhile', async ({ open, demo }) => {
  const page = await open('/dashboard', { as: 'admin' })
  const { show, send, log, panel } = chatPanel(page)
  const conversationId = 'si_0:0:1700000000_1:0:1'
  await show({ conversationId })
  await expect(log.getByText('试试对我说')).toBeVisible()
  await goTo(page, address)
  await expect(body(page)).toContainText('欢迎使用')

  const chat = openChat(demo.platform.records, conversationId)
  let frames = 0
  const write = (type: string, fields: object = {}) =>
    deliver(demo.platform, chat, {
      client_msg_id: `frame${++frames}`,
      send_id: '0:0:1700000000',
      send_time: 1,
      session_type: 1,
      content_type: 10602,
      content: JSON.stringify({ type, ...fields }),
    })
  async function expectRefused(type: string, fields?: object) {
    const refused = page.waitForEvent('console', (message) => message.text().includes(type))
    write(type, fields)
    await refused
  }
  async function approve(callId: string) {
    write('client_tool_request', {
      call_id: callId,
      tool: 'run_page_action',
      arguments: { action: 'article.submit' },
    })
    const allow = panel.getByRole('button', { name: /允许|同意|确认/ }).first()
    await expect(allow).toBeEnabled()
    await outwaitClickGuard(page)
    await allow.click()
  }
  await send('改写一下')
  await expect(log.getByText('这句话不在我的脚本里')).toBeVisible()
  // A request that came before the reply's end would be cancelled by it.
  await expect(button(panel, '发送')).toBeVisible()
  await button(page, '隐私政策').click()
  await expect(body(page)).toContainText('隐私号码')
  write('client_tool_request', { call_id: 'read', tool: 'get_page_context', arguments: {} })
  await expect(log.getByText('已读取当前页面')).toBeVisible()
  await expectRefused('article_set_fields', { payload: { title: '新标题' } })
  await expectRefused('article_draft_start')
  await approve('save')
  await expect(log.getByText('执行页面操作（article.submit）失败')).toBeVisible()
  await expect(title(page)).toHaveValue('隐私政策')
  await expect(body(page)).toContainText('隐私号码')

  // Back in its document, a text that lacks a piece doesn't go on.
  await button(page, 'Lumaro外卖用户服务协议').click()
  await expect(body(page)).toContainText('欢迎使用')
  write('article_draft_start')
  write('article_draft_delta', { content: '<p>雨天路滑。</p>' })
  await expect(body(page)).toHaveText('雨天路滑。')
  await button(page, '隐私政策').click()
  await expect(body(page)).toContainText('隐私号码')
  await expectRefused('article_draft_delta', { content: '<p>请减速慢行。</p>' })
  await button(page, 'Lumaro外卖用户服务协议').click()
  await expect(title(page)).toHaveValue('Lumaro外卖用户服务协议')
  await expectRefused('article_draft_delta', { content: '<p>联系顾客。</p>' })
  await expect(body(page)).not.toContainText('联系顾客')
  // Nor does the half that is there replace the stored text.
  await approve('half')
  await expect(log.getByText('执行页面操作（article.submit）失败（2次）')).toBeVisible()
})

test("a shop's announcement switch sends both flags, and goes back when refused", async ({ open, demo }) => {
  const page = await open('/business/config/inform/list?mid=1', { as: 'merchant' })
  const first = page.getByRole('list', { name: '公告' }).getByRole('listitem').first()
  await first.getByRole('button', { name: '弹窗开启' }).click()
  await expect(page.getByText('修改成功')).toBeVisible()
  expect(demo.platform.records.merchantInforms.rows[0]).toMatchObject({ status: 1, popup: 2 })
  demo.platform.troubles.push({ path: 'merchant/updateMerchantInformStatus', times: 1, code: 50000, msg: '稍后再试' })
  await outwaitClickGuard(page)
  await first.getByRole('button', { name: '公告启用中' }).click()
  await expect(page.getByText('稍后再试')).toBeVisible()
  await expect(first.getByRole('button', { name: '公告启用中' })).toBeVisible()
})
