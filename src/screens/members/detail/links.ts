import { openOwnPage } from '@/core/browser'
import { elSource } from '@/store/access'

// Each opens in a new window, so the detail stays where it is.
export const openMember = (id: number) => openOwnPage(`/#/takeout/member/detail/${id}`)
export const openOrder = (id: number) =>
  openOwnPage(`/#/${elSource(['MERCHANT']) ? 'business' : 'takeout'}/order/detail?order_id=${id}`)
export const openShop = (id: number) => openOwnPage(`/#/business/index?mid=${id}`)
