import { endOfDay, startOfDay, type DateRange } from '@/core/dateRange'

/** Today and the seven days before it, up to the last whole second. */
export const initialLedgerRange = (): DateRange => [startOfDay(7), endOfDay() - 999]
