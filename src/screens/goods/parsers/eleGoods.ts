/*
 * Maps one dish from each of three source shapes to an import row. Each reader first settles on a
 * list of at least one SKU, whose first entry gives the goods its stock, weight and box fee. It
 * then builds variants from all SKUs and passes the form, specifications and add-ons to newGoods.
 * The shapes differ in how SKUs relate to specifications: readEleFood pairs them by position,
 * readEleItem allows a single specification, and readEleListItem lets the SKUs name their own
 * values.
 */
import { GoodsTag } from '@/api/codes/goods'
import { escapeText } from '@/core/escapeText'
import { outsideImageUrl } from './outside'
import type { ParseOptions } from './records'
import {
  newAttach,
  newGoods,
  newSpec,
  newSpecValue,
  pairSkus,
  portionTitle,
  priced,
  salesOf,
  singleSpec,
  specsFromSkus,
} from './builders'
import {
  commaParts,
  fenToYuan,
  integerOf,
  listOf,
  numberOf,
  stockOf,
  textOf,
  unlimitedStock,
  type Numeric,
} from './values'

interface NamedValue {
  name: string
  value: string
}

/**
 * The box fee is read from `packageFee` for an EleItem and from `packing_fee` for the other
 * shapes. Likewise `specs` serves EleItem and `skuSpecs` serves EleListItem.
 */
interface EleSku {
  name?: string
  original_price?: Numeric
  price?: Numeric
  stock?: Numeric
  weight?: Numeric
  packing_fee?: Numeric
  packageFee?: Numeric
  specs?: NamedValue[]
  skuSpecs?: NamedValue[]
}

/** What the shapes "foods" and "items" share. */
interface EleDish {
  name?: string
  description?: string
  durationDesc?: string
  min_purchase?: Numeric
  sellText?: string
  materials?: string
  attributes?: { icon_name?: string }[]
}

export interface EleSkuProperty {
  name?: string
  detail?: { k?: string }[]
}

export interface EleFood extends EleDish {
  image_path?: string
  url?: string
  currentPrice?: Numeric
  specfoods?: EleSku[]
  specifications?: { name?: string; values?: string[] }[]
  attrs?: { name?: string; values?: string[] }[]
  skuProperty?: EleSkuProperty[]
}

export interface EleItem extends EleDish {
  floorType?: number
  imageHash?: string
  price?: Numeric
  specFoods?: EleSku[]
}

interface EleSubItem {
  name?: string
  price?: Numeric
}

/**
 * Carries the SKU members itself, so that an item without a `skuList` can stand as its own only
 * SKU.
 */
export interface EleListItem extends Pick<EleSku, 'name' | 'price' | 'stock' | 'weight' | 'packing_fee'> {
  mainPic?: string
  description?: string
  itemRecommendDesc?: { text?: string }[]
  min_purchase?: Numeric
  originPrice?: Numeric
  isNew?: boolean
  skuList?: EleSku[]
  attributes?: { name?: string; details?: { value?: string }[] }[]
  extraItemInfo?: {
    subItemGroupList?: {
      title?: string
      required?: boolean
      singleSpecSkuList?: EleSubItem[]
      multiSpecSkuList?: { title?: string; skuList?: EleSubItem[] }[]
    }[]
  }
}

/** From this length on a description no longer fits `describe`. */
const longDescription = 200

/**
 * The price before any reduction: 20 for an `original_price` of 20 and a `price` of 15. An
 * `original_price` of 0 counts as missing and gives 15.
 */
const listPrice = (sku: EleSku) => numberOf(sku.original_price || sku.price) ?? 0
const stockAndWeight = (sku: EleSku) => ({ ...stockOf(sku.stock), weight: numberOf(sku.weight) ?? 0 })
const quantities = (minimum: unknown) => ({ start_num: integerOf(minimum) || 1, unit_num: 1 })
/**
 * Zero and missing original prices drop out, so they can't pull the minimum down to 0: originals
 * of 18, 0 and 12 give 12. The first SKU's list price keeps the list from being empty, for which
 * `Math.min` would return Infinity.
 */
const lowestPrice = (skus: EleSku[]) =>
  Math.min(listPrice(skus[0]!), ...skus.flatMap((sku) => numberOf(sku.original_price) || []))

/**
 * The part of the form that readEleFood and readEleItem share; each adds its own thumb, box fee
 * and price. Of `materials` only the text after the last label is kept, or the whole text when
 * there is no label.
 */
function dishForm(dish: EleDish, first: EleSku, options: ParseOptions) {
  const icons = listOf(dish.attributes).map(({ icon_name }) => icon_name)
  return {
    title: dish.name,
    describe: dish.description || dish.durationDesc,
    raw_material_list: commaParts(textOf(dish.materials).split('主要原料：').at(-1)),
    ...stockAndWeight(first),
    ...quantities(dish.min_purchase),
    ...salesOf(dish.sellText, options),
    ...(icons.includes('新') && { is_new: GoodsTag.on }),
    ...(icons.includes('招牌') && { is_recommend: GoodsTag.on }),
  }
}

