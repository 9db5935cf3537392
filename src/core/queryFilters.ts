import { watch } from 'vue'
import { useRoute, useRouter, type LocationQuery } from 'vue-router'

/** Query keys that belong to the console itself, the sign-in token among them. They never reach a list's request. */
const consoleKeys = ['changeSource', 'safeToken', 'source', 'mid', 'aid', 'area', 'redirect', 'noGoBack']

/** The filters of an address, each with at least one non-empty value. */
export type AddressFilters = Record<string, string[]>

/** A filter control with state outside `listQuery`, such as a keyword box or a date range. */
export interface AddressControl {
  /** Resets the control, shows its own fields of `given`, and returns the other fields. */
  preset: (given: AddressFilters) => AddressFilters
}

export function addressFilters(query: LocationQuery): AddressFilters {
  return Object.fromEntries(
    Object.keys(query)
      .filter((key) => !consoleKeys.includes(key))
      .sort()
      .map((key) => [key, [query[key]].flat().filter((value): value is string => !!value)] as const)
      .filter(([, values]) => values.length),
  )
}

/**
 * Types an address's texts like the list's initial filters. Digits become a number, so that a select shows their label,
 * unless the filter starts as a text or isn't declared. A text that can't be a number field's value is dropped.
 */
export function filtersOf(given: AddressFilters, initial: object): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(given).flatMap(([key, texts]) => {
      const start: unknown = Reflect.get(initial, key)
      const mayBeNumber = key in initial && typeof start !== 'string'
      const values = texts
        .map((text) => (mayBeNumber && /^-?\d{1,15}$/.test(text) ? Number(text) : text))
        .filter((value) => typeof start !== 'number' || typeof value === 'number')
      if (!values.length) return []
      return [[key, values.length > 1 || Array.isArray(start) ? values : values[0]]]
    }),
  )
}

/** The state of a history entry that was followed before, or that a tab makes: its screen stays as it was left. */
export const asLeft = (address: string) => ({ asLeft: address })
const isAsLeft = (address: string) => (history.state as { asLeft?: string } | null)?.asLeft === address

/** Calls `onChange` when a link brings this screen filters, also the same ones once more; a return to it doesn't. */
export function watchAddressFilters(onChange: (given: AddressFilters) => void) {
  const { path: ownPath, query, fullPath } = useRoute()
  const initial = addressFilters(query)
  let key = JSON.stringify(initial)
  const noteFollowed = (address: string) => history.replaceState({ ...history.state, ...asLeft(address) }, '')
  noteFollowed(fullPath)

  // While it is hidden, a screen's own route stays as it was.
  watch(useRouter().currentRoute, (to, from) => {
    if (to.path !== ownPath) return
    const given = addressFilters(to.query)
    const isLinkFromElsewhere = from.path !== ownPath && Object.keys(given).length > 0 && !isAsLeft(to.fullPath)
    noteFollowed(to.fullPath)
    if (JSON.stringify(given) === key && !isLinkFromElsewhere) return
    key = JSON.stringify(given)
    onChange(given)
  })
  return initial
}
