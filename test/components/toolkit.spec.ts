/*
 * Exercises the shared components on their demo pages, and a few behaviours on real screens. A
 * test finds its card by region name, acts in it as a person would, and reads the outcome from the
 * page, from the card's event list or from the demo platform's records. Refused and broken
 * requests are arranged by pushing entries to demo.platform.troubles before the action that meets
 * them.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { button, holdAnswer, notice } from '../page'
import { outwaitClickGuard } from '../twoClicks'

/**
 * Without exact, a name matches as a substring, and a card with a longer title could be found as
 * well.
 */
const sample = (page: Page, name: string) => page.getByRole('region', { name, exact: true })
/**
 * The newest event comes first: an amount changed to 100 and then a count changed to 2 read as
 * 'change 2', 'change 100'.
 */
const told = (card: Locator) => card.getByRole('list', { name: '事件' }).getByRole('listitem')
/**
 * Header rows lie outside the body wrapper, so counts are counts of records.
 */
const rows = (card: Locator) => card.locator('.el-table__body-wrapper').getByRole('row')

test("a form's table adds and removes rows within its limits", async ({ open }) => {
  const card = sample(await open('/demo/components/#/lists/FormTable'), 'FormTable 一到三行')
  await expect(button(card, '删除')).toBeDisabled()
  // One row is the least, so 删除 is disabled at the start; two more make three, where 添加 is
  // disabled.
  for (const name of ['第二档', '第三档']) {
    await button(card, '添加').click()
    await card.getByRole('textbox').last().fill(name)
  }
  await expect(button(card, '添加')).toBeDisabled()
  // The middle row goes. If rows were told apart by position, 第二档 could be left standing in the
  // last one.
  await button(rows(card).nth(1), '删除').click()
  await expect(rows(card)).toHaveCount(2)
  await expect(card.getByRole('textbox').last()).toHaveValue('第三档')
})

