/*
 * Checks the rules for advertisement values: which card a mode brings, what survives a change of
 * mode or placement, and which picks become references.
 */
import { expect, test } from 'vitest'
import { dataSourcesOf, referencesOf, withCard, withRegime } from './advertiseValues'

test('built-in pictures follow the mode; texts, sizes and uploaded pictures stay', () => {
  // 'banner' is no promotion mode, so it falls back to 'single' and gets the base card.
  const first = withRegime({ mode: 'banner' }, true)
  expect(first).toMatchObject({ mode: 'single', title: '超级发布', thumbWidth: 40, cardBgPosition: 'top/cover' })
  // The merchant card is 162 wide, but the 40 already held wins; the built-in background changes
  // together with its position.
  expect(withCard(first, 'merchant')).toMatchObject({ thumbWidth: 40, cardBgPosition: 'left/contain' })
  expect(withCard({ ...first, thumb: 'image/own.png' }, 'combo')).toMatchObject({
    title: '超级发布',
    describe: '吃喝玩乐都能用～',
    thumb: 'image/own.png',
    goodsThumbWidth: 260,
  })
})

test('an ordinary placement drops the card and nothing else', () => {
  const kept = { src: 'a.png', url: '""', ids: [3], data: { title: true } }
  // Everything that withCard added has to go again, and 'combo' becomes 'single'.
  expect(withRegime(withCard({ ...kept, comboCardBg: 'b.png' }, 'combo'), false)).toEqual({ ...kept, mode: 'single' })
})

test('the references follow the mode and the data source', () => {
  const picks = { merchant: [{ id: 7 }], meal: [{ id: 2 }], goodsGroup: [{ id: 5 }, { id: 4 }] }
  // Source 1 refers to the shop alone, although goods groups are picked too.
  expect(referencesOf('goodsGroup', 1, picks)).toEqual({ merchant_id: 7, id: null, ids: [] })
  expect(referencesOf('goodsGroup', 2, picks)).toEqual({ merchant_id: null, id: null, ids: [5, 4] })
  expect(referencesOf('meal', 2, picks)).toEqual({ merchant_id: null, id: 2, ids: [] })
  expect(['merchant', 'goods', 'combo'].map((mode) => dataSourcesOf(mode, true))).toEqual([[1], [2], [2]])
})
