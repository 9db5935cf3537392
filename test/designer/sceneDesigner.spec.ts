/*
 * Drives the scene designer in a browser and checks that what is stored matches what was typed,
 * chosen and previewed. The tests open a page from the demo data, or add a new one, edit it, save
 * it, and then parse the JSON strings `component` and `layout` of the stored record. `storedPage`
 * returns the record that the demo server itself works on: a test may change it before the
 * designer opens, and reads the saved values from the same object afterwards. Edits start after
 * `ready`, and a parsed copy has to be taken again after `save`, since saving replaces the
 * strings.
 */
import type { Page } from '@playwright/test'
import { chooseOption, expect, selectBox, test } from '../fixtures'
import { button } from '../page'
import { expectOneAction, outwaitClickGuard } from '../twoClicks'
import { add, formItem, outwaitPreview, phone, properties, ready, save, storedPage } from './helpers'

const address = '/takeout/scene/index'
const openTab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click()

test.beforeEach(({ page }) => outwaitPreview(page))

test("a shop's new scene follows in the preview, and keeps its shop when the address has lost it", async ({
  open,
  demo,
}) => {
  const page = await open('/business/config/pageConfig/scene?mid=1', { as: 'merchant' })
  await expect(page.getByRole('row', { name: '老街代取送' })).toBeVisible()
  await button(page, '添加场景').click()
  await ready(page)
  await page.getByLabel('页面标题').fill('蛋糕预订')
  await add(page, '输入框')
  // The blanks around the word must be gone in storage: ` words ` is saved as `words`.
  await page.getByLabel('字段标识').fill(' words ')
  // Typed key by key, so the label passes through `贺卡 ` with a blank at its end. Trimming at that
  // moment would join the two words; only the last blank may be missing from the saved `贺卡 留言`.
  await page.getByLabel('字段名称', { exact: true }).pressSequentially('贺卡 留言 ')
  // The field has to end as a number although a letter follows the digits: `1.5个` is stored as
  // 1.5.
  await page.getByLabel('最短/最小').pressSequentially('1.5个')
  await expect(phone(page).getByText('贺卡 留言')).toBeVisible()
  // The copy takes over the identifier `words`, which brings up the warning about repeated names.
  // Renaming the copy to `more` makes the names differ again before the save.
  await button(properties(page), '复制').click()
  await expect(page.getByText('您的组件字段标识有重复命名情况')).toBeVisible()
  await page.getByLabel('字段标识').fill('more')

  await add(page, '多选框')
  await button(page, '添加选项').click()
  await button(properties(page), '编辑').click()
  await page.getByLabel('选项名称').fill('蜡烛')
  await button(page, '确认').click()
  await expect(phone(page).getByText('蜡烛')).toBeVisible()

  await expectOneAction(demo, button(page, '保存'), ['diy/diyPages'], 'slow')
  const saved = storedPage(demo, '蛋糕预订')
  // The shop comes from `mid=1` in the address of the list where the scene was added.
  expect(saved).toMatchObject({ channel: 3, types: 0, merchant_id: 1 })
  const [first, copy, choice] = JSON.parse(saved.component)
  expect(first.data).toMatchObject({ prop: 'words', label: '贺卡 留言', min: 1.5, borderRadius: 8 })
  expect(copy.guid).not.toBe(first.guid)
  // Matching against an array also checks its length, so exactly one option may be stored, with
  // the edited label.
  expect(choice.data.options).toMatchObject([{ label: '蜡烛', value: 1 }])

  // The pattern ends right after the id, so `mid` is no longer in the address. After the reload
  // the shop can be known just from the stored record, and the next save must still send
  // `merchant_id` 1.
  await expect(page).toHaveURL(new RegExp(`index\\?id=${saved.id}$`))
  await page.reload()
  await ready(page)
  expect(await save(page)).toMatchObject({ id: saved.id, merchant_id: 1 })
  await expect(page.getByText('保存场景成功')).toBeVisible()
})

