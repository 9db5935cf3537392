import type { Page } from '@playwright/test'
import { expect, test as base } from '../fixtures'
import type { Demo } from '../signIn'

export const paymentCode = '134567890123456789'

/** The cashier as its clerk sees it, and the first shop's records behind it. */
export function counterOf(page: Page, { platform: { records } }: Demo) {
  const cart = page.getByRole('region', { name: '购物车' })
  const dialog = (name: string) => page.getByRole('dialog', { name, exact: true })
  const pay = dialog('结算')
  /** The cashier ignores presses while it works, which may outlast the notice or the dialog of what it did. */
  async function press(name: string | RegExp, scope = cart) {
    await expect(cart.getByRole('button', { name: /^取单/ })).toBeEnabled()
    await scope.getByRole('button', { name, exact: true }).click()
  }
  const touch = (title: string) =>
    page.getByRole('region', { name: '商品', exact: true }).getByRole('button', { name: title }).click()
  const lines = cart.getByRole('list', { name: '未下单商品' }).getByRole('listitem')
  return {
    page,
    records,
    cart,
    lines,
    dialog,
    pay,
    press,
    touch,
    ordered: cart.getByRole('region', { name: '已下单商品' }),
    total: cart.getByRole('status', { name: '合计' }),
    due: pay.getByRole('status', { name: '应收' }),
    tool: (name: string) => press(name, page.getByRole('toolbar', { name: '收银工具' })),
    /** The last one: the one before it may still be leaving. */
    notice: (text: string) => expect(page.getByRole('alert').filter({ hasText: text }).last()).toBeVisible(),
    lastOrder: () => records.orders.rows.at(-1)!,
    async add(...titles: string[]) {
      for (const title of titles) {
        await touch(title)
        await expect(lines.filter({ hasText: title })).toBeVisible()
      }
    },
  }
}

export const tableWhere = (
  { platform }: Demo,
  holds: (table: (typeof platform.records.diningTables.rows)[number]) => unknown,
) => platform.records.diningTables.rows.find((table) => table.merchant_id === 1 && table.status === 1 && holds(table))!

export const test = base.extend<{
  openCashier: (
    tableId?: number,
    saved?: Record<string, object>,
    orderId?: number | 'new',
  ) => Promise<ReturnType<typeof counterOf>>
}>({
  openCashier: async ({ open, page, demo }, use) =>
    use(async (tableId = 0, saved = {}, orderId = 0) => {
      const connected = page.waitForEvent('console', (message) => message.text() === '[ws] connect')
      await open(`/business/store/cashier/order/${tableId}?mid=1&order_id=${orderId}`, {
        as: 'merchant',
        saved: {
          ...saved,
          merchant: { merchantId: 1, lodopBaseURL: 'localhost:9', lodopStatus: false, ...saved.merchant },
        },
      })
      await connected
      await expect(page.getByRole('button', { name: '溏心卤蛋' }).first()).toBeVisible()
      return counterOf(page, demo)
    }),
})
export { expect }
