/*
 * Follows one document from a chat with the assistant to a designed page, all in one browser page.
 * The assistant drafts and saves the text, the page designer then picks it from the knowledge base
 * by its title, and a reload shows that the link was stored. The steps depend on each other: each
 * starts from what the one before it left on the screen or in the demo's data.
 */
import { outwaitPreview, phone, properties } from '../designer/helpers'
import { expect, test } from '../fixtures'
import { chatPanel } from '../messaging/chatPanel'
import { button, menu } from '../page'
import { followMenu, enter } from './people'

/**
 * The test types neither this title nor the line below it. Both have to arrive in the editor
 * through the assistant's answer.
 */
const title = '雨天配送须知'
const lastLine = '预计超时请先联系顾客'

test("the assistant's draft becomes a document, which a designed page shows", async ({ open, page }) => {
  await outwaitPreview(page)
  await open('/dashboard', { as: 'admin' })
  const assistant = chatPanel(page)

  await test.step('the assistant opens the knowledge base, writes, and saves once it is allowed to', async () => {
    await button(page, '帮助与助手').click()
    await expect(assistant.log.getByText('试试对我说')).toBeVisible()
    await assistant.send('打开知识库')
    await expect(page).toHaveURL(/file\/article\/list/)
    await expect(assistant.log.getByText(/耗费 .+ Tokens/)).toBeVisible()
    await assistant.send('写一篇文章')
    await expect(page.getByPlaceholder('请输入文档标题')).toHaveValue(title)
    await expect(page.frameLocator('.article-detail iframe').first().locator('body')).toContainText(lastLine)
    // The draft is already in the editor at this point, but the message that it is saved is
    // expected only after this consent.
    await assistant.button('同意').click()
    await expect(assistant.log.getByText('文章已保存')).toBeVisible()
    await assistant.button('关闭').click()
    await expect(button(page, title)).toBeVisible()
  })

  await test.step('a new page gets it as its rich text', async () => {
    await menu(page, '主菜单').getByRole('link', { name: '工作台' }).click()
    await enter(page, '外卖')
    await followMenu(page, '模块菜单', 'APP')
    await button(page, '页面装修').click()
    await button(page, '添加页面').click()
    await button(page, '自定义页面').click()
    await button(page, '确 定').click()
    await expect(button(page, '保存')).toBeEnabled()
    await page.getByLabel('页面标题').fill('雨天提示')
    await page.getByRole('button', { name: /^富文本 \d+\// }).click()
    await button(properties(page).locator('.article-input'), '添加').click()
    const picker = page.getByRole('dialog', { name: '文档选择器' })
    await button(picker, title).click()
    // The picker must show the chosen document before the choice is confirmed.
    await expect(picker.getByPlaceholder('请输入文档标题')).toHaveValue(title)
    await button(picker, '选择').click()
    await expect(picker).toBeHidden()
    await expect(phone(page).frameLocator('iframe').getByText(lastLine)).toBeVisible()
    await button(page, '保存').click()
    // Saving puts the new page's id into the address, and the reload in the next step relies on it
    // to find the stored page.
    await expect(page).toHaveURL(/id=\d+/)
  })

  await test.step('the stored page still shows it', async () => {
    await page.reload()
    await expect(page.getByLabel('页面标题')).toHaveValue('雨天提示')
    await expect(phone(page).frameLocator('iframe').getByText(lastLine)).toBeVisible()
  })
})
