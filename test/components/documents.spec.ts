/*
 * Drives the document picker, the document field and the document reader in a real browser, on the
 * component demo pages. The tests share the demo's state: they change stored articles before a
 * page reads them, or queue entries in `troubles` that make a path fail or answer differently. The
 * first four follow a document from the picker into its field, with failed reads on the way. The
 * last two put hostile HTML into article 4, open the reader and measure what is left of it in the
 * DOM.
 */
import { expect, test } from '../fixtures'

const address = '/demo/components/#/documents/ArticleInput'

test('a document is picked from its folder, opened for editing and taken out again', async ({ open, context }) => {
  const page = await open(address)
  const field = page.getByRole('region', { name: 'ArticleInput 未选择' })
  await field.getByRole('button', { name: '添加' }).click()
  const drawer = page.getByRole('dialog', { name: '文档选择器' })
  const base = drawer.getByRole('navigation', { name: '知识库' })
  // Nothing is chosen in the field yet, but the picker already has a document open, so its title
  // can be compared again further down.
  await expect(base.getByRole('button', { name: 'Lumaro外卖用户服务协议', exact: true })).toHaveAttribute(
    'aria-current',
    'true',
  )

  await base.getByRole('button', { name: '展开骑手手册' }).click()
  await expect(base.getByRole('button', { name: '取餐与送达规范', exact: true })).toBeVisible()
  // Expanding one folder brings up its own documents alone; 隐私政策 lies elsewhere and turns up
  // through the search below. The title field still holds the first document, so expanding does
  // not change what is open.
  await expect(base.getByRole('button', { name: '隐私政策', exact: true })).toHaveCount(0)
  await expect(drawer.getByPlaceholder('请输入文档标题')).toHaveValue('Lumaro外卖用户服务协议')

  await base.getByRole('textbox', { name: '搜索文档' }).fill('隐私')
  // The search drops the loaded folder that has no match, while two folders whose documents are
  // not loaded yet stay and say so.
  await expect(base.getByText('展开后加载文档')).toHaveCount(2)
  await expect(base.getByRole('button', { name: '骑手手册', exact: true })).toHaveCount(0)
  await base.getByRole('button', { name: '隐私政策', exact: true }).click()
  await drawer.getByRole('button', { name: '选择', exact: true }).click()
  await expect(drawer).toBeHidden()

  const card = field.getByRole('listitem', { name: '隐私政策' })
  // The wait starts before the click and is awaited after it; started later, it could miss a tab
  // that opens at once.
  const opened = context.waitForEvent('page')
  await card.hover()
  await card.getByRole('button', { name: '编辑' }).click()
  expect((await opened).url()).toMatch(/#\/article\/edit\/2\?noGoBack=true$/)
  await card.press('Delete')
  // The newest event stands first in the list. Taking the document out reports the id 0, not an
  // empty value.
  await expect(field.getByRole('list', { name: '事件' }).getByRole('listitem').first()).toHaveText('update 0')
  await expect(field.getByRole('button', { name: '添加' })).toBeVisible()
})

test('a new folder is opened at once; without any the picker says so', async ({ open, demo }) => {
  const page = await open(address)
  await page.getByRole('region', { name: 'ArticleInput 未选择' }).getByRole('button', { name: '添加' }).click()
  const drawer = page.getByRole('dialog', { name: '文档选择器' })
  await drawer.getByRole('button', { name: '新建文件夹' }).click()
  const form = page.getByRole('dialog', { name: '新建文件夹' })
  await form.getByRole('textbox', { name: '文件夹名' }).fill('合作协议')
  await form.getByRole('button', { name: '确认' }).click()
  await expect(drawer.getByRole('button', { name: '合作协议', exact: true })).toHaveAttribute('aria-current', 'true')
  await expect(drawer.getByText('当前文件夹暂无文档')).toBeVisible()
  await expect(drawer.getByRole('button', { name: '选择', exact: true })).toBeDisabled()

  await drawer.getByRole('button', { name: '关闭此对话框' }).click()
  // One refused read, used up by the next opening of the picker. The drawer was closed first
  // because opening it again is what asks for the folders.
  demo.platform.troubles.push({ path: 'file/articleGroupList', times: 1, status: 502 })
  await page.getByRole('region', { name: 'ArticleInput 未选择' }).getByRole('button', { name: '添加' }).click()
  await expect(drawer.getByText('文档加载失败')).toBeVisible()
  // This time the read succeeds with an empty list, which has to be told apart from the failure
  // just shown.
  demo.platform.troubles.push({ path: 'file/articleGroupList', times: 1, data: { code: 20000, data: { items: [] } } })
  await drawer.getByRole('button', { name: '重新加载' }).click()
  await expect(drawer.getByText('暂无文件夹')).toBeVisible()
})

test('a field whose document could not be read keeps its id and reads again', async ({ open, demo }) => {
  // With `Infinity` the entry is never used up, so reads fail until the list is emptied below.
  demo.platform.troubles.push({ path: 'file/article', times: Infinity, status: 500 })
  const field = (await open(address)).getByRole('region', { name: 'ArticleInput', exact: true })
  const again = field.getByRole('button', { name: '重新加载' })
  await expect(again).toBeVisible()
  demo.platform.troubles.length = 0
  await again.click()
  await expect(field.getByRole('listitem', { name: 'Lumaro外卖用户服务协议' })).toBeVisible()
  // An array of one text also demands exactly one event. There is no `update`, so the failed read
  // did not overwrite the id the field holds.
  await expect(field.getByRole('list', { name: '事件' }).getByRole('listitem')).toHaveText(['article 1'])
})

test("another id never shows the last document's card, not even when its read fails", async ({ open, demo }) => {
  const page = await open(address)
  const field = page.getByRole('region', { name: 'ArticleInput 换一份记录' })
  const title = (id: number) => field.getByText(demo.platform.records.articles.get(id).title)
  await expect(title(1)).toBeVisible()
  // Only the read of the next document is broken; the retry below gets through. In between, the
  // field has a new id and nothing to show for it, which is when the old card could linger.
  await page.route('**/file/article?*', (route) => route.abort(), { times: 1 })
  await field.getByRole('button', { name: '下一份' }).click()
  await expect(title(1)).toHaveCount(0)
  await field.getByRole('button', { name: '重新加载' }).click()
  await expect(title(2)).toBeVisible()
})

test('a document can neither restyle the console, ask for a password nor replace the tab', async ({ open, demo }) => {
  // The record is changed before the page opens, since the reader shows what it reads then. The
  // style rule would blank the whole page, and `_self` would load the link in the console's own
  // tab.
  demo.platform.records.articles.get(4).content =
    '<p style="position:fixed;color:red">正文<a href="https://example.com" target="_self">链接</a></p><style>body{display:none}</style><form><input type="password"><textarea></textarea><select></select><button>登录</button></form>'
  const page = await open('/demo/components/#/documents/ArticleReader')
  const text = page.locator('.article-reader-text')
  await expect(text.getByRole('link')).toHaveAttribute('target', '_blank')
  await expect(text.getByRole('link')).toHaveAttribute('rel', /noopener/)
  // Of the same style attribute the position is dropped and the colour kept, so styles are
  // filtered one by one and not thrown away as a whole.
  await expect(text.locator('p')).toHaveCSS('position', 'static')
  await expect(text.locator('p')).toHaveCSS('color', 'rgb(255, 0, 0)')
  await expect(text.locator('style, form, input, textarea, select, button')).toHaveCount(0)
})

test('a document shows nothing outside its own box and names nothing in the page', async ({ open, demo }) => {
  const covering = 'background:red;width:3000px;height:3000px'
  // Browsers expose an element's id, and an image's name, as a property of `window`. A document
  // with such an anchor could thus pass for a global that the console looks for.
  const globals = ['electronAPI', 'tinymce', 'AMap', 'CLODOP']
  // One way out of the box per line: a class the console styles itself, absolute, relative and
  // sticky positions, a transform, negative margins, a popover, and a label that points at a
  // control outside.
  demo.platform.records.articles.get(4).content = [
    '<div class="el-overlay screen">登录已过期</div>',
    `<div style="position:absolute;inset:-900px;${covering}">盖住</div>`,
    `<div style="position:relative;top:-900px;left:-900px;${covering}">盖住</div>`,
    `<div style="position:sticky;top:0;z-index:9999;${covering}">盖住</div>`,
    `<div style="transform:translate(-900px,-900px) scale(9);${covering}">盖住</div>`,
    `<div style="margin:-900px;${covering}">盖住</div>`,
    '<div popover="manual">盖住</div>',
    '<label for="pay">继续阅读</label>',
    ...globals.map((name) => `<a id="${name}" href="https://example.com">x</a><img name="${name}" alt="">`),
  ].join('')
  const page = await open('/demo/components/#/documents/ArticleReader')
  // `page.evaluate` does not wait for content, so the text has to be there before anything is
  // measured.
  await page.locator('.article-reader-text').getByText('登录已过期').waitFor()
  const escaped = await page.evaluate(() => {
    const text = document.querySelector('.article-reader-text')!
    const box = text.getBoundingClientRect()
    const isOutside = ([x, y]: number[]) => x! < box.left || x! > box.right || y! < box.top || y! > box.bottom
    // A grid of 400 points over the window, 20 to a row. In a window of 1280 by 720, point 21 has
    // x = 1 * 64 = 64 and y = 1.05 * 36 = 37.8; y is not rounded down, so rows slope slightly.
    const points = Array.from({ length: 400 }, (_, at) => [
      (at % 20) * (innerWidth / 20),
      (at / 20) * (innerHeight / 20),
    ])
    // Points inside the box do not count, as the document may fill it. `elementsFromPoint` also
    // returns what lies underneath, so a part that sticks out behind something else is found too.
    return points
      .filter(isOutside)
      .flatMap(([x, y]) => document.elementsFromPoint(x!, y!))
      .filter((element) => text.contains(element)).length
  })
  expect(escaped).toBe(0)
  const isPressed = await page.getByText('继续阅读').evaluate((label: HTMLElement) => {
    // The button gets the id the label named. Had `for` survived, the click on the label would
    // press it; it is removed again before the result is returned.
    const button = document.body.appendChild(Object.assign(document.createElement('button'), { id: 'pay' }))
    let pressed = false
    button.onclick = () => (pressed = true)
    label.click()
    button.remove()
    return pressed
  })
  expect(isPressed).toBe(false)
  // The names go in as an argument, because the function runs in the browser and cannot see the
  // test's variables.
  expect(await page.evaluate((names) => names.filter((name) => name in window), globals)).toEqual([])
  await expect(page.locator('.article-reader-text [class]')).toHaveCount(0)
})
