import type {
  AttrLibrary,
  GoodsAttach,
  GoodsItem,
  GoodsLevelDiscount,
  GoodsSku,
  GoodsSpec,
  GoodsType,
} from '@/api/MerchantApi'
import type { CashierGoods } from '@/api/StoreApi'
import { Flag } from '@/api/codes/flag'
import {
  GoodsRuleSource,
  GoodsSpecMode,
  GoodsTag,
  LibraryKind,
  PriceReviewStatus,
  SaleStatus,
  StockLimit,
} from '@/api/codes/goods'
import { PurchaseMode } from '@/api/codes/merchant'
import {
  change,
  item,
  list,
  many,
  number,
  page,
  Refusal,
  remove,
  save,
  Table,
  text,
  yuan,
  type Call,
  type Dice,
  type Domain,
  type Fields,
} from '../../kit'
import type { Records } from '../../platform'
import { briefMerchant, inAgentsAreas, merchantOf } from '../merchants/merchantRecords'
import { pictureOf, townShops } from '../merchants/townShops'
import { pricedBy, saveGoods, type StoredApply } from './saveGoods'

/** A goods item with its specifications and add-ons. `libraries` are entries of the specification library bound to it. */
/** What makes the price of a goods or specification lower at the moment. */
export type GoodsOffer = Pick<
  CashierGoods,
  'original_price' | 'goods_activity' | 'goods_activity_types' | 'goods_activity_discount' | 'goods_activity_crowd'
> & {
  /** How many portions of an order are sold at that price, if not all. */
  portions?: number
}
export interface StoredGoods extends GoodsItem, GoodsOffer {
  attr_list: GoodsSpec[]
  attach_list: GoodsAttach[]
  level_list?: GoodsLevelDiscount[]
  libraries?: number[]
}

declare module '../../platform' {
  interface Records {
    goodsTypes: Table<GoodsType>
    goods: Table<StoredGoods>
    attrLibraries: Table<AttrLibrary>
    goodsApplies: Table<StoredApply>
  }
}

const attach = (title: string, single: boolean, ...values: [string, number][]): Omit<GoodsAttach, 'id'> => ({
  title,
  min: single ? 1 : 0,
  max: single ? 1 : 9,
  sort: 0,
  values: values.map(([name, price], index) => ({ id: index + 1, title: name, thumb: '', sort: 0, price, limit: 2 })),
})
/** What one may add, by the kind of shop. */
const addOns: Record<string, Omit<GoodsAttach, 'id'>[]> = {
  粉面馆: [
    attach('加料', false, ['加溏心蛋', 3], ['加面', 2], ['加牛肉', 10]),
    attach('辣度', true, ['不辣', 0], ['微辣', 0], ['重辣', 0]),
  ],
  奶茶咖啡: [
    attach('糖度', true, ['七分糖', 0], ['半糖', 0], ['无糖', 0], ['全糖', 0]),
    attach('小料', false, ['珍珠', 2], ['椰果', 2], ['芋圆', 3]),
  ],
  小吃夜宵: [attach('辣度', true, ['微辣', 0], ['中辣', 0], ['特辣', 0], ['不辣', 0])],
}
const sizes: Record<string, [string, string]> = {
  奶茶咖啡: ['中杯', '大杯'],
  西餐日料: ['标准', '加大'],
  早餐粥铺: ['小份', '大份'],
}
const reasons = ['店长推荐', '回头客最爱', '本周销量第一', '今日现做', '']

