import type { NamedCity, TeamCities } from '@/api/records/deliveryNetwork'

/** The carriers whose teams serve one chosen city, with their team kind. */
export const cityBlocks = { shansong_values: 5, uu_values: 6, dada_values: 7 }
export type CityBlock = keyof typeof cityBlocks

/** A city in the fields that are sent, and that the carrier's block keeps. */
export interface TeamCity {
  city_name: string
  county_name?: string
  city_code?: string
}

export const cityTitle = ({ city_name, county_name }: Partial<TeamCity>) => [city_name, county_name].join(' ').trim()
export const cityKey = (city: Partial<TeamCity>) => (city.city_name ? `${cityTitle(city)}|${city.city_code ?? ''}` : '')

export const recordOf = (city: NamedCity): TeamCity => (typeof city === 'string' ? { city_name: city } : city)

/** One carrier's cities, each once. */
export function citiesIn(answer: TeamCities | undefined, block: CityBlock): TeamCity[] {
  const read: Record<CityBlock, () => TeamCity[] | undefined> = {
    shansong_values: () => answer?.shansong_data?.map(recordOf).map(({ city_name }) => ({ city_name })),
    uu_values: () => answer?.uu_data?.map(recordOf).map(({ city_name, county_name }) => ({ city_name, county_name })),
    dada_values: () =>
      answer?.dada_data?.map((city) => ({
        city_name: city.CityName || city.city_name || '',
        city_code: city.CityCode || city.city_code,
      })),
  }
  const named = read[block]()?.filter(({ city_name }) => city_name) ?? []
  return [...new Map(named.map((city) => [cityKey(city), city])).values()]
}
