/*
 * Tests the menu parsers from pasted text to finished groups, mostly through parseMenu, with no
 * real network. The hosts are stubbed before the imports run and fetch is replaced by local demo
 * answers, so parsers that request a menu take the same path as those that read a paste. Most
 * expectations compare short texts made by the helpers combinations and contents. The samples of
 * the different platforms describe the same small menu, which lets one expected value serve them
 * all.
 */
import { describe, expect, it, vi } from 'vitest'
import { defaultMenuFieldMap, type MenuFieldMap } from '@/store/menuFieldMap'
import { menuAnswer } from '../../../../demo/outside/menuAnswers'
import { sampleMenus } from '../../../../demo/outside/sampleMenus'
import { outsideImageUrl } from './outside'
import { parseMenu, platformOptions } from '../import/platforms'
import type { ImportedGoods, ParsedMenu } from './records'
import { newGroup, rankOf } from './builders'
import { goodsFromPastedItem, withItemDetail } from './eleItemDetail'
import { followUpItem, placeFollowUp } from './followUp'
import { readMtSpu } from './mt'

/**
 * Imports are evaluated before ordinary statements, so the environment has to be stubbed in a
 * hoisted block for modules that read it while loading. The picture hosts end in a slash on
 * purpose: addresses must still come out with a single one.
 */
const { host } = vi.hoisted(() => {
  const host = 'https://other.test/outside'
  for (const platform of ['ELE', '0XIAO', 'TXLD']) vi.stubEnv(`CONSOLE_${platform}_IMAGE_HOST`, `${host}/pictures/`)
  for (const platform of ['BL', 'ALY', 'TX']) vi.stubEnv(`CONSOLE_${platform}_MENU_HOST`, host)
  return { host }
})
// The third argument imitates a multipart field as text, so that the demo answer can find the shop
// id sent in a form. Requests without a body just carry the text undefined there.
vi.stubGlobal('fetch', async (address: string, { body }: { body?: FormData }) =>
  Response.json(menuAnswer(host, new URL(address), `name="shop_id" ${body?.get('shop_id')} `)),
)

const { pastes } = sampleMenus(host)
const options = { defaultImage: 'default.png', virtualSales: false }

/**
 * A string goes in untouched, which allows links and broken JSON; anything else is serialised
 * first.
 */
function parse(key: string, source: unknown, map: MenuFieldMap = defaultMenuFieldMap(), virtualSales = false) {
  const platform = platformOptions(map).find((option) => option.key === key)!
  return parseMenu(typeof source === 'string' ? source : JSON.stringify(source), platform, { ...options, virtualSales })
}
const firstGoods = async (menu: Promise<ParsedMenu>) => (await menu).list[0]!.goods[0]!

/** Each SKU as the names of its values and its price. */
function combinations({ attr_list, sku_list }: Pick<ImportedGoods, 'attr_list' | 'sku_list'>) {
  // Titles are looked up by value id, since two specifications may contain values of the same
  // name.
  const titles = new Map(attr_list.flatMap(({ values }) => values.map(({ id, title }) => [id, title])))
  return sku_list.map(({ ids, price }) => `${ids.map((id) => titles.get(id)).join('+')} ${price}`)
}
const contents = ({ list }: ParsedMenu) =>
  list.map(({ title, goods }) => [title, ...goods.map(({ form }) => `${form.title} ${form.price}`)])
const wholeMenu = [
  ['巷口主食', '番茄牛腩面 18', '鲜肉水饺 15.5'],
  ['现做饮品', '手打柠檬茶 8'],
]
const sizes = ['小份 18', '大份 22']

