import type { Page } from '@playwright/test'
import { deliver, openChat, say } from '../../demo/domains/messaging/chats'
import { expect, goTo, leaveFor, test } from '../fixtures'
import { chatPanel } from '../messaging/chatPanel'
import { button, notice } from '../page'
import type { Demo } from '../signIn'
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

test('what was typed and taken back leaves neither a draft nor a question', async ({ open }) => {
  const page = await open('/article/edit/1', { as: 'admin' })
  await expect(body(page)).toContainText('欢迎使用')
  await body(page).click()
  await page.keyboard.type('x')
  await expect(draftButton(page)).toBeVisible()
  await page.keyboard.press('Backspace')
  await expect(draftButton(page)).toBeHidden()
  expect(await goTo(page, '/member/list')).toBe('/member/list')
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
  await expect(page.getByText('文档加载失败')).toBeVisible()
  await expect(button(page, '保存')).toBeHidden()
  await button(page, '重新加载').click()
  await expect(body(page)).toContainText('隐私号码')
})

test('a new folder gets a document, which is updated, deleted, and leaves the folder deletable', async ({
  open,
  demo,
}) => {
  const page = await open(address, { as: 'admin' })
  await createFolder(page, '临时')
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

  await title(page).fill('typed')
  await button(page, '删除新须知').click()
  await button(page, '确定').click()
  await button(page, '展开平台规则').click()
  await button(page, '删除文件夹临时').click()
  await button(page, '确定').click()
  await expect(title(page)).toHaveValue('春节期间配送安排')
  // What was typed into the deleted document holds nobody up.
  let isAsked = false
  page.on('dialog', (question) => {
    isAsked = true
    return question.accept()
  })
  await page.reload()
  expect(isAsked).toBe(false)
})

async function createFolder(page: Page, name: string) {
  await button(page, '新建文件夹').click()
  await page.getByPlaceholder('请输入文件夹名').fill(name)
  await button(page, '确认').click()
  await expect(button(page, `删除文件夹${name}`)).toBeVisible()
}

test('what was begun in a folder that is deleted goes into the next new document', async ({ open }) => {
  const page = await open(address, { as: 'admin' })
  await createFolder(page, '冬季活勤')
  await title(page).fill('写到一半')
  await body(page).click()
  await page.keyboard.type('text')
  await button(page, '删除文件夹冬季活勤').click()
  await button(page, '确定').click()
  await expect(title(page)).not.toHaveValue('写到一半')
  await createFolder(page, '冬季活动')
  await expect(title(page)).toHaveValue('写到一半')
  await expect(body(page)).toHaveText('text')
})

test("a document is in sight after its save, also in a folder that didn't exist before", async ({ open }) => {
  const page = await open(address, { as: 'agent' })
  await button(page, '我的文档').click()
  await button(page, '删除文件夹我的文档').click()
  await button(page, '确定').click()
  await expect(button(page, '我的文档')).toBeHidden()
  await button(page, '新建文档').click()
  await title(page).fill('须知')
  await body(page).click()
  await page.keyboard.type('text')
  await button(page, '保存').click()
  await expect(button(page, '须知')).toHaveAttribute('aria-current', 'true')
})

test('a document of another folder stays open after its save and after a reload, a new one too', async ({ open }) => {
  const page = await open(address, { as: 'admin' })
  await button(page, '展开骑手手册').click()
  await button(page, '取餐与送达规范').click()
  await expect(title(page)).toHaveValue('取餐与送达规范')
  await title(page).fill('送达规范')
  await button(page, '保存').click()
  await expect(button(page, '送达规范')).toHaveAttribute('aria-current', 'true')
  await page.reload()
  await expect(title(page)).toHaveValue('送达规范')
  page.on('dialog', (dialog) => void dialog.accept())
  await button(page, '新建文档').click()
  await title(page).fill('写到一半')
  await page.reload()
  await expect(title(page)).toHaveValue('写到一半')
  await expect(button(page, '骑手手册')).toHaveAttribute('aria-current', 'true')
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
  await expect(title(page)).toHaveValue('雨天配送须知')
  expect(demo.platform.records.articles.rows.at(-1)).toMatchObject({
    title: '雨天配送须知',
    content: expect.stringContaining('减速慢行'),
  })
})

const conversationId = 'si_0:0:1700000000_1:0:1'

