import { DeliveryFeeType } from '@/api/codes/delivery'
import { Flag } from '@/api/codes/flag'
import { lacksPrice, type DeliveryZone } from './zone'

export type ZoneMode = 'default' | 'team'

/** What is told of a zone's fees, line by line. */
export function feeLines(zone: DeliveryZone, mode: ZoneMode): string[] {
  const lines =
    mode === 'team'
      ? [
          `服务费/小费发放比例 ${zone.tip_percent || 0}%`,
          `平台补贴 ${zone.subsidy || 0}元`,
          `商户溢价 ${zone.add_price || 0}元`,
        ]
      : [`起送价 ${zone.start_fee || 0}元`, `商户额外承担 ${zone.merchant_mul_delivery_fee || 0}元`]
  const fee = {
    [DeliveryFeeType.fixed]: `配送费 ${zone.deliver_fee || 0}元`,
    [DeliveryFeeType.byDistance]: `按距离计算 基础配送费 ${zone.type_distance_min || 0}`,
    [DeliveryFeeType.deliveryShare]: `按订单配送费计算 基础配送费 ${zone.type_distance_min || 0}`,
    [DeliveryFeeType.orderShare]: `按订单费用 ${zone.type_order_percent || 0}%`,
  }[zone.delivery_type]
  if (fee) lines.push(lacksPrice(zone) ? '配送费未设置' : fee)
  if (mode === 'default' && zone.free_status === Flag.on) {
    lines.push(
      `订单距离 ${zone.free_delivery_fee_km || 0} 公里内 满 ${zone.free_delivery_fee || 0} 元免配送费，平台承担 ${zone.free_pay_platform || 0}%`,
    )
  }
  return [...lines, `优先级 ${zone.sort || 0}`]
}
