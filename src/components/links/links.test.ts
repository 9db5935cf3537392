/*
 * Follows links from the catalogue to an address, and through the form and back. The catalogue's
 * own entries serve as samples, so a change to their paths, data or number shows up here. Settings
 * and the list of apps are written straight into the shared store, which the tested functions
 * read, and the app list is emptied before each catalogue test.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { linkRoute, type PageLink } from '@/core/pageLink'
import { store } from '@/store'
import { linkUrl } from '@/store/appLinks'
import { linkCatalogue, offeredLinks } from './catalogue'
import { beginLink, finishLink, missingPart, openLink } from './editedLink'

const app = 'https://m.test'
store.state.config.domainInfo = { appURL: app }
/**
 * Finds the first entry of the type in any module; the `!` holds only for types that exist in the
 * catalogue.
 */
const kind = (type: string) =>
  Object.values(linkCatalogue)
    .flat()
    .find((one) => one.type === type)!
const menu = { type: 'goods', title: '去点单', path: 'pages/merchant/goodsList' }

describe('addresses', () => {
  // Empty `data` still leaves a `?` behind the path, as for `home`, while `order`, which has no
  // `data`, gets none. Lists repeat their key, and a path that already has a query is continued
  // with `&`.
  it.each<[PageLink, string]>([
    [kind('home'), 'pages/index/index?'],
    [kind('order'), 'pages/index/order'],
    [kind('goods'), 'pages/merchant/goodsList?merchant_id=&share=true&private=false'],
    [
      { path: 'a', data: { ids: [1, 2], none: undefined, word: '面 (大)' } },
      'a?ids=1&ids=2&word=%E9%9D%A2%20%28%E5%A4%A7%29',
    ],
    [{ path: 'a?b=1', data: { c: 2 } }, 'a?b=1&c=2'],
    [kind('wifi'), ''],
  ])('%j opens %s', (link, route) => {
    expect(linkRoute(link)).toBe(route)
    // An empty route stays an empty address: `&&` stops there, so the app's address isn't put
    // before nothing.
    expect(linkUrl(link)).toBe(route && `${app}/#/${route}`)
  })
  it('leaves web addresses as they are', () =>
    expect(linkUrl({ type: 'poly', path: 'https://example.com/a' }, true)).toBe('https://example.com/a'))
  it('sends a code for all apps through the page that sorts them, when shared', () => {
    const link = { type: 'poly', path: 'pages/scene/fpay', data: { merchant_id: 5 } }
    expect(linkUrl(link)).toBe(`${app}/#/pages/scene/fpay?merchant_id=5`)
    // Path and query are encoded as one value, so the inner `?` and `=` don't mix with the
    // parameters of the redirect page.
    expect(linkUrl(link, true)).toBe(
      `${app}/#/pages/index/redirect?mode=poly&path=${Buffer.from('pages/scene/fpay?merchant_id=5').toString('base64url')}`,
    )
  })
})

describe('the catalogue', () => {
  beforeEach(() => {
    store.state.app.appList = []
  })
  it('offers settings only what has an address', () => {
    expect(offeredLinks('sys')).toHaveLength(29)
    // Nine of the 29 entries carry `mode`, which lacks `config`, and 29 - 9 leaves 20.
    expect(offeredLinks('sys', 'config')).toHaveLength(20)
    expect(offeredLinks('agent')).toEqual([])
  })
  it('offers the pages of paid apps where they are in use', () => {
    // Of 18 entries, `diy` and `svip` need an app that isn't in the emptied list.
    expect(offeredLinks('takeout')).toHaveLength(16)
    store.state.app.appList = [{ keys: 'takeout_vip' }, { keys: 'takeout_diy' }] as never
    expect(offeredLinks('takeout').map(({ type }) => type)).toEqual(expect.arrayContaining(['diy', 'svip']))
  })
})

describe('a link in the form', () => {
  // The text is always valid JSON here, so `openLink` returns a link and `!` holds.
  const rows = (link: object) => openLink(JSON.stringify(link))!.params
  it.each([
    [
      { ...menu, data: { merchant_id: 3, share: true, private: false, from: 'home' } },
      [{ key: 'from', value: 'home' }],
    ],
    [{ ...menu, data: { mode: -4 } }, []],
    [{ ...menu, data: { mode: 2 } }, [{ key: 'mode', value: 2 }]],
    [{ type: 'storeOrder', data: { mode: -4, table_id: 1 } }, []],
    [{ type: 'scene', data: { id: 9, x: 1 } }, [{ key: 'x', value: 1 }]],
  ])('%j has the rows %j', (link, params) => expect(rows(link)).toEqual(params))

  it('keeps what it was given, and what was added, in order', () => {
    const edited = openLink(
      JSON.stringify({ ...menu, data: { merchant_id: 3, share: true, private: false, from: 'home' } }),
    )!
    // The blank key is trimmed to nothing, so `finishLink` skips that row and its value.
    edited.params.push({ key: 'src', value: 'qr' }, { key: ' ', value: 'nothing' })
    expect(Object.entries(finishLink(edited).data!)).toEqual([
      ['merchant_id', 3],
      ['share', true],
      ['private', false],
      ['from', 'home'],
      ['src', 'qr'],
    ])
  })
  it('loses a parameter whose row was deleted or renamed', () => {
    const edited = openLink(JSON.stringify({ type: 'mpwx', title: '小程序', data: { a: 1, b: 2 } }))!
    // `mpwx` has no parameters with fields, so both became rows and `data` was left empty; nothing
    // brings `a` or the old name `b` back.
    edited.params.shift()
    edited.params[0]!.key = 'c'
    expect(finishLink(edited).data).toEqual({ c: 2 })
  })
  it('gives parameters to a link that had none', () => {
    const edited = beginLink(kind('order'))
    edited.params.push({ key: 'from', value: 'banner' })
    expect(finishLink(edited)).toEqual({
      type: 'order',
      title: '订单列表',
      path: 'pages/index/order',
      data: { from: 'banner' },
    })
    // The catalogue's entry must not have gained the `data` that was added to its copy.
    expect(kind('order').data).toBeUndefined()
  })
  it('reads a cleared link as an empty one, and no other text at all', () => {
    expect(openLink('""')!.link).toEqual({ type: '', title: '', path: '', data: {} })
    expect(openLink('pages/index')).toBeUndefined()
  })
  // The shop is checked before the table, so an empty `storeOrder` is refused for the shop first.
  it.each([
    ['share', {}, '请选择红包'],
    ['share', { red_id: 5 }, undefined],
    ['lucky', {}, '请选择抽奖活动'],
    ['pointCard', { id: null }, '请选择集点卡'],
    ['article', { id: null }, '请选择文档'],
    ['goodsD', { goods_id: null }, '请选择商品'],
    ['goods', { merchant_id: null }, '请选择商户'],
    ['merchantRecharge', {}, '请选择商户'],
    ['storeOrder', {}, '请选择商户'],
    ['storeOrder', { merchant_id: 5 }, '请选择桌台，若需要无桌台下单请返回选择商户点单 > 店内下单'],
    ['help', undefined, undefined],
  ])('%s with %j lacks: %s', (type, data, message) => expect(missingPart({ type, data })).toBe(message))
})
