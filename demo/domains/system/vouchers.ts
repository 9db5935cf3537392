import type { CpsGoods, CpsGoodsDetail, CpsOrder } from '@/api/OpenApi'
import { GoodsSpecMode, StockLimit } from '@/api/codes/goods'
import { ServiceOrderStatus } from '@/api/codes/system'
import { many, now, number, page, Refusal, Table, text, yuan, type Fields } from '../../kit'
import type { Records } from '../../platform'
import { town } from '../../town'
import type { Proxied } from './proxy'

declare module '../../platform' {
  interface Records {
    cpsOrders: Table<CpsOrder>
  }
}

const brands = [
  [1, '肯德基', 'kfc.png'],
  [2, '麦当劳', 'mcdonalds.png'],
  [6, '瑞幸咖啡', 'luckin-coffee.jpg'],
  [9, '霸王茶姬', 'chagee.png'],
  [11, '塔斯汀', 'tastien.png'],
] as const
/** Kinds of virtual goods stand where a brand would. */
const sellers: Record<number, string[]> = {
  100: ['影音会员', '出行卡券'],
  101: ['移动话费', '联通话费', '电信话费'],
  102: ['话费慢充'],
}

const merchantsOf = (brand: number) =>
  (
    sellers[brand] ??
    ['钟楼店', '学府路店', '科创园店'].map(
      (shop) => `${brands.find(([key]) => key === brand)?.[1] ?? '门店'}（${shop}）`,
    )
  ).map((title, index) => {
    const id = brand * 10 + index + 1
    const place = { address: `${town.city}钟楼街${id}号`, dist: (index + 1) * 620, lat: town.lat, lng: town.lng }
    return { id, title, brand, work_at: '[{"s":"07:00","e":"23:00"}]', ...place }
  })
const brandOf = (merchantId: unknown) => Math.floor(number(merchantId) / 10)

type Offer = [title: string, price: number, more?: Partial<CpsGoods>]
const soldOut = { inventory: 0, limit: StockLimit.counted }
const withOptions = { is_type: GoodsSpecMode.multiple }
const shelves: Record<number, Record<string, Offer[]>> = {
  101: {
    话费: [
      ['30元话费', 29.7],
      ['50元话费', 49.5],
      ['100元话费', 99],
      ['200元话费', 197, soldOut],
    ],
    流量: [['全国流量包', 9.9, withOptions]],
  },
  102: { 话费: [['100元话费（72小时内到账）', 95.5]] },
  100: {
    热门: [
      ['会员月卡', 18.8, withOptions],
      ['20元代金券', 17.5],
    ],
  },
}
const categoriesOf = (merchantId: number) =>
  Object.entries<Offer[]>(shelves[brandOf(merchantId)] ?? { 人气套餐: [['单人套餐', 26.9]] }).map(
    ([title, offers], group) => ({
      id: merchantId * 10 + group,
      title,
      goods: offers.map(([name, price, more], index): CpsGoods => {
        const id = merchantId * 100 + group * 10 + index
        return { id, title: name, thumb: '', price, inventory: 999, limit: 0, is_type: 1, types: merchantId, ...more }
      }),
    }),
  )

function goodsOf(merchantId: unknown, id: unknown) {
  const goods = categoriesOf(number(merchantId))
    .flatMap((category) => category.goods)
    .find((one) => one.id === number(id))
  if (!goods) throw new Refusal('商品不存在')
  return goods
}
const sizes = [
  { id: 1, title: '标准版', price: 0 },
  { id: 2, title: '加量版', price: 10 },
]
const optionsOf = ({ is_type }: CpsGoods): CpsGoodsDetail['attach_list'] =>
  is_type === GoodsSpecMode.multiple
    ? [
        { id: 1, title: '规格', values: sizes },
        { id: 999999, title: '到账方式', values: [{ id: 999999, title: '直充到账', price: 0 }] },
      ]
    : []
const orderedGoods = (input: Fields) => goodsOf(input.id, many(input.goods_ids)[0])

const purchase = (merchantId: number, price: number, status: number, created_at: number, remark: string) => ({
  created_at,
  order_number: `CPS${created_at}000000000`,
  transaction_id: `T${created_at}`,
  pay_price: price,
  order_price: yuan(price * 0.99),
  refund_price: status === ServiceOrderStatus.refunded ? price : 0,
  status,
  merchant: { id: merchantId, brand: brandOf(merchantId) },
  remark,
})

export function seedVouchers(records: Records) {
  const merchants = [1011, 11, 61, 21, 1021, 1001, 91, 111, 1012]
  records.cpsOrders = new Table<CpsOrder>(
    [12, 11, 10, 9, 8, 4, 3, 2, 1].map((status, index) =>
      purchase(merchants[index]!, yuan(19.9 + index * 10), status, now() - (9 - index) * 150_000, `1390000010${index}`),
    ),
  )
}

export const voucherService: Proxied = {
  'GET /cps/brand': () => ({ data: brands.map(([key, label, img]) => ({ key, label, img: `assets/other/${img}` })) }),
  'GET /cps/merchantList': ({ input: { brand, keyword, page: number_, limit } }) => {
    const { items, total } = page(merchantsOf(number(brand)), { keyword, page: number_, limit })
    return { list: items, total }
  },
  'GET /cps/merchant': ({ input }) => ({
    info: merchantsOf(brandOf(input.id)).find((one) => one.id === number(input.id)),
  }),
  'GET /cps/goodsList': ({ input }) => ({ list: categoriesOf(number(input.id)) }),
  'GET /cps/goodsDetail': ({ input }) => {
    const goods = goodsOf(input.merchant_id, input.id)
    return {
      info: { id: goods.id, price: goods.price, content: '', describe: '<p>下单后<b>自动充值</b>，请核对账号。</p>' },
      attach_list: optionsOf(goods),
    }
  },
  'POST /cps/prepareOrder': ({ input }) => ({
    is_enough: !!orderedGoods(input).inventory && !!text(input.remark),
    order_number: `CPS${Date.now()}000000`,
  }),
  'POST /cps/order': ({ records, input }) => {
    const extra = sizes.find(({ id }) => id === number(many(input.attach_list)[0]))?.price ?? 0
    const price = yuan(number(orderedGoods(input).price) + extra)
    const bought = purchase(number(input.id), price, 8, now(), text(input.remark))
    records.cpsOrders.add({ ...bought, order_number: text(input.order_number) })
  },
  'GET /cps/orderList': ({ records, input: { brand, startAt, endAt, ...query } }) => {
    const rows = records.cpsOrders.rows.filter((one) => !number(brand) || one.merchant.brand === number(brand))
    const { items, total } = page(rows.reverse(), { ...query, start: startAt, end: endAt })
    return { list: items, total }
  },
}
