/*
 * Drives the chat panel in a real browser against a demo platform whose records the tests read and
 * change directly. Calling say adds a message to a chat's record, and deliver then hands it to the
 * platform, so a message that is said without being delivered tests what a page finds by itself.
 * Faults are queued in platform.troubles by request path and used up by the next matching request,
 * which is why each one is pushed just before the action it should hit. The cut method breaks the
 * live connection until cut(0) restores it. Checks go both ways: what the page shows, and what the
 * record holds, above all has_read, the highest sequence number a party has read.
 */
import { deliver, openChat, say } from '../../demo/domains/messaging/chats'
import { expect, goTo, test } from '../fixtures'
import { notice } from '../page'
import { chatPanel } from './chatPanel'

/**
 * The id names both parties: the staff side 1:0:0, whose progress is looked up in has_read, and
 * the customer 4:0:9, in whose name the tests speak. This chat starts with three messages, the
 * last being 收到了，谢谢客服. Rows of the chat list are found by the text of their latest message, so
 * later tests depend on these contents.
 */
const helpChat = 'si_1:0:0_4:0:9'
/**
 * This chat has more history than one page holds and ends with 麻烦帮忙看看, the text by which tests
 * recognise its row and know that its newest messages are loaded.
 */
const longChat = 'si_1:0:0_4:0:3'

test('a text is listed once, read and answered; one that fails is not lost', async ({ open, demo }) => {
  const { show, send, log, composer, button } = chatPanel(await open('/dashboard', { as: 'admin' }))
  await show({ conversationId: helpChat })
  // The tags are part of the text, so finding them again in the log shows that a message is
  // rendered as plain text and not as markup.
  await send('<b>还有问题</b>请随时说')
  await expect(log.getByRole('article').filter({ hasText: '<b>还有问题</b>请随时说' })).toContainText('已读')
  // Three messages were there, the sent one makes four and the customer's answer five. A sixth
  // would mean that the own text was listed twice, once when sent and once more from its echo.
  await expect(log.getByRole('article')).toHaveCount(5)

  // Two ways to fail: an error code and an answer without content. Both have to leave the text in
  // the composer.
  for (const trouble of [{ code: 50000 }, { empty: true }]) {
    demo.platform.troubles.push({ path: 'msg/1003', times: 1, ...trouble })
    await send('别弄丢我')
    // An empty queue shows that the request has met its fault. Without this wait the composer
    // could be checked before anything was sent, when it holds the text anyway.
    await expect.poll(() => demo.platform.troubles.length).toBe(0)
    await expect(composer).toHaveValue('别弄丢我')
  }

  demo.platform.troubles.push({ path: 'msg/1003', times: 1, code: 50000 })
  const picture = { name: 'a.png', mimeType: 'image/png', buffer: Buffer.from('picture') }
  const chooser = log.page().locator('.chat-composer input[type=file]')
  // The PDF is turned down before a message is sent, so it must leave the queued fault for the
  // picture. If it used the fault up, the picture would go through at once and there would be no
  // resend button to click.
  await chooser.setInputFiles({ ...picture, name: 'a.pdf', mimeType: 'application/pdf' })
  await expect(log.page().getByText('文件格式错误')).toBeVisible()
  await chooser.setInputFiles(picture)
  await button('发送失败，点击重发').click()
  await expect(log.getByRole('article').last()).toContainText('已读')
  // The five from before plus the picture. A failed try and its repetition share one entry, so
  // seven would mean that the failed one was left behind.
  await expect(log.getByRole('article')).toHaveCount(6)
  // Sending and resending a picture must not touch the text that waits in the composer.
  await expect(composer).toHaveValue('别弄丢我')
})

test('on a slow connection a text shows at once as being sent, and a refused one returns to its writer', async ({
  open,
  demo,
}) => {
  const page = await open('/dashboard', { as: 'admin' })
  const { show, send, log, composer, button, session } = chatPanel(page)
  await show({ conversationId: helpChat })
  // A locator is looked up again at each use, so this stands for whichever article is last at that
  // moment, not for the one that is last now.
  const last = log.getByRole('article').last()
  // The first pass is merely slow, because spreading an empty object adds no error to the delay.
  // The second is slow and then refused.
  for (const refusal of [{}, { code: 50000, msg: '对方已注销' }]) {
    demo.platform.troubles.push({ path: 'msg/1003', times: 1, delay: 1500, ...refusal })
    await send('网络有点慢')
    await expect(last).toContainText('网络有点慢发送中')
    await expect(composer).toHaveValue('')
    // Waiting for the end of the sending state keeps the passes apart. In the second one the
    // refused entry leaves the log, so another article is last by then.
    await expect(last).not.toContainText('发送中')
  }
  await expect(composer).toHaveValue('网络有点慢')
  // The one that is left comes from the first pass. The refused text went back to the composer and
  // must not stand in the log as well.
  await expect(log.getByText('网络有点慢')).toHaveCount(1)

  // The picture fails at its upload and the text at msg/1003. The delay leaves time to leave the
  // chat and hide it before either failure arrives.
  for (const path of ['file/file', 'msg/1003'])
    demo.platform.troubles.push({ path, times: 1, delay: 1500, code: 50000 })
  const picture = { name: 'a.png', mimeType: 'image/png', buffer: Buffer.from('picture') }
  await page.locator('.chat-composer input[type=file]').setInputFiles(picture)
  // Sends the text that the refusal above has put back into the composer, so nothing needs to be
  // typed here.
  await composer.press('Enter')
  await button('会话列表').click()
  // Even a hidden chat comes back when its message failed.
  await session('隔壁月亮').getByRole('button', { name: '隐藏会话' }).click()
  // One notice for each failure. No msg was given with these faults, so the second reason is the
  // platform's own default wording.
  for (const reason of ['图片上传失败', '演示平台按要求拒绝'])
    await expect(notice(page, reason)).toContainText('未能发给「')
  await button('会话列表').click()
  await session('发送失败').click()
  await button('发送失败，点击重发').click()
  await expect(last).toContainText('已读')
  await button('会话列表').click()
  await expect(session('发送失败')).toHaveCount(0)
})

