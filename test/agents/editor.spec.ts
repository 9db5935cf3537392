import type { Page } from '@playwright/test'
import { expect, goTo, test } from '../fixtures'
import { button, holdAnswer, notice } from '../page'
import { outwaitClickGuard } from '../twoClicks'
import { clickCorners } from './drawing'

const areaRows = (page: Page) => page.locator('.map-agent ol').getByRole('button', { name: /区域面积/ })

async function replaceOutline(page: Page) {
  await button(page, '替换为地图中心的方形').click()
  await outwaitClickGuard(page)
  await page.getByRole('dialog', { name: '提示' }).getByRole('button', { name: '确定' }).click()
}

test('a drawn area is saved beside the stored ones; a save while drawing leaves the drawing alone', async ({
  open,
  demo,
}) => {
  const areasOf = () => demo.platform.records.areas.rows.filter((area) => area.agent_id === 1)
  const page = await open('/agent/edit/1', { as: 'admin' })
  await expect(areaRows(page)).toHaveCount(2)
  await button(page, '添加区域').click()
  await clickCorners(page, [
    [120, 160],
    [240, 160],
  ])
  demo.platform.records.agents.get(1).real_name = '林晓'
  await button(page, '保存设置').click()
  await expect(page.getByText('正在绘制的区域没有保存')).toBeVisible()
  await expect(page.getByPlaceholder('请输入真实姓名')).toHaveValue('林晓')
  expect(areasOf()).toHaveLength(2)

  await clickCorners(page, [[180, 280]])
  await button(page, '完成绘制').click()
  await button(page, '编辑区域3').click()
  await page.getByLabel('区域名称').fill('大学城')
  await page.getByRole('dialog').getByRole('checkbox', { name: /店/ }).click()
  await button(page, '完成').click()
  await button(page, '保存区域').click()
  await outwaitClickGuard(page)
  const answer = await holdAnswer(page, 'agent/agent')
  await button(page, '是的').click()
  await expect(button(page, '保存设置')).toBeDisabled()
  await button(page, '编辑大学城').click()
  await page.getByLabel('区域名称').fill('大学城东')
  answer()
  await expect.poll(() => areasOf().length).toBe(3)
  expect(areasOf()[2]).toMatchObject({ title: '大学城', mod: [2, 3, 6], area: { length: 3 } })
  await button(page, '完成').click()
  await expect(button(page, '转让大学城东')).toBeVisible()
  await outwaitClickGuard(page)
  await button(page, '保存设置').click()
  await expect
    .poll(() =>
      areasOf()
        .map(({ title }) => title)
        .at(-1),
    )
    .toBe('大学城东')
  expect(areasOf()).toHaveLength(3)
})

test('an area is still there after a save during which somebody left', async ({ open, demo }) => {
  const page = await open('/agent/edit/1', { as: 'admin' })
  await areaRows(page).first().click()
  await replaceOutline(page)
  demo.platform.troubles.push({ path: 'agent/agent', times: 2, delay: 800 })
  await outwaitClickGuard(page)
  await button(page, '保存设置').click()
  await goTo(page, '/agent/list')
  await expect(page.getByText('保存成功')).toBeVisible()
  const { areas } = demo.platform.records
  const saved = areas.rows.map(({ area }) => area.length)

  await goTo(page, '/agent/edit/1')
  await expect(button(page, '添加区域')).toBeEnabled()
  await page.getByPlaceholder('请输入真实姓名').fill('陈小禾')
  await button(page, '保存设置').click()
  await expect.poll(() => demo.platform.records.agents.get(1).real_name).toBe('陈小禾')
  expect(areas.rows.map(({ area }) => area.length)).toEqual(saved)
})

test('an area that was handed over does not come back with the next save', async ({ open, demo }) => {
  const area = demo.platform.records.areas.get(2)
  const page = await open('/agent/edit/1', { as: 'admin' })
  await button(page, `转让${area.title}`).click()
  await page
    .getByRole('row', { name: /陈嘉禾/ })
    .getByRole('button')
    .click()
  await button(page, '确认转让').click()
  await expect(page.getByText('已属于该代理')).toBeVisible()
  await page
    .getByRole('row', { name: /罗启明/ })
    .getByRole('button')
    .click()
  await outwaitClickGuard(page)
  await button(page, '确认转让').click()
  await outwaitClickGuard(page)
  await button(page, '转让').click()
  await expect(areaRows(page)).toHaveCount(1)
  // Nothing is left to save, so the window may close.
  const mayClose = () => page.evaluate(() => dispatchEvent(new Event('beforeunload', { cancelable: true })))
  await expect.poll(mayClose).toBe(true)
  await outwaitClickGuard(page)
  await button(page, '保存设置').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(area.agent_id).toBe(2)
})

