import { expect, test, vi } from 'vitest'
import { notifyWarning } from '@/core/notice'
import { fakeMap } from './fakeMap'
import { tooFewPoints, useOutlines } from './useOutlines'
import type { RingPoint } from './zone'

vi.mock('@/core/notice')

const ring = (points: number): RingPoint[] => Array.from({ length: points }, (_, lng) => ({ lng, lat: lng * lng }))

/** The first outline is there, the second one is being drawn. */
function drawing() {
  const { open, shapes, tool } = fakeMap()
  const outlines = useOutlines({ isLocked: () => false })
  const [stored, drawn] = [{ zone: { area: ring(4) } }, { zone: { area: [] as RingPoint[] } }]
  outlines.start(open)
  outlines.show([stored, drawn])
  outlines.draw(drawn)
  return { ...outlines, shapes, tool, stored, drawn }
}

test('two corners make no outline: it is said, and the drawing starts again', () => {
  const { tool, mode, drawn, shapes } = drawing()
  const pencil = tool()
  pencil.changed(ring(2))
  pencil.finished()
  expect(notifyWarning).toHaveBeenCalledExactlyOnceWith(tooFewPoints, '提示')
  expect([mode.value, drawn.zone.area, shapes().length]).toEqual(['drawing', [], 1])
  pencil.changed(ring(3))
  expect(drawn.zone.area).toEqual([])
  tool().changed(ring(3))
  tool().finished()
  expect([mode.value, drawn.zone.area, shapes().length]).toEqual(['editing', ring(3), 2])
})

test('the corners of a drawing stay while its row is clicked or another outline is removed', () => {
  const { tool, mode, drawn, stored, select, remove, current } = drawing()
  tool().changed(ring(2))
  select(drawn)
  remove(stored)
  expect([mode.value, current.value, drawn.zone.area]).toEqual(['drawing', drawn, ring(2)])
})
