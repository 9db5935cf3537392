import outline from './rawMaterials.txt?raw'

/** A category (level 1), a sub-category (2) or a material (3). Goods store only a material's `value`. */
export type RawMaterial = {
  id: number
  value: string
  parentId: number
  lev: number
  children?: RawMaterial[]
  leaf: number
}

const idStep = 8

/**
 * The outline has a line for each category and an indented "sub-category: materials" line for each of its own. Ids run
 * on from the category's, depth first; what was added later carries its id after a "#".
 */
function readOutline(text: string): RawMaterial[] {
  const categories: RawMaterial[] = []
  let runningId = 0

  function addNode(entry: string, parent?: RawMaterial) {
    const [value, ownId] = entry.trim().split('#') as [string, string?]
    if (!parent) runningId = Number(ownId)
    else if (!ownId) runningId += idStep
    const lev = (parent?.lev ?? 0) + 1
    const rest = lev === 3 ? { leaf: 1 } : { children: [], leaf: 0 }
    const node: RawMaterial = { id: Number(ownId ?? runningId), value, parentId: parent?.id ?? 0, lev, ...rest }
    const siblings = parent?.children ?? categories
    siblings.push(node)
    return node
  }

  for (const line of text.trim().split('\n')) {
    const [name, materials] = line.split(': ') as [string, string?]
    const node = addNode(name, materials ? categories.at(-1) : undefined)
    for (const material of materials?.split(' ') ?? []) addNode(material, node)
  }
  return categories
}

export const RawMaterialCatalog = readOutline(outline)

export const rawMaterialNames: ReadonlySet<string> = new Set(
  RawMaterialCatalog.flatMap(({ children }) => children!)
    .flatMap(({ children }) => children!)
    .map(({ value }) => value),
)
