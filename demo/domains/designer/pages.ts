import type { DiyPage } from '@/api/DiyApi'
import { DiyChannel, DiyPageStatus, DiyPageType } from '@/api/codes/designer'
import { PartyKind } from '@/api/codes/system'
import { bindPage, copyForShop } from '../../../src/screens/designer/dataWidgets/shopBinding'
import { defaultLayout } from '../../../src/screens/designer/page/pageRecord'
import type { PageDesign } from '../../../src/screens/designer/shared/diyPage'
import { pagesData } from '../../../src/screens/designer/page/pageTemplates'
import { posterFields } from '../../../src/screens/designer/poster/posterRecord'
import { posterPageTemplates } from '../../../src/screens/designer/poster/posterTemplates'
import { defaultSceneLayout, initPage } from '../../../src/screens/designer/scene/sceneRecord'
import { pagesData as sceneTemplates } from '../../../src/screens/designer/scene/sceneTemplates'
import { now, number, page, remove, Table, text, type Answer, type Call, type Domain } from '../../kit'
import { areaOfAgent } from '../../rights'

type PageRow = DiyPage & { area_id: number }
declare module '../../platform' {
  interface Records {
    diyPages: Table<PageRow>
  }
}

const makers = { SYS: PartyKind.platform, AGENT: PartyKind.agent, MERCHANT: PartyKind.merchant }
/** A widget's `routerMode` 1 means "a scene, not chosen yet", so no page has that id. */
const firstId = 11

const brief = ({ component: _, layout: __, ...row }: PageRow) => row
const placeOf = (call: Call) => ({ merchant_id: call.merchantId, area_id: areaOfAgent(call) })
function isOfThisPlace(call: Call, row: PageRow) {
  const { merchant_id, area_id } = placeOf(call)
  return row.merchant_id === merchant_id && (!!merchant_id || row.area_id === area_id)
}
/** Agents see the platform's designs too; the platform sees all. */
function isListed(call: Call, row: PageRow) {
  // Outside a shop, its account would pass for the platform.
  if (call.source === 'MERCHANT' && !call.merchantId) return call.account.merchant_ids.includes(row.merchant_id ?? 0)
  return isOfThisPlace(call, row) || (!call.merchantId && (call.source === 'SYS' || (!row.area_id && !row.merchant_id)))
}
const ofChannel = (call: Call) => call.records.diyPages.rows.filter((row) => row.channel === number(call.input.channel))

/** An owner has one page of each kind in use; custom pages, posters and scenes stand side by side. */
function apply({ records }: Call, row: PageRow) {
  const isRival = (other: PageRow) =>
    (['channel', 'types', 'merchant_id', 'area_id'] as const).every((field) => other[field] === row[field])
  if (!row.channel && row.types !== DiyPageType.custom)
    for (const other of records.diyPages.rows.filter(isRival)) other.status = DiyPageStatus.idle
  row.status = DiyPageStatus.applied
}

/** On a shop's page nothing stays that another shop sells, or that leads there. */
function textsFor(shopId: number, { component, layout, merchant_id }: PageRow) {
  // A link is a JSON text inside the design, so its quotes are escaped.
  const linkToShop = new RegExp(String.raw`(\\"merchant_id\\":)${merchant_id}\b`, 'g')
  const read = (text: string) => JSON.parse(text.replace(linkToShop, (_, field: string) => field + shopId)) as never
  const design: PageDesign = { data: read(component || '[]'), layout: read(layout || '{}') }
  // First its own shop, so that what names none counts as that one's.
  for (const shop of [merchant_id, shopId].filter(Boolean) as number[]) {
    design.data = design.data.map((widget) => copyForShop(widget, shop))
    bindPage(design, shop)
  }
  return { component: JSON.stringify(design.data), layout: JSON.stringify(design.layout) }
}

/** One record that is absent until it was saved. */
function single(key: string): Record<'read' | 'write', Answer> {
  return {
    read: ({ platform }) => ({ item: platform.settings.get(key) }),
    write: ({ platform, input }) => void platform.settings.set(key, input.item as Record<string, unknown>),
  }
}
const layout = single('diy/diyLayout')
const tabbar = single('diy/diyTabbar')

function scene(name: string, title = name): Partial<PageRow> {
  const template = sceneTemplates.find((one) => one.name === name)!
  const design = initPage({ data: template.components, layout: { ...defaultSceneLayout(), ...template.layout, title } })
  return { channel: DiyChannel.scene, component: JSON.stringify(design.data), layout: JSON.stringify(design.layout) }
}

