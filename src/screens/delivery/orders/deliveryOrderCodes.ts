import { DeliveryPayKind } from '@/api/codes/delivery'
import { HubRefundStatus } from '@/api/codes/order'
import type { CodeTable, IconEntry } from '@/core/codeTable'
import { outsidePlatforms, type OutsidePlatform } from '@/screens/orders/shared/codes'

// A delivery order's states, refund bearers and legs are in `orders/shared`: the order screens show them too.

export const deliveryPayKinds: CodeTable<IconEntry> = {
  [DeliveryPayKind.none]: { title: '-' },
  [DeliveryPayKind.paid]: { title: '已付款', icon: 'wxpay' },
  [DeliveryPayKind.onDelivery]: { title: '货到付款', icon: 'alipay' },
  [DeliveryPayKind.byShop]: { title: '商户自付款' },
}

/** A refund of the carried order. Other codes show nothing. */
export const deliveryRefundStatuses: CodeTable = {
  [HubRefundStatus.approved]: { title: '退款审核通过' },
  [HubRefundStatus.toConfirm]: { title: '退款待配送确认' },
  [HubRefundStatus.pending]: { title: '退款审核中' },
}

/** Where a delivery order came from. */
export const externalOrderPlatforms: CodeTable<OutsidePlatform> = {
  ...outsidePlatforms,
  99: { title: '平台', background: '#40a0ff', color: '#000' },
  119: { title: '京东', background: '#ff0F23', color: '#fff', logo: 'assets/sv/jd.png' },
}
export const externalOrderPlatformOrder = [99, 101, 102, 117, 119, 118, 103]
