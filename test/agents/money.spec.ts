import { payRecharge } from '../../demo/domains/finance/payments'
import { expect, goTo, signIn, test, type AccountName } from '../fixtures'
import { holdAnswer } from '../page'
import { outwaitClickGuard } from '../twoClicks'

test('an agent withdraws with a fee preview, and moves money into the operating account', async ({ open, demo }) => {
  const account = demo.platform.records.areas.get(1).mod_list![0]!
  account.balance = 1000
  const page = await open('/takeout/finance/wallet', { as: 'agent', saved: { agent: { areaId: 1 } } })
  const balance = page.getByRole('article', { name: '余额' })
  await balance.getByRole('button', { name: '提现' }).click()
  await page.getByText('支付宝', { exact: true }).click()
  await page.getByLabel('提现金额').fill('5')
  await expect(page.getByRole('dialog').getByText('最低提现金额为10元')).toBeVisible()
  await page.getByLabel('提现金额').fill('400')
  await expect(page.getByText(/实际到账 ￥39/)).toBeVisible()
  const quoted = page.waitForResponse(/prepareWithdraw/)
  await page.getByText('微信支付', { exact: true }).click()
  await quoted
  await expect(page.getByText(/实际到账 ￥39/)).toBeVisible()
  demo.platform.troubles.push({ path: 'agent/withdraw', times: 9, drop: true })
  await page.getByRole('button', { name: '确认提现' }).dblclick()
  await expect(page.getByText('请核对后再试')).toBeVisible()
  demo.platform.troubles.length = 0
  await outwaitClickGuard(page)
  demo.platform.troubles.push({ path: 'agent/prepareWithdraw', times: 9, delay: 300 })
  await page.getByLabel('提现金额').fill('500.004')
  await page.getByRole('button', { name: '确认提现' }).click()
  await expect(page.getByText('手续费 ￥3.00，实际到账 ￥497.00，确定要提现吗？')).toBeVisible()
  await outwaitClickGuard(page)
  await page.getByRole('button', { name: '确定' }).click()
  await outwaitClickGuard(page)
  await page.getByRole('button', { name: '仍要提现' }).click()
  await expect(balance).toContainText('￥500')

  await outwaitClickGuard(page)
  await page.getByRole('article', { name: '运营账户' }).getByRole('button').click()
  await page.getByLabel('转入金额').fill('500.01')
  await page.getByRole('button', { name: '确认转入' }).click()
  await expect(page.getByText('已超出账户余额')).toBeVisible()
  await page.getByLabel('转入金额').fill('500')
  await page.getByRole('button', { name: '确认转入' }).click()
  await expect(balance).toContainText('￥0')
  expect(account.balance).toBe(0)
})

test('an unpaid recharge opens its form again, with the amount, and a paid one shows when it has arrived', async ({
  open,
  demo,
}) => {
  const page = await open('/sv/index', { as: 'admin' })
  await page.getByRole('button', { name: '钱包充值' }).click()
  await page.getByLabel('充值金额').fill('20')
  await page.getByRole('button', { name: '确认充值' }).click()
  await expect(page.getByText('请扫码支付 ￥20')).toBeVisible()
  await outwaitClickGuard(page)
  await page.getByRole('button', { name: '未支付' }).click()
  await expect(page.getByRole('dialog', { name: '扫码支付' })).toBeHidden()
  await expect(page.getByLabel('充值金额')).toBeVisible()
  await expect(page.getByLabel('充值金额')).toHaveValue(/^20/)

  await outwaitClickGuard(page)
  await page.getByRole('button', { name: '确认充值' }).click()
  await page.getByRole('button', { name: '已支付' }).click()
  await expect(page.getByText('余额会在到账后自动更新，请勿重复支付')).toBeVisible()
  const { records } = demo.platform
  payRecharge(records, records.areaRecharges.rows.at(-1)!.order_number)
  await expect(page.getByRole('region', { name: '账户' })).toContainText('￥20.00')
})

