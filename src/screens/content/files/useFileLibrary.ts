import { computed, ref, shallowRef, watch } from 'vue'
import {
  createFileGroup,
  fetchFileGroupList,
  fetchFileList,
  removeFileGroup,
  removeFiles,
  updateFiles,
  type FileGroup,
  type FileItem,
} from '@/api/FileApi'
import { FileType } from '@/api/codes/file'
import { neighbourOf } from '@/components/files/folders'
import { rowsIn, useList, type ListPaging } from '@/core/list'
import { notifySuccess } from '@/core/notice'
import { useRead } from '@/core/read'
import { required } from '@/core/request'

export const pageSizeOf: Record<FileType, number> = { 1: 6, 2: 12, 3: 9, 4: 12 }
const noFolder = -1

type FileQuery = ListPaging & { group_id: number; keyword: string }

/** The folders of one file type, the active folder's files, and the selection among them. */
export function useFileLibrary() {
  const fileType = ref<FileType>(FileType.picture)
  const folders = useRead(async () => {
    const answer = await fetchFileGroupList({ types: fileType.value })
    return answer && rowsIn(answer)
  })

  const folderId = ref(noFolder)
  /** The latest question for a page. */
  const asked = shallowRef<{ query: FileQuery; isAnswered: boolean }>()
  async function fetchPage(chosen: ListPaging & { keyword: string }) {
    const query = { ...chosen, group_id: folderId.value }
    const mine = { query, isAnswered: false }
    asked.value = mine
    if (query.group_id === noFolder) return {}
    const answer = required(await fetchFileList(query))
    if (asked.value === mine) asked.value = { query, isAnswered: true }
    return answer
  }
  const files = useList(fetchPage, { limit: pageSizeOf[FileType.picture], keyword: '' })
  const { listQuery } = files
  const activeFolder = computed(() => folders.data.value?.find(({ id }) => id === folderId.value))

  /** File ids in the order in which they were chosen. */
  const selection = ref<number[]>([])
  const isAllSelected = ref(false)
  function clearSelection() {
    selection.value = []
    isAllSelected.value = false
  }
  // Read again after a refusal, the same files stay chosen.
  watch(files.pageTurns, clearSelection)
  watch(files.list, (shown) => {
    const chosen = selection.value.filter((id) => shown.some((file) => file.id === id))
    if (chosen.length < selection.value.length) isAllSelected.value = false
    selection.value = chosen
  })

  function showFolder(id = noFolder) {
    folderId.value = id
    files.list.value = []
    files.total.value = 0
    clearSelection()
    // Another folder is another question: a name that has left the search field filters no longer.
    void (asked.value ? files.search() : files.load())
  }
  // The first answer for a file type opens its first folder.
  watch(folders.data, (now, before) => now && !before && showFolder(now[0]?.id), { flush: 'sync' })

  function showType(type: FileType) {
    fileType.value = type
    listQuery.limit = pageSizeOf[type]
    folders.data.value = undefined
    showFolder()
    void folders.load()
  }

  function openFolder(id?: number) {
    if (id !== folderId.value) showFolder(id)
  }

  function toggle({ id }: FileItem) {
    const others = selection.value.filter((chosen) => chosen !== id)
    selection.value = others.length < selection.value.length ? others : [...others, id]
  }

  function toggleAll() {
    const page = files.list.value
    selection.value = selection.value.length === page.length ? [] : page.map(({ id }) => id)
    isAllSelected.value = page.length > 0 && selection.value.length === page.length
  }

  async function removeSelected() {
    await removeFiles({ ids: selection.value })
    void files.load()
    notifySuccess('删除成功')
  }

  async function moveSelected({ id }: FileGroup) {
    await updateFiles({ ids: selection.value, id })
    void files.load()
    notifySuccess('移动成功')
  }

  /** Without the file's record, only a new read shows it. */
  function receiveUpload(file?: FileItem) {
    if (!file) return void files.search()
    files.list.value = [file, ...files.list.value.filter(({ id }) => id !== file.id)]
  }

  async function createFolder(title: string) {
    const types = fileType.value
    const { item } = (await createFileGroup({ title, types })) ?? {}
    if (types !== fileType.value) return
    if (!item || !folders.data.value) return showType(types)
    folders.data.value = [...folders.data.value, item]
    if (!activeFolder.value) openFolder(item.id)
  }

  /** A search without results says nothing about the folder being empty. */
  const canDeleteFileGroup = (id: number) =>
    id === folderId.value &&
    !!asked.value?.isAnswered &&
    id === asked.value.query.group_id &&
    !asked.value.query.keyword &&
    !listQuery.keyword &&
    !files.total.value &&
    !files.list.value.length

  async function removeFolder({ id }: FileGroup) {
    await removeFileGroup({ id })
    const neighbour = neighbourOf(folders.data.value ?? [], id)
    folders.data.value = folders.data.value?.filter((folder) => folder.id !== id)
    if (id === folderId.value) openFolder(neighbour?.id)
    notifySuccess('删除成功')
  }

  return {
    fileType,
    folders,
    files,
    activeFolder,
    selection,
    isAllSelected,
    showType,
    openFolder,
    folderId,
    toggle,
    toggleAll,
    removeSelected,
    moveSelected,
    receiveUpload,
    createFolder,
    canDeleteFileGroup,
    removeFolder,
  }
}

export type FileLibrary = ReturnType<typeof useFileLibrary>
