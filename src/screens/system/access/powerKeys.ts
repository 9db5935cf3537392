import type { PowerNode } from '@/api/RoleApi'

export interface TickedNodes {
  checked: PowerNode[]
  halfChecked: PowerNode[]
}

/** The codes that a role grants: tree by tree, every node followed by what comes with it, each code once. */
export function powerKeys(trees: TickedNodes[]): string[] {
  const nodes = trees.flatMap(({ checked, halfChecked }) => [...checked, ...halfChecked])
  return [...new Set(nodes.flatMap(({ key, leaf }) => [key, ...(leaf ?? [])]))]
}
