import type { Goods, GoodsApply, GoodsSku } from '@/api/MerchantApi'
import { Flag } from '@/api/codes/flag'
import { GoodsSpecMode, PriceReviewStatus } from '@/api/codes/goods'
import { PurchaseMode } from '@/api/codes/merchant'
import { number, Refusal, text, type Call } from '../../kit'
import type { Records } from '../../platform'
import { merchantOf } from '../merchants/merchantRecords'
import type { StoredGoods } from './goods'

/** A request for the prices of a goods, or of one of its combinations. */
export type StoredApply = GoodsApply & { sku_id?: number }
type Priced = Pick<GoodsSku, 'price' | 'purchase_price' | 'item'>

export const pricedBy = ({ sku_id }: StoredApply, goods: StoredGoods): Priced | undefined =>
  sku_id ? goods.sku_list?.find(({ id }) => id === sku_id) : goods

/** A supply merchant's prices stay. Its open request goes to the review, and a withdrawn one leaves it. */
function holdPrices(records: Records, goods: StoredGoods, priced: Priced, before?: Priced, sku_id?: number) {
  Object.assign(priced, { price: before?.price ?? 0, purchase_price: before?.purchase_price ?? 0 })
  const pending = records.goodsApplies.rows.find(
    (one) => one.goods_id === goods.id && one.sku_id === sku_id && one.status === PriceReviewStatus.pending,
  )
  if (priced.item?.status === PriceReviewStatus.withdrawn && pending) pending.status = PriceReviewStatus.withdrawn
  if (priced.item?.status !== PriceReviewStatus.pending) return
  const asked = { price: number(priced.item.price), purchase_price: number(priced.item.purchase_price) }
  if (pending) return void Object.assign(pending, asked)
  records.goodsApplies.add({
    ...asked,
    goods_id: goods.id,
    merchant_id: goods.merchant_id,
    sku_id,
    status: PriceReviewStatus.pending,
    after_price: priced.price,
    after_purchase_price: number(priced.purchase_price),
  })
}

const sameIds = (one: number[], other: number[]) => one.length === other.length && one.every((id) => other.includes(id))

/** A combination keeps its id for as long as it exists: orders and activities name it. */
function combinationsOf(records: Records, { sku_list, attr_list }: Partial<Goods>, stored: GoodsSku[] = []) {
  let lastId = Math.max(0, ...records.goods.rows.flatMap((goods) => goods.sku_list ?? []).map(({ id = 0 }) => id))
  const values = (attr_list ?? []).flatMap((spec) => spec.values)
  return (sku_list ?? []).map((sku) => ({
    ...sku,
    price: number(sku.price),
    id: stored.find(({ ids }) => sameIds(ids, sku.ids))?.id ?? ++lastId,
    standard: values
      .filter(({ id }) => sku.ids.includes(id))
      .map(({ title }) => title)
      .join(','),
  }))
}

export function saveGoods(call: Call) {
  const { own, records } = call
  const sent = call.input as Partial<Goods>
  const { form = {} } = sent
  if (!text(form.title).trim()) throw new Refusal('请输入商品名称')
  const before = form.id ? structuredClone(own('goods', form.id)) : undefined
  const shop = merchantOf(call, before?.merchant_id ?? call.merchantId)
  const skus = number(form.is_type) === GoodsSpecMode.multiple ? combinationsOf(records, sent, before?.sku_list) : []
  const fields = {
    ...form,
    merchant_id: shop.id,
    price: number(form.price === undefined ? before?.price : form.price),
    inventory: number(form.inventory === undefined ? before?.inventory : form.inventory),
    attr_list: sent.attr_list ?? [],
    attach_list: (sent.attach_list ?? []).map((group) => ({
      ...group,
      values: group.values.map((value) => ({ ...value, price: number(value.price) })),
    })),
    // An account that may not read the discounts sends none.
    ...(sent.level_list?.length ? { level_list: sent.level_list } : {}),
    sku_list: skus,
  } as StoredGoods
  const goods = before
    ? Object.assign(records.goods.get(before.id), fields)
    : records.goods.add({ ...fields, id: 0, sales: 0 })

  if (shop.is_purchase !== PurchaseMode.supplier || sent.is_auth === Flag.on) return
  if (!skus.length) return holdPrices(records, goods, goods, before)
  for (const sku of skus)
    holdPrices(
      records,
      goods,
      sku,
      before?.sku_list?.find(({ id }) => id === sku.id),
      sku.id,
    )
  goods.price = Math.min(...skus.map(({ price }) => price))
}
