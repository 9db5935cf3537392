/*
 * Checks how `placeOf` fills gaps in an address: a missing city is told as the province, a missing
 * district as the township or, without one, as the city.
 */
import { expect, it } from 'vitest'
import { placeOf } from './pickedPlace'

const point = { lat: 1, lng: 2 }
it.each([
  [{ province: '云岭省', city: '青禾市', district: '城东区', township: '钟楼街道' }, ['云岭省', '青禾市', '城东区']],
  [{ province: '北京市', city: [], district: '海淀区', township: '' }, ['北京市', '北京市', '海淀区']],
  [{ province: '广东省', city: '东莞市', district: [], township: '长安镇' }, ['广东省', '东莞市', '长安镇']],
  [{ province: '广东省', city: '东莞市', district: [], township: [] }, ['广东省', '东莞市', '东莞市']],
])('%j is told as %j', (parts, [province, city, district]) => {
  // The two codes only complete the type.
  expect(placeOf(point, '某处', { ...parts, adcode: '', citycode: '' })).toEqual({
    address: '某处',
    province,
    city,
    district,
    ...point,
  })
})
