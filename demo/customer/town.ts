import { number } from '../kit'
import type { Records } from '../platform'

/** What the customer app fills its lists with. */
export function townFor({ merchants, goods, diyPages }: Records, pageId: number) {
  const shops = merchants.rows.filter((shop) => shop.status === 2 && shop.ban_status === 2)
  return {
    shops: shops.map(({ id, title, thumb, first_type_id, second_type_id }) => ({
      id,
      title,
      thumb,
      typeIds: [first_type_id, second_type_id],
    })),
    goods: goods.rows.map(({ id, title, thumb, price, sales, merchant_id, type_id }) => ({
      id,
      title,
      thumb,
      price: number(price),
      sales,
      merchant_id,
      type_id,
    })),
    page: diyPages.find(pageId),
  }
}
