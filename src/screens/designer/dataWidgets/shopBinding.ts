import { deepClone } from '@/core/tools'
import type { DiyRecord, DiyWidget } from '../shared/diyPage'

const shopSources = ['merchant', 'ids', 'type']

/**
 * On a shop's own page a goods widget shows that shop's goods. Where nobody has chosen which: its category, else its chosen
 * goods, else all.
 */
export function bindToShop(record: DiyRecord, merchantId: number) {
  record.merchant_id = [merchantId]
  if (!shopSources.includes(String(record.mode)))
    record.mode = record.type_id ? 'type' : record.ids ? 'ids' : 'merchant'
}

/** A new widget for a shop's page: goods, member card and red packets are that shop's, even if its editor is never opened. */
export function copyForShop<Widget extends DiyWidget>(sample: Widget, merchantId: number): Widget {
  const widget = deepClone(sample)
  const { key, data } = widget
  if (key === 'goodsGroup') bindToShop(data, merchantId)
  if (key === 'card' && (data.mode === 'merchant' || data.mode === 'ticket')) data.merchant_id = merchantId
  return widget
}
