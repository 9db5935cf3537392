import type { PermissionCode } from '@/core/permissionCodes'
import { elMod, elModApp, elPermission, elSource } from '@/store/access'

export interface OfferedColumn {
  key: string
  title: string
  /** Access conditions: the column exists only for users who meet all of them. */
  source?: string[]
  mod?: string[]
  app?: string[]
  needs?: PermissionCode[]
}

/** The columns of a table that the signed-in user may see. */
export const allowedColumns = <Column extends OfferedColumn>(columns: readonly Column[]) =>
  columns.filter(
    ({ source, mod, app, needs }) =>
      (!source || elSource(source)) &&
      (!mod || elMod(mod)) &&
      (!app || elModApp(app)) &&
      (!needs || elPermission(needs)),
  )
