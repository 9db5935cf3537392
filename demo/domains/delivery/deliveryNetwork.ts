import type { DeliveryStatisticRow } from '@/api/OrderApi'
import type {
  FloorNode,
  HealthReport,
  InsuranceRecord,
  LockerOrder,
  OrderBox,
  PickupLocker,
  StationRiderRule,
  TransferStation,
} from '@/api/DeliveryApi'
import { FloorLevel, StationService, StationSide } from '@/api/codes/delivery'
import { Flag } from '@/api/codes/flag'
import { WithdrawMethod, WithdrawPayoutStatus, WithdrawStatus } from '@/api/codes/money'
import { DeliveryMethod, DeliveryStatus } from '@/api/codes/order'
import { DelivererIncomeRule, DelivererScope } from '@/api/codes/rider'
import {
  change,
  inTimeOrder,
  list,
  many,
  now,
  number,
  page,
  remove,
  settings,
  Table,
  text,
  yuan,
  type Call,
  type Dice,
  type Domain,
  type Fields,
} from '../../kit'
import type { Records } from '../../platform'
import { withdrawalStates } from '../finance/payouts'
import { pointAt, type Point } from '../../town'
import { showDelivery, visible, type DeliveryRow } from '../orders/orderRecords'
import { bookRider } from '../orders/orderStates'
import { visibleRider } from '../riders/riders'
import { seedBuildings } from './buildings'
import { seedTripStates } from './tripStates'

type Stored<Row extends { id: unknown }> = Omit<Row, 'id'> & { id: number }

declare module '../../platform' {
  interface Records {
    hubs: Table<Stored<TransferStation> & { area_id: number }>
    floors: Table<Omit<FloorNode, 'items'>>
    lockers: Table<Stored<PickupLocker>>
    /** Boxes of the platform, or of an agent's area. */
    orderBoxes: Table<Omit<OrderBox, 'order_num' | 'deliverer'> & { deliverer_id: number; area_id: number }>
    insurances: Table<Omit<InsuranceRecord, 'deliverer' | 'area'> & { did: number; area_id: number }>
    healthReports: Table<Omit<HealthReport, 'deliverer'> & { did: number }>
  }
}

const day = 86400
const lockerPlaces = [pointAt(-3.1, 0.4), pointAt(3.2, 1.4), pointAt(-1.2, -0.8), pointAt(0.3, 0.2)]
const rule: StationRiderRule = {
  delivery_type: DelivererIncomeRule.fixed,
  delivery_method: DeliveryMethod.platform,
  team_ids: [],
  delivery_time: 20,
  type_first_money: 3,
}

function seedPlaces(records: Records) {
  const square = ({ lat, lng }: Point, size = 0.004) =>
    [
      [-1, -1],
      [1, -1],
      [1, 1],
      [-1, 1],
    ].map(([x, y]) => ({ lng: lng + x! * size, lat: lat + y! * size }))
  const station = (title: string, area_id: number, loc: Point, more: Partial<TransferStation> = {}) => ({
    title,
    area_id,
    loc,
    area: square(loc),
    thumb: '',
    delivery_name: '',
    types: StationSide.user,
    loc_type: [StationService.secondRider],
    status: 1,
    address: title,
    scan_should_bind: 2,
    notify_url: '',
    before_deliverer: rule,
    after_deliverer: rule,
    work_at: [{ s: '09:00', e: '21:30' }],
    ...more,
  })
  records.hubs = new Table<Records['hubs']['rows'][number]>([
    station('科创中心中转站', 2, pointAt(3.1, 1.4)),
    station('学府路取餐点', 1, pointAt(-3.2, 0.5), { loc_type: [StationService.locker], box_id: 1 }),
    station('钟楼商圈集散点', 1, pointAt(-0.7, 0.4), { types: StationSide.merchant, status: Flag.off }),
    station('市民中心中转站', 0, pointAt(0.4, 0.28), { loc_type: Object.values(StationService), box_id: 4 }),
  ])
  records.lockers = new Table<Stored<PickupLocker>>(
    ['学府佳园南门取货柜', '科创中心一号楼取货柜', '文昌小区取货柜', '市民中心取货柜'].map((title, index) => ({
      title,
      thumb: '',
      status: index === 2 ? 2 : 1,
      device_id: `QH${860000 + index * 37}`,
      types: [3, 2, 4, 5][index]!,
      area_id: [1, 2, 1, 0][index]!,
    })),
  )
  const ridersOf = (area: number) =>
    records.delivererBindings.rows.filter(({ types, team_id }) => types === DelivererScope.area && team_id === area)
  const box = (title: string, area_id: number, rider?: number) => ({
    title,
    thumb: '',
    area_id,
    deliverer_id: rider === undefined ? 0 : ridersOf(area_id)[rider]!.deliverer_id,
  })
  records.orderBoxes = new Table<Records['orderBoxes']['rows'][number]>([
    box('午高峰一号箱', 0, 0),
    box('午高峰二号箱', 0, 1),
    box('夜宵箱', 0),
    box('城西一号箱', 1, 0),
    box('城东一号箱', 2, 0),
  ])
}