test.describe('a list', () => {
  // This takes the name open, so the tests in this group receive the fixture as visit.
  const open = (page: Page) => sample(page, 'ListTable 一个完整的列表')

  test('asks with keyword, time and one order; a taken back order is the newest first', async ({ open: visit }) => {
    const page = await visit('/demo/components/#/lists/ListTable')
    const card = open(page)
    // The first reading must be over, or asked could catch its request in place of the one that
    // the action causes.
    await expect(rows(card)).toHaveCount(10)
    // Listens before it acts, so a quick request isn't missed. Values come back as text, hence '1'
    // and not 1.
    const asked = async (act: () => Promise<unknown>) => {
      const [request] = await Promise.all([
        page.waitForRequest((one) => one.url().includes('member/memberFilter')),
        act(),
      ])
      return Object.fromEntries(new URL(request.url()).searchParams)
    }
    // Starting from page 3 shows that a search goes back to page 1; the keyword loses its outer
    // spaces on the way.
    await card.getByRole('listitem', { name: '第 3 页' }).click()
    const keyword = card.getByRole('textbox', { name: '请输入用户昵称' })
    await keyword.fill(' 慢慢 ')
    expect(await asked(() => keyword.press('Enter'))).toEqual({ page: '1', limit: '10', user_name: '慢慢' })

    const header = (name: string) => card.getByRole('columnheader', { name })
    expect(await asked(() => header('ID').click())).toMatchObject({ sort_id: '2' })
    // toEqual also rules out a leftover sort_id: ordering by 余额 replaces the order by ID.
    expect(await asked(() => header('余额').click())).toEqual({
      page: '1',
      limit: '10',
      user_name: '慢慢',
      sort_balance: '2',
    })
    expect(await asked(() => header('余额').click())).toMatchObject({ sort_balance: '1' })
    // Three clicks on 余额 send 2, then 1, then no order at all.
    expect(await asked(() => header('余额').click())).toEqual({ page: '1', limit: '10', user_name: '慢慢' })
    for (const _ of [1, 2]) await asked(() => header('ID').click())
    // Three clicks on ID end differently: the third still sends sort_id 1, where 余额 sent nothing.
    expect(await asked(() => header('ID').click())).toMatchObject({ sort_id: '1' })
  })

  test('the Enter that confirms a word in the input method searches nothing', async ({ open: visit }) => {
    const page = await visit('/demo/components/#/lists/KeywordInput')
    const card = sample(page, 'KeywordInput 一种、多种、带按钮')
    const box = card.getByRole('textbox').first()
    await box.fill('奶茶')
    // Browsers mark a key that the input method has used in either of these two ways, so each is
    // tried alone.
    for (const how of [{ isComposing: true }, { keyCode: 229 }])
      await box.dispatchEvent('keydown', { key: 'Enter', code: 'Enter', bubbles: true, ...how })
    await expect(told(card)).toHaveCount(0)
    await box.press('Enter')
    // A plain string fits a single entry only, so a late search from the two events above would
    // fail here.
    await expect(told(card)).toHaveText('search "奶茶"')
  })

  test('a refused reading is no empty list, and keeps the rows that are there', async ({ open: visit, demo }) => {
    // The list reads as soon as it appears, so the failure must be waiting before the visit.
    demo.platform.troubles.push({ path: 'member/memberFilter', times: 1, status: 502 })
    const page = await visit('/demo/components/#/lists/ListTable')
    const card = open(page)
    await expect(card.getByText('列表加载失败')).toBeVisible()
    await button(card, '重新加载').click()
    await expect(rows(card)).toHaveCount(10)
    // Nine times rather than once, so that a repeated reading during the checks fails too.
    demo.platform.troubles.push({ path: 'member/memberFilter', times: 9, drop: true })
    await button(card, '查找').click()
    await expect(notice(page, '网络连接失败')).toBeVisible()
    // Once the list is no longer busy, the rows counted next are those kept after the failure, not
    // those shown while waiting.
    await expect(card.locator('.list-table')).toHaveAttribute('aria-busy', 'false')
    await expect(rows(card)).toHaveCount(10)
    await expect(card.getByText('以下为之前的数据')).toBeVisible()
    // Emptied in place: a new array would not reach code that holds the old one.
    demo.platform.troubles.length = 0
    await button(card, '重新加载').click()
    await expect(card.getByText('以下为之前的数据')).toBeHidden()
  })

  test('ticked rows put their buttons in place of the filters, and are exported without a request', async ({
    open: visit,
    demo,
  }) => {
    const page = await visit('/demo/components/#/lists/ListTable')
    const card = open(page)
    // Filters in two lines give way to buttons in one: no row may move under the pointer.
    await page.setViewportSize({ width: 900, height: 900 })
    const [first, second] = [rows(card).first(), rows(card).nth(1)]
    // Measured before the first tick; the whole box is compared, so neither place nor size may
    // change.
    const place = (await second.boundingBox())!
    for (const row of [first, second]) await row.locator('label').first().click()
    expect(await second.boundingBox()).toEqual(place)
    await expect(card.getByText('已选 2 项')).toBeVisible()
    await expect(button(card, '查找')).toBeHidden()
    await expect(button(card, '添加')).toBeVisible()
    // The platform notes the requests it sees. An equal count after the download means the file
    // was made from rows already loaded.
    const before = demo.platform.seen.length
    const [file] = await Promise.all([page.waitForEvent('download'), button(card, '导出').click()])
    expect(file.suggestedFilename()).toMatch(/^会员列表\w+\.xlsx$/)
    expect(demo.platform.seen.length).toBe(before)
    // Changing the page drops the ticks, which brings the filters back.
    await card.getByRole('listitem', { name: '第 2 页' }).click()
    await expect(button(card, '查找')).toBeVisible()
  })

  test('a deleted row goes, an emptied page gives way to the one before it', async ({ open: visit, demo }) => {
    const { members } = demo.platform.records
    // Eleven members stay, so page 2 holds a single row. Deleting it leaves ten, and a list that
    // stayed on page 2 would be empty.
    members.remove(members.rows.slice(11).map(({ id }) => id))
    const page = await visit('/demo/components/#/lists/ListTable')
    const card = open(page)
    await card.getByRole('listitem', { name: '第 2 页' }).click()
    await expect(rows(card)).toHaveCount(1)
    await button(card, '删除').click()
    await button(page, '确定').click()
    await expect(rows(card)).toHaveCount(10)
    await expect(card.getByText('共 10 条')).toBeVisible()
  })

  test('a column can be hidden, but not the last', async ({ open: visit }) => {
    const page = await visit('/demo/components/?as=agent#/lists/ColumnChooser')
    const card = sample(page, 'ColumnChooser')
    await button(card, '字段显示/隐藏').click()
    const boxes = page.getByRole('group', { name: '显示的字段' })
    await expect(boxes.getByRole('checkbox')).toHaveCount(2)
    await boxes.getByText('余额').click()
    await expect(card).toContainText('显示：注册时间')
    // With 余额 hidden, 注册时间 is the last column on show, so its box can't be unticked.
    await expect(boxes.getByRole('checkbox', { name: '注册时间' })).toBeDisabled()
  })
})

