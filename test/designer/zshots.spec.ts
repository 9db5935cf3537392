/*
 * Walks through the page designer, the design lists and the promotion pages and saves a screenshot
 * at each stop. It compares nothing, so it fails only when a step can't be carried out. The stops
 * share one page, which makes their order matter: dialogs are cancelled before the walk goes on.
 */
import { test, goTo } from '../fixtures'
const d = '/tmp/shots-lead/'
test('shots', async ({ open }) => {
  // The fixed waits alone add up to about 30 seconds: ten of 1.2, five of 2.5 and two of 3.
  test.setTimeout(400000)
  const page = await open('/takeout/diy/index?id=11&type=1', { as: 'admin' })
  const s = async (n: string, t = 1200) => { await page.waitForTimeout(t); await page.screenshot({ path: d + n + '.png' }) }
  // An enabled save button is the sign that the design can be worked on.
  await page.getByRole('button', { name: '保存', exact: true, disabled: false }).waitFor()
  await s('d1')
  await page.getByRole('group', { name: '页面中的组件' }).getByRole('button', { name: '按钮组' }).click()
  await s('d2')
  await page.getByRole('button', { name: '编辑' }).first().click(); await s('d3'); await page.getByRole('button', { name: '取消' }).click()
  // Size and colour scheme stay in force until they are set again, so both are put back after
  // `d4`.
  await page.setViewportSize({ width: 1024, height: 600 }); await page.emulateMedia({ colorScheme: 'dark' })
  await page.getByText('样式', { exact: true }).click(); await page.getByRole('tab', { name: '模板' }).click(); await s('d4')
  await page.setViewportSize({ width: 1440, height: 900 }); await page.emulateMedia({ colorScheme: 'light' })
  await goTo(page, '/takeout/diy/index?id=13&type=4'); await s('d5', 3000)
  for (const n of ['pages', 'posters', 'tabbar', 'theme', 'assets']) { await goTo(page, '/takeout/app/takeout_diy/' + n); await s('l-' + n, 2500) }
  await goTo(page, '/takeout/app/takeout_diy/pages'); await page.getByRole('button', { name: '添加页面' }).click(); await s('l-kinds'); await page.getByRole('button', { name: '取 消' }).click()
  await goTo(page, '/takeout/app/takeout_recommend/types'); await s('p-types')
  await goTo(page, '/takeout/app/short_link/list'); await s('p-links')
  await page.getByRole('button', { name: '编辑' }).nth(2).click(); await s('p-link'); await page.getByRole('button', { name: '取消' }).click()
  await goTo(page, '/business/promotion/index?mid=1'); await s('p-home', 3000)
  await page.getByRole('tab', { name: '斗金计划' }).click(); await s('p-set')
  await page.getByRole('tab', { name: '竞争排名' }).click(); await page.getByRole('button', { name: '立即开通' }).click(); await s('p-bid')
})
