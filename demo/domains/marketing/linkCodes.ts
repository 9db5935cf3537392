import type { LinkCode } from '@/api/records/merchantSettings'
import { LinkKind, LinkStatus } from '@/api/codes/promotion'
import { now, number, page, Refusal, Table, text, type Domain, type Fields } from '../../kit'
import { areaOfAgent, isOthers } from '../../rights'
import type { Records } from '../../platform'

declare module '../../platform' {
  interface Records {
    linkCodes: Table<LinkCode & { area_id?: number }>
  }
}

const day = 86400
const largestBatch = 1000
const msg = { appid: 'wx8f3a1c5e7b9d2046', ali_appid: '2021000000000001' }

/** Written, the expiry is a number of days; kept, it is a moment. */
const expiryAfter = (days: unknown) => (number(days) ? now() + number(days) * day : 0)

function createLink(records: Records, given: Fields & Partial<LinkCode>) {
  const blank = {
    id: 0,
    title: '',
    types: LinkKind.aggregated,
    path: '',
    code: '',
    times: 0,
    status: LinkStatus.removable,
  }
  const expiration_time = expiryAfter(given.expiration_time)
  const link = records.linkCodes.add({ ...blank, ...given, id: 0, expiration_time })
  // A short link gets its key, and its target moves to `code`.
  if (link.types === LinkKind.short)
    Object.assign(link, { code: link.path, path: (link.id * 7919 + 60466176).toString(36) })
  if (link.types === LinkKind.miniProgram) link.code = 'assets/takeout/mini-program-code.png'
  if (link.types === LinkKind.follow) link.code = `https://follow.example.com/q/${link.id}`
  return link
}

export const linkCodes: Domain = {
  seed(records) {
    records.linkCodes = new Table()
    const seeded: Partial<LinkCode>[] = [
      { title: '平台首页', types: LinkKind.aggregated, path: 'pages/index/index', status: LinkStatus.permanent },
      { title: '门店桌贴', types: LinkKind.miniProgram, path: 'pages/merchant/goodsList?merchant_id=1' },
      {
        title: '公众号关注码',
        types: LinkKind.follow,
        path: 'pages/member/index',
        expiration_time: 21,
        desc: '关注领红包',
      },
      { title: '春日活动短链', types: LinkKind.short, path: 'pages/activity/spring', expiration_time: 60 },
      {
        title: '爆客码·钟楼街地推',
        types: LinkKind.acquisition,
        path: 'pages/index/index',
        user: 'zhangwei',
        remark: '钟楼街地推',
      },
      { title: '门口立牌', types: LinkKind.aggregated, path: 'pages/merchant/goodsList?merchant_id=2' },
      { title: '去年中秋短链', types: LinkKind.short, path: 'pages/activity/moon', expiration_time: -90 },
    ]
    for (const [index, link] of seeded.entries()) createLink(records, { ...link, times: (index * 137 + 86) % 500 })
  },
  forAgentsAndPlatform: {
    'GET merchant/fetchLinkCodeList': (call) => {
      const { keyword, ...query } = call.input
      return page(
        call.records.linkCodes.rows
          .filter((link) => link.title.includes(text(keyword)) && !isOthers(call, link))
          .map((link) => (link.types === LinkKind.follow ? link : { ...link, msg }))
          .reverse(),
        query,
      )
    },
    'POST merchant/createLinkCode': (call) =>
      void createLink(call.records, { ...call.input, area_id: areaOfAgent(call) }),
    'POST merchant/createLinkCodeList': (call) => {
      const { min, max, title, ...common } = call.input
      const length = number(max) - number(min) + 1
      if (length < 1 || length > largestBatch) throw new Refusal(`一次可生成1到${largestBatch}个空码`)
      const items = Array.from({ length }, (_, index) =>
        createLink(call.records, {
          ...common,
          title: `${text(title)}${number(min) + index}`,
          area_id: areaOfAgent(call),
        }),
      )
      return { items, total: length }
    },
    'PUT merchant/updateLinkCode': ({ own, input }) => {
      const stored = own('linkCodes', input.id)
      const { types, times, code, path } = stored
      // A follow code expires when its provider says so.
      const expiration_time = types === LinkKind.follow ? stored.expiration_time : expiryAfter(input.expiration_time)
      Object.assign(stored, input, types === LinkKind.short ? { path, code: input.path } : { code }, {
        types,
        times,
        expiration_time,
      })
    },
    'DELETE merchant/removeLinkCode': ({ own, records, input }) => {
      if (own('linkCodes', input.id).status === LinkStatus.permanent) throw new Refusal('该链接不能删除')
      records.linkCodes.remove(input.id)
    },
    'POST merchant/declareLinkCodeToAlipay': ({ input }) => {
      if (!/^\d+$/.test(text(input.ali_shop_id))) throw new Refusal('蚂蚁门店不存在')
    },
  },
}
