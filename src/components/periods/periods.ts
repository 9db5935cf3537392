import type { WorkPeriod } from '@/api/records/merchant'
import type { CodeTable } from '@/core/codeTable'

export const weekdays: CodeTable = {
  1: { title: '周一' },
  2: { title: '周二' },
  3: { title: '周三' },
  4: { title: '周四' },
  5: { title: '周五' },
  6: { title: '周六' },
  7: { title: '周日' },
}

export const emptyPeriod = (): WorkPeriod => ({ s: '', e: '' })
export const wholeDay = (): WorkPeriod => ({ s: '00:00', e: '23:59' })

/** Gives a period the list of special weekdays that it may lack. An empty one means every day. */
export const withWeekList = (period: WorkPeriod): WorkPeriod => ({ ...period, week_list: period.week_list ?? [] })

/** Whether a period lacks its start or its end. Their order is free: a period may pass midnight. */
export const hasIncompletePeriod = (periods: readonly WorkPeriod[] | null | undefined) =>
  !!periods?.some(({ s, e }) => !s || !e)

/** A typed time ("9", "930", "9：30", "09 : 30", "9.30", "9点半") as "HH:mm"; nothing when it is no time of day. */
export function parseTimeOfDay(text: string): string | undefined {
  const compact = text
    .normalize('NFKC')
    .replace(/\s|分$/g, '')
    .replace(/[.。点时]/, ':')
    .replace(/:半$/, ':30')
  const [, hours, minutes = ''] = /^(\d\d?)(?::(\d{0,2}))?$/.exec(compact) ?? /^(\d\d?)(\d\d)$/.exec(compact) ?? []
  // How people write the end of a day.
  if (hours === '24' && !Number(minutes)) return wholeDay().e
  if (!hours || Number(hours) > 23 || Number(minutes) > 59) return undefined
  return `${hours.padStart(2, '0')}:${minutes.padStart(2, '0')}`
}
