import { store } from '@/store'

/** The account with the shop or area in which it works. */
export function workplace() {
  const { app, admin, agent, merchant } = store.state
  return [app.source, admin.id, agent.areaId, merchant.merchantId].join('/')
}

/** Agents and shops write to nobody before they have chosen where they work. */
export function hasWorkplace() {
  const { app, agent, merchant } = store.state
  return app.source === 'SYS' || !!(agent.areaId || merchant.merchantId)
}
