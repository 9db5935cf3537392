import type { AddressFilters } from '@/core/queryFilters'

/** For `useList`: a link for "today" asks for what runs from now on. */
export const fromToday = ({ today }: AddressFilters) => (today ? { start_at: Math.floor(Date.now() / 1000) } : {})
