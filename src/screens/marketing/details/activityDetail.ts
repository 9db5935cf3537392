import { useRoute } from 'vue-router'
import { onShownAgain } from '@/core/keptScreen'
import { useRead } from '@/core/read'
import type { Reply } from '@/core/request'
import { parseTime } from '@/core/time'
import type { Terms } from '../form/activityTerms'

/** Reads the activity of the route's id. The id 0 asks for the running one, and may be answered without an `id`. */
export function useActivityDetail<Shown extends { id?: number }>(read: (query: { id: number }) => Reply<Shown>) {
  const routeId = Number(useRoute().params.id) || 0
  let id = routeId
  const detail = useRead(
    async () => {
      const activity = await read({ id })
      // Stays with this activity once it is revoked, and so no longer the running one.
      id = activity?.id || id
      return activity
    },
    { main: true },
  )
  onShownAgain(() => {
    id = routeId
    return detail.load()
  })
  return detail
}

const secondsPerDay = 86400

export function runTimeText({ start_at, end_at }: Terms) {
  if (!start_at || !end_at) return '-'
  const [start, end] = [start_at, end_at].map((moment) => parseTime(moment, '{y}-{m}-{d} {h}:{i}'))
  return `${start} ~ ${end}（共计${Math.floor((end_at - start_at) / secondsPerDay) + 1}天）`
}
