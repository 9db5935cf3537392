/*
 * Supplies the top ten riders and merchants for a chosen figure and span of days. Each kind asks
 * its own statistic and maps the answer to the same `RankedRow`, so one panel can show both;
 * `useRanking` holds the choice and reads the rows for it.
 */
import { reactive } from 'vue'
import { fetchDeliveryStatistic } from '@/api/DeliveryApi'
import { fetchMerchantOrderStatistic } from '@/api/OrderApi'
import { lastDays } from '@/components/statistics/period'
import { rowsIn } from '@/core/list'
import { add } from '@/core/money'
import { useRead } from '@/core/read'

export interface RankedRow {
  picture?: string
  name?: string
  mobile?: string
  figure: number
  unit: string
}

interface RankingKind<Sort extends string> {
  title: string
  icon: string
  /** The screen with the whole ranking. */
  more: string
  /** The first is chosen at the start. */
  sorts: Record<Sort, string>
  /**
   * Undefined stands for a request without an answer, which is kept apart from an answer with no
   * rows.
   */
  fetchRows: (sort: Sort, daysBack: number) => Promise<RankedRow[] | undefined>
}

const topTen = (daysBack: number) => ({ page: 1, limit: 10, ...lastDays(daysBack) })

export const riderRanking: RankingKind<'success_num' | 'delivery_km'> = {
  title: '骑手排行',
  icon: 'delivery',
  more: '/takeout/data/delivery/index',
  sorts: { success_num: '完成单量', delivery_km: '配送里程' },
  async fetchRows(sort, daysBack) {
    // The key is built from the sort, as in `sort_delivery_km: 1`. Nothing is sorted here, so the
    // ranks are those of the answer.
    const answer = await fetchDeliveryStatistic({ ...topTen(daysBack), [`sort_${sort}`]: 1 })
    if (!answer) return
    return rowsIn(answer).map((row) => ({
      picture: row.deliverer?.avatar,
      name: row.deliverer?.names,
      mobile: row.deliverer?.mobile,
      figure: add(row[sort]),
      unit: sort === 'delivery_km' ? 'km' : '单',
    }))
  },
}

export const merchantRanking: RankingKind<'transaction_money' | 'order_num'> = {
  title: '商户排行',
  icon: 'merchant',
  more: '/takeout/finance/index',
  sorts: { transaction_money: '营业额', order_num: '订单量' },
  async fetchRows(sort, daysBack) {
    // The keys of `sorts` serve twice, in the name of the sort field and as the field read from
    // each row, so they must fit both.
    const answer = await fetchMerchantOrderStatistic({ ...topTen(daysBack), is_group: 1, [`sort_${sort}`]: 1 })
    if (!answer) return
    return rowsIn(answer).map((row) => ({
      picture: row.merchant?.thumb,
      name: row.merchant?.title,
      mobile: row.merchant?.mobile,
      figure: add(row[sort]),
      unit: sort === 'transaction_money' ? '元' : '单',
    }))
  },
}

/** The state of a RankingPanel. */
export function useRanking<Sort extends string>({ fetchRows, ...kind }: RankingKind<Sort>, allowed: boolean) {
  // Keys keep the order in which they were written, so the first sort of a kind is its default;
  // `sorts` must not be empty.
  const choice = reactive({ sort: Object.keys(kind.sorts)[0]!, daysBack: 0 })
  // The choice is looked up when the read runs, so each read uses the current sort and days.
  const read = useRead(() => fetchRows(choice.sort as Sort, choice.daysBack), { of: () => allowed })
  return { ...kind, choice, read }
}

export type Ranking = ReturnType<typeof useRanking<string>>
