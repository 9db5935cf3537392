import { computed, reactive, ref } from 'vue'
import { elMod, elModApp, elPermission, elSource } from '@/store/access'

export interface ShownColumn {
  key: string
  title: string
  /** Who doesn't pass all of these is neither shown the column nor offered it. */
  source?: string[]
  mod?: string[]
  app?: string[]
  needs?: string[]
}

const isOffered = ({ source, mod, app, needs }: ShownColumn) =>
  (!source || elSource(source)) && (!mod || elMod(mod)) && (!app || elModApp(app)) && (!needs || elPermission(needs))

/** A table's columns, as ColumnChooser offers them; all are shown at first, and the choice lasts as long as the screen. */
export function useColumns<Column extends ShownColumn>(columns: readonly Column[]) {
  const offered = columns.filter(isOffered)
  const shown = ref<string[]>(offered.map(({ key }) => key))
  const visible = computed(() => offered.filter(({ key }) => shown.value.includes(key)))
  return reactive({ offered, shown, visible, shows: (key: Column['key']) => shown.value.includes(key) })
}
