import { expect, test } from 'vitest'
import type { Deliverer } from '@/api/DeliveryApi'
import { bindingForm, sentSettings } from './binding'

const usual = {
  delivery_type: 4,
  type_delivery_percent: 80,
  subsidy: 1,
  match_limit: 0,
  withdraw_min: 10,
  device_mode: 1,
}
const rider = (more: object) => ({ id: 5, team_list: [], area_list: [], ...more }) as unknown as Deliverer
const team = { income: false, withdrawals: false }

test('a new rider gets the usual settings that are shown, and nothing hidden', () => {
  const form = bindingForm(usual, rider({ delivery_type: 0 }))
  expect(sentSettings(form, form, team)).toEqual({ match_limit: 0 })
  expect(sentSettings({ ...form, type_fix_money: 5 }, form, { income: true, withdrawals: true })).toEqual({
    delivery_type: 4,
    type_delivery_percent: 80,
    subsidy: 1,
    match_limit: 0,
    withdraw_min: 10,
  })
})

test('a rider who works for others keeps what was not changed', () => {
  const form = bindingForm(usual, rider({ team_list: [{ id: 1 }], match_limit: 30, now_limit: 4, subsidy: 9 }))
  expect(form).toMatchObject({ match_limit: 30, subsidy: 9 })
  expect(sentSettings({ ...form, now_limit: 6 }, form, team)).toEqual({ now_limit: 6 })
})
