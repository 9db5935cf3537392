/*
 * Checks, case by case, which button an ability offers, how its usage is worked out and in which
 * window a payment page opens.
 */
import { expect, it } from 'vitest'
import type { OpenAbility } from '@/api/OpenApi'
import { abilityAction, abilityUsage, paymentWindow } from './abilities'

/**
 * Without other fields the ability is in force and expires at 200, after the 100 that the test
 * passes as now, so it offers no button.
 */
const ability = (fields: Partial<OpenAbility>) => ({ id: 3, status: 3, expireAt: 200, ...fields }) as OpenAbility

it.each([
  [{ status: 4 }, '签约'],
  [{ status: 2 }, undefined],
  [{ id: 40, expireAt: 1 }, '能力管理'],
  [{ id: 40, status: 5 }, '续签'],
  [{ signStatus: true }, '自动续签中'],
  [{ expireAt: 1 }, '续签'],
  [{}, undefined],
])('an ability with %j offers %s', (fields, text) => expect(abilityAction(ability(fields), 100)?.text).toBe(text))

// In the first case 50 of 200 gives 0.25. In the last, 10 / 40 gives the same share, but the unit
// 元 puts the balance 9 in the label.
it.each([
  [
    { code: 1, balance: 9, ext: { balanceTimes: 50, srvTimes: 200, unit: '人' } },
    0.25,
    '应用最多200人 账户最多50人 当前最多可投保50人',
  ],
  [{ code: 1 }, 0, '当前最多可投保0'],
  [{ balance: 9, ext: { balanceTimes: 40, srvTimes: 10, unit: '元' } }, 0.25, '9 / 40元'],
])('the usage of %j', (fields, share, label) => expect(abilityUsage(ability(fields))).toEqual({ share, label }))

it.each([
  ['https://openapi.alipay.com/gateway', 'new'],
  ['https://alipay.com.example.org/?alipay.com', 'same'],
  ['https://notalipay.com/', 'same'],
  ['javascript:alert(1)//alipay.com', undefined],
])('the payment page %s opens in the window %s', (address, where) => expect(paymentWindow(address)).toBe(where))
