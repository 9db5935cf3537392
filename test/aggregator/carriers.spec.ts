/*
 * Drives the edit screen of a delivery team against the demo platform. The tests rewrite the last
 * team record in place before the page opens, so the form loads the seeded values. Because the
 * same object is kept, it can later be read to see what a save has stored.
 */
import { expect, test } from '../fixtures'
import { outwaitClickGuard } from '../twoClicks'

test("a Caocao team is authorised at the service's own endpoint, and revoked", async ({ open, demo }) => {
  const team = Object.assign(demo.platform.records.deliveryTeams.rows.at(-1)!, {
    types: 12,
    cc_values: { client_id: 'key', client_secret: 'secret', sub_type: 1, shop_id: '' },
  })
  const page = await open(`/sv/delivery/edit/${team.id}`, { as: 'admin' })
  await page.getByRole('button', { name: '授权', exact: true }).click()
  const login = page.getByRole('dialog', { name: '曹操授权' })
  await login.getByLabel('手机号').fill('13800000000')
  await login.getByLabel('密码').fill('secret1')
  await outwaitClickGuard(page)
  // Listening starts before the press, or a quick request could be missed. The pattern demands a
  // query string, and the body has to stay empty.
  const bound = page.waitForRequest(/merchant\/ccBind\?/)
  await login.getByRole('button', { name: '确认授权' }).click()
  expect((await bound).postData()).toBeNull()
  await expect(page.getByText('已授权')).toBeVisible()

  await outwaitClickGuard(page)
  await page.getByRole('button', { name: '取消授权' }).click()
  await expect(page.getByText('未授权')).toBeVisible()
})

test("an authorised Shansong team's city is stored at once", async ({ open, demo }) => {
  const team = Object.assign(demo.platform.records.deliveryTeams.rows.at(-1)!, { types: 5, code: 'granted' })
  const page = await open(`/sv/delivery/edit/${team.id}`, { as: 'admin' })
  await page.locator('.city').click()
  await page.getByRole('option', { name: '昆明市' }).click()
  await page.getByRole('button', { name: '保存城市' }).click()
  // The click returns before the record is written, so the value is polled; the optional chaining
  // covers a team without these values yet.
  await expect.poll(() => team.shansong_values?.city_name).toBe('昆明市')
})

test('a team that was disabled in another window stays so', async ({ open, demo }) => {
  const team = Object.assign(demo.platform.records.deliveryTeams.rows.at(-1)!, { status: 1 })
  const page = await open(`/sv/delivery/edit/${team.id}`, { as: 'admin' })
  await page.getByLabel('负责人').fill('周师傅')
  // The form was read while the status was 1. Sending that stale value back would enable the team
  // again.
  team.status = 2
  await page.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('操作成功')).toBeVisible()
  expect(team).toMatchObject({ principal: '周师傅', status: 2 })
})
