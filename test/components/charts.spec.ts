/*
 * Checks the charts on the component demo page. A canvas offers no text to look for, so the data
 * is read from the image's accessible name, while size and theme are measured on the canvas
 * itself.
 */
import { expect, test } from '../fixtures'

test('a chart follows its data, the width of its box and the theme', async ({ open }) => {
  const page = await open('/demo/components/#/charts/LineChart')
  const card = page.getByRole('region', { name: 'LineChart', exact: true })
  const chart = card.getByRole('img')
  await expect(chart).toHaveAccessibleName(/订单趋势.*外卖订单的折线图.*12-20的数据是0，182/)
  await card.getByRole('button', { name: '换一天' }).click()
  await expect(chart).toHaveAccessibleName(/12-20的数据是0，196/)

  const widthOf = () => chart.locator('canvas').evaluate((canvas: HTMLCanvasElement) => canvas.clientWidth)
  const wide = await widthOf()
  await card.getByRole('button', { name: '改变宽度' }).click()
  // The box shrinks to 60 percent, and clientWidth is a whole number, hence the rounding. The
  // redraw may come later, so it is polled.
  await expect.poll(widthOf).toBe(Math.round(wide * 0.6))

  /** The brightest point of the title. */
  const ink = () =>
    chart.locator('canvas').evaluate((canvas: HTMLCanvasElement) => {
      // Pixels come as four bytes each, so indexes 0, 4, 8 and so on are the red channel.
      // Transparent pixels read as 0 and never raise the maximum: dark letters stay below 50,
      // light ones exceed 200.
      const { data } = canvas.getContext('2d')!.getImageData(0, 0, 90, 30)
      return Math.max(...data.filter((_, index) => index % 4 === 0))
    })
  await expect.poll(ink).toBeLessThan(50)
  await page.getByRole('banner').getByRole('switch').locator('..').click()
  await expect.poll(ink).toBeGreaterThan(200)
})

test('a pie lists the names it is given, a funnel the steps to an order', async ({ open }) => {
  const page = await open('/demo/components/#/charts')
  await expect(page.getByRole('region', { name: 'PieChart' }).getByRole('img')).toHaveAccessibleName(
    /订单来源分布.*微信小程序的数据是512/,
  )
  await expect(page.getByRole('region', { name: 'TransferStat' }).getByRole('img')).toHaveAccessibleName(
    /转化漏斗.*成交的数据是587/,
  )
})
