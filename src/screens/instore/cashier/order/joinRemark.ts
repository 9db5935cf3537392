/**
 * What was typed over the remark `before`, now that another window has stored `latest`. Neither may be lost: it may be an
 * allergy.
 */
export function joinRemark(latest: string, before: string, typed: string): string {
  if (typed === latest) return latest
  const rest = (text: string) => (text.startsWith(before) ? text.slice(before.length).replace(/^，/, '') : text)
  const parts = typed.startsWith(before) ? [latest, rest(typed)] : [typed, rest(latest)]
  return parts.filter(Boolean).join('，')
}
