import { Crowd } from '@/api/codes/marketing'
import type { CodeTable } from '@/core/codeTable'
import { elMod, elModApp, elSource } from '@/store/access'
import { crowds } from '../shared/activityTables'

export const editorCrowds: CodeTable = { ...crowds, [Crowd.fanGroups]: { title: '粉丝群' } }

const isOperator = () => elSource(['SYS', 'AGENT'])
const hasScrm = () => isOperator() && elMod(['scrm'])
const conditions: Record<number, () => boolean> = {
  3: () => elModApp(['takeout_vip']),
  5: isOperator,
  [Crowd.wxWorkUsers]: hasScrm,
  [Crowd.fanGroups]: hasScrm,
  8: () => elModApp(['takeout_mp_wx_user']),
  9: () => elModApp(['takeout_mp_ali_user']),
  [Crowd.memberGroups]: isOperator,
}

/** The `chat_list` to send: only some crowds are narrowed by one. */
export function crowdListOf({ crowd, chat_list }: { crowd?: number; chat_list?: (number | string)[] | null }) {
  const isChatCrowd = crowd === Crowd.wxWorkUsers || crowd === Crowd.fanGroups
  return crowd === Crowd.memberGroups || (isChatCrowd && elMod(['scrm'])) ? (chat_list ?? []) : undefined
}

/** Those of these crowds that the account and its modules allow, in the order given. */
export const availableCrowds = (wanted: number[]) => wanted.filter((crowd) => conditions[crowd]?.() ?? true)
