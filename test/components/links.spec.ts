/*
 * Drives the link picker and the phone preview on their demo pages. The demo writes what the
 * picker hands out into a list of events, newest first, and `told` reads that list. One confirmed
 * choice gives two entries: `urlParse` with the address on top and `linkSelect` with the stored
 * form below it. The last tests replace answers of the server before the page is opened, to see
 * what the preview does with them.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { button } from '../page'

const piece = (name: string, as = 'admin') => `/demo/components/?as=${as}#/links/${name}`
/**
 * A state is written with its leading space, as in " 只要地址". The exact match keeps the plain name
 * from also finding the regions with a state.
 */
const sample = (page: Page, state = '') => page.getByRole('region', { name: `LinkSelect${state}`, exact: true })
const told = (page: Page, state?: string) =>
  sample(page, state).getByRole('list', { name: '事件' }).getByRole('listitem')

test('a stored link is changed and handed out with its address', async ({ open, demo }) => {
  const page = await open(piece('LinkSelect'))
  await button(page, '选择链接').click()
  await expect(button(page, '商户点单')).toHaveAttribute('aria-pressed', 'true')
  await expect(page.getByLabel('参数值1')).toHaveValue('home')
  await expect(page.getByText('邻里鲜生超市').first()).toBeVisible()
  // Once the stored parameter is gone, the added one gets number 1 again. It is typed before the
  // link is switched to 店内下单, and `src=qr` in the result shows that it outlives the switch.
  await button(page, '删除参数1').click()
  await button(page, '添加参数').click()
  await page.getByLabel('参数名1').fill('src')
  await page.getByLabel('参数值1').fill('qr')
  await page.getByText('店内下单').click()
  await page.getByLabel('链接名称').fill('')
  await button(page, '确定').click()
  await expect(page.getByText('链接名称还没有填写哦~')).toBeVisible()
  await page.getByLabel('链接名称').fill('堂食')
  await button(page, '确定').click()

  const route = 'pages/merchant/goodsList?merchant_id=3&share=true&private=false&mode=-4&src=qr'
  await expect(told(page).nth(0)).toHaveText(
    `urlParse ${JSON.stringify({ link: route, url: `${demo.origin}/app/#/${route}` })}`,
  )
  // The address holds text only, but the stored link keeps its kinds: 3 and -4 stay numbers, true
  // and false stay booleans. As the JSON is compared as text, the order of the keys counts too.
  await expect(told(page).nth(1)).toHaveText(
    `linkSelect ${JSON.stringify({ type: 'goods', title: '堂食', path: 'pages/merchant/goodsList', data: { merchant_id: 3, share: true, private: false, mode: -4, src: 'qr' } })}`,
  )

  await button(page, '选择链接').click()
  await button(page, '不设置链接').click()
  await expect(told(page).nth(0)).toHaveText('urlParse {"link":"","url":""}')
  await expect(told(page).nth(1)).toHaveText('linkSelect ""')
})

test('a link to a table needs one of the chosen shop', async ({ open }) => {
  const page = await open(piece('LinkSelect'))
  await button(page, '选择链接').click()
  const drawer = page.getByRole('dialog', { name: '选择链接' })
  await drawer.getByRole('tab', { name: '店内' }).click()
  await button(page, '扫码点餐').click()
  await button(page, '确定').click()
  await expect(page.getByText('请选择商户', { exact: true }).last()).toBeVisible()

  const take = (shop: string) =>
    drawer.getByRole('row').filter({ hasText: shop }).getByRole('button', { name: '选择' }).click()
  await take('老街牛肉面（总店）')
  await button(page, '选择桌台').click()
  await button(page, '二楼包间').click()
  await page.getByRole('button', { name: /B01/ }).click()
  await expect(drawer.getByText('二楼包间 B01')).toBeVisible()
  // A table belongs to its shop, so taking another shop drops the chosen table, and confirming is
  // refused until a new one is picked.
  await take('半日闲茶饮')
  await expect(drawer.getByText('二楼包间 B01')).toBeHidden()
  await button(page, '确定').click()
  await expect(page.getByText(/^请选择桌台/)).toBeVisible()
  // The notice above has been waited for, so the refused confirmation is over by now and an empty
  // list means something.
  await expect(told(page)).toHaveCount(0)
})

