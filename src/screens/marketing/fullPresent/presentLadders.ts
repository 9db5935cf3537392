import type { PresentTier } from '@/api/MarketingApi'
import { PresentKind } from '@/api/codes/marketing'

/** The gifts that cost an amount, which can be shared. */
export const subsidizedGifts = [PresentKind.goods, PresentKind.platformCredit, PresentKind.shopCredit]
export const maxGoods = 3

type Goods = NonNullable<PresentTier['goods']>[number]
export type GivenGoods = Goods & { num?: number }

/** A tier while it is edited. */
export type Ladder = Omit<Partial<PresentTier>, 'goods'> & { full_type: number; goods: GivenGoods[] }

export const newLadder = (): Ladder => ({
  full_type: PresentKind.described,
  goods: [],
  red_id: 0,
  platform_subsidy: 0,
  agent_subsidy: 0,
  desc: '',
})

export const leastQuantity = ({ start_num }: Goods) => start_num || 1

export const toLadder = (tier: PresentTier): Ladder => ({
  ...tier,
  goods: (tier.goods ?? []).map((goods, place) => ({ ...goods, num: tier.quantity_list?.[place] })),
})

/** A stored tier can't be changed: its goods go back as they came, also those that the answer didn't describe. */
export const toTier = (ladder: Ladder): Partial<PresentTier> => ({
  fulfill: ladder.fulfill && Number(ladder.fulfill),
  full_type: ladder.full_type,
  red_id: ladder.red_id ?? 0,
  goods_ids: ladder.goods_ids ?? ladder.goods.map(({ id }) => id),
  quantity_list: ladder.quantity_list ?? ladder.goods.map((goods) => goods.num ?? leastQuantity(goods)),
  balance: ladder.balance ?? 0,
  score: ladder.score ?? 0,
  platform_subsidy: ladder.platform_subsidy ?? 0,
  agent_subsidy: ladder.agent_subsidy ?? 0,
  desc: ladder.desc ?? '',
})

/** The first tier whose gift is nothing. */
export function giftProblem(ladders: Ladder[]): string | undefined {
  const isEmpty = ({ full_type, goods, balance, score, desc }: Ladder) => {
    if (full_type === PresentKind.described) return !desc?.trim()
    if (full_type === PresentKind.goods) return !goods.length
    return full_type !== PresentKind.redPacket && !Number(balance) && !Number(score)
  }
  const place = ladders.findIndex(isEmpty)
  return place < 0 ? undefined : `请填写第${place + 1}段的赠品`
}

/** Each goods once, and all at their least quantity again. Undefined when they would be too many. */
export function withMoreGoods(given: GivenGoods[], picked: Goods[]): GivenGoods[] | undefined {
  const all = [...given, ...picked]
  if (all.length > maxGoods) return undefined
  return all
    .filter((goods, place) => all.findIndex(({ id }) => id === goods.id) === place)
    .map((goods) => ({ ...goods, num: leastQuantity(goods) }))
}
