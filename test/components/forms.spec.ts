/*
 * Drives the demo pages of the form pieces, and a few console pages, in a browser and checks what
 * a user would see. A test gets its page from `open` and finds its controls mostly by role and
 * spoken name, so those names are part of what is tested. Where a role can't tell enough, it works
 * with raw mouse positions, measured boxes or computed styles. `contrast` serves the pair of theme
 * tests at the end, which collect colours inside the browser and judge them out here.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { button, notice } from '../page'
import { outwaitClickGuard } from '../twoClicks'

const sample = (page: Page, name: string) => page.getByRole('region', { name, exact: true })

test('a long form keeps its save bar in sight and shows one problem at a time', async ({ open, page }) => {
  await page.setViewportSize({ width: 1024, height: 600 })
  const card = sample(await open('/demo/components/#/forms/FormRow'), 'FormRow')
  const [cut, secret] = [card.getByRole('textbox', { name: '优惠' }), card.getByLabel('密钥')]
  await cut.fill('40')
  // Two spaces count as an empty key: once the amount is mended, saving asks for the key.
  await secret.fill('  ')
  await expect(secret).toHaveAttribute('type', 'password')
  // At a height of 600 the sixteenth description lies outside the window while the save button
  // lies inside. Only both together show that the bar sticks, since a short form would show its
  // button anyway.
  await expect(card.getByLabel('说明16')).not.toBeInViewport()
  await expect(button(card, '保存')).toBeInViewport()

  await button(card, '保存').click()
  // Given an array, `toHaveText` also compares the number of elements, so a second notice with
  // this title would fail here. Waiting for this notice first also gives the count of 0 below its
  // meaning, as that would pass before anything was shown.
  await expect(notice(page, '温馨提示')).toHaveText([/优惠金额必须小于门槛/])
  await expect(notice(page, '请输入密钥')).toHaveCount(0)
  await cut.fill('4')
  await outwaitClickGuard(page)
  await button(card, '保存').click()
  await expect(notice(page, '请输入密钥')).toBeVisible()
})

test('numbers typed with a Chinese input method mean what they show', async ({ open }) => {
  const page = await open('/demo/components/#/forms/NumberInput')
  const amount = page.getByRole('textbox', { name: '金额' })
  // The ideographic full stop is read as a decimal point and full-width digits as plain ones,
  // while the full-width minus is dropped, so －4 becomes 4.00. The two decimals appear when the
  // field is left, hence the blur before each check.
  for (const [typed, shown] of [
    ['12。5', '12.50'],
    ['１２', '12.00'],
    ['３．２５', '3.25'],
    ['－４', '4.00'],
  ] as const) {
    await amount.fill(typed)
    await amount.blur()
    await expect(amount).toHaveValue(shown)
  }
})

test('an amount typed after a click takes the place of a 0, also on a slow computer', async ({ open }) => {
  const page = await open('/demo/components/#/forms/NumberInput')
  const amount = page.getByRole('textbox', { name: '金额' })
  const tools = await page.context().newCDPSession(page)
  // A rate of 6 makes the processor six times slower. Playwright has no call of its own for this,
  // so it goes through a DevTools session, which needs a Chromium browser.
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 6 })
  // Measured once and used for all clicks below, so the field must not move during the test.
  const { x, y, height } = (await amount.boundingBox())!
  for (const [pressed, clicks] of [
    ['left', [60, 60]],
    // On the field's edge, beside its text.
    ['left', [-4]],
    ['middle', [60, 60]],
    ['right', [60]],
  ] as const) {
    await amount.fill('0')
    await amount.blur()
    for (const at of clicks) await page.mouse.click(x + at, y + height / 2, { button: pressed })
    await page.keyboard.insertText('25')
    // Read while the field still has the focus, so the text is 25 and not yet 25.00. Had the click
    // not marked the 0, its digits would still stand around the 25.
    await expect(amount).toHaveValue('25')
  }
  await tools.detach()

  // In another amount the cursor stands where the button was pressed, also when all was marked before.
  await amount.fill('12.5')
  await amount.blur()
  await amount.selectText()
  await amount.blur()
  // The field shows 12.50 and the press puts the cursor behind it: Backspace leaves 12.5, and the
  // 7 makes 12.57. If everything were still marked, Backspace would empty the field and only the 7
  // would remain.
  await page.mouse.click(x + 60, y + height / 2, { button: 'right' })
  await page.keyboard.press('Backspace')
  await page.keyboard.insertText('7')
  await expect(amount).toHaveValue('12.57')
})

test('the first press into a number marks it, the second sets the cursor, and a drag keeps what it marks', async ({
  open,
}) => {
  const page = await open('/demo/components/#/forms/NumberInput')
  const amount = page.getByRole('textbox', { name: '金额' })
  const { x, y, height } = (await amount.boundingBox())!
  const press = () => page.mouse.click(x + 60, y + height / 2)
  async function drag() {
    await page.mouse.move(x + 60, y + height / 2)
    await page.mouse.down()
    await page.mouse.move(x + 20, y + height / 2)
    await page.mouse.up()
  }
  // Each row gives the steps into the field, the text typed then, and the value after leaving. One
  // press marks 8.00, so 5 replaces it; a second press sets the cursor at the end, where 8.005 is
  // cut to 8.00. In the last row 1 replaces everything, and the next press sets the cursor behind
  // it, so 2 makes 12.
  for (const [name, enter, typed, shown] of [
    ['one press', [press], '5', '5.00'],
    // Behind the decimals there is no place for more, and nothing is rounded.
    ['two presses', [press, press], '5', '8.00'],
    ['a press after a drag', [drag, press], '5', '8.00'],
    ['a drag', [drag], '', '8.00'],
    ['a press into what was marked as its row was opened', [() => amount.selectText(), press], '5', '5.00'],
    ['a press while typing', [press, () => page.keyboard.insertText('1'), press], '2', '12.00'],
  ] as const) {
    // Filling and leaving puts each case back to 8.00 without focus; a focus left from the case
    // before would make its first press count as a second one.
    await amount.fill('8')
    await amount.blur()
    for (const step of enter) await step()
    // Dragging 40 pixels to the left marks the end of 8.00. How many characters that covers
    // depends on the font, so 0, 00, .0 and .00 are all accepted, but not the 8.
    if (name === 'a drag') expect(await page.evaluate(() => getSelection()!.toString())).toMatch(/^\.?0?0$/)
    if (typed) await page.keyboard.insertText(typed)
    await amount.blur()
    await expect(amount, name).toHaveValue(shown)
  }
})

test('a click beside a drawer asks first, but only when something was changed', async ({ open }) => {
  const page = await open('/demo/components/#/forms/EditDrawer')
  const drawer = page.getByRole('dialog', { name: '编辑分组' })
  const name = drawer.getByRole('textbox', { name: '名称' })
  await button(page, '编辑').click()
  await expect(name).toBeVisible()
  await page.mouse.click(20, 300)
  await expect(drawer).toBeHidden()

  await button(page, '编辑').click()
  await name.fill('改过')
  await page.mouse.click(20, 300)
  await button(page, '继续填写').click()
  // The question has to be gone before Escape raises it anew, or the button pressed next could
  // belong to the old one.
  await expect(page.getByText('填写的内容还没有保存')).toBeHidden()
  await expect(name).toHaveValue('改过')
  await name.press('Escape')
  await button(page, '不保存，离开').click()
  await expect(drawer).toBeHidden()
})

test('identical notices merge, below the header', async ({ open }) => {
  const page = await open('/member/group', { as: 'admin' })
  // The header is measured on a console page, and the notice on the demo page is later held
  // against these numbers.
  const header = (await page.locator('.frame-header').boundingBox())!
  await open('/demo/components/#/pickers/SelectMember')
  for (const _ of [1, 2, 3]) await button(page, '搜索').click()
  const shown = notice(page, '请输入搜索关键词')
  // A locator that matches two headings fails here, so this proves one notice with a count of 3,
  // not three notices.
  await expect(shown.getByRole('heading')).toHaveAttribute('data-count', '3')
  expect((await shown.boundingBox())!.y).toBeGreaterThanOrEqual(header.y + header.height)
  await expect(shown).toHaveCount(0)
  await button(page, '搜索').click()
  await expect(shown).toBeVisible()
})

test('a success notice yields to the pointer', async ({ open }) => {
  const page = await open('/takeout/config/order/delivery', { as: 'admin' })
  await page.getByRole('button', { name: /^(保存|提交)/ }).click()
  const notice = page.getByRole('alert').filter({ hasText: '成功' })
  // The notice must have come almost fully into view before it is measured, or the pointer would
  // be sent to a place it has since left.
  await expect(notice).toBeInViewport({ ratio: 0.9 })
  const { x, y } = (await notice.boundingBox())!
  // Any other notice stays for as long as the pointer is on it.
  await expect(async () => {
    await page.mouse.move(x + 20, y + 20)
    await page.mouse.move(x + 30, y + 20)
    expect(await notice.count()).toBe(0)
  }).toPass()
})

test('a sticky bar stops below the header, and beside the side panel', async ({ open, page }) => {
  await page.setViewportSize({ width: 1024, height: 300 })
  await open('/member/group', { as: 'admin' })
  // Without its rows the page may be too short to be scrolled by 200.
  await expect(page.getByRole('row').nth(3)).toBeAttached()
  await page.evaluate(() => window.scrollTo(0, 200))
  const header = (await page.locator('.frame-header').boundingBox())!
  const bar = page.locator('.is-sticky')
  await expect(bar).toHaveCSS('top', `${header.height}px`)

  await button(page, '帮助与助手').click()
  const row = page.getByRole('row').nth(3)
  await expect.poll(async () => (await bar.boundingBox())!.width - (await row.boundingBox())!.width).toBe(0)
})

test('the page-size select has a name, and avatars an alt text', async ({ open }) => {
  const page = await open('/demo/components/#/pickers/MerchantSelect')
  await expect(sample(page, 'MerchantSelect 多选').getByRole('combobox', { name: '每页条数' })).toHaveCount(2)
  // Waits for a first picture, because the count of 0 below would also pass on a page without
  // avatars.
  await expect(page.locator('.el-avatar img').first()).toBeAttached()
  await expect(page.locator('.el-avatar img:not([alt])')).toHaveCount(0)
})

/**
 * Gives the contrast ratio of two colours, in either order, from 1 for equal ones upwards. It
 * expects strings like "rgb(255, 255, 255)" and reads the first three numbers, so a transparency
 * is ignored. White comes to 1 + 0.05 = 1.05.
 */
