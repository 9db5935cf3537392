import { sampleMenus } from './sampleMenus'

/** What the three platforms that the console asks itself answer. They know one shop and refuse any other. */
export function menuAnswer(host: string, { pathname, searchParams: query }: URL, form: string): object | undefined {
  const { answers } = sampleMenus(host)
  const bl = (isKnown: boolean, data: object) => (isKnown ? { status: 'success', data } : { status: 'fail', data: [] })
  switch (pathname.replace('/outside', '')) {
    case '/jdzfpay/api/item_rooms':
      return bl(query.get('room_keys') === 'sample', answers.blRooms)
    case '/jdzfpay/api/items':
      return bl(query.get('room_id') === '7' && query.get('sid') === 'sample', answers.blItems)
    case '/agent/postV3':
      return /name="shop_id"\s+sample\s/.test(form) ? { data: answers.aly } : { data: null, msg: '店铺不存在' }
    case '/route0010/leka/campus/homepage/shop/menu.json':
      return query.get('shopId') === '7' ? { result: 0, data: answers.tx } : { result: 1 }
  }
}
