import type { VipOrder } from '@/api/MarketingApi'
import { VipSaleStatus } from '@/api/codes/marketing'
import { Flag } from '@/api/codes/flag'
import { payTypes } from '@/components/codes/payTypes'
import type { CodeTable } from '@/core/codeTable'

const { paid, paying, cancelled, refunded } = VipSaleStatus
export const vipOrderStatuses: CodeTable = {
  [paid]: { title: '已支付', type: 'success' },
  [paying]: { title: '支付中', type: 'warning' },
  [cancelled]: { title: '已取消', type: 'danger' },
  [refunded]: { title: '已退款', type: 'info' },
}
export const mayBan = ({ status }: VipOrder) => status === paid || status === refunded

/** No way to pay: in the filter it stands for what the platform gave away. */
const granted = 999
export const filterPayTypes: CodeTable = { ...payTypes, [granted]: { title: '系统发放' } }
export const filterPayTypeOrder = [granted, ...Object.keys(payTypes).map(Number).filter(Boolean)]

export const payTypeQuery = (pay_types: number | undefined) =>
  pay_types === granted ? { is_platform: 1, pay_types: undefined } : { is_platform: Flag.off, pay_types }

/** A user's id travels as the number that the text begins with; NaN when it begins with none. */
export const keywordQuery = <Fields extends { uid?: string }>({ uid, ...others }: Fields) => ({
  ...others,
  uid: uid ? Number.parseInt(uid, 10) : undefined,
})
