import type { SvTeam } from '@/api/SvTeamApi'
import { DeliveryFeeType, DeliveryTeamType } from '@/api/codes/delivery'
import { wholeDay, withWeekList } from '@/components/periods/periods'
import { withCredentials } from '@/screens/delivery/shared/carriers/credentials'
import { areaIdOf, areaOfNewTeam } from '@/screens/delivery/shared/teamCodes'

export type SvTeamForm = Partial<SvTeam>

/** The reduced editor knows no carrier after this one. */
export const lastReducedCarrier = 9
/** Only a stored team of these kinds may be given another type. */
export const retypableKinds = [1, 3, 9]

export const blankSvTeam = (): SvTeamForm => ({
  title: '',
  thumb: '',
  mobile: '',
  principal: '',
  status: 1,
  types: DeliveryTeamType.platform,
  area_id: areaOfNewTeam(),
  bg_color: '#fead00',
  color: '#000',
  delivery_type: DeliveryFeeType.fixed,
  area_list: [],
  platform_push_rake: {},
  isv_push_rake: {},
})

/** Adds what the form needs. The reduced editor leaves the blocks that it doesn't know as they are stored. */
export function toSvTeamForm(stored: SvTeamForm, reduced: boolean): SvTeamForm {
  const noRule = () => (reduced ? {} : { rake_method: 0 })
  const form = {
    ...withCredentials(stored, 'sv'),
    area_id: areaIdOf(stored),
    platform_push_rake: stored.platform_push_rake ?? noRule(),
    isv_push_rake: stored.isv_push_rake ?? noRule(),
    work_at: (stored.work_at?.length ? stored.work_at : [wholeDay()]).map(withWeekList),
  }
  if (!reduced) return form
  Object.assign(form.make_values!, { is_mod: stored.make_values?.is_mod })
  return { ...form, cc_values: stored.cc_values, kfw_values: stored.kfw_values }
}

export const svTeamProblem = (form: SvTeamForm, isNew: boolean) =>
  isNew && !form.app_id ? '请选择团队类型' : undefined
