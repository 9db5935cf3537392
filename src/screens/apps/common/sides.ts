import { AppSide } from '@/api/codes/settings'

/** The three clients. The key is also their `channel` at the packaging service. */
export const sides = {
  user: { title: '用户端', types: AppSide.member },
  merchant: { title: '商户端', types: AppSide.merchant },
  delivery: { title: '配送端', types: AppSide.delivery },
}
export type Side = keyof typeof sides
