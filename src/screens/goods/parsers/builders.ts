import type { GoodsAttach, GoodsItem, GoodsSku, GoodsSpec, GoodsSpecValue } from '@/api/MerchantApi'
import { Flag } from '@/api/codes/flag'
import { GoodsSpecMode, LibraryKind, SaleStatus, StockLimit } from '@/api/codes/goods'
import { createTimeSlicer } from '@/core/tools'
import { newSpecId } from '../specMatrix'
import { ImportStatus, type ImportedGoods, type ImportedGoodsGroup, type ParseOptions } from './records'
import { integerOf, numberOf, textOf } from './values'

const highestSort = 127
/** The attribute that holds a dish's portion sizes; it never becomes an add-on group. */
export const portionTitle = '份量'
/** The title of a specification that the source doesn't name. */
export const plainSpecTitle = '规格'

/** The first category of the source gets the highest sort. */
export const rankOf = (position: number, count: number) => Math.min(count - position, highestSort)

type GroupFields = Pick<ImportedGoodsGroup, 'description' | 'sort' | 'tags'>

export const newGroup = (title: unknown, fields: GroupFields, goods: ImportedGoods[]): ImportedGoodsGroup => ({
  title: textOf(title),
  goods,
  status: 1,
  up: 0,
  ...fields,
})

const letPageAnswer = createTimeSlicer()

/** Maps a source's goods while the page stays responsive: a menu can hold thousands. */
export async function readEach<Source>(sources: Source[], read: (source: Source) => ImportedGoods) {
  const goods: ImportedGoods[] = []
  for (const source of sources) {
    await letPageAnswer()
    goods.push(read(source))
  }
  return goods
}

/** A price, also as supply price and as the request by which a supplier's prices reach the review. */
export function priced(source: unknown, supplyPrice = source) {
  const price = numberOf(source) ?? 0
  const purchase_price = numberOf(supplyPrice) ?? 0
  return { price, purchase_price, item: { status: 1, price, purchase_price } }
}

export const salesOf = (sales: unknown, { virtualSales }: ParseOptions) =>
  virtualSales && sales ? { virtual_sales: integerOf(sales) ?? 0 } : {}

type Details = Partial<Pick<ImportedGoods, 'attr_list' | 'sku_list' | 'attach_list'>>

/** A waiting row. It has several specifications when `attr_list` has entries. */
export function newGoods(
  form: Omit<Partial<GoodsItem>, 'title'> & { title: unknown },
  { attr_list = [], sku_list = [], attach_list = [] }: Details,
  { defaultImage }: Pick<ParseOptions, 'defaultImage'>,
): ImportedGoods {
  return {
    form: {
      images: [],
      is_up: SaleStatus.onSale,
      is_takeout: Flag.on,
      is_store: Flag.on,
      is_type: attr_list.length ? GoodsSpecMode.multiple : GoodsSpecMode.single,
      raw_material_list: [],
      attach_material: [],
      ...form,
      title: textOf(form.title),
      thumb: form.thumb || defaultImage,
    },
    sku_list,
    attr_list,
    attach_list,
    edit: false,
    up: ImportStatus.waiting,
  }
}

export function newAttach(
  title: unknown,
  choices: { title: unknown; price?: unknown }[],
  { min, max } = { min: 1, max: 1 },
): GoodsAttach & { price: number; types: number } {
  const values = choices.map((choice) => ({
    price: numberOf(choice.price) ?? 0,
    title: textOf(choice.title),
    limit: StockLimit.unlimited,
  }))
  return { title: textOf(title), price: 0, types: LibraryKind.attach, min, max, values }
}

export const newSpecValue = (title: unknown, price = 0): GoodsSpecValue & { price: number } => ({
  id: newSpecId(),
  price,
  title: textOf(title),
})

export const newSpec = (title: unknown, values: GoodsSpecValue[]): GoodsSpec & { price: number; types: number } => ({
  title: textOf(title),
  id: newSpecId(),
  price: 0,
  types: LibraryKind.spec,
  values,
})

export type SkuFields = Partial<Omit<GoodsSku, 'ids'>> & Pick<GoodsSku, 'price'> & { title?: string }

/** Unlimited stock unless the fields say otherwise. */
export const newSku = (ids: number[], fields: SkuFields): GoodsSku => ({
  images: '',
  inventory: 0,
  limit: 2,
  ...fields,
  ids,
})

/** One specification with a value and a SKU for each variant. */
export function singleSpec(title: unknown, variants: SkuFields[]) {
  const values = variants.map((variant) => newSpecValue(variant.title))
  return {
    attr_list: [newSpec(title, values)],
    sku_list: variants.map((variant, index) => newSku([values[index]!.id], variant)),
  }
}

/** Every combination of one id from each list; the first list varies slowest. */
const cartesian = (...lists: number[][]) =>
  lists.reduce<number[][]>((heads, list) => heads.flatMap((head) => list.map((id) => [...head, id])), [[]])

/**
 * One SKU for each combination of the specifications, the last of which varies slowest. Where the source has another
 * number of SKUs (`count`), nothing tells which is which, and all take the last one's values.
 */
export function pairSkus(specs: GoodsSpec[], sources: SkuFields[], count = sources.length) {
  const combinations = cartesian(...specs.map(({ values }) => values.map(({ id }) => id)).reverse())
  const byPosition = combinations.length === count
  const sku_list = combinations.map((ids, index) =>
    newSku(ids, structuredClone((byPosition && sources[index]) || sources.at(-1)!)),
  )
  return { sku_list, byPosition }
}

/** Specifications and SKUs from a source whose SKUs name their own values. */
export function specsFromSkus(sources: { specs: { name: unknown; value: unknown }[]; fields: SkuFields }[]) {
  const attr_list: GoodsSpec[] = []
  function idOf({ name, value }: { name: unknown; value: unknown }) {
    let spec = attr_list.find(({ title }) => title === textOf(name))
    if (!spec) attr_list.push((spec = newSpec(name, [])))
    let known = spec.values.find(({ title }) => title === textOf(value))
    if (!known) spec.values.push((known = newSpecValue(value)))
    return known.id
  }
  const sku_list = sources.map(({ specs, fields }) => newSku(specs.map(idOf), fields))
  return attr_list.length ? { attr_list, sku_list } : {}
}
