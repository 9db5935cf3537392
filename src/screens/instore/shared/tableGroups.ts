/*
 * Describes the two groupings of tables by one common shape, so that a screen can work with either
 * by its kind alone. The texts, rights and requests of a kind are looked up in tableGroups, and
 * useTableGroups reads its rows through the same entry.
 */
import {
  createTableAreaType,
  createTableType,
  fetchTableAreaTypeList,
  fetchTableTypeList,
  removeTableAreaType,
  removeTableType,
  updateTableAreaType,
  updateTableType,
} from '@/api/StoreApi'
import { rowsIn } from '@/core/list'
import type { PermissionCode } from '@/core/permissionCodes'
import { useRead } from '@/core/read'

/**
 * Removing one and removing many are separate rights: types use the same code for both, areas do
 * not.
 */
const rights = (update: PermissionCode, remove: PermissionCode, removeMany: PermissionCode) => ({
  update,
  remove,
  removeMany,
})

/** The two ways in which tables are grouped, and how their screens differ. */
export const tableGroups = {
  type: {
    noun: '类型',
    placeholder: '请输入类型名称，如大桌、小桌',
    onText: '正常',
    rights: rights('UpdateTableType', 'DelTableType', 'DelTableType'),
    fetch: fetchTableTypeList,
    create: createTableType,
    update: updateTableType,
    remove: removeTableType,
  },
  area: {
    noun: '区域',
    placeholder: '请输入区域名称',
    onText: '启用',
    rights: rights('UpdateTableAreaType', 'DelTableAreaType', 'DelTableArea'),
    fetch: fetchTableAreaTypeList,
    create: createTableAreaType,
    update: updateTableAreaType,
    remove: removeTableAreaType,
  },
}
export type GroupKind = keyof typeof tableGroups

/**
 * Reads the first page only, so groups beyond `limit` are not in the result.
 */
export const useTableGroups = (kind: GroupKind, limit: number) =>
  useRead(async () => rowsIn<{ id: number; title: string }>(await tableGroups[kind].fetch({ page: 1, limit })))
export type TableGroups = ReturnType<typeof useTableGroups>
