/*
 * Drives the menu and spreadsheet import screens in a browser and compares what they show with the
 * goods and categories stored by the demo platform. A menu test chooses a source and submits a
 * paste through parse, which yields grouped rows to edit, categorise or import; the spreadsheet
 * tests get their rows from an uploaded file. watchSaved must be called before an import starts,
 * because it counts the goods present at that moment and later returns those added after them.
 * Refusals are queued in platform.troubles, and a held route keeps a request unanswered while the
 * page moves on.
 */
import type { Page } from '@playwright/test'
import { sampleMenus } from '../../demo/outside/sampleMenus'
import { outsideHost } from '../../demo/outside/outsideHost'
import { chooseOption, expect, leaveFor, test } from '../fixtures'
import { button } from '../page'
import type { Demo } from '../signIn'
import { outwaitClickGuard } from '../twoClicks'

const atShop = { as: 'merchant', saved: { merchant: { merchantId: 1 } } } as const
const menuImport = '/business/goods/assistant/platform?mid=1'
const excelImport = '/business/goods/assistant/excel?mid=1'

/**
 * The samples are built for the demo's own origin, so they are looked up per test. An unknown name
 * passes the compiler and yields undefined at run time.
 */
const sample = (demo: Demo, name: string) => sampleMenus(outsideHost(demo.origin)).pastes[name]!
const rowOf = (page: Page, title: string) => page.getByRole('row').filter({ hasText: title })
const toggle = (page: Page, name: string) => page.getByRole('switch', { name }).locator('..').click()

/** The goods that are stored from now on. */
function watchSaved({ platform }: Demo) {
  // Only the count is kept, so this relies on new goods being appended and none removed. With 40
  // rows before, each call returns slice(40) of the current rows and can therefore be polled.
  const before = platform.records.goods.rows.length
  return () => platform.records.goods.rows.slice(before)
}

/** The shop has some of the sample menu's dishes already. */
async function agreeToRepeat(page: Page, count: number) {
  await expect(page.getByText(`店铺已有 ${count} 个同名商品`)).toBeVisible()
  await outwaitClickGuard(page)
  await button(page, '继续导入').click()
}

/**
 * Submits a paste without waiting for the result, so callers assert what should appear. The tests
 * open 更多 before choosing BL, ALY, TX or QM.
 */
async function parse(page: Page, platform: string, paste: string) {
  await page.getByRole('radiogroup').getByText(platform, { exact: true }).click()
  await page.getByRole('textbox', { name: '店铺数据' }).fill(paste)
  await button(page, '解析数据').click()
}

test('a menu is saved one goods at a time; a refused one waits for the next run and keeps its picture', async ({
  demo,
  open,
}) => {
  const saved = watchSaved(demo)
  const page = await open(menuImport, atShop)
  const tickets: string[] = []
  // Listening starts before the paste, so no upload token requested during the import escapes the
  // count.
  page.on('request', (request) => request.url().includes('file/token') && tickets.push(request.url()))
  await parse(page, 'Lala', sample(demo, 'lala'))

  await rowOf(page, '鲜肉水饺').getByRole('button', { name: '修改商品价格' }).click()
  // The row stays open while another group is looked at.
  await page.getByRole('tab', { name: '现做饮品' }).click()
  await expect(rowOf(page, '手打柠檬茶')).toBeVisible()
  await page.getByRole('tab', { name: '巷口主食' }).click()
  // The ideographic full stop must be read as a decimal point: 16。5 is stored as 16.5 below.
  await page.getByRole('textbox', { name: '商品价格' }).fill('16。5')
  await page.getByRole('textbox', { name: '总库存' }).fill('9')
  // A single refusal hits the first goods sent, 番茄牛腩面. The run carries on with the other two,
  // which is why that dish comes last in the saved list.
  demo.platform.troubles.push({ path: 'merchant/updateGoodsDetails', code: 50000, times: 1 })
  await button(page, '确定导入').dblclick()
  await agreeToRepeat(page, 1)
  await expect(page.getByText('2 / 3 个商品')).toBeVisible()
  await expect(page.getByRole('tab', { name: '巷口主食(1/2)' })).toBeVisible()
  // The second run sends only the goods still open and does not ask about the repeated name again.
  await button(page, '确定导入').press('Enter')
  await expect(page.getByText('导入完成')).toBeVisible()

  const categories = demo.platform.records.goodsTypes
  expect(
    saved().map(({ title, price, type_id, thumb }) => [
      title,
      price,
      categories.get(type_id).title,
      thumb.split('/')[0],
    ]),
  ).toEqual([
    ['鲜肉水饺', 16.5, '巷口主食', 'upload'],
    ['手打柠檬茶', 8, '现做饮品', 'http:'],
    ['番茄牛腩面', 18, '巷口主食', 'upload'],
  ])
  expect(saved()[0]).toMatchObject({ purchase_price: 16.5, item: { price: 16.5, purchase_price: 16.5 } })
  expect(saved()[0]).toMatchObject({ inventory: 9, limit: 1 })
  // Two pictures were uploaded, one token each. A third token would mean that the refused goods
  // had uploaded its picture again on the second run.
  expect(tickets).toHaveLength(2)
})

