import type {
  Deliverer,
  DelivererBalanceLog,
  DelivererSettings,
  DelivererWithdrawal,
  DeliveryTeam,
  TeamMerchant,
} from '@/api/DeliveryApi'
import { DeliveryFeeType, DeliveryTeamType } from '@/api/codes/delivery'
import { Gender } from '@/api/codes/member'
import { WithdrawMethod } from '@/api/codes/money'
import {
  DelivererAuditStatus,
  DelivererBindStatus,
  DelivererIncomeRule,
  DelivererScope,
  DelivererWorkState,
} from '@/api/codes/rider'
import { now, Table, type Dice } from '../../kit'
import type { Records } from '../../platform'
import { mobileNumber, personName } from '../../town'
import type { Owner } from '../../rights'

declare module '../../platform' {
  interface Records {
    deliveryTeams: Table<DeliveryTeam>
    teamMerchants: Table<Omit<TeamMerchant, 'merchant'>>
    delivererLogs: Table<Omit<DelivererBalanceLog, 'deliverer'>>
    delivererWithdrawals: Table<Omit<DelivererWithdrawal, 'deliverer'> & { did: number }>
  }
}

export const riderDefaults: DelivererSettings = {
  delivery_type: DelivererIncomeRule.deliveryFee,
  type_delivery_percent: 80,
  type_distance_math: 1,
  withdraw_min: 10,
  withdraw_percent: 0,
  withdraw_fee_min: 0,
  withdraw_fee_max: 0,
  withdraw_types: [WithdrawMethod.alipay, WithdrawMethod.wechat],
  match_limit: 0,
  now_limit: 8,
  transfer_times: 2,
  weights_limit: 5,
  cancel_order: 1,
  is_cancel: 1,
  is_tip: 1,
  tip_percent: 100,
  subsidy: 0,
  is_auto_insurance: 2,
  device_mode: null,
}
export const newRider: Omit<Deliverer, 'id'> = {
  ...riderDefaults,
  uid: 0,
  nick_name: '',
  names: '',
  real_name: '',
  avatar: '',
  mobile: '',
  gender: Gender.male,
  id_card: '',
  created_at: 0,
  status: DelivererAuditStatus.pending,
  is_rest: DelivererWorkState.resting,
  balance: 0,
  area_list: [],
  team_list: [],
  sync_scrm: 2,
  cid: '',
  h5_wx_openid: '',
  mp_wx_openid: '',
  wx_work_id: '',
  notify_app_id: '*',
}

const badge = {
  thumb: '',
  mobile: '',
  principal: '',
  status: 1,
  is_open: 2,
  area_id: 0,
  delivery_type: DeliveryFeeType.byDistance,
  type_distance_min: 5,
  type_distance_km: 3,
  type_distance_km_money: 1.5,
  type_distance_max: 20,
  bg_color: '#fead00',
  color: '#000',
}
export const newTeam: Omit<DeliveryTeam, 'id'> = { ...badge, title: '', types: DeliveryTeamType.platform }
const teams: Partial<DeliveryTeam>[] = [
  { title: '城西专送队', area_id: 1, principal: '罗永强', bg_color: '#117c47', color: '#fff' },
  { title: '城东专送队', area_id: 2, principal: '何建军', bg_color: '#40a0ff', color: '#fff' },
  { title: '顺丰同城', types: DeliveryTeamType.shunfeng, is_open: 1, bg_color: '#000', color: '#fff' },
  { title: '闪送', types: DeliveryTeamType.shansong, is_open: 1, bg_color: '#009bff', color: '#fff' },
  { title: '达达快送', types: DeliveryTeamType.dada, is_open: 1, bg_color: '#0078ef', color: '#fff' },
  { title: 'UU跑腿', types: DeliveryTeamType.uu, is_open: 1, bg_color: '#ff6901', color: '#fff' },
]

/** To whom a binding of riders belongs: a shop, an area or a team. */
export const ownerOfBinding = (types: number, team_id: number, { deliveryTeams }: Records): Owner =>
  types === DelivererScope.merchant
    ? { merchant_id: team_id }
    : { area_id: types === DelivererScope.team ? deliveryTeams.find(team_id)?.area_id : team_id }