test('where an address is wanted, only links with one are offered', async ({ open, demo }) => {
  const page = await open(piece('LinkSelect'))
  await button(page, '选择地址').click()
  const drawer = page.getByRole('dialog', { name: '选择链接' })
  // Shows that the links are drawn; before that, the missing WIFI button would prove nothing.
  await expect(button(page, '帮助中心')).toBeVisible()
  await expect(drawer.getByRole('button', { name: 'WIFI' })).toHaveCount(0)
  await button(page, '确定').click()
  await expect(page.getByText('请设置链接')).toBeVisible()
  await button(page, '帮助中心').click()
  await button(page, '确定').click()
  await expect(told(page, ' 只要地址').first()).toHaveText(
    `urlParse ${JSON.stringify({ link: 'pages/auth/help', url: `${demo.origin}/app/#/pages/auth/help` })}`,
  )
})

test('a place is picked on the map', async ({ open }) => {
  const page = await open(piece('LinkSelect'))
  await button(page, '选择链接').click()
  await page.getByRole('tab', { name: '主系统' }).click()
  await button(page, '地理位置').click()
  await button(page, '地图选点').click()
  // Nothing is clicked on the map itself, so the place handed out is the one the map offers by
  // itself. This button closes the map, the next one confirms the link.
  await button(page, '确认').click()
  await button(page, '确定').click()
  await expect(told(page).nth(1)).toContainText('"longitude":106.67347,"latitude":26.443786,"city":"青禾市"')
})

test('the phone shows what the editor sends', async ({ open }) => {
  const page = await open(piece('DemoModel'))
  const phone = page.frameLocator('iframe[title="手机预览"]')
  // The header shows that the page in the frame is up before the new content is sent to it.
  await expect(phone.locator('header')).toHaveText('文档')
  await button(page, '更新内容').click()
  await expect(phone.getByRole('heading')).toHaveText('端午节配送时间调整')
})

for (const account of ['agent', 'merchant'])
  test(`the ${account} account reaches the links of the main system`, async ({ open }) => {
    const page = await open(piece('LinkSelect', account))
    await button(page, '选择链接').click()
    await page.getByRole('tab', { name: '主系统' }).click()
    await expect(button(page, '帮助中心')).toBeVisible()
  })

test('the phone frames web addresses only', async ({ open, page }) => {
  // Set before the page is opened, so that its first request is caught. The real answer is fetched
  // and only `appURL` is exchanged, which leaves the other settings as they are.
  await page.route('**/config/domain*', async (route) => {
    const body = await (await route.fetch()).text()
    await route.fulfill({
      contentType: 'application/json',
      body: body.replace(/"appURL":"[^"]*"/, '"appURL":"javascript:alert(1)//"'),
    })
  })
  await open(piece('DemoModel'))
  await expect(page.getByText('地址无效，无法显示')).toBeVisible()
  await expect(page.locator('iframe')).toHaveCount(0)
})

test('in the desktop application, a page shown inside the console opens no windows', async ({
  open,
  page,
  context,
}) => {
  // An init script runs in each frame before the frame's own code. The comparison with `top` gives
  // the desktop interface to the console alone, not to the page shown inside it.
  await page.addInitScript(() => {
    if (window === top) Object.assign(window, { electronAPI: { updateSecondaryScreen() {} } })
  })
  await page.route('**/app/', (route) =>
    route.fulfill({
      contentType: 'text/html',
      body: `<script>
        for (const address of ['/#/finance', 'https://example.com', 'tel:10086', 'mailto:a@example.com']) window.open(address)
        document.title = String(window.open('/#/login'))
      </script>`,
    }),
  )
  const opened: string[] = []
  context.on('page', (other) => opened.push(other.url()))
  await open(piece('DemoModel'))
  await expect.poll(() => page.frames()[1]?.title()).toBe('null')
  // Not repeated, but the title is set after all tries, so by now any window would have been asked
  // for.
  expect(opened).toEqual([])
})
