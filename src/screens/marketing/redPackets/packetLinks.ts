import { openOwnPage } from '@/core/browser'
import { store } from '@/store'
import { elSource } from '@/store/access'
import { currentSide } from '../form/side'
import { marketingPath } from '../shared/activityRoutes'

export const packetPath = (id: number) => marketingPath(currentSide(), `red_packet/getRedPacket/${id}`)

export const packagePath = (path: string) =>
  `/${currentSide() === 'shop' ? 'business' : 'takeout'}/marketing/redCombo/${path}`

/** Opens an address of the current side in a new window, which takes the shop from `mid`. */
export function openOnThisSide(path: string) {
  const { merchantId } = store.getters
  openOwnPage(`/#${path}${merchantId ? `?mid=${merchantId}` : ''}`)
}

export function openOrder(order: { order_id: string } | { order_number: string }) {
  openOwnPage(`/#/${elSource(['MERCHANT']) ? 'business' : 'takeout'}/order/detail?${new URLSearchParams(order)}`)
}
