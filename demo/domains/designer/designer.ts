import type { Advertisement, SentNotification } from '@/api/AdvertiseApi'
import { Flag } from '@/api/codes/flag'
import { NoticeReach } from '@/api/codes/reach'
import { AdvertisePlacement, NotifyKind } from '@/api/codes/settings'
import { PartyKind } from '@/api/codes/system'
import {
  change,
  list,
  many,
  now,
  number,
  page,
  Refusal,
  remove,
  save,
  Table,
  text,
  type Domain,
  type Fields,
} from '../../kit'
import { areaOfAgent, isOthers } from '../../rights'
import type { Records } from '../../platform'
import { issueWithNotice } from '../marketing/redPackets'

declare module '../../platform' {
  interface Records {
    advertisements: Table<Advertisement & { shop_id?: number; area_id?: number }>
    sentNotifications: Table<SentNotification>
  }
}

const formulaFunctions: Record<string, (...given: number[]) => number> = {
  ceil: Math.ceil,
  floor: Math.floor,
  round: Math.round,
  max: Math.max,
  min: Math.min,
  gt: (a, b) => Number(a! > b!),
  gte: (a, b) => Number(a! >= b!),
  lt: (a, b) => Number(a! < b!),
  lte: (a, b) => Number(a! <= b!),
}

/** The number that a price formula such as "{{ .num }} * 3 + 2" makes of a form's answers; NaN if it is malformed. */
export function formula(computed: string, form: Fields) {
  const tokens =
    computed
      .replace(/\{\{\s*\.?([\w-]+)\s*\}\}/g, (_, key: string) => `(${number(form[key])})`)
      .match(/\d+(?:\.\d+)?|[a-z]+|\S/g) ?? []
  let at = 0
  const factor = (): number => {
    const token = tokens[at++] ?? ''
    if (token === '-') return -factor()
    const reckon = Object.hasOwn(formulaFunctions, token) && tokens[at] === '(' && formulaFunctions[token]
    if (reckon) {
      const given: number[] = []
      do {
        at++
        given.push(sum())
      } while (tokens[at] === ',')
      return tokens[at++] === ')' ? reckon(...given) : NaN
    }
    if (token !== '(') return Number.parseFloat(token)
    const inner = sum()
    return tokens[at++] === ')' ? inner : NaN
  }
  const product = () => {
    let value = factor()
    while (tokens[at] === '*' || tokens[at] === '/') value = tokens[at++] === '*' ? value * factor() : value / factor()
    return value
  }
  const sum = (): number => {
    let value = product()
    while (tokens[at] === '+' || tokens[at] === '-')
      value = tokens[at++] === '+' ? value + product() : value - product()
    return value
  }
  const result = sum()
  return at === tokens.length ? result : NaN
}

/** How many people a notice reaches. */
function reached(records: Records, { source, select_type, ids, area_id }: Fields) {
  if (number(select_type) === NoticeReach.chosen) return many(ids).length
  const all: { area_id?: number }[] =
    number(source) === PartyKind.merchant
      ? records.merchants.rows
      : number(source) === PartyKind.rider
        ? records.deliverers.rows.map(() => ({}))
        : records.members.rows
  return number(select_type) === NoticeReach.area
    ? all.filter((one) => one.area_id === number(area_id)).length
    : all.length
}

