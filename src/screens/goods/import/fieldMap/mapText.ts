import type { FieldGroupName, MenuFieldMap } from '@/store/menuFieldMap'
import { isRecord, readJson } from '../../parsers/values'
import { fieldGroupLabels } from './nodePaths'
import { queryNodes } from './queryField'

const flagTypes = { imgHost: 'string', stringPrice: 'boolean', centsPrice: 'boolean' }

function isExpression(path: unknown) {
  if (typeof path !== 'string') return false
  try {
    return !!queryNodes({}, path.replace('+', '').trim())
  } catch {
    return false
  }
}

function checkGroup(name: FieldGroupName, group: unknown) {
  if (!isRecord(group)) throw new Error(`${name} 应是一个对象`)
  for (const [member, path] of Object.entries(group)) {
    const paths: unknown[] = Array.isArray(path) && member !== '$' ? path : [path]
    if (!paths.every(isExpression)) throw new Error(`${name}.${member} 不是有效的 JSONPath`)
  }
}

/** A merchant's own map from its text, which is only ever read as JSON. Throws what is wrong with it. */
export function readFieldMap(text: string): MenuFieldMap {
  const map = readJson(text)
  if (!isRecord(map)) throw new Error('请输入正确的 JSON 对象')
  for (const [name, value] of Object.entries(map)) {
    if (Object.hasOwn(fieldGroupLabels, name)) checkGroup(name as FieldGroupName, value)
    else if (typeof value !== flagTypes[name as keyof typeof flagTypes]) throw new Error(`无法识别 ${name} 的设置`)
  }
  if (!map.merchant || !map.goods) throw new Error('字段映射中缺少 merchant 或 goods')
  return map
}
