import type { BasicStat, MerchantStat } from '@/api/ModApi'
import { Dice, now, number, type Call, type Domain } from '../../kit'

const hour = 3600
const day = 24 * hour
/** How busy the apps are at each hour of the day, midnight first. */
const rhythm = [2, 1, 0, 0, 0, 1, 4, 9, 12, 10, 16, 38, 42, 22, 12, 11, 14, 30, 44, 36, 24, 17, 11, 6]
/** What share of the customers each channel has. */
const channels: Record<number, number> = { 0: 1, 1: 0.16, 2: 0.52, 3: 0.07, 4: 0.15, 8: 0.07, 9: 0.03 }

const startOf = (seconds: number) => new Date(seconds * 1000).setHours(0, 0, 0, 0) / 1000

/** Use of the client apps in a time that starts at `at`: the same figures whenever somebody asks. */
function use(at: number, length: number, share: number): BasicStat {
  const dice = new Dice(at)
  const load = length >= day ? (length / day) * 420 : rhythm[new Date(at * 1000).getHours()]!
  const uv = Math.round(load * share * (0.85 + dice.next() * 0.3))
  const launch_times = Math.round(uv * 1.7)
  return {
    analysis_at: at,
    new: Math.round(uv * 0.06),
    uv,
    pv: uv * 9,
    launch_times,
    bounce_times: Math.round(launch_times * (0.14 + dice.next() * 0.08)),
    share_times: Math.round(uv * 0.04),
    visit: Math.round(uv * 1.4),
    order: Math.round(uv * 0.42),
    stay_duration: launch_times * dice.whole(130, 190),
  }
}

/** The periods of a query, newest first: by day, week, month or hour. */
function periods({ input }: Call) {
  const length = [day, 7 * day, 30 * day, hour][number(input.stat_type)] ?? day
  const [start, end] = [number(input.start_at) || now() - 7 * day, Math.min(number(input.end_at) || now(), now())]
  const all: [number, number][] = []
  for (let at = length === hour ? start - (start % hour) : startOf(start); at <= end; at += length)
    all.push([at, length])
  return all.reverse()
}
/** Usage is reported for complete periods only: a week by its last day, a month by its first. */
function completePeriods(call: Call): [at: number, length: number][] {
  const all = periods(call)
  const yesterday = startOf(now() - day)
  const length = all[0]?.[1] ?? day
  if (length <= day) return all.filter(([at]) => at + length <= now())
  if (length === 7 * day) return all.map((_, weeks) => [yesterday - weeks * length, length])
  const today = new Date()
  return all.map((_, months) => [new Date(today.getFullYear(), today.getMonth() - 1 - months).getTime() / 1000, length])
}
const shareOf = ({ input }: Call) => (channels[number(input.channel)] ?? 0.02) * (number(input.area_id) ? 0.4 : 1)

const pages = [
  'pages/index/index',
  'pages/merchant/goodsList',
  'pages/order/confirm',
  'pages/order/list',
  'pages/mine/index',
  'pages/order/detail',
  'pages/search/index',
  'pages/address/list',
]

export const clientUse: Domain = {
  forEverybody: {
    'GET mod/merchantStat': (call) => {
      const { records, merchantId } = call
      const orders = records.orders.rows.filter((one) => one.merchant_id === merchantId)
      // The console shows complete hours. The orders of the running one count with the last of them: today's add up.
      const lastHour = now() - (now() % hour) - hour
      return {
        items: periods({ ...call, input: { ...call.input, stat_type: 3 } })
          .reverse()
          .flatMap(([at]): MerchantStat | [] => {
            const until = at === lastHour ? Infinity : at + hour
            const order = orders.filter((one) => one.order_time >= at && one.order_time < until).length
            const visit = order * 3 + Math.round(rhythm[new Date(at * 1000).getHours()]! / 6)
            return visit
              ? {
                  analysis_at: at,
                  merchant_id: merchantId,
                  show: visit * 6,
                  visit,
                  order,
                  share_times: Math.round(visit / 14),
                  stay_duration: visit * 95,
                }
              : []
          }),
      }
    },
  },
  forAgentsAndPlatform: {
    'GET mod/basicStat': (call) => ({
      items: completePeriods(call).map(([at, length]) => use(at, length, shareOf(call))),
    }),
    'GET mod/retainedStat': (call) => {
      const users = periods(call).reduce((sum, [at, length]) => sum + use(at, length, shareOf(call)).uv, 0)
      const fading = (first: number) =>
        Object.fromEntries(
          [1, 2, 3, 4, 5, 6, 7, 14, 30].map((later) => [later, Math.round((users * first) / Math.sqrt(later))]),
        )
      const spread = (shares: Record<string, number>) =>
        Object.fromEntries(Object.entries(shares).map(([key, share]) => [key, Math.round(users * share)]))
      return {
        new_retained: fading(0.03),
        active_retained: fading(0.45),
        scene: spread({ 1001: 0.34, 1089: 0.28, 1011: 0.14, 1007: 0.12, 1043: 0.07, 1037: 0.05 }),
        page_stick: spread({ 1: 0.18, 2: 0.14, 3: 0.16, 4: 0.12, 5: 0.28, 10: 0.12 }),
        stay_stick: spread({ 0: 0.06, 5: 0.08, 10: 0.12, 20: 0.14, 30: 0.16, 50: 0.26, 100: 0.18 }),
      }
    },
    'GET mod/pageStat': (call) => {
      const visits = periods(call).reduce((sum, [at, length]) => sum + use(at, length, shareOf(call)).pv, 0)
      return {
        items: pages.map((url, at) => {
          const times = Math.round((visits * 0.4) / (at + 1))
          return {
            url,
            times,
            launch_times: Math.round(times * (at ? 0.05 : 0.6)),
            bounce_times: Math.round(times * 0.1),
            stay_duration: times * (12 + at * 3),
            share_times: Math.round(times * 0.01),
          }
        }),
      }
    },
    'GET mod/errorStat': ({ input }) => ({
      items: [
        { channel: 2, times: 14, recent_time: now() - 4200, url: 'pages/order/confirm', info: 'request:fail timeout' },
        {
          channel: 4,
          times: 6,
          recent_time: now() - 19000,
          url: 'pages/merchant/goodsList',
          info: "TypeError: Cannot read property 'price' of undefined\n    at goodsList.js:214",
        },
        {
          channel: 8,
          times: 2,
          recent_time: now() - 86000,
          url: 'pages/address/list',
          info: 'getLocation:fail auth deny',
        },
      ].filter((one) => !number(input.channel) || one.channel === number(input.channel)),
    }),
    'GET mod/cityStat': ({ input }) => {
      const { uv } = use(number(input.time) || startOf(now()) - day, day, 1)
      return {
        items: {
          贵阳市: { uv: Math.round(uv * 0.6) },
          广州市: { uv: Math.round(uv * 0.15) },
          上海市: { uv: Math.round(uv * 0.13) },
          北京市: { uv: Math.round(uv * 0.04) },
          武汉市: { uv: Math.round(uv * 0.03) },
          昆明市: { uv: Math.round(uv * 0.03) },
          成都市: { uv: Math.round(uv * 0.02) },
        },
      }
    },
  },
}