export const designer: Domain = {
  seed(records) {
    const advertisement = (id: number, title: string, types: number, status: number, values: object | string) => ({
      id,
      title,
      types,
      status,
      sort: id,
      values: typeof values === 'string' ? values : JSON.stringify(values),
    })
    const picture = (id: number) => `demo/dish-0${id}.webp`
    const slides = [2, 3].map((id) => ({ title: '', thumb: picture(id), url: '' }))
    const goodsIds = records.goods.rows
      .filter((goods) => goods.merchant_id === 1)
      .slice(0, 3)
      .map(({ id }) => id)
    const ofFirstShop = { shop_id: 1, is_promotion: Flag.on }
    records.advertisements = new Table<Records['advertisements']['rows'][number]>(
      [
        advertisement(1, '下单后领红包', AdvertisePlacement.order, Flag.on, {
          mode: 'single',
          data: { src: picture(1), height: 240 },
        }),
        advertisement(2, '充值送好礼', AdvertisePlacement.recharge, Flag.on, {
          mode: 'banner',
          data: { list: slides, height: 240 },
        }),
        advertisement(3, '扫码点餐推荐', AdvertisePlacement.seating, Flag.off, {
          mode: 'ad',
          duration: 60,
          data: { src: picture(4), h5Id: '1530900001' },
        }),
        advertisement(4, '旧版活动入口', AdvertisePlacement.ordering, Flag.off, '{"mode":'),
        advertisement(5, '本周人气商户', AdvertisePlacement.showcase, Flag.on, { mode: 'merchant', merchant_id: 2 }),
        {
          ...advertisement(6, '招牌三件套', AdvertisePlacement.showcase, Flag.on, {
            mode: 'goodsGroup',
            ids: goodsIds,
          }),
          ...ofFirstShop,
        },
      ],
      ({ shop_id, area_id }) => [{ merchant_id: shop_id, area_id }],
    )
    const sent = (id: number, title: string, source: number, count: number, fail_count: number) => ({
      id,
      notify_type: NotifyKind.app,
      source,
      select_type: NoticeReach.everybody,
      message: { title, keyword1: title },
      created_at: now() - id * 5 * 86400,
      count,
      success_count: count - fail_count,
      fail_count,
    })
    records.sentNotifications = new Table([
      sent(1, '端午节配送时间调整', PartyKind.member, 500, 7),
      sent(2, '新版商户端上线', PartyKind.merchant, 30, 0),
      sent(3, '雨天配送补贴通知', PartyKind.rider, 22, 1),
      {
        ...sent(4, '营业执照即将到期', PartyKind.merchant, 2, 0),
        notify_type: NotifyKind.sms,
        select_type: NoticeReach.chosen,
        ids: [1, 2],
      },
    ])
  },
  forEverybody: {
    'POST diy/sceneTest': ({ input }) => {
      if (!text(input.computed).trim()) return {}
      const result = formula(text(input.computed), (input.form ?? {}) as Fields)
      if (!Number.isFinite(result)) throw new Refusal('公式有误')
      return { result: String(result) }
    },

    'GET advertise/advertiseList': list('advertisements', {
      only: (row, call) => (call.merchantId ? row.shop_id === call.merchantId : !isOthers(call, row)),
    }),
    'POST advertise/advertise': save('advertisements', (call) => ({
      status: Flag.off,
      sort: 0,
      shop_id: call.merchantId,
      area_id: areaOfAgent(call),
    })),
    'PUT advertise/advertise': save('advertisements'),
    'PUT advertise/advertiseStatus': change('advertisements', 'status'),
    'DELETE advertise/advertise': remove('advertisements'),
    'POST advertise/notify': (call) => {
      const { records, input } = call
      const notice = { ...(input.item as Fields) }
      const area_id = areaOfAgent(call)
      if (area_id) Object.assign(notice, { area_id })
      if (area_id && number(notice.select_type) === NoticeReach.everybody) notice.select_type = NoticeReach.area
      if (number(notice.red_id)) issueWithNotice(call, notice)
      if (number(notice.is_notify) === Flag.off) return
      const count = reached(records, notice)
      records.sentNotifications.add({ ...notice, id: 0, created_at: now(), count, success_count: count, fail_count: 0 })
    },
  },
  forAgentsAndPlatform: {
    'GET advertise/notifyList': (call) => {
      const { message, ...query } = call.input
      return page(
        call.records.sentNotifications.rows
          .filter((row) => !isOthers(call, row))
          .filter((row) => Object.values(row.message ?? {}).some((value) => text(value).includes(text(message))))
          .sort((one, other) => other.created_at - one.created_at),
        query,
      )
    },
  },
}
