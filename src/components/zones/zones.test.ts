import { expect, it } from 'vitest'
import { circleRing, lacksPrice, newZone, pointsOf, squareKilometres } from './zone'
import { feeLines } from './zoneFees'

it.each([
  [1_234_567, 1.234],
  [999, 0],
  [1000, 0.001],
])('%i m² are %f km²', (metres, kilometres) => expect(squareKilometres(metres)).toBe(kilometres))

it('reads the corners of a path, also inside a list of rings', () => {
  const corner = { lng: 1, lat: 2, Q: 0 }
  for (const path of [[corner], [[corner]]])
    expect(pointsOf({ getPath: () => path } as never)).toEqual([{ lng: 1, lat: 2 }])
})

it('draws a circle as 18 points from the south over the east', () => {
  const map = {
    getZoom: () => 16,
    getResolution: () => 2,
    lngLatToPixel: () => ({ x: 1000, y: 1000 }),
    pixelToLngLat: ([lng, lat]: [number, number]) => ({ lng, lat }),
  }
  const ring = circleRing(map, {} as never, 1)
  expect(ring).toHaveLength(18)
  expect(ring[0]).toEqual({ lng: 1000, lat: 1500 })
  expect(ring[4]!.lng).toBeGreaterThan(1490)
  for (const { lng, lat } of ring) expect(Math.hypot(lng - 1000, lat - 1000)).toBeCloseTo(500)
})

it.each([
  [
    'default',
    {
      start_fee: 20,
      deliver_fee: 4,
      free_status: 1,
      free_delivery_fee_km: 2,
      free_delivery_fee: 60,
      free_pay_platform: 50,
    },
    ['起送价 20元', '商户额外承担 0元', '配送费 4元', '订单距离 2 公里内 满 60 元免配送费，平台承担 50%', '优先级 0'],
  ],
  [
    'team',
    { free_status: 1, tip_percent: 80, delivery_type: 5, type_order_percent: 6 },
    ['服务费/小费发放比例 80%', '平台补贴 0元', '商户溢价 0元', '按订单费用 6%', '优先级 0'],
  ],
  ['default', { delivery_type: 9 }, ['起送价 0元', '商户额外承担 0元', '优先级 0']],
] as const)('tells the fees of a zone (%s)', (mode, fields, lines) =>
  expect(feeLines({ ...newZone(), ...fields }, mode)).toEqual(lines),
)

it.each([
  [{}, true],
  [{ deliver_fee: 0 }, false],
  // Copied from a shop that is charged in a way that this editor doesn't know.
  [{ delivery_type: 9 }, false],
])('a new zone with %o lacks a fee: %s', (fields, lacks) => expect(lacksPrice({ ...newZone(), ...fields })).toBe(lacks))