test('an own text stays read when its echo comes late', async ({ open, demo }) => {
  const { show, send, log } = chatPanel(await open('/dashboard', { as: 'admin' }))
  await show({ conversationId: helpChat })
  // Holds back only the echo of the message, not the answer to the request that sends it. The page
  // thus knows its text as sent well before the echo arrives.
  demo.platform.troubles.push({ path: 'msg/echo', times: 1, delay: 1500 })
  await send('稍等')
  const own = log.getByRole('article').filter({ hasText: '稍等' })
  await expect(own).toContainText('已读')
  await expect(log.getByRole('article')).toHaveCount(5)
  // Going to another chat and back makes the panel show the text anew, which must not turn it back
  // to unread.
  await show({ conversationId: longChat })
  await expect(log.getByText('麻烦帮忙看看')).toBeVisible()
  await show({ conversationId: helpChat })
  await expect(own).toContainText('已读')
})

test('a search hit that is pages away is reached, and what comes meanwhile is counted, not read', async ({
  open,
  demo,
}) => {
  const page = await open('/dashboard', { as: 'admin' })
  const { show, log, button } = chatPanel(page)
  await show({ conversationId: longChat })
  await expect(log.getByText('麻烦帮忙看看')).toBeInViewport()
  await button('聊天记录').click()
  await page.getByPlaceholder('搜索消息内容').fill('新人红包')
  await page.getByRole('button', { name: '查找' }).click()
  await page.getByRole('dialog').getByText('新人红包在哪里领').click()
  const hit = log.getByText('新人红包在哪里领')
  await expect(hit).toBeInViewport()
  // The highlight has to fade before the test goes on, so the position checked below is the one at
  // which the log has come to rest.
  await expect(log.locator('.is-highlighted')).toHaveCount(0)

  const { platform } = demo
  const chat = openChat(platform.records, longChat)
  // Both arrive while the log stands far above its end. They must be counted on the button without
  // moving the hit out of view.
  for (const text of ['还在吗', '等您回复']) deliver(platform, chat, say(platform.records, chat, '4:0:3', text))
  await expect(button('2 条新消息')).toBeVisible()
  await expect(hit).toBeInViewport()
  const newest = chat.messages.at(-1)!.seq!
  // Sequence numbers rise by one. If the newest were 42, the two new messages would be 41 and 42,
  // and has_read must be below 41, so neither of them counts as read.
  expect(chat.has_read['1:0:0']).toBeLessThan(newest - 1)
  await button('2 条新消息').click()
  await expect(log.getByText('等您回复')).toBeInViewport()
  await expect.poll(() => chat.has_read['1:0:0']).toBe(newest)
  // The log is at its end again after the button, so this message has to scroll into view by
  // itself and needs no button.
  deliver(platform, chat, say(platform.records, chat, '4:0:3', '好的'))
  await expect(log.getByText('好的')).toBeInViewport()
})