/** A shop's menu, with the stock and sales of a shop that does well. */
function openKitchen(records: Records, dice: Dice, merchantId: number) {
  const shop = townShops[merchantId - 1]!
  const prepared = !['便利店', '生鲜果蔬', '医药健康', '鲜花绿植'].includes(shop.type)
  for (const [category, dishes] of Object.entries(shop.menu)) {
    const type = records.goodsTypes.add({
      merchant_id: merchantId,
      title: category,
      icon: '',
      description: '',
      is_share: Flag.off,
      status: 1,
      is_takeout: Flag.on,
      is_store: Flag.on,
      is_must: Flag.off,
      type_list: [],
      min: 0,
      is_week: Flag.off,
      week_list: [],
      is_all_day: Flag.on,
      work_at: [],
      sort: 0,
    })
    for (const dish of dishes.split(',')) {
      const [title, tag] = dish.split(' ') as [string, string]
      const price = parseFloat(tag)
      const several = tag.endsWith('+')
      const inventory = dice.whole(20, 400)
      const cost = yuan(price * 0.4)
      const goods = records.goods.add({
        merchant_id: merchantId,
        title,
        type_id: type.id,
        unit: prepared ? '份' : '件',
        describe: dice.chance(0.7) ? shop.said : '',
        reason: dice.of(reasons),
        thumb: pictureOf(title),
        images: [pictureOf(title)],
        video: '',
        attach_material: [],
        raw_material_list: [],
        content: '',
        specifications: [],
        ext_info: '',
        bar_code: prepared ? '' : `690${String(dice.whole(0, 9999999999)).padStart(10, '0')}`,
        is_up: dice.chance(0.95) ? SaleStatus.onSale : SaleStatus.offSale,
        single_limit: price < 4 ? 1 : 2,
        is_recommend: dice.chance(0.2) ? GoodsTag.on : GoodsTag.off,
        is_hot: dice.chance(0.2) ? GoodsTag.on : GoodsTag.off,
        is_new: dice.chance(0.1) ? GoodsTag.on : GoodsTag.off,
        is_takeout: Flag.on,
        is_store: Flag.on,
        pay_by_weight: Flag.off,
        is_type: several ? GoodsSpecMode.multiple : GoodsSpecMode.single,
        price,
        store_price: price,
        cost_price: cost,
        box_fee: prepared ? 0.5 : 0,
        purchase_price: merchantId === 3 ? yuan(price * 0.8) : 0,
        item: { status: 0 },
        inventory: several ? inventory * 2 : dice.chance(0.04) ? 0 : inventory,
        limit: prepared ? StockLimit.unlimited : StockLimit.counted,
        start_num: 1,
        unit_num: 1,
        weight: dice.whole(2, 16) * 50,
        sales: dice.whole(30, 2400),
        virtual_sales: 0,
        sort: 0,
        is_week: Flag.off,
        week_list: [],
        is_all_day: Flag.on,
        work_at: [],
        distribute_type: GoodsRuleSource.none,
        level_type: GoodsRuleSource.none,
        attach_list: [],
        attr_list: [],
        sku_list: [],
      })
      if (prepared && several)
        goods.attach_list = (addOns[shop.type] ?? []).map((group, index) => ({
          id: goods.id * 10 + index,
          ...structuredClone(group),
        }))
      if (!several) continue
      const [small, large] = sizes[shop.type] ?? ['小份', '大份']
      const values = [
        { id: goods.id * 10 + 1, title: small, sort: 0 },
        { id: goods.id * 10 + 2, title: large, sort: 0 },
      ]
      goods.attr_list = [{ id: goods.id * 10, title: shop.type === '奶茶咖啡' ? '杯型' : '份量', sort: 0, values }]
      goods.sku_list = values.map((value, index) => {
        const more = index * Math.max(2, Math.round(price * 0.25))
        return {
          id: value.id,
          ids: [value.id],
          standard: value.title,
          images: goods.thumb,
          price: price + more,
          store_price: price + more,
          cost_price: yuan(cost + more * 0.4),
          purchase_price: 0,
          item: { status: 0 },
          inventory,
          limit: goods.limit,
          start_num: 1,
          unit_num: 1,
          weight: goods.weight,
          bar_code: '',
        }
      })
    }
  }
}

/** Rows of lists carry no specifications. */
const plain = ({ attr_list: _, attach_list: __, level_list: ___, libraries: ____, ...goods }: StoredGoods): GoodsItem =>
  goods
const withoutSkus = (goods: StoredGoods): GoodsItem => ({ ...plain(goods), sku_list: undefined })
const here = ({ records, merchantId }: Call) => records.goods.rows.filter((goods) => goods.merchant_id === merchantId)
/** The add-on choices of a goods: its own, and those of the library entries bound to it. */
function choicesOf(records: Records, goods: StoredGoods) {
  const bound = (goods.libraries ?? []).flatMap((id) => {
    const library = records.attrLibraries.find(id)
    return library?.types === LibraryKind.attach ? library.attr : []
  })
  return [...goods.attach_list, ...bound].flatMap((group) => group.values)
}
const isUsedUp = ({ limit, inventory }: Pick<GoodsSku, 'limit' | 'inventory'>) =>
  limit !== StockLimit.unlimited && number(inventory) <= 0
