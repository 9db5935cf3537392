/**
 * What was typed over the remark `before`, now that another window has stored `latest`. Neither may be lost: it may be an
 * allergy.
 */
export function joinRemark(latest: string, before: string, typed: string): string {
  if (typed === latest) return latest
  const goesOn = (text: string) => !before || text === before || text.startsWith(`${before}，`)
  const added = (text: string) => (goesOn(text) ? text.slice(before.length).replace(/^，/, '') : text)
  const parts = goesOn(typed) ? [latest, added(typed)] : [typed, added(latest)]
  return parts.filter(Boolean).join('，')
}
