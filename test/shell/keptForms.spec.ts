/*
 * Changes a stored record behind an open form, leaves for another tab and comes back. The
 * untouched subsidy must then show the new stored value while the typed title survives, and
 * submitting must send both.
 */
import { ActivityType } from '../../src/api/codes/marketing'
import { expect, goTo, test } from '../fixtures'
import { button, field, sentBy } from '../page'

test('a form behind its tab shows what was saved elsewhere meanwhile, and keeps what is typed', async ({
  open,
  demo,
}) => {
  const packet = demo.platform.records.activities.rows.find(({ types }) => types === ActivityType.redPacket)!
  packet.platform_subsidy = 60
  const address = `/takeout/marketing/platform/red_packet/getRedPacket/${packet.id}`
  const page = await open(address, { as: 'admin' })
  await expect(page.getByLabel('平台补贴').first()).toHaveValue(/^60/)
  await field(page, '红包名称').fill('冬至红包')
  // Written straight into the demo's data, so the page can learn of 45 only by reading the record
  // again.
  packet.platform_subsidy = 45
  await goTo(page, '/takeout/marketing/platform/allActivity')
  await goTo(page, address)
  await expect(page.getByLabel('平台补贴').first()).toHaveValue(/^45/)
  await expect(field(page, '红包名称')).toHaveValue('冬至红包')
  expect(await sentBy(page, 'redActivity', () => button(page, '提交').click())).toMatchObject({
    platform_subsidy: 45,
    title: '冬至红包',
  })
})
