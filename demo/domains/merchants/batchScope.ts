import { DeliveryMethod } from '@/api/codes/order'
import { MerchantBatchScope } from '@/api/codes/reach'
import { many, number, text, type Call, type Fields } from '../../kit'
import { isOwnShop } from '../../rights'

/** The shops that a batch setting is meant for. An agent reaches only those of his areas. */
export function shopsInScope(call: Call) {
  const { records, input, areaId } = call
  const merchantIds = many(input.merchant_ids).map(number)
  const areaIds = many(input.area_ids).map(number)
  return records.merchants.rows.filter((shop) => {
    if ((areaId && shop.area_id !== areaId) || !isOwnShop(call, shop)) return false
    const isDelivered = () => records.merchantConfigs.find(shop.id)?.delivery_method === DeliveryMethod.platform
    const matches: Record<number, () => boolean> = {
      [MerchantBatchScope.platformDelivery]: isDelivered,
      [MerchantBatchScope.ownDelivery]: () => !isDelivered(),
      [MerchantBatchScope.all]: () => true,
      [MerchantBatchScope.merchants]: () => merchantIds.includes(shop.id),
      [MerchantBatchScope.areas]: () => !areaIds.length || areaIds.includes(shop.area_id),
      // A shop of a category also belongs to the one above it.
      [MerchantBatchScope.category]: () =>
        !!input.bd_id &&
        [shop.first_type_id, shop.second_type_id]
          .flatMap((id) => records.merchantTypes.find(id) ?? [])
          .some(({ id, pid }) => [id, pid].includes(number(input.bd_id))),
      [MerchantBatchScope.tag]: () => !!input.tag_id && shop.tag_id === number(input.tag_id),
    }
    return matches[number(input.select)]?.() ?? false
  })
}

/** The fields of a batch setting that were ticked; the others only travel along. */
export const tickedFields = ({ input }: Call): Fields =>
  Object.fromEntries(many(input.keys).map((key) => [text(key), input[text(key)]]))
