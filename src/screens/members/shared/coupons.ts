import { hasAreaComponent } from '@/components/lazy/areaComponents'
import { elPermission } from '@/store/access'

export const mayGiveCoupons = () => hasAreaComponent('SendCoupon') && elPermission(['AddRedPacketLogByAdmin'])
