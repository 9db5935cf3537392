import { md5 } from 'js-md5'
import { deepClone } from './tools'

/** A copy whose password fields hold their digests, so that the form keeps what was typed. Without a password nothing changes. */
export function digestPasswords<Fields extends { password?: string }>(
  fields: Fields,
  ...others: (keyof Fields)[]
): Fields {
  const copy = deepClone(fields)
  if (!copy.password) return copy
  const record = copy as Record<keyof Fields, unknown>
  for (const key of ['password' as const, ...others])
    if (typeof record[key] === 'string' && record[key]) record[key] = md5(record[key])
  return copy
}
