import type { Order } from '@/api/OrderApi'

const kinds = [
  { name: 'merchant', tag: '商户红包' },
  { name: 'platform', tag: '平台红包' },
  { name: 'delivery', tag: '配送红包' },
] as const

/** The red packets that an order's settlement names, each with the field by which a request withdraws it. */
export const redLogsOf = (order: Order | undefined) =>
  kinds.flatMap(({ name, tag }) => {
    const item = order?.item
    const id = item?.[`${name}_red_log_id`]
    if (!id) return []
    const withdrawal = `refund_${name}_red_log_id` as const
    return [{ id, tag, title: item[`${name}_red_title`], money: item[`${name}_red_price`], withdrawal }]
  })
export type AppliedRedPacket = ReturnType<typeof redLogsOf>[number]
