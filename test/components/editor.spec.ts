/*
 * Drives the rich text editor on its demo pages, as a whole document and as a single template
 * line. The helpers find a sample card by its state, reach the text in the editor's iframe and
 * read the card's list of events, newest first. Tests act through keys, buttons, pastes and the
 * mouse, then compare the events with the text in the frame. The events matter most, since they
 * show what the surrounding form would receive. Text and events arrive with a delay, so the
 * helpers wait for the text before they press keys.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { button } from '../page'

const address = (group: string) => `/demo/components/#/${group}`
/**
 * The name has to match exactly: 公式 is also the beginning of 公式，在场景设计中, and a loose match would
 * find both cards.
 */
const sample = (page: Page, state: string) => page.getByRole('region', { name: `RichTextEditor ${state}`, exact: true })
/**
 * Newest first: `first()` is the latest event, and the oldest stands at the end.
 */
const told = (card: Locator) => card.getByRole('list', { name: '事件' }).getByRole('listitem')
/**
 * The editor keeps its text in the body of an iframe of its own, which locators on the page do not
 * look into.
 */
const textOf = (card: Locator) => card.frameLocator('iframe').locator('body')

/**
 * The click puts the caret somewhere in the last paragraph and Control+End takes it to the end.
 * The text is sent key by key, so the editor handles it as typing.
 */
async function writeAtEnd(card: Locator, text: string) {
  await textOf(card).locator('p').last().click()
  await textOf(card).press('Control+End')
  await textOf(card).pressSequentially(text)
}

/**
 * Replaces the whole text through the source dialog. It waits for the first text, so that the
 * editor has loaded before its source is overwritten.
 */
async function writeSource(card: Locator, html: string) {
  await expect(textOf(card)).not.toBeEmpty()
  await button(card, '更多').click()
  await button(card, '源代码').click()
  const source = card.page().getByRole('dialog', { name: '源代码' })
  await source.getByRole('textbox').fill(html)
  await button(source, '保存').click()
}

async function goToEndOfLine(card: Locator) {
  // Until the editor has its text, it takes no keys.
  await expect(textOf(card)).not.toBeEmpty()
  await textOf(card).press('Control+End')
}

