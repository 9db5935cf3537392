import type { Combo, ComboGoods } from '@/api/MerchantApi'
import { ComboStatus } from '@/api/codes/combo'
import { Flag } from '@/api/codes/flag'
import { GoodsSpecMode, OutsideShop } from '@/api/codes/goods'
import { Crowd, GoodsActivityKind, StockKind } from '@/api/codes/marketing'
import { ComboType } from '@/api/codes/order'
import {
  change,
  item,
  many,
  now,
  number,
  page,
  Refusal,
  remove,
  save,
  Table,
  text,
  yuan,
  type Call,
  type Domain,
  type Fields,
} from '../../kit'
import type { Records } from '../../platform'
import { isOwnShop } from '../../rights'
import { merchantOf } from '../merchants/merchantRecords'
import { categoriesUnder, refusedCategory, templateOf } from './productTemplates'

declare module '../../platform' {
  interface Records {
    combos: Table<Combo>
  }
}

const day = 86400
const titles: Record<number, [string, string]> = {
  1: ['双人牛肉面套餐', '单人工作日套餐'],
  2: ['闺蜜下午茶双杯', '奶茶加蛋挞'],
  7: ['四人川味家宴', '双人下饭套餐'],
  10: ['江畔烤鱼三人餐', '双人烤鱼套餐'],
  17: ['双人汉堡桶', '一人食汉堡餐'],
  23: ['两杯云朵拿铁', '早安咖啡套餐'],
}

/** What a buyer pays: of a set meal its goods with the offer taken off, of the others the price itself. */
function priceOf({ set_meal_type, set_meal, types, discount }: Partial<Combo>) {
  if (set_meal_type !== ComboType.groupBuy) return number(discount)
  const goods = (set_meal ?? []).reduce(
    (sum, group) =>
      sum +
      (group.is_select === Flag.on
        ? Math.max(0, ...group.goods_list.map((one) => number(one.price))) * group.select_num
        : group.goods_list.reduce((all, one) => all + number(one.price) * one.num, 0)),
    0,
  )
  return yuan(
    types === GoodsActivityKind.specialPrice
      ? number(discount)
      : types === GoodsActivityKind.reduction
        ? Math.max(0, goods - number(discount))
        : (goods * number(discount)) / 10,
  )
}

function seedShop(records: Records, merchantId: number, names: [string, string]) {
  const menu = records.goods.rows.filter((goods) => goods.merchant_id === merchantId)
  const common = {
    merchant_id: merchantId,
    set_meal_images: [],
    set_meal_video: '',
    scene: [1, 3],
    start_at: now() - 20 * day,
    end_at: now() + 60 * day,
    is_renew: Flag.on,
    is_week: Flag.off,
    week_list: [],
    week: [],
    is_period: Flag.off,
    period_at: [{ s: '00:00', e: '23:59' }],
    is_cashier: Flag.off,
    order_limit_types: 1,
    limit_types: 1,
    max_number: 0,
    day_max_number: 0,
    crowd: Crowd.everybody,
    channel: [],
    inventory: 200,
    inventory_types: StockKind.daily,
    is_refund: 2,
    sort: 0,
    status: ComboStatus.on,
    types: GoodsActivityKind.specialPrice,
    reason: '',
    red_id: 0,
  }
  const goodsOf = (count: number, num: number): ComboGoods[] =>
    menu.slice(0, count).map(({ id, title, thumb, price }) => ({
      id,
      goods_id: id,
      title,
      thumb,
      price,
      merchant_id: merchantId,
      is_type: GoodsSpecMode.single,
      num,
    }))
  const total = (goods: ComboGoods[]) => goods.reduce((sum, one) => sum + number(one.price) * one.num, 0)
  for (const [index, title] of names.entries()) {
    const goods = goodsOf(3 - index, 2 - index)
    const discount = Math.floor(total(goods) * 0.8)
    records.combos.add({
      ...common,
      set_meal_type: ComboType.groupBuy,
      set_meal_title: title,
      set_meal_thumb: goods[0]!.thumb,
      set_meal_remark: '到店即用，无需预约',
      set_meal: [{ title: '套餐内容', is_select: Flag.off, select_num: 1, goods_list: goods, sort: 0 }],
      discount,
      pay_price: discount,
      sales: 40 + merchantId * 7 + index * 13,
      tableware_num: 2 - index,
    })
  }
  records.combos.add({
    ...common,
    set_meal_type: ComboType.voucher,
    set_meal_title: '50元代金券',
    set_meal_thumb: menu[0]!.thumb,
    set_meal_remark: '全场通用，可叠加两张',
    set_meal: [],
    discount: 42,
    set_meal_price: 50,
    pay_price: 42,
    sales: 80 + merchantId * 3,
  })
  if (merchantId < 3)
    records.combos.add({
      ...common,
      set_meal_type: ComboType.timesCard,
      set_meal_title: `${menu[0]!.title}十次卡`,
      set_meal_thumb: menu[0]!.thumb,
      set_meal_remark: '一年内有效',
      set_meal: [{ title: '每次可选', is_select: Flag.on, select_num: 1, goods_list: goodsOf(3, 1), sort: 0 }],
      discount: Math.round(number(menu[0]!.price) * 8),
      times_count: 10,
      pay_price: Math.round(number(menu[0]!.price) * 8),
      sales: 26,
    })
}

