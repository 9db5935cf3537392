/*
 * Turns a list of orders into headers, rows and merged cells for three spreadsheet sheets. One
 * pass over the orders fills the tallies per dish, per building with its floors, and per order,
 * and collects the titles and choices it meets. The columns are therefore fixed only after that
 * pass. The place and order sheets then share one column function, which keeps their dishes in the
 * same order.
 */
import type { Order } from '@/api/OrderApi'
import { countOf, isWeighed } from '@/components/codes/orderedQuantity'
import type { Cell } from '@/core/excel'
import { createTimeSlicer } from '@/core/tools'
import { expectedAt, orderedAt, receiverPhone, statusText } from './orderColumns'

/** Quantities by name. Without a prototype, or a dish called "constructor" would find one there; whole numbers, such as floors, come first. */
type Counts = Record<string, number>
const table = <Value>() => Object.create(null) as Record<string, Value>
const count = (counts: Counts, name: string, quantity: number) => {
  counts[name] = (counts[name] ?? 0) + quantity
}

interface Place {
  community: string
  building: string
  floor: string
  address: string
}
interface Group {
  total: Counts
  floors?: Record<string, Counts>
}
interface ToPack {
  order: Order
  place: Place
  goods: Counts
}

/**
 * The trailing space goes too, so the split below finds no empty part: "东区 /男 3栋 2 201" becomes
 * "东区 3栋 2 201", four parts.
 */
const genders = ['/男 ', '/ 男 ', '/女 ', '/ 女 ']
/** Dormitories are written as area, building, floor and room. */
function placeOf({
  address: written,
  building = '',
  floor = '',
}: Order & { building?: string; floor?: string | number }): Place {
  const address = genders.reduce((text, gender) => text.replace(gender, ''), written ?? '')
  const parts = address.split(' ')
  // Up to three parts count as a plain address. The empty community later puts the order into the
  // group for other places, which has no floors.
  if (parts.length <= 3) return { community: '', building, floor: String(floor), address }
  const [community, ownBuilding, ownFloor, ...rest] = parts as [string, string, string, ...string[]]
  return { community, building: ownBuilding, floor: ownFloor, address: rest.join(' ') }
}

const elsewhere = '其它地址'
const firstToPack = 2
const lastToPack = 9
const collator = new Intl.Collator('zh-CN')

/** What a shop has to prepare: for each dish, for each building and floor, and for each order. */
export async function stockUpSheets(all: Order[]): Promise<{
  header: Cell[][]
  data: Cell[][][]
  merges: { top: number; left: number; bottom: number; right: number }[][]
  sheetNames: string[]
}> {
  // The filter makes a new array, so sorting leaves the caller's list in its order.
  const orders = all
    .filter(({ status }) => status >= firstToPack && status <= lastToPack)
    .sort((one, other) => collator.compare(one.address ?? '', other.address ?? ''))
  const titles = new Set<string>()
  const choices = new Set<string>()
  const dishes = table<{ total: number; choices: Counts }>()
  const groups = table<Group>()
  const toPack: ToPack[] = []

  const yieldToPage = createTimeSlicer()
  for (const order of orders) {
    await yieldToPage()
    const place = placeOf(order)
    const group = (groups[place.community ? `${place.community} ${place.building}` : elsewhere] ??= {
      total: table(),
      floors: place.community ? table() : undefined,
    })
    const goods: Counts = table()
    for (const line of order.goods ?? []) {
      const { standard, attach, weight } = line
      // A count of 3 with 1 refunded leaves 2. A line with nothing left is skipped before its
      // title is noted, so a dish refunded everywhere gets no column.
      const left = countOf(line) - (line.refund_num ?? 0)
      if (left <= 0) continue
      // With 2 left and a weight of 300, 600 is counted under the title with "(g)". Without a
      // weight the pieces count under the plain title, which keeps the two units in separate sums.
      const inGrams = isWeighed(line) && !!weight
      const title = inGrams ? `${line.title}(g)` : line.title
      const quantity = inGrams ? left * weight : left
      const dish = (dishes[title] ??= { total: 0, choices: table() })
      titles.add(title)
      dish.total += quantity
      // Each choice takes the full quantity: 2 pieces with both a standard and an attach add 2 to
      // the total and 2 under each, so the choices may sum to more than the total.
      for (const choice of [standard, attach])
        if (choice) {
          choices.add(choice)
          count(dish.choices, choice, quantity)
        }
      count(goods, title, quantity)
      count(group.total, title, quantity)
      if (group.floors) count((group.floors[place.floor] ??= table()), title, quantity)
    }
    toPack.push({ order, place, goods })
  }

  const columns = [...titles]
  const inColumns = (counts: Counts) => columns.map((title) => counts[title])
  const byPlace = placeRows(groups, inColumns)
  const byOrder = await orderRows(toPack, columns, inColumns)
  return {
    sheetNames: ['商品备货', '地址备货', '订单备货'],
    header: [['商品', '数量', ...choices], ['楼宇', '层', ...columns], byOrder.header],
    data: [
      Object.entries(dishes).map(([title, dish]) => [
        title,
        dish.total,
        ...[...choices].map((choice) => dish.choices[choice]),
      ]),
      byPlace.rows,
      byOrder.rows,
    ],
    merges: [[], byPlace.merges, []],
  }
}

function placeRows(groups: Record<string, Group>, inColumns: (counts: Counts) => Cell[]) {
  const rows: Cell[][] = []
  const merges: { top: number; left: number; bottom: number; right: number }[] = []
  const headerRows = 1
  for (const [name, { total, floors }] of Object.entries(groups)) {
    // Rows count from 1, the header being the first. Two floors and their total in the first group
    // give top 2 and bottom 4; the blank row, added after the merge, makes the next group start at
    // 6.
    const top = rows.length + headerRows + 1
    for (const [floor, counts] of Object.entries(floors ?? {})) rows.push([name, floor, ...inColumns(counts)])
    rows.push([name, '合计', ...inColumns(total)])
    if (floors) merges.push({ top, left: 1, bottom: rows.length + headerRows, right: 1 })
    rows.push([])
  }
  return { rows, merges }
}

async function orderRows(toPack: ToPack[], titles: string[], inColumns: (counts: Counts) => Cell[]) {
  // Header and rows both follow this one flag, or the cells from the address on would stand under
  // the wrong titles.
  const withPlaces = toPack.some(({ place }) => place.community || place.floor)
  const rows: Cell[][] = []
  const yieldToPage = createTimeSlicer()
  for (const { order, place, goods } of toPack) {
    await yieldToPage()
    rows.push([
      order.order_number,
      order.merchant_number,
      statusText('list', order),
      orderedAt(order),
      expectedAt(order),
      order.remark,
      order.name,
      receiverPhone(order),
      ...(withPlaces ? [place.community, place.building, place.floor] : []),
      place.address,
      ...inColumns(goods),
    ])
  }
  const header = [
    '订单编号',
    '订单号',
    '订单状态',
    '下单时间',
    '要求送达',
    '订单备注',
    '收货人',
    '电话',
    ...(withPlaces ? ['区', '楼', '层'] : []),
    '地址',
    ...titles,
  ]
  return { header, rows }
}