/** Today's requests in every state; the last one is by a rider whose account is gone. */
function seedWithdrawalStates(records: Records) {
  const riders = records.deliverers.rows.filter((rider) => number(rider.balance) >= 40)
  for (const [index, state] of [
    ...withdrawalStates,
    { status: WithdrawStatus.pending, source: WithdrawMethod.alipay },
  ].entries()) {
    const rider = index < withdrawalStates.length ? riders[index % riders.length] : undefined
    const created_at = now() - (index + 2) * 240
    const order_number = `PT${created_at}9${index}0`
    const money = 10.5 + index
    const isReturned = state.status === WithdrawStatus.failed || state.status === WithdrawStatus.rejected
    const book = (amount: number, source: number, remark: string) =>
      rider && bookRider(records, rider.id, amount, { source, order_number, remark, created_at })
    book(-money, 2, '提现')
    if (isReturned) book(money, 4, '提现驳回')
    records.delivererWithdrawals.add({
      did: rider?.id ?? 0,
      order_number,
      money,
      fee: 0.5,
      arrive_money: money - 0.5,
      status: WithdrawStatus.pending,
      source: WithdrawMethod.alipay,
      remark: '',
      created_at,
      updated_at: state.status === WithdrawStatus.pending ? 0 : created_at + 200,
      ...state,
    })
  }
}

/** Ledger entries of the kinds that the seeded orders don't bring. The last one was split to accounts. */
function seedRarerEntries(records: Records) {
  const entries = [
    [10, 50, '新人装备补贴'],
    [12, 3, '用户小费'],
    [15, -1.5, '骑手意外险'],
    [3, 4.8, '分账收入'],
  ] as const
  for (const [source, amount, remark] of entries) bookRider(records, 3, amount, { source, remark })
  records.delivererLogs.rows.at(-1)!.is_log = 1
}

/** Last week's payouts and this week's requests, and what riders report and insure. */
function seedPaperwork(records: Records, dice: Dice) {
  for (const rider of records.deliverers.rows) {
    const waits = rider.id % 4 === 0
    if (number(rider.balance) >= 20) {
      const created_at = now() - (waits ? rider.id * 900 : dice.whole(2, 6) * day)
      const earned = records.delivererLogs.rows.filter((one) => one.did === rider.id && one.created_at < created_at)
      const money = Math.floor(earned.reduce((sum, one) => sum + number(one.balance), 0) * 0.5)
      if (money < 10) continue
      const order_number = `PT${created_at}${String(rider.id).padStart(3, '0')}`
      bookRider(records, rider.id, -money, { source: 2, order_number, remark: '提现', created_at })
      records.delivererWithdrawals.add({
        did: rider.id,
        order_number,
        money,
        fee: 0,
        arrive_money: money,
        status: waits ? WithdrawStatus.pending : WithdrawStatus.approved,
        receipt_status: waits ? 0 : WithdrawPayoutStatus.arrived,
        source: rider.id % 3 === 0 ? 3 : rider.id % 3,
        remark: '',
        created_at,
        updated_at: waits ? 0 : created_at + 3600,
      })
    }
  }
  seedWithdrawalStates(records)
  seedRarerEntries(records)
  inTimeOrder(records.delivererLogs, 'did')
  const riders = records.deliverers.rows
  records.healthReports = new Table<Records['healthReports']['rows'][number]>(
    Array.from({ length: 60 }, (_, index) => ({
      did: riders[index % riders.length]!.id,
      analysis_at: now() - Math.floor(index / riders.length) * day,
      temperature: 36 + dice.whole(1, 9) / 10,
    })),
  )
  const insured = records.deliveryOrders.rows.filter((one) => one.deliverer_id && one.id % 7 === 0)
  records.insurances = new Table<Records['insurances']['rows'][number]>(
    insured.map((one, index) => ({
      did: one.deliverer_id,
      area_id: one.area_id,
      order_number: records.orders.get(one.order_id).order_number,
      transaction_id: index % 4 ? `4200${20260000 + one.id}` : '',
      insurance_id: index % 9 ? `PICC5309${100000 + one.id}` : '',
      balance: 1.5,
      platform_balance: 1,
      start_at: one.created_at,
      end_at: one.created_at + day,
    })),
  )
}

