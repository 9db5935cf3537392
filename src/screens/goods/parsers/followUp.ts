/*
 * Adds goods from a later paste to menu groups that were read before, and finds the item inside a
 * pasted ele detail. placeFollowUp picks a reader by platform key, and the reader turns the raw
 * paste into goods with their source ids and tags. Those tags are matched with the tags of the
 * groups to choose where the goods go. A reader answers undefined for a paste of another format,
 * which callers can tell from an empty list. The ids kept in the module's WeakMap outlive one
 * call, so a repeated paste adds nothing that is remembered there.
 */
import { toRaw } from 'vue'
import type { ImportedGoods, ImportedGoodsGroup, ParseOptions, SourceId } from './records'
import { newAttach, newGoods, portionTitle, priced, salesOf, specsFromSkus } from './builders'
import type { EleSkuProperty } from './eleGoods'
import { itemDetailIn } from './eleItemDetail'
import { readMtSpu, type MtSpu } from './mt'
import { commaParts, integerOf, isRecord, listOf, numberOf, stockOf, textOf, type Numeric } from './values'

interface MtsSku {
  originalPrice?: Numeric
  stockCount?: Numeric
  weight?: Numeric
  specAttrs?: { specificationName?: string; value?: string }[]
  packageGroups?: {
    groupName?: string
    groupHeadDesc?: string
    groupLimit?: Numeric
    groupSkus?: { skuNameAndSpecAttr?: string; skuName?: string; addPrice?: Numeric }[]
  }[]
}

interface MtsSpu {
  spuId?: SourceId
  spuName?: string
  dishPicUrls?: string[]
  unit?: string
  saleQuantity?: Numeric
  skuMenuItems?: MtsSku[]
}

type ElePrice = Numeric | { priceText?: string }

interface EleCategoryItem {
  itemId?: SourceId
  categoryIds?: SourceId[]
  name?: string
  title?: string
  url?: string
  mainPictUrl?: string
  durationDesc?: string
  originalPrice?: ElePrice
  currentPrice?: ElePrice
  skuProperty?: EleSkuProperty[]
}

interface EleCategoryBlock {
  cat1Id?: SourceId
  foods?: (EleCategoryItem & { item?: EleCategoryItem })[]
}

/** A pasted goods, with the source ids by which it finds its group. */
interface PastedGoods {
  id?: SourceId
  tags: (SourceId | undefined)[]
  goods: ImportedGoods
}

function mtGoods(paste: unknown, options: ParseOptions): PastedGoods[] | undefined {
  const { product_spu_list, data } = isRecord(paste) ? paste : ({} as Record<string, unknown>)
  // The first array wins: the list at the top, the one inside data, data itself, then the paste.
  // An empty array still counts as the format and gives no goods, while no array at all gives
  // undefined.
  const spus = [product_spu_list, isRecord(data) ? data.product_spu_list : data, paste].find(Array.isArray)
  return spus?.map((spu: MtSpu) => ({ id: spu.id, tags: [spu.tag], goods: readMtSpu(spu, options) }))
}

/** A group's choices are its one list, whatever the version of the platform calls it. */
function mtsAddOns(sku: MtsSku | undefined) {
  return listOf(sku?.packageGroups).map((group) => {
    const { groupName, groupHeadDesc, groupLimit } = group
    const skus: typeof group.groupSkus = group.groupSkus ?? Object.values(group).find(Array.isArray)
    const choices = listOf(skus).map((one) => ({ title: one.skuNameAndSpecAttr || one.skuName, price: one.addPrice }))
    // A limit of 1 makes the choice compulsory (min 1, max 1). A limit of 3 gives min 0 and max 3,
    // and a missing or zero limit gives min 0 and max 1.
    const limit = integerOf(groupLimit)
    const title = textOf(groupName) + (groupHeadDesc ? `[${groupHeadDesc}]` : '')
    return newAttach(title, choices, { min: limit === 1 ? 1 : 0, max: limit || 1 })
  })
}

function readMtsSpu(spu: MtsSpu, options: ParseOptions) {
  const skus = listOf(spu.skuMenuItems)
  const variants = skus.map((sku) => ({
    specs: listOf(sku.specAttrs).map(({ specificationName, value }) => ({ name: specificationName, value })),
    fields: { ...priced(sku.originalPrice), ...stockOf(sku.stockCount), weight: numberOf(sku.weight) ?? 0 },
  }))
  // Price and stock of the goods itself come from the first SKU, and so do the add-ons.
  // Specifications are built only from two SKUs on, so a dish with one SKU stays without them.
  return newGoods(
    {
      title: spu.spuName,
      thumb: spu.dishPicUrls?.[0]?.split('@')[0],
      describe: '',
      box_fee: 0,
      sort: 0,
      ...stockOf(skus[0]?.stockCount),
      ...priced(skus[0]?.originalPrice),
      ...salesOf(spu.saleQuantity, options),
      ...(spu.unit && { unit: spu.unit }),
    },
    { ...(skus.length > 1 && specsFromSkus(variants)), attach_list: mtsAddOns(skus[0]) },
    options,
  )
}