test('a run ends with its screen', async ({ demo, open }) => {
  const saved = watchSaved(demo)
  const page = await open(menuImport, atShop)
  await parse(page, '收钱吧', sample(demo, 'sqb'))
  // Pictures are transferred by default, as the first test shows, so this click turns the transfer
  // off.
  await toggle(page, '转存图片')
  const sent: string[] = []
  let release = () => {}
  // The executor runs at once, so release is already the real resolver before any request can wait
  // on held.
  const held = new Promise<void>((resolve) => (release = resolve))
  await page.route('**/updateGoodsDetails', async (route) => {
    sent.push(route.request().headers()['merchant-id']!)
    await held
    await route.continue()
  })
  await button(page, '确定导入').click()
  await agreeToRepeat(page, 1)
  // The screen's own way back is locked during a run, so the test leaves by going to another
  // shop's address.
  await expect(button(page, '返回')).toBeDisabled()
  await leaveFor(page, '/business/goods/assistant/platform?mid=2')
  await expect(button(page, '解析数据')).toBeVisible()
  release()
  // The request already under way still completes after release, but the remaining two goods must
  // not follow it.
  await expect.poll(() => saved().length).toBe(1)
  await parse(page, '收钱吧', sample(demo, 'sqb'))
  await expect(page.getByText('0 / 3 个商品')).toBeVisible()
  // One request in all, carrying shop 1's id: the old run neither continued nor sent anything
  // under shop 2.
  expect(sent).toEqual(['1'])
})

test('links are fetched, and what cannot be read is told and creates nothing', async ({ demo, open }) => {
  const page = await open(menuImport, atShop)
  const categories = demo.platform.records.goodsTypes.rows.length
  // A valid group precedes the null, so creating categories while reading would leave 新分类 behind.
  // The unchanged count below rules that out.
  await parse(page, '美团外卖', '{"poi_info":{},"food_spu_tags":[{"name":"新分类"},null]}')
  await expect(page.getByText('请输入正确的数据内容')).toBeVisible()
  expect(demo.platform.records.goodsTypes.rows).toHaveLength(categories)

  await button(page, '更多').click()
  for (const name of ['bl', 'aly', 'tx']) {
    await parse(page, name.toUpperCase(), sample(demo, name))
    await expect(page.getByText('0 / 3 个商品')).toBeVisible()
    await button(page, '返回').click()
  }
  // Three menus add only two categories between them, so later pastes reuse what an earlier one
  // created.
  expect(demo.platform.records.goodsTypes.rows).toHaveLength(categories + 2)
})

test('without automatic categories every group of a field map is kept, and can get its own', async ({ demo, open }) => {
  const page = await open(menuImport, atShop)
  await toggle(page, '自动新建分类')
  await button(page, '更多').click()
  await parse(page, 'QM', sample(demo, 'qm'))
  await expect(page.getByRole('tab', { name: '现做饮品(0/1)' })).toBeVisible()
  const editor = page.getByRole('dialog', { name: '编辑商品' })
  // The editor is opened and cancelled before the category exists; the second opening must show
  // the new category, not the state of the first.
  await rowOf(page, '鲜肉水饺').getByRole('button', { name: '编辑' }).click()
  await button(page, '取 消').click()
  await button(page, '新建同名分类：巷口主食').click()
  await expect(rowOf(page, '鲜肉水饺')).toContainText('巷口主食')
  await rowOf(page, '鲜肉水饺').getByRole('button', { name: '编辑' }).click()
  await expect(editor.getByText('巷口主食')).toBeVisible()
  await button(page, '取 消').click()

  await page.getByRole('tab', { name: '现做饮品' }).click()
  await chooseOption(page, '批量分类', '巷口主食')
  await button(page, '批量设置分类').click()
  await expect(rowOf(page, '手打柠檬茶')).toContainText('巷口主食')
})

