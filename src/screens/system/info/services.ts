export interface ServiceEntry {
  key: string
  name: string
  /** "updated" while it is starting. */
  status: 'running' | 'updated' | ''
  msg: string
  /** Its nodes before the update. They are listed in any order. */
  oldNodes: string[]
  /** How many polls of an update found it still on one of them. */
  times: number
}

/** What the socket says of one service. */
export interface ServiceNodes {
  name: string
  nodes?: { id: string }[] | null
}

const gateway = 'cn.zuzazi.api'
const serviceNames = {
  [gateway]: '系统网关',
  'cn.zuzazi.srv.supervisor': '配置中心',
  'cn.zuzazi.srv.member': '会员服务',
  'cn.zuzazi.srv.merchant': '商户服务',
  'cn.zuzazi.srv.delivery': '配送服务',
  'cn.zuzazi.srv.order': '订单服务',
  'cn.zuzazi.srv.notificator': '通知服务',
  'cn.zuzazi.srv.takeout': '业务服务',
}
export const freshServices = (): ServiceEntry[] =>
  Object.entries(serviceNames).map(([key, name]) => ({ key, name, status: '', msg: '', oldNodes: [], times: 0 }))

const weights = { downloading: 8, starting: 58, running: 100, gatewayDown: 78 }
/** A service that the update doesn't replace counts as done after so many polls. */
const mostPollsOnOldNode = 200

const nodesOf = (answer: ServiceNodes[], { key }: ServiceEntry) => answer.find(({ name }) => name === key)?.nodes ?? []
const runningText = (nodes: unknown[]) => `${nodes.length}个节点正在运行`

/** Notes on which node each service runs, so that its replacement can be told later. */
export function recordNodes(services: ServiceEntry[], answer: ServiceNodes[]) {
  for (const service of services) {
    const nodes = nodesOf(answer, service)
    service.status = nodes.length ? 'running' : ''
    service.times = 0
    if (nodes.length) Object.assign(service, { msg: runningText(nodes), oldNodes: nodes.map(({ id }) => id) })
  }
}

function followService(service: ServiceEntry, nodes: { id: string }[]) {
  service.status = nodes.length ? 'running' : 'updated'
  if (!nodes.length) {
    service.msg = '服务正在启动'
    return weights.starting
  }
  if (service.times < mostPollsOnOldNode && nodes.some(({ id }) => service.oldNodes.includes(id))) {
    service.msg = '正在下载新版本镜像'
    service.times++
    return weights.downloading
  }
  service.msg = runningText(nodes)
  return weights.running
}

/** Brings the services up to date with a poll's answer, and gives the update's progress in per cent. */
export function followNodes(services: ServiceEntry[], answer: ServiceNodes[] | undefined) {
  if (!answer) services.find(({ key }) => key === gateway)!.status = 'updated'
  const sum = answer
    ? services.reduce((total, service) => total + followService(service, nodesOf(answer, service)), 0)
    : weights.gatewayDown
  return Math.min(100, Math.ceil(sum / services.length))
}