export function readEleFood(food: EleFood, options: ParseOptions) {
  // A dish without SKUs gets one made from its current price, so `skus[0]` exists in every case.
  const skus = food.specfoods?.length ? food.specfoods : [{ stock: unlimitedStock, original_price: food.currentPrice }]
  const first = skus[0]!
  // `skuProperty` is read only when `attrs` is absent; an empty `attrs` still counts as present.
  // Its groups all get the title '-'.
  const attrs =
    food.attrs ??
    listOf(food.skuProperty).map(({ detail }) => ({ name: '-', values: listOf(detail).map(({ k }) => k) }))
  const attr_list = listOf(food.specifications).map(({ name, values }) =>
    newSpec(
      name,
      listOf(values).map((value) => newSpecValue(value)),
    ),
  )
  const variants = skus.map((sku) => ({ title: sku.name, ...priced(listPrice(sku)), ...stockAndWeight(sku) }))
  // Relies on the order of `specfoods`. Two sizes and three tastes make six combinations: six SKUs
  // are matched one to one, but with five all six combinations copy the fifth.
  const paired = attr_list.length ? pairSkus(attr_list, variants) : undefined

  // The goods shows its lowest price only if the SKUs were matched by position. Otherwise it takes
  // the first SKU's list price, as it does without specifications.
  return newGoods(
    {
      ...dishForm(food, first, options),
      thumb: outsideImageUrl(food.image_path || food.url),
      box_fee: numberOf(first.packing_fee) ?? 0,
      ...priced(paired?.byPosition ? lowestPrice(skus) : listPrice(first)),
    },
    {
      attr_list,
      sku_list: paired?.sku_list,
      attach_list: attrs
        .filter(({ name }) => name !== portionTitle)
        .map(({ name, values }) =>
          newAttach(
            name,
            listOf(values).map((title) => ({ title })),
          ),
        ),
    },
    options,
  )
}

export function readEleItem(item: EleItem, options: ParseOptions) {
  const skus: EleSku[] = item.specFoods?.length ? item.specFoods : [{ stock: unlimitedStock, price: item.price }]
  const first = skus[0]!
  // Only the first SKU is examined. With a lone SKU, or with none or several `specs` on the first,
  // the goods gets no specifications and takes the first SKU's price.
  const hasSpecs = skus.length > 1 && first.specs?.length === 1
  const variants = skus.map((sku) => ({
    title: sku.specs?.[0]?.value,
    ...priced(listPrice(sku)),
    ...stockAndWeight(sku),
  }))

  return newGoods(
    {
      ...dishForm(item, first, options),
      thumb: outsideImageUrl(item.imageHash),
      box_fee: numberOf(first.packageFee) ?? 0,
      ...priced(hasSpecs ? lowestPrice(skus) : listPrice(first)),
    },
    hasSpecs ? singleSpec(first.specs![0]!.name, variants) : {},
    options,
  )
}

/**
 * Add-ons come from two places: attributes, which carry no price and so cost 0, and item groups,
 * whose prices are in fen (250 becomes 2.5).
 */
function listItemAddOns({ attributes, extraItemInfo }: EleListItem) {
  const choices = (subItems?: EleSubItem[]) =>
    listOf(subItems).map(({ name, price }) => ({ title: name, price: fenToYuan(price) }))
  const free = listOf(attributes)
    .filter(({ name }) => name !== portionTitle)
    .map(({ name, details }) =>
      newAttach(
        name,
        listOf(details).map(({ value }) => ({ title: value })),
      ),
    )
  const paid = listOf(extraItemInfo?.subItemGroupList).flatMap((group) => {
    // A required group takes exactly one choice, an optional one from none to nine.
    const bounds = group.required ? { min: 1, max: 1 } : { min: 0, max: 9 }
    if (group.singleSpecSkuList) return newAttach(group.title, choices(group.singleSpecSkuList), bounds)
    // Each entry becomes an add-on group of its own under its own title; `flatMap` merges these
    // arrays with the single groups returned above.
    return listOf(group.multiSpecSkuList).map(({ title, skuList }) => newAttach(title, choices(skuList), bounds))
  })
  return [...free, ...paid]
}

export function readEleListItem(item: EleListItem, options: ParseOptions) {
  const skus: EleSku[] = item.skuList?.length ? item.skuList : [item]
  const first = skus[0]!
  // Once `itemRecommendDesc` is present, even if empty, `description` is no longer consulted.
  const description = textOf(item.itemRecommendDesc ? item.itemRecommendDesc.at(-1)?.text : item.description)
  const variants = skus.map((sku) => ({
    specs: listOf(sku.skuSpecs),
    fields: { ...priced(sku.price), ...stockAndWeight(sku) },
  }))

  // A description of 199 characters goes into `describe`; one of 200 goes through escapeText into
  // `content` and leaves `describe` empty. The goods prefers `originPrice`, while its SKUs use
  // their own `price`. If no SKU names a specification, specsFromSkus returns an empty object and
  // the goods stays without any.
  return newGoods(
    {
      title: item.name,
      thumb: outsideImageUrl(item.mainPic),
      ...(description.length < longDescription
        ? { describe: description }
        : { describe: '', content: escapeText(description) }),
      box_fee: numberOf(first.packing_fee) ?? 0,
      ...stockAndWeight(first),
      ...quantities(item.min_purchase),
      ...priced(item.originPrice || item.price),
      ...(item.isNew && { is_new: GoodsTag.on }),
    },
    { ...(skus.length > 1 && specsFromSkus(variants)), attach_list: listItemAddOns(item) },
    options,
  )
}
