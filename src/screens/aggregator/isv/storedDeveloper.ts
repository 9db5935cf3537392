import { fetchDeveloper, type DeveloperForm } from '@/api/DeveloperApi'
import { required } from '@/core/request'

/** A developer as it may be sent back. A stored password would be digested a second time and lock the account out. */
export async function fetchStoredDeveloper(id: number): Promise<DeveloperForm> {
  const stored = required((await fetchDeveloper({ id }))?.item)
  return { ...stored, password: '', withdraw_balance: undefined, role: undefined, roles: undefined }
}
