import { StationService, StationSide } from '@/api/codes/delivery'
import { codeTitle } from '@/core/codeTable'
import { hasFrontSegment, offers, possibleServices, stationSides, type StationFlow } from './stations'

type NodeId = 'merchant' | 'user' | 'station' | 'fixedPickup' | 'directRider' | 'frontRider' | 'backRider' | 'locker'

interface FlowNode {
  id: NodeId
  name: string
  at: [x: number, y: number]
  picture: string
  size: number
  label: 'left' | 'right' | 'top' | 'bottom'
  /** The service that a click switches. */
  service?: number
}

export interface FlowLink {
  source: NodeId
  target: NodeId
  ends: keyof typeof linkEnds
  curveness?: number
}

export const linkEnds = {
  leaving: { symbol: ['circle', 'none'], symbolSize: [8, 0] },
  arriving: { symbol: ['none', 'arrow'], symbolSize: [0, 12] },
  whole: { symbol: ['circle', 'arrow'], symbolSize: [8, 12] },
  adjoining: { symbol: ['circle', 'circle'], symbolSize: [5, 5] },
}

const rider = { picture: 'map/deliverer', size: 45, label: 'bottom' } as const

export function flowNodes({ types }: StationFlow): FlowNode[] {
  const nearUsers = types === StationSide.user
  const nodes: FlowNode[] = [
    { id: 'merchant', name: nearUsers ? '商户侧' : '商户', at: [100, 300], picture: 'map/qu', size: 60, label: 'left' },
    { id: 'user', name: nearUsers ? '用户' : '用户侧', at: [900, 300], picture: 'map/song', size: 60, label: 'right' },
    {
      id: 'station',
      name: codeTitle(stationSides, types),
      at: [400, 300],
      picture: 'map/station',
      size: 60,
      label: 'bottom',
    },
    {
      id: 'fixedPickup',
      name: '[无服务] 自取',
      at: [550, 360],
      picture: 'takeout/m-select',
      size: 40,
      label: 'bottom',
      service: StationService.fixedPickup,
    },
    { id: 'directRider', name: '直送服务', at: [500, 450], ...rider, service: StationService.direct },
    { id: 'frontRider', name: '前段配送', at: [260, 240], ...rider },
    { id: 'backRider', name: '后段配送', at: [650, 300], ...rider, service: StationService.secondRider },
    {
      id: 'locker',
      name: '[取货柜/无人车] 自取',
      at: [550, 220],
      picture: 'takeout/m-connection',
      size: 40,
      label: 'top',
      service: StationService.locker,
    },
  ]
  return nodes.filter(({ service }) => !service || possibleServices(types).includes(service))
}

const frontLinks: FlowLink[] = [
  { source: 'merchant', target: 'frontRider', ends: 'leaving' },
  { source: 'frontRider', target: 'station', ends: 'arriving' },
]
const serviceLinks: Record<number, FlowLink[]> = {
  [StationService.direct]: [
    { source: 'merchant', target: 'directRider', ends: 'leaving', curveness: -0.15 },
    { source: 'directRider', target: 'user', ends: 'arriving', curveness: -0.15 },
  ],
  [StationService.secondRider]: [
    { source: 'station', target: 'backRider', ends: 'leaving', curveness: 0 },
    { source: 'backRider', target: 'user', ends: 'arriving', curveness: 0 },
  ],
  [StationService.locker]: [
    { source: 'station', target: 'locker', ends: 'adjoining' },
    { source: 'user', target: 'locker', ends: 'whole', curveness: -0.2 },
  ],
  [StationService.fixedPickup]: [
    { source: 'station', target: 'fixedPickup', ends: 'adjoining', curveness: -0.2 },
    { source: 'user', target: 'fixedPickup', ends: 'whole' },
  ],
}

export const flowLinks = (flow: StationFlow): FlowLink[] => [
  ...(hasFrontSegment(flow) ? frontLinks : []),
  ...Object.values(StationService).flatMap((service) => (offers(flow, service) ? serviceLinks[service]! : [])),
]

const explanations: { touching: NodeId; title: string; text: string }[] = [
  { touching: 'backRider', title: '分段服务', text: '后段骑手配送，您可以在下方设置后段骑手相关内容' },
  { touching: 'locker', title: '取货柜/无人车', text: '后段由取货柜/无人车完成服务，您可以在下方设置相关内容' },
  { touching: 'directRider', title: '直送服务', text: '由一个骑手配送，无后段' },
  { touching: 'fixedPickup', title: '无服务', text: '由一个骑手配送，送到中转站固定自取点结束订单' },
  { touching: 'merchant', title: '商户/商户侧', text: '若存在商户侧中转站 则商户侧来的订单通过此流程配送' },
]

/** The first explanation that fits a link; the one from the front rider to the station has none. */
export const explainLink = ({ source, target }: Pick<FlowLink, 'source' | 'target'>) =>
  explanations.find(({ touching }) => touching === source || touching === target)
