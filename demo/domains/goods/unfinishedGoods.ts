import { Flag } from '@/api/codes/flag'
import { GoodsSpecMode, SaleStatus, StockLimit } from '@/api/codes/goods'
import { outsideHost } from '../../outside/outsideHost'
import type { Domain } from '../../kit'
import { pictureOf } from '../merchants/townShops'
import type { StoredGoods } from './goods'

/** Goods that a shop has yet to finish, in a category of their own. Seeded last, so that no order or activity has them. */
export const unfinishedGoods: Domain = {
  seed({ goods, goodsTypes }, _dice, { origin }) {
    const outsidePicture = (title: string) => `${outsideHost(origin)}/pictures/${pictureOf(title).split('/')[1]}`
    const model = goods.rows.find((one) => one.merchant_id === 1 && one.is_type === GoodsSpecMode.single)!
    const category = goodsTypes.add({
      ...structuredClone(goodsTypes.get(model.type_id)),
      id: 0,
      title: '夜宵筹备',
      description: '下个月上新',
      status: Flag.off,
      is_must: Flag.on,
      min: 15,
      is_week: Flag.on,
      week_list: [5, 6],
      is_all_day: Flag.off,
      work_at: [{ s: '21:00', e: '02:00' }],
    })
    const unfinished: [string, number, Partial<StoredGoods>][] = [
      ['鲜肉煎饺', 12, { thumb: outsidePicture('鲜肉煎饺') }],
      ['扬州炒饭', 16, { thumb: outsidePicture('扬州炒饭'), unit: '' }],
      ['皮蛋瘦肉粥', 9, { thumb: '', inventory: 0 }],
      ['炭烤羊肉串', 5, { unit: '', inventory: 0 }],
    ]
    for (const [title, price, flaws] of unfinished)
      goods.add({
        ...structuredClone(model),
        id: 0,
        type_id: category.id,
        title,
        price,
        store_price: price,
        thumb: pictureOf(title),
        images: [],
        libraries: [],
        is_up: SaleStatus.offSale,
        limit: StockLimit.counted,
        sales: 0,
        ...flaws,
      })
  },
}
