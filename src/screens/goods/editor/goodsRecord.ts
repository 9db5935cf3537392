import type { Goods, GoodsAttach, GoodsDetails, GoodsLevelDiscount, GoodsParam, WorkPeriod } from '@/api/MerchantApi'
import { Flag } from '@/api/codes/flag'
import { GoodsRuleSource, GoodsSpecMode, SaleStatus, StockLimit } from '@/api/codes/goods'
import { emptyPeriod } from '@/components/periods/periods'
import { withAllGroups } from '@/components/rakes/promoterGroups'
import { isSame, mergeChanges, type Merged, type MergeRules } from '@/core/merge'
import { deepClone } from '@/core/tools'
import { editableGroups } from './specs/attachGroups'
import { buildSkuList, matrixProblem, weightMissing, type PriceMode } from './specs/skuList'
import { addAttr, loadMatrix, rowKeys, type RowStart, type SkuRow, type SpecMatrix } from '../specMatrix'
import { isApproved } from '../supplyPrices'

export type GoodsForm = Goods['form']

/** A goods as the back end gives it (with `item`), or as a host or an import holds it (with `form`). */
export type GoodsSource = Partial<Omit<Goods & GoodsDetails, 'item'>> & { item?: GoodsForm }

/** Everything that the editor changes, a deep copy of its source. */
export interface GoodsDraft extends SpecMatrix {
  form: GoodsForm
  attachList: GoodsAttach[]
  /** The parameter rows. */
  byList: GoodsParam[]
  workAtList: WorkPeriod[]
  /** The discounts of the members' levels; null while they couldn't be read. */
  levels: GoodsLevelDiscount[] | null
}

/** Which of the modules that bring fields of their own are on. */
export interface GoodsModules {
  store: boolean
  scrm: boolean
}

const switches = ['is_up', 'single_limit', 'is_week'] as const
const storeSwitches = ['is_takeout', 'is_store', 'pay_by_weight'] as const

function draftOf(form: GoodsForm, source: GoodsSource, modules: GoodsModules): GoodsDraft {
  form.title ??= ''
  form.week_list ??= []
  form.level_type ??= GoodsRuleSource.none
  // What is saved must be what the switches show, and they show anything but "on" as off.
  for (const field of modules.store ? [...switches, ...storeSwitches] : switches)
    if (form[field] !== Flag.on) form[field] = Flag.off
  if (modules.scrm) form.distribute_rake = withAllGroups(form.distribute_rake)
  return {
    form,
    ...loadMatrix(source.attr_list ?? [], source.sku_list ?? [], { images: form.thumb ?? '' }),
    attachList: editableGroups(source.attach_list),
    byList: deepClone(form.specifications ?? []),
    workAtList: form.work_at?.length ? deepClone(form.work_at) : [emptyPeriod()],
    levels: [],
  }
}

export function newDraft(modules: GoodsModules): GoodsDraft {
  const form: GoodsForm = {
    thumb: '',
    images: [],
    is_type: GoodsSpecMode.single,
    limit: 2,
    raw_material_list: [],
    attach_material: [],
    item: { status: 0 },
    is_takeout: 1,
    is_store: 1,
    distribute: {},
  }
  const draft = draftOf(form, {}, modules)
  addAttr(draft, { images: form.thumb ?? '' })
  return draft
}

export function loadedDraft(source: GoodsSource, modules: GoodsModules): GoodsDraft {
  const form = deepClone(source.item ?? source.form ?? {})
  if (source.item) form.is_all_day = form.is_all_day === Flag.off ? 2 : 1
  // Other platforms' menus don't tell where a dish is sold. Like a new goods it is sold everywhere.
  form.is_takeout ||= Flag.on
  form.is_store ||= Flag.on
  form.purchase_price ??= 0
  if (modules.scrm && form.distribute_rake) form.distribute_type ??= GoodsRuleSource.none
  if (form.is_type !== GoodsSpecMode.multiple || !source.attr_list?.length) form.is_type = GoodsSpecMode.single
  return draftOf(form, source, modules)
}

/** What further sizes begin with. */
export function newSize({ form, tableData }: GoodsDraft): RowStart {
  const stocks = form.is_type === GoodsSpecMode.multiple && tableData.length ? tableData : [form]
  const isUnlimited = stocks.every(({ limit }) => limit === StockLimit.unlimited)
  return { images: form.thumb ?? '', limit: isUnlimited ? StockLimit.unlimited : StockLimit.counted }
}

const isBlank = ({ price, inventory }: SkuRow) => !Number(price) && !Number(inventory)

/** A goods with one price is stored without its sizes' prices and stocks. */
export const isDroppingSizes = ({ form, tableData }: GoodsDraft) =>
  form.is_type === GoodsSpecMode.single && !tableData.every(isBlank)

export function chooseSpecMode(draft: GoodsDraft, mode: number) {
  const start = newSize(draft)
  draft.form.is_type = mode
  if (mode !== GoodsSpecMode.multiple) return
  for (const row of draft.tableData.filter(isBlank)) Object.assign(row, start)
}

