import { request, type ListResult, type Paging } from '@/core/request'

export interface AdminRole {
  id: number
  /** The role named "admin" may do everything. */
  names: string
  powers: string[]
  /** 1: came with the installation and stays. */
  initial: number
}

export interface PowerNode {
  key: string
  title: string
  children?: PowerNode[]
  /** Shown, but can't be ticked. */
  hidden?: boolean
  /** Codes that are granted along with this one. */
  leaf?: string[]
}

/** Permissions by the id of the module they belong to. */
export type PowerList = Partial<Record<number, { items?: PowerNode[] }>>

export const fetchPowerList = () => request<{ power_list?: PowerList }>({ url: 'role/powerList' })
export const fetchRoleList = (query: Paging) => request<ListResult<AdminRole>>({ url: 'role/roleList', params: query })
export const createRole = (role: { names: string; keys: string[] }) =>
  request({ url: 'role/role', method: 'POST', data: role })
export const updateRole = (role: { id: number; names: string; keys: string[] }) =>
  request({ url: 'role/role', method: 'PUT', data: role })
export const removeRole = (role: { id: number }) => request({ url: 'role/role', method: 'DELETE', data: role })