test('a search hit far back is shown among its neighbours, and leads on to the newest messages', async ({
  open,
  demo,
}) => {
  const { platform } = demo
  const chat = openChat(platform.records, longChat)
  // Taken before the loop adds anything, so sentence n gets the number first + n - 1. Sentence 500
  // is first + 499, and the message said after it will be first + 500.
  const first = chat.messages.at(-1)!.seq! + 1
  // These are said but not delivered, since no page is open yet. The panel meets them as ordinary
  // history.
  for (let number = 1; number <= 500; number++) say(platform.records, chat, '4:0:3', `第${number}句`)
  const page = await open('/dashboard', { as: 'admin' })
  const { show, log, button } = chatPanel(page)
  let requests = 0
  // Number turns the match into 1 or 0, so the sum counts the requests for messages.
  page.on('request', (request) => (requests += Number(request.url().includes('pullMsgBySeq'))))
  const line = (number: number) => log.getByText(`第${number}句`, { exact: true })
  const find = async (text: string) => {
    await button('聊天记录').click()
    await page.getByPlaceholder('搜索消息内容').fill(text)
    await page.getByRole('button', { name: '查找' }).click()
    await page.getByRole('dialog').getByText(text, { exact: true }).click()
    await expect(log.getByText(text, { exact: true })).toBeInViewport()
    await expect(log.locator('.is-highlighted')).toHaveCount(0)
  }
  await show({ conversationId: longChat })
  await expect(line(500)).toBeInViewport()
  await find('第5句')
  // The count includes opening the chat. Paging back through nearly 500 sentences would take far
  // more than three requests, so the hit must have been fetched together with its neighbours
  // directly.
  expect(requests).toBeLessThanOrEqual(3)
  // The newest messages are replaced by the stretch around the hit. Keeping both would put
  // sentences side by side that have hundreds of others between them.
  await expect(line(500)).toHaveCount(0)

  deliver(platform, chat, say(platform.records, chat, '4:0:3', '还在吗'))
  await expect(button('1 条新消息')).toBeVisible()
  // The message is counted but not listed, because the log doesn't reach the newest messages now
  // and the new one would seem to follow directly on the neighbours of sentence 5.
  await expect(log.getByText('还在吗')).toHaveCount(0)
  // The wheel acts on whatever is under the pointer, so the pointer has to be over the log first.
  await log.hover()
  await page.mouse.wheel(0, 5000)
  // Scrolling down adds later sentences at the end while sentence 5 stays, so the stretch grows
  // here instead of being replaced.
  await expect(line(30)).toBeAttached()
  await expect(line(5)).toBeAttached()
  expect(chat.has_read['1:0:0']).toBeLessThan(first + 500)
  await button('1 条新消息').click()
  await expect(log.getByText('还在吗')).toBeInViewport()
  await expect(line(5)).toHaveCount(0)
  // This is the number of the message after sentence 500. It counts as read only now that the
  // button has brought it into view.
  await expect.poll(() => chat.has_read['1:0:0']).toBe(first + 500)

  // Near enough to the end to be joined to it by scrolling, yet too far for sentence 500 to be
  // among the neighbours loaded with it.
  await find('第430句')
  await expect(line(500)).toHaveCount(0)
  await log.hover()
  // Each turn of the wheel may load just one more page, so turning and looking are repeated
  // together. The short timeout keeps a turn that hasn't reached the end from holding up the next.
  await expect(async () => {
    await page.mouse.wheel(0, 5000)
    await expect(log.getByText('还在吗')).toBeInViewport({ timeout: 100 })
  }).toPass()
  await expect(button('回到最新消息')).toHaveCount(0)
  const listed = await log.getByText(/^第\d+句$/).allTextContents()
  // The sentences must run without gap, repetition or disorder up to 500. With 120 listed, index 0
  // has to be sentence 381 and index 119 sentence 500.
  expect(listed).toEqual(Array.from(listed, (_, index) => `第${501 - listed.length + index}句`))
  expect(listed).toContain('第430句')
})

test('what came while somebody read back stays unread until he sees it', async ({ open, demo }) => {
  const page = await open('/dashboard', { as: 'admin' })
  const { show, log, button, session } = chatPanel(page)
  await show({ conversationId: longChat })
  // Maximised, the panel shows the chat list beside the open chat, so rows and badges can be used
  // without leaving the chat.
  await button('最大化').click()
  await expect(log.getByText('麻烦帮忙看看')).toBeInViewport()
  await log.hover()
  await page.mouse.wheel(0, -500)
  // The button shows that the panel has noticed the scrolling. A message delivered earlier could
  // still be taken as seen at the end of the log.
  await expect(button('回到最新消息')).toBeVisible()
  const { platform } = demo
  const chat = openChat(platform.records, longChat)
  deliver(platform, chat, say(platform.records, chat, '4:0:3', '还没看见'))
  await expect(button('1 条新消息')).toBeVisible()
  await session('收到了，谢谢客服').click()
  await expect(log.getByText('收到了，谢谢客服')).toBeVisible()
  await expect(session('还没看见').getByTitle('未读消息')).toHaveText('1')
  await session('还没看见').click()
  await expect(log.getByText('还没看见')).toBeInViewport()
  await expect(session('还没看见').getByTitle('未读消息')).toHaveCount(0)
})

test('a text that is sent again stands after what was said meanwhile', async ({ open, demo }) => {
  const { show, send, log, composer, button } = chatPanel(await open('/dashboard', { as: 'admin' }))
  await show({ conversationId: helpChat })
  const { platform } = demo
  platform.troubles.push({ path: 'msg/1003', times: 1, code: 50000, delay: 1500 })
  await send('第一次没发出去')
  // With something else in the composer, the refused text can't return there without overwriting
  // it. It stays in the log with a resend button instead.
  await composer.fill('已经在写别的')
  // It fails after its window has gone, and is still there in the next one but one.
  for (let opened = 0; opened < 2; opened++) {
    await button('关闭').click()
    await show({ conversationId: helpChat })
    await expect(button('发送失败，点击重发')).toBeVisible()
  }
  // Waits for the history, so the order checked below is that of the whole chat and not of the
  // failed text alone.
  await expect(log.getByText('收到了，谢谢客服')).toBeVisible()
  const chat = openChat(platform.records, helpChat)
  deliver(platform, chat, say(platform.records, chat, '4:0:9', '还在吗'))
  await expect(log.getByRole('article').last()).toContainText('还在吗')
  await button('发送失败，点击重发').click()
  await expect(log.getByRole('article').last()).toContainText('第一次没发出去')
  // Sending again moves the entry to the end. The failed one must not stay behind at its old
  // place.
  await expect(log.getByText('第一次没发出去')).toHaveCount(1)
})