const soldOut = (goods: StoredGoods) =>
  (goods.is_type === GoodsSpecMode.multiple ? goods.sku_list! : [goods]).some(isUsedUp)

/** What customers can order at a shop now, each dish without its sold-out sizes. */
export const menuOf = (records: Records, shop: number): StoredGoods[] =>
  records.goods.rows
    .filter(({ merchant_id, is_up }) => merchant_id === shop && is_up === SaleStatus.onSale)
    .map((goods) => ({ ...goods, sku_list: goods.sku_list?.filter((sku) => !isUsedUp(sku)) }))
    .filter((goods) => (goods.is_type === GoodsSpecMode.multiple ? goods.sku_list?.length : !isUsedUp(goods)))

/** What the optimisation list looks for, by `optimize_type`. */
const flaws: Record<number, (goods: GoodsItem) => boolean> = {
  2: (goods) => /^https?:/.test(goods.thumb),
  3: (goods) => !goods.thumb,
  4: (goods) => !goods.raw_material_list?.length,
  5: (goods) => !goods.unit,
  6: (goods) => !!goods.thumb && !/^https?:/.test(goods.thumb),
}

function goodsList(call: Call) {
  const { status, is_enough, optimize_type, sku_keyword, second_type, merchant_id, ...query } = call.input
  const merchantId = number(merchant_id) || call.merchantId
  const rows = call
    .allReadable('goods')
    .filter(
      (goods) =>
        (!merchantId || goods.merchant_id === merchantId) &&
        (!number(status) || goods.is_up === number(status)) &&
        (text(is_enough) !== 'true' || soldOut(goods)) &&
        (!number(optimize_type) || (flaws[number(optimize_type)]?.(goods) ?? true)) &&
        (!text(sku_keyword) || choicesOf(call.records, goods).some(({ title }) => title.includes(text(sku_keyword)))),
    )
  const { items, total } = page(rows.map(withoutSkus), {
    ...query,
    ...(number(second_type) ? { type_id: second_type } : {}),
  })
  return items.length ? { items, total } : { total }
}

function pickList(call: Call, rows = here(call)) {
  const { types, is_up, ...query } = call.input
  return page(rows.map(plain), { ...query, type_id: types ?? '', is_up: is_up ?? '' })
}

const byIds = ({ records, input }: Call) => many(input.ids).flatMap((id) => records.goods.find(id) ?? [])

/** Copies goods to another shop, into a category of the same name. A dish of that name there becomes like the copied one. */
function copyTo(records: Records, merchantId: number, goods: StoredGoods[]) {
  for (const one of goods) {
    const category = records.goodsTypes.find(one.type_id)
    const own =
      category &&
      (records.goodsTypes.rows.find((type) => type.merchant_id === merchantId && type.title === category.title) ??
        records.goodsTypes.add({ ...structuredClone(category), id: 0, merchant_id: merchantId }))
    const same = records.goods.rows.find((other) => other.merchant_id === merchantId && other.title === one.title)
    const copy = { ...structuredClone(one), merchant_id: merchantId, type_id: own?.id }
    if (same) Object.assign(same, copy, { id: same.id, sales: same.sales, inventory: same.inventory })
    else records.goods.add({ ...copy, id: 0, sales: 0 })
  }
}

/** The shops of the sender's chain, and those of them that something is copied to; without a choice it comes to the sender's own. */
function chainShops(call: Call) {
  const shop = merchantOf(call, call.merchantId)
  const head = shop.pid || shop.id
  const chain = call.records.merchants.rows.filter((one) => one.id === head || one.pid === head).map((one) => one.id)
  const targets = many(call.input.merchant_ids).map(number)
  if (targets.some((id) => !chain.includes(id))) throw new Refusal('只能同步到本连锁的店铺')
  return { head, chain, targets }
}

