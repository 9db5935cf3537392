/*
 * Pins down what the order export and the stock-up sheets write, cell by cell. Small builders make
 * goods lines and orders with harmless defaults, and each test names just the fields it is about.
 * For the export, one order runs through the columns and comes back as an object keyed by column
 * title. For the stock-up sheets, several orders go in together and the rows come back joined with
 * commas, so that an empty cell shows as nothing between two commas.
 */
import { expect, it } from 'vitest'
import type { Order, OrderGoodsLine, OrderSettlement } from '@/api/OrderApi'
import type { Cell } from '@/core/excel'
import { orderColumns } from './orderColumns'
import { stockUpSheets } from './stockUp'

/**
 * The given fields are spread last, so an explicit `total_price: undefined` removes the default
 * total and makes the cell fall back on price and count.
 */
const line = (title: string, goods_count = 1, fields: Partial<OrderGoodsLine> = {}): OrderGoodsLine => ({
  id: 1,
  title,
  price: 10,
  goods_count,
  total_price: 10 * goods_count,
  status: 1,
  ...fields,
})
/**
 * Status 3 is one that the stock-up sheets count, so an order drops out of them just where a test
 * gives it status 1 or 11.
 */
const order = (fields: Partial<Order> = {}) =>
  ({ id: 1, order_number: '2026', status: 3, types: 1, delivery_method: 1, address: '', goods: [], ...fields }) as Order
const row = (fields: Partial<Order>, form: 'list' | 'query' = 'list') =>
  Object.fromEntries(
    orderColumns(form, true).map(([title, cell]) => [
      title,
      typeof cell === 'function' ? cell(order(fields), 0) : undefined,
    ]),
  )

it('writes the columns of each list, with the shares only for those who may see them', () => {
  // The search form has three columns more than the list, 46 against 43. The shares add three to
  // the list and five to the search, which gives 46 and 51.
  expect(
    (['list', 'query'] as const).flatMap((form) => [orderColumns(form, false).length, orderColumns(form, true).length]),
  ).toEqual([43, 46, 46, 51])
  const titles = orderColumns('query', true).map(([title]) => title)
  expect([titles[4], titles[5], titles[10], titles[21], titles.at(-4)]).toEqual([
    '下单日期',
    '下单时间',
    '支付方式',
    '订单来源',
    '代理补贴',
  ])
})

it('writes each cell by its rule', () => {
  // Zero is written in two ways here: `full_reduction_price` 0 leaves its cell empty, while
  // `discounted_price` 0 stays 0. The weighed line without a total gets a dash, but the soup falls
  // back on its price of 0.1.
  expect(
    row(
      {
        status: 8,
        refund_status: 4,
        goods_price: '12.50',
        full_reduction_price: 0,
        new_user_price: '3',
        discounted_price: 0,
        uid: 0,
        remark: '1.1.1',
        mobile: '138',
        pick_up_mobile: '139',
        delivery_method: 1,
        pay_types: 5,
        item: { delivery: 4, balance: '0.00', platform_price: 2 } as OrderSettlement,
        goods: [
          line('面', 2, { standard: '大', attach: '加蛋' }),
          line('汤', 1, { total_price: undefined, price: 0.1 }),
          line('牛肉', 1, { total_price: undefined, pay_by_weight: 1, weight: 250 }),
        ],
      },
      'query',
    ),
  ).toMatchObject({
    订单状态: '已完成(退款已驳回)',
    商品价格: 12.5,
    满减活动: '',
    门店新客活动: -3,
    活动总优惠: 0,
    用户ID: '',
    订单备注: '1.1.1',
    收货人电话: '138',
    支付方式: '-',
    订单配送费: -4,
    商户收入: '',
    平台收入: 2,
    商品信息: '面-大-加蛋 x2 20\n汤 x1 0.1\n牛肉 250g -\n',
    店铺ID: '-',
    用户名称: '-',
  })
  // A pending refund replaces the order's state altogether; the rejected one above stands in
  // brackets behind it.
  expect(row({ delivery_method: 3, pick_up_mobile: '139', mobile: '138', refund_status: 1 })).toMatchObject({
    收货人电话: '139',
    订单状态: '退款待审核',
  })
  const component = [
    { key: 'form-input', prop: 'a' },
    { key: 'form-upload', prop: 'b' },
    {
      key: 'form-checkbox',
      prop: 'c',
      options: [
        { value: 1, label: '红' },
        { value: 2, label: '蓝' },
      ],
    },
  ]
  // The upload `b` gets no brackets, and each ticked option of the checkbox gets its own.
  expect(
    row({
      goods: undefined,
      scene_info: { title: '跑腿', component },
      scene_form: '{"a":"快","b":["x.png"],"c":[1,2]}',
    }).商品信息,
  ).toBe('超级场景(跑腿)[快][红][蓝]')
})

