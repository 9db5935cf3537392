import { expect, it } from 'vitest'
import { defaultMenuFieldMap } from '@/store/menuFieldMap'
import { readFieldMap } from './mapText'
import { keyTag, pathsOf, withPickedNode } from './nodePaths'

const map = defaultMenuFieldMap()

it.each([
  ['name', '$.goods[0].name', '面', { relative: '$.name', root: '$.goods[*]', full: '$.goods[*].name' }, '名称'],
  ['goods', '$.goods', '[', { relative: '$.goods[*]', root: '$.*', full: '$.goods[*]' }, '商品'],
  [
    'cate',
    '$.category[2].cate',
    1,
    { relative: '$.cate', root: '$.category[*]', full: '$.category[*].cate' },
    undefined,
  ],
  ['a-b', '$.goods[1]["a-b"]', 1, { relative: '$["a-b"]', root: '$.goods[*]', full: '$.goods[*]["a-b"]' }, undefined],
])('paths and tag of the key %s', (key, path, content, paths, label) => {
  expect(pathsOf({ key, path, content })).toEqual(paths)
  expect(keyTag(map, { key, path, content })?.label).toBe(label)
})

it('a picked node is written from its group', () => {
  const pick = (selector: string, key: string, path: string, content = '') =>
    withPickedNode(map, selector, { key, path, content })
  expect(pick('merchant.title', 'nick', '$.merchant.nick').merchant?.title).toBe('$.nick')
  expect(pick('merchant.$', 'shop', '$.shop', '{').merchant?.$).toBe('$.shop')
  expect(pick('goods.price', 'now', '$.goods[3].prices.now').goods?.price).toBe('$.prices.now')
  expect(pick('goods.$', 'foods', '$.menu[0].foods', '[').goods?.$).toBe('$.menu[*].foods[*]')
})

it.each([
  ['({ goods: alert(1) })', 'JSON'],
  ['{"goods":{}}', '缺少 merchant'],
  ['{"merchant":{},"goods":{"title":"name("}}', 'goods.title'],
  ['{"merchant":{},"goods":{},"handleCate":"() => 1"}', 'handleCate'],
])('the map text %s is refused', (text, reason) => expect(() => readFieldMap(text)).toThrow(reason))

it('the default map survives as text', () => expect(readFieldMap(JSON.stringify(map))).toEqual(map))