test.describe('a document', () => {
  test('is changed by writing alone, and is never quite empty', async ({ open }) => {
    const card = sample(await open(address('editor')), '文档')
    await textOf(card).locator('p').first().click()
    await textOf(card).press('ArrowRight')
    // Clicking and moving the caret add no event: these two are the whole list, with `ready` the
    // older one.
    await expect(told(card)).toHaveText([/^draftChange 0/, /^ready/])

    await writeAtEnd(card, 'ok')
    await expect(told(card).filter({ hasText: '22:00。ok</p>' })).toHaveCount(1)
    await textOf(card).press('Control+a')
    await textOf(card).press('Delete')
    // An emptied document is reported as an empty paragraph, unlike a template line, which becomes
    // an empty string.
    await expect(told(card).filter({ hasText: 'change "<p></p>"' })).toHaveCount(1)
  })

  test('is kept as a draft, which outlives a reload until it is given up', async ({ open }) => {
    const page = await open(address('editor'))
    const card = sample(page, '文档')
    const questions: string[] = []
    // Once a listener is set, Playwright leaves the answer to it, and an unanswered dialog would
    // hold up the reload. Accepting lets the page go.
    page.on('dialog', (dialog) => {
      questions.push(dialog.type())
      void dialog.accept()
    })
    await writeAtEnd(card, 'new')
    await expect(told(card).nth(1)).toContainText('。new')
    // A draft is announced by a ten-digit number, and no draft by 0. The change itself stands just
    // below it in the list.
    await expect(told(card).first()).toHaveText(/^draftChange \d{10}/)

    await page.reload()
    expect(questions).toEqual(['beforeunload'])
    await expect(told(card).first()).toHaveText(/^draftChange \d{10}/)
    // After the reload the draft is announced but not put into the text; that takes a press of the
    // button.
    await expect(textOf(card)).not.toContainText('new')
    await button(card, '恢复草稿').click()
    await expect(textOf(card)).toContainText('22:00。new')

    await button(card, '弃用草稿').click()
    await expect(told(card).first()).toHaveText('draftChange 0')
    await page.reload()
    // Still the one question from the first reload: with the draft given up there is nothing left
    // to lose, and the page goes without asking.
    expect(questions).toHaveLength(1)
    await expect(told(card)).toHaveText([/^draftChange 0/, /^ready/])
  })

  test('stays apart from the next one in the same field', async ({ open }) => {
    const page = await open(address('editor'))
    const card = sample(page, '文档')
    await writeAtEnd(card, 'new')
    await card.getByText('配送范围', { exact: true }).click()
    await expect(textOf(card)).toHaveText('配送范围为门店周边 3 公里。')
    // The undo must not reach back into the document shown before, or that text would end up in
    // this one.
    await textOf(card).press('Control+z')
    await expect(textOf(card)).toHaveText('配送范围为门店周边 3 公里。')
    // This document has no draft of its own, so the event carries `undefined` and the draft of the
    // other one is not offered.
    await button(card, '恢复草稿').click()
    await expect(told(card).first()).toHaveText(/^restoreDraft undefined/)

    await card.getByText('取餐须知', { exact: true }).click()
    await expect(textOf(card)).not.toContainText('new')
    await button(card, '恢复草稿').click()
    await expect(textOf(card)).toContainText('22:00。new')
  })

  test('takes pictures and films from the library, and pasted pictures as files', async ({ open, demo }) => {
    const page = await open(address('editor'))
    const card = sample(page, '文档')
    // In paragraphs of their own: a click on the picture would select it, and the film would replace it.
    for (const [kind, tag, paragraph] of [
      ['选择图片', 'img', 1],
      ['选择视频', 'video', 0],
    ] as const) {
      // Each kind gets its own paragraph: the picture goes into the second, the film into the
      // first.
      await textOf(card).locator('p').nth(paragraph).click()
      await button(card, kind).click()
      const library = page.getByRole('dialog', { name: '文件选择器' })
      await library.locator('.file-card-title').first().click()
      await button(library, '确认').click()
      // Being in the text is what counts; the medium need not have loaded or have a size.
      await expect(textOf(card).locator(tag).first()).toBeAttached()
    }
    // The picture's address carries a width and a quality for the storage to apply, while the film
    // below keeps its plain address.
    await expect(textOf(card).locator('img').first()).toHaveAttribute('src', /w_800\/quality,q_100/)
    await expect(textOf(card).locator('video source')).toHaveAttribute(
      'src',
      `${demo.origin}/storage/assets/ui/login.mp4`,
    )

    await textOf(card).locator('p').last().click()
    // The clipboard is built inside the frame and holds a file without any HTML. The event is
    // cancelable so that the editor can stop the browser's own paste and upload the file instead.
    await textOf(card).evaluate((body) => {
      const pasted = new DataTransfer()
      pasted.items.add(
        new File(
          [Uint8Array.from(atob('R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw=='), (one) => one.charCodeAt(0))],
          'shot.gif',
          { type: 'image/gif' },
        ),
      )
      body.dispatchEvent(new ClipboardEvent('paste', { clipboardData: pasted, bubbles: true, cancelable: true }))
    })
    await expect(textOf(card).locator(`img[src^="${demo.origin}/storage/upload/"]`)).toBeAttached()
    // A `data:` address would put the whole picture into the text, and a `blob:` address ends with
    // the page, so neither may stay.
    await expect(textOf(card).locator('img[src^="data:"], img[src^="blob:"]')).toHaveCount(0)
  })

  test('lets the assistant write only where it was asked to', async ({ open }) => {
    const page = await open(address('editor'))
    const card = sample(page, '文档')
    // The frame has a document and a selection of its own, reached through the element's
    // `ownerDocument`.
    await textOf(card)
      .locator('strong')
      .evaluate((word) => word.ownerDocument.getSelection()!.selectAllChildren(word))
    await button(card, 'AI创作').last().click()
    await button(card, '助手写在选区后').click()
    // The answer 请出示取餐号 stands right behind the selected 取餐号, and the rest of the sentence is
    // untouched. One undo then removes it together with its `em`.
    await expect(textOf(card).locator('p').first()).toHaveText('到店请报取餐号请出示取餐号，高峰期请耐心等候。')
    await textOf(card).press('Control+z')
    await expect(textOf(card).locator('em')).toHaveCount(0)

    // The selected word changes after it was taken as the place to write, without going through
    // the editor. Replacing it now would overwrite something the assistant was not asked about, so
    // the request is refused.
    await textOf(card)
      .locator('strong')
      .evaluate((word) => {
        word.textContent = '桌号'
      })
    await button(card, '助手替换选区').click()
    await expect(told(card).filter({ hasText: 'refused "当前选区已变更，请重新选中内容后再试"' })).toHaveCount(1)
    await expect(textOf(card).locator('p').first()).toHaveText('到店请报桌号，高峰期请耐心等候。')
  })

  test('survives another theme and another stay of its screen', async ({ open }) => {
    const page = await open(address('editor'))
    const card = sample(page, '在保留的页面中')
    await writeAtEnd(card, 'new')
    // Element Plus gives the switch role to a hidden input, so the click goes to the element
    // around it.
    await card.getByRole('switch').locator('..').click()
    // The iframe is gone while the screen is away, and its content with it. The text seen on
    // return, including the unsaved `new`, must have been kept outside the frame.
    await expect(card.locator('iframe')).toHaveCount(0)
    await card.getByRole('switch').locator('..').click()
    await expect(textOf(card)).toHaveText('离开后再回来，内容仍在。new')
    await page.getByRole('banner').getByRole('switch').locator('..').click()
    // The light text colour shows that the other theme has reached the frame; the next check shows
    // that the text has survived the change.
    await expect(textOf(card)).toHaveCSS('color', 'rgb(237, 237, 240)')
    await expect(textOf(card)).toHaveText('离开后再回来，内容仍在。new')
  })

  test('in a drawer has its dialogs within reach', async ({ open }) => {
    const page = await open(address('editor'))
    await button(page, '打开').click()
    const drawer = page.getByRole('dialog', { name: '编辑公告' })
    // A double click selects a word, which Control+k then turns into a link. Filling in the
    // address proves that the drawer neither covers the dialog nor holds on to the focus.
    await textOf(drawer).locator('p').dblclick()
    await textOf(drawer).press('Control+k')
    const dialog = page.getByRole('dialog', { name: '插入/编辑链接' })
    await dialog.getByRole('combobox', { name: '地址' }).fill('https://example.com/a')
    // Escape has to close the topmost dialog and leave the drawer, with its unsaved text, open.
    await page.keyboard.press('Escape')
    await expect(dialog).toHaveCount(0)
    await expect(drawer).toBeVisible()
  })
})

