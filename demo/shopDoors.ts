import { many, number, Refusal, type Call, type Endpoint, type Fields } from './kit'
import { findMerchant, isOthers, maySee } from './whose'

/** The shops and areas that a request names. */
function ownersNamed({ source, records, input }: Call) {
  const item = (input.item ?? {}) as Fields
  const shops = [
    ...[input.merchant_id, input.merchant_ids, item.merchant_id].flatMap(many).map(number),
    ...many(input.goods_id).map((id) => records.goods.find(id)?.merchant_id),
  ]
  const areas = source === 'AGENT' ? [input.area_id, input.area_ids, item.area_id].flatMap(many).map(number) : []
  return [...shops.map((merchant_id) => ({ merchant_id })), ...areas.map((area_id) => ({ area_id }))]
}

/**
 * Refuses agents and shops what isn't for them, and whoever is elsewhere. A shop's account holds the same permission codes
 * as the platform's people, for its own console.
 */
export function refuseElsewhere(call: Call, audience: Endpoint['audience']) {
  const { source, account, merchantId, areaId, records } = call
  if (source === 'SYS') return
  const shop = findMerchant(records, merchantId)
  const isElsewhere =
    source === 'AGENT' ? areaId && !account.area_ids.includes(areaId) : merchantId && !(shop && maySee(shop, call))
  if (isElsewhere) throw new Refusal('没有权限', 40003)
  const isFor =
    source === 'AGENT'
      ? audience !== 'forPlatform'
      : audience === 'forEverybody' || (audience === 'forShops' && merchantId)
  if (!isFor) throw new Refusal(source === 'AGENT' ? '由平台统一设置，代理不能修改' : '没有权限')
  if (ownersNamed(call).some((one) => isOthers(call, one))) throw new Refusal('没有权限')
}
