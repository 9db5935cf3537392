import { round } from '@/core/money'
import type { SheetCell } from '@/core/readSheet'
import { newAttach, newGoods, newGroup, plainSpecTitle, priced, readEach, singleSpec } from '../../parsers/builders'
import { groupedBy, integerOf, numberOf, stockOf, textOf } from '../../parsers/values'
import type { ImportedGoods, ImportedGoodsGroup } from '../../parsers/records'

/** The headers that feed each field; the second is what a delivery platform's export calls it. */
export const excelHeaders = {
  title: ['商品名称', '商品标题'],
  type: ['分类名称', '店内一级分类'],
  attr: ['规格名称'],
  attrs: ['属性'],
  price: ['价格', '价格（元）'],
  purchase_price: ['采购价'],
  inventory: ['库存'],
  box_fee: ['餐盒价格'],
  weight: ['重量(g)', '重量'],
  unit: ['单位', '商品单位'],
  start_num: ['最小购买量'],
  unit_num: ['增加步长'],
  describe: ['描述'],
  status: ['售卖状态'],
  video: ['视频'],
  reason: ['推荐理由'],
  bar_code: ['条形码'],
  thumb: ['图片'],
  sort: ['排序'],
}

export type ExcelGoodsRow = Partial<Record<keyof typeof excelHeaders, string | number>> & {
  /** Its number in the sheet. */
  line: number
}

export interface ExcelOptions {
  defaultImage: string
  /** The user may set a supplier's prices without the platform's review. */
  mayApprovePrices: boolean
}

const highestSort = 100
/** A blank behind a name would make another dish or category of it. */
const withoutBlanks = (cell: SheetCell) => (typeof cell === 'string' ? cell.trim() : cell)

/** The rows that name a goods. Of columns with the same header, the rightmost filled one counts. */
export function excelGoodsRows([headers = [], ...lines]: SheetCell[][]): ExcelGoodsRow[] {
  const columnsOf = (name: string) => [...headers.keys()].filter((column) => headers[column] === name).reverse()
  const fields = Object.entries(excelHeaders).map(([field, names]) => ({ field, columns: names.flatMap(columnsOf) }))
  const readLine = (cells: SheetCell[], index: number): ExcelGoodsRow => ({
    ...Object.fromEntries(
      fields.map(({ field, columns }) => [
        field,
        columns.map((column) => withoutBlanks(cells[column])).find((cell) => textOf(cell)),
      ]),
    ),
    line: index + 2,
  })
  return lines.map(readLine).filter(({ title }) => title !== undefined)
}

const optionalText = (cell: SheetCell) => textOf(cell) || undefined
/** Also of "￥1,280.00" and "12。5". With a comma elsewhere it is none: "2,50" may mean anything. */
function digitsOf(cell: SheetCell) {
  const text = textOf(cell)
    .normalize('NFKC')
    .replace('¥', '')
    .replace('。', '.')
    .replaceAll(/,(?=\d{3}(?!\d))/g, '')
  return text.includes(',') ? '' : text
}
/** A negative one counts as missing: nobody is paid for taking a dish. */
function amountOf(cell: SheetCell) {
  const amount = numberOf(digitsOf(cell))
  return amount === undefined || amount < 0 ? undefined : round(amount)
}
const countOf = (cell: SheetCell) => integerOf(digitsOf(cell))
/** An export only says whether a dish has a picture. */
const hidesPicture = ({ thumb }: ExcelGoodsRow) => thumb === '有' || thumb === '无'

function saleFields(row: ExcelGoodsRow) {
  return {
    ...priced(amountOf(row.price), amountOf(row.purchase_price) ?? 0),
    ...stockOf(countOf(row.inventory)),
    weight: Math.max(countOf(row.weight) ?? 0, 0) || undefined,
    start_num: countOf(row.start_num) || 1,
    unit_num: countOf(row.unit_num) || 1,
  }
}

/** "辣度#微辣#特辣##加料#蛋" holds two groups. */
function addOnsOf({ attrs }: ExcelGoodsRow) {
  const groups = textOf(attrs).split('##').filter(Boolean)
  return groups.map((group) => {
    const [title, ...choices] = group.split('#')
    return newAttach(
      title,
      choices.filter(Boolean).map((choice) => ({ title: choice })),
    )
  })
}

/** One goods from the rows of its title: the first gives the form, and each with a 规格名称 a SKU. */
function readGoods(rows: ExcelGoodsRow[], options: ExcelOptions): ImportedGoods {
  const first = rows[0]!
  const thumb = (hidesPicture(first) ? '' : textOf(first.thumb)) || options.defaultImage
  const sort = amountOf(first.sort)
  const variants = rows
    .filter(({ attr }) => attr !== undefined)
    .map((row) => ({
      title: textOf(row.attr),
      images: hidesPicture(row) ? thumb : textOf(row.thumb),
      bar_code: textOf(row.bar_code),
      ...saleFields(row),
    }))
  const goods = newGoods(
    {
      title: first.title,
      thumb,
      describe: optionalText(first.describe),
      reason: optionalText(first.reason),
      video: optionalText(first.video),
      bar_code: optionalText(first.bar_code),
      unit: optionalText(first.unit),
      is_up: first.status === '售卖中' ? 1 : 2,
      box_fee: amountOf(first.box_fee) ?? 0,
      sort: sort && Math.min(sort, highestSort),
      ...saleFields(first),
      // The import asks for a price that the sheet lacks: 0 would give the dish away.
      price: amountOf(first.price),
    },
    { ...(first.attr !== undefined && singleSpec(plainSpecTitle, variants)), attach_list: addOnsOf(first) },
    options,
  )
  return first.purchase_price && options.mayApprovePrices ? { ...goods, is_auth: 1 } : goods
}

/** What becomes neither a dish nor a size of one: a further line with a dish's name and category, but no 规格名称. */
export function leftOutRows(rows: ExcelGoodsRow[]) {
  const dishes = groupedBy(rows, ({ type, title }) => JSON.stringify([textOf(type), textOf(title)]))
  return [...dishes.values()]
    .flatMap(([first, ...others]) => others.filter(({ attr }) => first!.attr === undefined || attr === undefined))
    .sort((one, other) => one.line - other.line)
}

/** Groups and goods in the order of their first rows. Rows without a category share a group without a title. */
export async function parseFood(rows: ExcelGoodsRow[], options: ExcelOptions): Promise<ImportedGoodsGroup[]> {
  const list = []
  for (const [title, own] of groupedBy(rows, ({ type }) => textOf(type))) {
    const byTitle = groupedBy(own, (row) => textOf(row.title))
    list.push(newGroup(title, {}, await readEach([...byTitle.values()], (same) => readGoods(same, options))))
  }
  return list
}
