import type { StationRiderRule, TransferStation } from '@/api/DeliveryApi'
import { StationService, StationSide } from '@/api/codes/delivery'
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
export const offers = ({ types, loc_type }: StationFlow, service: number) =>
  loc_type.includes(service) && possibleServices(types).includes(service)
/** Only direct service gets by without a rider who brings the order to the station. */
export const hasFrontSegment = ({ loc_type }: StationFlow) =>
  loc_type.some((service) => service !== StationService.direct)

/** The services after one was switched on or off. The last one stays, and the user is told. */
export function toggleService(offered: number[], service: number): number[] {
  const next = offered.includes(service) ? offered.filter((one) => one !== service) : [...offered, service]
  if (next.length) return next
  notifyError('至少存在一个服务，无法全部取消')
  return offered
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

function withTeams(station: StationForm, teamsOf: (ids: number[]) => number[]): StationForm {
  const adapt = (rule: StationRiderRule) => ({ ...rule, team_ids: teamsOf(rule.team_ids ?? []) })
  return {
    ...station,
    before_deliverer: adapt(station.before_deliverer),
    after_deliverer: adapt(station.after_deliverer),
  }
}

export const completeStation = (stored: StationForm): StationForm => ({
  ...withTeams(stored, (ids) => ids),
  loc_type: stored.loc_type.length ? stored.loc_type : [StationService.secondRider],
})

/** Drops the teams that can no longer be chosen. Unless all that can are known, every id stays. */
export const withKnownTeams = (station: StationForm, teams: { id: number }[] | undefined) =>
  teams ? withTeams(station, (ids) => ids.filter((id) => teams.some((team) => team.id === id))) : station

/** An address without its province, city, district and township. */
export const shortAddress = ({ text, province, city, district, township }: Address) =>
  [province, city, district, township].reduce((rest, name) => rest.replace(name, ''), text)

export const switchStates: CodeTable = { 1: { title: '启用', type: 'success' }, 2: { title: '禁用', type: 'info' } }
