/*
 * Logs a demo account in over HTTP and returns its token with the source it was sent under, so
 * that a caller can act as that account without filling in a form.
 */
import { createHash } from 'node:crypto'
import type { startDemo } from '../demo/server'

export type Demo = Awaited<ReturnType<typeof startDemo>>
export type AccountName = 'admin' | 'agent' | 'merchant' | 'clerk'

/**
 * A clerk goes in under the same source as a merchant, so the source doesn't tell the two apart.
 */
const sources = { admin: 'SYS', agent: 'AGENT', merchant: 'MERCHANT', clerk: 'MERCHANT' } as const

/** Signs in as the login page does. */
export async function signIn(demo: Demo, account: AccountName) {
  const source = sources[account]
  const answer = await fetch(`${demo.origin}/sys/admin/login`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', 'X-Source': source },
    body: JSON.stringify({ account, password: createHash('md5').update('lumaro').digest('hex') }),
  })
  return { source, token: ((await answer.json()) as { data: { token: string } }).data.token }
}
