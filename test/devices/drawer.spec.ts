/*
 * Covers the drawer of local devices: which printer settings end up in local storage, and how a
 * print service is found at the address given there. The first test changes settings and reads the
 * stored state after each step. The second starts and stops print services on a known port and
 * watches the hardware box, which says 正在查找 until a service answers.
 */
import { chooseOption, selectBox } from '../fixtures'
import { startPrintService } from '../../demo/printing/service'
import { confirm } from '../page'
import { expect, narrow, test } from '../printing/fixtures'
import { persistedKey } from '../../src/core/persistedKey'

test('printers, ports and addresses are kept as they are set', async ({ openShop, service }) => {
  const page = await openShop([])
  // Reads the storage anew at each call and returns only its merchant part, so it can be polled
  // while the page is still saving.
  const saved = () =>
    page.evaluate(
      (key) => (JSON.parse(localStorage.getItem(key)!) as { merchant: Record<string, unknown> }).merchant,
      persistedKey,
    )
  await page.getByRole('button', { name: '本地设备' }).click()
  const drawer = page.getByRole('dialog', { name: '本地设备' })
  await drawer.getByRole('button', { name: '添加打印机' }).click()
  const card = drawer.locator('.local-printer')
  await chooseOption(card, '选择硬件', '后厨小票机')
  await expect(card.getByRole('strong')).toHaveText('后厨小票机 XP-80')
  await chooseOption(card, '打印机类型', '80mm')
  await card.getByRole('textbox', { name: '打印次数' }).fill('2')
  const scenes = ['外卖', '自取', '店内', '加购', '排队', '当面付']
  for (const scene of scenes) await card.getByText(scene, { exact: true }).click()
  await expect(card.getByRole('checkbox', { name: '退款申请' })).toBeDisabled()
  // The list is stored in the order of the clicks: 外卖 gives 'order', 自取 'pickup', and so on up to
  // 'fpay'. The copies typed as '2' are kept as a number.
  await expect
    .poll(async () => (await saved()).printerList)
    .toEqual([
      {
        key: expect.any(String),
        id: 1,
        title: '后厨小票机 XP-80',
        type: 'local',
        printer: 'ezt',
        times: 2,
        status: true,
        action_type: ['order', 'pickup', 'store', 'goods', 'queue', 'fpay'],
      },
    ])
  // A label printer hides the copies but doesn't lose them: `times` stays 2 in the stored entry.
  await chooseOption(card, '打印机类型', '标签打印机')
  await expect(card.getByText('打印次数')).toBeHidden()
  await expect.poll(async () => (await saved()).printerList).toMatchObject([{ printer: 'label', times: 2 }])
  await card.getByRole('button', { name: '删除打印机' }).click()
  await confirm(page)
  await expect(card).toHaveCount(0)

  // These boxes also take text that isn't among their options; Enter accepts it. The port is
  // stored in capitals, so 'com12' becomes 'COM12'.
  const type = async (field: string, text: string) => {
    await selectBox(drawer, field).click()
    await page.keyboard.type(text)
    await page.keyboard.press('Enter')
  }
  const clear = async (field: string) => {
    // The mouse has to be over the box before its clear button can be clicked.
    await selectBox(drawer, field).hover()
    await selectBox(drawer, field).locator('.el-select__clear').click()
  }
  await type('COM口', 'com12')
  await type('驱动地址', '192.168.1.8')
  await expect.poll(saved).toMatchObject({ cashBoxDriverPort: 'COM12', lodopBaseURL: '192.168.1.8' })
  // A cleared box falls back to its default, COM2 or localhost, and not to an empty value.
  await clear('COM口')
  await clear('驱动地址')
  await expect.poll(saved).toMatchObject({ cashBoxDriverPort: 'COM2', lodopBaseURL: 'localhost' })
  // Changing settings must not send anything to the printer.
  expect(service.jobs).toEqual([])

  await drawer.getByRole('link', { name: '前往设置' }).click()
  await expect(page).toHaveURL(/\/business\/config\/printer\/list/)
  await expect(drawer).toBeHidden()
})

test('a print service that is started late is found by looking again, and at its address', async ({ open, page }) => {
  const merchant = { merchantId: 1, lodopBaseURL: 'localhost:9', printerList: [narrow] }
  await open('/business/index', { as: 'merchant', saved: { merchant } })
  await page.getByRole('button', { name: '本地设备' }).click()
  const drawer = page.getByRole('dialog', { name: '本地设备' })
  const hardware = selectBox(drawer, '选择硬件')
  await expect(hardware).toContainText('正在查找')

  // Started and closed at once just to learn a free port. Its address can then be entered while
  // nothing answers there, and the later service is started on the same port.
  const late = await startPrintService({ ports: [0] })
  const { port } = new URL(late.origin)
  await late.close()
  await selectBox(drawer, '驱动地址').click()
  await page.keyboard.type(`localhost:${port}`)
  await page.keyboard.press('Enter')
  await expect(hardware).toContainText('正在查找')
  const service = await startPrintService({ ports: [Number(port)] })
  // The service is up by now, but the earlier search ran without it, so the test asks for a new
  // one.
  await drawer.getByRole('button', { name: '重新查找' }).click()
  await expect(hardware).toHaveText(narrow.title)
  await selectBox(drawer, '驱动地址').click()
  // Moving to another address must drop the printer found before, even though its service is still
  // running.
  await page.keyboard.type('localhost:9')
  await page.keyboard.press('Enter')
  await expect(hardware).toContainText('正在查找')
  await service.close()
})