test('an area stays with its agent when 取消 is pressed before its money was read', async ({ open, demo }) => {
  const area = demo.platform.records.areas.get(2)
  area.mod_list = []
  demo.platform.records.areaWithdrawals.rows.length = 0
  const page = await open('/agent/edit/1', { as: 'admin' })
  await button(page, `转让${area.title}`).click()
  await button(page.getByRole('row', { name: /罗启明/ }), '选择').click()
  const answer = await holdAnswer(page, 'agent/balanceOrderList')
  await button(page, '确认转让').click()
  await button(page, '取消').click()
  const read = page.waitForResponse(/balanceOrderList/)
  answer()
  await read
  await goTo(page, '/agent/list')
  await expect(page.getByRole('row', { name: /罗启明/ })).toBeVisible()
  expect(area.agent_id).toBe(1)
})

test('an area that was changed before the session ended is saved, even while there is no map', async ({
  open,
  demo,
}) => {
  const area = demo.platform.records.areas.get(1)
  const page = await open('/agent/edit/1', { as: 'admin' })
  await button(page, `编辑${area.title}`).click()
  await page.getByLabel('区域名称').fill('大学城')
  await button(page, '完成').click()
  demo.platform.troubles.push({ path: 'delivery/boxList', times: 1, code: 50008, msg: '登录已过期' })
  await goTo(page, '/takeout/delivery/station/locker')
  await expect(page).toHaveURL(/login/)

  await page.route('**/map/maps*', (route) => route.abort())
  await page.reload()
  await page.getByPlaceholder('请输入用户名').fill('admin')
  await page.getByPlaceholder('请输入密码').fill('lumaro')
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(/locker/)
  await goTo(page, '/agent/edit/1')
  await expect(page.getByText('已设置2个区域')).toBeVisible()
  await button(page, '保存设置').click()
  await expect.poll(() => area.title).toBe('大学城')
})

test('a new agent is checked, takes its user and gets a district as its area', async ({ open, demo }) => {
  const page = await open('/agent/list', { as: 'admin' })
  await button(page, '新增代理').click()
  await page.getByLabel('用户名').fill('代理')
  await button(page, '保存设置').click()
  await expect(page.locator('.el-form-item__error')).toContainText(['请选择用户', '用户名不能是汉字'])

  await button(page, '选择用户').click()
  await page.getByRole('dialog').getByRole('textbox').first().fill('1')
  await page.keyboard.press('Enter')
  await button(page, '选择').first().click()
  await page.getByPlaceholder('请输入真实姓名').fill('林小禾')
  await page.getByPlaceholder('请输入密码').fill('secret1')
  await page
    .getByRole('button', { name: /^按.+区边界添加/ })
    .and(page.locator(':enabled'))
    .click()
  await expect(areaRows(page)).toHaveCount(1)
  await button(page, '保存设置').click()
  await expect(page.getByText('添加成功')).toBeVisible()
  await expect(page.getByLabel('用户名')).toHaveValue('')
  const { agents, areas } = demo.platform.records
  const platformTerms = { rake_pay_percent: 3, store_rake: { rake_type: 1, rake_fix: 0.5 } }
  expect(areas.rows.at(-1)).toMatchObject({ agent_id: agents.rows.at(-1)!.id, mod: [2], ...platformTerms })
})

test("an agent's agreements open in a new tab, searched by the mobile", async ({ open, demo }) => {
  const { id, mobile } = demo.platform.records.agents.rows.at(-1)!
  const page = await open(`/agent/edit/${id}`, { as: 'admin' })
  const [agreements] = await Promise.all([page.context().waitForEvent('page'), button(page, '电子协议').click()])
  await expect(agreements.getByPlaceholder(/手机/)).toHaveValue(mobile)
})

test('a deletion from an earlier, refused save is kept, also while another area is drawn', async ({ open, demo }) => {
  const page = await open('/agent/edit/1', { as: 'admin' })
  await button(page, `删除${demo.platform.records.areas.get(2).title}`).click()
  await outwaitClickGuard(page)
  await button(page, '确定').click()
  await expect(areaRows(page)).toHaveCount(1)
  await page.getByPlaceholder('请输入真实姓名').fill('')
  await button(page, '保存设置').click()
  await expect(page.locator('.el-form-item__error')).toBeVisible()

  await page.getByPlaceholder('请输入真实姓名').fill('陈嘉禾')
  await button(page, '添加区域').click()
  await outwaitClickGuard(page)
  await button(page, '保存设置').click()
  await outwaitClickGuard(page)
  await button(page, '确定').click()
  await expect(page.getByText('正在绘制的区域没有保存')).toBeVisible()
  expect(demo.platform.records.areas.find(2)).toBeUndefined()
  await expect(areaRows(page)).toHaveCount(2)
})