const withRowIds = (draft: GoodsDraft) => {
  const ids = rowKeys(draft.attrList)
  return { ...draft, tableData: draft.tableData.map((row, index) => ({ ...row, id: ids[index] })) }
}
const hasTwins = ({ attrList, tableData }: GoodsDraft) => new Set(rowKeys(attrList)).size < tableData.length

const mergeRules: MergeRules = {
  rowKeys: { levels: ['level_id'], byList: ['title'] },
  /** A price that is asked for goes with its state: an earlier request may have been reviewed in another window. */
  tiedIn: {
    item: [
      ['status', 'price'],
      ['status', 'purchase_price'],
    ],
  },
}

const hasSizes = ({ form }: GoodsDraft) => form.is_type === GoodsSpecMode.multiple

/** A goods with one price is stored without sizes: those that are shown stay, in case sizes are chosen again. */
export const withSizesAtHand = (latest: GoodsDraft, { attrList, tableData }: Partial<GoodsDraft>): GoodsDraft =>
  hasSizes(latest) || !attrList || !tableData ? latest : { ...latest, attrList, tableData }

/** `latest` with what was changed here. A sale lowers the stock in a row of the table whose price is being changed. */
export function mergeDrafts(latest: GoodsDraft, before: GoodsDraft, edited: GoodsDraft): Merged<GoodsDraft> {
  const { attrList, tableData } = edited
  // Nobody else can have changed a new goods, nor a copy of another one.
  if (!edited.form.id) return { merged: isSame(edited, before) ? latest : edited, hasConflict: false }
  if (hasSizes(latest) || hasSizes(before)) {
    const { merged, hasConflict } = mergeSizes(latest, before, edited)
    // What was typed for its sizes has no place in a goods that got one price elsewhere.
    const isLost = hasSizes(edited) && !hasSizes(merged) && !isSame(before.tableData, tableData)
    return { merged, hasConflict: hasConflict || isLost }
  }
  // A goods with one price is stored without sizes, so those at hand are all there are.
  const sizes = { attrList, tableData }
  return mergeChanges({ ...latest, ...sizes }, { ...before, ...sizes }, edited, mergeRules)
}

function mergeSizes(latest: GoodsDraft, before: GoodsDraft, edited: GoodsDraft): Merged<GoodsDraft> {
  if ([latest, before, edited].some(hasTwins)) return mergeChanges(latest, before, edited, mergeRules)
  const { merged, hasConflict } = mergeChanges(withRowIds(latest), withRowIds(before), withRowIds(edited), mergeRules)
  const rows = new Map(merged.tableData.map(({ id, ...row }) => [id, row]))
  const ids = rowKeys(merged.attrList)
  // Nobody has given a price to what combines a value added here with one added elsewhere.
  if (!ids.every((id) => rows.has(id)))
    return { merged: { ...merged, attrList: latest.attrList, tableData: latest.tableData }, hasConflict: true }
  return { merged: { ...merged, tableData: ids.map((id) => rows.get(id)!) }, hasConflict }
}

/** Whether a supplier's goods would be sold before its price, or that of a size, is approved. */
export function isSoldTooEarly({ form, tableData }: GoodsDraft, priceMode: PriceMode) {
  const prices = form.is_type === GoodsSpecMode.multiple ? tableData : [form]
  // A copy brings the price of its source, which nobody has approved here.
  const isNewRequest = priceMode === 'request' && !form.id
  return form.is_up === SaleStatus.onSale && (isNewRequest || !prices.every(isApproved))
}

/** Why a draft can't be saved. The fault is in the specifications: in a row of their table, if one is given. */
export interface GoodsProblem {
  message: string
  row?: number
}

/** The first fault of the prices. Everything else is checked by the form's rules and fields. */
export function draftProblem(draft: GoodsDraft, priceMode: PriceMode): GoodsProblem | undefined {
  const { form } = draft
  const byWeight = form.pay_by_weight === Flag.on
  if (form.is_type === GoodsSpecMode.multiple) {
    return matrixProblem(draft, priceMode, byWeight)
  }
  return byWeight && !Number(form.weight) ? { message: weightMissing } : undefined
}

/** The record of a draft. Fields that the editor doesn't know go back as they came. */
export function finishedRecord(draft: GoodsDraft, priceMode: PriceMode): Goods {
  const { skuList = [], ...totals } = draft.form.is_type === GoodsSpecMode.multiple ? buildSkuList(draft) : {}
  const form: GoodsForm = { ...draft.form, ...totals, specifications: draft.byList }
  const price = Number.parseFloat(String(form.price))
  Object.assign(form, { price: Number.isNaN(price) ? null : price, limit: form.limit === StockLimit.unlimited ? 2 : 1 })
  if (form.is_all_day === Flag.off) form.work_at = draft.workAtList
  return deepClone({
    form,
    sku_list: skuList,
    attr_list: draft.attrList,
    attach_list: draft.attachList,
    // A copy of another goods is saved as a new one: its discounts must not name the goods that was open.
    level_list: (draft.levels ?? []).map((row) => ({ ...row, goods_id: form.id ?? 0 })),
    ...(priceMode === 'reviewer' && { is_auth: 1 }),
  })
}
