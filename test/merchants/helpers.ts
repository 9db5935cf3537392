/*
 * Two clicks shared by the tests: `tick` toggles a row's checkbox, `turn` a switch.
 */
import type { Page } from '@playwright/test'
import { row } from '../page'

export const tick = (page: Page, text: string) => row(page, text).locator('.el-checkbox').click()
export const turn = (page: Page, name: string) => page.getByRole('switch', { name }).locator('..').click()
