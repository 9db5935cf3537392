import { expect, it } from 'vitest'
import { now, number, yuan } from '../../kit'
import { Platform } from '../../platform'
import { formula } from '../designer/designer'

const { records } = new Platform()

it('every balance is what its ledger sums up to', () => {
  const sums = new Map<string, number>()
  const add = (key: string, amount: unknown) => sums.set(key, yuan((sums.get(key) ?? 0) + number(amount)))
  for (const { uid, merchant_id, balance } of records.memberLogs.rows) add(`member ${uid} at ${merchant_id}`, balance)
  for (const { area_id, balance } of records.areaLogs.rows) add(`area ${area_id}`, balance)
  for (const { account_id, balance } of records.abilityLogs.rows) add(`operating ${account_id}`, balance)

  const balances = [
    ...records.members.rows.map(({ id, balance }) => [`member ${id} at 0`, balance]),
    ...records.memberships.rows.map(({ user_id, merchant_id, balance }) => [
      `member ${user_id} at ${merchant_id}`,
      balance,
    ]),
    ...records.areas.rows.map(({ id, mod_list }) => [`area ${id}`, number(mod_list?.[0]?.balance)]),
    ...records.abilityAccounts.rows.map(({ id, balance }) => [`operating ${id}`, balance]),
  ] as [string, number][]
  expect(balances.filter(([key, balance]) => balance !== (sums.get(key) ?? 0) || balance < 0)).toEqual([])
  expect(balances.filter(([, balance]) => balance > 0).length).toBeGreaterThan(100)
})

it('each ledger is in the order of its times, and its balances follow from each other', () => {
  const { merchantLogs, areaLogs, delivererLogs, distributorLogs, memberLogs, promotionBills, abilityLogs } = records
  const entries = [
    ...merchantLogs.rows.map((one) => ({ ...one, owner: `shop ${one.merchant_id}` })),
    ...areaLogs.rows.map((one) => ({ ...one, owner: `area ${one.area_id}` })),
    ...delivererLogs.rows.map((one) => ({ ...one, owner: `rider ${one.did}` })),
    ...distributorLogs.rows.map((one) => ({ ...one, owner: `promoter ${one.mid}` })),
    ...promotionBills.rows.map((one) => ({ ...one, owner: `promotion of ${one.merchant_id}` })),
    ...abilityLogs.rows.map((one) => ({ ...one, owner: `operating ${one.account_id}` })),
    ...memberLogs.rows.map((one) => ({ ...one, owner: `member ${one.uid} at ${one.merchant_id}` })),
  ]
  const last = new Map<string, { created_at: number; after_balance: unknown }>()
  const wrong = entries.filter((entry) => {
    const before = last.get(entry.owner) ?? { created_at: 0, after_balance: 0 }
    last.set(entry.owner, entry)
    const after = yuan(number(before.after_balance) + number(entry.balance))
    const isInOrder = entry.created_at >= before.created_at && entry.created_at <= now()
    // A shop may owe the commission on what it was paid in cash.
    const isTooLow = after < 0 && !entry.owner.startsWith('shop')
    return !isInOrder || number(entry.after_balance) !== after || isTooLow
  })
  expect(wrong).toEqual([])
})

it('nobody ordered before he was registered', () => {
  expect(records.orders.rows.filter((order) => records.members.get(order.uid).register_at > order.order_time)).toEqual(
    [],
  )
})

it.each([
  ['{{ .num }} * 3 + 2', 14],
  ['({{ .num }} + 1) / 2 - -1', 3.5],
  ['10 - 2 - 3', 5],
  ['{{ .missing }}', 0],
])('reckons %s', (text, result) => {
  expect(formula(text, { num: 4 })).toBe(result)
})
