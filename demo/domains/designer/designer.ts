import type { Advertisement, SentNotification } from '@/api/AdvertiseApi'
import type { DiyPage } from '@/api/DiyApi'
import {
  change,
  item,
  list,
  many,
  now,
  number,
  Refusal,
  remove,
  save,
  settings,
  Table,
  text,
  type Call,
  type Domain,
  type Fields,
} from '../../kit'
import type { Records } from '../../platform'
import { issueWithNotice } from '../marketing/redPackets'

declare module '../../platform' {
  interface Records {
    diyPages: Table<DiyPage & { area_id: number }>
    advertisements: Table<Advertisement>
    sentNotifications: Table<SentNotification>
  }
}

const layout = settings('diy/diyLayout', {
  navBackground: 'linear-gradient(45deg, #fed000, #fead00)',
  background: '#fead00',
  subColor: '#fed000',
  darkColor: '#ff9900',
  lightColor: '#fdfaec',
  color: '#000000',
  borderColor: '#fead00',
  markUser: '',
  markMerchant: '',
  markDeliverer: '',
  mapHeight: 0,
})
const tab = (text: string, path: string) => ({ text, iconPath: '', selectedIconPath: '', pagePath: path })
const tabbar = settings('diy/diyTabbar', {
  height: 50,
  iconSize: 24,
  color: '#7d7b7c',
  activeColor: '#000000',
  borderStyle: 'black',
  bgColor: '#fff',
  fontSize: 10,
  spacing: 3,
  list: [tab('首页', 'pages/index/index'), tab('订单', 'pages/order/list'), tab('我的', 'pages/mine/index')],
  goodsIconPath: '',
  selectedGoodsIconPath: '',
  merchant: {},
  delivery: {},
})

/** A row as the lists show it, without its content. */
const brief = (row: Fields) => {
  const { component: _, layout: __, ...rest } = row
  return rest
}
const mayEdit =
  ({ merchantId, areaId, source }: Call) =>
  (row: Fields) =>
    merchantId ? row.merchant_id === merchantId : source !== 'AGENT' || !row.area_id || row.area_id === areaId

const formulaFunctions: Record<string, (...given: number[]) => number> = {
  ceil: Math.ceil,
  floor: Math.floor,
  round: Math.round,
  max: Math.max,
  min: Math.min,
  gt: (a, b) => Number(a! > b!),
  gte: (a, b) => Number(a! >= b!),
  lt: (a, b) => Number(a! < b!),
  lte: (a, b) => Number(a! <= b!),
}

/** The number that a price formula such as "{{ .num }} * 3 + 2" makes of a form's answers. */
export function formula(computed: string, form: Fields) {
  const tokens =
    computed
      .replace(/\{\{\s*\.?([\w-]+)\s*\}\}/g, (_, key: string) => String(number(form[key])))
      .match(/\d+(?:\.\d+)?|[a-z]+|[-+*/(),]/g) ?? []
  let at = 0
  const factor = (): number => {
    const token = tokens[at++]
    if (token === '-') return -factor()
    const reckon = formulaFunctions[token ?? '']
    if (reckon) {
      const given: number[] = []
      do {
        at++
        given.push(sum())
      } while (tokens[at] === ',')
      at++
      return reckon(...given)
    }
    if (token !== '(') return number(token)
    const inner = sum()
    at++
    return inner
  }
  const product = () => {
    let value = factor()
    while (tokens[at] === '*' || tokens[at] === '/') value = tokens[at++] === '*' ? value * factor() : value / factor()
    return value
  }
  const sum = (): number => {
    let value = product()
    while (tokens[at] === '+' || tokens[at] === '-')
      value = tokens[at++] === '+' ? value + product() : value - product()
    return value
  }
  return sum()
}

/** How many people a notice reaches. */
function reached(records: Records, { source, select_type, ids, area_id }: Fields) {
  if (number(select_type) === 2) return many(ids).length
  const all: { area_id?: number }[] =
    number(source) === 3
      ? records.merchants.rows
      : number(source) === 5
        ? records.deliverers.rows.map(() => ({}))
        : records.members.rows
  return number(select_type) === 1 ? all.filter((one) => one.area_id === number(area_id)).length : all.length
}

