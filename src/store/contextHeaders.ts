/*
 * Reads the store anew at each call, so a change of shop shows in the next headers. An empty token
 * or an id of 0 leaves its header out.
 */
import { store } from './index'

/** Account, shop and area headers, sent with every request. */
export function contextHeaders(): Record<string, string> {
  const { admin, merchant, agent, app } = store.state
  const headers: Record<string, string> = { 'X-Module': app.mod, 'X-Source': app.source }
  if (admin.token) headers['X-Token'] = admin.token
  if (merchant.merchantId) headers['Merchant-ID'] = String(merchant.merchantId)
  if (agent.areaId) headers['X-Area'] = String(agent.areaId)
  return headers
}