it('sums what has to be prepared, weighed dishes in grams', async () => {
  const weighed = (weight: number) => ({ pay_by_weight: 1, weight })
  // Refunded pieces are taken off: of four 面 with three refunded one remains, and the refunded 汤
  // vanishes. The titles `constructor` and `__proto__` make sure that dishes named like built-in
  // object properties are counted as any other.
  const orders = [
    order({
      order_number: 'b',
      address: 'A区 3栋 10层 601',
      goods: [
        line('constructor', 2),
        line('面', 4, { standard: '大', refund_num: 3 }),
        line('汤', 1, { refund_num: 1 }),
      ],
    }),
    order({
      order_number: 'a',
      address: 'A区 3栋 5层 502 左',
      goods: [line('面', 2), line('面', 3, { attach: '大' })],
    }),
    order({
      order_number: 'c',
      address: '南门',
      goods: [line('__proto__'), line('牛肉', 2, weighed(500)), line('牛肉', 1, weighed(250))],
    }),
    order({ order_number: 'x', status: 11, address: '南门', goods: [line('面', 99)] }),
    order({ order_number: 'y', status: 1, goods: [line('面', 99)] }),
  ]
  const { sheetNames, header, data, merges } = await stockUpSheets(orders)
  expect(sheetNames).toEqual(['商品备货', '地址备货', '订单备货'])
  const plain = (rows: Cell[][]) => rows.map((cells) => cells.map((cell) => cell ?? '').join())
  // 牛肉 is 2 × 500 + 250 = 1250 grams. 面 is 1 + 2 + 3 = 6, of which 4 fall under 大, whether that
  // came as `standard` or as `attach`.
  expect([header[0]!.join(), ...plain(data[0]!)]).toEqual([
    '商品,数量,大',
    '__proto__,1,',
    '牛肉(g),1250,',
    'constructor,2,',
    '面,6,4',
  ])
  expect([header[1]!.join(), ...plain(data[1]!)]).toEqual([
    '楼宇,层,__proto__,牛肉(g),constructor,面',
    '其它地址,合计,1,1250,,',
    '',
    'A区 3栋,10层,,,2,1',
    'A区 3栋,5层,,,,5',
    'A区 3栋,合计,,,2,6',
    '',
  ])
  // Counted from 1 with the header as the first row, the rows of A区 3栋 are 4 to 6, and their first
  // column becomes one cell.
  expect(merges).toEqual([[], [{ top: 4, left: 1, bottom: 6, right: 1 }], []])
  expect(header[2]!.slice(8)).toEqual(['区', '楼', '层', '地址', '__proto__', '牛肉(g)', 'constructor', '面'])
  // The orders went in as b, a, c and come out by descending order number.
  expect(plain(data[2]!.map((cells) => [cells[0], ...cells.slice(8)]))).toEqual([
    'c,,,,南门,1,1250,,',
    'b,A区,3栋,10层,601,,,2,1',
    'a,A区,3栋,5层,502 左,,,,5',
  ])
})
