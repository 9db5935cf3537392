/*
 * Edits, fills and deletes the zones and buildings of the delivery addresses as an administrator.
 * Each test acts on the page and then checks the requests it sent, the demo records or the rows
 * that are left.
 */
import { expect, test } from '../fixtures'
import { button, drawer, row } from '../page'
import { outwaitClickGuard } from '../twoClicks'
import { tick, watchSent } from './helpers'

test('an edited zone needs its name and outlasts a refusal; ticked zones go to an area', async ({
  open,
  page,
  demo,
}) => {
  const sent = watchSent(page, 'delivery/floor')
  await open('/takeout/delivery/storey/zone', { as: 'admin' })
  await button(row(page, '滨河新村'), '编辑').click()
  const form = drawer(page, '编辑区')
  await form.getByLabel('区名称').fill('')
  await button(form, '确认').click()
  await expect(form.getByText('请输入区名称')).toBeVisible()
  await form.getByLabel('区名称').fill('滨河东村')
  await form.getByLabel('经度').fill('')
  await form.getByLabel('纬度').fill('')
  // Refuses the next matching request once; the one after it goes through.
  demo.platform.troubles.push({ path: 'delivery/floor', times: 1, code: 50000, msg: '稍后再试' })
  await button(form, '确认').click()
  await expect(page.getByText('稍后再试')).toBeVisible()
  await outwaitClickGuard(page)
  await button(form, '确认').click()
  await tick(row(page, '滨河东村'))
  // Exactly two requests: the refused one and its repetition from the same form. The attempt
  // without a name sent nothing, and the emptied longitude goes out as 0.
  expect(sent).toMatchObject([{}, { item: { title: '滨河东村', lng: 0 } }])

  await button(page, '绑定代理区域').click()
  const picker = drawer(page, '绑定代理区域')
  await button(picker, '选择').first().click()
  await expect(button(picker, '重新选择')).toBeVisible()
  await button(picker, '选择').first().click()
  await button(page, '确定').click()
  await expect(page.getByText('区域绑定成功')).toBeVisible()
  // Once bound to an area, the zone leaves this list.
  await expect(row(page, '滨河东村')).toHaveCount(0)
})

test('floors are added in a batch under their building, and each deletion begins with unbinding', async ({
  open,
  page,
  demo,
}) => {
  const { floors, addresses } = demo.platform.records
  const building = floors.rows.find(({ title }) => title === '创新大厦')!
  const sent = watchSent(page, 'delivery/floorList')
  await open(`/takeout/delivery/storey/building?id=${building.pid}`, { as: 'admin' })
  await button(row(page, '创新大厦'), '新增层').click()
  const form = drawer(page, '新增层')
  await expect(form.getByLabel('层数')).toHaveValue('7')
  for (const name of ['批量添加', '添加', '添加', '一键正序', '确认']) await button(form, name).click()
  await expect(form).toBeHidden()
  // The batch and the two single additions make three floors, beginning at 7. Sent in order they
  // are 9 with sort 0, 8 with sort 1 and 7 with sort 2.
  const added = [9, 8, 7].map((floor, sort) => ({ floor, sort, pid: building.id, level: 3 }))
  // Other requests to this path carry no `items` and are passed over.
  expect(sent.find(({ items }) => items)).toMatchObject({ id: building.id, items: added })

  const addressCount = addresses.rows.length
  await button(row(page, '创新大厦'), '删除').click()
  const dialog = drawer(page, '确认要删除吗？')
  // Deleting instead of unbinding also removes addresses, hence the smaller count below.
  await dialog.getByText('删除', { exact: true }).click()
  await button(dialog, '确 定').click()
  await expect(row(page, '创新大厦')).toHaveCount(0)
  expect(addresses.rows.length).toBeLessThan(addressCount)
  await button(row(page, '金融中心'), '删除').click()
  // The choice made for the building before isn't carried over to this one.
  await expect(dialog.getByRole('radio', { name: '解绑' })).toBeChecked()
})

test('deleting a zone names the buildings and addresses in it', async ({ open, demo }) => {
  const { floors, addresses } = demo.platform.records
  const zone = floors.rows.find(({ title }) => title === '滨河新村')!
  const buildings = floors.rows.filter(({ pid }) => pid === zone.id)
  // Puts an address into the zone before the page opens, so that the question has one to count.
  addresses.rows[0]!.floor_id = buildings[0]!.id
  const page = await open('/takeout/delivery/storey/zone', { as: 'admin' })
  await button(row(page, zone.title), '删除').click()
  const question = drawer(page, '删除分区')
  await expect(question).toContainText(`${buildings.length}栋楼（`)
  await expect(question).toContainText(buildings[0]!.title)
  await expect(question).toContainText(/\d+个用户地址/)
  await outwaitClickGuard(page)
  await button(question, '确定').click()
  await expect(row(page, zone.title)).toHaveCount(0)
})
