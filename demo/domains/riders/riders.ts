import type { Deliverer, DispatchRider } from '@/api/DeliveryApi'
import { Flag } from '@/api/codes/flag'
import { BalanceChangeType, WithdrawPayoutStatus, WithdrawStatus } from '@/api/codes/money'
import { DeliveryStatus } from '@/api/codes/order'
import { RiderBatchScope } from '@/api/codes/reach'
import {
  DelivererAuditStatus,
  DelivererBindStatus,
  DelivererIncomeRule,
  DelivererScope,
  DelivererWorkState,
} from '@/api/codes/rider'
import {
  change,
  inQuery,
  many,
  now,
  number,
  page,
  Refusal,
  settings,
  text,
  type Call,
  type Domain,
  type Fields,
} from '../../kit'
import type { Records } from '../../platform'
import { isOthers } from '../../rights'
import { checkReviewable, confirmReceipt, payByHand } from '../finance/payouts'
import { accountOf, bookDelivery, merchantOf } from '../merchants/merchantRecords'
import { visible } from '../orders/orderRecords'
import { bookRider } from '../orders/orderStates'
import { kilometres, positionOf } from './riderMoves'
import { newRider, ownerOfBinding, riderDefaults, seedRiders } from './riderSeed'

/** The back end's stand-in for riders whose position nobody knows. */
const nowhere = { lat: 39.909187, lng: 116.397451 }
const midnight = () => new Date().setHours(0, 0, 0, 0) / 1000

const bound = (records: Records, types: number, id: number) =>
  records.delivererBindings.rows.filter((one) => one.types === types && one.team_id === id)

export function showRider(records: Records, rider: Deliverer): Deliverer {
  const mine = records.delivererBindings.rows.filter((one) => one.deliverer_id === rider.id)
  const owners = (
    types: number,
    table: { find: (id: number) => { id: number; title: string; thumb: string } | undefined },
  ) =>
    mine
      .filter((one) => one.types === types)
      .flatMap(({ team_id }) => table.find(team_id) ?? [])
      .map(({ id, title, thumb }) => ({ id, title, thumb }))
  return {
    ...rider,
    area_list: owners(DelivererScope.area, records.areas),
    team_list: owners(DelivererScope.team, records.deliveryTeams),
  }
}

/** The owner whose riders are meant: the one that is named, else the sender's shop or area. Area 0 is the platform. */
function ownerOf(call: Call) {
  const { records, input, merchantId, areaId } = call
  const [types, team_id] = number(input.team_id)
    ? [number(input.types), number(input.team_id)]
    : merchantId
      ? [DelivererScope.merchant, merchantId]
      : [DelivererScope.area, areaId]
  if (isOthers(call, ownerOfBinding(types, team_id, records))) throw new Refusal('没有权限')
  return { types, team_id }
}

/** A status of 0 asks for all. */
const wantedStatus = ({ status }: Fields) => number(status) || ''

function ridersOf(call: Call) {
  const { records, input } = call
  const { types, team_id } = ownerOf(call)
  const isScoped = team_id || number(input.types)
  const rows = isScoped
    ? bound(records, types, team_id).map((one) => ({
        ...showRider(records, records.deliverers.get(one.deliverer_id)),
        bind_status: one.status,
      }))
    : records.deliverers.rows.map((rider) => showRider(records, rider))
  return page(rows, { ...input, types: '', team_id: '', status: '', bind_status: wantedStatus(input) })
}

/** The newest first. Of two sorts, that by id counts. */
function riderAccounts(call: Call) {
  const { records, input } = call
  const rows = records.deliverers.rows.filter((one) => visibleRider(call, one)).map((one) => showRider(records, one))
  return page(rows.reverse(), { sort_id: '', ...input, status: wantedStatus(input) })
}

/** Outside the platform only a complete mobile number finds a rider. */
function searchRiders({ records, input, source }: Call) {
  const keyword = text(input.keyword)
  const rows = records.deliverers.rows.filter(({ names, mobile }) =>
    source === 'SYS' ? names.includes(keyword) || mobile.includes(keyword) : mobile === keyword,
  )
  return page(rows, { ...input, keyword: '' })
}

