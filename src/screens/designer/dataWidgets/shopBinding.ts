import { deepClone } from '@/core/tools'
import type { DiyRecord, DiyWidget } from '../shared/diyPage'

const shopSources = ['merchant', 'ids', 'type']

/**
 * On a shop's own page a goods widget shows that shop's goods. Where nobody has chosen which: its category, else its chosen
 * goods, else all. What was chosen at another shop is none of its goods.
 */
export function bindToShop(record: DiyRecord, merchantId: number) {
  const named = [record.merchant_id].flat().filter(Boolean).map(Number)
  if (named.length && !named.includes(merchantId)) for (const field of ['mode', 'ids', 'type_id']) delete record[field]
  record.merchant_id = [merchantId]
  if (!shopSources.includes(String(record.mode)))
    record.mode = record.type_id ? 'type' : record.ids ? 'ids' : 'merchant'
}

export function bindGoods({ key, data }: DiyWidget, merchantId: number) {
  // Films belong to no shop.
  if (key === 'goodsGroup' && data.type !== 'movie') bindToShop(data, merchantId)
}

/** A new or copied widget for a shop's page: goods, member card and red packets are that shop's, even if its editor is never opened. */
export function copyForShop<Widget extends DiyWidget>(sample: Widget, merchantId: number): Widget {
  const widget = deepClone(sample)
  const { key, data } = widget
  bindGoods(widget, merchantId)
  if (key === 'card' && (data.mode === 'merchant' || data.mode === 'ticket')) data.merchant_id = merchantId
  return widget
}
