/*
 * Reads the member groups and hands back just their rows.
 */
import { fetchMemberGroupList } from '@/api/MemberApi'
import { rowsIn } from '@/core/list'

export const readMemberGroups = async () => rowsIn(await fetchMemberGroupList())
