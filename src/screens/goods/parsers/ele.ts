/*
 * Turns a pasted JSON menu, which can come in several layouts, into groups of import rows.
 * layoutOf recognises the layout by its members and reduces it to a shop and a list of categories,
 * leaving pastes that name an `api` to messageLayout. parseEleFood then walks the categories in
 * order, and goodsOf picks the reader that fits the member in which a category keeps its goods.
 */
import { outsideImageUrl } from './outside'
import type { ParsedMenu, ParseOptions, SourceId } from './records'
import { newGroup, rankOf, readEach } from './builders'
import { readEleFood, readEleItem, readEleListItem, type EleFood, type EleItem, type EleListItem } from './eleGoods'
import { commaParts, listOf, needed } from './values'

interface EleShop {
  name?: string
  image_path?: string
  imageHash?: string
  imagePath?: string
}

interface EleCategory {
  name?: string
  description?: string
  type?: number
  groupType?: number
  groupId?: SourceId
  cat1Id?: SourceId
  cat2Ids?: string
  foods?: EleFood[]
  itemList?: EleListItem[]
  items?: EleItem[]
}

interface EleCategoryList {
  catInfoList?: EleCategory[]
}

interface EleMessage {
  resultMap?: { menu?: { itemGroups?: EleCategory[] } }
  data?: EleCategoryList & { shopInfo?: EleShop; shopCategoryInfo?: EleCategoryList; shopCategoryV2?: EleCategoryList }
}

interface EleMenu {
  menu?: EleCategory[]
  rst?: EleShop
  menuInfo?: EleCategory[]
  shopName?: string
  shopLogo?: string
  itemCategoryList?: EleCategory[]
  storeInfo?: { storePoi?: EleShop }
  api?: string
  data?: EleMessage
}

interface Layout {
  shop?: EleShop
  categories?: EleCategory[]
  lazyGoods?: boolean
}

/**
 * The `data` here is the inner one, as layoutOf passes on the `data` of the paste. Only the
 * default case looks for a shop; after the others the merchant gets the fallback title.
 */
function messageLayout(api: string, { data, resultMap }: EleMessage): Layout {
  switch (api) {
    case 'mtop.venus.shopcategoryservice.getcategory':
      // For this api `data` counts only if it is itself the array of categories, whatever its
      // declared type says.
      return { categories: Array.isArray(data) ? data : undefined }
    case 'mtop.venus.shopcategoryservice.getcategoryv2':
      return { categories: data?.catInfoList }
    case 'mtop.alsc.waimai.store.miniapp.store.detail.body.query':
    case 'mtop.alsc.waimai.store.miniapp.store.detail.body.query.v2':
      return { categories: resultMap?.menu?.itemGroups }
    default:
      return { shop: data?.shopInfo, categories: (data?.shopCategoryInfo ?? data?.shopCategoryV2)?.catInfoList }
  }
}

function layoutOf(pasted: EleMenu): Layout {
  const { menu, rst, menuInfo, shopName, shopLogo, itemCategoryList, storeInfo, api, data } = pasted
  // The first match wins, and both members of a pair must be present. A paste that fits no layout
  // ends with undefined categories, which parseEleFood hands to `needed`.
  if (menu && rst) return { shop: rst, categories: menu }
  if (menuInfo && shopName) return { shop: { name: shopName, image_path: shopLogo }, categories: menuInfo }
  if (itemCategoryList && storeInfo) return { shop: storeInfo.storePoi, categories: itemCategoryList }
  if (api && data) return { ...messageLayout(api, data), lazyGoods: true }
  return {}
}

/** Nothing for a category that only repeats goods of the others, such as the best sellers. */
function goodsOf({ type = 0, groupType = 0, foods, itemList, items }: EleCategory, options: ParseOptions) {
  if (type > 1) return undefined
  if (foods?.length) return readEach(foods, (food) => readEleFood(food, options))
  if (itemList?.length) return readEach(itemList, (item) => readEleListItem(item, options))
  // `groupType` matters only for `items`: a category with filled `foods` or `itemList` has
  // returned by now.
  if (items?.length && groupType > 1) return undefined
  // Only an explicit 0 is dropped; dishes without a `floorType` stay.
  const dishes = listOf(items).filter(({ floorType }) => floorType !== 0)
  return readEach(dishes, (item) => readEleItem(item, options))
}

export async function parseEleFood(source: string, options: ParseOptions): Promise<ParsedMenu> {
  const { shop, lazyGoods, ...layout } = layoutOf((JSON.parse(source) as EleMenu | null) ?? {})
  const categories = listOf(needed(layout.categories, '商品分类'))
  const list = []
  for (const [position, category] of categories.entries()) {
    const goods = await goodsOf(category, options)
    // Undefined leaves the category out, whereas an empty array is truthy and still makes a group
    // without goods.
    if (!goods) continue
    const { name, description, cat1Id, groupId, cat2Ids } = category
    const tags = [...commaParts(cat1Id), ...(groupId ? [groupId] : []), ...commaParts(cat2Ids)]
    list.push(newGroup(name, { description, sort: rankOf(position, categories.length), tags }, goods))
  }
  // With `||` an empty string, too, moves on to the next member.
  const thumb = outsideImageUrl(shop?.image_path || shop?.imageHash || shop?.imagePath)
  return { merchant: { thumb, title: shop?.name || '淘宝闪购店铺' }, list, lazyGoods }
}