test('an editor that could not be loaded is loaded at the next try', async ({ open, page }) => {
  // The route is set before the page opens, as the script is fetched while it loads. It breaks one
  // request, so the retry succeeds.
  await page.route('**/tinymce/tinymce.min.js', (route) => route.abort(), { times: 1 })
  const card = sample(await open(address('editor')), '文档')
  await button(card, '重新加载').click()
  await expect(textOf(card)).toContainText('到店请报')
})

test.describe('a template line', () => {
  test('for print holds tokens and tells its format', async ({ open }) => {
    const page = await open(address('templateLines'))
    const card = sample(page, '打印')
    await goToEndOfLine(card)
    await button(card, '数据信息').click()
    await expect(page.getByRole('menuitem')).toHaveText(['通用信息', '商户信息', '外卖'])
    // The submenu is opened by key, which does not depend on where the mouse happens to be.
    await page.getByRole('menuitem', { name: '通用信息' }).press('ArrowRight')
    await page.getByRole('menuitem', { name: '下单时间' }).click()
    // Events print their text as JSON, hence the escaped quotes. A token is a `strong` that cannot
    // be edited inside, with its kind in `data-type` and its format in `data-value`.
    await expect(told(card).first()).toContainText(
      '<strong class=\\"nonEditable\\" data-type=\\"time\\" data-value=\\"2006-01-02 15:04\\">[下单时间]</strong>"',
    )

    await button(card, '字体放大').click()
    await page.getByRole('menuitemcheckbox', { name: '加大两倍' }).click()
    await button(card, '加粗').click()
    // Size and weight belong to the line as a whole and are told in a `meta` event; they do not
    // become tags in the text.
    await expect(told(card).first()).toHaveText('meta {"index":3,"align":"left","big":2,"len":0,"width":0,"bold":true}')
    await expect(button(card, '加粗')).toHaveAttribute('aria-pressed', 'true')

    await textOf(card).getByText('[下单时间]').click()
    // A click on the token opens its form, which is looked up on the page and not in the card.
    // Saving rewrites `data-value` and leaves the token in place.
    await page.getByRole('textbox', { name: '数据' }).fill('15:04')
    await button(page, '保存').click()
    await expect(told(card).first()).toContainText('data-value=\\"15:04\\"')
    await textOf(card).getByText('[顾客电话]').click()
    await button(page, '加密').click()
    await expect(told(card).first()).toContainText('data-value=\\" | encryptionInfo\\"')
    await button(card, '删除此行').click()
    await expect(told(card).first()).toHaveText(/^remove/)
  })

  test('for speech and for a formula has its own signs and help', async ({ open }) => {
    const page = await open(address('templateLines'))
    const [spoken, formula] = [sample(page, '语音'), sample(page, '公式')]
    await goToEndOfLine(spoken)
    await button(spoken, '停顿').click()
    await button(spoken, '金额').click()
    // In speech the inserted signs are plain characters, whereas the formula below keeps its token
    // as a `strong` element.
    await expect(told(spoken).first()).toHaveText('change "您有新的订单，请及时处理‘1208’(12.08)"')

    await goToEndOfLine(formula)
    await button(formula, '加').click()
    await expect(told(formula).first()).toHaveText(
      'change "5+<strong class=\\"nonEditable\\">[商品重量 / 克]</strong>/1000*2+"',
    )
    // The same button answers differently by surroundings: on its own the formula cannot be worked
    // out, while inside the scene design a result appears.
    await button(formula, '验证').click()
    await expect(formula.getByText('获取公式失败')).toBeVisible()
    const designed = sample(page, '公式，在场景设计中')
    await button(designed, '验证').click()
    await expect(designed.locator('.tip')).toHaveText('11')
    await button(formula, '帮助').click()
    await expect(page.getByRole('dialog', { name: '温馨提示' })).toContainText('gte(')
  })
})

