import type { GoodsSku, GoodsSpec, GoodsSpecValue } from '@/api/MerchantApi'
import { deepClone, randomId } from '@/core/tools'

/** What is typed into one row of the combination table. The row's position tells which values it combines. */
export type SkuRow = Omit<GoodsSku, 'id' | 'ids' | 'standard'>

/** One row for each way of choosing a value of every specification; the last specification changes fastest. */
export interface SpecMatrix {
  attrList: GoodsSpec[]
  tableData: SkuRow[]
}

export const newSpecId = () => Number(randomId(16, false, 10))
export const newSpecValue = (): GoodsSpecValue => ({ id: newSpecId(), title: '', sort: null })
export const newSpec = (): GoodsSpec => ({ id: newSpecId(), title: null, values: [newSpecValue()] })

/** What new rows begin with. */
export type RowStart = Partial<SkuRow>

const newSkuRow = (start: RowStart): SkuRow => ({
  images: '',
  price: 0,
  start_num: 1,
  unit_num: 1,
  inventory: 0,
  cost_price: 0,
  weight: 0,
  limit: 0,
  purchase_price: 0,
  item: { status: 1 },
  store_price: 0,
  bar_code: '',
  ...start,
})

const newRows = (length: number, start: RowStart) => Array.from({ length }, () => newSkuRow(start))
const combinationCount = (specs: GoodsSpec[]) => specs.reduce((count, { values }) => count * values.length, 1)

/** How many consecutive rows share one value of this specification. */
const blockSize = (specs: GoodsSpec[], specIndex: number) => combinationCount(specs.slice(specIndex + 1))

const valueIndexAt = (specs: GoodsSpec[], specIndex: number, rowIndex: number) =>
  Math.floor(rowIndex / blockSize(specs, specIndex)) % specs[specIndex]!.values.length

/** The values that a row combines, in the order of the specifications. */
export const valuesOfRow = (specs: GoodsSpec[], rowIndex: number) =>
  specs.map(({ values }, specIndex) => values[valueIndexAt(specs, specIndex, rowIndex)]!)

/** How many rows a specification's cell covers, 0 for a covered one. Cells are cut at the bounds of the shown rows. */
export function rowSpan(
  specs: GoodsSpec[],
  specIndex: number,
  rowIndex: number,
  shown: { start: number; end: number },
) {
  const block = blockSize(specs, specIndex)
  const offset = rowIndex % block
  return offset && rowIndex !== shown.start ? 0 : Math.min(block - offset, shown.end - rowIndex)
}

/** Rebuilds the table: whatever was typed into it is lost. */
function changeList(matrix: SpecMatrix, start: RowStart) {
  matrix.tableData = matrix.attrList.length ? newRows(combinationCount(matrix.attrList), start) : []
}

export function addAttr(matrix: SpecMatrix, start: RowStart) {
  matrix.attrList.push(newSpec())
  changeList(matrix, start)
}

export function delAttr(matrix: SpecMatrix, specIndex: number, start: RowStart) {
  matrix.attrList.splice(specIndex, 1)
  changeList(matrix, start)
}

/** Adds a value and its rows, which follow each group of the specification's other values. Typed rows stay. */
export function addAttrValue(matrix: SpecMatrix, specIndex: number, start: RowStart) {
  const { values } = matrix.attrList[specIndex]!
  const block = blockSize(matrix.attrList, specIndex)
  const group = block * values.length
  matrix.tableData = matrix.tableData.flatMap((row, index) =>
    (index + 1) % group ? [row] : [row, ...newRows(block, start)],
  )
  values.push(newSpecValue())
}

/** Removes a value and its rows. The other rows stay. */
export function delChangeAttrValue(matrix: SpecMatrix, valueIndex: number, specIndex: number) {
  const { attrList, tableData } = matrix
  matrix.tableData = tableData.filter((_row, index) => valueIndexAt(attrList, specIndex, index) !== valueIndex)
  attrList[specIndex]!.values.splice(valueIndex, 1)
}

