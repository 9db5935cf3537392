import type { ScrmDepartment, ScrmDepartments, WxDept } from '@/api/DistributionApi'

/** By the kind's key. */
export const departmentKinds = ['管理', '业务', '商户', '配送']

/** One entry for each kind, in key order. */
export const completeEntries = (info: ScrmDepartments | undefined, areaId: number): ScrmDepartment[] =>
  departmentKinds.map((_title, kind) => ({ area_id: areaId, party_id: null, webhook: '', kf_id: '', ...info?.[kind] }))

export interface WxDeptNode extends WxDept {
  children: WxDeptNode[]
}

/** A department whose parent is missing, or that is its own ancestor, becomes a root. */
export function buildWxDeptTree(list: readonly WxDept[]): WxDeptNode[] {
  const nodes = list
    .map((department): WxDeptNode => ({ ...department, children: [] }))
    .sort((one, other) => (other.order ?? 0) - (one.order ?? 0))
  const byId = new Map(nodes.map((node) => [node.id, node]))

  function isOwnAncestor(node: WxDeptNode) {
    const ancestors = new Set<WxDeptNode>()
    for (let up = byId.get(node.parent_id); up && !ancestors.has(up); up = byId.get(up.parent_id)) ancestors.add(up)
    return ancestors.has(node)
  }

  const roots: WxDeptNode[] = []
  for (const node of nodes) {
    const parent = isOwnAncestor(node) ? undefined : byId.get(node.parent_id)
    const siblings = parent?.children ?? roots
    siblings.push(node)
  }
  return roots
}

/** The departments whose id or name contains the keyword, with their ancestors. */
export function filterWxDeptTree(nodes: readonly WxDeptNode[], keyword: string): WxDeptNode[] {
  const sought = keyword.trim()
  return nodes
    .map((node) => ({ ...node, children: filterWxDeptTree(node.children, sought) }))
    .filter(({ id, name, children }) => children.length || String(id).includes(sought) || name?.includes(sought))
}