test('a loaded document starts its own history; its frames do not run, its objects and forms are dropped', async ({
  open,
}) => {
  const page = await open(address('editor'))
  const card = sample(page, '稍后读到的文档')
  const loaded: string[] = []
  // Listening starts before the document is read, so that a request made by a frame in it could
  // not be missed.
  page.on('response', (answer) => loaded.push(answer.url()))
  await textOf(card).click()
  await button(card, '读取').click()
  await textOf(card).getByText('开业公告').click()
  // Undo right after loading must not go back to the empty text from before, or a single key press
  // could wipe the document.
  await textOf(card).press('Control+z')
  await expect(textOf(card)).toContainText('开业公告')
  await textOf(card).press('End')
  await textOf(card).pressSequentially('ok')
  await expect(card.locator('code')).toContainText('开业公告ok')
  await expect(card.locator('code')).toContainText('<iframe src="/demo/help/sys"')
  await expect(card.locator('code')).not.toContainText(/<object|<form|<input|from a comment/)
  // The frame's tag is kept in the text, yet nothing was fetched from its address, so it was never
  // loaded while editing.
  expect(loaded.filter((url) => url.includes('/demo/help/'))).toEqual([])
  // Undo takes back the typed `ok` and stops at the text as it was loaded.
  await textOf(card).press('Control+z')
  await expect(textOf(card)).toHaveText('开业公告')
})

test("neither a text nor a paste brings along the editor's own attributes, which it writes out as live HTML", async ({
  open,
}) => {
  const page = await open(address('editor'))
  const card = sample(page, '文档')
  // TinyMCE keeps working copies in `data-mce-` attributes and writes them out as real ones:
  // `data-mce-href` would become `href`. The second link splits that name with U+FEFF, so it
  // appears once the character is removed. The table cell holds the name as plain text, which has
  // to stay.
  const hidden = [
    '<a href="https://a.example" data-mce-href="javascript:alert(1)">甲</a>',
    '<a href="https://a.example" data-mc\uFEFFe-href="javascript:alert(1)">乙</a>',
    '<img alt="" data-mce-object="script" data-mce-p-src="https://a.example/a.js">',
    '<img alt="" data-mce-object="img" data-mce-p-onerror="alert(1)">',
    '<video><a data-mce-href="javascript:alert(1)">丙</a></video>',
    '<table><tr><td data-mce-selected="1">data-mce-href</td></tr></table>',
  ].join('')
  // Matches whatever must not come out. The lookahead lets through two things: the cell's words
  // `data-mce-href<`, and the `data-mce-fragment` mark.
  const live = /javascript:|<script|onerror|data-mce-(?!href<|fragment)/

  await textOf(card).press('Control+a')
  await textOf(card).evaluate((body, html) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/html', html)
    body.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  }, hidden)
  const changes = told(card).filter({ hasText: 'change' })
  // This waits until the paste has been reported. Without it the count of zero at the end could
  // pass before anything had happened.
  await expect(changes.filter({ hasText: '<td>data-mce-href</td>' })).toHaveCount(1)

  // The same HTML takes the second way in, through the source dialog. The added 丁 tells this
  // change from that of the paste.
  await writeSource(card, `<p>丁</p>${hidden}`)
  await expect(changes.filter({ hasText: '丁' })).toHaveCount(1)
  await expect(changes.filter({ hasText: live })).toHaveCount(0)
})