const areaItem = (records: Records, id: number) => {
  const area = records.areas.find(id)
  return area && { id, title: area.title, thumb: area.thumb }
}

/** The form comes with `id` "" for a new one. */
const saveIn =
  (name: 'hubs' | 'lockers') =>
  ({ own, records, input, areaId, source }: Call) => {
    const { area_item, id, ...sent } = input.item as Fields
    if (name === 'hubs') sent.area_id = number((area_item as Fields | undefined)?.id)
    if (source === 'AGENT') sent.area_id = areaId
    const table = records[name] as unknown as Table<{ id: number } & Fields>
    const stored = number(id) ? own(name, id) : table.add({ id: 0, area_id: areaId })
    Object.assign(stored, sent)
  }

type Key = { records: Records; row: DeliveryRow }
/** Sums up the deliveries of a period by whatever `keyOf` gives; rows without a key count nowhere. */
function statistic(call: Call, keyOf: (key: Key) => number, describe: (id: number) => Partial<DeliveryStatisticRow>) {
  const { records, input } = call
  const { start_at, end_at, area_id, is_refresh: _, floor_id: __, ...query } = input
  const groups = new Map<number, DeliveryRow[]>()
  for (const row of records.deliveryOrders.rows) {
    if (
      !visible(call, row) ||
      (number(area_id) && row.area_id !== number(area_id)) ||
      row.created_at < number(start_at) ||
      (number(end_at) && row.created_at > number(end_at))
    )
      continue
    const key = keyOf({ records, row })
    if (key) groups.set(key, [...(groups.get(key) ?? []), row])
  }
  return page(
    [...groups].map(([id, rows]) => ({ id, ...figures(records, rows), ...describe(id) })),
    query,
  )
}

function figures(records: Records, rows: DeliveryRow[]): Omit<DeliveryStatisticRow, 'id'> {
  const done = rows
    .filter((one) => one.status === DeliveryStatus.arrived || one.status === DeliveryStatus.completed)
    .map((row) => ({ row, order: records.orders.get(row.order_id) }))
  const calledBack = rows.filter((one) => one.deliverer_id && one.status === DeliveryStatus.cancelled)
  const late = done.filter(({ row, order }) => row.arrive_at > order.scheduled_time)
  const reserved = done.filter(({ order }) => order.is_scheduled === Flag.on)
  const sum = (amounts: number[]) => yuan(amounts.reduce((total, one) => total + one, 0))
  const by = (...methods: number[]) => done.filter(({ order }) => methods.includes(order.delivery_method)).length
  return {
    order_num: rows.length,
    success_num: done.length,
    delivery_sys: by(DeliveryMethod.platform),
    delivery_merchant: by(DeliveryMethod.shop),
    delivery_team: by(DeliveryMethod.aggregated),
    total_price: sum(done.map(({ order }) => number(order.order_price))),
    user_money: sum(done.map(({ order }) => number(order.pay_price))),
    fee: sum([...done.map(({ row }) => row), ...calledBack].map((row) => row.fee)),
    on_schedule_num: done.length - late.length,
    on_schedule_percent: done.length ? yuan(((done.length - late.length) / done.length) * 100) : 0,
    evaluate_delivery_time: done.length
      ? Math.round(done.reduce((total, { row }) => total + row.arrive_at - row.created_at, 0) / done.length / 60)
      : 0,
    delivery_km: sum(done.map(({ row }) => row.distance / 1000)),
    after_num: late.filter(({ order }) => order.is_scheduled !== Flag.on).length,
    reserve_num: reserved.length,
    after_reserve_num: late.length - late.filter(({ order }) => order.is_scheduled !== Flag.on).length,
    before_reserve_num: reserved.filter(({ row, order }) => row.arrive_at <= order.scheduled_time).length,
    cancel_num: rows.filter((one) => one.status === DeliveryStatus.cancelled).length,
  }
}