test('all nine fields are drawn and edited, and the formula is typed, checked and replaced', async ({ open, demo }) => {
  const stored = storedPage(demo, '搬家服务预约')
  // Parsed now, because the save below replaces the string. The comparison at the end shows that
  // walking through the fields and editing the formula changed none of the components' values.
  const before = JSON.parse(stored.component)
  const page = await open(`${address}?id=${stored.id}`, { as: 'admin' })
  await ready(page)
  const blocks = page.getByRole('group', { name: '页面中的组件' })
  // Pairs the name of a component in the page with a caption that its own settings show, so a
  // click that opens the wrong settings fails.
  const captions = {
    地址选择: '地址选择设置',
    单选框: '单选框规则',
    多选框: '最多选择',
    步进器: '步进器规则',
    日期选择: '日期选择规则',
    时间选择: '时间选择规则',
    文件上传: '文件上传规则',
    输入框: '输入框规则',
    订单信息: '订单信息设置',
  }
  for (const [name, caption] of Object.entries(captions)) {
    await button(blocks, name).first().click()
    await expect(properties(page).getByText(caption, { exact: true })).toBeVisible()
  }

  await openTab(page, '服务与费用')
  // The formula editor lives in a frame of its own. The locator is resolved anew at each use, so
  // it also finds the editor's text after a template has replaced it.
  const formula = properties(page).frameLocator('iframe').locator('body')
  // The stored `{{ .vehicle }}` is displayed as `[车型 vehicle]`. Waiting for it makes sure that the
  // typing below is added to the loaded formula.
  await expect(formula).toContainText('[车型 vehicle]')
  await formula.click()
  await page.keyboard.press('Control+End')
  // The text ends in an open `+ `, which the variable picked from the menu completes: `… * 10`
  // becomes `… * 10 + 12 + {{ .package_price }}`.
  await page.keyboard.type(' + 12 + ', { delay: 60 })
  await button(page, '数据信息').click()
  await page.getByRole('menuitem', { name: '通用信息' }).hover()
  await page.getByRole('menuitem', { name: '打包费' }).click()
  await button(page, '验证').click()
  // Text inside the frame is not searched from here, so this `12` can't be the one in the formula
  // itself. It belongs to the check, and must go once a template brings another formula.
  await expect(properties(page).getByText('12', { exact: true })).toBeVisible()
  await formItem(page, '服务类型').getByText('CPS推广').click()
  await save(page)
  expect(stored.types).toBe(8)
  expect(JSON.parse(stored.layout).computed).toMatch(
    /^\{\{ \.vehicle \}\} .* \* 10 \+ 12 \+ \{\{ \.package_price \}\}$/,
  )
  expect(JSON.parse(stored.component)).toMatchObject(before)

  await openTab(page, '模板')
  await page.getByRole('button', { name: /^帮我买/ }).click()
  await button(page, '确认').click()
  await expect(formula).toContainText('[小费 tip]')
  await expect(properties(page).getByText('12', { exact: true })).toBeHidden()
})

test("an agent's rule fills an address from the map", async ({ open, demo }) => {
  const stored = storedPage(demo, '城西帮我买')
  // The record gets area 2 while the address below names area 1. After an agent's save the stored
  // area must be empty, so neither number may survive.
  stored.layout = JSON.stringify({ title: stored.title, area: { id: 2 } })
  const page = await open(`${address}?id=${stored.id}&area=1`, { as: 'agent' })
  await ready(page)
  await openTab(page, '逻辑规则')
  for (const name of ['添加逻辑', '添加条件', '添加操作']) await button(page, name).click()
  await chooseOption(page, '条件数据', '小费 tip（总求和）')
  await chooseOption(page, '比较方式', '大于等于')
  await page.getByLabel('比较值').fill('2')
  await chooseOption(page, '操作对象', '地址选择')
  await chooseOption(page, '操作方式', '填入')
  await chooseOption(page, '数据来源', '发件地址')
  // A contact typed by hand must give way to the point picked on the map: the field is empty again
  // after the dialog is confirmed.
  await page.getByPlaceholder('请输入联系人').fill('小王')
  await button(page, '地图选点').click()
  await button(page.getByRole('dialog', { name: '地图选点' }), '确认').click()
  await expect(page.getByPlaceholder('请输入联系人')).toHaveValue('')
  await save(page)
  const { controls, area } = JSON.parse(stored.layout)
  // Compared with `toEqual`, since `toMatchObject` with an empty object would accept any area.
  expect(area).toEqual({})
  // The shown choices are stored in their own notation: 大于等于 becomes `>=`, the typed text `2` the
  // number 2, and 地址选择 the `guid` of the first component.
  expect(controls).toMatchObject([
    {
      logic: 'and',
      rules: [{ data: '{{ .tip_sum }}', condition: '>=', value: 2 }],
      actions: [
        { component: JSON.parse(stored.component)[0].guid, handle: 'full', data: 'start', address: { city: '青禾市' } },
      ],
    },
  ])

  // Another target makes the chosen action void, so the rule asks for an action again.
  await chooseOption(page, '操作对象', '商户ID')
  await expect(page.getByText('请选择操作')).toBeVisible()
  await outwaitClickGuard(page)
  await button(page, '删除逻辑').click()
  await button(page, '确定').click()
  await expect(page.getByText('还没有逻辑')).toBeVisible()
})

