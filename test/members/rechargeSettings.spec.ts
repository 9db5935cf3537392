/*
 * Tests the recharge offers of the platform and of a shop: which red packets are bound to them,
 * when a high bonus needs a confirmation, and when the recharge mode may change. The tests work
 * the form and the packet picker, then compare the body of the PUT request with what was chosen.
 * `sentItem` has to be called before the click that saves, and awaited after it.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { outwaitClickGuard } from '../twoClicks'

const picker = (page: Page) => page.getByRole('dialog', { name: '选择红包' })
/**
 * Goes by the method alone, so no other PUT may be sent between this call and the save.
 */
const sentItem = (page: Page) =>
  page.waitForRequest((request) => request.method() === 'PUT').then((request) => request.postDataJSON().item)

test("a ladder's packet is unbound, bound again and picked; a high bonus is asked about", async ({ open }) => {
  const page = await open('/takeout/member/rechargeSetting', { as: 'admin' })
  const bound = page.getByRole('radio', { name: '周末红包雨' })
  await expect(bound).toBeChecked()
  await page.getByText('不绑定').last().click()
  await expect(bound).not.toBeChecked()
  await page.getByText('重新选择').first().click()
  // Closing the picker without a pick brings the earlier packet back, which is why the radio is
  // checked again.
  await picker(page).getByRole('button', { name: /关闭/ }).click()
  await expect(bound).toBeChecked()

  await page.getByText('选择红包').first().click()
  await picker(page).getByRole('row', { name: '老街回头客红包' }).getByRole('button', { name: '确认' }).click()
  // One cent above the balance of 100 is enough to bring up the question.
  await page.getByPlaceholder('膨胀金额').first().fill('100.01')
  await page.getByRole('button', { name: '保存' }).click()
  // The first click on save merely raises the question, so the wait can start here, just before
  // the confirmation sends the form.
  const sent = sentItem(page)
  await page.getByRole('button', { name: '确认保存' }).click()
  // The first rung carries the newly picked packet 14, and the second still has packet 1 after
  // being unbound and bound again.
  expect((await sent).list).toEqual([
    { balance: 100, swell_balance: 100.01, score: 100, red_id: 14 },
    { balance: 300, swell_balance: 20, score: 300, red_id: 1 },
  ])
  await expect(page.getByText('保存配置成功')).toBeVisible()
})

test('a pick goes only to the slot that asked for it, and empty slots are not sent', async ({ open }) => {
  const page = await open('/business/member/storedValue', { as: 'merchant', saved: { merchant: { merchantId: 1 } } })
  const row = page.getByRole('row', { name: '充200送30' })
  await row.getByRole('button', { name: '编辑' }).click()
  const drawer = page.getByRole('dialog', { name: '编辑' })
  // This slot's picker is closed without a pick. The pick that follows is asked for by another
  // slot and must not land here.
  await drawer.getByText('重新选择').click()
  await picker(page).getByRole('button', { name: /关闭/ }).click()
  await drawer.getByText('选择红包').click()
  await picker(page).getByRole('button', { name: '确认' }).last().click()
  // Adds a slot that stays empty; it must be missing from the request below.
  await drawer.getByRole('button', { name: '添加' }).first().click()

  // A 0 too many would be spent before anybody saw it.
  const bonus = drawer.getByLabel('赠送余额').first()
  // The offer is 200 with a bonus of 30, so 300 exceeds the amount paid in and has to be
  // confirmed.
  await bonus.fill('300')
  await drawer.getByRole('button', { name: '保存' }).click()
  const question = page.getByRole('dialog', { name: '提示' })
  await expect(question).toContainText('您填写的赠送金额大于储值金额，确认要保存吗？')
  await question.getByRole('button', { name: '取消' }).click()
  await expect(question).toBeHidden()
  await bonus.fill('30')

  const sent = sentItem(page)
  await outwaitClickGuard(page)
  await drawer.getByRole('button', { name: '保存' }).click()
  // `toMatchObject` still compares the length of arrays, so an empty slot sent along would fail
  // here.
  expect(await sent).toMatchObject({ send_red: [{ id: 14, num: 2 }], first_send_red: [{ id: 14, num: 1, log_id: 0 }] })
  await expect(row).toContainText('等级提升至 老街熟客')

  await page.getByRole('tab', { name: '储值设置' }).click()
  await expect(page.getByText('开启会员储值')).toBeVisible()
  // A shop doesn't get the mode switch. The visible text above shows that the form has loaded, so
  // the count of 0 isn't just an early look.
  await expect(page.getByText('会员充值模式')).toHaveCount(0)
})

test('the mode changes only while the members are known to hold nothing', async ({ open, demo }) => {
  // The first reading of the wallet fails. Until a reading succeeds, the balance is unknown and
  // the mode stays locked.
  demo.platform.troubles.push({ path: 'merchant/fetchMerchantWallet', times: 1, code: 50000, msg: '稍后再试' })
  const page = await open('/business/member/storedValue?mid=1', { as: 'admin' })
  await page.getByRole('tab', { name: '储值设置' }).click()
  const mode = page.getByRole('switch', { name: '会员充值模式' })
  await expect(mode).toBeDisabled()
  await page.getByRole('button', { name: '重新加载' }).click()
  await expect(mode).toBeEnabled()

  await page.getByText('自由模式', { exact: true }).click()
  await expect(page.getByText('修改成功')).toBeVisible()
  await expect(mode).toBeChecked()
  // It is stored, not typed: saving the form leaves another window's mode alone.
  demo.platform.settings.set('storedValue:1', { recharge_type: 0 })
  const sent = sentItem(page)
  await page.getByRole('button', { name: '保存' }).click()
  // The switch was last seen on, yet 0 is sent, so the value comes from the stored settings and
  // not from the screen.
  expect(await sent).toMatchObject({ recharge_type: 0, level: 0 })

  await open('/business/member/storedValue?mid=2')
  await page.getByRole('tab', { name: '储值设置' }).click()
  await expect(page.getByText('当前商户会员余额 386.50')).toBeVisible()
  // The members of shop 2 still hold 386.50, so here the mode is locked although the reading
  // succeeded.
  await expect(mode).toBeDisabled()
})
