/*
 * Turns a combo into the product data that outside platforms take. The dish groups are built by
 * one shared function, whose price conversion the caller supplies; the Kuaishou attributes use it
 * with fen and then flatten their values to key and text pairs.
 */
import type { ComboGroup } from '@/api/MerchantApi'
import { OutsideShop } from '@/api/codes/goods'
import { multiply } from '@/core/money'
import type { Money } from '@/core/request'
import type { ComboForm } from '../comboForm'
import { optionalGroup } from '../groups/comboGroups'

/**
 * Taken out as constants so that Platform can be derived from their types.
 */
export const { douyin, kuaishou } = OutsideShop
export type Platform = typeof douyin | typeof kuaishou

/** The outside platforms take every value as text. */
export const valueText = (value: unknown) =>
  value === undefined || value === null ? '' : typeof value === 'object' ? JSON.stringify(value) : String(value)

/**
 * Prices pass unchanged unless priceOf converts them. The total counts entries in the list, not
 * portions: an optional group of 5 dishes with 2 to choose gives 5 and 2, any other group of 5
 * gives 5 and 5.
 */
export const dishGroups = (groups: ComboGroup[], priceOf = (yuan: Money) => yuan) =>
  groups.map(({ title, is_select, select_num, goods_list }) => ({
    group_name: title,
    total_count: goods_list.length,
    option_count: is_select === optionalGroup ? select_num : goods_list.length,
    item_list: goods_list.map((goods) => ({
      name: goods.title,
      price: priceOf(goods.price),
      count: goods.num,
      unit: '份',
    })),
  }))

/**
 * Nested objects and lists become JSON text, and null becomes ''.
 */
const pairs = (values: object) => Object.entries(values).map(([key, value]) => ({ key, value: valueText(value) }))

/** Kuaishou has no template: its attributes are a fixed set, with prices in fen. */
export const kuaishouAttributes = (combo: ComboForm) => ({
  product_attrs: pairs({
    detail_image_list: [{ name: '活动主图', url: combo.set_meal_thumb }],
    appointment: { need_appointment: false },
    // The back end reads the end under this name.
    use_date: { use_date_type: 1, day_duration: 30, use_start_date: combo.start_at, end_start_date: combo.end_at },
    notification: [{ content: '' }],
    limit_rule: { is_limit: Number(combo.max_number) > 0, single_order_buy_num: combo.max_number ?? 0 },
    refund_policy: 1,
    unavailable_time: { val_data: 1 },
    available_time_period: { val_data: 1 },
    refund_rule: 8,
  }),
  sku_attrs: pairs({
    commodity: dishGroups(combo.set_meal, (yuan) => multiply(yuan, 100)),
    rec_person_num: combo.tableware_num,
    rec_person_num_max: combo.tableware_num,
  }),
})
