import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { button, notice, queryOf } from '../page'

const oneDay = /只选择了一天/
const reversed = '结束时间不能早于开始时间'
const half = '请填写完整有效的开始和结束时间'

async function type(page: Page, ...days: [start: string, end: string]) {
  for (const [index, text] of days.entries()) {
    await page.locator('.el-range-input').nth(index).click()
    await page.keyboard.press('Control+A')
    await page.keyboard.type(text)
  }
}
const press = (key: string) => (page: Page) => page.keyboard.press(key)
const lookAgain = (page: Page) => page.locator('.el-range-input').first().click()
async function clickDays(page: Page, ...days: string[]) {
  await lookAgain(page)
  for (const day of days)
    await page.locator('.date-range-panel:visible .is-left td.available').getByText(day, { exact: true }).click()
}

type Step = (page: Page) => Promise<unknown>
const typed =
  (start: string, end: string): Step =>
  (page) =>
    type(page, start, end)
const clicked =
  (...days: string[]): Step =>
  (page) =>
    clickDays(page, ...days)
const save: Step = (page) => button(page, '提交').click()
const before: Step = async (page) => {
  await type(page, '2030-05-10', '2030-05-20')
  await page.keyboard.press('Tab')
}

for (const [name, steps, outcome] of <[string, Step[], string | RegExp | [start: string, end: string]][]>[
  ['a single day clicked', [clicked('15')], oneDay],
  ['an earlier end clicked', [before, clicked('15')], oneDay],
  ['two days clicked', [before, clicked('15', '17')], ['2030-05-15 00:00:00', '2030-05-17 23:59:59']],
  [
    'a day clicked and taken back',
    [before, clicked('15'), press('Escape')],
    ['2030-05-10 00:00:00', '2030-05-20 23:59:59'],
  ],
  ['a later range typed', [before, typed('2030-07-01', '2030/7/3')], ['2030-07-01 00:00:00', '2030-07-03 23:59:59']],
  ['a reversed range typed', [before, typed('2030-07-01', '2030-06-01')], reversed],
  ['a start alone', [typed('2030-07-01', '')], half],
  ['days without their year', [typed('7-1', '7-3')], half],
  ['a day that its month lacks', [typed('2030-06-01', '2030-06-31')], half],
  [
    'what shows once it was looked at again',
    [before, clicked('15'), save, lookAgain],
    ['2030-05-10 00:00:00', '2030-05-20 23:59:59'],
  ],
])
  test(`a promotion's time is what its fields show, or isn't saved: ${name}`, async ({ open, demo }) => {
    const page = await open('/takeout/marketing/platform/full_reduction/addFullReduction', { as: 'admin' })
    await page.getByPlaceholder('门槛金额').fill('30')
    await page.getByPlaceholder('优惠金额').fill('5')
    const activities = demo.platform.records.activities.rows
    const count = activities.length
    for (const step of steps) await step(page)
    await save(page)
    const isSaved = Array.isArray(outcome)
    await expect(notice(page, isSaved ? '活动保存成功' : outcome)).toBeVisible()
    expect(activities.length - count).toBe(isSaved ? 1 : 0)
    if (!isSaved) return
    const { start_at, end_at } = activities.at(-1)!
    expect([start_at, end_at]).toEqual(outcome.map((time) => Date.parse(time) / 1000))
  })

test('a list asks for the range that is typed, and says why one click changes nothing', async ({ open }) => {
  const page = await open('/takeout/order/list', { as: 'admin' })
  const asked = () => queryOf(page, 'orderFilter', () => button(page, '查找').click())
  await type(page, '2030-05-10', '2030-05-20')
  const first = await asked()
  await type(page, '2030-07-01', '2030-07-03')
  const range = { start: String(Date.parse('2030-07-01 00:00:00')), end: String(Date.parse('2030-07-03 23:59:59')) }
  expect(await asked()).toEqual({ ...first, ...range })
  await clickDays(page, '15')
  expect(await asked()).toMatchObject(range)
  await expect(notice(page, oneDay)).toBeVisible()
})
