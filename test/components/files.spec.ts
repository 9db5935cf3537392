/*
 * Drives the file library: uploading, choosing a file for a field, folders, search, and closing
 * while something is under way. Shared helpers find the drawer and its files, open it by kind, and
 * wait until nothing in it is busy. That wait matters because the drawer refuses to close while it
 * loads. Storage answers are replaced by page routes, back-end answers by entries in `troubles`,
 * and the demo's records are changed directly where a test needs other data. A last test covers
 * the help panel at the side.
 */
import { writeFileSync } from 'node:fs'
import type { Locator, Page } from '@playwright/test'
import { expect, goTo, test } from '../fixtures'
import { notice } from '../page'

const pixel = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)
/**
 * A file held in memory, in the form `setInputFiles` takes. The bytes are the same each time, so
 * tests tell their uploads apart by name.
 */
const picture = (name: string) => ({ name, mimeType: 'image/png', buffer: pixel })
const megabyte = 1024 * 1024

const library = (page: Page) => page.getByRole('dialog', { name: '文件选择器' })
/**
 * Files are the elements in the list that can be pressed to choose them, so other content in the
 * list is not counted.
 */
const files = (page: Page) => library(page).getByRole('list', { name: '文件' }).locator('[aria-pressed]')
/**
 * To be awaited before Escape: a drawer that is still loading ignores the key, and the test would
 * then wait for a closing that never comes.
 */
const idle = (page: Page) => expect(library(page).locator('[aria-busy="true"]')).toHaveCount(0)
const fileField = (page: Page, hint: string) =>
  page
    .getByRole('region', { name: 'FileInput 两个字段' })
    .locator('.file-input')
    .filter({ has: page.getByPlaceholder(hint) })
const pressChoose = (scope: Locator) => scope.getByRole('button', { name: '选择' }).click()

async function openLibrary(page: Page, kind = '图片') {
  await page
    .getByRole('region', { name: /^FileSelect/ })
    .getByRole('button', { name: kind })
    .click()
  await expect(library(page)).toBeVisible()
}

