import { computed, ref, shallowRef } from 'vue'
import { createArticleGroup, fetchArticleGroupList, fetchArticleList, type ArticleGroup } from '@/api/FileApi'
import { RequestError } from '@/core/request'
import { articleTree, type StoredArticle } from './articleTree'

const largestFolder = 1000

/** The knowledge base while somebody looks through it: its folders, the documents of those that were opened, and which is chosen. */
export function useArticles() {
  const groups = shallowRef<ArticleGroup[]>([])
  /** By folder; a folder is asked for once. */
  const fetched = ref<Record<number, StoredArticle[]>>({})
  const activeGroup = ref<number>()
  const openedGroup = ref<number>()
  /** Without one, a new document is being written in the active folder. */
  const selected = shallowRef<StoredArticle>()
  const keyword = ref('')
  const loads = ref(0)
  /** Repeats the read that failed last; set only after a failure. */
  const retry = shallowRef<() => Promise<void>>()
  let opening = 0

  /** A late answer to an earlier opening counts for nothing. */
  async function load(run: (isNewest: () => boolean) => Promise<void>) {
    const mine = opening
    loads.value++
    retry.value = undefined
    try {
      await run(() => mine === opening)
    } catch (error) {
      if (mine === opening) retry.value = () => load(run)
      if (!(error instanceof RequestError)) throw error
    } finally {
      if (mine === opening) loads.value--
    }
  }

  const open = () => {
    opening++
    loads.value = 0
    groups.value = []
    fetched.value = {}
    activeGroup.value = openedGroup.value = selected.value = undefined
    keyword.value = ''
    return load(async (isNewest) => {
      const { items = [] } = (await fetchArticleGroupList()) ?? {}
      if (!isNewest()) return
      groups.value = items
      if (items[0]) await activate(items[0].id)
    })
  }

  const loadArticles = (group: number) =>
    load(async (isNewest) => {
      const { items } = (await fetchArticleList({ group_id: group, page: 1, limit: largestFolder })) ?? {}
      if (isNewest()) fetched.value[group] = items ?? []
    })

  async function activate(group: number) {
    if (group === activeGroup.value && fetched.value[group]) return
    activeGroup.value = openedGroup.value = group
    selected.value = undefined
    if (!fetched.value[group]) await loadArticles(group)
    // By then somebody may have chosen a document, or gone to another folder.
    if (group === activeGroup.value) selected.value ??= fetched.value[group]?.[0]
  }

  /** Looks into a folder; the chosen document stays. */
  async function toggle(group: number) {
    openedGroup.value = openedGroup.value === group ? undefined : group
    if (openedGroup.value && !fetched.value[group]) await loadArticles(group)
  }

  const choose = (article?: StoredArticle) => {
    selected.value = article
  }

  async function saved(article: StoredArticle) {
    if (article.id) choose(article)
    const group = article.group_id || activeGroup.value
    if (group) await loadArticles(group)
  }

  async function createGroup(title: string) {
    const { item } = (await createArticleGroup({ title })) ?? {}
    if (!item) return
    groups.value = [...groups.value, item]
    await activate(item.id)
  }

  const tree = computed(() => articleTree(groups.value, fetched.value, keyword.value, activeGroup.value))
  return {
    groups,
    tree,
    keyword,
    activeGroup,
    openedGroup,
    selected,
    listLoading: computed(() => loads.value > 0),
    retry,
    open,
    activate,
    toggle,
    choose,
    saved,
    createGroup,
  }
}
