import type { PowerNode } from '@/api/RoleApi'

export const withAll = (nodes: readonly PowerNode[]): PowerNode[] =>
  nodes.flatMap((node) => [node, ...withAll(node.children ?? [])])

/**
 * What somebody has chosen of the codes that a role grants: neither the groups around it, nor what comes along with it.
 * Codes that no tree shows count as chosen, so they stay.
 */
export function chosenKeys(trees: readonly PowerNode[], granted: readonly string[]): string[] {
  const nodes = withAll(trees)
  const shown = new Set(nodes.map(({ key }) => key))
  const holders = nodes.filter(({ key }) => granted.includes(key))
  const companions = new Set(holders.flatMap(({ leaf }) => leaf ?? []).filter((key) => !shown.has(key)))
  const groups = holders.filter(({ children }) => withAll(children ?? []).some(({ key }) => granted.includes(key)))
  const implied = new Set([...companions, ...groups.map(({ key }) => key)])
  return granted.filter((key) => !implied.has(key))
}

/** The codes that a role grants: the chosen ones with the groups around them, and what comes along with each. */
export function grantedKeys(trees: readonly PowerNode[], chosen: readonly string[]): string[] {
  const isGranted = ({ key, children }: PowerNode): boolean => chosen.includes(key) || !!children?.some(isGranted)
  const nodes = withAll(trees).filter(isGranted)
  return [...new Set([...nodes.flatMap(({ key, leaf }) => [key, ...(leaf ?? [])]), ...chosen])]
}
