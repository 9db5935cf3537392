/*
 * Checks the tree that is read from the materials outline: how many materials the base categories
 * hold, that ids are unique, and where chosen nodes sit. The three levels are flattened once and
 * shared by the tests.
 */
import { expect, test } from 'vitest'
import { RawMaterialCatalog } from './rawMaterialCatalog'

const subCategories = RawMaterialCatalog.flatMap(({ children }) => children!)
const materials = subCategories.flatMap(({ children }) => children!)
const nodes = [...RawMaterialCatalog, ...subCategories, ...materials]

test('the base categories are complete', () => {
  const counts = RawMaterialCatalog.slice(0, 13).map(({ children }) => children!.flatMap((one) => one.children!).length)
  expect(counts).toEqual([95, 40, 88, 427, 116, 157, 24, 130, 52, 30, 21, 150, 169])
})

test('ids are unique, and so are the names but for two juices', () => {
  expect(new Set(nodes.map(({ id }) => id)).size).toBe(nodes.length)
  const names = materials.map(({ value }) => value)
  // The filter keeps each repeat after a name's first place, so a third use would be listed again.
  expect(names.filter((name, index) => names.indexOf(name) !== index)).toEqual(['黄瓜汁', '番茄汁'])
})

test.each([
  [10026, '谷类及制品', 0, 1],
  [10034, '小麦', 10026, 2],
  [10042, '小麦', 10034, 3],
  [10250, '面粉', 10034, 3],
  [24602, '海苔', 10034, 3],
  [25074, '西生菜', 10034, 3],
  [21114, '黄瓜汁', 21042, 3],
  [21466, '黄瓜汁', 21370, 3],
  [26963, '凉茶饮料', 20994, 2],
])('%i is %s', (id, value, parentId, lev) => {
  // Running ids go up by 8, as from 10026 to 10034 to 10042; 24602 under 10034 carries its own,
  // which leaves the count untouched.
  expect(nodes.find((node) => node.id === id)).toMatchObject({ value, parentId, lev, leaf: lev === 3 ? 1 : 0 })
})