test('what is copied from the console leaves its theme there', async ({ open, context }) => {
  // The test uses the real clipboard, which the browser guards by permissions.
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const page = await open(address('editor'))
  const card = sample(page, '文档')
  await expect(textOf(card)).not.toBeEmpty()
  // Chromium adds computed styles to the HTML it copies from a styled page. The expected event is
  // a bare paragraph, so none of the console's colours or fonts come along.
  await card.getByText('文档', { exact: true }).first().selectText()
  await page.keyboard.press('Control+c')
  await textOf(card).press('Control+a')
  await textOf(card).press('Control+v')
  await expect(told(card).filter({ hasText: '"<p>文档</p>"' })).toHaveCount(1)
})

test('a film that is dragged elsewhere in the text stays a film', async ({ open }) => {
  const page = await open(address('editor'))
  const card = sample(page, '文档')
  const film = '<video controls="controls" width="200" height="80"><source src="/a.mp4" /></video>'
  await writeSource(card, `<p>上</p><p>${film}</p><p>下</p>`)
  // Playwright gives boxes relative to the main window, also for elements in a frame, so they fit
  // `page.mouse` as they are.
  const from = (await textOf(card).locator('video').boundingBox())!
  const to = (await textOf(card).getByText('上').boundingBox())!
  await page.mouse.move(from.x + 40, from.y + 20)
  await page.mouse.down()
  // A drag needs several moves before it is recognised as one. The last move then goes to the left
  // edge of 上, where the film is dropped.
  await page.mouse.move(to.x + 20, to.y + 20, { steps: 5 })
  await page.mouse.move(to.x + 2, to.y + 8)
  await page.mouse.up()
  // The film may land before or after 上. What matters is that it shares the paragraph and still
  // has its `source`.
  const moved = /<p>(上<video[^>]*><source [^>]*><\/video>|<video[^>]*><source [^>]*><\/video>上)<\/p>/
  await expect(told(card).filter({ hasText: moved })).toHaveCount(1)
})

test('the editor offers only links that have an address', async ({ open }) => {
  const page = await open(address('editor'))
  await button(sample(page, '文档'), '选择链接').click()
  // Seeing one link first proves that the list is open; only then does the missing one mean
  // anything.
  await expect(button(page, '帮助中心')).toBeVisible()
  await expect(button(page, '拨打电话')).toHaveCount(0)
})

test('a template line holds only text and tokens', async ({ open }) => {
  const page = await open(address('templateLines'))
  const card = sample(page, '打印')
  await textOf(card).getByText('[顾客电话]').click()
  await button(page, '加密').click()
  await button(page, '不加密').click()
  // Turning encryption off empties the value and keeps the token with its type.
  await expect(told(card).first()).toContainText('data-type=\\"encryption\\" data-value=\\"\\"')

  await textOf(card).press('Control+a')
  await textOf(card).press('Delete')
  await expect(told(card).first()).toHaveText('change ""')
  // Bold typing has no effect in a line's text, as weight is a property of the whole line.
  await textOf(card).press('Control+b')
  await textOf(card).pressSequentially('ok')
  await expect(told(card).first()).toHaveText('change "ok"')
  await expect(textOf(card).locator('strong')).toHaveCount(0)
  await textOf(card).evaluate((body) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/html', '<h1><a href="https://example.com">a</a><b>b</b></h1>')
    body.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  })
  // Heading, link and bold are stripped to `a` and `b`, which join the `ok` already there: `okab`.
  await expect(told(card).first()).toHaveText('change "okab"')
})
