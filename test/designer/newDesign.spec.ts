/*
 * Checks that a new design is not made twice when the answer to its first save is of no use. Each
 * of three designers meets each of two bad answers, which gives six tests. The first save adds a
 * row, the page learns no id, and a second click has to bring a question while the row count stays
 * put.
 */
import type { Page, Route } from '@playwright/test'
import { expect, test } from '../fixtures'
import { button } from '../page'
import { outwaitClickGuard } from '../twoClicks'
import { formItem, outwaitPreview } from './helpers'

const typeTitle = (label: string) => (page: Page) => page.getByLabel(label).first().fill('冬至')
const designers: Record<string, [address: string, change: (page: Page) => Promise<void>]> = {
  page: ['/takeout/diy/index?type=4', typeTitle('页面标题')],
  scene: ['/takeout/scene/index', typeTitle('标题')],
  poster: [
    '/takeout/poster/index',
    async (page) => {
      await button(page, '设置').first().click()
      await formItem(page, '画布高').getByRole('textbox').fill('1200')
    },
  ],
}
const answers: Record<string, (route: Route) => Promise<void>> = {
  lost: (route) => route.abort(),
  'without an id': (route) => route.fulfill({ json: { code: 20000, msg: 'ok' } }),
}

for (const [name, [address, change]] of Object.entries(designers))
  for (const [answer, give] of Object.entries(answers))
    test(`a new ${name} is made again only after a question: its answer was ${answer}`, async ({
      open,
      page,
      demo,
    }) => {
      await outwaitPreview(page)
      await open(address, { as: 'admin' })
      await change(page)
      const count = () => demo.platform.records.diyPages.rows.length
      const before = count()
      const isSave = (url: URL) => url.pathname.endsWith('/diyPages')
      await page.route(
        isSave,
        async (route) => {
          // The request is carried out first and its answer spoilt afterwards, so the row exists
          // although the page can't know it.
          await route.fetch()
          await give(route)
        },
        { times: 1 },
      )
      const save = page.getByRole('button', { name: /^保存/ }).first()
      await save.click()
      // The row has to be there before the second click, otherwise the last count would prove
      // nothing.
      await expect.poll(count).toBe(before + 1)
      await outwaitClickGuard(page)
      await expect(save).toBeEnabled()
      await save.click()
      await expect(page.getByText(/可能已经成功。请先到“.+列表”核对/)).toBeVisible()
      expect(count()).toBe(before + 1)
    })
