import type { DeliveryTeam, StationRiderRule, TransferStation } from '@/api/DeliveryApi'
import { StationService, StationSide } from '@/api/codes/delivery'
import { Flag } from '@/api/codes/flag'
import { DeliveryMethod } from '@/api/codes/order'
import { DelivererIncomeRule } from '@/api/codes/rider'
import type { Address } from '@/components/map/questions'
import type { CodeTable } from '@/core/codeTable'
import { notifyError } from '@/core/notice'

export const stationsPath = '/takeout/delivery/station'

export const stationSides: CodeTable = {
  [StationSide.user]: { title: '用户侧中转站' },
  [StationSide.merchant]: { title: '商户侧中转站' },
}

export const stationServiceKinds: CodeTable = {
  [StationService.secondRider]: { title: '分段服务' },
  [StationService.locker]: { title: '取货柜' },
  [StationService.fixedPickup]: { title: '无服务' },
  [StationService.direct]: { title: '直送服务' },
}

export type StationFlow = Pick<TransferStation, 'types' | 'loc_type'>
export type StationForm = TransferStation & Required<Pick<TransferStation, 'area_item'>>

/** A locker serves only on the users' side. A station on the other keeps the service, hidden. */
export const possibleServices = (side: number) =>
  Object.values(StationService).filter((service) => service !== StationService.locker || side === StationSide.user)
export const offeredServices = ({ types, loc_type }: StationFlow) =>
  possibleServices(types).filter((service) => loc_type.includes(service))
export const offers = (flow: StationFlow, service: number) => offeredServices(flow).includes(service)
/** Only direct service gets by without a rider who brings the order to the station. */
export const hasFrontSegment = (flow: StationFlow) =>
  offeredServices(flow).some((service) => service !== StationService.direct)

/** `loc_type` after a service was switched on or off. The last one that is offered stays, and the user is told. */
export function toggleService({ types, loc_type }: StationFlow, service: number): number[] {
  const next = loc_type.includes(service) ? loc_type.filter((one) => one !== service) : [...loc_type, service]
  if (offeredServices({ types, loc_type: next }).length) return next
  notifyError('至少存在一个服务，无法全部取消')
  return loc_type
}

const newRule = (): StationRiderRule => ({
  delivery_type: DelivererIncomeRule.fixed,
  delivery_method: DeliveryMethod.platform,
  team_ids: [],
})

export const newStation = (): StationForm => ({
  id: '',
  title: '',
  thumb: '',
  delivery_name: '',
  types: StationSide.user,
  loc_type: [StationService.secondRider],
  status: 1,
  area: [],
  loc: { lng: 0, lat: 0 },
  address: '',
  scan_should_bind: 2,
  notify_url: '',
  before_deliverer: newRule(),
  after_deliverer: newRule(),
  work_at: [],
  area_item: { id: 0, title: '', thumb: '' },
})

const completeRule = (rule: StationRiderRule) => ({ ...rule, team_ids: rule.team_ids ?? [] })

export const completeStation = (stored: StationForm): StationForm => ({
  ...stored,
  before_deliverer: completeRule(stored.before_deliverer),
  after_deliverer: completeRule(stored.after_deliverer),
  loc_type: stored.loc_type.length ? stored.loc_type : [StationService.secondRider],
})

/** The teams to choose from: those at work, and the paused ones that the station has. */
export function teamOptions({ before_deliverer, after_deliverer }: StationForm, teams: DeliveryTeam[]) {
  const chosen = [...before_deliverer.team_ids, ...after_deliverer.team_ids]
  return teams
    .filter(({ id, status }) => status === Flag.on || chosen.includes(id))
    .map(({ id, title, status }) => ({ id, title: status === Flag.on ? title : `${title}（停用）` }))
}

/** An address without its province, city, district and township. */
export const shortAddress = ({ text, province, city, district, township }: Address) =>
  [province, city, district, township].reduce((rest, name) => rest.replace(name, ''), text)

export const switchStates: CodeTable = { 1: { title: '启用', type: 'success' }, 2: { title: '禁用', type: 'info' } }
