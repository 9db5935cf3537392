import type { Page } from '@playwright/test'
import type { Fields } from '../../demo/kit'
import { expect, test, type AccountName } from '../fixtures'
import type { Demo } from '../signIn'
import { button, notice } from '../page'

// A back end may answer less than the demo platform does, or in another form. The screens go on with that.

interface PoorAnswer {
  what: string
  as: AccountName
  /** The screen's address, or how to find it. */
  address: string | ((demo: Demo) => string)
  /** By path: makes the poor answer from the data that the demo platform gives. */
  answers: Record<string, (data: Fields) => unknown>
  works: (page: Page, demo: Demo) => Promise<unknown>
}

const firstOrderOf = (demo: Demo, shop: number) =>
  demo.platform.records.orders.rows.find(({ merchant_id }) => merchant_id === shop)!.order_number

const cases: PoorAnswer[] = [
  {
    what: "a shop writes in an order's group whose members have no user ids",
    as: 'merchant',
    address: (demo) => `/message/index?mid=1&conversation_id=sg_${firstOrderOf(demo, 1)}`,
    answers: {
      'im/groupMemberList': ({ items }) => ({ items: (items as Fields[]).map(({ title }) => ({ title })) }),
    },
    async works(page) {
      await page.getByRole('textbox', { name: '输入消息' }).fill('马上送到')
      await button(page, '发送').click()
      await expect(page.getByRole('log').getByText('马上送到')).toBeVisible()
    },
  },
  {
    what: "without storage settings, the apps' navigation is saved with the icons that they bring along",
    as: 'admin',
    address: '/takeout/app/takeout_diy/tabbar',
    answers: { 'config/baseConfig': ({ storage: _, ...rest }) => rest },
    async works(page) {
      await button(page, '保存').click()
      await expect(notice(page, '保存成功')).toBeVisible()
    },
  },
]

for (const { what, as, address, answers, works } of cases)
  test(what, async ({ open, page, demo }) => {
    const given = new Set<string>()
    for (const [path, poor] of Object.entries(answers))
      await page.route(new RegExp(`/sys/${path}(\\?|$)`), async (route) => {
        const response = await route.fetch()
        const answer = (await response.json()) as { data: Fields }
        given.add(path)
        await route.fulfill({ response, json: { ...answer, data: poor(answer.data) } })
      })
    await open(typeof address === 'string' ? address : address(demo), { as })
    await works(page, demo)
    expect([...given].sort()).toEqual(Object.keys(answers).sort())
  })
