/*
 * Reads a pasted mt menu into groups, and a single dish into goods. parseMtFood finds the shop and
 * the categories at the top or inside data, and passes each dish to readMtSpu. That method is
 * exported because follow-up pastes bring the same kind of dish for groups that were empty at
 * first.
 */
import { GoodsTag } from '@/api/codes/goods'
import type { ParsedMenu, ParseOptions, SourceId } from './records'
import { newAttach, newGoods, newGroup, portionTitle, priced, rankOf, readEach, salesOf, singleSpec } from './builders'
import { integerOf, listOf, needed, numberOf, stockOf, textOf, type Numeric } from './values'

export interface MtSpu {
  id?: SourceId
  tag?: SourceId
  name?: string
  picture?: string
  description?: string
  unit?: string
  praise_num?: Numeric
  month_saled?: Numeric
  min_price?: Numeric
  sku_label?: string
  food_label_text?: string
  spu_dna_value_objs?: { value_name: string }[]
  attrs?: { name?: string; values?: { value?: string }[] }[]
  skus?: { spec?: string; origin_price?: Numeric; box_price?: Numeric; real_stock?: Numeric }[]
}

interface MtMenu {
  poi_info?: { name?: string; pic_url?: string }
  food_spu_tags?: {
    tag: SourceId
    tags?: { tag: SourceId }[]
    type?: number
    name?: string
    description?: string
    spus?: MtSpu[]
  }[]
  data?: MtMenu
}

const highestPraise = 100

export function readMtSpu(spu: MtSpu, options: ParseOptions) {
  const skus = listOf(spu.skus)
  const attrs = listOf(spu.attrs)
  const portions = listOf(attrs.find(({ name }) => name === portionTitle)?.values)
  // Pairing needs two portions or more and a SKU for each. This also keeps the reversed index
  // below within the list.
  const hasSpecs = portions.length > 1 && skus.length >= portions.length
  // This is a function so that it runs only when hasSpecs is true; with too few SKUs, reading
  // sku.spec would throw.
  const variants = () =>
    portions.map((portion, index) => {
      // The platform lists the SKUs in the opposite order of the portions.
      const sku = skus[portions.length - 1 - index]!
      // With portions 小 and 大 and SKUs A at 9 and B at 7, index 0 takes SKU 1 and gives 小B at 7,
      // then index 1 takes SKU 0 and gives 大A at 9.
      return {
        title: textOf(portion.value) + textOf(sku.spec),
        ...priced(sku.origin_price),
        ...stockOf(sku.real_stock),
      }
    })
  // Praise becomes the sort value and is capped, so 300 gives 100. Zero or a missing number passes
  // through as it is.
  const praise = integerOf(spu.praise_num)

  return newGoods(
    {
      title: spu.name,
      thumb: spu.picture?.replace('http://', 'https://'),
      describe: spu.description,
      box_fee: numberOf(skus[0]?.box_price) ?? 0,
      sort: praise && Math.min(praise, highestPraise),
      raw_material_list: listOf(spu.spu_dna_value_objs).map(({ value_name }) => value_name),
      ...stockOf(skus[0]?.real_stock),
      ...priced(hasSpecs ? spu.min_price : skus[0]?.origin_price),
      ...salesOf(spu.month_saled, options),
      ...(spu.unit && { unit: spu.unit }),
      ...(spu.food_label_text === '点评网友推荐' && { is_recommend: GoodsTag.on }),
    },
    {
      ...(hasSpecs && singleSpec(spu.sku_label, variants())),
      attach_list: attrs
        .filter(({ name }) => name !== portionTitle)
        .map(({ name, values }) =>
          newAttach(
            name,
            listOf(values).map(({ value }) => ({ title: value })),
          ),
        ),
    },
    options,
  )
}

export async function parseMtFood(source: string, options: ParseOptions): Promise<ParsedMenu> {
  const pasted = JSON.parse(source) as MtMenu | null
  const shop = needed(pasted?.poi_info ?? pasted?.data?.poi_info, 'poi_info')
  const categories = listOf(needed(pasted?.food_spu_tags ?? pasted?.data?.food_spu_tags, 'food_spu_tags'))
  const list = []
  for (const [position, { type = 0, name, description, tag, tags, spus }] of categories.entries()) {
    // A category without a type counts as type 0 and is kept.
    if (type > 1) continue
    // The tags of inner categories are kept too, so that a follow-up dish tagged with one of them
    // finds this group.
    const fields = {
      description,
      sort: rankOf(position, categories.length),
      tags: [tag, ...listOf(tags).map((inner) => inner.tag)],
    }
    list.push(newGroup(name, fields, await readEach(listOf(spus), (spu) => readMtSpu(spu, options))))
  }
  // One group without goods is enough to mark the whole menu as waiting for follow-up pastes.
  return {
    merchant: { thumb: shop.pic_url, title: textOf(shop.name) },
    list,
    lazyGoods: list.some(({ goods }) => !goods.length),
  }
}