test('a batch rejects only the pending requests, and their money comes back', async ({ open, demo }) => {
  const { areaWithdrawals, areas } = demo.platform.records
  const pending = areaWithdrawals.rows.filter(({ status }) => status === 1)
  const account = areas.get(pending[0]!.area_id).mod_list![0]!
  const before = Number(account.balance)
  const page = await open('/order/withdrawList', { as: 'admin' })
  await expect(page.getByRole('button', { name: '通过' })).toHaveCount(pending.length)
  await page.getByRole('row').first().locator('.el-checkbox').click()
  await page.getByRole('button', { name: '批量驳回' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByRole('button', { name: '通过' })).toHaveCount(0)
  expect(pending.map(({ status }) => status)).toEqual(pending.map(() => 4))
  expect(account.balance).toBeCloseTo(before + Number(pending[0]!.balance))
})

const riderReview = '/takeout/finance/review/delivererWithdraw'
const agentReview = '/sv/finance/agentWithdrawList'
/** Where each begins, the review of his own withdrawals, and one that he may decide on. */
const reviewers: { as: AccountName; home: string; own?: string; others?: string }[] = [
  { as: 'agent', home: riderReview, own: agentReview, others: riderReview },
  { as: 'merchant', home: '/business/index?mid=1', own: '/takeout/finance/review/merchantWithdraw' },
  { as: 'admin', home: agentReview, others: agentReview },
]
test('nobody decides on his own withdrawals', async ({ open, browser, demo }) => {
  for (const { as, home, own, others } of reviewers) {
    const context = await browser.newContext()
    const page = await open(home, { as, page: await context.newPage(), saved: { agent: { areaId: 1 } } })
    await expect(page.getByRole('main')).toBeVisible()
    const decisions = page.getByRole('button', { name: /^(批量)?(通过|驳回)$|^已打款$/ })
    const tickAll = () => page.getByRole('checkbox', { name: '全选' }).locator('..').click()
    // A shop isn't let in at all.
    if (own && (await goTo(page, own)) === own) {
      await tickAll()
      await expect(page.getByRole('button', { name: '导出', exact: true })).toBeVisible()
      await expect(decisions).toHaveCount(0)
    }
    if (others) {
      await goTo(page, others)
      await tickAll()
      await expect(decisions.filter({ hasText: '批量通过' })).toBeVisible()
    }
  }

  const { token } = await signIn(demo, 'agent')
  const wish = demo.platform.records.areaWithdrawals.rows.find(({ status }) => status === 1)!
  await fetch(`${demo.origin}/sys/agent/checkWithdraw?list=${wish.id}&status=2`, {
    method: 'POST',
    headers: { 'X-Token': token, 'X-Source': 'AGENT' },
  })
  expect(wish.status).toBe(1)
})

for (const [address, name, file] of [
  ['/order/list', '导出所筛选数据', '代理账单'],
  ['/order/rechargeList', '导出', '代理充值'],
  ['/order/withdrawList', '导出', '代理提现'],
] as const) {
  test(`${address} exports its rows`, async ({ open }) => {
    const page = await open(address, { as: 'admin' })
    await expect(page.locator('.el-table__row').first()).toBeVisible()
    if (name === '导出') await page.getByRole('row').first().locator('.el-checkbox').click()
    const download = page.waitForEvent('download')
    await page.getByRole('button', { name, exact: true }).click()
    expect((await download).suggestedFilename()).toMatch(new RegExp(`^${file}[0-9a-v]+\\.xlsx$`))
  })
}

test('nobody is asked about a withdrawal under way, and its late answer leaves the next transfer open', async ({
  open,
  demo,
}) => {
  demo.platform.records.areas.get(1).mod_list![0]!.balance = 1000
  const page = await open('/takeout/finance/wallet', { as: 'agent', saved: { agent: { areaId: 1 } } })
  await page.getByRole('article', { name: '余额' }).getByRole('button', { name: '提现' }).click()
  await page.getByText('支付宝', { exact: true }).click()
  await page.getByLabel('提现金额').fill('20')
  await expect(page.getByText('实际到账 ￥19')).toBeVisible()
  const answer = await holdAnswer(page, 'agent/withdraw')
  await page.getByRole('button', { name: '确认提现' }).click()
  await expect(page.locator('.el-drawer__footer button.is-loading')).toBeVisible()
  await page.keyboard.press('Escape')
  await outwaitClickGuard(page)
  await expect(page.getByText('填写的内容还没有保存')).toBeHidden()
  await expect(page.getByLabel('提现金额')).toBeVisible()

  await page.getByRole('dialog', { name: '提现' }).getByRole('button', { name: '取消' }).click()
  await expect(page.getByLabel('提现金额')).toBeHidden()
  await page.getByRole('article', { name: '运营账户' }).getByRole('button').click()
  await page.getByLabel('转入金额').fill('7')
  answer()
  await expect(page.getByText('提现申请已提交')).toBeVisible()
  await expect(page.getByLabel('转入金额')).toHaveValue(/^7/)
})
