import type { MemberGroup } from '@/api/MemberApi'

/** A new group has no title until one is typed. */
export type GroupForm = Partial<MemberGroup> & { id: number }

export const blankGroup: GroupForm = { id: 0, title: undefined, icon: '' }

/** The back end wants each group with these, though no screen shows them, and its list may hold numbers as text. */
export const toStored = (group: GroupForm): GroupForm => ({
  ...group,
  names: group.names ?? '',
  level: Math.trunc(Number(group.level)) || 0,
  score: Number(group.score) || 0,
  order_price: Number(group.order_price) || 0,
  order_num: group.order_num ?? 0,
  disabled: group.disabled ?? 0,
})
