/*
 * Covers the lucky draw from its prizes to its saved form: placing prizes on the grid, checking
 * them, spotting endless draws, styling the games, and storing and reading back. The cases start
 * from `newPrize`, `newDraw` and `newDrawStyles` and change only what they test, so a changed
 * default there can alter results here. Reel orders are random, so they are compared after
 * sorting.
 */
import { describe, expect, it } from 'vitest'
import { drawBody, drawToForm, isEndless, newDraw, type DrawForm } from './drawForm'
import { grid, slotMachine, whatToEat, wheel } from './drawTables'
import { newPrize, nextPrize, prizeProblem, spreadOverGrid, type Prize } from './prizes'
import { applyGameStyle, newDrawStyles, parseSpacing, prizeCells } from './styles/drawStyles'

const size = { rows: 3, cols: 3 }
/**
 * The title is needed because `prizeProblem` looks at each prize before it adds up the odds.
 */
const withOdds = (...odds: number[]) => odds.map((one) => ({ ...newPrize(), title: '奖', odds: one }))
/**
 * Writes a cell as its x followed by its y, so `20` is the top right corner.
 */
const cellsOf = (prizes: Prize[]) => prizes.map(({ values }) => `${values.x}${values.y}`).join(' ')

describe('prizes', () => {
  it('fill the grid clockwise, and a freed cell first', () => {
    const prizes = [newPrize()]
    // Ends when `nextPrize` returns nothing, which happens at eight prizes: the grid's nine cells
    // less the middle one.
    for (let next; (next = nextPrize(prizes, grid, size));) prizes.push(next)
    expect(cellsOf(prizes)).toBe('00 10 20 21 22 12 02 01')
    // Removes the prize at `20`. The search starts from the top left each time, so the gap is
    // found again.
    prizes.splice(2, 1)
    expect(nextPrize(prizes, grid, size)!.values).toMatchObject({ x: 2, y: 0, border_radius: 10 })
  })

  it('of another game are spread over the grid', () => {
    // All three begin at 0,0. The first stays, and the others move in turn to the next free cells.
    const prizes = withOdds(1, 1, 1)
    spreadOverGrid(prizes, size)
    expect(cellsOf(prizes)).toBe('00 10 20')
  })

  // A total of exactly 100 passes and 50 + 50.001 does not. Faults of a single prize come first:
  // the red packet case also has odds of 0, yet the missing packet is reported.
  it.each([
    [withOdds(31.6, 34.2, 34.2), undefined],
    [withOdds(50, 50.001), '总中奖概率大于100，请调整'],
    [withOdds(0, 0), '总中奖概率等于0，请调整'],
    [[...withOdds(1), { ...newPrize(), types: 1 }], '请填写第 2 个奖品名称'],
    [[{ ...newPrize(), title: '红包', types: 1 }], '1号奖品为红包类型，请选择红包'],
    [[{ ...newPrize(), title: '积分', types: 2, balance: 0 }], '请填写第 1 个奖品的奖励'],
    [[{ ...newPrize(), title: '积分', types: 2, score: 5, odds: 1 }], undefined],
  ])('are checked: %#', (prizes, message) => {
    expect(prizeProblem(prizes)?.message).toBe(message)
  })
})

// The base is a balance prize with odds and no limits. Each later row changes one condition, which
// alone is enough to end the endless draw.
it.each<[string, boolean, Partial<DrawForm>, Partial<Prize>?]>([
  ['nothing limits it', true, {}],
  ['each draw costs points', false, { score: 10 }],
  ['a person draws once', false, { limit_times: 1 }],
  ['the prize runs out', false, {}, { limit_times: 100 }],
  ['nobody wins it', false, {}, { odds: 0 }],
  ['it is handed out', false, {}, { types: 3 }],
])('balance is drawn for ever where %s: %s', (_case, expected, limits, prize) => {
  const prizeList = [{ ...newPrize(), types: 2, balance: 5, odds: 50, ...prize }]
  expect(isEndless({ ...newDraw('SYS'), ...limits, prizeList })).toBe(expected)
})

