import type { Member } from '@/api/MemberApi'

/** Who gets a takeout order that is taken at the counter. */
export interface CashierReceiver {
  name: string
  mobile: string
  gender?: number
  longitude: number
  latitude: number
  province: string
  city: string
  district: string
  /** The whole address, or in a building the room. */
  address: string
  floor_id?: number
  floor?: number
  storey_title?: string
  building_title?: string
  floor_title?: string
  poi_address?: string
  uid?: number
}

export const emptyReceiver = (): CashierReceiver => ({
  name: '',
  mobile: '',
  longitude: 0,
  latitude: 0,
  province: '',
  city: '',
  district: '',
  address: '',
})

export const addressType = { ordinary: 1, building: 2 }

/** What is filled in and chosen for the receiver. */
export interface ReceiverForm {
  type: number
  member?: Pick<Member, 'id' | 'user_id' | 'user_name' | 'avatar' | 'mobile'>
  fields: CashierReceiver
  /** The part of the address that came with a chosen place. The rest, such as the door, was typed. */
  place?: string
}
export const blankReceiverForm = (): ReceiverForm => ({ type: addressType.ordinary, fields: emptyReceiver() })

/** An address as a rider reads it. */
export function deliveryText(receiver: CashierReceiver): string {
  const { floor_id, poi_address, storey_title, building_title, floor_title, floor, address } = receiver
  if (!floor_id) return address
  const place = poi_address ? [poi_address] : [storey_title, building_title, floor_title || `${floor}层`]
  return [...place, address].join(' ')
}

/** The receiver as the order has him. */
export const receiverOf = ({ fields, member }: ReceiverForm): CashierReceiver => ({
  ...fields,
  uid: fields.uid || member?.user_id || member?.id,
  address: deliveryText(fields),
})
