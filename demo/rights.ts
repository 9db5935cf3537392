import type { Merchant } from '@/api/MerchantApi'
import type { Call, Endpoint, Fields, Row, RowOf, Table, TableName } from './kit'
import type { Records } from './platform'

/*
 * What becomes of a request by a shop or an agent. The platform's people may do everything.
 * 1. `admit` refuses it where the endpoint isn't for them, and where it names a shop or area of others.
 * 2. The endpoint takes the record that it changes from `call.own`, which refuses others' and the platform's, and what it
 *    shows from `call.readable` or `call.allReadable`, which leave out others'. `list`, `item`, `save`, `change` and
 *    `remove` do so by themselves.
 */

/** A refusal as the back end words it: the console shows the text. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code = 40000,
    readonly status = 200,
  ) {
    super(message)
  }
}

/** A shop's account holds the same permission codes as the platform's people, for its own console: they don't tell here. */
export function admit(call: Call, audience: Endpoint['audience']) {
  const { source, account, merchantId, areaId, records } = call
  if (source === 'SYS') return
  const shop = findMerchant(records, merchantId)
  // An agent may have a shop of his other area open.
  const isInOwnShop = shop && isOwnShop({ ...call, areaId: 0 }, shop)
  if (source === 'AGENT') {
    if (areaId && !account.area_ids.includes(areaId)) throw new Refusal('没有权限', 40003)
    if (audience === 'forPlatform') throw new Refusal('由平台统一设置，代理不能修改')
    // What is meant for a shop that has left his areas must not be done to all that he still has.
    if (merchantId && !isInOwnShop && audience !== 'alsoWithoutShop') throw new Refusal('没有权限', 40003)
    // His console goes on naming it.
    if (!isInOwnShop) call.merchantId = 0
  } else {
    if (merchantId && !isInOwnShop) throw new Refusal('没有权限', 40003)
    if (audience !== 'alsoWithoutShop' && !(audience === 'forEverybody' && merchantId)) throw new Refusal('没有权限')
  }
  if (ownersNamed(call).some((one) => isOthers(call, one))) throw new Refusal('没有权限')
}

/** The shops and areas that a request names. */
function ownersNamed({ source, records, input }: Call): Owner[] {
  const item = (input.item ?? {}) as Fields
  const shops = [
    ...[input.merchant_id, input.merchant_ids, item.merchant_id].flat().map(Number),
    ...[input.goods_id].flat().map((id) => records.goods.find(id)?.merchant_id),
  ]
  const areas = source === 'AGENT' ? [input.area_id, input.area_ids, item.area_id].flat().map(Number) : []
  return [...shops.map((merchant_id) => ({ merchant_id })), ...areas.map((area_id) => ({ area_id }))]
}

/** To whom a record belongs. One that names nobody is the platform's. */
export interface Owner {
  merchant_id?: unknown
  area_id?: unknown
  agent_id?: unknown
}
export const isPlatforms = ({ merchant_id, area_id, agent_id }: Owner) => !merchant_id && !area_id && !agent_id

/** A shop wherever it stands: in service, applying, or in the recycle bin. */
export const findMerchant = (records: Records, id: unknown) =>
  records.merchants.find(id) ?? records.applicants.find(id) ?? records.removedMerchants.find(id)

/** An agent works in one of his areas at a time, and sees its shops. What belongs to an area itself he sees in all of his. */
const isInAgentsArea = ({ account, areaId }: Call, { area_id }: Merchant) =>
  account.area_ids.includes(area_id) && (!areaId || areaId === area_id)

/** Whether the caller looks after this shop. */
export function isOwnShop(call: Call, shop: Merchant) {
  const { account, source, records, merchantId } = call
  const { id, pid } = shop
  // In the console of a main store he looks after its branches too, wherever they lie.
  const main = pid && pid === merchantId ? records.merchants.find(pid) : undefined
  if (source === 'AGENT') return [shop, main].some((one) => one && isInAgentsArea(call, one))
  return source === 'SYS' || account.merchant_ids.includes(id) || account.merchant_ids.includes(pid)
}

function isOwn(call: Call, { merchant_id, area_id, agent_id }: Owner) {
  const { source, account, records } = call
  const shop = findMerchant(records, merchant_id)
  if (shop) return isOwnShop(call, shop)
  return (
    source === 'AGENT' &&
    (account.area_ids.includes(Number(area_id)) || (Boolean(agent_id) && agent_id === account.agent_id))
  )
}

/** Whose a record with these owners is, for the caller. */
export function whose(call: Call, owners: Owner[]) {
  if (call.source === 'SYS') return 'own'
  if (owners.every(isPlatforms)) return 'platform'
  return owners.some((one) => isOwn(call, one)) ? 'own' : 'others'
}
export const isOthers = (call: Call, owner: Owner) => whose(call, [owner]) === 'others'

const tableOf = (call: Call, name: TableName) => call.records[name] as unknown as Table<Row & Fields>
const isOthersRecord = (call: Call, name: TableName, row: Row & Fields) =>
  whose(call, tableOf(call, name).ownersOf(row, call.records)) === 'others'

export function refuseChange(call: Call, name: TableName, row: Row & Fields) {
  const side = whose(call, tableOf(call, name).ownersOf(row, call.records))
  if (side !== 'own') throw new Refusal(side === 'platform' ? '由平台管理，不能修改' : '没有权限')
}
export function ownRecord<Name extends TableName>(call: Call, name: Name, id: unknown) {
  const row = tableOf(call, name).get(id)
  refuseChange(call, name, row)
  return row as unknown as RowOf<Name>
}
export function readableRecord<Name extends TableName>(call: Call, name: Name, id: unknown) {
  const row = tableOf(call, name).get(id)
  if (isOthersRecord(call, name, row)) throw new Refusal('没有权限')
  return row as unknown as RowOf<Name>
}

export const readableRecords = <Name extends TableName>(call: Call, name: Name) =>
  tableOf(call, name).rows.filter((row) => !isOthersRecord(call, name, row)) as unknown as RowOf<Name>[]

/** What belongs to no shop is the platform's. */
export function refusePlatforms({ source, merchantId }: Call, shop = merchantId) {
  if (source !== 'SYS' && !shop) throw new Refusal('由平台统一设置，不能修改')
}

/** What an agent adds or sets outside a shop belongs to his area; when he names none of his, to the first. */
export const areaOfAgent = ({ source, merchantId, account, areaId }: Call) =>
  source === 'AGENT' && !merchantId ? areaId || account.area_ids[0]! : 0