export const designer: Domain = {
  seed(records) {
    const page = (
      title: string,
      types: number,
      channel: number,
      status: number,
      more: Partial<Records['diyPages']['rows'][number]> = {},
    ) => ({
      title,
      types,
      channel,
      status,
      thumb: '',
      component: '[]',
      layout: JSON.stringify({ title }),
      sort: 0,
      group_id: 0,
      merchant_id: 0,
      area_id: 0,
      updated_at: now() - records.members.rows.length * 60,
      ...more,
    })
    records.diyPages = new Table<Records['diyPages']['rows'][number]>(
      [
        page('平台首页', 1, 0, 1),
        page('个人中心', 2, 0, 1),
        page('夏日奶茶节', 4, 0, 1),
        page('超级会员', 6, 0, 1),
        page('签到有礼', 7, 0, 0),
        page('老街牛肉面主页', 3, 0, 1, { merchant_id: 1 }),
        page('新店开业海报', 1, 2, 1),
        page('邀请好友海报', 2, 2, 1),
        page('搬家服务预约', 0, 3, 1),
      ].map((one, at) => ({ id: at + 1, ...one })),
    )
    const advertisement = (id: number, title: string, types: number, status: number) => ({
      id,
      title,
      types,
      status,
      sort: id,
      is_promotion: 2,
      values: JSON.stringify({ list: [] }),
    })
    records.advertisements = new Table([
      advertisement(1, '下单后领红包', 1, 1),
      advertisement(2, '充值送好礼', 5, 1),
      advertisement(3, '扫码点餐推荐', 3, 2),
    ])
    const sent = (id: number, title: string, source: number, count: number, fail_count: number) => ({
      id,
      notify_type: 3,
      source,
      select_type: 8,
      message: { title, keyword1: title },
      created_at: now() - id * 5 * 86400,
      count,
      success_count: count - fail_count,
      fail_count,
    })
    records.sentNotifications = new Table([
      sent(1, '端午节配送时间调整', 4, 500, 7),
      sent(2, '新版商户端上线', 3, 30, 0),
      sent(3, '雨天配送补贴通知', 5, 22, 1),
    ])
  },
  endpoints: {
    'GET diy/diyPagesList': list('diyPages', {
      newestFirst: true,
      only: (row, call) => mayEdit(call)(row),
      show: brief,
    }),
    'GET diy/diyPagesListByStatus': (call) => ({
      items: (call.records.diyPages.rows as unknown as Fields[])
        .filter(
          (one) =>
            one.status === 1 &&
            mayEdit(call)(one) &&
            (call.input.channel === undefined || one.channel === number(call.input.channel)),
        )
        .map(brief),
    }),
    'GET diy/diyPages': item('diyPages'),
    'POST diy/diyPages': (call) => {
      const { publish, ...page } = call.input
      const standing = { channel: 0, status: 0, merchant_id: call.merchantId, area_id: call.areaId }
      const { id } = save(
        'diyPages',
        () => standing,
      )({ ...call, input: { ...page, updated_at: now(), ...(publish ? { status: 1 } : {}) } }) as { id: number }
      return { id }
    },
    'PUT diy/diyPages': change('diyPages', 'status'),
    'GET diy/copyDiyPage': ({ records, input }) => {
      const { id: _, ...page } = records.diyPages.get(input.id)
      records.diyPages.add({
        ...page,
        title: `${page.title}（复制）`,
        area_id: number(input.area_id),
        merchant_id: number(input.merchant_id),
        status: number(input.status) === 1 ? 1 : 0,
        updated_at: now(),
      })
    },
    'DELETE diy/diyPages': remove('diyPages'),
    'GET diy/diyLayout': layout.read,
    'PUT diy/diyLayout': layout.write,
    'GET diy/diyTabbar': tabbar.read,
    'PUT diy/diyTabbar': tabbar.write,
    'POST diy/sceneTest': ({ input }) => {
      const result = formula(text(input.computed), (input.form ?? {}) as Fields)
      if (!Number.isFinite(result)) throw new Refusal('公式有误')
      return { result: String(result) }
    },

    'GET advertise/advertiseList': list('advertisements'),
    'POST advertise/advertise': save('advertisements', () => ({ status: 2, sort: 0 })),
    'PUT advertise/advertise': save('advertisements'),
    'PUT advertise/advertiseStatus': change('advertisements', 'status'),
    'DELETE advertise/advertise': remove('advertisements'),
    'POST advertise/notify': (call) => {
      const { records, input } = call
      const notice = input.item as Fields
      if (number(notice.red_id)) issueWithNotice(call, notice)
      if (number(notice.is_notify) === 2) return
      const count = reached(records, notice)
      records.sentNotifications.add({ ...notice, id: 0, created_at: now(), count, success_count: count, fail_count: 0 })
    },
    'GET advertise/notifyList': list('sentNotifications', {
      newestFirst: true,
      only: (row, { input }) => !text(input.message) || JSON.stringify(row.message).includes(text(input.message)),
    }),
  },
}
