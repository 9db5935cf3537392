import type { AgentArea } from '@/api/AgentApi'
import type { ScrmChat } from '@/api/DistributionApi'
import { FanChatKind } from '@/api/codes/scrm'
import type { CodeTable } from '@/core/codeTable'
import type { Amount } from '@/core/money'

/** Whose SCRM service the workbench shows. */
export interface ScrmOwner {
  scope: 'merchant' | 'area' | 'platform'
  title?: string
}
export type HeldChat = Partial<ScrmChat> & Required<Pick<ScrmChat, 'values'>>

export const scrmChatKinds: CodeTable = {
  [FanChatKind.area]: { title: '区域粉丝群' },
  [FanChatKind.promotion]: { title: '推广粉丝群' },
  [FanChatKind.merchant]: { title: '商户粉丝群' },
}
export const mostFanChats = 5

/** The stored record, or the owner's default one, with its fan-group settings completed. */
export function withDefaults(stored: Partial<ScrmChat> | undefined, owner?: ScrmOwner): HeldChat {
  const name = owner?.title ?? ''
  const fallback = owner
    ? { title: `${name}业务群`, types: owner.scope === 'merchant' ? FanChatKind.merchant : FanChatKind.area }
    : {}
  const chat: Partial<ScrmChat> = stored && Object.keys(stored).length ? stored : fallback
  const values = { ...(chat.values ?? { chat_id_list: [], remark: '', auto_create_room: 1, poster: null }) }
  if (owner) values.room_base_name ||= `${name}粉丝福利群`
  return { ...chat, values }
}

/** The members of the business group, which may come as a list. */
export const peopleIn = ({ chat_people }: HeldChat): number | undefined =>
  Array.isArray(chat_people) ? chat_people.length : (chat_people ?? undefined)

/** Undefined where nothing tells it. */
export function hasBusinessGroup(chat: HeldChat): boolean | undefined {
  const people = peopleIn(chat)
  return people === undefined ? !!chat.chat_id || undefined : Number(people) > 0
}

/** An expiry of 0 means "never" for the platform, and "not opened" for everybody else. */
export const isServiceActive = (expiry: number | undefined, owner: ScrmOwner | undefined, now: number) =>
  (expiry ?? 0) > now || (expiry === 0 && owner?.scope === 'platform')

/** The chosen chats in list order. Ids that may lie on pages not yet loaded stay chosen. */
export function chosenChatIds(chosen: readonly string[], loaded: readonly { id: string }[], noMore: boolean) {
  const loadedIds = loaded.map(({ id }) => id)
  const unseen = noMore ? [] : chosen.filter((id) => !loadedIds.includes(id))
  return [...loadedIds.filter((id) => chosen.includes(id)), ...unseen]
}

export interface BalanceSource {
  title: string
  mod: number
  balance: Amount
}

/** Takeout, agent and SCRM. */
const payingModules = [2, 4, 5]

export const areaBalances = ({ mod, mod_list }: Pick<AgentArea, 'mod' | 'mod_list'>): BalanceSource[] =>
  (mod_list ?? [])
    .map(({ title, balance }, index) => ({ title, balance, mod: mod?.[index] ?? 0 }))
    .filter((source) => payingModules.includes(source.mod))
