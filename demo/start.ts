import type { IncomingMessage, ServerResponse } from 'node:http'
import { startDemo } from './server'

const accounts = [['admin', '平台'], ['agent', '代理，两个区域'], ['merchant', '商户，三家门店'], ['clerk', '店员，权限很少']] as const

/** Shows the console and everything it talks to on one port; in development with hot reload. */
export async function serve(port: number, isDevelopment: boolean) {
  let screens: ((request: IncomingMessage, response: ServerResponse) => void) | undefined
  const demo = await startDemo({ port, log: console.log, screens: isDevelopment ? (request, response) => screens?.(request, response) : undefined })
  if (isDevelopment) {
    const { createServer } = await import('vite')
    const vite = await createServer({ server: { middlewareMode: true, hmr: { server: demo.http } }, appType: 'spa' })
    screens = vite.middlewares
  }
  console.log(`\n  Lumaro外卖  ${demo.origin}\n`)
  for (const [account, who] of accounts) console.log(`  ${account.padEnd(10)}lumaro   ${who}`)
  console.log()
}
