/*
 * Handles the choice of size, add-ons and weight for one goods, from the default choice to the
 * finished cart line. A choice starts from the first values or from a scanned code, is changed in
 * place as add-ons are ticked, and is priced and described again from its current content. Before
 * a line is built the validator must have found no problem, because the line relies on a matching
 * SKU. Specifications are matched by value ids, and add-ons are told apart by the index of their
 * group.
 */
import type { GoodsAttachValue } from '@/api/MerchantApi'
import type { GoodsSkuInfo } from '@/api/StoreApi'
import { isWeighed } from '@/components/codes/orderedQuantity'
import { add, round } from '@/core/money'
import { newKey, weighedPrice, withSpecifications, type CartLine } from '../cart/cartLines'

/** What is chosen of one goods before it goes into the cart. */
export interface GoodsChoice {
  /** One value for each specification; 0 where none is chosen. */
  attr_id: number[]
  /** The add-ons with the place of their group, in the order of choosing. */
  attach_list: (GoodsAttachValue & { group: number })[]
  goods_weight?: number
}

/** A goods whose size, add-ons or weight are being chosen. */
export interface OpenChoice {
  goods: GoodsSkuInfo
  choice: GoodsChoice
  /** The scale's label tells the weight. */
  isLabelled: boolean
}

/**
 * An exclusive limit: 99998 is accepted, 99999 isn't. A weight of 0 counts as missing.
 */
const heaviest = 99999
const groupsOf = (goods: GoodsSkuInfo) => goods.attach_list ?? []
/**
 * Filtering keeps the order of choosing, so the first entry is the group's oldest choice.
 */
const chosenIn = ({ attach_list }: GoodsChoice, group: number) => attach_list.filter((value) => value.group === group)

export const hasAddOns = (goods: GoodsSkuInfo) => groupsOf(goods).length > 0
/**
 * Optional add-ons are enough to ask for a choice, whereas `needsAddOns` looks for a group with a
 * minimum.
 */
export const needsChoice = (goods: GoodsSkuInfo) =>
  goods.item.is_type === withSpecifications || isWeighed(goods.item) || hasAddOns(goods)
export const needsAddOns = (goods: GoodsSkuInfo) => groupsOf(goods).some(({ min }) => min > 0)
export const isChosen = (choice: GoodsChoice, group: number, value: GoodsAttachValue) =>
  chosenIn(choice, group).some(({ id }) => id === value.id)

/**
 * Takes as many leading add-ons as a group's minimum: a minimum of 2 with A, B and C gives A and
 * B, a minimum of 0 gives none.
 */
export const firstChoice = (goods: GoodsSkuInfo): GoodsChoice => ({
  attr_id: (goods.attr_list ?? []).map(({ values }) => values?.[0]?.id ?? 0),
  attach_list: groupsOf(goods).flatMap(({ min, values }, group) =>
    (values ?? []).slice(0, min || 0).map((value) => ({ ...value, group })),
  ),
})

/** What a scanned code has told already. */
export function scannedChoice(goods: GoodsSkuInfo, sku_id?: number, goods_weight?: number): GoodsChoice {
  const { ids } = goods.sku_list?.find(({ id }) => id === sku_id) ?? {}
  const choice = firstChoice(goods)
  // An unknown SKU leaves the default specifications in place, with the scanned weight.
  if (!ids) return { ...choice, goods_weight }
  // Picks for each specification the value that belongs to the SKU. With ids 11 and 23, the
  // specifications 10/11 and 22/23 give 11 and 23; one without a match gets 0 and is asked for
  // later.
  const attr_id = (goods.attr_list ?? []).map(({ values }) => values?.find(({ id }) => id && ids.includes(id))?.id ?? 0)
  return { ...choice, attr_id, goods_weight }
}

/** Ticks or unticks an add-on. Above the group's maximum its oldest choice goes; below its minimum it fills up again. */
export function handleAttachChange(goods: GoodsSkuInfo, choice: GoodsChoice, value: GoodsAttachValue, group: number) {
  const { min, max, values } = groupsOf(goods)[group]!
  const drop = ({ id }: GoodsAttachValue) => {
    choice.attach_list = choice.attach_list.filter((one) => one.group !== group || one.id !== id)
  }
  if (isChosen(choice, group, value)) drop(value)
  else choice.attach_list.push({ ...value, group })

  // A maximum of 0 means no limit. With a maximum of 2 and A, B chosen, ticking C leaves B and C.
  if (max && chosenIn(choice, group).length > max) return drop(chosenIn(choice, group)[0]!)
  // Counts anew for each value and stops adding at the minimum. With a minimum of 1, unticking B
  // brings in A, the first value; unticking A itself puts A back.
  for (const other of values)
    if (chosenIn(choice, group).length < min && !isChosen(choice, group, other))
      choice.attach_list.push({ ...other, group })
}