describe('the sample menus', () => {
  // Each row holds a sample name, the expected SKUs and whether the add-on group is expected. The
  // sqb sample has neither sizes nor add-ons.
  it.each<[string, string[], number]>([
    ...['mt', 'ele-foods', 'ele-item-list', 'lala', 'bl', '0xiao', 'qm', 'qld', 'lwm', 'yb', 'tx'].map(
      (name): [string, string[], number] => [name, sizes, 1],
    ),
    ...['ele-items', 'keloop', 'txld', 'vd', 'aly'].map((name): [string, string[], number] => [name, sizes, 0]),
    ['sqb', [], 0],
  ])('%s', async (name, skus, addOns) => {
    // The part before the first dash is the platform key, so ele-foods and ele-item-list are both
    // parsed as ele.
    const menu = await parse(name.split('-')[0]!, pastes[name])
    const noodles = menu.list[0]!.goods[0]!
    expect(menu.merchant?.title).toMatch(/^巷口小馆|零点校园/)
    expect(menu.lazyGoods).toBeFalsy()
    expect(contents(menu)).toEqual(wholeMenu)
    expect(combinations(noodles)).toEqual(skus)
    expect(noodles.form.is_type).toBe(skus.length ? 2 : 1)
    // The word character after the slash rules out a doubled slash as well as an empty picture
    // name.
    expect(noodles.form.thumb).toMatch(/^https:\/\/other.test\/outside\/pictures\/\w/)
    expect(noodles.attach_list.map(({ title, values }) => [title, ...values.map((value) => value.title)])).toEqual(
      addOns ? [['辣度', '微辣', '特辣']] : [],
    )
  })

  it.each([
    ['mt', 'mt-categories', sizes],
    ['mts', 'mts', sizes],
    ['ele', 'ele-categories', []],
  ])('%s gets its goods from a follow-up paste', async (key, first, skus) => {
    const menu = await parse(key, pastes[first])
    expect(menu.lazyGoods).toBe(true)
    // Set by hand to show that goods placed later take over the type of their group.
    menu.list[0]!.type_id = 5
    // The second group now carries the tags of the first too, so dishes of the first group match
    // both. The expected contents hold only if the first match gets them.
    menu.list[1]!.tags!.push(...menu.list[0]!.tags!)
    // A paste of another format must give undefined, not 0, which would mean a valid paste with
    // nothing new.
    expect(placeFollowUp(menu.list, key, { other: 1 }, options)).toBeUndefined()
    const paste = JSON.parse(pastes[`${key}-follow-up`]!) as unknown
    // Both calls build new goods objects from the same paste, so the 0 proves that goods are
    // recognised by their remembered ids and not by identity.
    expect([1, 2].map(() => placeFollowUp(menu.list, key, paste, options))).toEqual([3, 0])
    expect(contents(menu)).toEqual(wholeMenu)
    expect(menu.list[0]!.goods[0]!.form.type_id).toBe(5)
    expect(combinations(menu.list[0]!.goods[0]!)).toEqual(skus)
  })

  it('a follow-up paste adds no dish that the first menu has brought, nor one without an id twice', () => {
    const dish = (name: string, tag: number, id?: number) => ({ id, name, tag })
    const list = [
      newGroup('新品', { tags: [1, 2] }, []),
      newGroup('主食', { tags: [1] }, [readMtSpu({ name: '面' }, options)]),
    ]
    // 面 matches both groups and is stopped by the title already in 主食. The two 汤 have different
    // ids and both go in, and 饭 goes in without an id, which makes 3. The second time 6 and 7 are
    // known by id, 饭 and 面 by title, which makes 0.
    const paste = [dish('面', 1, 5), dish('汤', 2, 6), dish('汤', 2, 7), dish('饭', 2)]
    expect([1, 2].map(() => placeFollowUp(list, 'mt', paste, options))).toEqual([3, 0])
  })

  // Each key meets an empty record, null and JSON that breaks off. The last three rows are
  // well-formed links or ids for which no menu can be had.
  it.each([
    ...['mt', 'ele', 'lala', 'sqb', '0xiao', 'qm', 'tx'].flatMap((key) => [
      [key, '{}'],
      [key, 'null'],
      [key, '{"a":'],
    ]),
    ['bl', 'https://x.test/?room_key=unknown&a=1'],
    ['aly', 'https://x.test/?shopCode=unknown&a=1'],
    ['tx', '{"shopId":8}'],
  ])('%s refuses %s', (key, source) => expect(parse(key, source)).rejects.toThrow())
})

describe('mt', () => {
  // The leading category of type 2 is skipped by the parser, so the group 面 is the first in the
  // result.
  const menu = (spu: object) => ({ poi_info: {}, food_spu_tags: [{ type: 2 }, { name: '面', spus: [spu] }] })
  const portions = [{ name: '份量', values: [{ value: '小' }, { value: '大' }] }]

  it('pairs portions with the SKUs from the end', async () => {
    const skus = [
      { spec: 'A', origin_price: 9 },
      { spec: 'B', origin_price: 7 },
    ]
    expect(combinations(await firstGoods(parse('mt', menu({ attrs: portions, skus }))))).toEqual(['小B 7', '大A 9'])
  })

  it('stays single with fewer SKUs than portions', async () => {
    // One SKU for two portions fails the pairing condition, so the price comes from that SKU.
    // Praise of 300 shows the cap of 100, and the missing picture shows the default image.
    const spu = { attrs: portions, skus: [{ origin_price: 9, real_stock: 0 }], praise_num: 300, month_saled: 4 }
    const { form } = await firstGoods(parse('mt', menu(spu), undefined, true))
    expect(form).toMatchObject({ is_type: 1, price: 9, limit: 1, sort: 100, virtual_sales: 4, thumb: 'default.png' })
    // The same dish without the virtual sales option must leave the field unset, not zero.
    expect((await firstGoods(parse('mt', menu(spu)))).form.virtual_sales).toBeUndefined()
  })

  // The rank is the count less the position: 200 - 73 = 127 and 200 - 74 = 126.
  it('ranks the first category highest', () =>
    expect([rankOf(0, 20), rankOf(19, 20), rankOf(73, 200), rankOf(74, 200)]).toEqual([20, 1, 127, 126]))
})