/** Names a specification. Of two with the same title the later one loses it; the result says so. */
export function setAttr(specs: GoodsSpec[], title: string | null, specIndex: number): string | undefined {
  specs[specIndex]!.title = title
  const second = title ? specs.filter((spec) => spec.title === title)[1] : undefined
  if (!second) return undefined
  second.title = ''
  return `${title}规格已存在，不允许重复`
}

/** Names a value. A title that another value of the specification has is refused; the result says so. */
export function setAttrValue({ values }: GoodsSpec, title: string, valueIndex: number): string | undefined {
  const isTaken = !!title && values.some((value, index) => index !== valueIndex && value.title === title)
  values[valueIndex]!.title = isTaken ? '' : title
  return isTaken ? `${title}属性已存在，不允许重复` : undefined
}

/** A library entry may be picked twice, and a combination is known only by the ids of its values. */
function unusedId(specs: GoodsSpec[], wanted: number) {
  const isUsed = specs.some(({ id, values }) => id === wanted || values.some((value) => value.id === wanted))
  return wanted && !isUsed ? wanted : newSpecId()
}

/** Lays a library entry's specifications over those from `position` on. Returns the complaints about duplicates. */
export function applyLibrarySpecs(matrix: SpecMatrix, library: GoodsSpec[], position: number, start: RowStart) {
  const specs = matrix.attrList
  const complaints: (string | undefined)[] = []
  library.forEach(({ id, title, values }, offset) => {
    if (!title) return
    const specIndex = Math.min(position + offset, specs.length)
    specs[specIndex] ??= { ...newSpec(), id: unusedId(specs, id) }
    const spec = specs[specIndex]
    complaints.push(setAttr(specs, title, specIndex))
    for (const [valueIndex, value] of (values ?? []).entries()) {
      spec.values[valueIndex] ??= { ...newSpecValue(), id: unusedId(specs, value.id) }
      complaints.push(setAttrValue(spec, value.title, valueIndex))
    }
    changeList(matrix, start)
  })
  return complaints.filter((complaint) => complaint !== undefined)
}

const storedRow = (sku: GoodsSku): SkuRow => ({
  images: sku.images ?? '',
  price: sku.price ?? 0,
  start_num: sku.start_num || 1,
  unit_num: sku.unit_num || 1,
  inventory: sku.inventory ?? 0,
  cost_price: sku.cost_price ?? 0,
  weight: sku.weight ?? 0,
  limit: sku.limit ?? 1,
  purchase_price: sku.purchase_price ?? 0,
  item: sku.item ? deepClone(sku.item) : { status: 0 },
  store_price: sku.store_price ?? 0,
  bar_code: sku.bar_code ?? '',
})

/** Stored combinations list their ids in any order. */
const combinationKey = (ids: number[]) => ids.map(String).sort().join()

/** What tells the rows of the table apart, wherever they stand. */
export const rowKeys = (specs: GoodsSpec[]) =>
  Array.from({ length: specs.length && combinationCount(specs) }, (_, index) =>
    combinationKey(valuesOfRow(specs, index).map(({ id }) => id)),
  )

/** The table of a stored goods. Combinations that match no row are dropped. */
export function loadMatrix(specs: GoodsSpec[], skus: GoodsSku[], start: RowStart): SpecMatrix {
  const attrList = deepClone(specs).map((spec) => (spec.values?.length ? spec : { ...spec, values: [newSpecValue()] }))
  const matrix: SpecMatrix = { attrList, tableData: [] }
  changeList(matrix, start)
  const stored = new Map(skus.map((sku) => [combinationKey(sku.ids ?? []), sku]))
  matrix.tableData = matrix.tableData.map((blank, index) => {
    const sku = stored.get(combinationKey(valuesOfRow(attrList, index).map(({ id }) => id)))
    return sku ? storedRow(sku) : blank
  })
  return matrix
}
