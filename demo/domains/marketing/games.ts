import type { LuckyDraw, LuckyDrawPrize, PrizeRecord } from '@/api/MarketingApi'
import { ClientChannel } from '@/api/codes/channel'
import { Flag } from '@/api/codes/flag'
import { DrawGame, DrawScope, PrizeType, WonPrizeStatus } from '@/api/codes/luckyDraw'
import { ActivityStatus, Crowd } from '@/api/codes/marketing'
import { many, now, number, page, Refusal, remove, Table, type Call, type Dice, type Domain } from '../../kit'
import type { Records } from '../../platform'
import { briefMerchant } from '../merchants/merchantRecords'
import { areaItem, inSight, person } from './marketing'

type DrawRow = Omit<LuckyDraw, 'id'> & { id: number; merchant_id: number; area_id: number }

declare module '../../platform' {
  interface Records {
    luckyDraws: Table<DrawRow>
    prizeRecords: Table<Omit<PrizeRecord, 'member'>>
  }
}

const day = 86400
/** Clockwise around the button of a grid. */
const ring = ['00', '10', '20', '21', '22', '12', '02', '01']

/** Prizes without an id get the next ones of the platform. */
function withPrizeIds(records: Records, prizes: LuckyDrawPrize[] = []) {
  let lastId = Math.max(0, ...records.luckyDraws.rows.flatMap((draw) => draw.prizes?.map(({ id }) => id ?? 0) ?? []))
  return prizes.map((prize) => ({ ...prize, id: prize.id || ++lastId }))
}

function seedDraws(records: Records) {
  const offers: [title: string, odds: number, types: number, more?: Partial<LuckyDrawPrize>][] = [
    ['五元红包', 20, PrizeType.redPacket, { prize_id: 1 }],
    ['100积分', 30, PrizeType.balance, { score: 100 }],
    ['定制保温杯', 1, PrizeType.custom, { is_draw_down: Flag.on, limit_times: 50 }],
    ['谢谢参与', 30, PrizeType.custom],
    ['两元余额', 9, PrizeType.balance, { balance: 2 }],
    ['招牌小吃', 5, PrizeType.custom, { is_draw_down: Flag.on }],
    ['20积分', 4.5, PrizeType.balance, { score: 20 }],
    ['免单一次', 0.5, PrizeType.custom, { is_draw_down: Flag.on, limit_times: 3 }],
  ]
  const prizes = (count: number) =>
    offers.slice(0, count).map(([title, odds, types, more], index) => ({
      title,
      image: `demo/dish-${String(index * 3 + 3).padStart(2, '0')}.webp`,
      odds,
      types,
      limit_times: 0,
      is_draw_down: Flag.off,
      values: JSON.stringify({
        is_remark: more?.is_draw_down ?? Flag.off,
        label: '🎉恭喜您获得🎉',
        url: '',
        receive_label: '收下',
        x: Number(ring[index]![0]),
        y: Number(ring[index]![1]),
      }),
      ...more,
    }))
  const past = { status: ActivityStatus.ended, start_at: now() - 70 * day, end_at: now() - 40 * day }
  const weekendEvenings = {
    is_week: Flag.on,
    week_list: [6, 7],
    is_period: Flag.on,
    period_at: [{ s: '17:00', e: '21:00' }],
  }
  const ofShop = { select: DrawScope.ownGoods, channel: [ClientChannel.wechatAccount, ClientChannel.wechatMiniProgram] }
  const { wheel, grid, slotMachine, whatToEat } = DrawGame
  const draws: [title: string, types: number, merchant_id: number, more: Partial<DrawRow>][] = [
    ['积分大转盘', wheel, 0, { prizes: prizes(6) }],
    ['今天吃什么', whatToEat, 0, { score: 0, desc: '拿不定主意？摇一摇' }],
    ['老街九宫格', grid, 1, { prizes: prizes(8), ...ofShop }],
    ['周末老虎机', slotMachine, 0, { prizes: prizes(4), crowd: Crowd.platformMembers, area_id: 1, ...weekendEvenings }],
    ['夜宵吃哪家', whatToEat, 0, { score: 0, select: DrawScope.chosenShops, select_ids: [1, 2, 7, 10, 17, 23] }],
    ['中秋九宫格', grid, 0, { prizes: prizes(8), ...past }],
    ['开学季转盘', wheel, 0, { prizes: prizes(4), status: ActivityStatus.revoked, crowd: Crowd.students }],
    ['本店吃点啥', whatToEat, 1, { score: 0, ...ofShop }],
    ['周年庆转盘', wheel, 1, { prizes: prizes(4), ...ofShop, ...past }],
  ]
  records.luckyDraws = new Table()
  for (const [title, types, merchant_id, more] of draws)
    records.luckyDraws.add({
      title,
      types,
      merchant_id,
      area_id: records.merchants.find(merchant_id)?.area_id ?? 0,
      status: ActivityStatus.running,
      desc: '每人每天可免费抽一次',
      score: 50,
      limit_type: 2,
      limit_times: 3,
      free_type: 2,
      free_times: 1,
      crowd: Crowd.everybody,
      chat_list: [],
      select: DrawScope.allShops,
      select_ids: [],
      scene: [1],
      is_show: 1,
      start_at: now() - 9 * day,
      end_at: now() + 21 * day,
      is_week: Flag.off,
      week_list: [],
      is_period: Flag.off,
      period_at: [{ s: '00:00', e: '23:59' }],
      channel: [1, 2, 3, 4],
      values: '{}',
      ...more,
      prizes: withPrizeIds(records, more.prizes),
    })
}