/** A screen with the assistant in the side panel, and what that says from behind the back end. */
async function openBesideAssistant(page: Page, { platform }: Demo, path: string) {
  const panel = chatPanel(page)
  await panel.show({ conversationId })
  await expect(panel.log.getByText('试试对我说')).toBeVisible()
  await goTo(page, path)
  let frames = 0
  function write(type: string, fields: object = {}) {
    const frame = { client_msg_id: `frame${++frames}`, send_id: '0:0:1700000000', send_time: 1, session_type: 1 }
    const content = JSON.stringify({ type, ...fields })
    deliver(platform, openChat(platform.records, conversationId), { ...frame, content_type: 10602, content })
  }
  return { ...panel, write }
}
const draftButton = (page: Page) => page.getByRole('button', { name: /^草稿/ })
async function giveUpDraft(page: Page) {
  await draftButton(page).click()
  await button(page, '弃用').click()
}

/** The assistant has written a new document and waits for the user's yes to its save. */
async function beginSave(page: Page) {
  page.on('dialog', (dialog) => void dialog.accept())
  await button(page, '帮助与助手').click()
  const panel = chatPanel(page)
  await expect(panel.log.getByText('试试对我说')).toBeVisible()
  await panel.send('写一篇文章')
  await expect(panel.button('同意')).toBeVisible()
  await panel.button('关闭').click()
  return panel
}
async function lookElsewhere(page: Page) {
  await goTo(page, address)
  await expect(title(page)).not.toHaveValue('')
}

for (const [where, leave] of [
  ['after a reload', (page: Page) => page.reload()],
  ['beside another document', lookElsewhere],
] as const)
  test(`what waits for a yes is asked again ${where}, and saves the text that was written`, async ({ open, demo }) => {
    const page = await open('/article/create', { as: 'admin' })
    const { log, button: answer } = await beginSave(page)
    await leave(page)
    const shown = await title(page).inputValue()
    // Nothing else in the page speaks of the assistant.
    await notice(page, 'AI助手在等您').click()
    await answer('同意').click()
    await expect(log.getByText('文章已保存')).toBeVisible()
    const content = expect.stringContaining('减速慢行')
    expect(demo.platform.records.articles.rows.at(-1)).toMatchObject({ title: '雨天配送须知', content })
    if (shown) await expect(title(page)).toHaveValue(shown)
  })

test('after a reload, a yes saves its own document, not the one that is shown by then', async ({ open, demo }) => {
  const page = await open('/article/create', { as: 'admin' })
  const { log, button: answer } = await beginSave(page)
  await lookElsewhere(page)
  await page.reload()
  await title(page).fill('half')
  await notice(page, 'AI助手在等您').click()
  await answer('同意').click()
  await expect(log.getByText('文章已保存')).toBeVisible()
  const titles = demo.platform.records.articles.rows.map((one) => one.title)
  expect([titles.at(-1), titles.includes('half')]).toEqual(['雨天配送须知', false])
  await expect(title(page)).toHaveValue('half')
})

test('a text that was written outside of the folders is found where the next new document is begun', async ({
  open,
  demo,
}) => {
  const page = await open('/article/create', { as: 'admin' })
  const { log, button: answer } = await beginSave(page)
  await lookElsewhere(page)
  await page.reload()
  await button(page, '新建文档').click()
  await expect(title(page)).toHaveValue('雨天配送须知')
  await notice(page, 'AI助手在等您').click()
  await answer('同意').click()
  await expect(log.getByText('文章已保存')).toBeVisible()
  expect(demo.platform.records.articles.rows.at(-1)).toMatchObject({ title: '雨天配送须知', group_id: 1 })
})

test('a yes that comes after the user has saved by hand leaves his next document alone', async ({ open, demo }) => {
  const page = await open('/article/create', { as: 'admin' })
  const { log, button: answer } = await beginSave(page)
  await lookElsewhere(page)
  await goTo(page, '/article/create')
  await expect(title(page)).toHaveValue('雨天配送须知')
  await button(page, '保存').click()
  await expect(page).toHaveURL(/list/)
  await goTo(page, '/article/create')
  await title(page).fill('half')
  await notice(page, 'AI助手在等您').click()
  await answer('同意').click()
  await expect(log.getByText('文章已保存')).toBeVisible()
  expect(demo.platform.records.articles.rows.slice(-2)).toMatchObject([{ id: 13 }, { title: '雨天配送须知' }])
  await expect(title(page)).toHaveValue('half')
})