function bind(
  records: Records,
  deliverer_id: number,
  owner: { types: number; team_id: number },
  status = DelivererBindStatus.enabled,
) {
  const stored = bound(records, owner.types, owner.team_id).find((one) => one.deliverer_id === deliverer_id)
  if (stored) throw new Refusal('该配送员已绑定')
  records.delivererBindings.add({ deliverer_id, ...owner, status })
}

const arrivedStates = [DeliveryStatus.arrived, DeliveryStatus.completed, DeliveryStatus.arrivedByCarrier]
/** What a rider carries now and did today. */
function workload(records: Records, rider: Deliverer) {
  const mine = records.deliveryOrders.rows.filter((one) => one.deliverer_id === rider.id)
  const done = mine.filter((one) => arrivedStates.includes(one.status) && one.arrive_at >= midnight())
  const count = (...states: number[]) => mine.filter((one) => states.includes(one.status)).length
  return {
    dispatch_number: count(DeliveryStatus.toAccept),
    ready_number: count(DeliveryStatus.toCollect, DeliveryStatus.atShop),
    processing_number: count(DeliveryStatus.onTheWay),
    success_number: done.length,
    price: Math.round(done.reduce((sum, one) => sum + one.fee, 0) * 100) / 100,
  }
}

/** Riders to whom an order can be given, the nearest first; near the stand-in point those without a position. */
function dispatchRiders(call: Call) {
  const { records, input, areaId } = call
  const point = { lat: number(input.lat), lng: number(input.lng) }
  const lost = kilometres(point, nowhere) < 1
  const area = number(input.area_id) || areaId
  const found = records.deliverers.rows
    .filter(
      (rider) =>
        rider.status === DelivererAuditStatus.approved &&
        (!area || bound(records, DelivererScope.area, area).some((one) => one.deliverer_id === rider.id)) &&
        visibleRider(call, rider),
    )
    .filter(
      (rider) =>
        rider.names.includes(text(input.names)) && (!number(input.gender) || rider.gender === number(input.gender)),
    )
    .map((rider) => ({ rider, position: positionOf(records, rider) }))
    .filter(({ position }) =>
      lost
        ? !position
        : position && (!number(input.distance) || !point.lat || kilometres(position, point) <= number(input.distance)),
    )
    .sort((a, b) => (a.position && b.position ? kilometres(a.position, point) - kilometres(b.position, point) : 0))
  const { items, total } = page(found, { page: input.page, limit: input.limit })
  return {
    items: items.map(({ rider, position }): DispatchRider => ({
      id: rider.id,
      name: rider.nick_name,
      real_name: rider.real_name,
      avatar: rider.avatar,
      mobile: rider.mobile,
      gender: rider.gender,
      ...(position ?? nowhere),
      status: rider.is_rest === DelivererWorkState.working && position ? 1 : 0,
      ...workload(records, rider),
    })),
    total,
  }
}
export const visibleRider = (call: Call, { id }: Pick<Deliverer, 'id'>) =>
  call.source !== 'AGENT' ||
  call.records.delivererBindings.rows.some(
    (one) =>
      one.deliverer_id === id &&
      one.types === DelivererScope.area &&
      call.account.area_ids.includes(one.team_id) &&
      (!call.areaId || one.team_id === call.areaId),
  )

const ownFields = ({
  item: _,
  area_list: __,
  team_list: ___,
  bind_status: ____,
  confirm: _____,
  id_card,
  password: ______,
  ...sent
}: Fields): Fields =>
  text(id_card).includes('*') || !id_card
    ? sent
    : { ...sent, id_card: text(id_card).replace(/^(.{4}).*(.{4})$/, '$1**********$2') }
const updateRider = ({ own, input }: Call) => {
  const rider = own('deliverers', input.id)
  Object.assign(rider, ownFields(input), { balance: rider.balance })
}

function applySettings(call: Call) {
  const { records, input } = call
  const { keys, select, is_default, delivery_ids, area_ids, team_ids, ...sent } = input
  const chosen = Object.fromEntries(
    many(keys)
      .map(text)
      .filter((key) => key in sent)
      .map((key) => [key, sent[key]]),
  )
  const owners =
    number(select) === RiderBatchScope.areas
      ? many(area_ids).flatMap((id) => bound(records, DelivererScope.area, number(id)))
      : number(select) === RiderBatchScope.teams
        ? many(team_ids).flatMap((id) => bound(records, DelivererScope.team, number(id)))
        : []
  for (const id of new Set([...many(delivery_ids).map(number), ...owners.map((one) => one.deliverer_id)]))
    Object.assign(records.deliverers.get(id), chosen)
  if (number(is_default) === Flag.on) defaults.write({ ...call, input: { ...chosen, keys } })
}
const defaults = settings(
  'delivererConfig',
  { ...riderDefaults, delivery_work_at: [{ s: '00:00', e: '23:59' }], keys: ['withdraw_min'] },
  'area',
)

