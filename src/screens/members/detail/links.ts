import { openOwnPage } from '@/core/browser'
import { elSource } from '@/store/access'

// Each opens in a new window, so the detail stays where it is.
export const memberPath = (id: number) => `/takeout/member/detail/${id}`
export const openMember = (id: number) => openOwnPage(`/#${memberPath(id)}`)
export const openOrder = (id: number) =>
  openOwnPage(`/#/${elSource(['MERCHANT']) ? 'business' : 'takeout'}/order/detail?order_id=${id}`)
export const openShop = (id: number) => openOwnPage(`/#/business/index?mid=${id}`)
