import type { LuckyDrawPrize } from '@/api/MarketingApi'
import { Flag } from '@/api/codes/flag'
import { add } from '@/core/money'
import { balancePrize, customPrize, grid, redPacketPrize } from './drawTables'

export interface PrizeValues {
  is_remark?: number
  label?: string
  /** A page link as JSON text. */
  url?: string
  receive_label?: string
  x?: number
  y?: number
  border_radius?: number
}
/** Whether its red packet is chosen (`redSelect`) follows from `prize_id`, and is only sent. */
export type Prize = Omit<LuckyDrawPrize, 'values' | 'redSelect'> & { values: PrizeValues }

export const noRedPacket = 1
export const redPacketChosen = 3

export const newPrize = (): Prize => ({
  name: '',
  desc: '',
  image: '',
  odds: 0,
  types: customPrize,
  red: {},
  red_id: 0,
  is_draw_down: Flag.off,
  platform_subsidy: 0,
  agent_subsidy: 0,
  values: { is_remark: Flag.off, label: '', url: '', receive_label: '收下', x: 0, y: 0 },
})

export const maxPrizes = (game: number) => (game === grid ? 8 : 9)

interface GridSize {
  rows: number
  cols: number
}
type Cell = { x: number; y: number }

/** Clockwise from the top left corner, ring by ring, without the button's usual cell. */
function spiralCells({ rows, cols }: GridSize): Cell[] {
  const cells: Cell[] = []
  for (let ring = 0; ring * 2 < Math.min(rows, cols); ring++) {
    const right = cols - 1 - ring
    const bottom = rows - 1 - ring
    for (let x = ring; x <= right; x++) cells.push({ x, y: ring })
    for (let y = ring + 1; y <= bottom; y++) cells.push({ x: right, y })
    if (bottom === ring || right === ring) break
    for (let x = right - 1; x >= ring; x--) cells.push({ x, y: bottom })
    for (let y = bottom - 1; y > ring; y--) cells.push({ x: ring, y })
  }
  return cells.filter(({ x, y }) => x !== 1 || y !== 1)
}

export const isTaken = (prizes: Prize[], { x, y }: Partial<Cell>) =>
  prizes.some(({ values }) => values.x === x && values.y === y)

const freeCell = (prizes: Prize[], size: GridSize) => spiralCells(size).find((cell) => !isTaken(prizes, cell))

/** Nothing when the game has no room for another. */
export function nextPrize(prizes: Prize[], game: number, size: GridSize): Prize | undefined {
  if (prizes.length >= maxPrizes(game)) return undefined
  const prize = newPrize()
  if (game !== grid) return prize
  const cell = freeCell(prizes, size)
  return cell && { ...prize, values: { ...prize.values, ...cell, border_radius: 10 } }
}

/** Prizes added in another game all lie on the first cell, where they would hide each other. */
export function spreadOverGrid(prizes: Prize[], size: GridSize) {
  for (const [index, { values }] of prizes.entries())
    if (isTaken(prizes.slice(0, index), values)) Object.assign(values, freeCell(prizes, size))
}

/** Only the platform gives away balance and points. */
export const withoutGift = (prize: Prize): Prize =>
  prize.types === balancePrize ? { ...prize, types: customPrize, balance: undefined, score: undefined } : prize

export const totalOdds = (prizes: Prize[]) => add(...prizes.map(({ odds }) => odds))

/** `index` is the prize at fault, where it is a single one. */
export function prizeProblem(prizes: Prize[]): { message: string; index?: number } | undefined {
  for (const [index, { title, types, prize_id, balance, score }] of prizes.entries()) {
    if (!title) return { message: `请填写第 ${index + 1} 个奖品名称`, index }
    if (types === redPacketPrize && !prize_id) return { message: `${index + 1}号奖品为红包类型，请选择红包`, index }
    if (types === balancePrize && !Number(balance) && !Number(score))
      return { message: `请填写第 ${index + 1} 个奖品的奖励`, index }
  }
  const odds = totalOdds(prizes)
  if (odds > 100) return { message: '总中奖概率大于100，请调整' }
  return odds ? undefined : { message: '总中奖概率等于0，请调整' }
}
