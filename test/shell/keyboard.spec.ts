/*
 * Checks keyboard use and text size by what the browser reports: focus, rectangles and computed
 * font sizes. The first test walks forwards into the screen, then backwards through a form, and
 * ends with the search.
 */
import { expect, test } from '../fixtures'
import { button } from '../page'

test('by keyboard: the first stop leads past the menu, the header covers no field, Escape ends the search', async ({
  open,
}) => {
  const page = await open('/takeout/config/order/delivery', { as: 'admin' })
  await expect(page.locator('.record-form')).toBeVisible()
  await page.keyboard.press('Tab')
  await expect(page.getByRole('link', { name: '跳到内容' })).toBeFocused()
  await page.keyboard.press('Enter')
  await page.keyboard.press('Tab')
  await expect(page.locator('.app-main :focus')).toHaveCount(1)

  // In so low a window the form has to scroll, which is when a field could end up beneath the
  // header.
  await page.setViewportSize({ width: 1024, height: 500 })
  const isCovered = () =>
    page.evaluate(() => {
      const field = document.activeElement!
      // A switch's own input has no size.
      const { top } = field.parentElement!.getBoundingClientRect()
      const header = document.querySelector('.frame-header')!.getBoundingClientRect()
      // `undefined` says that the focus has left the main area, which ends the loop below. A field
      // whose top is at 40 under a header that ends at 56 counts as covered.
      return field.closest('.app-main') ? top < header.bottom : undefined
    })
  await page
    .locator('.record-form')
    .getByRole('button', { name: /^(保存|提交)/ })
    .focus()
  const stops: unknown[] = []
  while ((await isCovered()) !== undefined) {
    stops.push(await isCovered())
    await page.keyboard.press('Shift+Tab')
  }
  // A walk that ended at once would hold no covered field either, so a minimum of stops is asked
  // for.
  expect(stops.length).toBeGreaterThan(5)
  expect(stops).not.toContain(true)

  await button(page, '搜索').first().click()
  await page.getByRole('combobox', { name: '搜索关键词' }).press('Escape')
  await expect(page.getByRole('combobox', { name: '搜索关键词' })).toHaveCount(0)
  await expect(button(page, '搜索').first()).toBeFocused()
})

test('large text is larger in tables, menus and tabs too', async ({ open }) => {
  const page = await open('/takeout/member/list', { as: 'admin' })
  const texts = () =>
    page.evaluate(() =>
      ['.el-table td', '.pages .menu-entry', '.tags-view .tag', '.el-button'].map((part) =>
        parseFloat(getComputedStyle(document.querySelector(part)!).fontSize),
      ),
    )
  await expect(page.locator('.el-table td').first()).toBeVisible()
  const before = await texts()
  await button(page, '字体大小').click()
  await page.getByRole('menuitem', { name: '大' }).click()
  // Sizes are compared place by place, so a single part that doesn't grow fails the test.
  await expect.poll(async () => (await texts()).every((size, index) => size > before[index]!)).toBe(true)
})
