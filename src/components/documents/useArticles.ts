import { computed, reactive, ref, shallowRef, watch } from 'vue'
import {
  createArticleGroup,
  fetchArticleGroupList,
  fetchArticleList,
  removeArticle,
  removeArticleGroup,
  type Article,
  type ArticleGroup,
} from '@/api/FileApi'
import { rowsIn } from '@/core/list'
import { useNewest } from '@/core/newest'
import type { ReadOptions } from '@/core/read'
import { onRefusal } from '@/core/refusals'
import { isForbidden, RequestError, required } from '@/core/request'
import { neighbourOf } from '../files/folders'
import { articleTree, type StoredArticle } from './articleTree'

const largestFolder = 1000

/** A document; without an id, a new one of the folder. */
export type ArticlePlace = Pick<Article, 'group_id' | 'id'>

/** The last document that was saved without being on the screen. */
export const savedUnseen = shallowRef<StoredArticle>()

/** The knowledge base on screen: its folders, the documents of those that were opened, and the selected document. */
export function useArticles({ main = false }: Pick<ReadOptions, 'main'> = {}) {
  const groups = shallowRef<ArticleGroup[]>([])
  /** The documents by folder. A folder is read once, and again after a change in it. */
  const fetched = ref<Record<number, StoredArticle[]>>({})
  /** The latest request of each folder that is being read. */
  const reading = reactive(new Map<number, symbol>())
  const activeGroup = ref<number>()
  const openedGroup = ref<number>()
  /** Without one, the editor shows a new document of the active folder. */
  const selected = shallowRef<StoredArticle>()
  const keyword = ref('')
  const maskedLoads = ref(0)
  /** Repeats the read that failed last; set only after a failure. */
  const retry = shallowRef<() => Promise<void>>()
  /** The user asked for a new document, so an answer must not select the folder's first. */
  const isCreating = ref(false)
  /** How often. */
  const newCount = ref(0)
  const openings = useNewest()

  function begin(isNew: boolean) {
    isCreating.value = isNew
    if (isNew) newCount.value++
  }

  /** Answers to an earlier opening are dropped. */
  async function load(run: (isNewest: () => boolean) => Promise<void>, masked: boolean) {
    const isNewest = openings.current()
    if (masked) maskedLoads.value++
    retry.value = undefined
    try {
      await run(isNewest)
    } catch (error) {
      if (isNewest()) retry.value = () => load(run, true)
      if (!(error instanceof RequestError)) throw error
      error.quiet ||= isForbidden(error) && !main
    } finally {
      if (masked && isNewest()) maskedLoads.value--
    }
  }

  /** Begins anew: there, or with the first document of the first folder. */
  function open(place?: ArticlePlace) {
    openings.drop()
    maskedLoads.value = 0
    reading.clear()
    groups.value = []
    fetched.value = {}
    activeGroup.value = openedGroup.value = selected.value = undefined
    keyword.value = ''
    return load(async (isNewest) => {
      const folders = rowsIn(required(await fetchArticleGroupList()))
      if (!isNewest()) return
      groups.value = folders
      if (place && folders.some(({ id }) => id === place.group_id))
        await activate(place.group_id, { create: !place.id, article: place.id })
      else if (folders[0]) await activate(folders[0].id)
    }, true)
  }

  const loadArticles = (group: number, { masked = false, settles = true, article = 0 } = {}) =>
    load(async () => {
      const request = Symbol()
      reading.set(group, request)
      try {
        const articles = rowsIn(required(await fetchArticleList({ group_id: group, page: 1, limit: largestFolder })))
        if (reading.get(group) !== request) return
        fetched.value[group] = articles
        if (settles) settleSelection(group, article)
      } finally {
        if (reading.get(group) === request) reading.delete(group)
      }
    }, masked)

  // A new document whose save got no answer may be there. One that is open stays, also if it was deleted elsewhere.
  onRefusal(() => activeGroup.value && loadArticles(activeGroup.value, { settles: false }))

  /** Drops a selected document that has left its folder. Then the wanted one of the active folder shows, or its first. */
  function settleSelection(group: number, wanted = 0) {
    const articles = fetched.value[group] ?? []
    const { id, group_id } = selected.value ?? {}
    if (group_id === group && !articles.some((article) => article.id === id)) selected.value = undefined
    if (group === activeGroup.value && !selected.value && !isCreating.value)
      choose(articles.find(({ id }) => id === wanted) ?? articles[0])
  }

  /** Reads again what others may have changed. The open document stays, also if it was deleted. */
  const refresh = () =>
    load(async (isNewest) => {
      const folders = rowsIn(required(await fetchArticleGroupList()))
      if (!isNewest()) return
      groups.value = folders
      const known = folders.filter(({ id }) => fetched.value[id])
      await Promise.all(known.map(({ id }) => loadArticles(id, { settles: false })))
    }, false)

  /** Makes a folder the active one, and shows this document of it, its first or a new one. */
  async function activate(group: number, { create = false, article = 0 } = {}) {
    if (group === activeGroup.value && fetched.value[group] && !create) return
    activeGroup.value = openedGroup.value = group
    selected.value = undefined
    begin(create)
    if (fetched.value[group]) settleSelection(group, article)
    else await loadArticles(group, { masked: true, article })
  }

  /** Expands or collapses a folder; the selection stays. */
  async function toggle(group: number) {
    openedGroup.value = openedGroup.value === group ? undefined : group
    if (openedGroup.value && !fetched.value[group]) await loadArticles(group)
  }

  function choose(article?: StoredArticle) {
    selected.value = article
    begin(!article)
  }

  /** Reads the active folder again, and every folder that holds or held this document. */
  async function reloadAround({ id, group_id }: StoredArticle) {
    const affected = groups.value.filter(
      (group) =>
        [activeGroup.value, group_id].includes(group.id) ||
        fetched.value[group.id]?.some((article) => article.id === id),
    )
    await Promise.all(affected.map((group) => loadArticles(group.id)))
  }

  /** `isShown` is false when the user went on to another document while this one was being saved. */
  async function saved(article: StoredArticle, isShown: boolean) {
    const hasFolder = () => groups.value.some(({ id }) => id === article.group_id)
    if (article.id && isShown) {
      choose(article)
      // The back end may have put it into another folder than the open one, or into a new one.
      if (!hasFolder()) await refresh()
      if (hasFolder() && selected.value === article) activeGroup.value = openedGroup.value = article.group_id
    }
    await reloadAround(article)
  }
  watch(savedUnseen, (article) => article && saved(article, false))

  async function remove(article: StoredArticle) {
    await removeArticle({ ids: [article.id] })
    void reloadAround(article)
    for (const [group, articles] of Object.entries(fetched.value))
      fetched.value[Number(group)] = articles.filter(({ id }) => id !== article.id)
    if (selected.value?.id === article.id) selected.value = undefined
    if (activeGroup.value) settleSelection(activeGroup.value)
  }

  async function createGroup(title: string) {
    const { item } = (await createArticleGroup({ title })) ?? {}
    if (!item) return void open()
    groups.value = [...groups.value, item]
    await activate(item.id)
  }

  /** Only the active folder can be deleted, once it is known to be empty. */
  const canRemoveGroup = (id: number) => id === activeGroup.value && !reading.has(id) && fetched.value[id]?.length === 0

  async function removeGroup(id: number) {
    await removeArticleGroup({ id })
    const neighbour = neighbourOf(groups.value, id)
    groups.value = groups.value.filter((group) => group.id !== id)
    Reflect.deleteProperty(fetched.value, id)
    if (id !== activeGroup.value) return
    if (neighbour) void activate(neighbour.id)
    else activeGroup.value = openedGroup.value = selected.value = undefined
  }

  return reactive({
    groups,
    tree: computed(() => articleTree(groups.value, fetched.value, keyword.value, activeGroup.value)),
    activeArticles: computed(() => fetched.value[activeGroup.value ?? 0] ?? []),
    keyword,
    activeGroup,
    openedGroup,
    selected,
    newCount,
    /** Nothing while a folder is read. */
    place: computed((): ArticlePlace | undefined => {
      if (selected.value) return { group_id: selected.value.group_id, id: selected.value.id }
      return isCreating.value && activeGroup.value ? { group_id: activeGroup.value } : undefined
    }),
    loading: computed(() => maskedLoads.value > 0),
    retry,
    open,
    refresh,
    activate,
    toggle,
    choose,
    saved,
    remove,
    createGroup,
    canRemoveGroup,
    removeGroup,
  })
}

export type ArticleLibrary = ReturnType<typeof useArticles>
