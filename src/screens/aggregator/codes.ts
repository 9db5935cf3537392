/*
 * Holds the code tables and tags with which the aggregator screens label carriers, app states and
 * yes-or-no fields. A carrier's entry ties its code to a title, a logo, a colour and the name of
 * the block that keeps its credentials. The logo lookup reads the same table, so a code added
 * there needs no change to the lookup.
 */
import { AppTypeStatus } from '@/api/codes/aggregator'
import type { KeywordKind } from '@/components/list/keyword'
import { codeEntry, type CodeEntry, type CodeTable } from '@/core/codeTable'
import type { CarrierBlock } from '@/screens/delivery/shared/carriers/credentials'

export interface Carrier extends CodeEntry {
  logo?: string
  block?: CarrierBlock
}
const carrier = (title: string, logo: string, block: CarrierBlock, color: string): Carrier => ({
  title,
  logo: `assets/other/${logo}`,
  block,
  color,
})

/** From 9 on these codes differ from those of `DeliveryTeamType`. Kind 1 is the platform's own and has no carrier. */
export const CapacityPlatform: CodeTable<Carrier> = {
  1: { title: '' },
  2: carrier('顺丰同城', 'sf.jpg', 'sf_values', '#000'),
  3: carrier('MK跑腿', 'make.png', 'make_values', '#c0261e'),
  4: carrier('蜂鸟', 'fengniao.png', 'ele_values', '#24a5f5'),
  5: carrier('闪送', 'shansong.png', 'shansong_values', '#2440b3'),
  6: carrier('UU跑腿', 'UU.png', 'uu_values', '#f46a00'),
  7: carrier('达达快送', 'dada.webp', 'dada_values', '#3078f1'),
  8: carrier('美团', 'mt.jpg', 'mt_values', '#fead00'),
  9: carrier('KOVRA同城', 'kovra.png', 'zozadize_values', '#40a0ff'),
  10: carrier('裹小递', 'gxd.webp', 'gxd_values', '#b8e156'),
  11: carrier('快服务', 'kfw.jpg', 'kfw_values', '#30b461'),
  12: carrier('曹操', 'caocao.jpg', 'cc_values', '#fe7804'),
}
/**
 * Code 1 is left out, as it has no carrier, and the order isn't that of the codes. Nothing derives
 * this list from the table, so a new carrier must be entered in both.
 */
export const outsideCarriers = [3, 2, 5, 4, 8, 7, 6, 9, 10, 11, 12]

/**
 * A thumb of the record's own wins, and an empty one counts as missing: types 3 without a thumb
 * gives assets/other/make.png, while types 1 gives undefined.
 */
export const logoOf = ({ thumb, types }: { thumb?: string; types?: number }) =>
  thumb || codeEntry(CapacityPlatform, types)?.logo

export const appTypeStatuses: CodeTable = {
  [AppTypeStatus.online]: { title: '已上线', type: 'success' },
  [AppTypeStatus.inReview]: { title: '待审核', type: 'warning' },
  [AppTypeStatus.rejected]: { title: '已驳回', type: 'danger' },
}

export const areaKeywords: KeywordKind<'area_title' | 'area_id'>[] = [
  { name: '区域名称', keyword: 'area_title' },
  { name: '区域ID', keyword: 'area_id' },
]

/** The two tags of a yes-or-no field, in which anything but 1 means no. */
export type FlagTags = readonly [yes: CodeEntry, no: CodeEntry]
export const authorisation: FlagTags = [
  { title: '已授权', type: 'success' },
  { title: '未授权', type: 'danger' },
]
export const SvSettlement: FlagTags = [
  { title: '平台结算', type: 'success' },
  { title: '第三方结算', type: 'warning' },
]
export const openToAll: FlagTags = [
  { title: '是', type: 'success' },
  { title: '否', type: 'info' },
]
