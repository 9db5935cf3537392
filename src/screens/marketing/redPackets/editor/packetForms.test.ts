/*
 * Tests how red packets are checked, loaded, sent and made into presets. `filled` completes a new
 * form with times and an amount, and each case then overrides what it is about. `firstProblem`
 * reduces a list of checks to one message, so the cases also pin down the order of the checks.
 */
import { describe, expect, it } from 'vitest'
import type { ActivityCheck } from '../../form/activityTerms'
import {
  claimedPacketBody,
  expandingChecks,
  loadedClaimedPacket,
  newClaimedPacket,
  packetChecks,
  toPacketPreset,
} from './claimedPacket'
import { loadedPacket, withThreshold, type PacketForm } from './packetForm'
import { initColor } from './packetStyles'

/**
 * `values` is merged by itself, as a plain spread of `fields` would drop the form's other values.
 * An explicit `undefined` still overrides, which is how cases clear a time.
 */
function filled(types: number, fields: Partial<PacketForm> = {}): PacketForm {
  const form = newClaimedPacket(types)
  const times = { start_at: 1, end_at: 2, use_start_at: 1, use_end_at: 2 }
  return { ...form, ...times, ...fields, values: { ...form.values, fixed_money: 5, ...fields.values } }
}
/**
 * Takes the first failure in list order, whether it is a bare message or one with a field; a form
 * that passes gives `undefined`.
 */
function firstProblem(checks: ActivityCheck<PacketForm>[], form: PacketForm) {
  const problem = checks.map((check) => check(form)).find(Boolean)
  return typeof problem === 'object' ? problem.message : problem
}
/**
 * The fixed amount is 0 on purpose: a random packet must not be asked for it.
 */
const random = (random_min_money: number, random_max_money: number) => ({
  red_money_types: 2,
  fixed_money: 0,
  random_min_money,
  random_max_money,
})

describe('the checks before saving', () => {
  // Rows with two faults show which one is named first. For `limit_type` 1, a count that was left
  // out is a fault, while a count of 0 means no limit and passes.
  it.each<[number, Partial<PacketForm>, string | undefined]>([
    [4, { limit_type: 1, values: { fixed_money: 0 } }, '请输入每人限领'],
    [4, { limit_type: 1, limit_times: 0 }, undefined],
    [4, { limit_type: 3 }, undefined],
    [4, { values: { fixed_money: 0, share_types: 2 } }, '请输入红包金额'],
    [5, { end_at: undefined, values: { share_types: 2 } }, '请选择助力红包'],
    [4, { end_at: undefined, use_end_at: undefined }, '请选择领取时间'],
    [4, { use_end_at: undefined, limit_num: 0 }, '请选择使用时间'],
    [4, { limit_num: 0, values: random(5, 3) }, '请输入发放个数'],
    [7, { values: random(5, 3) }, '您的最低金额大于最高金额'],
    [4, { values: random(3, 3) }, undefined],
    [7, { select: 3 }, '请输入分享人数'],
    [4, { select: 3 }, '请选择区域'],
    [15, { values: { share_types: 4 } }, '请输入助力金额'],
    [15, { values: { share_types: 2 } }, undefined],
  ])('kind %i with %j: %s', (types, fields, problem) => {
    // Kind 15 takes the expanding checks, where `share_types` 2 asks for no boost packet, unlike
    // for kind 5 above.
    expect(firstProblem(types === 15 ? expandingChecks : packetChecks, filled(types, fields))).toBe(problem)
  })
})

it('sends no limit or threshold that the form has switched off', () => {
  // Either half switches the limit off: type 0 clears the count of 3, and in the last line a count
  // of 0 turns type 2 into 0.
  const form = filled(4, { limit_type: 0, limit_times: 3, values: { requirement_money: 20 } })
  expect(claimedPacketBody(form)).toMatchObject({ limit_times: 0, values: { requirement_money: 0 } })
  expect(claimedPacketBody({ ...form, limit_type: 2, limit_times: 0 }).limit_type).toBe(0)
})

it("a delivery packet's fee threshold counts as a threshold, and goes with it", () => {
  // There is no `requirement_money` here, so the fee threshold of 3 alone must set the switch to
  // 2. Setting it back to 1 must clear that fee as well.
  const form = loadedPacket({ types: 11, values: { delivery_requirement_money: 3 } } as PacketForm)
  expect(form.requirement).toBe(2)
  expect(withThreshold({ ...form, requirement: 1 }).values.delivery_requirement_money).toBe(0)
})

it("an area's packet opens for chosen areas, and its preset belongs to no area", () => {
  const stored = { id: 3, area_id: 2, select: 2, values: {} }
  // `area_id` 2 turns `select` from 2 into 3. No kind is linked, so the picture is the one that
  // `pageImageOf` gives for `undefined`.
  const form = loadedClaimedPacket(stored, { showsOwnArea: true })
  expect(form).toMatchObject({ select: 3, values: { page_bg_img: 'assets/takeout/shareRedBg.png' } })
  // Without `showsOwnArea` the same packet keeps its stored selection.
  expect(loadedClaimedPacket(stored, { showsOwnArea: false }).select).toBe(2)
  expect(toPacketPreset(form)).not.toHaveProperty('area_id')
})

it.each([
  ['linear-gradient(90deg,rgb(255, 0, 0),#00ff00)', 'linear-gradient(90deg, #ff0000, #00ff00)'],
  ['linear-gradient(to right, #fff, #000)', 'linear-gradient(to right, #fff, #000)'],
  ['#123', '#123'],
  ['', '#fea354'],
])('the stored button background %j loads as %j', (page_btn_bg, loaded) => {
  // Only for a packet with a page is the background rewritten, such as rgb(255, 0, 0) to #ff0000
  // within a gradient; otherwise it stays as stored.
  expect(initColor({ page_btn_bg }, true).page_btn_bg).toBe(loaded)
  expect(initColor({ page_btn_bg }, false).page_btn_bg).toBe(page_btn_bg)
})
