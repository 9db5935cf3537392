import type { LocationQuery, LocationQueryValue } from 'vue-router'

/** What an address carries for the console itself, a sign-in among them: none of it belongs into a list's query. */
export const entryKeys = ['changeSource', 'safeToken', 'source', 'mid', 'aid', 'area', 'redirect', 'noGoBack']

type FilterValue = string | number | (string | number)[]
const isText = (value: LocationQueryValue): value is string => !!value

/** The filters that a link presets. Fields of numbers get numbers, so that their selects show them; what is none is left out. */
export function filtersOf(query: LocationQuery, numbers: readonly string[]): Record<string, FilterValue> {
  return Object.fromEntries(
    Object.entries(query).flatMap(([key, given]) => {
      const texts = [given].flat().filter(isText)
      const values = numbers.includes(key) ? texts.map(Number).filter(Number.isFinite) : texts
      return entryKeys.includes(key) || !values.length ? [] : [[key, values.length > 1 ? values : values[0]!]]
    }),
  )
}
