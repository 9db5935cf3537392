/*
 * Covers what administrators do around messages: to-do items, conversations of others, the help
 * documents and the settings of paid services. Much of it is about state that must outlast an
 * action, such as a draft that survives a reload, a chosen document that stays chosen when the
 * list changes, or a switch that returns after a refusal. Requests are awaited from before the
 * click that causes them, and confirmations wait out the click guard first.
 */
import { chooseOption, expect, goTo, test } from '../fixtures'
import { outwaitClickGuard } from '../twoClicks'

test('the bell leads to the chat and the to-do items; opening a handled item makes it pending', async ({ open }) => {
  const page = await open('/dashboard', { as: 'admin' })
  await page.getByRole('button', { name: '消息中心' }).click()
  await expect(page.getByRole('textbox', { name: '输入消息' })).toBeInViewport()
  await page.getByRole('button', { name: '待办', exact: true }).click()

  const row = page.getByRole('row').filter({ hasText: '新版本可以更新' })
  // The item starts as handled. Opening it alone turns it to pending, so the dialog has to mark it
  // as handled again.
  await expect(row).toContainText('已处理')
  await row.getByRole('button', { name: '处理' }).click()
  await expect(row).toContainText('待处理')
  await outwaitClickGuard(page)
  await page.getByRole('dialog').getByRole('button', { name: '已处理' }).click()
  await expect(row).toContainText('已处理')

  const unread = page.getByRole('row').filter({ hasText: '云打印机连接异常' })
  await unread.locator('.el-checkbox').click()
  // The batch applies to the ticked rows and asks before it runs, hence the second click further
  // down.
  await page.getByRole('button', { name: '一键批量处理' }).click()
  await outwaitClickGuard(page)
  await page.getByRole('button', { name: '确定' }).click()
  await expect(unread).toContainText('已处理')
})

test('a conversation of others is read from the side of one of them', async ({ open }) => {
  const page = await open('/im/session/list', { as: 'admin' })
  await chooseOption(page, '会话来源', '配送员')
  // The id of a conversation names both of its sides. The pattern wants 3 as the first and 5 as
  // the second, and the request below must carry user_id=3, so the reading is done as the first
  // side.
  const row = page.getByRole('row').filter({ hasText: /si_3:\S+_5:/ })
  const asked = page.waitForRequest(/im\/conversation\?.*user_id=3/)
  await row.first().getByRole('button', { name: '查看会话' }).click()
  await asked
  await expect(page.getByRole('log').getByRole('article').first()).toBeVisible()
  await expect(page.getByText(/^以商户「.+」的名义发言$/)).toBeVisible()
})

test('the message center comes back to its conversation and to what was typed there', async ({ open }) => {
  const page = await open('/message/index', { as: 'admin' })
  const composer = page.getByRole('textbox', { name: '输入消息' })
  await page.getByRole('navigation', { name: '会话列表' }).getByText('收到了，谢谢客服').click()
  await expect(page.getByRole('log').getByText('收到了，谢谢客服')).toBeVisible()
  await composer.fill('写到一半')
  // Switching to the to-do items and back takes the composer out of use; the draft has to be kept
  // for its return.
  await page.getByRole('button', { name: '待办', exact: true }).click()
  await page.getByRole('button', { name: '消息', exact: true }).click()
  await expect(composer).toHaveValue('写到一半')
  await goTo(page, '/dashboard')
  // Who clicks twice means the bell, not what stands there in the message center.
  await page.getByRole('button', { name: '消息中心' }).dblclick()
  await expect(page.getByRole('log').getByText('收到了，谢谢客服')).toBeVisible()
  await expect(composer).toHaveValue('写到一半')
  // A reload drops whatever the page held in memory, so the conversation and the draft must both
  // come from somewhere more lasting.
  await page.reload()
  await expect(page.getByRole('log').getByText('收到了，谢谢客服')).toBeVisible()
  await expect(composer).toHaveValue('写到一半')
})

test('a refused switch of a help document goes back; removing the chosen one chooses the next, which then stays', async ({
  open,
  demo,
}) => {
  const page = await open('/im/knowledge/merchant', { as: 'admin' })
  const documents = page.getByRole('list', { name: '帮助文档' }).getByRole('listitem')
  // The name includes the state, so this finds the button only while the document is switched on.
  // Seeing it again after the refusal means the switch went back.
  const enabled = documents.first().getByRole('button', { name: '帮助文档启用中' })
  // The request itself goes through; the refusal is in the code and message of the answer.
  demo.platform.troubles.push({ path: 'file/informStatus', times: 1, code: 50000, msg: '暂时不能修改' })
  await enabled.click()
  await expect(page.getByText('暂时不能修改')).toBeVisible()
  await expect(enabled).toBeVisible()

  // Read before the removal, because afterwards the second document is the first.
  const next = (await documents.nth(1).innerText()).trim()
  await documents.first().getByRole('button', { name: '从帮助中心移除' }).click()
  await outwaitClickGuard(page)
  await page.getByRole('button', { name: '确定' }).click()
  const title = page.getByPlaceholder('请输入文档标题')
  await expect(title).toHaveValue(next)

  // What a colleague adds may come first in the list.
  const { articles, informs } = demo.platform.records
  // A new first entry would take over the selection if the page remembered a position, or chose
  // the first one after each read. It points to an existing article, so it can be listed.
  informs.rows.unshift({ id: 999, types: 2, status: 1, article_id: articles.rows.at(-1)!.id })
  // The page doesn't know of the new entry yet. One more after saving proves that the list was
  // read again.
  const count = await documents.count()
  await page.getByRole('button', { name: '保存', exact: true }).click()
  await expect(documents).toHaveCount(count + 1)
  await expect(title).toHaveValue(next)
})

test('prices and keys are saved, and a voice sample goes without the recognition keys', async ({ open }) => {
  const page = await open('/system/ai', { as: 'admin' })
  // Choosing free empties the price field, yet the request below carries -1 for it, so free can be
  // told from a price that was never set.
  await page.getByRole('row').filter({ hasText: '短信业务' }).getByText('免费').click()
  await expect(page.getByLabel('短信业务默认价格')).toHaveValue('')
  await page.getByLabel('语音业务默认价格').fill('')
  await page.getByRole('tab', { name: '文字识别 OCR' }).click()
  // Typed with spaces, sent without them.
  await page.getByRole('textbox', { name: 'API Key' }).fill(' key ')

  await page.getByRole('tab', { name: '语音合成 TTS' }).click()
  const sample = page.waitForRequest(/config\/aiVoice/)
  await page.getByRole('button', { name: '小刚' }).click()
  // The key typed above isn't saved yet, and a mere sample has no use for it.
  expect((await sample).postData()).not.toContain('bce_')

  // The method tells the save apart from reads that may run at the same time.
  const saved = page.waitForRequest((request) => request.method() === 'PUT')
  await page.getByRole('button', { name: '保存配置' }).click()
  expect((await saved).postDataJSON()).toMatchObject({
    ability: { 40: -1, 41: 0.02 },
    voice: 'xiaogang',
    bce_api_key: 'key',
  })
})
