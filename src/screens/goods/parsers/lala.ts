/*
 * Turns a pasted lala answer into a merchant and a list of groups. parseLaFood parses the text and
 * requires the store, then categoriesOf brings the possible layouts to one form: categories that
 * hold their goods. Each remaining category becomes a group whose goods pass through readGoods.
 * The category id is kept as the group's tag.
 */
import type { ParsedMenu, ParseOptions, SourceId } from './records'
import {
  newAttach,
  newGoods,
  newGroup,
  plainSpecTitle,
  priced,
  rankOf,
  readEach,
  salesOf,
  singleSpec,
} from './builders'
import { integerOf, listOf, needed, numberOf, stockCount, textOf, type Numeric } from './values'

type Collection<Entry> = Entry[] | Record<string, Entry>

interface LalaGoods {
  cid?: SourceId
  title?: string
  thumb?: string
  content?: string
  price?: Numeric
  box_price?: Numeric
  total?: Numeric
  unitnum?: Numeric
  sailed?: Numeric
  attrs?: { name?: string; label?: string[] }[]
  options?: { name?: string; price?: Numeric; weight?: Numeric }[]
}

interface LalaCategory {
  id?: SourceId
  title?: string
  goods?: Collection<LalaGoods>
}

interface LalaMenu {
  store?: { logo?: string; title?: string; telephone?: string }
  cateHasGoods?: Collection<LalaCategory>
  cate_has_goods?: Collection<LalaCategory>
  categoryAll?: Collection<LalaCategory>
  goodsAll?: { data?: LalaGoods[] }[][]
}

function categoriesOf({ cateHasGoods, categoryAll, goodsAll, cate_has_goods }: LalaMenu): LalaCategory[] {
  // Nested categories win over the flat layout. The flat one is used only if cateHasGoods is
  // missing and categoryAll is there; with neither, cate_has_goods has to exist.
  if (cateHasGoods || !categoryAll) return listOf(needed(cateHasGoods ?? cate_has_goods, 'cateHasGoods'))
  const all = listOf(goodsAll).flatMap((pages) => listOf(pages).flatMap(({ data }) => listOf(data)))
  // Ids are compared as text, so a cid of 1 belongs to category '1'. Goods whose cid matches no
  // category are left out.
  return listOf(categoryAll).map((category) => ({
    ...category,
    goods: all.filter(({ cid }) => textOf(cid) === textOf(category.id)),
  }))
}

function readGoods(goods: LalaGoods, options: ParseOptions) {
  // One option is enough for a specification here, since the test below is for more than none.
  const variants = listOf(goods.options).map(({ name, price, weight }) => ({
    title: name,
    ...priced(price),
    weight: integerOf(weight) ?? 0,
  }))
  return newGoods(
    {
      title: goods.title,
      thumb: goods.thumb,
      describe: goods.content,
      box_fee: numberOf(goods.box_price) ?? 0,
      inventory: stockCount(goods.total),
      // Only the text stands for unlimited stock.
      limit: goods.total === '-1' ? 2 : 1,
      unit_num: integerOf(goods.unitnum) || undefined,
      sort: 0,
      ...priced(goods.price),
      ...salesOf(goods.sailed, options),
    },
    {
      ...(variants.length > 0 && singleSpec(plainSpecTitle, variants)),
      attach_list: listOf(goods.attrs).map(({ name, label }) =>
        newAttach(
          name,
          listOf(label).map((title) => ({ title })),
        ),
      ),
    },
    options,
  )
}

export async function parseLaFood(source: string, options: ParseOptions): Promise<ParsedMenu> {
  // The text null parses without an error, so it is replaced by an empty record and then fails on
  // the missing store.
  const pasted = (JSON.parse(source) as LalaMenu | null) ?? {}
  const store = needed(pasted.store, 'store')
  const categories = categoriesOf(pasted)
  const list = []
  for (const [position, { id, title, goods }] of categories.entries()) {
    // A skipped category still uses up its position, so the ranks of the others don't move: of 20
    // categories the first gets 20 and the last 1, whatever is skipped between them. An empty
    // goods list is not skipped and gives an empty group.
    if (!id || !goods) continue
    const fields = { sort: rankOf(position, categories.length), tags: [id] }
    list.push(newGroup(title, fields, await readEach(listOf(goods), (one) => readGoods(one, options))))
  }
  return { merchant: { thumb: store.logo, title: `${textOf(store.title)} 电话：${textOf(store.telephone)}` }, list }
}