/**
 * The order of the ids doesn't matter, but their number must agree, so a SKU with further
 * specifications isn't taken for a match.
 */
const skuOf = ({ sku_list }: GoodsSkuInfo, { attr_id }: GoodsChoice) =>
  sku_list?.find(({ ids }) => ids?.length === attr_id.length && attr_id.every((id) => ids.includes(id)))
const addOnText = ({ attach_list }: GoodsChoice) => attach_list.map(({ title }) => `[${title}]`).join('')
const addOnPrice = ({ attach_list }: GoodsChoice) => round(add(...attach_list.map(({ price }) => price)))

function specificationProblem(goods: GoodsSkuInfo, choice: GoodsChoice) {
  if (goods.item.is_type !== withSpecifications) return undefined
  // Tested before the SKU, since an unfinished choice finds none either and would be reported as
  // not on sale.
  if (choice.attr_id.includes(0)) return '请选择商品规格'
  return skuOf(goods, choice) ? undefined : '该规格暂不可售'
}

/** The price in the goods dialog, or what is missing for it. */
export function curGoodsPrice(goods: GoodsSkuInfo, choice: GoodsChoice): number | string {
  const { goods_weight } = choice
  const priced = (goods.item.is_type === withSpecifications && skuOf(goods, choice)) || goods.item
  const lacksWeight = isWeighed(goods.item) && !(goods_weight && goods_weight < heaviest)
  const prompt = specificationProblem(goods, choice) ?? (lacksWeight ? '请称重或输入重量' : undefined)
  // While size or weight is missing, chosen add-ons are priced alone; without them the prompt
  // takes the price's place.
  if (prompt) return choice.attach_list.length ? addOnPrice(choice) : prompt
  // The weighed price is rounded to 2 places before the add-ons are added.
  const price = isWeighed(goods.item) ? weighedPrice(goods_weight, priced).round(2).toNumber() : priced.price
  return round(add(price, addOnPrice(choice)))
}

export const curAttrAttach = (goods: GoodsSkuInfo, choice: GoodsChoice) =>
  (skuOf(goods, choice)?.standard ?? '') + addOnText(choice)

/** Why this choice can't go into the cart. */
export function goodsFormValidator(goods: GoodsSkuInfo, choice: GoodsChoice): string | undefined {
  // Looks for a required group with nothing chosen; filling up to the minimum is done while
  // ticking.
  const unchosen = groupsOf(goods).find(({ min }, group) => min > 0 && !chosenIn(choice, group).length)
  if (unchosen) return `请选择${unchosen.title ?? ''}`
  if (isWeighed(goods.item) && !(choice.goods_weight && choice.goods_weight < heaviest))
    return '请选择对商品进行称重或手动输入重量'
  return specificationProblem(goods, choice)
}

export function lineOfChoice(goods: GoodsSkuInfo, choice: GoodsChoice): CartLine {
  const { id, title, is_type, pay_by_weight, unit_num, start_num } = goods.item
  // The count starts at the goods' starting number, or at 1 when that is 0. The add-on ids keep
  // one list per group, also an empty one: only 7 in the second of two groups gives [[], [7]].
  const chosen = {
    cart_key: newKey(),
    goods_count: add(start_num) || 1,
    goods_weight: choice.goods_weight,
    attach: addOnText(choice),
    attach_price: addOnPrice(choice),
    attach_ids_list: groupsOf(goods).map((_, group) => chosenIn(choice, group).map((value) => value.id ?? 0)),
  }
  if (is_type !== withSpecifications) return { ...goods.item, ...chosen }
  const sku = skuOf(goods, choice)!
  // Built field by field, with price and weight from the SKU, so other fields of the goods aren't
  // carried over.
  return {
    ...chosen,
    id,
    is_type,
    pay_by_weight,
    unit_num,
    start_num,
    thumb: goods.item.thumb,
    title: `${title}-${sku.standard ?? ''}`,
    sku_id: sku.id,
    price: sku.price,
    weight: sku.weight,
  }
}

/** The line with the price that these goods have now. */
export function repriced(line: CartLine, goods?: GoodsSkuInfo): CartLine {
  // A line whose goods or SKU can't be found keeps its old price.
  const priced = line.sku_id ? goods?.sku_list?.find(({ id }) => id === line.sku_id) : goods?.item
  return priced ? { ...line, price: priced.price, weight: priced.weight } : line
}
