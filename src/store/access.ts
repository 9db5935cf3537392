import type { PermissionCode } from '@/core/permissionCodes'
import { store } from './index'

/**
 * What the signed-in account may see: one of these permission codes (or its role), modules, apps or sources.
 * Templates use the `el…` names, which answer quietly; code uses the `check…` names.
 */
const isList = (wanted: readonly string[]) => Array.isArray(wanted) && wanted.length > 0

export function elPermission(wanted: PermissionCode[]): boolean {
  const { roles, role } = store.state.admin
  const opens = (code: string) => (wanted as string[]).includes(code)
  return isList(wanted) && roles.length > 0 && (opens(role) || roles.some((code) => code === 'admin' || opens(code)))
}
export const elMod = (wanted: string[]) =>
  isList(wanted) && store.state.app.modList.some(({ keys }) => wanted.includes(keys))
export const elModApp = (wanted: string[]) =>
  isList(wanted) && store.state.app.appList.some(({ keys }) => wanted.includes(keys))
export const elSource = (wanted: string[]) => isList(wanted) && wanted.includes(store.state.app.source)

const complaining =
  <Code extends string>(test: (wanted: Code[]) => boolean, complaint: string) =>
  (wanted: Code[]) => {
    if (!isList(wanted)) console.error(complaint)
    return test(wanted)
  }
export const checkPermission = complaining(elPermission, `need roles! Like v-permission="['admin','editor']"`)
export const checkMod = complaining(elMod, 'need mods!')
export const checkModApp = complaining(elModApp, 'need roles!')
export const checkSource = complaining(elSource, `need roles!! Like v-source="['SYS','MERCHANT']"`)
