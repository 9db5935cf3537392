/*
 * Supplies the starting values of an app binding's form and the body sent when it is saved; the
 * callback fields listed here also become the empty keys of a new form's values.
 */
import type { AppBind } from '@/api/DeveloperApi'

export type AppBindForm = Partial<AppBind>

export const callbacks = [
  ['update_status_url', '更新订单状态'],
  ['update_deliverer_loc_url', '上传配送定位'],
  ['accept_order_url', '商户接单'],
  ['meal_order_url', '商户出餐'],
  ['success_order_url', '订单送达'],
] as const

export const blankAppBind = (): AppBindForm => ({
  platform_pull_rake: {},
  isv_pull_rake: {},
  isv_push_rake: {},
  values: Object.fromEntries(callbacks.map(([field]) => [field, ''])),
})

/** App type 0 means none, and isn't sent. */
export const appBindBody = (form: AppBindForm): AppBindForm => ({ ...form, app_type_id: form.app_type_id || undefined })
