// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { explainLink, flowLinks, flowNodes } from './serviceFlow'
import { completeStation, newStation, shortAddress, toggleService } from './stations'

const front = ['merchant>frontRider', 'frontRider>station']
const direct = ['merchant>directRider', 'directRider>user']

test.each([
  [1, [4], direct],
  [1, [4, 1], [...front, 'station>backRider', 'backRider>user', ...direct]],
  [1, [2], [...front, 'station>locker', 'user>locker']],
  [2, [2, 3], [...front, 'station>fixedPickup', 'user>fixedPickup']],
  [2, [2, 4], direct],
])('side %i with services %j', (types, loc_type, links) => {
  expect(flowLinks({ types, loc_type }).map(({ source, target }) => `${source}>${target}`)).toEqual(links)
  expect(flowNodes({ types, loc_type }).some(({ id }) => id === 'locker')).toBe(types === 1)
})

test('a link is explained by its service before its merchant', () => {
  const titles = flowLinks({ types: 1, loc_type: [3, 4] }).map((link) => explainLink(link)?.title)
  expect(titles).toEqual(['商户/商户侧', undefined, '无服务', '无服务', '直送服务', '直送服务'])
})

test('a station without services offers the second rider', () => {
  expect(completeStation({ ...newStation(), loc_type: [] }).loc_type).toEqual([1])
})

test.each([
  // A locker isn't possible on the merchants' side, so it doesn't count there.
  [2, [2, 1], 1, [2, 1]],
  [2, [2], 1, [2, 1]],
  [1, [2, 1], 1, [2]],
])('on side %i, of the services %j, switching %i leaves %j', (types, loc_type, service, left) => {
  expect(toggleService({ types, loc_type }, service)).toEqual(left)
})

test('each division is cut from an address once', () => {
  const divisions = { province: '云岭省', city: '', district: '青禾区', township: '学府街道' }
  expect(shortAddress({ text: '云岭省青禾区学府街道青禾区政府', ...divisions })).toBe('青禾区政府')
})