/** A correction as the difference to what is there. */
const difference = ({ types, balance }: Fields, present: number) =>
  number(types) === BalanceChangeType.set
    ? number(balance) - present
    : number(types) === BalanceChangeType.subtract
      ? -number(balance)
      : number(balance)

const briefRider = (records: Records, did: number) => {
  const rider = records.deliverers.find(did)
  return (
    rider && {
      id: rider.id,
      avatar: rider.avatar,
      names: rider.names,
      nick_name: rider.nick_name,
      real_name: rider.real_name,
      mobile: rider.mobile,
    }
  )
}

function reviewWithdrawals({ own, records, input }: Call) {
  const requests = many(input.list).map((id) => own('delivererWithdrawals', id))
  checkReviewable(requests, number(input.status))
  for (const request of requests) {
    Object.assign(request, {
      status: number(input.status),
      updated_at: now(),
      reject_remark: text(input.reject_remark),
      receipt_status: number(input.status) === WithdrawStatus.approved ? WithdrawPayoutStatus.running : 0,
    })
    if (number(input.status) === WithdrawStatus.rejected && records.deliverers.find(request.did))
      bookRider(records, request.did, number(request.money), {
        source: 4,
        order_number: request.order_number,
        remark: `提现驳回 ${request.reject_remark ?? ''}`.trim(),
      })
  }
}