test('an article arrives whole while customers are answered and another document is read', async ({ open, demo }) => {
  const page = await open('/dashboard', { as: 'admin' })
  const { write, show, send, log } = await openBesideAssistant(page, demo, '/article/create')
  await expect(body(page)).toBeVisible()
  write('article_draft_start', { payload: { title: '雨天配送须知' } })
  write('article_draft_delta', { content: '<p>雨天路滑。</p>' })
  await expect(body(page)).toContainText('雨天路滑')
  await expect(body(page)).toHaveAttribute('contenteditable', 'false')

  for (const customer of [33, 34, 35]) {
    await show({ conversationId: `si_1:0:0_4:0:${customer}` })
    await send(`您好 ${customer}`)
    await expect(log.getByText(`您好 ${customer}`)).toBeVisible()
    write('article_draft_delta', { content: `<p>第 ${customer} 条。</p>` })
  }
  await goTo(page, address)
  await expect(body(page)).toContainText('欢迎使用')
  write('article_draft_delta', { content: '<p>请减速慢行。</p>' })
  write('article_draft_done')
  await button(page, '隐私政策').click()
  await expect(body(page)).toContainText('隐私号码')
  await expect(draftButton(page)).toBeHidden()

  await goTo(page, '/article/create')
  await expect(body(page)).toHaveText('雨天路滑。第 33 条。第 34 条。第 35 条。请减速慢行。')
  await expect(title(page)).toHaveValue('雨天配送须知')
  await expect(page.getByText('正文不完整')).toBeHidden()
  await expect(body(page)).toHaveAttribute('contenteditable', 'true')
})

test('what somebody had typed is one step back from the text of the assistant, also after a reload', async ({
  open,
  demo,
}) => {
  const page = await open('/dashboard', { as: 'admin' })
  page.on('dialog', (dialog) => void dialog.accept())
  const { write } = await openBesideAssistant(page, demo, address)
  await expect(body(page)).toContainText('欢迎使用')
  await body(page).click()
  await page.keyboard.type('typed ')
  await title(page).fill('我的标题')
  const typed = await body(page).innerHTML()

  async function writeAll() {
    write('article_draft_start', { payload: { title: '新标题' } })
    write('article_draft_delta', { content: '<p>雨天路滑。</p>' })
    write('article_draft_done')
    await expect(body(page)).toHaveText('雨天路滑。')
    await expect(title(page)).toHaveValue('新标题')
  }
  await writeAll()
  await page.getByRole('button', { name: '撤销' }).click()
  await expect(body(page)).toContainText('typed')
  await page.getByRole('button', { name: '重做' }).click()
  await expect(body(page)).toHaveText('雨天路滑。')

  await page.reload()
  await expect(body(page)).toHaveText('雨天路滑。')
  await expect(title(page)).toHaveValue('新标题')
  await giveUpDraft(page)
  await expect(title(page)).toHaveValue('我的标题')
  expect(await body(page).innerHTML()).toBe(typed)
  await outwaitClickGuard(page)
  await giveUpDraft(page)
  await expect(title(page)).toHaveValue('Lumaro外卖用户服务协议')
  await expect(body(page)).not.toContainText('typed')
  await expect(draftButton(page)).toBeHidden()
  await button(page, '隐私政策').click()
  await button(page, 'Lumaro外卖用户服务协议').click()
  await expect(page.getByText('之后被修改过')).toBeHidden()
})

test('after a cut the document says that its text is incomplete, and is saved only after a question', async ({
  open,
  demo,
}) => {
  const page = await open('/dashboard', { as: 'admin' })
  const { write } = await openBesideAssistant(page, demo, address)
  await expect(body(page)).toContainText('欢迎使用')
  write('article_draft_start')
  write('article_draft_delta', { content: '<p>雨天路滑。</p>' })
  await expect(body(page)).toHaveText('雨天路滑。')
  demo.platform.cut(1)
  await expect(page.getByText('正文不完整')).toBeVisible()
  const refused = page.waitForEvent('console', (message) => message.text().includes('article_draft_delta'))
  write('article_draft_delta', { content: '<p>联系顾客。</p>' })
  await refused
  await expect(body(page)).toHaveText('雨天路滑。')
  await button(page, '撤销').click()
  await expect(page.getByText('正文不完整')).toBeHidden()
  await button(page, '重做').click()
  await expect(page.getByText('正文不完整')).toBeVisible()

  const stored = () => demo.platform.records.articles.rows.find((one) => one.title === 'Lumaro外卖用户服务协议')!
  await button(page, '保存').click()
  await page.getByRole('button', { name: '取消', exact: true }).click()
  expect(stored().content).toContain('欢迎使用')
  await button(page, '隐私政策').click()
  await expect(page.getByText('正文不完整')).toBeHidden()
  await button(page, 'Lumaro外卖用户服务协议').click()
  await expect(page.getByText('正文不完整')).toBeVisible()
  await button(page, '已补全').click()
  await outwaitClickGuard(page)
  await button(page, '保存').click()
  await expect(page.getByText('文档保存成功')).toBeVisible()
  expect(stored().content).toBe('<p>雨天路滑。</p>')
})

