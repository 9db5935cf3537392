import { computed, reactive, ref } from 'vue'
import {
  createGoodsType,
  fetchGoodsTypeList,
  fetchMerchantAccount,
  fetchMerchantGoodsList,
  type GoodsSku,
  type GoodsType,
} from '@/api/MerchantApi'
import { Flag } from '@/api/codes/flag'
import { GoodsSpecMode, SaleStatus } from '@/api/codes/goods'
import { PurchaseMode } from '@/api/codes/merchant'
import { askToDropInput, useUnsavedInput } from '@/components/overlays/unsavedInput'
import { confirmBox } from '@/core/confirm'
import { onShownAgain } from '@/core/keptScreen'
import { rowsIn } from '@/core/list'
import { useStillHere } from '@/core/newest'
import { notifyWarning } from '@/core/notice'
import { useRead } from '@/core/read'
import { ifPossible, RequestError, required } from '@/core/request'
import { createTimeSlicer } from '@/core/tools'
import { store } from '@/store'
import { addGoods, isGoodsInDoubt, mayAddGoods } from '../editor/storeGoods'
import { transferPicture } from '../parsers/outside'
import { numberOf, textOf } from '../parsers/values'
import {
  ImportStatus,
  isWaiting,
  type ImportedGoods,
  type ImportedGoodsGroup,
  type ParsedMenu,
} from '../parsers/records'
import { approvalNotice } from '../supplyPrices'
import { importRowEditing } from './review/importRowEditing'

export interface ImportSettings {
  /** Create a category for a group that matches none. */
  autoType: boolean
  /** The category of such a group while `autoType` is off. */
  defaultType?: number
  /** Copy outside pictures into the storage when a goods is saved. */
  saveImage: boolean
  /** The table shows no pictures. */
  speedMode: boolean
  virtualSales: boolean
  defaultImage: string
}

export type ImportList = ReturnType<typeof useImportList>

/** A supplier's editor only asks for a price. */
const isPriced = ({ price, item }: Partial<Pick<GoodsSku, 'price' | 'item'>>) =>
  Number(price) > 0 || Number(item?.price) > 0
/** It would be given away. A goods may cost 0 where somebody typed that, but none of its specifications. */
const lacksPrice = ({ form, sku_list }: ImportedGoods) =>
  form.is_type === GoodsSpecMode.multiple
    ? !sku_list.every(isPriced)
    : numberOf(form.price) === undefined && !isPriced(form)

/** Without the blanks that a spreadsheet's cells often end in. */
const titleOf = ({ title }: { title?: string }) => textOf(title).trim()

const letPageAnswer = createTimeSlicer()

interface ImportOptions {
  /** Nothing may be imported here, so nothing is read. */
  isRefused?: boolean
  /** What a goods keeps of its transferred picture; by default the key. */
  thumbOf?: (key: string) => string
  /** The source names supply prices, so these don't follow a corrected price. */
  hasSupplyPrices?: boolean
}

