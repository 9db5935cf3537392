import type { Server } from 'node:http'
import { withDevices } from './devices/lines'
import { startPrintService } from './printing/service'
import { startDemo } from './server'

const accounts = [
  ['admin', '/login', '平台'],
  ['agent', '/agentLogin', '代理，两个区域'],
  ['merchant', '/merchant', '商户，三家门店'],
  ['clerk', '/merchant', '店员，权限很少'],
] as const

/** The screens as they are in `src` now. */
async function followSources(http: Server) {
  const { createServer } = await import('vite')
  const { middlewares } = await createServer({
    plugins: [{ name: 'devices', transformIndexHtml: withDevices }],
    server: {
      middlewareMode: true,
      hmr: { server: http },
      watch: { ignored: ['**/{dist,dist-demo,release,test-results}/**'] },
    },
    appType: 'spa',
  })
  return middlewares
}

/** Shows the console and everything it talks to on one port; in development with hot reload. */
export async function serve(port: number, isDevelopment: boolean) {
  const demo = await startDemo({
    port,
    log: console.log,
    // An open window asks again before they are ready.
    screens: isDevelopment ? async (request, response) => (await screens)?.(request, response) : undefined,
  })
  const screens = isDevelopment ? followSources(demo.http) : undefined
  await screens
  // All that was entered lies in this process: a fault in a timer or a message must not end it.
  process.on('uncaughtException', (error) => console.error(error))
  console.log(`\n  Lumaro外卖  ${demo.origin}\n`)
  for (const [account, loginPage, who] of accounts)
    console.log(`  ${account.padEnd(10)}lumaro   ${demo.origin}/#${loginPage.padEnd(14)}${who}`)
  console.log(`\n  顾客和骑手  ${demo.origin}/demo/people    下单、送达、出示会员码、申请开店`)
  console.log(`  柜台设备    ${demo.origin}/demo/devices   电子秤、客显屏和钱箱`)
  await startPrintService().then(
    ({ origin }) => console.log(`  打印服务    ${origin}   看打印出来的小票和标签\n`),
    (error: { port?: number; message: string }) =>
      console.log(
        `\n  Nothing prints: ${error.port ? `port ${error.port} is in use` : error.message}. End the program that holds it and start again to print.\n`,
      ),
  )
}
