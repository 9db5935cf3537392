/*
 * Checks building and filtering the department tree, with `outline` writing a tree as text such as
 * `1(3 2)`.
 */
import { expect, it } from 'vitest'
import { buildWxDeptTree, filterWxDeptTree, type WxDeptNode } from './departments'

const tree = (...rows: [id: number, parent_id: number, order?: number][]) =>
  buildWxDeptTree(rows.map(([id, parent_id, order = 0]) => ({ id, parent_id, order, name: '部门' })))
const outline = (nodes: WxDeptNode[]): string =>
  nodes.map(({ id, children }) => (children.length ? `${id}(${outline(children)})` : id)).join(' ')

it('orphans and loops are roots, and a higher order comes first', () => {
  // 5 leads with order 9, and 3 precedes 2 with order 5. Equal orders keep the sequence of the
  // list.
  expect(outline(tree([1, 0], [2, 1], [3, 1, 5], [4, 4], [5, 99, 9], [6, 7], [7, 6]))).toBe('5 1(3 2) 4 6 7')
})

it('the filter keeps the parents of a match, but not its children', () => {
  // The keyword is trimmed to 12, which is contained in 112; its parent 1 stays, its child 3 goes.
  expect(outline(filterWxDeptTree(tree([1, 0], [112, 1], [3, 112], [4, 1]), ' 12 '))).toBe('1(112)')
})
