import { expect, it } from 'vitest'
import { eachRoute } from '@/core/routeTree'
import { asyncRoutes } from '@/shell/routes'
import { store } from '@/store'
import { filterAsyncRoutes } from '@/store/permission'
import { agentPowers, clerkPowers, operatorPowers, powerList, withGroups } from './permissions'

function opened(codes: string[], source: typeof store.state.app.source) {
  Object.assign(store.state.app, { source, modList: [{ keys: 'store' }] })
  const addresses: string[] = []
  eachRoute(filterAsyncRoutes(asyncRoutes, codes), (_route, path) => addresses.push(path))
  return addresses
}

it.each([
  ['用户等级', '/member/level'],
  ['店员', '/takeout/merchant/clerk/list'],
  ['广告', '/takeout/config/advertise/list'],
  ['商户批量设置', '/takeout/config/merchant/store'],
])('a role with nothing but %s opens %s', (title, address) => {
  const group = Object.values(powerList).flatMap(({ items }) => items.filter((one) => one.title === title))
  const codes = withGroups(group.flatMap(({ children = [] }) => children.map(({ key }) => key)))
  expect(opened(codes, 'SYS')).toContain(address)
})

it('an agent is not offered the settings of the pickup cabinets, which are the same for all areas', () => {
  const address = '/takeout/config/box'
  expect(opened(operatorPowers, 'SYS')).toContain(address)
  expect(opened(agentPowers, 'AGENT')).not.toContain(address)
})

it('a clerk opens the tables and the goods, but nothing of the owner', () => {
  const addresses = opened(clerkPowers, 'MERCHANT')
  expect(addresses).toEqual(
    expect.arrayContaining(['/business/store/table/board', '/business/goods/list/allGoods', '/business/order/list']),
  )
  expect(
    addresses.filter((address) => /config\/(index|pageConfig|inform)|marketing|finance|table\/list/.test(address)),
  ).toEqual([])
})