function copyChainGoods(call: Call) {
  const { records, input, merchantId } = call
  const { head, chain, targets } = chainShops(call)
  const chosen = new Set(many(input.goods_ids).map(number))
  const from = (ids: number[]) =>
    records.goods.rows.filter(
      (goods) => ids.includes(goods.merchant_id) && (number(input.is_all) === Flag.on || chosen.has(goods.id)),
    )
  if (!targets.length)
    return copyTo(
      records,
      merchantId,
      from(number(input.is_all) === Flag.on && head !== merchantId ? [head] : chain.filter((id) => id !== merchantId)),
    )
  for (const id of targets) if (id !== merchantId) copyTo(records, id, from([merchantId]))
}

function copyChainActivities(call: Call) {
  const { chain, targets } = chainShops(call)
  if (many(call.input.ids).some((id) => call.records.bargainPrices.find(id)))
    throw new Refusal('商品活动只属于本店的商品，不能同步')
  const copied = many(call.input.ids)
    .map((id) => call.own('activities', id))
    .filter((activity) => chain.includes(activity.merchant_id))
  for (const merchant_id of targets.length ? targets : [call.merchantId]) {
    for (const activity of copied)
      if (activity.merchant_id !== merchant_id)
        call.records.activities.add({ ...structuredClone(activity), id: 0, merchant_id, limit_num_now: 0, use_num: 0 })
  }
}

const options = (call: Call, name: string) =>
  here(call).flatMap((goods) =>
    choicesOf(call.records, goods)
      .filter((value) => value.title === name)
      .map((value) => ({ goods, value })),
  )
function optionList(call: Call) {
  const keyword = text(call.input.keyword)
  const names = new Set(
    here(call)
      .flatMap((goods) => choicesOf(call.records, goods).map((value) => value.title))
      .filter((name) => name.includes(keyword)),
  )
  const items = [...names].map((attr) => {
    const found = options(call, attr)
    const goods = [...new Set(found.map((one) => one.goods))]
    return {
      attr,
      limit: found[0]!.value.limit,
      total: goods.length,
      items: goods.map(({ id, title, thumb }) => ({ id, title, thumb })),
    }
  })
  return { items, total: items.length }
}

function reviewPrices({ own, records, input }: Call) {
  for (const id of many(input.ids)) {
    const request = own('goodsApplies', id)
    if (request.status !== PriceReviewStatus.pending) throw new Refusal('该申请已处理')
    request.status = number(input.status)
    const goods = records.goods.find(request.goods_id)
    const priced = goods && pricedBy(request, goods)
    if (!priced) continue
    if (request.status === PriceReviewStatus.approved)
      Object.assign(priced, { price: request.price, purchase_price: request.purchase_price })
    if (request.sku_id) goods.price = Math.min(...goods.sku_list!.map((sku) => number(sku.price)))
    priced.item = { price: request.price, purchase_price: request.purchase_price, status: request.status }
  }
}

const changeGoodsRow = change(
  'goods',
  'title',
  'price',
  'store_price',
  'inventory',
  'sort',
  'box_fee',
  'is_up',
  'is_recommend',
  'is_hot',
  'is_new',
)
function saveGoodsRow(call: Call) {
  const { id, title, price, is_auth } = call.input
  const stored = call.own('goods', id)
  if (title === '') throw new Refusal('请输入商品名称')
  const isSupplied = merchantOf(call, stored.merchant_id).is_purchase === PurchaseMode.supplier
  if (isSupplied && is_auth !== Flag.on && number(price ?? stored.price) !== number(stored.price))
    throw new Refusal('供应商的商品需要申请改价')
  return changeGoodsRow(call)
}

function removeCategories(call: Call) {
  const ids = many(call.input.ids).map(number)
  if (call.records.goods.rows.some((goods) => ids.includes(goods.type_id ?? 0)))
    throw new Refusal('分类下还有商品，不能删除')
  return remove('goodsTypes')(call)
}

function correctPrices(call: Call) {
  if (call.records.goodsApplies.get(call.input.id).status !== PriceReviewStatus.pending)
    throw new Refusal('该申请已处理')
  return change('goodsApplies', 'price', 'purchase_price')(call)
}

function saveLibraryEntry(call: Call) {
  if (!text((call.input.item as Fields | undefined)?.title).trim()) throw new Refusal('请输入名称')
  return save('attrLibraries', ofShop)(call)
}