test('what was discarded does not come back; behind its tab the knowledge base keeps what was typed', async ({
  open,
}) => {
  const page = await open('/article/create', { as: 'admin' })
  await title(page).fill('半句')
  await body(page).click()
  await page.keyboard.type('typed')
  await expect(draftButton(page)).toBeVisible()
  await leaveFor(page, '/article/edit/1')
  await expect(body(page)).toBeVisible()
  await goTo(page, '/article/create')
  await expect(body(page)).toHaveText('')
  await expect(title(page)).toHaveValue('')
  await expect(draftButton(page)).toBeHidden()

  await goTo(page, address)
  await expect(body(page)).toContainText('欢迎使用')
  await title(page).fill('改了标题')
  await page.getByPlaceholder('请输入作者').fill('小王')
  await goTo(page, '/member/list')
  await goTo(page, address)
  await expect(title(page)).toHaveValue('改了标题')
  await expect(page.getByPlaceholder('请输入作者')).toHaveValue('小王')
})

test('two windows write two new documents, each finds its own after a reload, and a closed one leaves its text', async ({
  open,
  context,
}) => {
  const first = await open('/article/create', { as: 'admin' })
  const second = await open('/article/create', { page: await context.newPage() })
  const windows = [first, second].map((page, at) => ({ page, text: `text ${at}` }))
  for (const { page, text } of windows) {
    page.on('dialog', (dialog) => void dialog.accept())
    await body(page).click()
    await page.keyboard.type(text)
    await expect(draftButton(page)).toBeVisible()
  }
  for (const { page, text } of windows) {
    await page.reload()
    await expect(body(page)).toHaveText(text)
  }
  await draftButton(first).click()
  await button(first, '弃用').click()
  await goTo(first, '/article/edit/1')
  await second.close()
  // A busy machine takes longer to close a window than an editor waits for it.
  const openWindows = async () => {
    const held = (await navigator.locks.query()).held!.filter(({ name }) => name!.startsWith('drafts-'))
    return new Set(held.map(({ clientId }) => clientId)).size
  }
  await expect.poll(() => first.evaluate(openWindows)).toBe(1)
  await goTo(first, '/article/create')
  await expect(body(first)).toHaveText('text 1')
})

test('a reply that ends without closing its text leaves the document to its user', async ({ open, demo }) => {
  const page = await open('/dashboard', { as: 'admin' })
  const { write } = await openBesideAssistant(page, demo, '/article/create')
  await expect(body(page)).toBeVisible()
  write('article_draft_start')
  write('article_draft_delta', { content: '<p>雨天路滑。</p>' })
  await expect(body(page)).toHaveAttribute('contenteditable', 'false')
  const chat = openChat(demo.platform.records, conversationId)
  deliver(demo.platform, chat, say(demo.platform.records, chat, '0:0:1700000000', '写好了', 106))
  await expect(page.getByText('正文不完整')).toBeVisible()
  await expect(body(page)).toHaveAttribute('contenteditable', 'true')
})

test('whoever types on after the first save of a document in a shop finds both after a reload', async ({
  open,
  demo,
}) => {
  const page = await open('/article/create?mid=1', { as: 'merchant' })
  page.on('dialog', (dialog) => void dialog.accept())
  await title(page).fill('新店须知')
  await body(page).click()
  await page.keyboard.type('saved')
  await button(page, '保存').click()
  await expect(notice(page, '文档保存成功')).toBeVisible()
  await body(page).click()
  await page.keyboard.type('typed on ')
  await expect(draftButton(page)).toBeVisible()
  await page.reload()
  await expect(title(page)).toHaveValue('新店须知')
  await expect(body(page)).toContainText('typed on')
  expect(demo.platform.records.articles.rows.at(-1)!.content).toBe('<p>saved</p>')
})

test('in a shop, the assistant writes another document beside the one that it has just saved, and × leaves both', async ({
  open,
  demo,
}) => {
  const informs = '/business/config/inform/list'
  const page = await open(`${informs}?mid=1`, { as: 'merchant' })
  const { articles } = demo.platform.records
  const before = articles.rows.length
  await button(page, '帮助与助手').click()
  const { log, send, button: answer } = chatPanel(page)
  await expect(log.getByText('试试对我说')).toBeVisible()
  for (const time of [1, 2]) {
    await send('写一篇文章')
    await answer('同意').click()
    await expect(log.getByText('文章已保存')).toHaveCount(time)
    expect(articles.rows).toHaveLength(before + time)
  }
  await page.locator('.navbar').getByRole('button', { name: '关闭' }).click()
  await expect(page).toHaveURL(new RegExp(informs))
})

