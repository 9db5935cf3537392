/*
 * Checks what a form loses when it becomes a preset, and what that preset loses when it is used
 * under another owner. toPreset strips fields from a deep clone, and ownPreset later compares the
 * preset's owner with the current one.
 */
import { expect, test } from 'vitest'
import { ownPreset, toPreset } from './presets'

test("a preset keeps nothing of its activity's identity, dates or state, and shares no list with the form", () => {
  const form = { id: 3, status: 2, start_at: 1, use_end_at: 2, red_id: 4, scene: [1], prizes: [{ id: 9, odds: 5 }] }
  const preset = toPreset(form, '周末', 'luckyDraw')
  form.scene.push(2)
  expect(preset).toEqual({ presetsTitle: '周末', red_id: 4, scene: [1], prizes: [{ odds: 5 }] })
  // The prize ids are deleted from the clone, so the form being edited keeps its 9.
  expect(form.prizes[0]!.id).toBe(9)
})

test("a set meal's preset also drops its outside products and its groups", () =>
  expect(toPreset({ tt_id: 1, ks_id: 2, red_id: 3, set_meal: [], types: 1 }, '双人餐', 'combo')).toEqual({
    presetsTitle: '双人餐',
    types: 1,
  }))

test("another shop's preset leaves that shop's red packets behind", () => {
  const preset = {
    presetsTitle: '周末',
    presetsOwner: 'shop 1',
    red_id: 4,
    values: { boost_red_id: 5, share_num: 2 },
    prizes: [{ title: '红包', prize_id: 6 }],
  }
  const { presetsOwner: _, ...own } = preset
  expect(ownPreset(preset, 'shop 1')).toEqual(own)
  // Links are set to 0 rather than removed, so they also overwrite those of a form beneath.
  expect(ownPreset(preset, 'shop 2')).toMatchObject({
    red_id: 0,
    values: { boost_red_id: 0, share_num: 2 },
    prizes: [{ title: '红包', prize_id: 0 }],
  })
  // A preset without an owner counts as the current shop's own.
  expect(ownPreset(own, 'shop 2')).toEqual(own)
})
