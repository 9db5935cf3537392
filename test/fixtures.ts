import { createHash } from 'node:crypto'
import { test as base, expect, type Page } from '@playwright/test'
import { startDemo } from '../demo/server'
import { persistedKey } from '../src/core/persistedKey'

type Demo = Awaited<ReturnType<typeof startDemo>>
export type AccountName = 'admin' | 'agent' | 'merchant' | 'clerk'

const sources = { admin: 'SYS', agent: 'AGENT', merchant: 'MERCHANT', clerk: 'MERCHANT' } as const

interface Fixtures {
  /** A platform of its own for each test: what one changes, no other sees. */
  demo: Demo
  /** Opens an address of the console, signed in as this account; `saved` is laid into the saved state. */
  open: (address: string, options?: { as?: AccountName; saved?: Record<string, object>; page?: Page }) => Promise<Page>
}

export const test = base.extend<Fixtures>({
  demo: async ({}, use) => {
    const demo = await startDemo()
    await use(demo)
    await demo.close()
  },
  open: async ({ demo, page }, use) => {
    const failures: string[] = []
    await use(async (address, { as, saved = {}, page: shown = page } = {}) => {
      shown.on('pageerror', (error) => failures.push(error.stack ?? error.message))
      const token = as && await signIn(demo, as)
      const state: Record<string, object> = { ...saved, admin: { ...saved.admin, ...(token && { token }) }, app: { ...(as && { source: sources[as] }), ...saved.app } }
      await shown.addInitScript(([key, text]) => {
        if (!localStorage.getItem(key!)) localStorage.setItem(key!, text!)
      }, [persistedKey, JSON.stringify(state)])
      await shown.goto(demo.origin + (address.startsWith('/demo/') ? address : `/#${address}`))
      return shown
    })
    expect(failures, 'errors in the page').toEqual([])
  },
})

export { expect }

export async function signIn(demo: Demo, account: AccountName): Promise<string> {
  const answer = await fetch(`${demo.origin}/sys/admin/login`, {
    method: 'POST', headers: { 'Content-Type': 'application/json', 'X-Source': sources[account] },
    body: JSON.stringify({ account, password: createHash('md5').update('lumaro').digest('hex') }),
  })
  return ((await answer.json()) as { data: { token: string } }).data.token
}