describe('ele', () => {
  const goodsIn = (category: object) => firstGoods(parse('ele', { rst: {}, menu: [{ name: '面', ...category }] }))
  const food = (prices: number[]) => ({
    specifications: [
      { name: '温度', values: ['冷', '热'] },
      { name: '杯', values: ['小', '中', '大'] },
    ],
    specfoods: prices.map((original_price) => ({ original_price })),
  })

  it('pairs SKUs by position, the last specification slowest, and takes the lowest price', async () => {
    // The first specification changes fastest, so the SKU index is cup times 2 plus temperature. 中
    // and 热 give 1 * 2 + 1 = 3, which is the price 8.
    const goods = await goodsIn({ foods: [food([6, 5, 7, 8, 9, 10])] })
    expect(combinations(goods)).toEqual(['小+冷 6', '小+热 5', '中+冷 7', '中+热 8', '大+冷 9', '大+热 10'])
    expect(goods.form).toMatchObject({ price: 5, item: { status: 1, price: 5 } })
  })

  // Five SKUs can't be paired by position with 2 * 3 = 6 combinations. All six then carry the
  // price 9 rather than being matched in part.
  it('gives each combination one SKU when their numbers differ', async () => {
    const { sku_list } = await goodsIn({ foods: [food([6, 5, 7, 8, 9])] })
    expect(sku_list.map(({ price }) => price)).toEqual([9, 9, 9, 9, 9, 9])
  })

  it('keeps apart values of the same name, and escapes a long description', async () => {
    const skuSpecs = (first: string) => [
      { name: '面', value: first },
      { name: '汤', value: '大份' },
    ]
    // The text is 200 characters long. It has to leave describe empty and move to content, with
    // its angle brackets escaped so that they show as text.
    const text = '<b>'.padEnd(200, '好')
    const { form, attr_list, sku_list } = await goodsIn({
      itemList: [
        { itemRecommendDesc: [{ text }], skuList: [{ skuSpecs: skuSpecs('大份') }, { skuSpecs: skuSpecs('小份') }] },
      ],
    })
    // 大份 occurs under both 面 and 汤. The ids of the first SKU must be the first value of each
    // specification, which fails if values are looked up by name alone.
    expect(sku_list[0]!.ids).toEqual(attr_list.map(({ values }) => values[0]!.id))
    expect(form).toMatchObject({ describe: '', content: text.replace('<b>', '&lt;b&gt;') })
  })

  // The three id fields are joined into one tag list in this order. Text is split at its commas,
  // so '1,2' gives two tags, while the number 3 stays a number.
  const categories = [{ name: '面', cat1Id: '1,2', groupId: 3, cat2Ids: '4' }]
  // The same categories arrive in three layouts. Only the last names its shop, so the others fall
  // back to a general title; none brings goods, so all are lazy.
  it.each([
    ['mtop.venus.shopcategoryservice.getcategoryv2', { data: { catInfoList: categories } }, '淘宝闪购店铺'],
    [
      'mtop.alsc.waimai.store.miniapp.store.detail.body.query.v2',
      { resultMap: { menu: { itemGroups: categories } } },
      '淘宝闪购店铺',
    ],
    ['other', { data: { shopInfo: { name: '小馆' }, shopCategoryV2: { catInfoList: categories } } }, '小馆'],
  ])('reads the message %s', async (api, data, title) =>
    expect(await parse('ele', { api, data })).toMatchObject({
      merchant: { title },
      lazyGoods: true,
      list: [{ title: '面', tags: ['1', '2', 3, '4'] }],
    }),
  )

  it('builds a picture address with one slash after the host', () => {
    // The key is 32 characters of hash followed by its extension. The first character and the next
    // two become folders, and the rest keeps the extension before it is added again after a dot.
    const hash = `${'0123456789abcdef'.repeat(2)}png`
    expect(outsideImageUrl(hash)).toBe(`${host}/pictures/0/12/${hash.slice(3)}.png`)
    expect(outsideImageUrl('//a.test/b.png')).toBe('//a.test/b.png')
  })

  it('reads an item detail into a row, or into a whole record', async () => {
    const paste: unknown = JSON.parse(pastes['ele-item-detail']!)
    // The row keeps its own title while price and specifications come from the detail. The whole
    // record built further down takes its title from the detail and its id from the second
    // argument.
    const row = withItemDetail(await goodsIn({ foods: [{ name: '旧名', currentPrice: '3' }] }), followUpItem(paste)!)
    expect(row.form).toMatchObject({ title: '旧名', price: 18, is_type: 2 })
    expect(combinations(row)).toEqual(sizes)
    expect(row.attach_list[1]).toMatchObject({ title: '加料', values: [{ title: '卤蛋', price: 2 }] })
    expect(goodsFromPastedItem(paste, 4)?.form).toMatchObject({ id: 4, title: '番茄牛腩面', box_fee: 1, limit: 2 })
    expect(goodsFromPastedItem({ data: {} }, 4)).toBeUndefined()
  })

  it('finds a shared value name in its own specification', () => {
    const specifications = ['面', '汤'].map((name) => ({ name, details: [{ name: '大份' }] }))
    // One SKU names 大份 for both specifications, so each value has to be resolved within the
    // specification it is listed under.
    const specFoods = [{ price: 9, specs: specifications.map(({ name }) => ({ name, value: '大份' })) }]
    const { form, attr_list, sku_list } = goodsFromPastedItem({ itemId: 1, brand: { specifications }, specFoods }, 0)!
    expect(sku_list[0]!.ids).toEqual(attr_list.map(({ values }) => values[0]!.id))
    expect(form.price).toBe(9)
  })
})

