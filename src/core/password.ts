import { md5 } from 'js-md5'
import { deepClone } from './tools'

/**
 * A copy with MD5 digests in the password fields, so that the form keeps what was typed. Needs a non-empty `password`.
 */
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
