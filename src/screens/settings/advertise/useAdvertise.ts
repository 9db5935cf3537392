/*
 * Holds the advertisement under edit and keeps its references (merchant_id, id, ids) in step with
 * the records picked for it. A new model value is normalised, written back as the form, and its
 * references are read into picks. From then on a pick, a change of source or a change of promotion
 * mode rewrites the references from picks through dataProcess. While a read runs, dataProcess does
 * nothing, so the stored references outlast it.
 */
import { reactive, ref, shallowRef, watch, type Ref } from 'vue'
import { fetchRedComboList } from '@/api/MarketingApi'
import {
  fetchActivitySetMeal,
  fetchActivitySetMealList,
  fetchGoods,
  fetchGoodsListByIds,
  fetchMerchantDetail,
} from '@/api/MerchantApi'
import { rowsIn } from '@/core/list'
import { useNewest } from '@/core/newest'
import { isForbidden, RequestError, required } from '@/core/request'
import { checkSource } from '@/store/access'
import {
  DataSource,
  dataSourcesOf,
  isGroupMode,
  referencesOf,
  withCard,
  withRegime,
  type AdvertiseValues,
  type Picked,
  type Picks,
} from './advertiseValues'

interface Priced {
  id: number
  pay_price?: number | string
}
export const pickedCombo = (combo: Priced & { set_meal_title?: string; set_meal_thumb?: string }): Picked => ({
  id: combo.id,
  title: combo.set_meal_title,
  thumb: combo.set_meal_thumb,
  price: combo.pay_price,
})
export const pickedPackage = ({ id, title, thumb, pay_price }: Partial<Priced & Picked>): Picked => ({
  id: id!,
  title,
  thumb,
  price: pay_price,
})

/**
 * Readers by mode. The first three use just the first id and wrap its record in a list, so that
 * single and group modes fill picks in the same shape.
 */
const readers: Partial<Record<string, (ids: number[]) => Promise<Picked[]>>> = {
  merchant: async ([id]) => [required((await fetchMerchantDetail({ id }))?.item)],
  goods: async ([id]) => [required((await fetchGoods({ id: id! }))?.item)],
  meal: async ([id]) => [pickedCombo(required((await fetchActivitySetMeal({ id: id! }))?.item))],
  goodsGroup: async (ids) => rowsIn(await fetchGoodsListByIds({ ids })),
  mealGroup: async (ids) => rowsIn(await fetchActivitySetMealList({ ids })).map(pickedCombo),
  // The limit equals the number of ids, so that one page has room for all of them.
  combo: async (ids) => rowsIn(await fetchRedComboList({ ids, limit: ids.length })).map(pickedPackage),
}

/** The record under edit, and the shop, goods, set meals or coupon packages that it refers to. */
export function useAdvertise(model: Ref<unknown>, isPromotion: () => boolean) {
  const isShop = checkSource(['MERCHANT'])
  const form = shallowRef<AdvertiseValues>({})
  const dataSource = ref<number>(DataSource.merchant)
  const picks = ref<Picks>({})
  const reading = ref(false)
  const failed = ref(false)
  const reads = useNewest()

  function replace(values: AdvertiseValues) {
    // Form and model share one reactive object, so an edit of the form is an edit of the model.
    // The form is assigned first, which lets the watcher on the model recognise this write.
    model.value = form.value = reactive(values)
  }

  /** Also while the references are unread: the picker's row follows the source, which must be one that the mode has. */
  function fitDataSource() {
    const offered = dataSourcesOf(form.value.mode, isShop)
    // The current source stays if the mode offers it; a switch from picked goods to 'merchant'
    // moves it from 2 to 1.
    if (!offered.includes(dataSource.value)) dataSource.value = offered[0]!
  }

  /** Writes the references from the picks. Never before they were read back: that would empty the stored ones. */
  function dataProcess() {
    if (reading.value) return
    fitDataSource()
    Object.assign(form.value, referencesOf(form.value.mode ?? 'single', dataSource.value, picks.value))
    failed.value = false
  }

  /** Reads what the record refers to, one request after another. A failure leaves the references as stored. */
  async function initData() {
    const isNewest = reads.begin()
    const { mode = 'single', merchant_id, id, ids } = form.value
    const wanted: [kind: string, ids: unknown[]][] = []
    // Number makes null, undefined, 0 and an empty text falsy, so an ad without a reference sends
    // no request.
    if (Number(merchant_id)) wanted.push(['merchant', [merchant_id]])
    if (Number(id) && ['goods', 'meal'].includes(mode)) wanted.push([mode, [id]])
    if (Array.isArray(ids) && ids.length && isGroupMode(mode)) wanted.push([mode, ids])
    const hasItems = wanted.some(([kind]) => kind !== 'merchant')
    const offered = dataSourcesOf(mode, isShop)
    // The source is derived from the references: a 'meal' with id 2 opens as picked, while one
    // with only a merchant_id opens with the first source its mode offers.
    dataSource.value = hasItems ? DataSource.picked : offered[0]!
    picks.value = {}
    reading.value = true
    failed.value = false
    try {
      for (const [kind, keys] of wanted) {
        const rows = await readers[kind]!(keys.map(Number))
        // Another record may have been opened during the request, and its picks must not receive
        // these rows.
        if (!isNewest()) return
        picks.value[kind] = rows
      }
      // This must come before dataProcess, which would otherwise return without writing.
      reading.value = false
      dataProcess()
    } catch (error) {
      if (isNewest()) {
        reading.value = false
        failed.value = true
      }
      // Other errors are thrown on, even from a read that is no longer the newest.
      if (!(error instanceof RequestError)) throw error
      error.quiet ||= isForbidden(error)
    }
  }

  function modeChange(mode: string) {
    // An ordinary ad has no card to refit, so the same object stays and only its mode changes.
    if (!isPromotion()) return void (form.value.mode = mode)
    replace(withCard(form.value, mode))
    dataProcess()
  }

  function promotionChange(promotion: boolean) {
    replace(withRegime(form.value, promotion))
    fitDataSource()
    // After a failed read the picks are incomplete, and writing from them would empty the stored
    // references.
    if (promotion && !failed.value) dataProcess()
  }

  function setDataSource(source: number) {
    dataSource.value = source
    dataProcess()
  }

  function pick(kind: string, rows: Picked[]) {
    picks.value[kind] = rows
    dataProcess()
  }

  watch(
    model,
    (given) => {
      // replace triggers this watcher as well. Without the check, each normalised copy would be
      // normalised and read again without end.
      if (given === form.value) return
      // Null, a text or an array opens as an empty ad.
      const isRecord = !!given && typeof given === 'object' && !Array.isArray(given)
      replace(withRegime(isRecord ? (given as AdvertiseValues) : {}, isPromotion()))
      void initData()
    },
    { immediate: true },
  )
  watch(isPromotion, promotionChange)

  return { form, isShop, dataSource, picks, reading, failed, initData, modeChange, setDataSource, pick }
}