export const designedPages: Domain = {
  seed(records) {
    records.diyPages = new Table()
    const { idle, applied } = DiyPageStatus
    function add(title: string, types: number, status: number, more: Partial<PageRow> & { template?: string } = {}) {
      const { template: name, ...given } = more
      const template = pagesData.find((one) => one.name === name)
      const widgets = template?.components ?? []
      const { merchant_id: shopId } = given
      const age = records.diyPages.rows.length + 1
      records.diyPages.add({
        id: firstId + age - 1,
        title,
        types,
        status,
        channel: DiyChannel.page,
        source: PartyKind.platform,
        thumb: template?.thumb ?? '',
        sort: 0,
        group_id: 0,
        merchant_id: 0,
        area_id: 0,
        component: JSON.stringify(shopId ? widgets.map((widget) => copyForShop(widget, shopId)) : widgets),
        layout: JSON.stringify({ ...(template && defaultLayout(types)), ...template?.layout, title }),
        created_at: now() - (60 - age) * 86400,
        updated_at: now() - (30 - age) * 50000,
        ...given,
      })
    }
    add('平台首页', DiyPageType.home, applied, { template: '外卖首页' })
    add('个人中心', DiyPageType.mine, applied, { template: '个人中心' })
    add('夏日奶茶节', DiyPageType.custom, idle, { template: '活动专题' })
    add('超级会员', DiyPageType.vip, applied, { template: '超级会员' })
    add('签到有礼', DiyPageType.signIn, idle, { template: '签到有礼' })
    add('老街牛肉面主页', DiyPageType.shop, applied, {
      template: '店铺主页',
      merchant_id: 1,
      source: PartyKind.merchant,
    })
    add('老街周年庆', DiyPageType.shop, idle, { template: '活动专题', merchant_id: 1, source: PartyKind.merchant })
    add('城西首页', DiyPageType.home, applied, { template: '外卖首页', area_id: 1, source: PartyKind.agent })
    function addPoster(title: string, status: number, template: string, more: Partial<PageRow> = {}) {
      const { layout, components, thumb } = posterPageTemplates.find((one) => one.title === template)!
      const page = { ...layout, name: title, cover: thumb, group_id: more.group_id }
      add(title, layout.types!, status, { ...posterFields({ layout: page, components }), ...more })
    }
    addPoster('邀请好友海报', applied, '邀请有礼')
    addPoster('新店开业海报', applied, '盛大开业')
    addPoster('招商宣传册', idle, '合作手册', { group_id: 1 })
    addPoster('招牌菜海报', applied, '今日招牌')
    addPoster('到店收款码', idle, '收款码 · 晴空')
    addPoster('老街好店推荐', applied, '好店推荐', { merchant_id: 1, source: PartyKind.merchant })
    for (const page of ['首页', '中间页', '尾页'])
      addPoster(`年度账单${page}`, idle, `年度账单 · ${page}`, { group_id: 2 })
    add('搬家服务预约', 0, applied, scene('搬家服务预约'))
    add('帮我取送', 0, applied, scene('帮我取送'))
    add('帮我买', 0, applied, scene('帮我买'))
    add('城西帮我买', 0, applied, { ...scene('帮我买', '城西帮我买'), area_id: 1, source: PartyKind.agent })
    add('老街代取送', 0, applied, { ...scene('帮我取送', '老街代取送'), merchant_id: 1, source: PartyKind.merchant })
  },
  forEverybody: {
    'GET diy/diyPagesList': (call) => {
      const { keyword, channel: _, ...query } = call.input
      const fits = ({ id, title }: PageRow) => title.includes(text(keyword)) || id === number(keyword)
      return page(
        ofChannel(call)
          .filter((row) => isListed(call, row) && fits(row))
          .map(brief)
          .reverse(),
        query,
      )
    },
    'GET diy/diyPagesListByStatus': (call) => ({
      items: ofChannel(call)
        .filter((row) => row.status === DiyPageStatus.applied && isOfThisPlace(call, row))
        .map(brief),
    }),
    'GET diy/diyPages': ({ readable, records, input }) => ({
      item: records.diyPages.find(input.id) && readable('diyPages', input.id),
    }),
    'POST diy/diyPages': (call) => {
      const { publish, id, ...sent } = call.input
      const row = number(id)
        ? call.own('diyPages', id)
        : call.records.diyPages.add({
            title: '',
            types: 0,
            component: '',
            layout: '',
            channel: 0,
            status: 0,
            source: makers[call.source],
            created_at: now(),
            ...placeOf(call),
          })
      Object.assign(row, sent, { updated_at: now() })
      if (publish) apply(call, row)
      return { id: row.id }
    },
    'PUT diy/diyPages': (call) => {
      const row = call.own('diyPages', call.input.id)
      if (number(call.input.status) === DiyPageStatus.applied) apply(call, row)
      else row.status = DiyPageStatus.idle
    },
    'GET diy/copyDiyPage': (call) => {
      const { records, input } = call
      const row = call.readable('diyPages', input.id)
      const merchant_id = number(input.merchant_id) || call.merchantId
      const isForOther =
        merchant_id && merchant_id !== row.merchant_id && row.types === DiyPageType.shop && !row.channel
      const copy = records.diyPages.add({
        ...row,
        ...(isForOther && textsFor(merchant_id, row)),
        id: 0,
        title: `${row.title}（复制）`,
        status: 0,
        source: number(input.agent_id) ? makers.AGENT : makers[call.source],
        area_id: number(input.area_id) || placeOf(call).area_id,
        merchant_id,
        created_at: now(),
        updated_at: now(),
      })
      if (number(input.status) === DiyPageStatus.applied) apply(call, copy)
    },
    'DELETE diy/diyPages': remove('diyPages'),
  },
  forAgentsAndPlatform: {
    'GET diy/diyLayout': layout.read,
    'GET diy/diyTabbar': tabbar.read,
  },
  forPlatform: {
    'PUT diy/diyLayout': layout.write,
    'PUT diy/diyTabbar': tabbar.write,
  },
}
