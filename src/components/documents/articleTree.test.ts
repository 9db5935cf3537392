/*
 * Checks the tree through its labels alone: each row is a folder's title followed by those of its
 * children.
 */
import { describe, expect, it } from 'vitest'
import { articleTree, type StoredArticle } from './articleTree'

const groups = [
  { id: 1, title: '平台规则' },
  { id: 2, title: '骑手手册' },
  { id: 3, title: '运营公告' },
]
const article = (id: number, title: string) => ({ id, title }) as StoredArticle
/**
 * Folder 2 has no entry, so it counts as not yet opened, unlike folder 3, which was fetched and is
 * empty.
 */
const fetched = { 1: [article(5, '隐私政策'), article(6, '')], 3: [] }
const shown = (keyword: string, active?: number) =>
  articleTree(groups, fetched, keyword, active).map(({ label, children }) => [
    label,
    ...children.map((child) => child.label),
  ])

describe('the tree of documents', () => {
  it('shows what was fetched, and offers a new document in the active folder', () => {
    expect(shown('', 1)).toEqual([
      ['平台规则', '隐私政策', '未命名文档', '新建文档'],
      ['骑手手册', '展开后加载文档'],
      ['运营公告', '当前文件夹暂无文档'],
    ])
    expect(shown(' ', 3)[2]).toEqual(['运营公告', '当前文件夹暂无文档', '新建文档'])
  })

  // The second search drops folder 1, where nothing matches, but keeps folder 3 for its own title,
  // without children.
  it.each([
    [
      ' 隐私 ',
      [
        ['平台规则', '隐私政策'],
        ['骑手手册', '展开后加载文档'],
      ],
    ],
    ['公告', [['骑手手册', '展开后加载文档'], ['运营公告']]],
  ])('searched for "%s" it keeps what matches and what may', (keyword, left) => expect(shown(keyword, 1)).toEqual(left))
})