test('an agent writes a document of his own beside those of the platform', async ({ open, demo }) => {
  const page = await open(address, { as: 'agent' })
  await expect(button(page, '我的文档')).toBeVisible()
  await title(page).fill('新店须知')
  await body(page).click()
  await page.keyboard.type('text')
  await button(page, '保存').click()
  await expect(button(page, '新店须知')).toBeVisible()
  expect(demo.platform.records.articles.rows.at(-1)).toMatchObject({ title: '新店须知', agent_id: 1 })

  // Begun in one of the platform's folders, it is found in his own.
  await button(page, '平台规则').click()
  await button(page, '新建文档').click()
  await title(page).fill('配送须知')
  await body(page).click()
  await page.keyboard.type('text')
  await button(page, '保存').click()
  await expect(button(page, '新店须知')).toBeVisible()
  await expect(button(page, '配送须知')).toBeVisible()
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

test('a document is announced as its picker shows it: unsaved text is stored first, or nothing is chosen', async ({
  open,
  demo,
}) => {
  const page = await open('/business/config/inform/list?mid=1', { as: 'merchant' })
  await button(page, '选择文档').click()
  const picker = page.getByRole('dialog', { name: '文档选择器' })
  const choose = button(picker, '选择')
  await expect(choose).toBeEnabled()
  await picker.frameLocator('iframe').locator('body').click()
  await page.keyboard.type('typed')
  const { articles, merchantInforms } = demo.platform.records
  const [announced, title] = [merchantInforms.rows.length, await picker.getByPlaceholder('请输入文档标题').inputValue()]
  demo.platform.troubles.push({ path: 'file/article', times: 1, code: 50000, msg: '稍后再试' })
  await choose.click()
  await expect(page.getByText('稍后再试')).toBeVisible()
  expect(merchantInforms.rows).toHaveLength(announced)

  await outwaitClickGuard(page)
  await choose.click()
  await expect(picker).toBeHidden()
  await expect.poll(() => merchantInforms.rows.length).toBe(announced + 1)
  expect(articles.rows.find((one) => one.title === title)!.content).toContain('typed')
})

test('the assistant writes only in the browser window that asked, not into what another one shows', async ({
  open,
  demo,
  context,
}) => {
  const other = await open('/dashboard', { as: 'admin' })
  await openBesideAssistant(other, demo, address)
  await expect(body(other)).toContainText('欢迎使用')
  const page = await open('/dashboard', { page: await context.newPage() })
  const { write, send, log } = await openBesideAssistant(page, demo, '/article/create')
  await send('经营建议')
  await expect(log.getByText(/耗费 .+ Tokens/)).toBeVisible()
  write('article_draft_start', { payload: { title: '雨天配送须知' } })
  write('article_draft_delta', { content: '<p>雨天路滑。</p>' })
  write('article_draft_done')
  write('article_set_fields', { payload: { title: '雨天配送' } })
  await expect(title(page)).toHaveValue('雨天配送')
  await expect(body(page)).toHaveText('雨天路滑。')
  await expect(chatPanel(other).log.getByText(/耗费 .+ Tokens/)).toBeVisible()
  await expect(title(other)).toHaveValue('Lumaro外卖用户服务协议')
  await expect(body(other)).toContainText('欢迎使用')
})

test('a rewritten selection reaches its document, wherever the user types or looks meanwhile', async ({
  open,
  demo,
}) => {
  const page = await open('/dashboard', { as: 'admin' })
  const { log, composer, button: panelButton } = await openBesideAssistant(page, demo, address)
  async function rewrite(line: number) {
    await body(page).locator('p').nth(line).click({ clickCount: 3 })
    await page.getByRole('toolbar').getByRole('button', { name: 'AI创作' }).last().click()
    await panelButton('扩写').click()
  }
  await rewrite(0)
  await composer.pressSequentially('您的订单正在配送中，骑手大约十分钟到达', { delay: 60 })
  await expect(body(page).locator('p').first()).toHaveText(/改写）$/)
  await expect(composer).toHaveValue('您的订单正在配送中，骑手大约十分钟到达')

  await rewrite(1)
  await button(page, '隐私政策').click()
  await expect(log.getByText('已写回编辑器')).toHaveCount(2)
  await expect(body(page)).not.toContainText('改写')
  await button(page, 'Lumaro外卖用户服务协议').click()
  await expect(body(page).locator('p').last()).toHaveText(/改写）$/)
})