it('lala gathers goods from pages, and only the text "-1" is unlimited', async () => {
  // The goods with cid 2 has no category and disappears. The number -1 gives limit 1 and the text
  // gives limit 2.
  const data = [{ cid: 1, total: -1 }, { cid: 1, total: '-1' }, { cid: 2 }]
  const { list } = await parse('lala', { store: {}, categoryAll: { a: { id: 1 } }, goodsAll: [[{ data }]] })
  expect(list[0]!.goods.map(({ form }) => form.limit)).toEqual([1, 2])
})

describe('field maps', () => {
  const mapWith = (more: MenuFieldMap) => ({ ...defaultMenuFieldMap(), ...more })
  // The node becomes the only goods of an ai paste, and the extra map entries replace those of the
  // default map.
  const read = (node: object, more: MenuFieldMap = {}) => firstGoods(parse('ai', { goods: [node] }, mapWith(more)))

  it('the default map gives one group without a category', async () =>
    expect(await parse('ai', pastes.ai)).toMatchObject({
      merchant: { title: '巷口小馆 电话：13800000000' },
      uncategorised: true,
      list: [{ title: '全部商品', goods: { length: 3 } }],
    }))

  // The rows cover numeric text, rounding to two decimals, cents divided by 100 and custom paths.
  // In the last row $.none finds nothing, so the next path in the array is tried.
  it.each([
    [{ stringPrice: true }, '12.5', 12.5],
    [{ stringPrice: true }, 12.3456, 12.35],
    [{ centsPrice: true }, 1250, 12.5],
    [{ goods: { $: '$.goods[*]', price: '$.data.price' } }, 3, 3],
    [{ goods: { $: '$.goods[?@.price > 1]', price: ['$.none', '$.price'] } }, 3, 3],
  ])('%j reads the price %j', async (map, price, expected) =>
    expect((await read({ price }, map)).form.price).toBe(expected),
  )

  it('skips categories without a usable id, and those that repeat', async () => {
    const cates = [
      [0, '零'],
      ['-3', '负'],
      ['abc', '面'],
      [4, '饭'],
      [5, '面'],
    ].map(([id, name]) => ({ id, name }))
    const { list } = await parse('ai', { cates }, mapWith({ cate: { $: '$.cates[*]', id: '$.id', title: '$.name' } }))
    // 0 and '-3' are not usable ids, and the second 面 repeats a title. The ranks still follow the
    // source positions: 5 - 2 = 3 for 面 and 5 - 3 = 2 for 饭.
    expect(list.map(({ title, sort }) => [title, sort])).toEqual([
      ['面', 3],
      ['饭', 2],
    ])
  })

  it('leaves out a goods with ten own field names', async () => {
    // These nine names are still accepted as a goods; box_fee below is the tenth and tips the
    // balance.
    const nine = { title: 1, price: 1, thumb: 1, type_id: 1, is_up: 1, is_type: 1, limit: 1, unit: 1, inventory: 1 }
    expect(await read(nine)).toBeDefined()
    expect(await read({ ...nine, box_fee: 1 })).toBeUndefined()
  })

  it('never runs an expression', async () => {
    const trap = vi.fn()
    // The function is made global so that an evaluated expression could really reach it. The
    // rejection alone would not show that it wasn't called first, hence the second expectation.
    vi.stubGlobal('trap', trap)
    await expect(read({}, { goods: { $: '$.goods[?(trap())]' } })).rejects.toThrow()
    expect(trap).not.toHaveBeenCalled()
  })
})
