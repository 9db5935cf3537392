import { createFloor, updateFloor, type FloorNode } from '@/api/DeliveryApi'
import { FloorLevel } from '@/api/codes/delivery'
import type { PickedPlace } from '@/components/map/pickedPlace'
import type { CodeTable } from '@/core/codeTable'

export type NodeForm = Partial<FloorNode>

export const savedNotices = ['添加成功', '修改成功'] as const

export const buildingStatuses: CodeTable = {
  1: { title: '启用', type: 'success' },
  2: { title: '隐藏', type: 'warning' },
  3: { title: '禁用', type: 'info' },
}
export const floorGenders: CodeTable = { 0: { title: '-' }, 1: { title: '男' }, 2: { title: '女' } }

const newNode = { title: '', sort: 0, status: 1 }
export const newZone = (): NodeForm => ({ ...newNode, level: FloorLevel.zone, pid: 0, thumb: '', floor_plan: '' })
export const newBuilding = (zoneId: number): NodeForm => ({
  ...newNode,
  level: FloorLevel.building,
  pid: zoneId,
  address: '',
})

/** The floor that follows a building's own, and those `added` to it so far. */
export const nextFloor = (building: Pick<FloorNode, 'id' | 'items'>, added = 0): NodeForm => ({
  ...newNode,
  level: FloorLevel.floor,
  pid: building.id,
  floor: (building.items?.length ?? 0) + added + 1,
  gender: 0,
})

/** A node for an editor: the stored 0 of a missing map point shows as an empty field. */
export const formOf = (node: FloorNode): NodeForm => ({
  ...node,
  lng: node.lng || undefined,
  lat: node.lat || undefined,
})

/** Stores a node. Numbers that were left empty go as 0. */
export function saveNode(node: NodeForm) {
  const item = { ...node, sort: Number(node.sort) || 0, lng: Number(node.lng) || 0, lat: Number(node.lat) || 0 }
  return node.id ? updateFloor({ item }) : createFloor({ item })
}

export function takePlace(node: NodeForm, { province, city, district, address }: PickedPlace) {
  Object.assign(node, { province, city, district, address })
}