test.describe('uploads', () => {
  // Opens the upload window and hands over the files. Later uploads in the same test set the input
  // directly, as the window stays open. The cast is for the compiler alone; both file objects and
  // paths are accepted.
  const upload = async (page: Page, ...chosen: ReturnType<typeof picture>[] | string[]) => {
    await library(page).getByRole('button', { name: '上传文件' }).click()
    await page.locator('input[type=file]').setInputFiles(chosen as string[])
  }

  test('the file comes first, also where the storage says nothing; a refusal is told in its words', async ({
    open,
    demo,
  }) => {
    const page = await open('/demo/components/#/files')
    await openLibrary(page)
    await upload(page, picture('收据.png'))
    await expect(files(page).first()).toHaveAccessibleName('收据.png')
    // The 18 files listed before plus the new one: an upload that is answered is put on top
    // without reading the list again.
    await expect(files(page)).toHaveCount(19)

    // A storage that calls the back end and answers with nothing.
    const { groups, rows } = { groups: demo.platform.records.fileGroups.rows, rows: demo.platform.records.files }
    const folder = groups.find(({ types }) => types === 2)!
    await page.route(
      '**/storage',
      async (route) => {
        // Stands in for a back end that the storage has told about the file. The page itself gets
        // a 204 without a body and has to find the file by reading the list.
        rows.add({ title: '沉默.png', key: 'demo/dish-01.webp', types: 2, group_id: folder.id, size: 1, created_at: 1 })
        await route.fulfill({ status: 204 })
      },
      { times: 1 },
    )
    await page.locator('input[type=file]').setInputFiles(picture('沉默.png'))
    await expect(files(page).first()).toHaveAccessibleName('沉默.png')
    // Back to 18, not 20: the list was read again from its start, with the newest file first.
    await expect(files(page)).toHaveCount(18)

    // The refusal carries its reason as XML. The page must take out the message and decode it, so
    // `&amp;` is shown as `&`.
    await page.route(
      '**/storage',
      (route) =>
        route.fulfill({
          status: 403,
          contentType: 'application/xml',
          body: '<?xml version="1.0"?><Error><Code>AccessDenied</Code><Message>Access denied &amp; logged</Message><RequestId>1</RequestId></Error>',
        }),
      { times: 1 },
    )
    await page.locator('input[type=file]').setInputFiles(picture('拒绝.png'))
    await expect(notice(page, '上传失败')).toContainText('Access denied & logged')
    // Escape closes the upload window on top, which frees the library for choosing. The count of
    // 18 shows that the refused file was not added.
    await page.keyboard.press('Escape')
    await files(page).nth(3).click()
    await expect(library(page).getByText('1/18 已选')).toBeVisible()
  })

  test('one without an answer ends after a minute, and closing the drawer cancels it after a question', async ({
    open,
    page,
  }) => {
    // The clock is replaced before the page opens, so that the timers the page starts are under
    // the test's control.
    await page.clock.install()
    await open('/demo/components/#/files')
    // A handler that never answers leaves the request hanging, neither refused nor finished.
    await page.route('**/storage', () => {})
    await openLibrary(page)
    await upload(page, picture('停住.png'))
    await expect(library(page).getByText('正在上传1个文件')).toBeVisible()
    const stuckNotice = notice(page, '上传长时间没有进展')
    // A last report of progress may come while the minute passes, and begins another.
    await expect(async () => {
      // Time moves on only while the notice is absent, since another minute could also run out the
      // notice's own time on screen.
      if (!(await stuckNotice.isVisible())) await page.clock.runFor(61_000)
      await expect(stuckNotice).toBeVisible({ timeout: 500 })
    }).toPass()
    await idle(page)

    await page.locator('input[type=file]').setInputFiles(picture('又停住.png'))
    await expect(library(page).getByText('正在上传1个文件')).toBeVisible()
    // Closing the upload window does not end the upload; it goes on in the library. Closing the
    // library would, so it asks first: 不用了 keeps the upload running, 确定 cancels it and closes.
    await page.getByRole('dialog', { name: '上传文件' }).getByRole('button', { name: /关闭/ }).click()
    await library(page).getByRole('button', { name: /关闭/ }).click()
    const question = page.getByRole('dialog', { name: '提示' })
    await question.getByRole('button', { name: '不用了' }).click()
    await expect(library(page).getByText('正在上传1个文件')).toBeVisible()
    await library(page).getByRole('button', { name: /关闭/ }).click()
    await question.getByRole('button', { name: '确定' }).click()
    await expect(library(page)).toBeHidden()
  })

  test('wrong kinds and sizes never leave; the others of the same choice do', async ({ open, demo }, info) => {
    const page = await open('/demo/components/#/files')
    await openLibrary(page)
    const asked = () => demo.platform.seen.filter(({ path }) => path === 'file/upload').length
    // Written to the test's own output folder and passed by path. The content is all zeros, so
    // name and size are what the check can go by.
    const file = (name: string, size: number) => {
      writeFileSync(info.outputPath(name), Buffer.alloc(size))
      return info.outputPath(name)
    }
    // The limit itself is already too much: 15 * 1048576 = 15728640 bytes are refused and 15728639
    // pass. The text file fails by its kind.
    await upload(page, file('太大.png', 15 * megabyte), file('刚好.png', 15 * megabyte - 1), file('说明.txt', 9))
    await expect(notice(page, '上传大小不能超过15MB')).toBeVisible()
    await expect(notice(page, '文件格式错误')).toBeVisible()
    await expect(files(page).first()).toHaveAccessibleName('刚好.png')
    // A single request for an upload: the two wrong files were stopped in the page, before the
    // back end was asked.
    expect(asked()).toBe(1)

    await idle(page)
    // The first Escape closes the upload window, the second the library beneath it.
    await page.keyboard.press('Escape')
    await page.keyboard.press('Escape')
    await expect(library(page)).toBeHidden()
    await openLibrary(page, '音频')
    await expect(files(page)).toHaveCount(2)
    // Browsers may not know the type of a `.caf` file and leave it empty, so it has to be accepted
    // by its extension.
    await upload(page, { name: '来单.caf', mimeType: '', buffer: pixel })
    await expect(files(page).first()).toHaveAccessibleName('来单.caf')
  })
})

test('a chosen file goes to the field that asked for it', async ({ open }) => {
  const page = await open('/demo/components/#/forms')
  const [image, film] = [fileField(page, '请选择/上传文件').first(), fileField(page, '请选择视频')]
  // The picture field opens the library first and is given up. Had the library kept that field as
  // its target, the film chosen next would land there.
  await pressChoose(image)
  await expect(files(page)).toHaveCount(18)
  await idle(page)
  await page.keyboard.press('Escape')
  await expect(library(page)).toBeHidden()

  await pressChoose(film)
  await expect(files(page)).toHaveCount(1)
  await files(page).press('Enter')
  await library(page).getByRole('button', { name: '确认' }).click()
  await expect(library(page)).toBeHidden()
  await expect(film.getByRole('textbox')).toHaveValue('assets/ui/login.mp4')
  // The value the picture field had before is untouched.
  await expect(image.getByRole('textbox')).toHaveValue('demo/shop-01.webp')
})