test('what comes before the first connection is read, and an order card follows its order', async ({ open, demo }) => {
  const { platform } = demo
  const chat = openChat(platform.records, helpChat)
  const order = platform.records.orders.rows.find(({ status, types }) => status === 2 && types === 1)!
  say(platform.records, chat, '4:0:9', order.order_number, 105)
  // Cut before the page opens, so its first connection can't succeed. The card still appears
  // below, because the history doesn't depend on the live connection.
  platform.cut(60)
  const page = await open(`/message/index?conversation_id=${helpChat}`, { as: 'admin' })
  const log = page.getByRole('log')
  const card = log.getByRole('button', { name: order.order_number })
  await expect(card).toContainText('待接单')
  // Said without deliver, so nothing announces it. The page has to ask for what it missed once it
  // is connected, and the same goes for the changed status of the order.
  say(platform.records, chat, '4:0:9', '连上之前来的')
  order.status = 3
  platform.cut(0)
  await expect(log.getByText('连上之前来的')).toBeInViewport()
  await expect(card).toContainText('待出餐')
})

test('a chat that one window reads loses its badge in the others', async ({ open, context }) => {
  const windows = [
    await open('/dashboard', { as: 'admin' }),
    await open('/dashboard', { page: await context.newPage() }),
  ]
  const [reading, watching] = windows.map(chatPanel)
  for (const { show, button } of [reading!, watching!]) {
    await show({ conversationId: helpChat })
    await button('最大化').click()
    await expect(button('还原')).toBeVisible()
  }
  const badge = watching!.session('麻烦帮忙看看').getByTitle('未读消息')
  // The badge has to be seen first. Otherwise its absence at the end could just mean that the list
  // was still loading.
  await expect(badge).toBeVisible()
  await reading!.session('麻烦帮忙看看').click()
  await expect(badge).toHaveCount(0)
})

test('a cut loses no message in two windows, and none counts as read before it was seen', async ({
  open,
  demo,
  context,
}) => {
  const { platform } = demo
  const windows = [
    await open('/dashboard', { as: 'admin' }),
    await open('/dashboard', { page: await context.newPage() }),
  ].map(chatPanel)
  for (const { show, button, log } of windows) {
    // Both chats are opened once in each window, so each has already loaded the second chat's
    // messages and has to notice that they are out of date after the cut.
    await show({ conversationId: longChat })
    await expect(log.getByText('麻烦帮忙看看')).toBeVisible()
    await show({ conversationId: helpChat })
    await button('最大化').click()
    await expect(log.getByText('收到了，谢谢客服')).toBeVisible()
  }
  const [shown, behind] = [helpChat, longChat].map((id) => openChat(platform.records, id))
  platform.cut(60)
  deliver(platform, shown!, say(platform.records, shown!, '4:0:9', '断线时来的'))
  deliver(platform, behind!, say(platform.records, behind!, '4:0:3', '没人看见的'))
  await windows[0]!.send('断线时发的')
  // Without a connection the text waits as being sent. It is neither refused nor given back to the
  // composer.
  await expect(windows[0]!.log.getByRole('article').last()).toContainText('断线时发的发送中')
  platform.cut(0)

  for (const { log, session } of windows) {
    await expect(log.getByText('断线时来的')).toBeInViewport()
    await expect(log.getByRole('article').filter({ hasText: '断线时发的' })).toContainText('已读')
    await expect(session('没人看见的').getByTitle('未读消息')).toHaveText('1')
  }
  const newest = behind!.messages.at(-1)!.seq!
  // Both windows know of the message by now, as their badges show, but neither has displayed it.
  // Learning of a message must not mark it as read.
  expect(behind!.has_read['1:0:0']).toBeLessThan(newest)
  // Pushed only after both windows have caught up, as their catching up could otherwise use up the
  // fault meant for the click below.
  platform.troubles.push({ path: 'im/pullMsgBySeq', times: 1, code: 50000 })
  const { log, session, button } = windows[0]!
  await session('没人看见的').click()
  await expect(log.page().getByText('新消息加载失败')).toBeVisible()
  // The chat is open, yet its new message couldn't be loaded, so opening alone must not count as
  // reading.
  expect(behind!.has_read['1:0:0']).toBeLessThan(newest)
  await button('重新加载').click()
  await expect(log.getByText('没人看见的')).toBeInViewport()
  await expect.poll(() => behind!.has_read['1:0:0']).toBe(newest)
  await expect(windows[1]!.session('没人看见的').getByTitle('未读消息')).toHaveCount(0)
})

