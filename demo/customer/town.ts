/*
 * Gathers from the records what the customer app needs to draw one address: the shops, goods and
 * set meals on offer, the page's design and, on an ordering page, the shop itself. `townFor` is
 * the way in and splits the route into a path and a query. The design is the one the query names,
 * else the one in use, else a built-in template. The offers are worded once and serve both the
 * list of shops and a shop's own page. Nothing is kept between calls, so each call reflects the
 * records as they are then.
 */
import type { Merchant } from '@/api/MerchantApi'
import type { ReductionTier } from '@/api/records/marketing'
import { ComboStatus } from '@/api/codes/combo'
import { DiyPageStatus, DiyPageType } from '@/api/codes/designer'
import { Flag } from '@/api/codes/flag'
import { SaleStatus } from '@/api/codes/goods'
import { ActivityType } from '@/api/codes/marketing'
import { BanStatus, MerchantStatus, OpenStatus } from '@/api/codes/merchant'
import { OrderType } from '@/api/codes/order'
import { defaultLayout } from '../../src/screens/designer/page/pageRecord'
import { pagesData } from '../../src/screens/designer/page/pageTemplates'
import { atSpecialPrices } from '../domains/marketing/bargainPrices'
import { activitiesAt } from '../domains/marketing/reductions'
import { deliveryFee } from '../domains/orders/orderSeed'
import { number } from '../kit'
import type { Records } from '../platform'

/** The app's built-in pages, with the kind of design that replaces them. */
const kindOfPage: Record<string, number> = {
  'pages/index/index': DiyPageType.home,
  'pages/index/mine': DiyPageType.mine,
  'pages/diy/vip': DiyPageType.vip,
  'pages/diy/sign': DiyPageType.signIn,
}

/**
 * The template's own settings win over the defaults for its kind. Both parts are turned into JSON
 * text because the app parses a page's `component` and `layout` itself. A kind needs a template
 * that lists it as its first type, or this throws.
 */
function builtInPage(kind: number) {
  const template = pagesData.find(({ type }) => type[0] === kind)!
  const layout = { ...defaultLayout(kind), ...template.layout }
  return { component: JSON.stringify(template.components), layout: JSON.stringify(layout) }
}

/** The design that an address names, or else the one in use on that page. */
function designOf({ diyPages }: Records, path: string, query: URLSearchParams) {
  // An id in the address wins over everything else, so a design can be viewed even if it isn't the
  // one applied.
  if (query.has('id')) return diyPages.find(query.get('id'))
  const shopId = number(query.get('merchant'))
  // A shop in the query asks for that shop's own design, whatever the path, and an empty path
  // means the home page. Paths without a kind give no design at all.
  const kind = shopId ? DiyPageType.shop : kindOfPage[path || 'pages/index/index']
  if (!kind) return undefined
  // A design bound to a channel or an area is passed over, and the shop must match as well, so
  // that one shop's design never stands in for another's.
  const inUse = diyPages.rows.find(
    ({ channel, types, status, merchant_id, area_id }) =>
      !channel && types === kind && status === DiyPageStatus.applied && merchant_id === shopId && !area_id,
  )
  return inUse ?? builtInPage(kind)
}

/** A shop's full reductions at the moment: its own, its agent's and the platform's. */
export const fullReductionsOf = (records: Records, shop: Merchant, orderType = OrderType.takeout) =>
  activitiesAt(records, shop, ActivityType.fullReduction, orderType).flatMap(({ values, level_id }) =>
    (values.items as ReductionTier[]).map(
      ({ fulfill, reduction }) => `${records.memberLevels.find(level_id)?.title ?? ''}满${fulfill}减${reduction}`,
    ),
  )
/** What a shop offers, as its page says it. */
const offersOf = (records: Records, shop: Merchant) => [
  ...fullReductionsOf(records, shop),
  ...activitiesAt(records, shop, ActivityType.shopNewUser, OrderType.takeout).map(
    ({ values }) => `新客立减${values.sub_price}`,
  ),
]

/** What the customer app fills a page with. `route` is its path and query. */
export function townFor(records: Records, route: string) {
  const { merchants, goods, goodsTypes, combos } = records
  const [path = '', query] = route.split('?')
  const parameters = new URLSearchParams(query)
  // Only shops in normal standing and on the shelf are listed. A closed shop stays in the list and
  // is marked as resting.
  const shops = merchants.rows.filter(
    (shop) => shop.status === MerchantStatus.normal && shop.ban_status === BanStatus.onShelf,
  )
  // Looked up among all merchants, not just the listed ones, so an ordering page opens for an
  // unlisted shop too. On any other path this is false, and the app then draws the page instead.
  const shop = path === 'pages/merchant/goodsList' && merchants.find(parameters.get('merchant_id'))
  return {
    shops: shops.map((one) => ({
      id: one.id,
      title: one.title,
      thumb: one.thumb,
      score: one.complex_score,
      type: records.merchantTypes.find(one.first_type_id)?.title,
      status: one.open_status === OpenStatus.closed ? '休息中' : '营业中',
      deliveryFee,
      offers: offersOf(records, one),
      typeIds: [one.first_type_id, one.second_type_id],
    })),
    goods: goods.rows
      .filter(({ is_up }) => is_up === SaleStatus.onSale)
      .map(atSpecialPrices(records, OrderType.takeout))
      .map(({ id, title, thumb, price, goods_activity, sales, merchant_id, type_id }) => ({
        id,
        title,
        thumb,
        price: number(price),
        isSpecial: Boolean(goods_activity),
        sales,
        merchant_id,
        type_id,
      })),
    meals: combos.rows
      .filter(({ status }) => status === ComboStatus.on)
      .map(({ id, set_meal_title, set_meal_thumb, pay_price, sales, merchant_id }) => ({
        id,
        title: set_meal_title,
        thumb: set_meal_thumb,
        price: number(pay_price),
        sales,
        merchant_id,
      })),
    page: designOf(records, path, parameters),
    shop: shop && {
      title: shop.title,
      thumb: shop.thumb,
      score: shop.complex_score,
      said: shop.seller_said,
      offers: offersOf(records, shop),
      styles: shop.styles,
      categories: goodsTypes.rows.filter((type) => type.merchant_id === shop.id && type.status === Flag.on),
    },
  }
}