const ownersOfRider = (id: number, records: Records) =>
  records.delivererBindings.rows
    .filter((one) => one.deliverer_id === id)
    .map(({ types, team_id }) => ownerOfBinding(types, team_id, records))

/** Twenty-two riders: nine and eight for the demo agent's areas, five for the south. Three never opened the app, two rest, one waits to be admitted. */
export function seedRiders(records: Records, dice: Dice) {
  records.deliveryTeams = new Table<DeliveryTeam>(
    teams.map((team): Omit<DeliveryTeam, 'id'> => ({ ...newTeam, mobile: mobileNumber(dice), ...team })),
  )
  records.delivererLogs = new Table()
  records.delivererWithdrawals = new Table([], ({ did }, all) => ownersOfRider(did, all))
  records.delivererBindings = new Table()
  records.deliverers = new Table([], ({ id }, all) => ownersOfRider(id, all))
  const { enabled, disabled } = DelivererBindStatus
  const bind = (deliverer_id: number, types: number, team_id: number, status = enabled) =>
    records.delivererBindings.add({ deliverer_id, types, team_id, status })
  for (let index = 0; index < 22; index++) {
    const real_name = personName(dice)
    const picture = String(20 - (index % 20)).padStart(2, '0')
    const rider = records.deliverers.add({
      ...newRider,
      uid: 0,
      nick_name: `${real_name[0]}师傅`,
      names: real_name,
      real_name,
      avatar: `demo/avatar-${picture}.webp`,
      mobile: mobileNumber(dice),
      gender: index % 6 === 4 ? Gender.female : Gender.male,
      age: dice.whole(21, 48),
      id_card: `5309**********${dice.whole(1000, 9999)}`,
      status: index === 21 ? DelivererAuditStatus.pending : DelivererAuditStatus.approved,
      is_rest: index === 7 || index === 14 ? DelivererWorkState.resting : DelivererWorkState.working,
      created_at: now() - dice.whole(30, 700) * 86400,
      cid: [8, 16, 21].includes(index) ? '' : `rider-${index + 1}`,
      h5_wx_openid: dice.chance(0.7) ? `oRider${index}` : '',
      mp_wx_openid: dice.chance(0.8) ? `mRider${index}` : '',
    })
    Object.assign(rider, {
      ali_account: rider.mobile,
      bank_code: 1002,
      bank_account: `6222020000000${rider.id + 1000}`,
    })
    if (index % 5 === 0)
      Object.assign(rider, {
        device: `RD5309${1000 + rider.id}`,
        device_info: JSON.stringify({ 型号: 'R2 手持终端', 系统: 'Android 12', 固件版本: '2.4.1' }),
        device_mode: 110,
      })
    const area = index < 9 ? 1 : index < 17 ? 2 : 3
    if (rider.status === DelivererAuditStatus.approved) {
      if (index > 16) bind(rider.id, DelivererScope.area, 0, index === 20 ? disabled : enabled)
      bind(rider.id, DelivererScope.area, area)
    }
    if (area < 3 && index % 2) bind(rider.id, DelivererScope.team, area)
  }
  bind(1, DelivererScope.merchant, 1)
  bind(2, DelivererScope.merchant, 1)
  bind(10, DelivererScope.merchant, 3)
  records.teamMerchants = new Table<Omit<TeamMerchant, 'merchant'>>(
    records.merchants.rows.flatMap((merchant) =>
      records.deliveryTeams.rows
        .filter(
          (team) =>
            team.area_id === merchant.area_id ||
            (team.types > DeliveryTeamType.platform && (merchant.id + team.id) % 3 !== 0),
        )
        .map((team) => ({
          team_id: team.id,
          merchant_id: merchant.id,
          status: 1,
          is_auth: 1,
          is_platform: 1,
          out_merchant_id: '',
          delivery_type: DeliveryFeeType.asTeam,
          tip_percent: 100,
          subsidy: 0,
          add_price: 0,
        })),
    ),
  )
}
