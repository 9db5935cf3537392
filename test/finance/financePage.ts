import type { Locator, Page } from '@playwright/test'
import ExcelJS from 'exceljs'
import { button } from '../page'

export const inShop = { as: 'merchant', saved: { merchant: { merchantId: 1 } } } as const
export const bodyRows = (scope: Page | Locator) => scope.locator('.el-table__body tr')

/** The file that a button saves: its name, its first sheet, and the cells of a row. */
export async function exported(page: Page, name: string) {
  const [download] = await Promise.all([page.waitForEvent('download'), button(page, name).click()])
  const workbook = new ExcelJS.Workbook()
  await workbook.xlsx.readFile(await download.path())
  const sheet = workbook.worksheets[0]!
  const cells = (row: number) => (sheet.getRow(row).values as unknown[]).slice(1)
  return { name: download.suggestedFilename(), sheet, cells }
}
