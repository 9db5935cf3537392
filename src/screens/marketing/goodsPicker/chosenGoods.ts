import { computed } from 'vue'
import type { GoodsItem, GoodsSku } from '@/api/records/goods'
import { useKeptTicks } from '@/components/pickers/keptTicks'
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

/** The ticks on goods and their specifications. */
export function useGoodsTicks(page: () => GoodsRow[]) {
  const { rows, has, set, renew, clear } = useKeptTicks<GoodsRow>(({ keys }) => keys)

  function toggle(row: GoodsRow) {
    set([row, ...(row.children ?? [])], !has(row))
    const parent = page().find(({ children }) => children?.some((spec) => spec.keys === row.keys))
    if (parent) set([parent], parent.children!.some(has))
  }
  function setAll(ticked: boolean, { withSpecs }: { withSpecs: boolean }) {
    const specs = withSpecs || !ticked ? page().flatMap(({ children = [] }) => children) : []
    set([...page(), ...specs], ticked)
  }
  const goods = computed(() => {
    const specs = new Set(rows.value.flatMap(({ children = [] }) => children.map(({ keys }) => keys)))
    return rows.value.filter(({ keys }) => !specs.has(keys))
  })

  /** The ticked goods, each with its ticked specifications. */
  const picked = (): GoodsRow[] =>
    goods.value.map(({ children = [], ...one }) => {
      const specs = rows.value.flatMap(({ keys }) => children.filter((spec) => spec.keys === keys)).map(withNewKey)
      return withNewKey(specs.length ? { ...one, children: specs } : one)
    })

  return { goods, has, toggle, setAll, picked, renew, clear }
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