/** The first draw has enough records for an export of many pages. */
function seedPrizeRecords(records: Records, dice: Dice) {
  records.prizeRecords = new Table([], ({ lucky_id }, { luckyDraws }) => [luckyDraws.get(lucky_id)])
  const { issuing, waiting, issued, failed } = WonPrizeStatus
  const winners = Array.from({ length: 45 }, () => dice.whole(1, records.members.rows.length))
  for (const draw of records.luckyDraws.rows.filter(({ types }) => types !== DrawGame.whatToEat)) {
    const count = draw.id === 1 ? 1120 : 24
    const spacing = Math.floor((Math.min(now(), draw.end_at) - draw.start_at) / (count + 1))
    for (let index = 0; index < count; index++) {
      const { title = '', image, is_draw_down } = draw.prizes![[1, 2, 0, 2][index % 4]!]!
      const member = records.members.get(winners[(index + draw.id) % winners.length])
      const byHand = is_draw_down === Flag.on
      records.prizeRecords.add({
        lucky_id: draw.id,
        prize: { title, image },
        member_id: member.id,
        created_at: draw.start_at + (index + 1) * spacing,
        status: byHand ? ([waiting, waiting, issuing, failed][Math.floor((count - 1 - index) / 2)] ?? issued) : issued,
        remark: byHand
          ? `姓名：${member.user_name}；电话：${member.mobile}；地址：滨江路${index + 8}号 2 栋前台代收`
          : '',
      })
    }
  }
}

function drawList(call: Call) {
  const { start_at, end_at, ...query } = call.input
  const rows = call.records.luckyDraws.rows.filter(
    (draw) =>
      inSight(call, draw) &&
      draw.end_at >= number(start_at) &&
      (!number(end_at) || draw.start_at <= number(end_at)) &&
      draw.title.includes(String(query.keyword ?? '')),
  )
  return page(
    rows.reverse().map((draw) => ({ ...draw, area_item: areaItem(call.records, draw.area_id) })),
    { ...query, area_id: number(query.area_id) || '' },
  )
}

function saveDraw(call: Call) {
  const { records, input, merchantId, areaId } = call
  const { id, select_merchant_list: _, ...sent } = (input.item ?? {}) as unknown as LuckyDraw
  if (!sent.title) throw new Refusal('请填写活动名称')
  const stored = id ? call.own('luckyDraws', id) : undefined
  if (sent.prizes?.some((prize) => prize.id && !stored?.prizes?.some((own) => own.id === prize.id)))
    throw new Refusal('奖品不属于此活动')
  const draw = { ...sent, prizes: withPrizeIds(records, sent.prizes) }
  if (stored) Object.assign(stored, draw)
  else records.luckyDraws.add({ ...draw, merchant_id: merchantId, area_id: areaId })
}

/** From which states a record may move to each. */
const prizeMoves: Record<number, number[]> = {
  [WonPrizeStatus.issuing]: [WonPrizeStatus.waiting],
  [WonPrizeStatus.issued]: [WonPrizeStatus.issuing, WonPrizeStatus.waiting],
}

export const games: Domain = {
  seed(records, dice) {
    seedDraws(records)
    seedPrizeRecords(records, dice)
  },
  forEverybody: {
    'GET merchant/luckyDrawList': drawList,
    'GET merchant/luckyDraw': (call) => {
      const draw = call.readable('luckyDraws', call.input.id)
      const chosen = draw.select === DrawScope.chosenShops ? many(draw.select_ids) : []
      const select_merchant_list = chosen.flatMap((id) => briefMerchant(call.records, number(id)) ?? [])
      return { item: { ...draw, select_merchant_list } }
    },
    'POST merchant/luckyDraw': saveDraw,
    'PUT merchant/luckyDrawStatus': (call) => {
      call.own('luckyDraws', call.input.id).status = number(call.input.status)
    },
    'DELETE merchant/luckyDraw': remove('luckyDraws'),
    'GET merchant/luckyDrawLogList': ({ records, input }) => {
      const { items, total } = page([...records.prizeRecords.rows].reverse(), input)
      return { items: items.map((one) => ({ ...one, member: person(records, one.member_id) })), total }
    },
    'POST merchant/luckyDrawLog': ({ own, input }) => {
      const won = own('prizeRecords', input.id)
      if (!prizeMoves[number(input.status)]?.includes(won.status)) throw new Refusal('当前状态不可修改')
      won.status = number(input.status)
    },
  },
}