test('older pages load without a jump', async ({ open }) => {
  const { show, log } = chatPanel(await open('/dashboard', { as: 'admin' }))
  await show({ conversationId: longChat })
  // The order card takes its full height only when its order is loaded. Measuring before that
  // would mistake its growth for a jump.
  await expect(log.getByText('订单编号')).toBeVisible()
  await expect(log.getByText('麻烦帮忙看看')).toBeInViewport()
  // A handle stays with this very element. A locator for the first article would point to another
  // one as soon as older messages are put above it.
  const oldest = (await log.getByRole('article').first().elementHandle())!
  // Scrolling and measuring happen in one step inside the page, so no older page can be inserted
  // between them.
  const top = await oldest.evaluate((row) => {
    row.closest('[role=log]')!.scrollTop = 0
    return row.getBoundingClientRect().top
  })
  await expect(log.getByRole('article')).toHaveCount(40)
  // The row that was on top must stay where it was although twenty articles now stand above it. A
  // difference below 40 pixels is tolerated.
  expect(Math.abs((await oldest.boundingBox())!.y - top)).toBeLessThan(40)
})

test('a chat with many new messages opens with the newest ones and what failed, and leads back to the others', async ({
  open,
  demo,
}) => {
  const page = await open('/dashboard', { as: 'admin' })
  const { show, log, button } = chatPanel(page)
  await show({ conversationId: helpChat })
  await expect(log.getByRole('article')).toHaveCount(3)
  const { platform } = demo
  platform.troubles.push({ path: 'msg/1003', times: 1, code: 50000 })
  const picture = { name: 'a.png', mimeType: 'image/png', buffer: Buffer.from('picture') }
  await page.locator('.chat-composer input[type=file]').setInputFiles(picture)
  const unsent = button('发送失败，点击重发')
  await expect(unsent).toBeVisible()
  const chat = openChat(platform.records, helpChat)
  for (let number = 1; number <= 50; number++)
    deliver(platform, chat, say(platform.records, chat, '4:0:9', `第${number}条`))
  await expect(log.getByText('第50条')).toBeVisible()
  await show({ conversationId: longChat })
  await expect(log.getByText('麻烦帮忙看看')).toBeVisible()
  await show({ conversationId: helpChat })
  await expect(log.getByText('第50条')).toBeVisible()
  // The newest twenty, sentences 31 to 50, and the picture that failed before all of them. It is
  // older than the whole page but must be listed nevertheless.
  await expect(log.getByRole('article')).toHaveCount(21)
  await expect(unsent).toHaveCount(1)
  await log.getByRole('article').first().scrollIntoViewIfNeeded()
  // Sentence 30 is the first one that was left out, so its appearance shows that the older ones
  // follow on without a gap.
  await expect(log.getByText('第30条')).toBeVisible()
})

test('the list follows new messages, keeps drafts apart and survives a slow answer', async ({ open, demo }) => {
  const { platform } = demo
  const page = await open('/dashboard', { as: 'admin' })
  const { show, send, log, panel, button, session, composer } = chatPanel(page)
  await show({ conversationId: helpChat })
  await button('最大化').click()
  await composer.fill('写到一半')
  await expect(session('收到了，谢谢客服')).toBeVisible()

  const stranger = openChat(platform.records, 'si_1:0:0_4:0:21')
  deliver(platform, stranger, say(platform.records, stranger, '4:0:21', '第一次来'))
  await expect(session('第一次来').getByTitle('未读消息')).toHaveText('1')

  // The messages of the next chat come late, and the test leaves it before they arrive. The badge
  // must therefore stay, since nothing of that chat was shown.
  platform.troubles.push({ path: 'im/pullMsgBySeq', times: 1, delay: 1500 })
  await session('麻烦帮忙看看').click()
  await expect(composer).toHaveValue('')
  platform.troubles.push({ path: 'im/conversation', times: 1, delay: 1500 })
  await session('第一次来').click()
  await expect(session('麻烦帮忙看看').getByTitle('未读消息')).toBeVisible()
  // A click on a chat is enough to write there, also before its record is read.
  await expect(panel.getByRole('heading', { name: '晚风冰块' })).toBeVisible()
  // Typed at the keyboard without clicking into the composer, so this also checks that opening a
  // chat puts the focus there.
  await page.keyboard.type('欢迎')
  await page.keyboard.press('Enter')
  // The stranger's message, the greeting and the answer to it, at indexes 0 to 2 of the record.
  // The next text therefore lands at index 3, where its receiver shows that it went to the
  // stranger and not to the chat that was left.
  await expect(log.getByRole('article')).toHaveCount(3)
  await send('请讲')
  await expect.poll(() => stranger.messages.at(3)?.recv_id).toBe('4:0:21')

  // Even a click on the time within a row has to open the chat, not just one on its text.
  await session('收到了，谢谢客服').locator('time').click()
  await expect(composer).toHaveValue('写到一半')
  await session('收到了，谢谢客服').getByRole('button', { name: '隐藏会话' }).click()
  await expect(session('收到了，谢谢客服')).toHaveCount(0)
  await expect(log.getByText('收到了，谢谢客服')).toHaveCount(0)
  await notice(page, '已隐藏').click()
  await expect(composer).toHaveValue('写到一半')
  const hidden = openChat(platform.records, helpChat)
  deliver(platform, hidden, say(platform.records, hidden, '4:0:9', '还有一件事'))
  await expect(session('还有一件事')).toBeVisible()
})

