import { watch } from 'vue'

/** Every password, key and certificate that was shown in a control for such. Never written anywhere. */
const secretTexts = new Set<unknown>()
const secretNames = /pass(word)?$|pwd|secret|token|cert|webhook|key$/i

/** For a control that holds a secret: what is kept beyond the session doesn't contain it. */
export const useSecretText = (secret: () => unknown) =>
  watch(secret, (text) => text && secretTexts.add(text), { immediate: true, flush: 'sync' })

const isSecret = (name: string, value: unknown) =>
  secretTexts.has(value) || (typeof value === 'string' && secretNames.test(name))

/** The JSON text of a record without its secrets. */
export const withoutSecrets = (record: unknown) =>
  JSON.stringify(record, (name, value: unknown) => (isSecret(name, value) ? '' : value))

/** `edited` with the secrets that `before` has in their place. */
export function withFormerSecrets(before: unknown, edited: unknown, field = ''): unknown {
  if (isSecret(field, edited)) return before
  if (typeof edited !== 'object' || edited === null) return edited
  const former = (before ?? {}) as Record<string, unknown>
  const fields = Object.entries(edited).map(
    ([name, value]) => [name, withFormerSecrets(former[name], value, name)] as const,
  )
  return Array.isArray(edited) ? fields.map(([, value]) => value) : Object.fromEntries(fields)
}
