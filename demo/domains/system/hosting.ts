import type { ServerContainer, ServerImage } from '@/api/SystemCliApi'
import { OperationLevel } from '@/api/codes/system'
import { now, number, Refusal, text, type Call, type Fields } from '../../kit'
import { eventHandlers } from '../../messages'
import type { Platform } from '../../platform'
import { logOperation } from './accounts'
import type { Proxied } from './proxy'

// The installation's servers, and the update that replaces their services one by one.

export const newest = '3.7.0'
const day = 86400
const stored = (platform: Platform, key: string): Fields => platform.settings.get(key) ?? {}
const store = (platform: Platform, key: string, fields: Fields) =>
  void platform.settings.set(key, { ...stored(platform, key), ...fields })

const services = ['api', 'supervisor', 'member', 'merchant', 'delivery', 'order', 'notificator', 'takeout']

eventHandlers.service = (platform) => {
  const started = number(stored(platform, 'installation').updateStarted)
  const seconds = started ? (Date.now() - started) / 1000 : 0
  return services.map((name, index) => {
    const stopsAt = 2 + index * 0.7
    const current = stored(platform, 'restarted')[`c-${name}`] ? 'restarted' : 'old'
    const node = seconds < stopsAt ? current : seconds < stopsAt + 1.5 ? '' : 'new'
    return { name: `cn.zuzazi.${index ? 'srv.' : ''}${name}`, nodes: node ? [{ id: `${name}-${node}` }] : [] }
  })
}

const statuses: Record<string, string> = {
  running: 'Up 12 days',
  updated: 'Restarting',
  exited: 'Exited (0) 2 hours ago',
}
const container = (name: string, State = 'running'): ServerContainer => ({
  Id: `c-${name}`,
  Image: `lumaro/${name}:3.6.2`,
  ImageID: `i-${name}`,
  State,
  Status: statuses[State]!,
  Created: now() - 12 * day,
})
const cloudId = 2
const containersOf = (platform: Platform, id: number) =>
  (id === cloudId
    ? [container('mini-gateway'), container('mini-web')]
    : [...services.map((name) => container(name)), container('h5', 'updated'), container('migration', 'exited')]
  ).map((one) =>
    stored(platform, 'restarted')[one.Id] ? { ...one, State: 'running', Status: 'Up Less than a minute' } : one,
  )

const unusedImages = [
  { Id: 'i-old-api', RepoTags: ['lumaro/api:3.5.9'], Size: 85_000_000 },
  { Id: 'i-old-order', RepoTags: ['lumaro/order:3.5.9', 'lumaro/order:stable'], Size: 91_400_000 },
  { Id: 'i-dangling', Size: 12_600_000 },
]
const imagesOf = (platform: Platform, id: number): ServerImage[] =>
  [
    ...containersOf(platform, id).map(({ Image, ImageID }) => ({ Id: ImageID, RepoTags: [Image], Size: 86_000_000 })),
    ...(id === cloudId ? [] : unusedImages),
  ].filter(({ Id }) => !stored(platform, 'removedImages')[Id])

function assetOf(platform: Platform, id: number) {
  const containers = containersOf(platform, id)
  const engine =
    id === cloudId
      ? { OperatingSystem: 'Alipay Cloud Run', ServerVersion: '支付宝云', MemTotal: 0 }
      : { OperatingSystem: 'Debian GNU/Linux 12', ServerVersion: '27.3.1', NCPU: 8, MemTotal: 16_600_000_000 }
  return {
    id,
    ip: id === cloudId ? '2021004100000001 env-qinghe' : '10.20.0.11',
    health: true,
    docker: {
      ...engine,
      Architecture: 'x86_64',
      Containers: containers.length,
      ContainersRunning: containers.filter(({ State }) => State === 'running').length,
      Images: imagesOf(platform, id).length,
    },
  }
}

const painted = (codes: string, words: string) => `\x1b[${codes}m${words}\x1b[0m`
function logLine(name: string, index: number) {
  const time = new Date((now() - (30 - index) * 47) * 1000).toISOString().slice(0, 19).replace('T', ' ')
  if (index % 11 === 5) return `${time} \x1b[33m[WARN] ${name}: slow query, 412ms <orders.created_at>`
  if (index % 13 === 8) return `${time} ${painted('31', '[ERROR]')} ${name}: upstream timed out`
  const status = index % 9 === 4 ? painted('90;43', ' 404 ') : painted('97;42', ' 200 ')
  const method = index % 4 ? painted('97;44', ' GET  ') : painted('97;46', ' POST ')
  return `[GIN] ${time} |${status}| ${8 + ((index * 7) % 40)}ms |${method} "/${name}/list"`
}

export const isUpToDate = ({ platform }: Call) => !!stored(platform, 'installation').updateStarted

export const hosting: Proxied = {
  'GET /app/userAssetsList': ({ platform }) => ({ list: [1, cloudId].map((id) => assetOf(platform, id)) }),
  'GET /app/userAssets': ({ platform, input }) => {
    const id = number(input.id)
    return { assets: assetOf(platform, id), containers: containersOf(platform, id), images: imagesOf(platform, id) }
  },
  'GET /app/statusContainer': ({ input }) => {
    const load = text(input.container_id).length
    return {
      cpu_stats: { online_cpus: 8, system_cpu_usage: 1e12, cpu_usage: { total_usage: load * 2e10 } },
      memory_stats: { usage: load * 96_000_000, limit: 2_147_483_648 },
      networks: { eth0: { tx_bytes: load * 91_000_000, rx_bytes: load * 64_000_000 } },
    }
  },
  'GET /app/logsContainer': ({ input }) => ({
    logs: Array.from({ length: 30 }, (_, index) => logLine(text(input.container_id).slice(2), index)).join('\n'),
  }),
  'POST /app/restartContainer': (call) => {
    store(call.platform, 'restarted', { [text(call.input.container_id)]: true })
    logOperation(call, `重启服务 ${text(call.input.container_id)}`, OperationLevel.warning)
  },
  'DELETE /app/image': ({ platform, input }) => {
    if (!unusedImages.some(({ Id }) => Id === input.image_id)) throw new Refusal('镜像正在使用')
    store(platform, 'removedImages', { [text(input.image_id)]: true })
  },
  'POST /app/changeVersion': (call) => {
    if (isUpToDate(call)) throw new Refusal('已是最新版本')
    store(call.platform, 'installation', { version: newest, updateStarted: Date.now() })
    logOperation(call, `更新系统至 v${newest}`, OperationLevel.warning)
  },
}
