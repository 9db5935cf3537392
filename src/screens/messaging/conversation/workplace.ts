import { store } from '@/store'

/** The account with the shop or area in which it works. */
export function workplace() {
  const { app, admin, agent, merchant } = store.state
  return [app.source, admin.id, agent.areaId, merchant.merchantId].join('/')
}