test('a card leads into its order group, where everybody reads', async ({ open }) => {
  const { show, send, log, panel, button, session } = chatPanel(await open('/dashboard', { as: 'admin' }))
  await show({ conversationId: helpChat })
  await button('会话列表').click()
  await session('[卡片]').click()
  await log.getByRole('button', { name: '顾客催单' }).click()
  await expect(panel.getByRole('heading', { name: '订单群聊' })).toBeVisible()
  await send('请尽快送达')
  await expect(log.getByText('全部已读')).toBeVisible()
})

test('the list reads on at its end, and the filter says what it searched', async ({ open, demo }) => {
  const { records } = demo.platform
  // Gives 120 members a chat each, which is more than the list loads at once. The last argument
  // falls as the id rises, so the chats don't all carry the same value.
  for (const { id, user_name } of records.members.rows.slice(100, 220))
    say(records, openChat(records, `si_1:0:0_4:0:${id}`), `4:0:${id}`, `我是${user_name}`, 101, 1_700_000_000 - id)
  const { show, panel, button } = chatPanel(await open('/dashboard', { as: 'admin' }))
  await show({ conversationId: helpChat })
  await button('会话列表').click()
  const rows = panel.getByRole('navigation').getByRole('listitem')
  await expect(rows).toHaveCount(50)
  await rows.last().scrollIntoViewIfNeeded()
  await expect(rows).toHaveCount(100)
  await panel.getByLabel('筛选会话').fill('找不到的人')
  // The filter covers the chats loaded so far, two pages of 50, and has to say so instead of
  // claiming that nobody was found at all.
  await expect(panel.getByText('已筛选最近 100 个会话')).toBeVisible()
  await button('查看更早的会话').click()
  await expect(button('查看更早的会话')).toBeHidden()
  await panel.getByLabel('筛选会话').fill('')
  // The 120 chats made here plus those that were there before. count() doesn't wait, so the check
  // relies on the button having disappeared, which shows that the list is complete.
  expect(await rows.count()).toBeGreaterThan(120)
})

test('only our own pictures are fetched; a stranger would learn that his was seen', async ({ open, demo, page }) => {
  const fetched: string[] = []
  // Listening starts before the page opens, as pictures could be requested while it loads.
  page.on('request', (request) => fetched.push(request.url()))
  const chat = openChat(demo.platform.records, helpChat)
  const strange = (name: string) => `https://stranger.example/${name}`
  const own = `${demo.origin}/storage/demo/dish-01.webp`
  const { members, merchants, orders } = demo.platform.records
  // An order with goods is needed because the picture of its first dish is replaced below.
  const order = orders.rows.find(({ goods }) => goods.length)!
  members.find(9)!.avatar = strange('avatar')
  merchants.find(order.merchant_id)!.thumb = strange('shop')
  order.goods[0]!.thumb = strange('dish')
  say(demo.platform.records, chat, '4:0:9', order.order_number, 105)
  say(demo.platform.records, chat, '4:0:9', strange('photo'), 102)
  say(demo.platform.records, chat, '4:0:9', own, 102)
  const card = { title: '抽奖', thumb: strange('head'), list: [{ title: '奖品', thumb: strange('cell') }] }
  say(demo.platform.records, chat, '4:0:9', { ...card, order_number: '1' }, 10701)
  const { show, log } = chatPanel(await open('/dashboard', { as: 'admin' }))
  await show({ conversationId: helpChat })
  await expect(log.getByRole('button', { name: '抽奖' })).toBeVisible()
  // A picture from elsewhere appears as a link named by its address, so whoever wants to see it
  // has to open it himself.
  for (const name of ['photo', 'head', 'cell'])
    await expect(log.getByRole('link', { name: strange(name) })).toHaveAttribute('href', strange(name))
  await expect(log.getByRole('img', { name: '图片' })).toHaveAttribute('src', own)
  await expect(log.getByRole('button', { name: order.goods[0]!.title })).toBeVisible()
  // Checked last, once everything that refers to the stranger has been rendered. Comparing the
  // list itself makes a failure print the addresses that were fetched.
  expect(fetched.filter((address) => address.includes('stranger'))).toEqual([])
})

