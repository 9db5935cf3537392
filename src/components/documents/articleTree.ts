/*
 * Builds the nodes of a document tree from the folders and whatever was fetched for them. Each
 * folder becomes a group whose children are documents or placeholder rows, and a search then drops
 * the groups without a match. It keeps no state, so the caller calls it again after a fetch or a
 * new keyword.
 */
import type { ArticleGroup, Article } from '@/api/FileApi'

export type StoredArticle = Article & { id: number }
export type ArticleNode =
  | { type: 'article'; key: string; label: string; raw: StoredArticle }
  | { type: 'loading' | 'empty' | 'create'; key: string; label: string; raw: ArticleGroup }
export interface GroupNode {
  type: 'group'
  key: string
  label: string
  raw: ArticleGroup
  children: ArticleNode[]
}

/**
 * The knowledge base as a tree: folders with the documents that were fetched. A search finds titles; a folder that wasn't
 * opened yet may hold some, so it stays.
 */
export function articleTree(
  groups: ArticleGroup[],
  fetched: Record<number, StoredArticle[]>,
  keyword: string,
  activeGroup?: number,
): GroupNode[] {
  const sought = keyword.trim()
  return groups
    .map((raw): GroupNode => {
      const { id, title } = raw
      // The type in the key keeps a folder's rows apart from each other and from a document with
      // the same number.
      const node = (type: 'loading' | 'empty' | 'create', label: string): ArticleNode => ({
        type,
        key: `${type}-${id}`,
        label,
        raw,
      })
      const group = (children: ArticleNode[]): GroupNode => ({
        type: 'group',
        key: `group-${id}`,
        label: title,
        raw,
        children,
      })
      // A missing entry means not fetched; an empty array means fetched and empty.
      const articles = fetched[id]
      if (!articles) return group([node('loading', '展开后加载文档')])
      const found = articles
        .filter((article) => (article.title ?? '').includes(sought))
        .map((article): ArticleNode => ({
          type: 'article',
          key: `article-${article.id}`,
          label: article.title || '未命名文档',
          raw: article,
        }))
      // Returns before the placeholders are added, since any child would keep a folder in the
      // search result.
      if (sought) return group(found)
      if (!articles.length) found.push(node('empty', '当前文件夹暂无文档'))
      if (id === activeGroup) found.push(node('create', '新建文档'))
      return group(found)
    })
    .filter(({ label, children }) => !sought || label.includes(sought) || children.length)
}