/** The import list of both import screens: matches parsed groups to the shop's categories and saves their goods. */
export function useImportList({
  isRefused = false,
  thumbOf = (key) => key,
  hasSupplyPrices = false,
}: ImportOptions = {}) {
  const settings = ref<ImportSettings>({
    autoType: true,
    saveImage: true,
    speedMode: false,
    virtualSales: false,
    defaultImage: '',
  })
  const list = ref<ImportedGoodsGroup[]>([])
  /** A run is going on. */
  const update = ref(false)
  /** The open group's index as text, and the index of the goods last handled in it. */
  const curType = ref('0')
  const curIndex = ref(0)
  const count = computed(() => list.value.reduce((sum, group) => sum + group.goods.length, 0))
  const up = computed(() => list.value.reduce((sum, group) => sum + group.up, 0))

  // Requests go to whichever shop is chosen when they leave, so long work must end with its screen or shop.
  const { merchantId } = store.state.merchant
  const isStillHere = useStillHere()
  const isAbandoned = () => !isStillHere() || store.state.merchant.merchantId !== merchantId

  const categories = useRead(async () => rowsIn(await fetchGoodsTypeList()), { of: () => !isRefused, main: true })
  onShownAgain(categories.load)
  const typeListItems = computed(() => categories.data.value ?? [])
  const getTypeValue = (id: number | undefined) => typeListItems.value.find((type) => type.id === id)?.title ?? '-'

  const hasWaiting = () => up.value < count.value
  useUnsavedInput(hasWaiting)
  let parsedJson = ''
  /** Resolves with whether the list was given up. One that was only looked at goes without a question. */
  async function giveUp() {
    const mayGo = !hasWaiting() || JSON.stringify(list.value) === parsedJson || (await askToDropInput())
    if (mayGo) list.value = []
    return mayGo
  }

  async function createCategory(group: ImportedGoodsGroup): Promise<GoodsType> {
    if (isAbandoned()) throw new RequestError('The import was left')
    try {
      const created = required((await createGoodsType({ is_takeout: Flag.on, is_store: Flag.on, ...group }))?.item)
      categories.data.value = [...typeListItems.value, created]
      return created
    } catch (error) {
      // It may exist though its answer was lost: the next attempt must find it.
      await categories.reload()
      throw error
    }
  }
  const findCategory = (group: ImportedGoodsGroup) =>
    typeListItems.value.filter((type) => titleOf(type) === titleOf(group)).at(-1)

  async function resolveCategory(group: ImportedGoodsGroup) {
    const match = findCategory(group)
    if (match) return match.id
    if (!settings.value.autoType) return settings.value.defaultType
    return group.title ? (await createCategory({ ...group, goods: [] })).id : undefined
  }

  /** Saved goods keep the category that they were saved with. */
  function handleSelectType(group: ImportedGoodsGroup, typeId: number | undefined) {
    for (const goods of group.goods) if (isWaiting(goods)) goods.form.type_id = typeId
  }

  async function handleAddType(group: ImportedGoodsGroup) {
    group.type_id = (findCategory(group) ?? (await createCategory(group))).id
    handleSelectType(group, group.type_id)
  }

  /** Replaces the list once every group has its category; these are created one at a time, in order. */
  async function take(menu: ParsedMenu) {
    for (const group of menu.uncategorised ? [] : menu.list) {
      group.type_id = await resolveCategory(group)
      handleSelectType(group, group.type_id)
    }
    parsedJson = JSON.stringify(menu.list)
    await letPageAnswer()
    list.value = menu.list
    curType.value = '0'
    curIndex.value = 0
  }

  /** A picture that can't be transferred keeps its outside address. */
  async function storePicture({ form }: ImportedGoods) {
    const { saveImage, defaultImage } = settings.value
    if (!saveImage || !form.thumb?.startsWith('http') || form.thumb === defaultImage) return
    const key = await transferPicture(form.thumb).catch(() => undefined)
    if (key) form.thumb = thumbOf(key)
  }

  /** A refusal has been told by the request. */
  async function save(group: ImportedGoodsGroup, row: ImportedGoods) {
    curType.value = String(list.value.indexOf(group))
    curIndex.value = group.goods.indexOf(row)
    row.form.price = numberOf(row.form.price)
    row.edit = false
    row.up = ImportStatus.saving
    let isSaved = false
    try {
      await storePicture(row)
      if (isAbandoned()) return
      await addGoods(row)
      isSaved = true
      group.up++
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
    } finally {
      row.up = isSaved ? ImportStatus.saved : ImportStatus.waiting
    }
  }

  /** A supplier's prices count once they were reviewed, unless the reviewer imports them. */
  async function keepUnapprovedOffSale(rows: ImportedGoods[]) {
    const offered = rows.filter(({ form, is_auth }) => form.is_up === SaleStatus.onSale && is_auth !== Flag.on)
    if (!offered.length) return
    const account = (await fetchMerchantAccount())?.item
    if (account?.is_purchase !== PurchaseMode.supplier) return
    for (const { form } of offered) form.is_up = SaleStatus.offSale
    notifyWarning(approvalNotice)
  }

  async function handleUpGoods(group: ImportedGoodsGroup, row: ImportedGoods) {
    if (!isWaiting(row)) return
    if (lacksPrice(row)) return notifyWarning(`请填写“${row.form.title}”的价格`, '提示')
    if (!(await mayAddGoods([row]))) return
    await keepUnapprovedOffSale([row])
    await save(group, row)
  }

  /** The list for which somebody agreed to have dishes twice: those that were refused are tried again without a question. */
  let repeatedList: ImportedGoodsGroup[] | undefined
  /** A corrected spreadsheet that is imported again brings every dish a second time. */
  async function mayRepeatTitles(rows: ImportedGoods[]) {
    if (repeatedList === list.value) return true
    const shelves = rowsIn(await ifPossible(fetchMerchantGoodsList({ id: merchantId })))
    const titles = new Set(shelves.flatMap(({ goods }) => goods ?? []).map(titleOf))
    const count = rows.filter(({ form }) => titles.has(titleOf(form))).length
    const question = `店铺已有 ${count} 个同名商品，继续导入会重复添加，确定要导入吗？`
    const mayRepeat = !count || (await confirmBox(question, { confirm: '继续导入', cancel: '取消' }))
    if (mayRepeat) repeatedList = list.value
    return mayRepeat
  }

  const waiting = () => list.value.flatMap(({ goods }) => goods.filter(isWaiting))
  async function saveAll(isIncluded: (row: ImportedGoods) => boolean) {
    for (const group of list.value)
      for (const row of group.goods) {
        if (isAbandoned()) return
        if (isWaiting(row) && isIncluded(row) && !lacksPrice(row)) await save(group, row)
      }
  }
  /**
   * Saves every goods that is waiting when its turn comes, one after another. Those that may be in the shop already come
   * last, after a question.
   */
  async function migrate() {
    if (update.value) return
    const repeated = waiting().filter(isGoodsInDoubt)
    const isFirst = (row: ImportedGoods) => !repeated.includes(row)
    update.value = true
    try {
      if (!(await mayRepeatTitles(waiting().filter((row) => isFirst(row) && !lacksPrice(row))))) return
      await keepUnapprovedOffSale(waiting())
      await saveAll(isFirst)
      if (!isAbandoned() && (await mayAddGoods(repeated))) await saveAll((row) => !isFirst(row))
    } finally {
      update.value = false
    }
    const unpriced = waiting().filter(lacksPrice).length
    if (unpriced) notifyWarning(`${unpriced} 个商品缺少价格，填写后再导入`, '提示')
  }

  function handleDelete(group: ImportedGoodsGroup, row: ImportedGoods) {
    if (!update.value && isWaiting(row)) group.goods = group.goods.filter((other) => other !== row)
  }

  return {
    categories,
    state: reactive({ settings, list, update, curType, curIndex, count, up, typeListItems }),
    ...importRowEditing({ hasSupplyPrices }),
    getTypeValue,
    take,
    giveUp,
    handleSelectType,
    handleAddType,
    handleUpGoods,
    handleDelete,
    migrate,
  }
}
