import { toRaw } from 'vue'
import type { RowEditing } from '@/components/list/rowEditing'
import { deepClone } from '@/core/tools'
import type { ImportedGoods } from '../../parsers/records'

/**
 * Editing in the rows of an import list. Nothing is stored yet: what is typed goes straight into the row, and is imported
 * with it. It belongs to the list: a row stays open while its table makes way for another group's.
 */
export function importRowEditing({ hasSupplyPrices }: { hasSupplyPrices: boolean }) {
  const before = new WeakMap<ImportedGoods, ImportedGoods['form']>()
  const editing: RowEditing<ImportedGoods, ImportedGoods['form']> = {
    isOpen: (row) => row.edit,
    open(row) {
      before.set(toRaw(row), deepClone(row.form))
      row.edit = true
    },
    draft: (row) => row.form,
    cancel(row) {
      row.form = before.get(toRaw(row))!
      row.edit = false
    },
    save: async (row) => (row.edit = false),
    maySave: () => true,
  }

  /**
   * A supplier's prices reach the review through the request, so that follows. Where the source has no supply price, the
   * price stands for it: left behind, the platform would pay more than it gets.
   */
  function setPrice(row: ImportedGoods, price: number | string | null | undefined) {
    const { form } = row
    const source = before.get(toRaw(row))!
    const typed = price ?? undefined
    const isSupplyPrice = !hasSupplyPrices && source.purchase_price === source.price
    const prices = isSupplyPrice ? { price: typed, purchase_price: typed } : { price: typed }
    Object.assign(form, prices)
    if (form.item) Object.assign(form.item, prices)
  }

  return { editing, setPrice }
}
