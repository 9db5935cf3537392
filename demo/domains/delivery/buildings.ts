import type { FloorNode } from '@/api/DeliveryApi'
import { FloorLevel } from '@/api/codes/delivery'
import { Flag } from '@/api/codes/flag'
import { Gender } from '@/api/codes/member'
import { many, number, page, Refusal, settings, Table, text, type Call, type Domain } from '../../kit'
import type { Records } from '../../platform'
import { pointAt, town } from '../../town'
import type { DeliveryRow } from '../orders/orderRecords'

const zones = [
  { title: '科创园区', area_id: 2, at: [3.2, 1.5], floors: 6, buildings: ['创新大厦', '金融中心'] },
  { title: '青禾大学', area_id: 1, at: [-3.4, 0.8], floors: 6, buildings: ['梅园宿舍', '图书馆', '第一教学楼'] },
  { title: '市民中心', area_id: 0, at: [0.3, 0.2], floors: 2, buildings: ['政务大厅', '档案馆', '会议中心'] },
  { title: '滨河新村', area_id: 0, at: [1.1, -0.9], floors: 0, buildings: ['一号楼'] },
] as const

export function seedBuildings(records: Records) {
  // A floor lies where its building does.
  records.floors = new Table([], ({ area_id, pid }, { floors }) => [{ area_id: area_id ?? floors.find(pid)?.area_id }])
  for (const [index, { title, area_id, at, floors, buildings }] of zones.entries()) {
    const place = (step: number) => ({
      ...pointAt(at[0] + step * 0.14, at[1] - step * 0.08),
      province: town.province,
      city: town.city,
      district: '青禾区',
      sort: 0,
      area_id,
    })
    const zone = records.floors.add({
      ...place(0),
      pid: 0,
      level: FloorLevel.zone,
      status: 1,
      title,
      address: `${town.city}${title}`,
      thumb: floors ? `demo/area-0${1 + (index % 3)}.webp` : '',
      floor_plan: floors ? `demo/area-0${1 + ((index + 1) % 3)}.webp` : '',
      initial: title === '市民中心' ? 1 : 2,
    })
    for (const [step, building] of buildings.entries()) {
      const { id } = records.floors.add({
        ...place(step),
        pid: zone.id,
        level: FloorLevel.building,
        status: area_id ? 1 : step + 1,
        title: building,
        address: `${town.city}${title}${building}`,
      })
      const gender = building.includes('宿舍') ? Gender.female : Gender.unknown
      for (let floor = 1; floor <= floors; floor++)
        records.floors.add({ pid: id, level: FloorLevel.floor, title: `${floor}层`, floor, status: 1, sort: 0, gender })
    }
  }
}

const below = (records: Records, id: number) => records.floors.rows.filter((one) => one.pid === id)

/** A node's id with those of all nodes under it. */
export const floorsIn = (records: Records, id: number): number[] => [
  id,
  ...below(records, id).flatMap((one) => floorsIn(records, one.id)),
]

/** Whether a delivery ends in a zone, building or floor. Every sixth goes to one of its area's buildings, in turn. */
export function goesTo(records: Records, delivery: DeliveryRow, nodeId: number) {
  if (delivery.id % 6) return false
  const near = records.floors.rows.filter(
    (one) => one.level === FloorLevel.building && one.area_id === delivery.area_id,
  )
  const building = near[(delivery.id / 6) % near.length]
  if (!building) return false
  const floors = below(records, building.id)
  return [building.pid, building.id, floors[Math.floor(delivery.id / 36) % floors.length]?.id].includes(nodeId)
}

function floorList({ records, input, source, areaId }: Call) {
  const { level, floor_id, area_id, ...query } = input
  const area = source === 'AGENT' ? areaId : area_id
  const inOrder = (rows: Omit<FloorNode, 'items'>[]) => rows.sort((a, b) => number(b.sort) - number(a.sort))
  const rows = records.floors.rows.filter(
    (one) =>
      (!number(level) || one.level === number(level)) &&
      (!number(floor_id) || one.pid === number(floor_id)) &&
      (number(level) !== FloorLevel.zone || text(area) === '' || one.area_id === number(area)),
  )
  return page(
    inOrder(rows).map((one) =>
      one.level === FloorLevel.building ? { ...one, items: inOrder(below(records, one.id)) } : one,
    ),
    query,
  )
}

function saveFloor({ own, records, input, source, areaId }: Call) {
  const { items: _, ...sent } = (input.item ?? input) as Partial<FloorNode>
  if (sent.id) return void Object.assign(own('floors', sent.id), sent)
  const parent = number(sent.pid) ? own('floors', sent.pid) : undefined
  if (number(sent.level ?? FloorLevel.zone) !== (parent?.level ?? 0) + 1) throw new Refusal('上级楼宇不正确')
  const area_id = parent?.area_id ?? (source === 'AGENT' ? areaId : number(sent.area_id))
  records.floors.add({ level: FloorLevel.zone, title: '', status: 1, ...sent, pid: parent?.id ?? 0, area_id, id: 0 })
}

/** With `is_del` 1 the addresses in it go too; otherwise they stay as plain ones. */
function removeFloor({ own, records, input }: Call) {
  const gone = floorsIn(records, own('floors', input.id).id)
  const addresses = records.addresses.rows.filter((one) => gone.includes(number(one.floor_id)))
  if (number(input.is_del) === Flag.on) records.addresses.remove(addresses.map(({ id }) => id))
  else for (const address of addresses) address.floor_id = 0
  records.floors.remove(gone)
}

const floorConfig = settings('floor', { is_floor: 1, only_floor_address: 2 }, 'area')

export const buildings: Domain = {
  forEverybody: {
    'GET delivery/floorList': floorList,
    'GET config/floor': floorConfig.read,
  },
  forAgentsAndPlatform: {
    'POST delivery/floor': saveFloor,
    'PUT delivery/floor': saveFloor,
    'POST delivery/floorList': (call) => {
      for (const item of many(call.input.items)) saveFloor({ ...call, input: { item } })
    },
    'PUT delivery/floorAreaId': ({ own, records, input }) => {
      for (const id of many(input.ids).flatMap((zone) => floorsIn(records, own('floors', zone).id)))
        records.floors.get(id).area_id = number(input.area_id)
    },
    'DELETE delivery/floor': removeFloor,
    'PUT config/floor': floorConfig.write,
  },
}
