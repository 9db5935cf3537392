import type { MenuFieldMap } from '@/store/menuFieldMap'
import { builtInMaps } from './fieldMap/builtInMaps'
import { parseAiFood } from './fieldMap/parseAiFood'
import { parse0xiaoFood } from '../parsers/0xiao'
import { parseBlFood } from '../parsers/bl'
import { parseEleFood } from '../parsers/ele'
import { parseLaFood } from '../parsers/lala'
import { fetchAlyMenu, fetchTxMenu } from '../parsers/menuFetches'
import { parseMtFood } from '../parsers/mt'
import { parseSqbFood } from '../parsers/sqb'
import type { ParsedMenu, ParseOptions } from '../parsers/records'

/** A platform whose menus can be imported: by a parser of its own, or by a field map (`path`). */
export interface PlatformOption {
  key: string
  label: string
  /** What to paste. */
  hint: string
  /** Known by its code alone, so it stands behind "更多" with its hint. */
  isCode?: boolean
  parse?: (source: string, options: ParseOptions) => Promise<ParsedMenu>
  path?: MenuFieldMap
  /** Gets the menu that the paste points to. */
  fetchMenu?: (source: string) => Promise<unknown>
}

export const ownMapKey = 'ai'

const menuWith = (members: string) => `请粘贴店铺菜单的 JSON 数据（包含 ${members}）`
const linkWith = (parameter: string) => `请粘贴完整的店铺链接（包含 ${parameter}=…&）`

/** `ownMap` is the field map that the merchant keeps. */
export const platformOptions = (ownMap: MenuFieldMap): PlatformOption[] => [
  { key: 'mt', label: '美团外卖', hint: menuWith('food_spu_tags 和 poi_info'), parse: parseMtFood },
  { key: 'ele', label: '淘宝闪购', hint: menuWith('menu、menuInfo、itemCategoryList 或 api'), parse: parseEleFood },
  { key: 'mts', label: '美团点餐', hint: menuWith('categories'), path: builtInMaps.mts },
  { key: 'sqb', label: '收钱吧', hint: menuWith('goods'), parse: parseSqbFood },
  { key: '0xiao', label: '零点校园', hint: menuWith('goods 和 sort'), parse: parse0xiaoFood },
  { key: 'lala', label: 'Lala', hint: menuWith('store 和商品分类'), parse: parseLaFood },
  { key: 'qm', label: 'QM', isCode: true, hint: menuWith('categoryItems'), path: builtInMaps.qm },
  { key: 'keloop', label: 'Keloop', hint: menuWith('cate_list 和 goods_list'), path: builtInMaps.keloop },
  { key: 'qld', label: 'QLD', isCode: true, hint: menuWith('groups'), path: builtInMaps.qld },
  { key: 'txld', label: 'TXLD', isCode: true, hint: menuWith('classify'), path: builtInMaps.txld },
  { key: 'vd', label: 'VD', isCode: true, hint: menuWith('cateList 和 itemList'), path: builtInMaps.vd },
  { key: 'lwm', label: 'LWM', isCode: true, hint: menuWith('foodtype 和 foodlist'), path: builtInMaps.lwm },
  { key: 'yb', label: 'YB', isCode: true, hint: menuWith('storeInfo 和 list'), path: builtInMaps.yb },
  { key: 'bl', label: 'BL', isCode: true, hint: linkWith('room_key'), parse: parseBlFood },
  {
    key: 'aly',
    label: 'ALY',
    isCode: true,
    hint: linkWith('shopCode'),
    path: builtInMaps.aly,
    fetchMenu: fetchAlyMenu,
  },
  {
    key: 'tx',
    label: 'TX',
    isCode: true,
    hint: menuWith('data，或只包含 shopId、campusId 和 domitoryId'),
    path: builtInMaps.tx,
    fetchMenu: fetchTxMenu,
  },
  { key: ownMapKey, label: '自定义', hint: '请粘贴任意 JSON 数据，将按字段映射读取', path: ownMap },
]

export async function parseMenu(source: string, platform: PlatformOption, options: ParseOptions): Promise<ParsedMenu> {
  const { parse, fetchMenu, path = {}, label } = platform
  if (parse) return parse(source, options)
  return parseAiFood(fetchMenu ? await fetchMenu(source) : source, path, label, options)
}