test('an order chat begins with the card of the order, but not for one who reads along', async ({ open, demo }) => {
  // Customers 3 and 9 are left out because they have chats with the platform already, and the test
  // needs one for whom the contact begins here.
  const order = demo.platform.records.orders.rows.find(({ uid, status }) => status === 4 && ![3, 9].includes(uid))!
  const page = await open(`/takeout/order/detail?order_id=${order.id}`, { as: 'admin' })
  const { log, composer } = chatPanel(page)
  await page.getByRole('button', { name: '商户-用户' }).click()
  // The chat that is merely read along has to be open before the next click. A card wrongly sent
  // on opening it would then be found in the records below.
  await expect(composer).toBeVisible()
  await page.getByRole('button', { name: '联系用户' }).click()
  await log.getByRole('button', { name: order.order_number }).click()
  await expect(page.getByRole('dialog', { name: '订单详细' })).toBeVisible()
  const cards = demo.platform.records.chats.rows
    .flatMap(({ messages }) => messages)
    .filter(({ content_type, recv_id }) => content_type === 105 && recv_id === `4:0:${order.uid}`)
  // Searched across all chats: the customer got exactly one card, and it came from the platform. A
  // second sender would mean that reading along had sent one in the shop's name.
  expect(cards.map(({ send_id }) => send_id)).toEqual(['1:0:0'])
})

test('a supervisor who finds a message in another chat of the party still writes in its name there', async ({
  open,
  demo,
}) => {
  const { records } = demo.platform
  const [first, second] = ['si_3:1:0_4:0:3', 'si_3:1:0_4:0:9'].map((id) => openChat(records, id))
  say(records, first!, '4:0:3', '面里有香菜吗')
  say(records, second!, '4:0:9', '可以少放辣吗')
  const page = await open('/dashboard', { as: 'admin' })
  const { show, send, log, panel, button } = chatPanel(page)
  // The userId says in whose name the chat is opened, here shop 3:1:0, which is a party of both
  // chats while the admin is not.
  await show({ conversationId: first!.conversation_id, userId: '3:1:0' })
  await expect(log.getByText('面里有香菜吗')).toBeVisible()
  await button('聊天记录').click()
  // Lifts the limit to the open chat, as the text searched for was said in the other one.
  await page.getByText('仅当前会话').click()
  await page.getByPlaceholder('搜索消息内容').fill('少放辣')
  await page.getByRole('button', { name: '查找' }).click()
  await page.getByRole('dialog').getByText('可以少放辣吗').click()
  await expect(log.getByText('可以少放辣吗')).toBeVisible()
  await expect(panel.getByText('的名义发言')).toContainText('以商户')
  await send('没问题')
  await expect.poll(() => second!.messages.some(({ content }) => content.includes('没问题'))).toBe(true)
})

test("a new customer's first message moves no other chat under the pointer", async ({ open, demo }) => {
  const page = await open('/message/index', { as: 'admin' })
  const row = page.getByRole('navigation', { name: '会话列表' }).getByRole('listitem').nth(2)
  await row.hover()
  const { x, y, width, height } = (await row.boundingBox())!
  // Asks what lies at a fixed point of the screen. A locator would follow its row wherever it
  // moved and so miss the very shift that is tested.
  const pointedAt = () =>
    page.evaluate(
      ([left, top]) => document.elementFromPoint(left!, top!)?.closest('li')?.querySelector('b')?.textContent,
      [x + width / 2, y + height / 2],
    )
  const before = await pointedAt()
  // Without a name here, two undefined values would compare as equal below and the test would pass
  // without showing anything.
  expect(before).toBeTruthy()
  const newcomer = openChat(demo.platform.records, 'si_1:0:0_4:0:77')
  // Waiting begins before the message is delivered, or a quick response could be missed.
  const read = page.waitForResponse(/conversation/)
  deliver(demo.platform, newcomer, say(demo.platform.records, newcomer, '4:0:77', '第一次来'))
  await (await read).finished()
  // Moving by one pixel keeps the pointer on the same row, so the newcomer still has to be held
  // back. Leaving the list altogether is what lets it appear.
  await page.mouse.move(x + width / 2 + 1, y + height / 2)
  expect(await pointedAt()).toBe(before)
  await page.mouse.move(0, 0)
  await expect(page.getByRole('listitem').filter({ hasText: '第一次来' })).toBeVisible()
})

test("paging through a chat's pictures fetches no stranger's one", async ({ open, demo }) => {
  const page = await open('/dashboard', { as: 'admin' })
  const fetched: string[] = []
  page.on('request', (request) => fetched.push(request.url()))
  const { show, log } = chatPanel(page)
  await show({ conversationId: helpChat })
  await expect(log.getByRole('article').first()).toBeVisible()
  const { platform, origin } = demo
  const chat = openChat(platform.records, helpChat)
  const [first, last] = ['first', 'last'].map((name) => `${origin}/storage/${name}.png`)
  const come = (address: string) => deliver(platform, chat, say(platform.records, chat, '4:0:9', address, 102))
  come(first!)
  await log.getByRole('button', { name: '查看图片' }).first().click()
  // Whoever looks at the first one can go on to those that come meanwhile.
  come('https://stranger.example/a.png')
  come(last!)
  const shown = page.locator('.el-image-viewer__canvas img')
  // From the first picture the viewer must skip the stranger's and show the last, then go round to
  // the first again.
  for (const address of [last!, first!]) {
    await page.locator('.el-image-viewer__next').click()
    await expect(shown).toHaveAttribute('src', address)
  }
  // A viewer that another chat has closed doesn't open again on the way back.
  for (const conversationId of [longChat, helpChat]) {
    await show({ conversationId })
    await expect(log.getByText(conversationId === longChat ? '麻烦帮忙看看' : '收到了，谢谢客服')).toBeVisible()
    await expect(shown).toHaveCount(0)
  }
  expect(fetched.filter((address) => address.includes('stranger'))).toEqual([])
})

