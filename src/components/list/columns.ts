import { computed, reactive, ref } from 'vue'
import type { PermissionCode } from '@/core/permissionCodes'
import { elMod, elModApp, elPermission, elSource } from '@/store/access'

export interface ShownColumn {
  key: string
  title: string
  /** Access conditions: the column exists only for users who meet all of them. */
  source?: string[]
  mod?: string[]
  app?: string[]
  needs?: PermissionCode[]
}

const isOffered = ({ source, mod, app, needs }: ShownColumn) =>
  (!source || elSource(source)) && (!mod || elMod(mod)) && (!app || elModApp(app)) && (!needs || elPermission(needs))

/** The optional columns of a table, for ColumnChooser. All start visible; the choice is not saved. */
export function useColumns<Column extends ShownColumn>(columns: readonly Column[]) {
  const offered = columns.filter(isOffered)
  const shown = ref<string[]>(offered.map(({ key }) => key))
  const visible = computed(() => offered.filter(({ key }) => shown.value.includes(key)))
  return reactive({ offered, shown, visible, shows: (key: Column['key']) => shown.value.includes(key) })
}
