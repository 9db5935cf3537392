/*
 * Reads a menu over the network, starting from a link. The room found by the link's `room_key`
 * supplies the title and the two ids that the item request needs, so the requests must run one
 * after the other. The flat item list is then grouped by tag into categories and, inside each, by
 * name into goods, which readGoods builds from their variants.
 */
import type { ParsedMenu, ParseOptions, SourceId } from './records'
import { newAttach, newGoods, newGroup, plainSpecTitle, priced, readEach, salesOf, singleSpec } from './builders'
import { fetchBlList } from './menuFetches'
import {
  fenToYuan,
  groupedBy,
  integerOf,
  linkParameter,
  listOf,
  needed,
  numberOf,
  stockCount,
  type Numeric,
} from './values'

interface BlRoom {
  id?: SourceId
  openid?: string
  room_name?: string
}

interface BlItem {
  name?: string
  img?: string
  price?: Numeric
  packing_fee?: Numeric
  inventory?: Numeric
  min_buy_num?: Numeric
  weight?: Numeric
  sales?: Numeric
  itemtag_id?: SourceId
  itemtag?: { id?: SourceId; name?: string }
  skitemgroups_shortname?: string
  specs_obj?: { title?: string; specs?: string[]; dict?: Record<string, { price?: Numeric }> }[]
}

/** Items of the same name are the variants of one goods. */
function readGoods(variants: BlItem[], options: ParseOptions) {
  const item = variants[0]!
  // Prices arrive in fen: 1250 becomes 12.5. These SKUs are used only when there are two or more;
  // a lone item keeps just its own price.
  const skus = variants.map((one) => ({
    title: one.skitemgroups_shortname,
    ...priced(fenToYuan(one.price)),
    weight: 0,
  }))
  return newGoods(
    {
      title: item.name,
      thumb: item.img || variants.find(({ price, img }) => price && img)?.img,
      describe: '',
      box_fee: numberOf(item.packing_fee) ?? 0,
      inventory: stockCount(item.inventory),
      limit: 2,
      start_num: integerOf(item.min_buy_num) || 1,
      unit_num: 1,
      weight: numberOf(item.weight) || undefined,
      sort: 0,
      ...priced(fenToYuan(item.price)),
      ...salesOf(item.sales, options),
    },
    {
      ...(skus.length > 1 && singleSpec(plainSpecTitle, skus)),
      attach_list: listOf(item.specs_obj).map(({ title, specs, dict }) =>
        newAttach(
          title,
          listOf(specs).map((choice) => ({ title: choice, price: dict?.[choice]?.price })),
        ),
      ),
    },
    options,
  )
}

export async function parseBlFood(link: string, options: ParseOptions): Promise<ParsedMenu> {
  // An empty answer leaves `room` undefined, which the optional chaining below passes on to
  // `needed`.
  const [room] = await fetchBlList<BlRoom>('/jdzfpay/api/item_rooms', { room_keys: linkParameter(link, 'room_key') })
  const title = needed(room?.room_name, 'room_name')
  const query = { room_id: needed(room?.id, 'id'), sid: needed(room?.openid, 'openid') }
  const items = await fetchBlList<BlItem>('/jdzfpay/api/items', query)
  const list = []
  for (const [id, [first]] of groupedBy(items, ({ itemtag }) => itemtag?.id)) {
    if (!id) continue
    // Names are compared within one category only, so the same name under two tags gives two
    // goods.
    const byName = groupedBy(
      items.filter(({ itemtag_id }) => itemtag_id === id),
      ({ name }) => name,
    )
    const goods = await readEach([...byName.values()], (variants) => readGoods(variants, options))
    // The id was read from the `itemtag` of an item in this group, so past the check above both
    // assertions hold. All groups share the sort 0.
    list.push(newGroup(first!.itemtag!.name, { sort: 0, tags: [id] }, goods))
  }
  return { merchant: { title }, list }
}