test('who looks into a shop answers the customers of the platform in its name', async ({ open, demo }) => {
  const { platform } = demo
  const page = await open('/business/goods/list?mid=1', { as: 'admin' })
  const { show, send, log, panel } = chatPanel(page)
  await page.getByRole('button', { name: '帮助与助手' }).click()
  // Another chat is put on display, so the message for the first one comes as a notice that can be
  // clicked.
  await show({ conversationId: longChat })
  const chat = openChat(platform.records, helpChat)
  deliver(platform, chat, say(platform.records, chat, '4:0:9', '您还在吗'))
  await notice(page, '您还在吗').click()
  await expect(panel.getByText('的名义发言')).toContainText('以管理员')
  await send('在的')
  await expect(log.getByRole('article').filter({ hasText: '在的' })).toContainText('已读')
  // The shop's page is still open, so the sender in the record shows that the answer went out in
  // the platform's name and not in the shop's.
  expect(chat.messages.find(({ content }) => content.includes('在的'))).toMatchObject({ send_id: '1:0:0' })
})

test('a notice of one shop that is clicked in another lets nobody answer for the wrong one', async ({ open, demo }) => {
  const { platform } = demo
  const page = await open('/business/goods/list?mid=1', { as: 'merchant' })
  const { show, log, panel, composer } = chatPanel(page)
  await page.getByRole('button', { name: '帮助与助手' }).click()
  await show({ conversationId: 'si_3:1:0_4:0:9' })
  await expect(composer).toBeVisible()
  const chat = openChat(platform.records, 'si_3:1:0_4:0:50')
  deliver(platform, chat, say(platform.records, chat, '4:0:50', '老板在吗'))
  await expect(notice(page, '老板在吗')).toBeVisible()
  await goTo(page, '/business/goods/list?mid=2')
  await notice(page, '老板在吗').click()
  // The message can be read from the other shop too. Only the composer is withheld, because an
  // answer would go out while the wrong shop is selected.
  await expect(log.getByText('老板在吗')).toBeVisible()
  await expect(panel.getByText('请切换过去再回复')).toBeVisible()
  await expect(composer).toHaveCount(0)
})

test('who follows a notice while he writes in a chat writes on in the next one', async ({ open, demo }) => {
  const { platform } = demo
  const page = await open('/dashboard', { as: 'admin' })
  const { show, composer, log } = chatPanel(page)
  await show({ conversationId: helpChat })
  // Typing key by key leaves the focus in the composer, which is the condition for the next chat
  // to take it over.
  await composer.pressSequentially('请稍')
  const chat = openChat(platform.records, 'si_1:0:0_4:0:33')
  deliver(platform, chat, say(platform.records, chat, '4:0:33', '在吗'))
  await notice(page, '在吗').click()
  await expect(log.getByText('在吗')).toBeVisible()
  // Goes to whatever has the focus. The two checks below show that it reached the new chat's
  // composer and that the draft of the first chat was kept apart.
  await page.keyboard.type('您好')
  await expect(composer).toHaveValue('您好')
  await show({ conversationId: helpChat })
  await expect(composer).toHaveValue('请稍')
})

test("the message center's other panes hear of a customer's message, the chats show it", async ({ open, demo }) => {
  const { platform } = demo
  const page = await open('/message/index', { as: 'admin' })
  const panes = page.getByRole('navigation', { name: '消息中心' })
  const chat = openChat(platform.records, helpChat)
  const come = (text: string) => deliver(platform, chat, say(platform.records, chat, '4:0:9', text))
  const row = page.getByRole('navigation', { name: '会话列表' }).getByRole('listitem')
  await expect(row.filter({ hasText: '收到了，谢谢客服' })).toBeVisible()
  await panes.getByRole('button', { name: '待办' }).click()
  // The chat list has to be gone before the message comes, since the notice is due only while no
  // chats are on display.
  await expect(row).toHaveCount(0)
  come('有人在吗')
  await expect(notice(page, '有人在吗')).toBeVisible()
  await panes.getByRole('button', { name: '消息' }).click()
  await expect(row.filter({ hasText: '有人在吗' })).toBeVisible()
  come('还在吗')
  // The row proves that the message has arrived. Checking first for the missing notice could pass
  // simply because nothing had come yet.
  await expect(row.filter({ hasText: '还在吗' })).toBeVisible()
  await expect(notice(page, '还在吗')).toHaveCount(0)
})