test('the library leaves with its screen, and so does its upload window', async ({ open }) => {
  const page = await open('/business/config/index/baseConfig?mid=1', { as: 'merchant' })
  await pressChoose(page.locator('.el-form-item', { hasText: '店铺招牌' }))
  await library(page).getByRole('button', { name: '上传文件' }).click()
  await expect(page.getByRole('dialog', { name: '上传文件' })).toBeVisible()
  // The change of screen happens with both windows open. Neither may stay behind, as it would
  // cover the next screen and belong to a field that is gone.
  await goTo(page, '/business/goods/types/list?mid=1')
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('folders: a new one takes files, names are searched in one or in all', async ({ open, demo }) => {
  const page = await open('/demo/components/#/files')
  await openLibrary(page)
  await library(page).getByRole('button', { name: '新建文件夹' }).click()
  const drawer = page.getByRole('dialog', { name: '新建文件夹' })
  await expect(drawer.getByRole('button', { name: '确认' })).toBeDisabled()
  await drawer.getByRole('textbox').fill('菜单')
  // Refuses the first attempt with a message of its own. The drawer stays open with the name in
  // it, so Enter is enough to try again.
  demo.platform.troubles.push({ path: 'file/fileGroup', times: 1, code: 50000, msg: '文件夹太多' })
  await drawer.getByRole('button', { name: '确认' }).click()
  await expect(notice(page, '文件夹太多')).toBeVisible()
  await drawer.getByRole('textbox').press('Enter')
  await expect(notice(page, '新建文件夹成功')).toBeVisible()
  await expect(drawer).toBeHidden()

  const folder = library(page).getByRole('navigation').getByRole('button', { name: '菜单' })
  await folder.click()
  await expect(library(page).getByText('这里还没有文件')).toBeVisible()
  const search = library(page).getByRole('textbox', { name: '请输入文件名' })
  await search.fill('门头12')
  await search.press('Enter')
  // The search covers the open folder, which is new and empty. The same name is found once the
  // scope is switched to 全局 and Enter is pressed again.
  await expect(library(page).getByText('没有找到这个名称的文件')).toBeVisible()
  await library(page).getByRole('combobox', { name: '搜索类型' }).press('Enter')
  await page.getByRole('option', { name: '全局' }).click()
  await search.press('Enter')
  await expect(files(page)).toHaveAccessibleName('商户门头12.webp')
})

test('the next file is looked for where the last one was found, without its name', async ({ open, demo }) => {
  const { fileGroups } = demo.platform.records
  // Twelve folders copied from an existing one make the list long; seeing the last, 季度11, shows
  // that it was loaded to its end.
  for (let index = 0; index < 12; index++)
    fileGroups.add({ ...fileGroups.rows[0]!, id: 0, types: 2, title: `季度${index}` })
  const page = await open('/demo/components/#/files')
  await openLibrary(page)
  const folder = (name: string) =>
    library(page).getByRole('navigation', { name: '文件夹' }).getByText(name, { exact: true })
  await expect(folder('季度11')).toBeVisible()
  // The second folder of this type is taken, so that coming back to it cannot be confused with
  // simply opening the first.
  const title = fileGroups.rows.filter(({ types }) => types === 2)[1]!.title
  await folder(title).click()
  const search = library(page).getByPlaceholder('请输入文件名')
  await search.fill('没有的名称')
  await search.press('Enter')
  await expect(library(page).getByText('没有找到这个名称的文件')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(library(page)).toBeHidden()

  await openLibrary(page)
  await expect(files(page).first()).toBeVisible()
  // The name is forgotten on closing and the folder is kept. Had the name stayed, the library
  // would open on an empty result.
  await expect(search).toHaveValue('')
  await expect(library(page).locator('nav [aria-current]')).toHaveText(title)
})

test('the drawer stays while it loads, and reads again what it could not read', async ({ open }) => {
  const page = await open('/demo/components/#/files')
  let refuse = () => {}
  // Keeps the request pending until `refuse` is called. The executor of a promise runs at once, so
  // `refuse` is already the real one when the route needs it.
  const held = new Promise<void>((resolve) => {
    refuse = resolve
  })
  await page.route('**/file/fileGroupList?*', (route) => held.then(() => route.fulfill({ status: 502 })), { times: 1 })
  await openLibrary(page)
  // Pressed while the folders are still awaited; the failure seen next proves that the drawer did
  // not close.
  await page.keyboard.press('Escape')
  refuse()
  await expect(library(page).getByText('文件加载失败')).toBeVisible()
  await library(page).getByRole('button', { name: '重新加载' }).click()
  await expect(files(page)).toHaveCount(18)
  await idle(page)
  await page.keyboard.press('Escape')
  await expect(library(page)).toBeHidden()
})

test('the side panel shows the help centre of whoever looks, and fills a phone', async ({ open, demo }) => {
  // With the messaging module the panel opens on the assistant.
  demo.platform.troubles.push({ path: 'mod/modList', times: 9, data: { code: 20000, data: { items: [] } } })
  const page = await open('/demo/components/?as=merchant#/files/ScreenCompanion')
  await page.getByRole('button', { name: '打开或关闭' }).click()
  const panel = page.getByRole('complementary', { name: '帮助中心' })
  await expect(panel.frameLocator('iframe').getByText('怎样接单与出餐')).toBeVisible()
  await expect(panel.getByRole('button', { name: '反馈问题' })).toHaveCount(0)
  await page.setViewportSize({ width: 390, height: 800 })
  // The width is polled, as the panel may take a moment to follow the new window size. Equal to
  // the window's 390, it fills the screen.
  await expect.poll(async () => (await panel.boundingBox())?.width).toBe(390)
  await panel.getByRole('button', { name: '关闭' }).click()
  await expect(panel).toBeHidden()
})