const briefRider = (records: Records, id: number) => {
  const rider = records.deliverers.find(id)
  return rider && { id, names: rider.names, nick_name: rider.nick_name, avatar: rider.avatar, mobile: rider.mobile }
}
const riderStatistic = (call: Call) => {
  const { real_name, mobile, ...input } = call.input
  return statistic(
    { ...call, input },
    ({ records, row }) => {
      const rider = records.deliverers.find(row.deliverer_id)
      return rider && rider.names.includes(text(real_name)) && rider.mobile.includes(text(mobile)) ? rider.id : 0
    },
    (id) => ({ deliverer: briefRider(call.records, id) }),
  )
}
/** Buildings have no orders of their own in this town: each takes those of its zone's area in turn. */
const floorStatistic = (call: Call) => {
  const { records, input } = call
  const buildings = records.floors.rows.filter(
    (one) =>
      one.level === FloorLevel.building &&
      (!number(input.floor_id) || one.id === number(input.floor_id) || one.pid === number(input.floor_id)),
  )
  return statistic(
    call,
    ({ row }) => {
      const near = buildings.filter((one) => one.area_id === row.area_id)
      return row.id % 6 === 0 && near.length ? near[(row.id / 6) % near.length]!.id : 0
    },
    (id) => {
      const { title, thumb = '', address = '' } = records.floors.get(id)
      return { floor: { id, title, thumb, address } }
    },
  )
}

const hubConfig = settings('areaHub', { is_hub: 1, is_bd: 1 }, 'area')
const insuranceConfig = settings('insurance', { is_open: 1, is_auto: 2, article_id: 3 }, 'area')
/** The figures are reckoned anew whenever they are read. */
const nothingToDo = () => undefined

/** The insurer took the rider, or still may. Nobody pays for the others. */
export const isInsured = ({ id, insurance_id }: Records['insurances']['rows'][number]) => !!insurance_id || id % 2 === 0
/** An agent sees those of his areas' riders. */
export const insurancesOf = (call: Call) =>
  call.records.insurances.rows.filter((one) => visible({ ...call, merchantId: 0 }, one))