describe('styles', () => {
  // Colours repeat in turn, and a last cell equal to the first takes the next colour. ABC over
  // four cells gives A, B, C, A, and the last becomes B. With a single colour there is nothing to
  // switch to.
  it.each([
    ['AB', 4, 'ABAB'],
    ['AB', 3, 'ABB'],
    ['ABC', 4, 'ABCB'],
    ['A', 2, 'AA'],
  ])('a wheel of the colours %s with %i prizes is %s', (colors, count, expected) => {
    const look = { ...newDrawStyles().prizesStyles, wheelPrizeBackground: [...colors] }
    const cells = prizeCells(Array.from({ length: count }, newPrize), wheel, look)
    expect(cells.map(({ background }) => background).join('')).toBe(expected)
    // The font size of 16 is doubled for `rpx`, while the top of 14 is only given its unit. An
    // untitled prize is named by its position.
    expect(cells[1]!.fonts[0]).toMatchObject({ text: '2号奖品', fontSize: '32rpx', top: '14rpx' })
  })

  it('follow the game, but keep a gradient', () => {
    const page_bg_color = 'linear-gradient(45deg, #000, #fff)'
    const styles = applyGameStyle({ ...newDrawStyles(), page_bg_color }, grid)
    expect(styles).toMatchObject({
      page_bg_color,
      paddingTop: 640,
      defaultConfig: { gutter: '3px' },
      blocks: [{ padding: '35rpx' }],
      buttons: [{ imgs: [{ width: '176rpx', height: '176rpx', top: '0rpx' }] }],
    })
    // `applyGameStyle` changes the object it is given, so this must follow the grid checks above.
    const { padding } = applyGameStyle(styles, slotMachine).blocks[0]!
    expect(padding).toBe('146rpx 300rpx 96rpx 96rpx ')
    expect(parseSpacing(padding)).toEqual([146, 300, 96, 96])
  })

  // Empty text, JSON null, broken JSON, a null image list and an empty button list must all end up
  // with the defaults of the grid.
  it.each(['', 'null', '{"blocks":[{"imgs":null}],"buttons":[]}', '{broken'])(
    'are completed when stored as %j',
    (values) => {
      const { styles } = drawToForm({ types: grid, values })
      expect(styles.blocks[0]!.imgs[0]!.src).toBe('assets/activity/gridBg.png')
      expect(styles.buttons[0]!.fonts).toHaveLength(1)
    },
  )
})

describe('the saved draw', () => {
  // Sorting removes the chance from the orders: `012` shows that each index occurs exactly once.
  const sortedOrders = (values: string) =>
    (JSON.parse(values) as ReturnType<typeof newDrawStyles>).slots.map(({ order }) => [...order].sort().join(''))

  it('of a slot machine orders its prizes on each reel, and reads back as it was', () => {
    const form = {
      ...newDraw('SYS'),
      types: slotMachine,
      prizeList: [...withOdds(1, 2), { ...newPrize(), types: 1, prize_id: 5 }],
    }
    const body = drawBody(form)
    expect(sortedOrders(body.values)).toEqual(['012', '012', '012'])
    expect(JSON.parse(body.values).prizes).toHaveLength(3)
    // `redSelect` is added on saving and dropped on reading, and the prize values go through JSON
    // text, so the list must come back equal.
    expect(drawToForm(body).prizeList).toEqual(form.prizeList)
  })

  it('of the game without prizes has them only for chosen shops', () => {
    const form = { ...newDraw('SYS'), types: whatToEat }
    const body = drawBody(form)
    expect(body).not.toHaveProperty('prizes')
    expect(JSON.parse(body.values)).not.toHaveProperty('prizes')
    // The form holds one prize, but this game's reels are always ordered over ten candidates.
    expect(sortedOrders(body.values)[0]).toBe('0123456789')
    expect(drawBody({ ...form, select: 2 }).prizes).toHaveLength(1)
  })
})
