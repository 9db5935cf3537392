import { ref } from 'vue'
import type { GoodsItem, GoodsSku } from '@/api/records/goods'
import { randomId } from '@/core/tools'

export const severalSpecs = 2

/** What the tables show of a goods or of one of its specifications. */
export type GoodsFacts = Pick<GoodsItem, 'id' | 'price'> &
  Partial<Pick<GoodsItem, 'title' | 'thumb' | 'is_type' | 'is_up'> & Pick<GoodsSku, 'ids' | 'standard'>> & {
    images?: string | string[]
  }

/** A goods with its specifications as children. Their ids may coincide, so `keys` names the row. */
export type GoodsRow<Values = unknown> = GoodsFacts &
  Values & { keys: string; sku_price?: GoodsFacts['price']; children?: GoodsRow<Values>[] }

export const pictureOf = ({ thumb, images }: GoodsFacts) => thumb || (Array.isArray(images) ? images[0] : images)

const withNewKey = <Facts>(facts: Facts) => ({ ...facts, keys: randomId(32, false) })

/** Read again, a goods has the same keys, so that its ticks stay. */
export function toGoodsRow({ sku_list, ...goods }: GoodsItem, withSpecs: boolean): GoodsRow {
  const keys = String(goods.id)
  const specs = withSpecs && goods.is_type === severalSpecs ? (sku_list ?? []) : []
  const children = specs.map((sku) => ({
    ...sku,
    id: sku.id!,
    sku_price: sku.price,
    keys: `${keys}-${sku.id ?? sku.ids}`,
  }))
  return children.length ? { ...goods, keys, children } : { ...goods, keys }
}

/** The ticks on one page of goods, in the order they were made. */
export function useGoodsTicks(page: () => GoodsRow[]) {
  const keys = ref(new Set<string>())
  const has = (row: GoodsRow) => keys.value.has(row.keys)
  const mark = (row: GoodsRow, ticked: boolean) => (ticked ? keys.value.add(row.keys) : keys.value.delete(row.keys))

  function toggle(row: GoodsRow) {
    const ticked = !has(row)
    for (const one of [row, ...(row.children ?? [])]) mark(one, ticked)
    // The table hands out reactive copies of its rows, so they are told apart by key.
    const parent = page().find(({ children }) => children?.some((spec) => spec.keys === row.keys))
    if (parent) mark(parent, parent.children!.some(has))
  }
  function setAll(ticked: boolean, { withSpecs }: { withSpecs: boolean }) {
    if (!ticked) return keys.value.clear()
    for (const goods of page()) for (const row of [goods, ...((withSpecs && goods.children) || [])]) mark(row, true)
  }
  const inOrder = (rows: GoodsRow[]) => [...keys.value].flatMap((key) => rows.filter((row) => row.keys === key))

  /** The ticked goods, each with its ticked specifications. */
  const picked = (): GoodsRow[] =>
    inOrder(page()).map(({ children = [], ...goods }) => {
      const specs = inOrder(children).map(withNewKey)
      return withNewKey(specs.length ? { ...goods, children: specs } : goods)
    })

  return { has, toggle, setAll, picked, clear: () => keys.value.clear() }
}

/** A goods that is picked again keeps its row; one with several specifications is replaced in its place. */
export function withPicked<Row extends GoodsFacts>(chosen: Row[], picked: Row[]): Row[] {
  const replaced = chosen.map((old) => (old.is_type === severalSpecs && picked.find(({ id }) => id === old.id)) || old)
  return [...replaced, ...picked.filter(({ id }) => !chosen.some((old) => old.id === id))]
}

/** A goods leaves with its last specification. */
export function withoutRow<Row extends GoodsRow>(chosen: Row[], { keys }: GoodsRow): Row[] {
  return chosen.flatMap((goods) => {
    if (goods.keys === keys) return []
    if (!goods.children?.some((spec) => spec.keys === keys)) return [goods]
    const children = goods.children.filter((spec) => spec.keys !== keys)
    return children.length ? [{ ...goods, children }] : []
  })
}
