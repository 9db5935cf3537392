import { fetchMemberGroupList } from '@/api/MemberApi'
import { rowsIn } from '@/core/list'
import { quietIf } from '@/core/request'

/** For a select, which tells a failure itself: whoever may not read the groups keeps the screen around it. */
export const readMemberGroups = async () => rowsIn(await quietIf(true, fetchMemberGroupList()))