function comboList(call: Call) {
  const { is_chain: _, type, types, merchant_id, ids, ...query } = call.input
  for (const combo of call.records.combos.rows)
    if (combo.status === ComboStatus.on && combo.end_at < now()) combo.status = ComboStatus.ended
  const shops = many(merchant_id).map(number).filter(Boolean)
  const isListed = (combo: Combo) =>
    shops.length
      ? shops.includes(combo.merchant_id)
      : call.merchantId
        ? combo.merchant_id === call.merchantId
        : isOwnShop(call, call.records.merchants.get(combo.merchant_id))
  // Those asked for by id come in the order asked: editors take it over.
  const rows =
    ids === undefined
      ? call.records.combos.rows.filter(isListed)
      : many(ids).flatMap((id) => call.records.combos.find(id) ?? [])
  return page(rows, { ...query, set_meal_type: types ?? type ?? '', all: ids === undefined ? 0 : 1 })
}

const storeCombo = save('combos', (call) => ({
  merchant_id: merchantOf(call, call.merchantId).id,
  sales: 0,
  status: ComboStatus.on,
}))
const saveCombo = (call: Call) => {
  if (!text((call.input.item as Fields | undefined)?.set_meal_title)) throw new Refusal('请填写活动名称')
  const { item: saved } = storeCombo(call) as { item: Combo }
  saved.pay_price = priceOf(saved)
}

export const combos: Domain = {
  seed(records) {
    records.combos = new Table()
    for (const [id, names] of Object.entries(titles)) seedShop(records, Number(id), names)
    const past = { start_at: now() - 90 * day, end_at: now() - 30 * day, is_renew: Flag.off, status: ComboStatus.ended }
    records.combos.add({ ...structuredClone(records.combos.get(1)), ...past, id: 0, set_meal_title: '夏日凉面双人餐' })
  },
  forEverybody: {
    'GET merchant/fetchActivitySetMealList': comboList,
    'GET merchant/fetchActivitySetMeal': item('combos'),
    'POST merchant/createActivitySetMeal': saveCombo,
    'PUT merchant/updateActivitySetMeal': saveCombo,
    'PUT merchant/updateActivitySetMealStatus': change('combos', 'status'),
    'DELETE merchant/removeActivitySetMeal': remove('combos'),

    'GET merchant/fetchSyncCategoryList': ({ input }) => ({
      category_infos: categoriesUnder(text(input.category_id) || '0'),
    }),
    'GET merchant/fetchSyncCategoryAttrs': ({ input }) => templateOf(text(input.category_id)),
    'POST merchant/saveGoodsToOther': ({ records, input }) => {
      // The platform takes no dish as a voucher.
      if (!input.set_meal && text(input.category_id).endsWith('4')) return { product_id: '' }
      if (input.category_id === refusedCategory) return { product_id: '' }
      const isKuaishou = number(input.source) === OutsideShop.kuaishou
      const product_id = `${isKuaishou ? 'KS' : 'DY'}${now()}`
      const field = isKuaishou ? 'ks_id' : 'tt_id'
      // A goods gets its id only when it is saved with it.
      const target = records.combos.find((input.set_meal as Fields | undefined)?.id)
      if (target && number(input.save) === Flag.on) Object.assign(target, { [field]: product_id })
      return { product_id }
    },
  },
}
