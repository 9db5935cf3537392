import type { Merchant } from '@/api/MerchantApi'
import type { Call } from './kit'
import type { Records } from './platform'

/** To whom a record belongs. One that names nobody is the platform's. */
export interface Owner {
  merchant_id?: unknown
  area_id?: unknown
  agent_id?: unknown
}

/** A shop wherever it stands: in service, applying, or in the recycle bin. */
export const findMerchant = (records: Records, id: unknown) =>
  records.merchants.find(id) ?? records.applicants.find(id) ?? records.removedMerchants.find(id)

/** An agent works in one of his areas at a time. */
const isInAgentsArea = ({ area_id }: Merchant, { account, areaId }: Call) =>
  account.area_ids.includes(area_id) && (!areaId || areaId === area_id)

export function maySee(shop: Merchant, call: Call) {
  const { account, source, records, merchantId } = call
  const { id, pid } = shop
  // In the console of a main store he looks after its branches too, wherever they lie.
  const main = pid && pid === merchantId ? records.merchants.find(pid) : undefined
  if (source === 'AGENT') return [shop, main].some((one) => one && isInAgentsArea(one, call))
  return source === 'SYS' || account.merchant_ids.includes(id) || account.merchant_ids.includes(pid)
}

export const isPlatforms = ({ merchant_id, area_id, agent_id }: Owner) => !merchant_id && !area_id && !agent_id

/** Whether the caller looks after this shop, area or agent. */
export function isOwn(call: Call, { merchant_id, area_id, agent_id }: Owner) {
  const { source, account, records } = call
  if (source === 'SYS') return true
  const shop = findMerchant(records, merchant_id)
  if (shop) return maySee(shop, call)
  return (
    source === 'AGENT' &&
    (account.area_ids.includes(Number(area_id)) || (Boolean(agent_id) && agent_id === account.agent_id))
  )
}
export const isOthers = (call: Call, owner: Owner) => !isPlatforms(owner) && !isOwn(call, owner)
