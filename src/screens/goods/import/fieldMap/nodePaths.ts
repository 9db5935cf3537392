import type { FieldGroupName, MenuFieldMap } from '@/store/menuFieldMap'
import { below } from './queryField'

/** A member in the JSON tree. `content` is its value, or the opening bracket of a list or record. */
export interface TreeNode {
  key: string
  /** With array indexes, written from "$". */
  path: string
  content: unknown
}

export interface KeyTag {
  type: 'danger' | 'primary'
  label: string
}

export const fieldGroupLabels: Record<FieldGroupName, string> = {
  merchant: '商户',
  cate: '分类',
  goods: '商品',
  attach: '附加规格',
  attachValues: '附加规格属性',
  attr: '多规格',
}

const memberLabels: Partial<Record<string, string>> = {
  title: '名称',
  price: '价格',
  box_fee: '餐盒费',
  id: 'ID',
  cate_id: '分类ID',
  thumb: '图片',
  inventory: '库存',
  start_num: '起购',
  weight: '重量',
  virtual_sales: '销量',
  sort: '排序',
  describe: '描述',
  description: '描述',
  mobile: '电话',
}

/** The step of a path that leads to a member; names that JSONPath can't write after a dot stand in brackets. */
export const memberStep = (key: string) => (/^[\p{L}_][\p{L}\d_]*$/u.test(key) ? `.${key}` : `[${JSON.stringify(key)}]`)

export function pathsOf({ key, path, content }: TreeNode) {
  const step = memberStep(key)
  const parent = path.slice(0, -step.length).replace(/\[\d+\]/g, '[*]')
  const root = parent.endsWith('[*]') ? parent : `${parent}.*`
  const children = content === '[' ? '[*]' : content === '{' ? '.*' : ''
  const full = parent + step + children
  return { full, root, relative: below(root, full) }
}

export function nodeTips(node: TreeNode) {
  const { relative, root, full } = pathsOf(node)
  return `节点信息：${relative}\n根节点：${root}\n节点键：${node.key}\n完整节点：${full}`
}

/** The tag of a key that the map already covers. */
export function keyTag(map: MenuFieldMap, node: TreeNode): KeyTag | undefined {
  const { relative, root } = pathsOf(node)
  for (const [name, groupLabel] of Object.entries(fieldGroupLabels)) {
    const group = map[name as FieldGroupName]
    if (!group?.$) continue
    const selectors = [group.$, group.$.replace('$.data.', '$$.')]
    if (selectors.includes(relative)) return { type: 'danger', label: groupLabel }
    if (!selectors.includes(root)) continue
    for (const [member, path] of Object.entries(group)) {
      const label = memberLabels[member]
      if (label && [path].flat().includes(relative)) return { type: 'primary', label }
    }
  }
  return undefined
}

/** The map with a clicked node's path in the member that `selector` names, such as "goods.title". */
export function withPickedNode(map: MenuFieldMap, selector: string, node: TreeNode): MenuFieldMap {
  const [name, member] = selector.split('.') as [FieldGroupName, string]
  const { full, relative } = pathsOf(node)
  const group = map[name]
  // A group is selected from the top of the source, and its members from the group's nodes.
  const inGroup = group?.$ && full.startsWith(group.$) ? below(group.$, full) : relative
  const selected = name === 'merchant' ? full.replace(/\.\*$/, '') : full
  return { ...map, [name]: { ...group, [member]: member === '$' ? selected : inGroup } }
}

/** What the tree shows of a paste, the tip beside it, and how many of its levels are open. */
export function jsonTreeData(source: string): { value: unknown; msg: string; deep: number } {
  try {
    return { value: JSON.parse(source), msg: '', deep: 2 }
  } catch (error) {
    if (!source) return { value: {}, msg: '', deep: 1 }
    if (!source.startsWith('http')) return { value: {}, msg: (error as Error).message, deep: 3 }
    return { value: {}, msg: '您正在使用链接方式处理数据，此处将不显示实际请求数据，请自行确保数据正常～', deep: 1 }
  }
}

const pickableMembers: Record<FieldGroupName, string[]> = {
  merchant: ['title', 'mobile', 'thumb'],
  cate: ['id', 'title', 'description', 'sort'],
  goods: [
    'title',
    'price',
    'cate_id',
    'thumb',
    'describe',
    'box_fee',
    'inventory',
    'start_num',
    'weight',
    'virtual_sales',
  ],
  attach: ['title'],
  attachValues: ['title', 'price'],
  attr: ['title', 'price'],
}

/** The members of a map that a click in the tree can fill. */
export const pickableFields = Object.entries(pickableMembers).flatMap(([name, members]) =>
  ['$', ...members].map((member) => ({
    selector: `${name}.${member}`,
    label: `${fieldGroupLabels[name as FieldGroupName]} · ${memberLabels[member] ?? '所在节点'}`,
  })),
)
