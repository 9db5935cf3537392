/*
 * Covers the way of the takeout settings through a batch form: opening a record, finding its first
 * problem, wording the fees and building the body to send. The `keys` of a form list its ticked
 * settings, and many cases turn on whether a key is there.
 */
import { expect, test } from 'vitest'
import type { MerchantTakeoutConfig } from '@/api/records/merchantSettings'
import { takeoutBody, takeoutForm, takeoutProblem, takeoutTerms } from './takeoutConfig'

/**
 * In seconds, like virtual_sales_time. It is rounded down, so `now` itself never lies in the
 * future, and now + 60 leaves the run a minute.
 */
const now = Math.floor(Date.now() / 1000)
const halfPeriod = [{ s: '09:00', e: '' }]
const allDay = [{ s: '00:00', e: '23:59', week_list: [] }]

// A row without a message must pass. A share of 101 does so because only the sales time is ticked
// there.
test.each<[MerchantTakeoutConfig, string?]>([
  [{ keys: ['pick_up_address'], pick_up_address: '东门', pick_up_lat: 0, pick_up_lng: 0 }, '请在地图上选择取餐点'],
  [{ keys: ['pick_up_address'], pick_up_address: '东门', pick_up_lat: 25, pick_up_lng: 102 }],
  [{ keys: ['package_portion', 'package_fee'], package_fee: 1 }, '请选择商户包装费的收取方式'],
  [{ keys: ['free_pay_platform'], free_pay_platform: 100.01 }, '百分比格式错误'],
  [{ keys: ['free_pay_platform'], free_pay_platform: -1 }, '百分比格式错误'],
  [{ keys: ['free_pay_platform'], free_pay_platform: 100, virtual_sales_time: now + 60 }],
  [{ keys: ['virtual_sales_time'], free_pay_platform: 101, virtual_sales_time: now }],
  [{ keys: ['virtual_sales_time'], virtual_sales_time: now + 60 }, '时间不能大于当前时间'],
])('the first problem of %j', (form, message = undefined) => {
  expect((takeoutProblem(form) as { message: string } | undefined)?.message).toBe(message)
})

test('a record opens with at least one period and its weekdays', () => {
  expect(takeoutForm({ work_at: [] })).toEqual({ work_at: allDay })
  // The missing end is left as it is; opening a record only adds the weekdays.
  expect(takeoutForm({ work_at: halfPeriod }).work_at).toEqual([{ s: '09:00', e: '', week_list: [] }])
})

test('hours that are not ticked travel as the whole day, and what is unset as 0', () => {
  expect(takeoutBody({ work_at: halfPeriod })).toEqual({
    work_at: allDay,
    virtual_sales_time: 0,
    pick_up_lat: 0,
    pick_up_lng: 0,
  })
})

test('a ticked fee is told with its way of charging', () => {
  const fees: MerchantTakeoutConfig = { package_portion: 2, package_fee: '2.00', platform_package_fee: 1 }
  // The platform fee is set but its portion isn't ticked, so it goes unmentioned.
  expect(takeoutTerms({ ...fees, keys: ['package_portion'] })).toEqual({ 商户包装费: ['2元', '按订单收取'] })
})