test('an agent keeps his last area, and an area its whole ladder', async ({ open, demo }) => {
  const page = await open('/agent/edit/1', { as: 'admin' })
  await expect(areaRows(page)).toHaveCount(2)
  const [first, second] = [demo.platform.records.areas.get(1), demo.platform.records.areas.get(2)]
  await button(page, `编辑${first.title}`).click()
  await page.getByRole('dialog').getByText('代理入账阶梯抽成').first().click()
  await button(page, '完成').click()
  await outwaitClickGuard(page)
  await button(page, '保存设置').click()
  await expect(page.getByText(`${first.title}：外卖阶梯抽成不能为空`)).toBeVisible()

  for (const { title } of [first, second]) {
    await button(page, `删除${title}`).click()
    await outwaitClickGuard(page)
    await button(page, '确定').click()
    await outwaitClickGuard(page)
  }
  await button(page, '保存设置').click()
  await expect(page.getByText('至少要保留一个区域')).toBeVisible()
  await expect(areaRows(page)).toHaveCount(0)
  expect(demo.platform.records.areas.rows.filter(({ agent_id }) => agent_id === 1)).toHaveLength(2)
})

test("a slip in an area's commission goes with its drawer", async ({ open, demo }) => {
  const area = demo.platform.records.areas.get(1)
  const page = await open('/agent/edit/1', { as: 'admin' })
  await button(page, `编辑${area.title}`).click()
  const details = page.getByRole('dialog', { name: '区域详情' })
  const commission = details.getByRole('group', { name: '外卖订单抽成' }).getByLabel('抽成', { exact: true })
  const stored = await commission.inputValue()
  await commission.fill('105')
  await page.keyboard.press('Escape')
  await expect(notice(page, '抽成不能大于100，填写的105没有生效')).toBeVisible()
  await page.getByPlaceholder('请输入真实姓名').fill('陈小禾')
  await button(page, '保存设置').click()
  await expect(notice(page, '保存成功')).toBeVisible()
  expect(Number(area.rake_pay_percent)).toBe(Number(stored))
  await button(page, `编辑${area.title}`).click()
  await expect(commission).toHaveValue(stored)
})

test('a save keeps areas that another window added or handed over, and the state it set', async ({ open, demo }) => {
  const { areas, agents } = demo.platform.records
  const page = await open('/agent/edit/1', { as: 'admin' })
  await expect(areaRows(page)).toHaveCount(2)
  areas.get(2).agent_id = 2
  areas.get(3).agent_id = 1
  agents.get(1).status = 2
  await page.getByPlaceholder('请输入真实姓名').fill('陈小禾')
  await button(page, '保存设置').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(areas.rows.map(({ agent_id }) => agent_id)).toEqual([1, 2, 1])
  expect(agents.get(1)).toMatchObject({ real_name: '陈小禾', status: 2 })
})

test('an area that another window has redrawn too is shown before the next save', async ({ open, demo }) => {
  const { areas } = demo.platform.records
  const [first, second] = [areas.get(1), areas.get(2)]
  const page = await open('/agent/edit/1', { as: 'admin' })
  await expect(areaRows(page)).toHaveCount(2)
  await areaRows(page).first().click()
  await replaceOutline(page)
  const redrawn = first.area.slice(1)
  first.area = redrawn
  second.title = '新城'

  await outwaitClickGuard(page)
  await button(page, '保存设置').click()
  await expect(page.getByText('其他窗口刚修改了同一内容')).toBeVisible()
  await expect(button(page, '编辑新城')).toBeVisible()
  await outwaitClickGuard(page)
  await button(page, '保存设置').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  expect(first.area).toEqual(redrawn)
  expect(second.title).toBe('新城')
})

test('what is half drawn on the map outlives a look at another tab, whatever else has changed', async ({
  open,
  demo,
}) => {
  const address = '/agent/edit/1'
  const page = await open(address, { as: 'admin' })
  await button(page, '添加区域').click()
  await clickCorners(page, [
    [120, 160],
    [240, 160],
  ])
  await goTo(page, '/agent/list')
  demo.platform.records.agents.get(1).real_name = '林晓'
  await goTo(page, address)
  await expect(button(page, '保存设置')).toBeVisible()
  await clickCorners(page, [[180, 280]])
  await button(page, '完成绘制').click()
  await expect(button(page, '编辑区域3')).toBeVisible()
})
