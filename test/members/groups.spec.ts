/*
 * Takes member groups through adding, editing, cancelling, a failed save and deletion, and then
 * tests the drawer against double clicks and against closing during a save. The first test is one
 * continuous story, in which the group added at the start is the one deleted at the end. The
 * drawer tests run with animations switched on and control how long the answer takes.
 */
import { expect, test } from '../fixtures'
import { row } from '../page'
import { answerSpeeds, expectOneAction } from '../twoClicks'

test('a group is added, edited, left alone and deleted', async ({ open, demo }) => {
  const page = await open('/member/group', { as: 'admin' })
  await page.getByRole('button', { name: '添加' }).click()
  await page.getByRole('dialog', { name: '添加' }).getByLabel('名称').fill('夜宵党')
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('添加成功')).toBeVisible()
  await expect(row(page, '夜宵党')).toContainText(/^[1-9]/)

  await row(page, '学生').getByRole('button', { name: '学生' }).click()
  // A locator is resolved anew at each use, so this one also serves when the drawer is opened a
  // second time.
  const name = page.getByRole('dialog', { name: '编辑' }).getByLabel('名称')
  await name.fill('大学生')
  await page.getByRole('button', { name: '取消' }).click()
  // Without exact the check would prove nothing, since 大学生 contains 学生 and would match as well.
  await expect(row(page, '学生').getByRole('button', { name: '学生', exact: true })).toBeVisible()

  await row(page, '学生').getByRole('button', { name: '编辑' }).click()
  // The cancelled draft must be gone: the drawer starts again from the stored name.
  await expect(name).toHaveValue('学生')
  await name.fill('大学生')
  // Fails one request only. The drawer has to stay open with the typed name, so that the second
  // click on 确认 can succeed without typing it again.
  demo.platform.troubles.push({ path: 'member/group', times: 1, code: 50000, msg: '稍后再试' })
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('稍后再试')).toBeVisible()
  await expect(name).toHaveValue('大学生')
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('操作成功')).toBeVisible()
  await expect(row(page, '大学生')).toBeVisible()

  await row(page, '夜宵党').getByRole('button', { name: '删除' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('删除成功')).toBeVisible()
  await expect(row(page, '夜宵党')).toHaveCount(0)
})

test.describe('the edit drawer', () => {
  // The button stays under the pointer while the drawer slides away.
  test.use({ contextOptions: { reducedMotion: 'no-preference' } })

  for (const speed of answerSpeeds) {
    test(`adds one record for two clicks and a ${speed} answer, and another when reopened`, async ({ open, demo }) => {
      const page = await open('/member/group', { as: 'admin' })
      const drawer = page.getByRole('dialog', { name: '添加' })
      // The second round shows that the protection against a repeated click ends with the save,
      // and that a reopened drawer is empty.
      for (const title of ['夜宵党', '早餐党']) {
        await page.getByRole('button', { name: '添加' }).click()
        await expect(drawer.getByLabel('名称')).toHaveValue('')
        await drawer.getByLabel('名称').fill(title)
        await expectOneAction(demo, drawer.getByRole('button', { name: '确认' }), ['member/group'], speed)
        await expect(drawer).toBeHidden()
        await expect(row(page, title)).toHaveCount(1)
      }
    })
  }

  test('cannot be closed and reopened while it saves', async ({ open }) => {
    const page = await open('/member/group', { as: 'admin' })
    const drawer = page.getByRole('dialog', { name: '添加' })
    // The promise runs its executor at once, so answer already holds the real resolve when the
    // test calls it.
    let answer = () => {}
    const answered = new Promise<void>((resolve) => (answer = resolve))
    // Holds back the save until answer() is called. It is set after open() because the pattern
    // fits any address ending in /member/group, including one needed for loading the page.
    await page.route('**/member/group', (route) => answered.then(() => route.continue()))
    await page.getByRole('button', { name: '添加' }).click()
    await drawer.getByLabel('名称').fill('夜宵党')
    await drawer.getByRole('button', { name: '确认' }).click()
    await expect(drawer.getByRole('button', { name: '取消' })).toBeDisabled()
    // With the cancel button disabled, a click beside the drawer and the Escape key are the
    // remaining ways to close it, and both must do nothing.
    await page.mouse.click(20, 400)
    await page.keyboard.press('Escape')
    await expect(page.getByRole('dialog')).toHaveCount(1)
    await expect(drawer.getByLabel('名称')).toHaveValue('夜宵党')
    // Once the request is let through, the drawer closes by itself, and the single row shows that
    // the attempts to close it sent nothing twice.
    answer()
    await expect(drawer).toBeHidden()
    await expect(row(page, '夜宵党')).toHaveCount(1)
  })
})
