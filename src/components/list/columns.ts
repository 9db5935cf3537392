import { elMod, elModApp, elSource } from '@/store/access'

export interface OfferedColumn {
  key: string
  title: string
  /** Access conditions: the column exists only for users who meet all of them. */
  source?: string[]
  mod?: string[]
  app?: string[]
}

/** The columns of a table that the signed-in user may see. */
export const allowedColumns = <Column extends OfferedColumn>(columns: readonly Column[]) =>
  columns.filter(
    ({ source, mod, app }) => (!source || elSource(source)) && (!mod || elMod(mod)) && (!app || elModApp(app)),
  )