test.describe('buttons and switches', () => {
  test('are busy until they are answered, and act once', async ({ open }) => {
    const page = await open('/demo/components/#/actions')
    const [sending, asking] = [sample(page, 'BusyButton'), sample(page, 'AskButton')]
    await button(sending, '发送').dblclick()
    await expect(button(sending, '发送')).toBeDisabled()
    // An array must match the number of entries as well, so the second click of the double click
    // may not leave one of its own.
    await expect(told(sending)).toHaveText([/^answered/])
    await expect(button(sending, '发送')).toBeEnabled()

    await button(asking, '删除').press('Enter')
    await button(page, '不用了').click()
    // While the question goes, a click on its button only closes it again.
    await expect(button(page, '不用了')).toBeHidden()
    await expect(button(asking, '删除')).toBeEnabled()
    await button(asking, '删除').click()
    await button(page, '确定').click()
    await expect(button(asking, '删除')).toBeDisabled()
    // One entry for two questions: the one that was declined must not be told.
    await expect(told(asking)).toHaveText([/^confirm/])
  })

  test('a double click never acts on what it brought up', async ({ open }) => {
    const card = sample(await open('/demo/components/#/actions'), 'BusyButton')
    // The place is measured once and clicked by coordinates. A locator would look for 去付款 again,
    // while the point hits whatever lies there by then.
    const { x, y, width, height } = (await button(card, '去付款').boundingBox())!
    const clickThere = (options?: { clickCount: number }) =>
      card.page().mouse.click(x + width / 2, y + height / 2, options)
    await clickThere({ clickCount: 2 })
    await expect(button(card, '付　款')).toBeVisible()
    await outwaitClickGuard(card.page())
    await clickThere()
    await expect(told(card)).toHaveText(['paid 100'])
  })

  test('a switch moves at once and goes back when it is refused', async ({ open }) => {
    const page = await open('/demo/components/#/actions/RowSwitch')
    const card = sample(page, 'RowSwitch')
    const turn = (name: string) => card.getByRole('switch', { name, exact: true })
    // Element Plus hides the input that carries the role, so the click goes to the visible switch
    // around it, while turn reads the state.
    const click = (name: string) =>
      card
        .locator('.el-switch')
        .filter({ has: page.getByRole('switch', { name, exact: true }) })
        .click()
    await click('拒绝')
    // This state lasts only until the refusal arrives, so it must be checked before the notice.
    await expect(turn('拒绝')).not.toBeChecked()
    await expect(notice(page, '请求被拒绝')).toBeVisible()
    await expect(turn('拒绝')).toBeChecked()
    await expect(turn('接受')).toBeChecked()

    // A plain record changes unnoticed; the switch shows what was stored all the same.
    await click('普通记录')
    await expect(notice(page, '操作成功')).toBeVisible()
    await expect(turn('普通记录')).toBeChecked()

    await outwaitClickGuard(page)
    await turn('普通记录').press('Space')
    await expect(turn('普通记录')).not.toBeChecked()
    // Focus has to outlast the change, or a keyboard user would have to find the switch again.
    await expect(turn('普通记录')).toBeFocused()
  })
})

