import type { Goods } from '@/api/MerchantApi'
import type { CodeTable } from '@/core/codeTable'

export const ImportStatus = { waiting: 0, saving: 1, saved: 2 } as const

export const importStatuses: CodeTable = {
  [ImportStatus.waiting]: { title: '待导入', type: 'info' },
  [ImportStatus.saving]: { title: '导入中', type: 'warning' },
  [ImportStatus.saved]: { title: '已导入', type: 'success' },
}

/** One row of the import list. */
export interface ImportedGoods extends Goods {
  /** The row is open for inline editing. */
  edit: boolean
  up: (typeof ImportStatus)[keyof typeof ImportStatus]
}

export type SourceId = string | number

/** One category of the source with its goods. */
export interface ImportedGoodsGroup {
  title: string
  goods: ImportedGoods[]
  description?: string
  status: 1
  sort?: number
  /** The source's ids of this category, by which goods find their group. */
  tags?: SourceId[]
  /** How many of its goods have been saved. */
  up: number
  /** The shop's own category that it was matched to. */
  type_id?: number
}

export interface SourceShop {
  title: string
  thumb?: string
}

/** What a parser gives. The groups are not yet matched to the shop's categories. */
export interface ParsedMenu {
  merchant?: SourceShop
  list: ImportedGoodsGroup[]
  /** Groups came without their goods: a follow-up paste can bring them. */
  lazyGoods?: boolean
  /** The source has no categories, so its single group gets none. */
  uncategorised?: boolean
}

export interface ParseOptions {
  /** The storage key for goods that have no picture. */
  defaultImage: string
  /** Read sales counts into `virtual_sales`. */
  virtualSales: boolean
}

export const isWaiting = (goods: ImportedGoods) => goods.up === ImportStatus.waiting
