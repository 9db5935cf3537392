import { expect, test } from '../fixtures'

const piece = (name: string) => `/demo/components/?as=admin#/maps/${name}`

test('a map that could not load loads at the next try, and its search goes to a place', async ({ open, page }) => {
  let refusals = 1
  await page.route('**/map/maps?*', (route) => (refusals-- > 0 ? route.abort() : route.continue()))
  await open(piece('MapFrame'))
  await page.getByRole('button', { name: '重新加载' }).click()
  const told = page.getByRole('list', { name: '事件' })
  await expect(told).toContainText('complete')

  await page.getByLabel('搜索地点').fill('大剧院')
  await page.getByLabel('搜索地点').press('Enter')
  await expect(told).toContainText('"name":"大剧院"')
  await page.getByRole('button', { name: '将当前位置设置为默认地址' }).click()
  await expect(page.getByText('已将当前位置设置为默认地址')).toBeVisible()
})

test('a marker that is given again moves, and keeps its element', async ({ open, page }) => {
  await open(piece('MapMarker'))
  const marker = page.locator('.amap-marker', { hasText: '王强' })
  await marker.evaluate((element) => {
    element.dataset.seen = 'before'
  })
  const before = await marker.boundingBox()
  await page.getByRole('button', { name: '前进' }).click()
  await expect.poll(async () => (await marker.boundingBox())!.x).toBeGreaterThan(before!.x + 20)
  await expect(marker).toHaveAttribute('data-seen', 'before')
  await marker.click()
  await expect(page.getByRole('list', { name: '事件' })).toContainText('click "王强"')
})