function mtsGoods(paste: unknown, options: ParseOptions): PastedGoods[] | undefined {
  if (!isRecord(paste) || !paste.spuDetail) return undefined
  // A dish is its own tag here, so it lands in a group whose tags contain the id of the dish, not
  // the id of a category.
  return listOf(paste.spuDetail as Record<string, MtsSpu>).map((spu) => ({
    id: spu.spuId,
    tags: [spu.spuId],
    goods: readMtsSpu(spu, options),
  }))
}

/**
 * The price is either a plain value or a record that carries it as priceText.
 */
const elePrice = (price: ElePrice | undefined) => numberOf(isRecord(price) ? price.priceText : price)

/**
 * The current price steps in when the original one is missing or zero. The portion property is
 * left out of the add-ons, and no specifications are built from it.
 */
const readEleCategoryItem = (item: EleCategoryItem, options: ParseOptions) =>
  newGoods(
    {
      title: item.name || item.title,
      thumb: item.url || item.mainPictUrl,
      describe: item.durationDesc ?? '',
      box_fee: 0,
      inventory: 0,
      limit: 2,
      start_num: 1,
      unit_num: 1,
      weight: 0,
      ...priced(elePrice(item.originalPrice) || elePrice(item.currentPrice)),
    },
    {
      attach_list: listOf(item.skuProperty)
        .filter(({ name }) => name !== portionTitle)
        .map(({ name, detail }) =>
          newAttach(
            name ?? '-',
            listOf(detail).map(({ k }) => ({ title: k })),
          ),
        ),
    },
    options,
  )

function eleGoods(paste: unknown, options: ParseOptions): PastedGoods[] | undefined {
  if (!isRecord(paste) || paste.api !== 'mtop.venus.shopcategoryservice.getcategorydetail') return undefined
  const blocks = (paste.data as { data?: EleCategoryBlock[] } | undefined)?.data
  return listOf(blocks).flatMap(({ cat1Id, foods }) =>
    listOf(foods).map((food) => {
      // An entry either wraps its dish in item or is the dish. Only a wrapped dish also takes the
      // ids of its block, where one cat1Id can hold several, separated by commas.
      const item = food.item ?? food
      const tags = [...listOf(item.categoryIds), ...(food.item ? commaParts(cat1Id) : [])]
      return { id: item.itemId, tags, goods: readEleCategoryItem(item, options) }
    }),
  )
}

const followUpReaders = new Map([
  ['mt', mtGoods],
  ['mts', mtsGoods],
  ['ele', eleGoods],
])

/** By the goods that earlier pastes have brought: a dish comes with the paste of each of its categories. */
const sourceIds = new WeakMap<ImportedGoods, SourceId>()
/**
 * A WeakMap finds its keys by identity, and a Vue proxy is another object than the goods it wraps.
 * Without toRaw, goods read through a reactive list would not be found.
 */
const sourceIdOf = (goods: ImportedGoods) => sourceIds.get(toRaw(goods))

/**
 * Adds the goods of a follow-up paste to the groups whose ids they carry, each at most once, and tells how many are new.
 * Nothing when the paste is not in the platform's format. Other platforms have no such paste and place none.
 */
export function placeFollowUp(list: ImportedGoodsGroup[], platform: string, paste: unknown, options: ParseOptions) {
  const read = followUpReaders.get(platform)
  const pasted = read ? read(paste, options) : []
  if (!pasted) return undefined
  // Goods without a known id put undefined into this set. That blocks nothing, because the lookups
  // below fall back to the goods object and so never ask for undefined.
  const placed = new Set<unknown>(list.flatMap((group) => group.goods.map(sourceIdOf)))
  const groups = list.map((group) => ({
    group,
    tags: new Set(group.tags?.map(String)),
    // Goods of the first menu, and those that came without an id, are only known by their title.
    titles: new Set(group.goods.filter((one) => !sourceIdOf(one)).map(({ form }) => form.title)),
  }))
  let added = 0
  for (const { id, tags, goods } of pasted) {
    // Tags are compared as text, so 1 finds '1'. An undefined tag is skipped first, as it would
    // otherwise become the text 'undefined'.
    const own = groups.filter((one) => tags.some((tag) => tag !== undefined && one.tags.has(String(tag))))
    // The titles were collected before the loop, so two new dishes with the same title but
    // different ids can both be added by one paste. The titles of every matching group count, not
    // just those of the group that would receive the goods.
    const isListed = placed.has(id ?? goods) || own.some(({ titles }) => titles.has(goods.form.title))
    // Goods that match no group are dropped without being counted. With several matches, the first
    // group in list order gets them.
    if (!own[0] || isListed) continue
    const { group } = own[0]
    placed.add(id ?? goods)
    // Without this entry the next paste would know the goods only by title, as it does for goods
    // that have no id.
    if (id) sourceIds.set(goods, id)
    added++
    goods.form.type_id = group.type_id
    group.goods.push(goods)
  }
  return added
}

/** The item of a follow-up paste that describes one ele dish. */
export function followUpItem(paste: unknown) {
  // The detail message is accepted by its api name alone, even if its item lacks an id. Any other
  // paste must hold an item with an itemId.
  const item = itemDetailIn(paste)
  const isDetailMessage = isRecord(paste) && paste.api === 'mtop.alsc.waimai.store.detail.item.purchased'
  return isDetailMessage || item?.itemId ? item : undefined
}