const atShop = { only: (row: Fields, call: Call) => row.merchant_id === call.merchantId }
const ofShop = (call: Call) => ({ merchant_id: merchantOf(call, call.merchantId).id })

export const goods: Domain = {
  seed(records, dice) {
    records.goodsTypes = new Table()
    records.goods = new Table()
    for (const { id } of records.merchants.rows) openKitchen(records, dice, id)
    Object.assign(records.goods.get(1), {
      raw_material_list: ['牛腩', '手擀面', '香菜'],
      specifications: [
        { title: '口味', value: '咸鲜微辣' },
        { title: '份量', value: '约550克' },
      ],
      content: '<h3>一碗老街味</h3><p>牛骨慢熬八小时，牛腩大块入味，面条每天现擀。</p><p>汤面分装，到手再拌。</p>',
      level_type: GoodsRuleSource.own,
      level_list: [{ level_id: 5, goods_id: 1, discount: 9.5, level: { id: 5, title: '老街熟客', level: 1 } }],
    })
    records.goods.get(6).libraries = [2]
    records.attrLibraries = new Table<AttrLibrary>([
      {
        id: 1,
        merchant_id: 1,
        title: '面的份量',
        types: LibraryKind.spec,
        attr: [
          {
            id: 1,
            title: '份量',
            values: [
              { id: 11, title: '小份' },
              { id: 12, title: '大份' },
            ],
          },
        ],
      },
      {
        id: 2,
        merchant_id: 1,
        title: '加料',
        types: LibraryKind.attach,
        attr: [{ id: 2, ...structuredClone(addOns.粉面馆![0]!) }],
      },
      {
        id: 3,
        merchant_id: 2,
        title: '杯型',
        types: LibraryKind.spec,
        attr: [
          {
            id: 3,
            title: '杯型',
            values: [
              { id: 31, title: '中杯' },
              { id: 32, title: '大杯' },
            ],
          },
        ],
      },
      {
        id: 4,
        merchant_id: 2,
        title: '糖度和小料',
        types: LibraryKind.attach,
        attr: addOns.奶茶咖啡!.map((group, index) => ({ id: 41 + index, ...structuredClone(group) })),
      },
    ])
    const { pending, approved, rejected, withdrawn } = PriceReviewStatus
    const requestStates = [pending, pending, pending, pending, approved, rejected, withdrawn]
    records.goodsApplies = new Table<StoredApply>(
      records.goods.rows
        .filter((one) => one.merchant_id === 3)
        .slice(0, 7)
        .map((one, index) => {
          const [price, purchase] = [number(one.price), number(one.purchase_price)]
          const request = {
            price: yuan(price * 1.1),
            purchase_price: yuan(purchase * 1.1),
            status: requestStates[index]!,
          }
          one.item = request
          return { goods_id: one.id, merchant_id: 3, ...request, after_price: price, after_purchase_price: purchase }
        }),
    )
  },

  forEverybody: {
    'GET merchant/fetchGoodsList': goodsList,
    'GET merchant/fetchGoods': ({ records, input }) => {
      const found = records.goods.get(input.id)
      const bound = (found.libraries ?? []).flatMap((id) => {
        const library = records.attrLibraries.find(id)
        return library?.types === LibraryKind.attach ? library.attr.map((group) => ({ ...group, id: library.id })) : []
      })
      return {
        item: withoutSkus(found),
        sku_list: found.sku_list ?? [],
        attr_list: found.attr_list,
        attach_list: found.attach_list,
        attach_library_list: bound,
      }
    },
    'PUT merchant/updateGoodsDetails': saveGoods,
    'PUT merchant/updateGoodsBase': saveGoodsRow,
    'PUT merchant/updateGoodsList': ({ own, input }) => {
      const given = { ...input, ...(input.settings as Fields | undefined) }
      for (const id of many(input.ids))
        for (const key of many(input.keys ?? input.key).map(text))
          if (key !== 'id' && key in given) Object.assign(own('goods', id), { [key]: given[key] })
    },
    'DELETE merchant/removeGoods': remove('goods'),
    'POST merchant/copyGoods': ({ own, records, input }) => {
      const source = structuredClone(own('goods', input.id))
      return { item: withoutSkus(records.goods.add({ ...source, id: 0, is_up: SaleStatus.offSale, sales: 0 })) }
    },
    'GET merchant/fetchGoodsLevelList': ({ allReadable, input }) => {
      // Whoever imports another shop's goods gets none of its members' prices.
      const items = allReadable('goods').find(({ id }) => id === number(input.id))?.level_list ?? []
      return { items, total: items.length }
    },
    'POST merchant/uploadGoodsImages': () => undefined,
    'GET merchant/fetchGoodsListByIds': (call) => ({
      items: byIds(call).map(({ id, title, thumb, price }) => ({ id, title, thumb, price })),
    }),
    'GET merchant/fetchGoodsSelectList': (call) => pickList(call),
    'GET merchant/fetchGoodsSelectListByIds': ({ allReadable, input }) => {
      const goods = new Map(allReadable('goods').map((one) => [one.id, one]))
      return {
        items: many(input.ids)
          .flatMap((id) => goods.get(number(id)) ?? [])
          .map(plain),
      }
    },
    'GET merchant/fetchMerchantGoodsList': ({ allReadable, records, input }) => {
      const goods = allReadable('goods').filter(
        (one) =>
          one.merchant_id === number(input.id) && (!number(input.is_type) || one.is_type === number(input.is_type)),
      )
      const types = records.goodsTypes.rows.filter((type) => type.merchant_id === number(input.id))
      const shelves = [...types, { id: 0, title: '未分类' }].map(({ id, title }) => ({
        id,
        title,
        goods: goods.filter((one) => number(one.type_id) === id).map(plain),
      }))
      return { items: shelves.filter((shelf) => shelf.goods.length), total: goods.length }
    },

    'GET merchant/fetchGoodsTypeList': (call) => {
      const merchantId = number(call.input.merchant_id) || call.merchantId
      return page(
        call.allReadable('goodsTypes').filter((type) => !merchantId || type.merchant_id === merchantId),
        { ...call.input, is_all: call.input.limit ? 0 : 1 },
      )
    },
    'GET merchant/fetchGoodsType': item('goodsTypes'),
    'POST merchant/createGoodsType': save('goodsTypes', ofShop),
    'PUT merchant/updateGoodsType': save('goodsTypes'),
    'DELETE merchant/removeGoodsType': removeCategories,

    'GET merchant/fetchAttrLibraryList': list('attrLibraries', atShop),
    'POST merchant/createAttrLibrary': saveLibraryEntry,
    'PUT merchant/updateAttrLibrary': saveLibraryEntry,
    'DELETE merchant/removeAttrLibrary': remove('attrLibraries'),
    'POST merchant/bindGoodsLibraryByList': ({ own, input }) => {
      const { id } = own('attrLibraries', input.id)
      for (const one of many(input.goods_ids).map((goodsId) => own('goods', goodsId)))
        one.libraries = [...new Set([...(one.libraries ?? []), id])]
    },
    'DELETE merchant/unbindGoodsLibrary': ({ own, input }) => {
      const gone = many(input.types_ids).map(number)
      for (const one of many(input.goods_ids).map((goodsId) => own('goods', goodsId)))
        one.libraries = (one.libraries ?? []).filter((id) => !gone.includes(id))
    },
    'GET merchant/fetchAttachLimitList': optionList,
    'PUT merchant/updateAttachLimit': (call) => {
      for (const { value } of options(call, text(call.input.keyword))) value.limit = number(call.input.limit)
    },
    'POST merchant/copyMerchantChainGoods': copyChainGoods,
    'POST merchant/copyMerchantChainActivity': copyChainActivities,
  },
  forAgentsAndPlatform: {
    'GET merchant/fetchGoodsApplyList': (call) =>
      page(
        call.records.goodsApplies.rows
          .filter(({ merchant_id }) => inAgentsAreas(call, merchant_id))
          .map((request) => ({
            ...request,
            merchant: briefMerchant(call.records, request.merchant_id),
            goods: byIds({ ...call, input: { ids: request.goods_id } }).map(({ id, title, thumb }) => ({
              id,
              title,
              thumb,
            }))[0],
          })),
        call.input,
      ),
    'POST merchant/checkGoodsApply': reviewPrices,
    'PUT merchant/updateGoodsApply': correctPrices,
  },
}
