import type { CodeTable, IconEntry } from '@/core/codeTable'
import { outsidePlatforms, type OutsidePlatform } from '@/screens/orders/shared/codes'

// A delivery order's states, refund bearers and legs are in `orders/shared`: the order screens show them too.

export const paidByShop = 3
export const deliveryPayKinds: CodeTable<IconEntry> = {
  0: { title: '-' },
  1: { title: '已付款', icon: 'wxpay' },
  2: { title: '货到付款', icon: 'alipay' },
  [paidByShop]: { title: '商户自付款' },
}

/** A refund of the carried order. Other codes show nothing. */
export const deliveryRefundStatuses: CodeTable = {
  1: { title: '退款审核通过' },
  2: { title: '退款待配送确认' },
  3: { title: '退款审核中' },
}

/** Where a delivery order came from. */
export const externalOrderPlatforms: CodeTable<OutsidePlatform> = {
  ...outsidePlatforms,
  99: { title: '平台', background: '#40a0ff', color: '#000' },
  119: { title: '京东', background: '#ff0F23', color: '#fff', logo: 'assets/sv/jd.png' },
}
export const externalOrderPlatformOrder = [99, 101, 102, 117, 119, 118, 103]