function contrast(colours: string[]) {
  const [first, second] = colours.map((colour) => {
    const [red, green, blue] = colour.match(/\d+/g)!.map((channel) => ((Number(channel) / 255 + 0.055) / 1.055) ** 2.4)
    return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue! + 0.05
  })
  return Math.max(first! / second!, second! / first!)
}

for (const theme of ['light', 'dark'])
  test(`text on tints, the focus ring and a switch's word are readable: ${theme}`, async ({ open }) => {
    const page = await open('/demo/components/#/actions')
    await expect(page.locator('.el-switch').first()).toBeVisible()
    // Browsers draw the focus ring for keyboard use; after a Tab, the focus set by script in the
    // next line counts as such.
    await page.keyboard.press('Tab')
    await button(page, '发送').focus()
    // This function runs in the browser and can't see the variables of the test, so the theme is
    // handed in as an argument.
    const pairs = await page.evaluate((isDark) => {
      document.documentElement.classList.toggle('dark', isDark)
      // A style property set to a variable can't be compared, but its computed value is a plain
      // colour. The probe lets the browser work that out for one name after another.
      const probe = document.body.appendChild(document.createElement('div'))
      const colour = (name: string) => {
        probe.style.color = `var(--el-${name})`
        return getComputedStyle(probe).color
      }
      const found: Record<string, string[]> = {
        ring: [getComputedStyle(document.activeElement!).outlineColor, colour('bg-color')],
        secondary: [colour('text-color-secondary'), colour('fill-color')],
      }
      for (const kind of ['primary', 'success', 'warning', 'danger', 'info'])
        found[kind] = [colour(`color-${kind}`), colour(`color-${kind}-light-9`)]
      // The switch is built by hand in both states, so the colours don't depend on how the
      // switches of the demo happen to be set.
      for (const state of ['is-checked', 'is-off']) {
        probe.innerHTML = `<div class="el-switch ${state}"><span class="el-switch__core"><div class="el-switch__inner"><div class="el-switch__inner-wrapper"><span>关</span></div></div></span></div>`
        const style = (selector: string) => getComputedStyle(probe.querySelector(selector)!)
        found[state] = [style('.el-switch__inner span').color, style('.el-switch__core').backgroundColor]
      }
      return found
    }, theme === 'dark')
    // Soft checks go on after a failure, so one run names all pairs that are too faint. The ring
    // needs less contrast than text: 3 instead of 4.5.
    for (const [name, colours] of Object.entries(pairs))
      expect.soft(contrast(colours), name).toBeGreaterThan(name === 'ring' ? 3 : 4.5)
  })
