import type { DeliveryTeam } from '@/api/DeliveryApi'
import { DeliveryFeeType, DeliveryTeamType } from '@/api/codes/delivery'
import { Flag } from '@/api/codes/flag'
import { withTypedIds } from '../shared/carriers/credentials'

export type TeamForm = Omit<DeliveryTeam, 'id'> & { id?: number }

export const blankTeam = (): TeamForm => ({
  title: '',
  thumb: '',
  mobile: '',
  principal: '',
  status: 1,
  types: DeliveryTeamType.platform,
  pay_source: 0,
  area_id: 0,
  bg_color: '#fead00',
  color: '#000',
  delivery_type: DeliveryFeeType.fixed,
  area_list: [],
  is_open: Flag.off,
  is_turn_hub: Flag.off,
  turn_hub_address: 0,
  platform_push_rake: {},
  isv_push_rake: {},
})

/** A team that is open to the whole platform names no area. */
export function teamUpdate(form: TeamForm, id: number) {
  const { area_id, ...team } = withTypedIds(form, 'platform')
  return { ...team, ...(team.is_open !== Flag.on && { area_id }), id }
}
