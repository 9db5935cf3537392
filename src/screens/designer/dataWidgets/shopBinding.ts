import { deepClone } from '@/core/tools'
import { isRecord, type DiyRecord, type DiyWidget, type PageDesign } from '../shared/diyPage'

const shopSources = ['merchant', 'ids', 'type']

function namesOther({ merchant_id }: DiyRecord, merchantId: number) {
  const named = [merchant_id].flat().filter(Boolean).map(Number)
  return named.length > 0 && !named.includes(merchantId)
}

/**
 * On a shop's own page a goods widget shows that shop's goods. Where nobody has chosen which: its category, else its chosen
 * goods, else all. What was chosen at another shop is none of its goods.
 */
export function bindToShop(record: DiyRecord, merchantId: number) {
  if (namesOther(record, merchantId)) for (const field of ['mode', 'ids', 'type_id']) delete record[field]
  record.merchant_id = [merchantId]
  if (!shopSources.includes(String(record.mode)))
    record.mode = record.type_id ? 'type' : record.ids ? 'ids' : 'merchant'
}

/** Coupon packages are the only goods of all shops that a shop's page may show. */
const showsAllPackages = ({ data }: DiyWidget) => data.type === 'combo' && data.mode === 'activity'

function bindGoods({ key, data }: DiyWidget, merchantId: number) {
  // Films belong to no shop.
  if (key === 'goodsGroup' && data.type !== 'movie') bindToShop(data, merchantId)
}

/** A tab lists shops, or the goods of the page's shop. */
function bindTab(query: unknown, merchantId: number) {
  if (!isRecord(query) || !query.type) return
  if (namesOther(query, merchantId)) {
    for (const field of ['ids', 'goods_type_id']) delete query[field]
    query.mode = 'merchant'
  }
  query.merchant_id = [merchantId]
}

/** All that a shop's own page sells is that shop's. */
export function bindPage({ data, layout }: PageDesign, merchantId: number) {
  for (const widget of data) if (!showsAllPackages(widget)) bindGoods(widget, merchantId)
  const tabs = isRecord(layout.tabsData) && layout.tabsData.list
  if (Array.isArray(tabs)) for (const tab of tabs.filter(isRecord)) bindTab(tab.filterForm, merchantId)
}

/** A new or copied widget for a shop's page: goods, member card and red packets are that shop's, even if its editor is never opened. */
export function copyForShop<Widget extends DiyWidget>(sample: Widget, merchantId: number): Widget {
  const widget = deepClone(sample)
  const { key, data } = widget
  // A new widget begins with the shop's own packages; a copied one keeps what was chosen.
  if (!showsAllPackages(widget) || !data.merchant_id) bindGoods(widget, merchantId)
  if (key === 'card' && (data.mode === 'merchant' || data.mode === 'ticket')) data.merchant_id = merchantId
  return widget
}
