// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import type { RouteLocation } from 'vue-router'
import { store } from '@/store'
import { placeOf } from './place'

it('tells two records of one screen apart, as their tabs do', async () => {
  // Two equal neighbours stand in the middle: `placeOf` drops the first of them, so four titles
  // give three steps.
  const titles = ['商户', '商户管理', '商户管理', '商户设置']
  const route = (path: string) =>
    ({ path, matched: titles.map((title) => ({ meta: { title } })) }) as unknown as RouteLocation
  await store.dispatch('tagsView/addVisitedView', { path: '/shop/1', meta: { title: '商户设置-半日闲茶饮' } })
  expect(placeOf(route('/shop/1'))).toBe('商户 > 商户管理 > 商户设置-半日闲茶饮')
  // No tab was added for this path, so the last title of the route itself stands.
  expect(placeOf(route('/shop/2'))).toBe('商户 > 商户管理 > 商户设置')
})
