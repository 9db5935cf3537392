import { notifyWarning } from '@/core/notice'
import type { PermissionCode } from '@/core/permissionCodes'
import { elPermission } from '@/store/access'

/** Asks once more when something is about to change; who may not is told so. */
export function permitted(codes: PermissionCode[], refusal = '您没有此权限，请联系店主'): boolean {
  const may = elPermission(codes)
  if (!may) notifyWarning(refusal, '提示')
  return may
}
