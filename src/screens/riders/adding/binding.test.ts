/*
 * Feeds a rider's record through `bindingForm` and then `sentSettings`, as happens between
 * choosing a rider and saving. The unedited form doubles as the stored state, and a copy with
 * `now_limit` set to 6 stands for what was typed.
 */
import { expect, test } from 'vitest'
import type { Deliverer } from '@/api/DeliveryApi'
import { bindingForm, sentSettings } from './binding'

const usual = { delivery_type: 4, type_delivery_percent: 80, match_limit: 0, withdraw_min: 10 }
/**
 * Both lists start out empty, so a rider counts as working for nobody unless a case spreads
 * `inArea` over them.
 */
const rider = (more: object) => ({ id: 5, team_list: [], area_list: [], ...more }) as unknown as Deliverer
const inArea = { area_list: [{ id: 1 }] }
const own = { delivery_type: 1, type_fix_money: 6, match_limit: 30, withdraw_min: 20 }

test.each<[string, Deliverer | undefined, object]>([
  ['a new rider gets the usual settings, his pay among them', rider({ delivery_type: 0 }), { ...usual, now_limit: 6 }],
  ['also if his account names a rule', rider({ delivery_type: 1, type_fix_money: 0 }), { ...usual, now_limit: 6 }],
  ['also if he was put into an area without pay', rider({ ...inArea, delivery_type: 1 }), { ...usual, now_limit: 6 }],
  ['a rider of the platform keeps his own', rider(own), { ...own, now_limit: 6 }],
  ['a rider who works for others keeps his own', rider({ ...inArea, ...own }), { ...own, now_limit: 6 }],
  ['also a pay of 0', rider({ ...inArea, ...own, type_fix_money: 0 }), { ...own, type_fix_money: 0, now_limit: 6 }],
  ['of one whose settings are unknown only what was typed is changed', undefined, { now_limit: 6 }],
])('%s', (_, read, sent) => {
  // Id 5 without a record marks the form as unread. Only the limit differs between the two forms
  // then, 6 against 8, so it alone is sent.
  const form = bindingForm({ ...usual, now_limit: 8 }, 5, read)
  expect(sentSettings({ ...form, now_limit: 6 }, form)).toEqual(sent)
})
