import type { MemberGroup } from '@/api/MemberApi'

/** A new group has no title until one is typed. */
export type GroupForm = Partial<MemberGroup> & { id: number }

export const blankGroup: GroupForm = {
  id: 0,
  names: '',
  icon: '',
  order_price: 0,
  level: 0,
  disabled: 0,
  order_num: 0,
  score: 0,
}

/** The back end takes these as numbers only, whatever its list holds. */
export const withNumbers = (group: GroupForm): GroupForm => ({
  ...group,
  level: Math.trunc(Number(group.level)) || 0,
  score: Number(group.score) || 0,
  order_price: Number(group.order_price) || 0,
})
