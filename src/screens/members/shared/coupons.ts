import { elPermission } from '@/store/access'

export const mayGiveCoupons = () => elPermission(['AddRedPacketLogByAdmin'])
