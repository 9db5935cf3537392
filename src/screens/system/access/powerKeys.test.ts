/*
 * Turns choices into grants and back through a small tree, where a group surrounds two rights and
 * one right brings the other along.
 */
import { expect, it } from 'vitest'
import { chosenKeys, grantedKeys } from './powerKeys'

const trees = [
  {
    key: 'Orders',
    title: '订单',
    children: [
      { key: 'GetOrders', title: '查看', leaf: ['OrderFilter'] },
      { key: 'Refund', title: '退款', leaf: ['GetOrders'] },
    ],
  },
  { key: 'Files', title: '文件' },
]

it.each([
  [['GetOrders'], ['Orders', 'GetOrders', 'OrderFilter']],
  [
    ['Files', 'OfHiddenModule'],
    ['Files', 'OfHiddenModule'],
  ],
  // A group that was granted without anything inside.
  [['Orders'], ['Orders']],
  [[], []],
])('the choice %j grants %j', (chosen, granted) => {
  expect([grantedKeys(trees, chosen), chosenKeys(trees, granted)]).toEqual([granted, chosen])
})

it('what comes along with a permission can also be chosen for itself', () => {
  expect(grantedKeys(trees, ['Refund'])).toEqual(['Orders', 'Refund', 'GetOrders'])
  // `GetOrders` comes along with `Refund` but has a node of its own, so it counts as chosen.
  // `OrderFilter` has none and is left out.
  expect(chosenKeys(trees, ['Orders', 'Refund', 'GetOrders', 'OrderFilter'])).toEqual(['Refund', 'GetOrders'])
})
