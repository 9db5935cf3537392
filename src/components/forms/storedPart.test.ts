// @vitest-environment happy-dom
import { createApp, reactive } from 'vue'
import { expect, it } from 'vitest'
import { useMethodChoice } from './storedPart'

it('a 0 from when a method was not in use is no figure, and comes back with the old method', () => {
  const rule = reactive<Record<string, number | string | null>>({ method: 1, fixed: 0, percent: '0.00', least: 5 })
  let choose!: (method: number) => void
  const figures: Record<number, string[]> = { 1: ['fixed'], 2: ['percent', 'least'] }
  createApp({
    setup() {
      choose = useMethodChoice(
        () => rule,
        'method',
        (method) => figures[method],
      )
      return () => null
    },
  }).mount(document.createElement('div'))

  choose(2)
  expect(rule).toEqual({ method: 2, fixed: 0, percent: null, least: 5 })
  choose(1)
  expect(rule).toEqual({ method: 1, fixed: 0, percent: '0.00', least: 5 })
})
