import type { Goods, GoodsSpec } from '@/api/MerchantApi'
import { deepClone } from '@/core/tools'
import { outsideImageUrl } from './outside'
import type { ImportedGoods, SourceId } from './records'
import { newAttach, newSku, newSpec, newSpecValue, priced } from './builders'
import { fenToYuan, integerOf, isRecord, listOf, numberOf, stockOf, textOf, type Numeric } from './values'

interface Property {
  name?: string
  details?: { name?: string }[]
}

interface Ingredient {
  name?: string
  skus?: { name?: string; price?: Numeric }[]
}

type SpecChoice = string | { name?: string; value?: string }

interface DetailSku {
  price?: Numeric
  store_price?: Numeric
  stock?: Numeric
  weight?: Numeric
  packageFee?: Numeric
  bar_code?: string
  specs?: SpecChoice[]
  specValues?: SpecChoice[]
}

/** One dish in full, as the platform sends it when its page is opened. */
export interface EleItemDetail {
  itemId?: SourceId
  name?: string
  mainPic?: string
  imageHash?: string
  price?: Numeric
  stock?: Numeric
  purchaseButton?: { minPurchase?: Numeric }
  attributes?: Property[]
  ingredients?: Ingredient[]
  specProperties?: Property[]
  brand?: { attributes?: Property[]; specifications?: Property[] }
  ingredientInfo?: { ingredients?: Ingredient[] }
  skuList?: DetailSku[]
  specFoods?: DetailSku[]
  /** Priced in fen. */
  skuArr?: DetailSku[]
}

/** The pasted item: the paste itself, or its `data` when it has no `itemId`. */
export function itemDetailIn(paste: unknown): EleItemDetail | undefined {
  if (!isRecord(paste)) return undefined
  return !paste.itemId && isRecord(paste.data) ? paste.data : paste
}

/** The platform's older form keeps these members elsewhere. */
function completed(item: EleItemDetail): EleItemDetail {
  if (item.attributes) return item
  const filled = {
    ...item,
    attributes: item.brand?.attributes,
    ingredients: item.ingredientInfo?.ingredients ?? item.ingredients,
  }
  if (!item.specFoods) return filled
  const skuList = item.skuList ?? item.specFoods
  return {
    ...filled,
    skuList,
    specProperties: item.specProperties ?? item.brand?.specifications,
    price: item.price ?? skuList[0]?.price,
    stock: item.stock ?? skuList[0]?.stock,
  }
}

/** Specifications may share a value's name, so it is looked up in the one that the choice names or stands for. */
function idsOf(specs: GoodsSpec[], choices: SpecChoice[] | undefined) {
  return listOf(choices).flatMap((choice, position) => {
    const { name, value } = typeof choice === 'object' ? choice : { name: undefined, value: choice }
    const candidates = [specs.find(({ title }) => title === name), specs[position], ...specs]
    return candidates.flatMap((spec) => spec?.values ?? []).find(({ title }) => title === textOf(value))?.id ?? []
  })
}

function detailsOf({ attributes, ingredients, specProperties, specFoods, skuArr }: EleItemDetail) {
  const attach_list = [
    ...listOf(attributes).map(({ name, details }) =>
      newAttach(
        name,
        listOf(details).map((one) => ({ title: one.name })),
      ),
    ),
    ...listOf(ingredients).map(({ name, skus }) =>
      newAttach(
        name,
        listOf(skus).map((sku) => ({ title: sku.name, price: sku.price })),
      ),
    ),
  ]
  const attr_list = listOf(specProperties).map(({ name, details }) =>
    newSpec(
      name,
      listOf(details).map((one) => newSpecValue(one.name)),
    ),
  )
  const skus =
    specFoods ?? listOf(skuArr).map((sku) => ({ ...sku, price: fenToYuan(sku.price), specs: sku.specValues }))
  const sku_list = (attr_list.length ? skus : []).map((sku) =>
    newSku(idsOf(attr_list, sku.specs), {
      ...priced(sku.price),
      ...stockOf(sku.stock),
      weight: numberOf(sku.weight) ?? 0,
      store_price: numberOf(sku.store_price) ?? 0,
      bar_code: sku.bar_code ?? '',
    }),
  )
  return { attach_list, attr_list, sku_list }
}

/** A copy of an import row with the item's price, specifications and add-ons in place of its own. */
export function withItemDetail(row: ImportedGoods, pasted: EleItemDetail): ImportedGoods {
  const item = completed(pasted)
  const details = detailsOf(item)
  const copy = deepClone(row)
  const form = { ...copy.form, is_type: details.attr_list.length ? 2 : 1, ...(item.price ? priced(item.price) : {}) }
  return { ...copy, ...details, form }
}

/** A whole record for the goods editor from a pasted item (read as JSON); nothing when the paste holds no item. */
export function goodsFromPastedItem(paste: unknown, goodsId: number): Goods | undefined {
  const pasted = itemDetailIn(paste)
  if (!pasted?.itemId) return undefined
  const item = completed(pasted)
  const details = detailsOf(item)
  return {
    ...details,
    form: {
      id: goodsId,
      title: textOf(item.name),
      thumb: outsideImageUrl(item.mainPic || item.imageHash),
      describe: '',
      content: '',
      images: [],
      is_up: 1,
      is_type: details.attr_list.length ? 2 : 1,
      box_fee: numberOf((item.skuList ?? item.specFoods ?? item.skuArr)?.[0]?.packageFee) ?? 0,
      start_num: integerOf(item.purchaseButton?.minPurchase) || 1,
      unit_num: 1,
      weight: 0,
      raw_material_list: [],
      attach_material: [],
      store_price: 0,
      bar_code: '',
      ...stockOf(item.stock),
      ...priced(item.price),
    },
  }
}
