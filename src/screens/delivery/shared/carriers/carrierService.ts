/*
 * Gives two back ends one interface for carrier work, so a caller picks a service object and
 * needn't know whose API answers. Differences between the answers are levelled here, before
 * citiesIn turns them into a list of cities. The Shansong authorisation works with either service.
 */
import {
  bindCc,
  bindKfw,
  createTeamCity,
  fetchShansongUrl,
  fetchTeamCity,
  unbindCc,
  unbindKfw,
  type CarrierAccount,
} from '@/api/DeliveryApi'
import {
  bindSvCc,
  bindSvKfw,
  createSvTeamCity,
  fetchSvShansongUrl,
  fetchSvTeamCity,
  unbindSvCc,
  unbindSvKfw,
} from '@/api/SvTeamApi'
import { openAddress } from '@/core/browser'
import { notifySuccess } from '@/core/notice'
import { refuseAnswer } from '@/core/request'
import { sleep } from '@/core/tools'
import { cityBlocks, citiesIn, recordOf, type CityBlock, type TeamCity } from './cities'
import type { TeamKeeper } from './credentials'

export type AccountBlock = 'cc_values' | 'kfw_values'

/** How one back end deals with the carriers on a team's behalf. */
export interface CarrierService {
  keeper: TeamKeeper
  fetchShansongUrl: typeof fetchShansongUrl
  fetchCities: (id: number, block: CityBlock) => Promise<TeamCity[]>
  saveCity: (city: TeamCity & { id: number }) => Promise<unknown>
  /** The notice after `saveCity`, if any. */
  citySaved?: string
  /**
   * Only these two blocks are bound by account, and the Record types demand a call for each of
   * them in both directions.
   */
  bind: Record<AccountBlock, (account: CarrierAccount) => Promise<unknown>>
  unbind: Record<AccountBlock, (team: { id: number }) => Promise<unknown>>
}

export const platformCarriers: CarrierService = {
  keeper: 'platform',
  fetchShansongUrl,
  fetchCities: async (id, block) => citiesIn(await fetchTeamCity({ id }), block),
  saveCity: createTeamCity,
  citySaved: '城市已保存，记得提交哦',
  bind: { cc_values: bindCc, kfw_values: bindKfw },
  unbind: { cc_values: unbindCc, kfw_values: unbindKfw },
}

export const svCarriers: CarrierService = {
  keeper: 'sv',
  fetchShansongUrl: fetchSvShansongUrl,
  // The answer keeps Shansong's cities in ss_data, so they are renamed for citiesIn. UU records
  // are cut to the city name; two counties of one city then share a key and become one entry.
  async fetchCities(id, block) {
    const answer = await fetchSvTeamCity({ id, types: cityBlocks[block] })
    // This service knows no counties.
    const uu_data = answer?.uu_data?.map((city) => recordOf(city).city_name)
    return citiesIn({ ...answer, shansong_data: answer?.ss_data, uu_data }, block)
  },
  saveCity: createSvTeamCity,
  bind: { cc_values: bindSvCc, kfw_values: bindSvKfw },
  unbind: { cc_values: unbindSvCc, kfw_values: unbindSvKfw },
}

const timeToReadNotice = 1000

/** Opens Shansong's own page, on which the operator authorises the team. */
export async function authoriseShansong(service: CarrierService, id: number) {
  const url = (await service.fetchShansongUrl({ id }))?.url
  // Stopping here, before the notice, keeps a missing address from being announced as a success.
  if (!url) throw refuseAnswer('未获取到闪送授权地址，请稍后重试')
  notifySuccess('授权成功后请编辑该团队选择对应城市', '成功', 2000)
  // The pause leaves the notice on view before the other page opens.
  await sleep(timeToReadNotice)
  openAddress(url)
}