test('follow-up pastes bring the goods, then the specifications of one', async ({ demo, open }) => {
  const page = await open(menuImport, atShop)
  async function paste(name: string) {
    await page.getByRole('textbox', { name: '补充数据' }).fill(sample(demo, name))
    await button(page, '解析').click()
  }
  // This paste brings only the groups. The goods arrive with the next one, and the last paste is
  // opened from a single row and changes just that row.
  await parse(page, '淘宝闪购', sample(demo, 'ele-categories'))
  await button(page, '补充商品').click()
  await paste('ele-follow-up')
  await expect(page.getByText('已添加 3 个商品')).toBeVisible()
  await button(page, '关 闭').click()
  await rowOf(page, '番茄牛腩面').getByRole('button', { name: '规格' }).click()
  await paste('ele-item-detail')
  await expect(rowOf(page, '番茄牛腩面')).toContainText('多规格')
})

test('the own field map is written by clicking the tree, and kept', async ({ open }) => {
  const page = await open(menuImport, atShop)
  await page.getByRole('radiogroup').getByText('自定义').click()
  await page.getByRole('textbox', { name: '店铺数据' }).fill('{"goods":[{"label":"凉面","price":9}]}')
  await button(page, '$.goods[0]').click()
  await chooseOption(page, '要映射的字段', '商品 · 名称')
  await button(page, 'label').click()
  // Clicking one element makes the whole array the root: $.goods[0] becomes $.goods[*], and label
  // is then stored relative to each item as $.label.
  await expect(page.getByText('根节点：$.goods[*]')).toBeVisible()
  await expect(page.getByRole('group', { name: '数据结构' }).getByText('名称')).toBeVisible()
  await button(page, '解析数据').click()
  await expect(rowOf(page, '凉面')).toContainText('9.00')

  await page.reload()
  await button(page, '字段映射').click()
  await expect(page.getByRole('textbox', { name: '字段映射内容' })).toHaveValue(/"\$\.label"/)
})

test('the spreadsheet template is imported; a broken file is refused', async ({ demo, open }) => {
  const saved = watchSaved(demo)
  const page = await open(excelImport, atShop)
  const input = page.locator('input[type=file]')
  // Where Excel is installed, its type stands for CSV files, too.
  await input.setInputFiles({
    name: 'goods.csv',
    mimeType: 'application/vnd.ms-excel',
    buffer: Buffer.from('商品名称'),
  })
  await expect(page.getByText('文件格式错误')).toBeVisible()
  // Name and type are acceptable here, so this file is refused only when its content is read, with
  // a different message.
  await input.setInputFiles({
    name: 'goods.xls',
    mimeType: 'application/vnd.ms-excel',
    buffer: Buffer.from('no workbook'),
  })
  await expect(page.getByText('文件无法读取')).toBeVisible()
  await input.setInputFiles('public/static/goods.xlsx')

  await rowOf(page, '鲜肉水饺').getByRole('button', { name: '删除' }).click()
  await button(page, '确定').click()
  await button(page, '确定导入').click()
  await agreeToRepeat(page, 1)
  await expect(page.getByText('导入完成')).toBeVisible()
  // The deleted row is absent, and goods without specifications give an empty list. The sale
  // states 1 and 2 are kept from the template.
  expect(saved().map(({ title, is_up, sku_list }) => [title, is_up, sku_list?.map(({ price }) => price)])).toEqual([
    ['番茄牛腩面', 1, [18, 22]],
    ['手打柠檬茶', 2, []],
  ])
})

test('the editor changes one row, on a copy, and sends nothing', async ({ demo, open }) => {
  const saved = watchSaved(demo)
  const page = await open(excelImport, atShop)
  await page.locator('input[type=file]').setInputFiles('public/static/goods.xlsx')
  const title = page.getByRole('dialog', { name: '编辑商品' }).getByRole('textbox', { name: '商品名称' })

  await rowOf(page, '鲜肉水饺').getByRole('button', { name: '编辑' }).click()
  await title.fill('不要的名字')
  await button(page, '取 消').click()
  await rowOf(page, '番茄牛腩面').getByRole('button', { name: '编辑' }).click()
  // The cancelled name must not linger in the editor when it opens for another row.
  await expect(title).toHaveValue('番茄牛腩面')
  await title.fill('招牌牛腩面')
  await button(page, '确 定').click()
  await expect(title).toBeHidden()
  await expect(rowOf(page, '鲜肉水饺')).toBeVisible()
  expect(saved()).toEqual([])

  await rowOf(page, '招牌牛腩面').getByRole('button', { name: '导入' }).click()
  await expect(rowOf(page, '招牌牛腩面')).toContainText('已导入')
  // toMatchObject also compares array lengths, so exactly one goods with two specifications was
  // stored.
  expect(saved()).toMatchObject([{ title: '招牌牛腩面', sku_list: [{ price: 18 }, { price: 22 }] }])
})
