import { reactive } from 'vue'
import { daysInSeconds, secondsOf, startOfDay, type DateRange } from '@/core/dateRange'
import { isSame } from '@/core/merge'
import { notifyWarning } from '@/core/notice'
import { parseTime } from '@/core/time'

export type Preset = 'today' | 'week' | 'month' | 'picked'
export interface PeriodQuery {
  start_at: number
  end_at: number
}

/** Local midnight so many days from today (negative: before), in Unix seconds. */
export const funDate = (days: number) => startOfDay(-days) / 1000
/** The same day as the statistics name it: "2026-01-31". */
export const dayName = (days: number) => parseTime(funDate(days), '{y}-{m}-{d}')
/** From the midnight so many days back to today's last second. */
export const lastDays = (daysBack: number): PeriodQuery => ({ start_at: funDate(-daysBack), end_at: funDate(1) - 1 })

interface PeriodOptions {
  /** "今天" asks for today alone, or for the week that its comparisons need. With "none" the bar starts on the week. */
  today?: 'alone' | 'withWeek' | 'none'
  /** The day that a link opened the screen for: it stands in for "today" until something else is chosen. */
  linkedDay?: PeriodQuery
  /** How far the week and the month reach before today. */
  daysBack?: { week: number; month: number }
  /** The picker takes times of day too, and offers shortcuts. */
  withTime?: boolean
  /** "选择日期" with an empty picker: warn and read nothing, warn and read the last period, or read it silently. */
  withoutRange?: 'refuse' | 'warn' | 'ignore'
}

/** The state of a PeriodBar. `timeType` and `time` are what the bar shows; `query` is the period in force. */
export function useStatisticsPeriod({
  today = 'alone',
  linkedDay,
  daysBack = { week: 7, month: 30 },
  withTime = false,
  withoutRange = 'refuse',
}: PeriodOptions = {}) {
  const presets: Preset[] = today === 'none' ? ['week', 'month', 'picked'] : ['today', 'week', 'month', 'picked']
  const first = today === 'none' && !linkedDay ? 'week' : 'today'
  const presetDays = { ...daysBack, today: today === 'withWeek' ? daysBack.week : 0 }

  const period = reactive({
    timeType: first as Preset,
    time: null as DateRange | null,
    /** The preset that `query` comes from. */
    applied: first as Preset,
    /** The picked range in force, while `applied` is "picked". The picker may have been emptied since. */
    appliedRange: null as DateRange | null,
  })

  /** Puts the bar's choice in force. False means: don't read. */
  function apply(): boolean {
    const { timeType, time } = period
    if (timeType === 'picked' && !time) {
      if (withoutRange !== 'ignore') notifyWarning('请选择时间段')
      return withoutRange !== 'refuse'
    }
    take()
    return true
  }
  /**
   * For another filter, an export or a recalculation: while the picker is empty, the period in force goes on. True means:
   * other days are in force now, so the screen must read them.
   */
  function applyChosen(): boolean {
    const before = query()
    if (period.timeType !== 'picked' || period.time) take()
    return !isSame(query(), before)
  }
  function take() {
    period.appliedRange = period.timeType === 'picked' ? period.time : null
    period.applied = period.timeType
  }

  /** A preset follows the calendar, so that a screen left open overnight asks for the new day. */
  function query(): PeriodQuery {
    if (period.applied === 'picked') return (withTime ? secondsOf : daysInSeconds)(period.appliedRange) as PeriodQuery
    if (period.applied === 'today' && linkedDay) return { ...linkedDay }
    return lastDays(presetDays[period.applied])
  }

  return Object.assign(period, { presets, withTime, apply, applyChosen, query })
}

export type StatisticsPeriod = ReturnType<typeof useStatisticsPeriod>
