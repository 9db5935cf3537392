import type { ProductSync } from '@/api/MerchantApi'
import { OutsideShop } from '@/api/codes/goods'

export const synchronizeForm = { source: OutsideShop.kuaishou, biz_line: 1, app_id: 'merchant', save: 1 }

const asText = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value))

/** What publishes a goods on Kuaishou. A goods that was never saved has no id. */
export function kuaishouProduct(goodsId: number | undefined, pictureUrl: string, categoryId: string): ProductSync {
  const attributes = {
    detail_image_list: [{ url: pictureUrl, name: '商品主图' }],
    performance_type: 2,
    delivery_type: { val_data: 1 },
    unavailable_time: { val_data: 1 },
    available_time_period: { val_data: 1 },
    app_key: '',
    refund_rule: 6,
  }
  return {
    source: synchronizeForm.source,
    product_attrs: Object.entries(attributes).map(([key, value]) => ({ key, value: asText(value) })),
    category_id: categoryId,
    save: synchronizeForm.save,
    goods_id: goodsId || undefined,
  }
}
