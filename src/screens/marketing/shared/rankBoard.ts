/*
 * Reads the ranking either live or for today and hands its rows on as places. `isLive` picks the
 * request as well as the key of the read, so the two must change together.
 */
import { computed, ref } from 'vue'
import { fetchCompeteMerchantList, type CompeteRank } from '@/api/ConfigApi'
import { funDate } from '@/components/statistics/period'
import { rowsIn } from '@/core/list'
import { keepFresh, useRead, type ReadOptions } from '@/core/read'

/** The board of the paid ranking, for RankBoard. The live one is filled up to `placeCount` with open places. */
export function useRankBoard(placeCount: () => number, options: Pick<ReadOptions, 'main'> = {}) {
  const isLive = ref(true)
  const read = useRead(
    async () => {
      const answer = await fetchCompeteMerchantList(isLive.value ? undefined : { analysis_at: funDate(0) })
      return answer && rowsIn(answer)
    },
    { of: () => (isLive.value ? 'live' : 'today'), ...options },
  )
  keepFresh(read)
  const places = computed<Partial<CompeteRank>[]>(() => {
    const held = read.data.value ?? []
    // With 10 places and 7 rows held, 3 empty objects follow. More rows than places add none and
    // cut none off.
    const open = isLive.value ? Math.max(0, placeCount() - held.length) : 0
    return [...held, ...Array.from({ length: open }, () => ({}))]
  })
  return { isLive, read, places }
}

export type RankBoardState = ReturnType<typeof useRankBoard>
