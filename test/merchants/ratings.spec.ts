/*
 * Plays both sides of a rating on the demo platform: the shop that replies to it and the platform
 * that sees its author and rewards them. Both tests seed the same two ratings, then compare the
 * page with the seeded record objects. Since the tests hold those objects themselves, a stored
 * reply can be read from them, and a change made by a test looks to the page like the work of
 * somebody else.
 */
import { expect, test } from '../fixtures'
import { button, row, sentBy } from '../page'
import type { Demo } from '../signIn'

function seedRatings({ platform: { records } }: Demo) {
  // The copy of the last row keeps fields that aren't set here, such as order_number, filled.
  const usual = { ...records.appraises.rows.at(-1)!, id: 0, merchant_id: 1, merchant_reply: '', is_anonymous: 0 }
  usual.created_at = Math.floor(Date.now() / 1000)
  // Without member_info there is nobody to reward, so 发券 is disabled for this one.
  records.appraises.add({ ...usual, comment: '注销前写的', member_info: undefined })
  return records.appraises.add({ ...usual, comment: '不想留名', is_anonymous: 1 })
}

test('a shop answers an anonymous rating without seeing who wrote it', async ({ open, demo }) => {
  const rating = seedRatings(demo)
  const page = await open('/business/order/appraise?mid=1', { as: 'merchant' })
  const anonymous = row(page, '不想留名')
  await expect(page.getByText('配送满意度')).toBeVisible()
  await expect(anonymous).toContainText(/已隐藏\s*匿名/)
  await expect(page.getByText('是否显示')).toBeHidden()

  await button(anonymous, '回复').click()
  const drawer = page.getByRole('dialog', { name: '回复' })
  // An empty reply must be refused and leave the drawer open for the real one.
  await button(drawer, '回复').click()
  await expect(page.getByText('请输入回复内容')).toBeVisible()
  await drawer.getByPlaceholder('请输入内容').fill('谢谢')
  await button(drawer, '回复').click()
  await expect(button(anonymous, '回复')).toBeDisabled()
  expect(rating.merchant_reply).toBe('谢谢')

  const other = demo.platform.records.appraises.rows.find(({ comment }) => comment === '注销前写的')!
  await button(row(page, other.comment), '回复').click()
  // Changed after the drawer was opened, so the page still takes the rating for unanswered;
  // sending must not overwrite this reply.
  other.merchant_reply = '同事的回复'
  await expect(drawer.getByPlaceholder('请输入内容')).toBeFocused()
  await page.keyboard.insertText('我的回复')
  await button(drawer, '回复').click()
  await expect(page.getByText('同事已回复过这条评价')).toBeVisible()
  expect(other.merchant_reply).toBe('同事的回复')
})

test('the platform sees the reviewer and gives a red packet', async ({ open, demo }) => {
  const rating = seedRatings(demo)
  const page = await open('/takeout/merchant/appraise/list', { as: 'admin' })
  await expect(row(page, '不想留名')).toContainText(rating.member_info!.mobile)
  await expect(button(row(page, '注销前写的'), '发券')).toBeDisabled()

  await page.getByPlaceholder('请输入订单号').fill('1'.repeat(23))
  await button(page, '查找').click()
  await expect(page.getByText('请输入正确的订单号')).toBeVisible()

  await button(row(page, '不想留名'), '发券').click()
  await expect(page.getByRole('dialog').getByText('发放给')).toContainText(rating.member_info!.mobile)
  await button(page.getByRole('dialog'), '发券').first().click()
  const gift = await sentBy(page, 'merchant/activityLog', () => button(page, '确定').click())
  expect(gift).toMatchObject({ member_id: rating.member_info!.id, red_num: 1 })
  await expect(page.getByText('发放成功')).toBeVisible()

  await button(row(page, '不想留名'), rating.order_number).click()
  await expect(page.getByRole('dialog', { name: '订单详细' })).toContainText(rating.order_number)
})