test('crowd, area, default answer and formula are stored as they are shown', async ({ open, demo }) => {
  const stored = storedPage(demo, '搬家服务预约')
  const page = await open(`${address}?id=${stored.id}`, { as: 'admin' })
  await ready(page)
  await button(page.getByRole('group', { name: '页面中的组件' }), '单选框')
    .first()
    .click()
  // With this row gone, the saved field must still be `vehicle`, with 0 as its default answer.
  await button(page.getByRole('row', { name: '小面' }), '删除').click()

  await openTab(page, '服务与费用')
  const formula = properties(page).frameLocator('iframe').locator('body')
  // Without this wait, Control+A could act on an editor that has not received the stored formula
  // yet.
  await formula.getByText('[车型 vehicle]').waitFor()
  await formula.click()
  await page.keyboard.press('Control+A')
  // The first variable lacks a closing brace and the second is not known to the scene. The editor
  // must keep `floors`, drop `unknown` without a trace, and store `2 * {{ .floors }}`.
  await page.keyboard.insertText('2 * {{ .floors }{{ .unknown }}')
  await expect(formula).toHaveText('2 * [楼层 floors]')

  await selectBox(page, '会员等级').click()
  await page.getByRole('option').first().click()
  await page.keyboard.press('Escape')
  await button(page, '选择区域').click()
  const drawer = page.getByRole('dialog', { name: '选择代理/区域' })
  // The drawer takes two picks. The first leaves it open and brings up 重新选择; the second, made from
  // the new list, closes it.
  await button(drawer, '选择').first().click()
  await button(drawer, '重新选择').waitFor()
  await outwaitClickGuard(page)
  await button(drawer, '选择').first().click()
  await expect(drawer).toBeHidden()

  await save(page)
  expect(JSON.parse(stored.component)[1].data).toMatchObject({ prop: 'vehicle', value: 0 })
  expect(JSON.parse(stored.layout)).toMatchObject({
    computed: '2 * {{ .floors }}',
    crowd: { level_ids: [expect.any(Number)] },
    area: { id: expect.any(Number) },
  })
})

test('the popup shows in the preview only while it is edited', async ({ open, demo }) => {
  const stored = storedPage(demo, '帮我取送')
  stored.layout = JSON.stringify({ title: stored.title, popup: true })
  const page = await open(`${address}?id=${stored.id}`, { as: 'admin' })
  // The preview must have drawn its content first, or the hidden popup below would prove nothing.
  await expect(phone(page).getByText('取件码')).toBeVisible()
  await ready(page)
  const popup = phone(page).locator('.popup')
  await expect(popup).toBeHidden()
  await properties(page).getByRole('button', { name: /^弹窗/ }).click()
  await expect(popup).toBeVisible()
  await openTab(page, '逻辑规则')
  await expect(popup).toBeHidden()
  await save(page)
  // Leaving the popup's settings hides it in the preview, but the stored switch stays on.
  expect(JSON.parse(stored.layout).popup).toBe(true)
})
