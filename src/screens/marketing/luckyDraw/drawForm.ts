import type { LuckyDraw } from '@/api/MarketingApi'
import { newSchedule } from '../form/activityTerms'
import { parseStyles } from '../form/storedStyles'
import { allShops, balancePrize, chosenShops, ownGoods, slotMachine, whatToEat, wheel } from './drawTables'
import { newPrize, noRedPacket, redPacketChosen, type Prize, type PrizeValues } from './prizes'
import { activeStyle, applyGameStyle, newDrawStyles, prizeCells, type DrawStyles } from './styles/drawStyles'

type DrawFields = Partial<Omit<LuckyDraw, 'prizes' | 'values'>>
/** A draw as it is edited: what is stored as JSON text is held as records. */
export type DrawForm = DrawFields & { types: number; select_ids: number[]; prizeList: Prize[]; styles: DrawStyles }

/** The WeChat channels, on which the draws of agents and shops always run. */
export const lockedChannels = (source: string) => (source === 'SYS' ? [] : [1, 2])

export const newDraw = (source: string): DrawForm => ({
  ...newSchedule(),
  title: '',
  types: wheel,
  desc: '',
  score: 0,
  select: source === 'MERCHANT' ? ownGoods : allShops,
  select_ids: [],
  limit_type: 0,
  free_type: 0,
  channel: lockedChannels(source),
  crowd: 1,
  chat_list: [],
  scene: [1],
  is_show: 1,
  status: 1,
  prizeList: [newPrize()],
  styles: newDrawStyles(),
})

function stylesOf(values: string | undefined, game: number): DrawStyles {
  const defaults = game === wheel ? newDrawStyles() : applyGameStyle(newDrawStyles(), game)
  const styles = parseStyles(values, defaults)
  const look = styles.prizesStyles
  look.fontSize = Number.parseInt(String(look.fontSize), 10) || 0
  look.top = Number.parseInt(String(look.top), 10) || 0
  // The cells are made anew from the prizes.
  Reflect.deleteProperty(styles, 'prizes')
  return { ...styles, activeStyle: activeStyle() }
}

/** From a stored draw or a preset. The game without prizes keeps the given list. */
export function drawToForm({ prizes, values, ...draw }: Partial<LuckyDraw>, prizeList = [newPrize()]): DrawForm {
  const types = draw.types ?? wheel
  const hasPrizes = types !== whatToEat && !!prizes?.length
  return {
    ...draw,
    types,
    select_ids: draw.select_ids ?? [],
    channel: draw.channel ?? [],
    chat_list: draw.chat_list ?? [],
    styles: stylesOf(values, types),
    prizeList: hasPrizes
      ? prizes.map(({ redSelect: _, ...prize }) => ({ ...prize, values: parseStyles<PrizeValues>(prize.values, {}) }))
      : prizeList,
  }
}

/** Nothing keeps a person from drawing balance or points for ever. Red packets have a stock of their own. */
export const isEndless = ({ types, score, limit_times, prizeList }: DrawForm) =>
  types !== whatToEat &&
  !Number(score) &&
  !Number(limit_times) &&
  prizeList.some((prize) => prize.types === balancePrize && Number(prize.odds) && !Number(prize.limit_times))

/** 0 to `length` − 1 in a random order (Fisher–Yates). */
function permutation(length: number) {
  const order = Array.from({ length }, (_, index) => index)
  for (let index = length - 1; index > 0; index--) {
    const other = Math.floor(Math.random() * (index + 1))
    ;[order[index], order[other]] = [order[other]!, order[index]!]
  }
  return order
}

/** The customer app draws from this many shops or dishes. */
export const candidateCount = 10

/** What is saved, and what a preset keeps. The reels get new orders every time. */
export function drawBody({ prizeList, styles, ...draw }: DrawForm): LuckyDraw {
  const { types, select } = draw
  const reelLength = types === whatToEat ? candidateCount : types === slotMachine ? prizeList.length : 0
  const values = JSON.stringify({
    ...styles,
    slots: styles.slots.map((slot) => (reelLength ? { ...slot, order: permutation(reelLength) } : slot)),
    prizes: types === whatToEat ? undefined : prizeCells(prizeList, types, styles.prizesStyles),
  })
  const prizes = prizeList.map((prize) => ({
    ...prize,
    redSelect: prize.prize_id ? redPacketChosen : noRedPacket,
    values: JSON.stringify(prize.values),
  }))
  return { ...draw, values, ...((types !== whatToEat || select === chosenShops) && { prizes }) } as LuckyDraw
}
