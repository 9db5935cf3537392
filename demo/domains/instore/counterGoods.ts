import type { GoodsSku } from '@/api/MerchantApi'
import type { CashierGoods } from '@/api/StoreApi'
import { GoodsSpecMode, SaleStatus } from '@/api/codes/goods'
import { Crowd, GoodsActivityKind } from '@/api/codes/marketing'
import { OrderType } from '@/api/codes/order'
import { number, page, text, type Call, type Domain } from '../../kit'
import type { Records } from '../../platform'
import type { StoredGoods } from '../goods/goods'
import { atSpecialPrices } from '../marketing/bargainPrices'
import { merchantOf } from '../merchants/merchantRecords'

/** Offers that hold at the counter only; the goods' price is already the lowered one. */
const offers: Record<string, Partial<CashierGoods>> = {
  酱香鸭脖: {
    goods_activity: 1,
    goods_activity_types: GoodsActivityKind.discount,
    goods_activity_discount: 8,
    goods_activity_crowd: Crowd.everybody,
    original_price: 16,
  },
  现磨豆浆: { vip_type: 2 },
}

/** What is eaten in the shop may have a price of its own there. Special prices hold for the kinds of order that they name. */
export function pricedFor(records: Records, goods: StoredGoods, types: unknown): StoredGoods {
  const atOffer = atSpecialPrices(records, number(types))
  if (number(types) !== OrderType.inStore) return atOffer(goods)
  const priced = <Priced extends GoodsSku | StoredGoods>(one: Priced): Priced => ({
    ...one,
    price: number(one.store_price) || one.price,
  })
  return atOffer({ ...priced(goods), sku_list: goods.sku_list?.map(priced) })
}

export const forCashier = ({ attr_list: _, attach_list: __, sku_list: ___, ...goods }: StoredGoods): CashierGoods => ({
  original_price: goods.price,
  ...offers[goods.title],
  ...goods,
})

/** An order names its add-ons by id alone, so the ids differ across the groups. */
export const addOnsOf = ({ attach_list }: StoredGoods) =>
  attach_list.map((group, place) => ({
    ...group,
    values: group.values.map((value, index) => ({ ...value, id: (place + 1) * 100 + index + 1 })),
  }))

const onSale = (records: Records, shop: number) =>
  records.goods.rows.filter((one) => one.merchant_id === shop && one.is_up === SaleStatus.onSale)

function goodsFor(call: Call) {
  const { records, input } = call
  const rows = onSale(records, merchantOf(call, number(input.merchant_id) || input.id).id).filter(
    (one) =>
      (!number(input.type_id) || one.type_id === number(input.type_id)) && one.title.includes(text(input.keyword)),
  )
  const { items, total } = page(rows, { page: input.page, limit: input.limit })
  return { items: items.map((goods) => forCashier(pricedFor(records, goods, input.types))), total }
}

/** Labels of a scale begin with 2: the goods' id, then the weight in grams. */
function byBarCode({ records, input, merchantId }: Call) {
  const code = text(input.bar_code)
  const label = /^2(\d{6})(\d{5})\d$/.exec(code)
  const found = onSale(records, merchantId).find((one) =>
    label ? one.id === number(label[1]) : one.bar_code === code || one.sku_list?.some((sku) => sku.bar_code === code),
  )
  if (!code || !found) return {}
  const goods = pricedFor(records, found, input.types)
  return {
    item: forCashier(goods),
    sku_item: goods.sku_list?.find((sku) => sku.bar_code === code),
    weight: label ? number(label[2]) : undefined,
  }
}

/** What only a counter sells: by weight, by barcode, at an offer, or no longer today. */
function seedGoods(records: Records) {
  const plain = onSale(records, 1).filter(({ is_type }) => is_type === GoodsSpecMode.single)
  const [snack, drink] = [plain[0]!, plain.at(-1)!]
  const sell = (like: StoredGoods, title: string, picture: number, price: number, more: Partial<StoredGoods> = {}) =>
    records.goods.add({
      ...structuredClone(like),
      id: 0,
      title,
      thumb: `demo/dish-${picture}.webp`,
      price,
      store_price: price,
      ...more,
    })
  sell(snack, '秘制卤牛肉', 28, 68, { pay_by_weight: 1, weight: 500, unit: 'g' })
  sell(snack, '酱香鸭脖', 15, 12.8)
  sell(snack, '手工小笼包', 10, 14, { inventory: 0, limit: 1 })
  sell(drink, '现磨豆浆', 30, 4.5)
  sell(drink, '瓶装矿泉水', 40, 2, { bar_code: '6901234567892', unit: '瓶' })
}

export const counterGoods: Domain = {
  seed: seedGoods,
  forEverybody: {
    'GET merchant/goodsListByOrder': goodsFor,
    'GET merchant/goodsSku': ({ readable, records, input }) => {
      const goods = pricedFor(records, readable('goods', input.id), input.types)
      const attach_list = goods.attach_list.length ? addOnsOf(goods) : undefined
      return { item: forCashier(goods), attr_list: goods.attr_list, sku_list: goods.sku_list, attach_list }
    },
    'GET merchant/goodsDetailByBarCode': byBarCode,
  },
}