export const deliveryNetwork: Domain = {
  seed(records, dice) {
    seedPlaces(records)
    seedBuildings(records)
    seedTripStates(records)
    seedPaperwork(records, dice)
    for (const [index, row] of records.deliveryOrders.rows
      .filter((one) => one.status === DeliveryStatus.toCollect || one.status === DeliveryStatus.atShop)
      .entries())
      if (index % 2) row.box_id = 1 + (index % 3)
  },
  forAgentsAndPlatform: {
    'GET delivery/hubList': list('hubs', {
      only: (row, { source, areaId }) => source !== 'AGENT' || row.area_id === areaId,
      show: (row, { records }) => ({
        ...row,
        area_item: areaItem(records, number(row.area_id)) ?? { id: 0, title: '', thumb: '' },
      }),
    }),
    'GET delivery/hub': ({ readable, records, input }) => {
      const { area_id, ...station } = readable('hubs', input.id)
      return { item: { ...station, area_item: areaItem(records, area_id) } }
    },
    'PUT delivery/hub': saveIn('hubs'),
    'PUT delivery/hubStatus': change('hubs', 'status'),
    'DELETE delivery/hub': remove('hubs'),
    'GET config/areaHub': hubConfig.read,
    'PUT config/areaHub': hubConfig.write,

    'GET delivery/boxList': list('lockers', {
      only: (row, { source, areaId }) => source !== 'AGENT' || row.area_id === areaId,
      show: (row, { records }) => ({ ...row, area_item: areaItem(records, number(row.area_id)) }),
    }),
    'GET delivery/box': ({ readable, records, input }) => {
      const locker = readable('lockers', input.id)
      return { item: { ...locker, area: areaItem(records, locker.area_id) ?? { id: 0, title: '' } } }
    },
    'PUT delivery/box': saveIn('lockers'),
    'DELETE delivery/box': remove('lockers'),
    'GET delivery/boxDeviceInfo': ({ readable, input }) => {
      const { id, device_id, title, status } = readable('lockers', input.id)
      const place = lockerPlaces[id - 1] ?? pointAt(0, 0.5)
      return {
        deviceId: status === Flag.on ? device_id : '',
        deviceName: title,
        smallTotal: 24,
        small: 15,
        bigTotal: 8,
        big: 6,
        lgdeLade: JSON.stringify([place.lng, place.lat]),
      }
    },
    'GET delivery/boxOrderList': (call) => {
      const { records, input } = call
      const stamp = (at: number) =>
        new Date(at * 1000 - new Date().getTimezoneOffset() * 60_000).toISOString().slice(0, 19).replace('T', ' ')
      const rows = records.deliveryOrders.rows
        .filter((one) => one.status === DeliveryStatus.completed && one.id % 12 === number(input.id))
        .reverse()
        .map((one): LockerOrder & { created_at: number } => ({
          shopOrderId: records.orders.get(one.order_id).order_number,
          cellId: String(1 + (one.id % 32)).padStart(2, '0'),
          createTime: stamp(one.created_at),
          expiryTime: stamp(one.created_at + 7200),
          status: one.created_at > now() - 7200 ? 1 : one.id % 24 ? 2 : 3,
          created_at: one.created_at,
        }))
      const { items: data, total } = page(rows, {
        ...input,
        id: '',
        start: input.start ?? input.timeStart,
        end: input.end ?? input.timeEnd,
      })
      return { data, total }
    },

    'GET delivery/orderBoxList': ({ records, input, areaId }) =>
      page(
        records.orderBoxes.rows
          .filter((one) => one.area_id === areaId)
          .map(({ deliverer_id, area_id: _, ...box }) => ({
            ...box,
            deliverer: briefRider(records, deliverer_id),
            order_num: records.deliveryOrders.rows.filter((one) => one.box_id === box.id).length,
          })),
        input,
      ),
    'POST delivery/orderBox': ({ records, input, areaId }) => {
      records.orderBoxes.add({ title: text(input.title), thumb: text(input.thumb), deliverer_id: 0, area_id: areaId })
    },
    'PUT delivery/orderBox': change('orderBoxes', 'title', 'thumb'),
    'DELETE delivery/orderBox': ({ own, records, input }) => {
      const { id } = own('orderBoxes', input.id)
      records.orderBoxes.remove([id])
      for (const one of records.deliveryOrders.rows) if (one.box_id === id) one.box_id = 0
    },
    'POST delivery/orderBoxBind': ({ records, input }) => {
      const numbers = many(input.order_list).map(text)
      for (const one of records.deliveryOrders.rows)
        if (numbers.includes(showDelivery(records, one).order_number))
          one.box_id = number(input.un_bind) === Flag.on ? 0 : number(input.id)
    },
    'POST delivery/orderBoxBindDeliverer': ({ own, input }) => {
      own('orderBoxes', input.id).deliverer_id = number(input.deliverer_id)
    },

    'GET delivery/healthList': (call) =>
      page(
        call.records.healthReports.rows
          .filter(({ did }) => visibleRider(call, { id: did }))
          .map((one) => ({ ...one, deliverer: briefRider(call.records, one.did) })),
        call.input,
        'analysis_at',
      ),
    'GET config/insurance': insuranceConfig.read,
    'PUT config/insurance': insuranceConfig.write,
    'GET delivery/insuranceList': (call) =>
      page(
        insurancesOf(call)
          .map((one) => ({
            ...one,
            deliverer: briefRider(call.records, one.did),
            area: areaItem(call.records, one.area_id),
          }))
          .reverse(),
        call.input,
        'start_at',
      ),
    'GET open/insuranceStatistic': (call) => {
      const { input } = call
      const rows = insurancesOf(call).filter(
        (one) =>
          isInsured(one) &&
          one.start_at >= number(input.start_at) &&
          (!number(input.end_at) || one.start_at <= number(input.end_at)),
      )
      const [riders, platform] = [yuan(rows.length * 1.5), rows.length]
      return {
        total: new Set(rows.map((one) => one.did)).size,
        fee: yuan(riders + platform),
        platform_pay: platform,
        deliverer_pay: riders,
      }
    },

    'GET delivery/statistic': riderStatistic,
    'GET delivery/refreshStatistic': nothingToDo,
    'GET delivery/floorStatistic': floorStatistic,
    'GET delivery/refreshFloorStatistic': nothingToDo,
    'GET delivery/teamStatistic': (call) =>
      statistic(
        call,
        ({ records, row }) =>
          row.team_id ||
          records.delivererBindings.rows.find(
            (one) => one.types === DelivererScope.team && one.deliverer_id === row.deliverer_id,
          )?.team_id ||
          0,
        (id) => {
          const team = call.records.deliveryTeams.find(id)
          return { team: team && { id, title: team.title, thumb: team.thumb, mobile: team.mobile } }
        },
      ),
    'GET delivery/refreshTeamStatistic': nothingToDo,
  },
}