export const riders: Domain = {
  seed: seedRiders,
  forEverybody: {
    'GET delivery/deliverer': ({ records, input, source }) => ({
      item: showRider(records, records.deliverers.get(input.id)),
      ext: source === 'SYS',
    }),
    'GET delivery/deliverers': ridersOf,
    'GET delivery/delivererList': dispatchRiders,
    'GET delivery/selectDeliverers': searchRiders,
    'POST delivery/delivererTeam': (call) =>
      bind(
        call.records,
        call.records.deliverers.get(call.input.deliverer_id).id,
        ownerOf(call),
        number(call.input.status) || 1,
      ),
    'PUT delivery/deliverer': updateRider,
    'PUT delivery/delivererIsRest': change('deliverers', 'is_rest'),
    'PUT delivery/delivererStatus': change('deliverers', 'status'),
    'PUT delivery/delivererMerchantStatus': ({ records, input, merchantId }) => {
      for (const one of bound(records, DelivererScope.merchant, merchantId))
        if (one.deliverer_id === number(input.id)) one.status = number(input.status)
    },
    'DELETE delivery/deliverer': inQuery((call) => {
      const { types, team_id } = ownerOf(call)
      call.records.delivererBindings.remove(
        bound(call.records, types, team_id)
          .filter((one) => many(call.input.ids).map(number).includes(one.deliverer_id))
          .map((one) => one.id),
      )
    }),
    'GET delivery/survey': (call) => {
      const mine = bound(call.records, DelivererScope.merchant, call.merchantId).map((one) =>
        call.records.deliverers.get(one.deliverer_id),
      )
      return {
        total: mine.length,
        work: mine.filter((one) => one.is_rest === DelivererWorkState.working).length,
        rest: mine.filter((one) => one.is_rest === DelivererWorkState.resting).length,
        delivering: call.records.deliveryOrders.rows.filter(
          (one) => visible(call, one) && one.status === DeliveryStatus.onTheWay,
        ).length,
      }
    },
  },
  forAgentsAndPlatform: {
    'GET delivery/delivererAccounts': riderAccounts,
    'POST delivery/registerDeliverer': ({ records, input }) => {
      if (records.deliverers.rows.some((one) => one.mobile === input.mobile)) throw new Refusal('该手机号已注册配送员')
      // Nobody has agreed on his pay yet.
      const pay = { delivery_type: DelivererIncomeRule.fixed, type_delivery_percent: undefined }
      const account = { ...newRider, ...pay, ...ownFields(input) }
      // What comes as `names` is the user name of the member who becomes a rider.
      const called = { names: text(input.real_name), nick_name: text(input.names) }
      records.deliverers.add({ ...account, ...called, id: 0, status: DelivererAuditStatus.approved, created_at: now() })
    },
    'PUT delivery/bindDeliverer': (call) => {
      const { types, team_id } = ownerOf(call)
      const known = bound(call.records, types, team_id).map((one) => one.deliverer_id)
      for (const { id } of many(call.input.ids).map((one) => call.readable('deliverers', one)))
        if (!known.includes(id)) bind(call.records, id, { types, team_id })
    },
    'POST delivery/bindPlatformDeliverer': (call) => {
      const rider = call.records.deliverers.get(call.input.deliverer_id)
      bind(call.records, rider.id, ownerOf(call))
      const sent = Object.entries(call.input).filter(([key]) => key in riderDefaults || /^(type|withdraw)_/.test(key))
      Object.assign(rider, Object.fromEntries(sent))
    },
    'PUT delivery/delivererAccount': updateRider,
    'PUT delivery/delivererAreaStatus': (call) => {
      const { types, team_id } = ownerOf(call)
      for (const one of bound(call.records, types, team_id))
        if (many(call.input.ids).map(number).includes(one.deliverer_id)) one.status = number(call.input.status)
    },
    'DELETE delivery/delivererAccount': inQuery(({ own, records, input }) => {
      const ids = many(input.ids).map((id) => own('deliverers', id).id)
      if (
        records.deliveryOrders.rows.some(
          (one) => ids.includes(one.deliverer_id) && one.status <= DeliveryStatus.onTheWay,
        )
      )
        throw new Refusal('配送员还有未完成的订单')
      records.delivererBindings.remove(
        records.delivererBindings.rows.filter((one) => ids.includes(one.deliverer_id)).map((one) => one.id),
      )
      records.deliverers.remove(ids)
    }),
    'GET config/delivererConfig': defaults.read,
    'PUT delivery/delivererConfigList': applySettings,
    'PUT delivery/balance': ({ own, records, input }) =>
      bookRider(records, number(input.id), difference(input, number(own('deliverers', input.id).balance)), {
        source: 10,
        remark: text(input.remark) || '后台调整',
      }),
    'POST delivery/deliveryBalance': (call) => {
      const { records, input } = call
      const { id } = merchantOf(call)
      const amount = difference(input, accountOf(records, id).delivery_balance)
      bookDelivery(records, id, amount, { types: 10, remark: text(input.remark) || '后台调整' })
    },
    'GET delivery/logList': (call) => {
      const { deliverer_id, ...query } = call.input
      const rows = call.records.delivererLogs.rows
        .filter((row) => visibleRider(call, { id: row.did }))
        .map((row) => ({ ...row, deliverer: briefRider(call.records, row.did) }))
      return page(rows.reverse(), { ...query, source: number(query.source) || '', did: deliverer_id })
    },

    'GET delivery/withdrawList': (call) =>
      page(
        call.records.delivererWithdrawals.rows
          .flatMap(({ did, ...row }) => {
            const rider = call.records.deliverers.find(did)
            if (!visibleRider(call, { id: did })) return []
            const shown = rider && showRider(call.records, rider)
            const areaId = number(call.input.area_id)
            if (areaId && !shown?.area_list.some(({ id }) => id === areaId)) return []
            return [
              {
                ...row,
                deliverer: shown && {
                  ...briefRider(call.records, did),
                  id_card: rider.id_card,
                  h5_wx_openid: rider.h5_wx_openid,
                  ali_account: rider.ali_account,
                  bank_code: rider.bank_code,
                  bank_account: rider.bank_account,
                  area_list: shown.area_list.map((area) => ({
                    ...area,
                    balance: call.records.areas.find(area.id)?.mod_list?.[0]?.balance ?? 0,
                  })),
                  team_list: shown.team_list,
                },
              },
            ]
          })
          .sort((a, b) => b.created_at - a.created_at),
        { ...call.input, area_id: '' },
      ),
    'POST delivery/checkWithdraw': reviewWithdrawals,
    'POST delivery/confirmWithdraw': ({ own, input }) => payByHand(own('delivererWithdrawals', input.id)),
    'POST delivery/receiptSuccess': ({ records, input }) =>
      confirmReceipt(records.merchantWithdrawals.find(input.id) ?? records.delivererWithdrawals.get(input.id)),
  },
}