test.describe('forms', () => {
  test("another record is never saved under this one's id, and nothing before it was read", async ({ open, demo }) => {
    const page = await open('/demo/components/#/forms/RecordForm')
    const card = sample(page, 'RecordForm 按编号读取')
    const name = card.getByRole('textbox', { name: '名称' })
    await expect(name).toHaveValue('新客')
    // Holds the answer back until answer() is called, which leaves time to look at the form
    // between the choice of record 2 and its content.
    const answer = await holdAnswer(page, 'member/groupList')
    await card.getByText('2', { exact: true }).click()
    // With no 保存 on the page, the old content can't be sent under the new id.
    await expect(button(card, '保存')).toHaveCount(0)
    answer()
    await expect(name).toHaveValue('学生')
    await name.fill('')
    await button(card, '保存').click()
    await expect(card.getByText('请输入名称')).toBeVisible()
    await name.fill('大学生')
    await button(card, '保存').click()
    await expect(notice(page, '保存成功')).toBeVisible()
    const stored = demo.platform.records.memberGroups
    // Record 1 was on show first and must keep its title; the edit belongs to record 2 alone.
    expect([stored.get(1), stored.get(2)]).toMatchObject([{ title: '新客' }, { title: '大学生' }])

    await card.getByText('99', { exact: true }).click()
    // A failed reading also leaves nothing to save, though a good record was on show just before.
    await expect(card.getByText('内容加载失败')).toBeVisible()
    await expect(button(card, '保存')).toHaveCount(0)

    const shaky = sample(page, 'RecordForm 加载失败')
    await button(shaky, '重新加载').click()
    await expect(shaky.getByRole('textbox', { name: '名称' })).toBeVisible()
  })

  test('editing is on a copy: cancelled or refused, the record stays', async ({ open }) => {
    const page = await open('/demo/components/#/forms/EditDrawer')
    const card = sample(page, 'EditDrawer')
    const drawer = page.getByRole('dialog', { name: '编辑分组' })
    const name = drawer.getByRole('textbox', { name: '名称' })
    await button(card, '编辑').click()
    await name.fill('改过')
    // The tags are an array inside the record: a shallow copy would share it, and this entry would
    // reach the original despite 取消.
    await drawer.getByRole('textbox').nth(1).fill('新标签')
    await page.keyboard.press('Enter')
    await button(drawer, '取消').click()
    await expect(card).toContainText('"title": "街坊邻居", "tags": [ "老客" ]')

    await button(card, '编辑').click()
    // Opening again starts from the record, not from the abandoned copy.
    await expect(name).toHaveValue('街坊邻居')
    await expect(drawer.getByText('新标签')).toHaveCount(0)
    await name.fill('重名')
    await button(drawer, '确认').click()
    // Pressed right after 确认: the drawer must stay, so that the refused name can still be
    // corrected.
    await page.keyboard.press('Escape')
    await expect(notice(page, '请求被拒绝')).toBeVisible()
    await expect(name).toHaveValue('重名')
    await name.fill('街坊')
    await button(drawer, '确认').click()
    await expect(drawer).toBeHidden()
    await expect(card).toContainText('"title": "街坊"')
  })

  test('fields write what a person enters, and nothing by appearing', async ({ open }) => {
    const page = await open('/demo/components/#/forms')
    const numbers = sample(page, 'NumberInput')
    const amount = numbers.getByRole('textbox', { name: '金额' })
    // 250 lies beyond the slider's end and is shown as stored. Only a key press changes it, to 99,
    // one step below 100 and not 249.
    await expect(sample(page, 'SliderInput')).toContainText('旧值 250')
    await expect(told(numbers)).toHaveCount(0)
    await amount.fill('123.456')
    await amount.blur()
    // 123.456 is brought down to the limit of 100 and written with two decimals.
    await expect(amount).toHaveValue('100.00')
    await numbers.getByRole('textbox', { name: '份数' }).press('ArrowDown')
    await expect(told(numbers)).toHaveText(['change 2', 'change 100'])
    await sample(page, 'SliderInput').getByRole('slider', { name: '旧值' }).press('ArrowLeft')
    await expect(sample(page, 'SliderInput')).toContainText('旧值 99')
  })
})

test('a drawer goes with its screen and comes back with it', async ({ open }) => {
  const page = await open('/member/group', { as: 'admin' })
  const drawer = page.getByRole('dialog', { name: '添加' })
  // Going to the dashboard and back leaves an entry ahead in the history, which goForward needs
  // later.
  await page.getByRole('link', { name: '工作台' }).first().click()
  await expect(page).toHaveURL(/dashboard/)
  await page.goBack()
  await button(page, '添加').click()
  await drawer.getByRole('textbox').first().fill('夜宵党')
  await page.goForward()
  await expect(page).toHaveURL(/dashboard/)
  await expect(drawer).toBeHidden()
  await page.goBack()
  // The typed text proves that the screen was kept, not built anew.
  await expect(drawer.getByRole('textbox').first()).toHaveValue('夜宵党')
})

test('a code is copied as it is drawn', async ({ open, context }) => {
  // The page can't read the clipboard back without this permission.
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const page = await open('/demo/components/#/cells/QrCode')
  await button(sample(page, 'QrCode'), '二维码，点击复制内容').click()
  await expect(notice(page, '已复制')).toBeVisible()
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('https://example.com/#/pages/index/mine')
})

test('a card opens for a pointer that moves onto a person, not for one that the page slides under', async ({
  open,
}) => {
  const page = await open('/member/list', { as: 'admin' })
  const person = page.locator('.hover-card').first()
  const card = page.getByText('其他信息')
  const { x, y } = (await person.boundingBox())!
  // The pointer waits 60 pixels above the person. Scrolling by 80 puts the person's top 20 pixels
  // above it, so the person lies under a pointer that never moved.
  await page.mouse.move(x + 10, y - 60)
  // A low window leaves the page room to scroll.
  await page.setViewportSize({ width: 1440, height: 500 })
  await page.evaluate(() => window.scrollBy(0, 80))
  // Makes sure that the person really is under the pointer; otherwise the missing card would prove
  // nothing.
  await expect(page.locator('.hover-card:hover')).toHaveCount(1)
  // Longer than the card takes.
  await page.waitForTimeout(400)
  await expect(card).toHaveCount(0)
  // Two pixels are enough, as this time the pointer itself moves.
  await page.mouse.move(x + 12, y - 60)
  await expect(card).toBeVisible()
})
