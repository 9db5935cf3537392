import type { Server as HttpServer } from 'node:http'
import { Server } from 'socket.io'
import { eventHandlers, messageHandlers } from './messages'
import type { Platform } from './platform'

type Acknowledge = (answer: { code: number; data?: unknown; msg: string }) => void

const namespaces = ['merchant', 'platform']

export function attachRealtime(http: HttpServer, platform: Platform) {
  let downUntil = 0
  const io = new Server(http, {
    path: '/ws',
    cors: { origin: true, credentials: true },
    destroyUpgrade: false,
    allowRequest(request, decide) {
      // The counter's devices, which send no token, share the server but not the trouble.
      if (Date.now() < downUntil && request.headers['x-token']) request.socket.destroy()
      else decide(null, true)
    },
  })
  platform.cut = (seconds) => {
    downUntil = Date.now() + seconds * 1000
    for (const namespace of namespaces) for (const { conn } of io.of(namespace).sockets.values()) conn.close(true)
  }
  for (const namespace of namespaces) {
    io.of(namespace)
      .use((socket, next) => {
        const headers = socket.handshake.headers
        const account = platform.accountOf(headers['x-token'] as string)
        if (!account) return next(new Error('登录状态已失效'))
        socket.data = {
          account,
          merchantId: Number(headers['merchant-id']) || 0,
          areaId: Number(headers['x-area']) || 0,
        }
        next()
      })
      .on('connection', (socket) => {
        socket.on('msg', async (frame: { types: string | number; data: unknown }, acknowledge?: Acknowledge) => {
          const handler = messageHandlers[String(frame?.types)]
          const trouble = platform.takeTrouble(`msg/${frame?.types}`, false)
          if (trouble?.delay) await new Promise((resolve) => setTimeout(resolve, trouble.delay).unref())
          if (!handler) acknowledge?.({ code: 40000, msg: '未知消息类型' })
          else if (trouble?.code)
            acknowledge?.({ code: trouble.code, msg: trouble.msg ?? '演示平台按要求拒绝了这条消息' })
          else if (trouble?.empty) acknowledge?.({ code: 20000, msg: 'ok' })
          else if (!trouble?.drop)
            acknowledge?.({ code: 20000, data: handler(platform, frame.data, socket) ?? {}, msg: 'ok' })
        })
        for (const [event, handler] of Object.entries(eventHandlers)) {
          socket.on(event, (...args: unknown[]) =>
            (args.at(-1) as Acknowledge | undefined)?.({ code: 20000, data: handler(platform), msg: 'ok' }),
          )
        }
      })
  }
  platform.push = ({ event, payload, merchantId, areaId, to }) => {
    for (const namespace of namespaces) {
      for (const socket of io.of(namespace).sockets.values()) {
        if (merchantId && namespace === 'merchant' && socket.data.merchantId !== merchantId) continue
        if (areaId && socket.data.areaId && socket.data.areaId !== areaId) continue
        if (!to || to(socket.data)) socket.emit(event, payload)
      }
    }
  }
  return io
}
