import type { AppBind, AppType, Developer, TeamType } from '@/api/DeveloperApi'
import type { SvAppBinding, SvMerchantBinding } from '@/api/SvTeamApi'
import {
  change,
  inQuery,
  item,
  list,
  many,
  now,
  number,
  page,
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
import { briefMerchant, maySee, showMerchant } from '../merchants/merchantRecords'
import { newTeam } from '../riders/riderSeed'

type Binding = Omit<SvMerchantBinding, 'id'> & { id: number; team_id: number }
declare module '../../platform' {
  interface Records {
    developers: Table<Developer & { password: string }>
    appTypes: Table<Omit<AppType, 'developer'>>
    appBinds: Table<Omit<AppBind, 'area' | 'app'>>
    teamTypes: Table<TeamType>
    svBindings: Table<Binding>
    svAppBindings: Table<Omit<SvAppBinding, 'app'> & { app_bind_id: number }>
  }
}

const rule = (percent: number) => ({
  rake_method: 2,
  rake_fix: 0,
  rake_delivery_percent: percent,
  rake_min: 0.1,
  rake_max: 5,
})
const pullRake = settings('config/pullRakeConfig', {
  area_list: [],
  keys: [],
  select: 1,
  is_default: 1,
  pull_rake: rule(3),
})
const pushRake = settings('config/pushRakeConfig', {
  area_list: [],
  keys: [],
  select: 1,
  is_default: 1,
  push_rake: rule(2),
})

const areaOf = (records: Records, id: number) => {
  const area = records.areas.find(id)
  return area && { id, title: area.title, thumb: area.thumb }
}
const appOf = (records: Records, id: number) => {
  const type = records.appTypes.find(id)
  return type && { id, title: type.title, thumb: type.thumb }
}
const showBind = (row: Fields, { records }: Call) => ({
  ...row,
  area: areaOf(records, number(row.area_id)),
  app: appOf(records, number(row.app_type_id)),
})
const showType = (row: Fields, { records }: Call) => {
  const developer = records.developers.find(row.developer_id)
  return {
    ...row,
    developer: developer && { avatar: developer.avatar, names: developer.names, mobile: developer.mobile },
  }
}
const withoutPassword = ({ password: _, ...developer }: Records['developers']['rows'][number]): Developer => developer

/** The shop's bindings to the apps of its area; they begin when somebody first looks. */
function appsOf({ records }: Call, merchantId: number) {
  const area = records.merchants.get(merchantId).area_id
  for (const { id } of records.appBinds.rows.filter((one) => one.area_id === area && one.types === 0)) {
    if (!records.svAppBindings.rows.some((one) => one.merchant_id === merchantId && one.app_bind_id === id))
      records.svAppBindings.add({
        merchant_id: merchantId,
        app_bind_id: id,
        status: 1,
        is_bind: (merchantId + id) % 3 ? 1 : 2,
        pull_rake: rule(3),
      })
  }
  return records.svAppBindings.rows
    .filter((one) => one.merchant_id === merchantId)
    .map((one) => {
      const bind = records.appBinds.find(one.app_bind_id)
      return { ...one, app: bind && { id: bind.id, title: bind.title, thumb: bind.thumb } }
    })
}

/** Fees that are set for many: the rule goes to the shops of the choice, and stays as the standard when it shall. */
function spread(call: Call, key: 'pull_rake' | 'push_rake', standard: ReturnType<typeof settings>) {
  const { records, input } = call
  const shops = new Set(
    records.merchants.rows
      .filter((shop) => call.source !== 'AGENT' || shop.area_id === call.areaId)
      .filter(
        (shop) =>
          [
            true,
            true,
            many(input.merchant_ids).map(number).includes(shop.id),
            many(input.area_ids).map(number).includes(shop.area_id),
          ][number(input.select)],
      )
      .map(({ id }) => id),
  )
  const app = number(input.app_bind_area_id)
  const bindings =
    key === 'pull_rake'
      ? records.svAppBindings.rows.filter((one) => !app || one.app_bind_id === app)
      : records.svBindings.rows
  for (const binding of many(input.keys).includes('rake_method') ? bindings : [])
    if (shops.has(binding.merchant_id)) Object.assign(binding, { [key]: structuredClone(input[key]) })
  if (number(input.is_default) === 1) standard.write(call)
}

const cities = {
  ss_data: ['青禾市', '贵阳市', '昆明市'],
  uu_data: [
    { city_name: '青禾市', county_name: '青禾区' },
    { city_name: '贵阳市', county_name: '' },
  ],
  dada_data: [
    { CityName: '青禾市', CityCode: '0859' },
    { CityName: '贵阳市', CityCode: '0851' },
  ],
}
const authorise =
  (field: 'cc_values' | 'kfw_values', is: boolean) =>
  ({ records, input }: Call) => {
    const team = records.deliveryTeams.get(input.id)
    if (is && !(text(input.mobile) && text(input.password))) throw new Refusal('账号或密码错误')
    Object.assign(team, { [field]: { ...team[field], isAuth: is, mobile: is ? text(input.mobile) : '' } })
  }

export const sorvina: Domain = {
  seed(records) {
    const developer = (id: number, names: string, real_name: string, balance: number) => ({
      id,
      names,
      real_name,
      avatar: `demo/avatar-1${id}.webp`,
      mobile: `1390000000${id}`,
      password: '',
      status: 1,
      balance,
      ali_account: '',
      bank_code: 1002,
      bank_account: '',
      withdraw_cycle: 7,
      withdraw_min: 100,
      withdraw_percent: 0.6,
      withdraw_fee_min: 1,
      withdraw_fee_max: 50,
    })
    records.developers = new Table([
      developer(1, '快单科技', '沈一鸣', 862.4),
      developer(2, '云厨软件', '贾思雨', 128.05),
    ])
    const apps: [title: string, types: number, developer_id: number, thumb: string][] = [
      ['美团外卖', 0, 0, 'assets/sv/meituan.png'],
      ['淘宝闪购', 0, 0, 'assets/sv/tb.jpg'],
      ['京东秒送', 0, 0, 'assets/sv/jd.png'],
      ['抖音外卖', 0, 0, 'assets/sv/douyin.png'],
      ['快单收银', 0, 1, ''],
      ['云厨配送', 1, 2, ''],
    ]
    records.appTypes = new Table(
      apps.map(([title, types, developer_id, thumb], at) => ({
        id: at + 1,
        title,
        types,
        developer_id,
        thumb,
        status: at === 5 ? 2 : 1,
        ban_status: 2,
        is_open: at < 4 ? 1 : 2,
        sort: at,
        platform_pull_rake: rule(3),
        platform_push_rake: rule(2),
      })),
    )
    records.appBinds = new Table<Records['appBinds']['rows'][number]>(
      records.areas.rows.flatMap((area) =>
        records.appTypes.rows
          .filter((type) => type.status === 1)
          .map((type) => ({
            id: area.id * 100 + type.id,
            app_type_id: type.id,
            types: type.types,
            title: type.title,
            thumb: type.thumb,
            area_id: area.id,
            status: 1,
            sort: type.sort,
            app_secret: `demo-app-secret-${area.id}-${type.id}`,
            platform_pull_rake: rule(3),
            isv_pull_rake: rule(1),
            values: {},
          })),
      ),
    )
    for (const [title, team_type, logo] of [
      ['顺丰同城', 2, 'sf.jpg'],
      ['达达快送', 7, 'dada.webp'],
    ] as const)
      records.appTypes.add({
        title,
        team_type,
        thumb: `assets/other/${logo}`,
        types: 1,
        status: 1,
        ban_status: 2,
        is_open: 1,
        sort: 0,
      })
    records.teamTypes = new Table<TeamType>(
      ['平台配送', '顺丰同城', '闪送', 'UU跑腿', '达达快送'].map((title, at) => ({
        id: at + 1,
        title,
        thumb: '',
        team_type: [1, 2, 5, 6, 7][at]!,
        app_id: 0,
        types: 1,
        status: 1,
      })),
    )
    records.svBindings = new Table()
    records.svAppBindings = new Table()
    for (const { id: merchant_id } of records.merchants.rows)
      for (const { id: team_id, is_open } of records.deliveryTeams.rows) {
        if (is_open === 1 && (merchant_id + team_id) % 3)
          records.svBindings.add({
            merchant_id,
            team_id,
            status: 1,
            is_auth: 1,
            is_platform: 1,
            out_merchant_id: '',
            push_rake: rule(2),
          })
      }
  },

  endpoints: {
    'GET merchant/team': ({ records, input }) => {
      const team = records.deliveryTeams.get(input.id)
      return { item: { ...team, area: areaOf(records, team.area_id) } }
    },
    'POST merchant/team': ({ records, input }) => ({
      id: records.deliveryTeams.add({
        ...newTeam,
        ...(input.item as Partial<typeof newTeam>),
        id: 0,
      } as Records['deliveryTeams']['rows'][number]).id,
    }),
    'GET merchant/shansongUrl': ({ platform, input }) => ({
      url: `${platform.origin}/demo/carrier?team=${number(input.id)}`,
    }),
    'GET merchant/teamCity': () => cities,
    'POST merchant/teamCity': ({ records, input }) => {
      const team = records.deliveryTeams.get(input.id)
      const block = team.types === 5 ? 'shansong_values' : team.types === 6 ? 'uu_values' : 'dada_values'
      Object.assign(team, {
        [block]: {
          ...team[block],
          city_name: text(input.city_name),
          ...(input.city_code ? { city_code: text(input.city_code) } : {}),
        },
      })
    },
    'POST merchant/ccBind': inQuery(authorise('cc_values', true)),
    'GET merchant/ccUnBind': authorise('cc_values', false),
    'POST merchant/kfwBind': inQuery(authorise('kfw_values', true)),
    'GET merchant/kfwUnBind': authorise('kfw_values', false),

    'GET merchant/merchantList': (call) =>
      page(
        call.records.merchants.rows
          .filter((shop) => maySee(shop, call))
          .map((shop) => showMerchant(call.records, shop)),
        { ...call.input, status: '' },
      ),
    'GET merchant/teamMerchantList': list('svBindings', {
      show: (row, { records }) => ({
        id: row.id,
        team_id: row.team_id,
        types: records.deliveryTeams.find(row.team_id)?.types,
        is_platform: row.is_platform,
        merchant_id: row.merchant_id,
        merchant: { balance: 0, ...briefMerchant(records, number(row.merchant_id)) },
        bind_item: { merchant_id: row.merchant_id, status: row.status },
      }),
    }),
    'POST merchant/bindMerchants': ({ records, input }) => {
      const team_id = number(input.team_id)
      for (const merchant_id of many(input.merchant_ids).map(number)) {
        if (!records.svBindings.rows.some((one) => one.merchant_id === merchant_id && one.team_id === team_id))
          records.svBindings.add({
            merchant_id,
            team_id,
            status: 1,
            is_auth: 1,
            is_platform: number(input.is_platform),
            push_rake: rule(2),
          })
      }
    },
    'DELETE merchant/bindTeam': remove('svBindings'),
    'GET merchant/bindMerchant': item('svBindings'),
    'PUT merchant/bindMerchant': save('svBindings'),
    'GET merchant/teamList': ({ records, input, merchantId }) => {
      const shop = number(input.id) || merchantId
      return {
        items: records.deliveryTeams.rows
          .filter((team) => team.is_open === 1)
          .map(({ id, title, thumb, types }) => ({
            id,
            title,
            thumb,
            types,
            bind_item: records.svBindings.rows.find((one) => one.team_id === id && one.merchant_id === shop),
          })),
      }
    },
    'GET merchant/appList': (call) => ({ items: appsOf(call, number(call.input.merchant_id) || call.merchantId) }),
    'GET merchant/appBind': item('svAppBindings'),
    'PUT merchant/appBind': save('svAppBindings'),
    'PUT merchant/appBindStatus': change('svAppBindings', 'status'),
    'PUT merchant/appBindDetail': save('svAppBindings'),

    'GET config/pullRakeConfig': pullRake.read,
    'PUT merchant/pullRakeList': (call) => spread(call, 'pull_rake', pullRake),
    'GET config/pushRakeConfig': pushRake.read,
    'PUT merchant/pushRakeList': (call) => spread(call, 'push_rake', pushRake),
    'PUT developer/appBindList': ({ records, input }) => {
      const rules = Object.fromEntries(
        many(input.keys)
          .map(text)
          .filter((key) => key.endsWith('_rake'))
          .map((key) => [key, input[key]]),
      )
      for (const one of records.appBinds.rows)
        if (
          one.app_type_id === number(input.app_type_id) &&
          (number(input.select) !== 3 || many(input.area_ids).map(number).includes(one.area_id))
        )
          Object.assign(one, structuredClone(rules))
      if (number(input.is_default) === 1) Object.assign(records.appTypes.get(input.app_type_id), structuredClone(rules))
    },

    'GET developer/developerList': ({ records, input }) => page(records.developers.rows.map(withoutPassword), input),
    'GET developer/developer': ({ records, input }) => {
      const developer = withoutPassword(records.developers.get(input.id))
      return { item: { ...developer, withdraw_balance: developer.balance, role: 'isv', roles: [] } }
    },
    'POST developer/developer': (call) => {
      save('developers', () => ({ status: 1, balance: 0 }))(call)
    },
    'PUT developer/developer': ({ records, input }) => {
      const { password, ...sent } = (input.item ?? input) as Fields
      Object.assign(records.developers.get(sent.id), sent, { id: number(sent.id) }, password ? { password } : {})
    },
    'PUT developer/disableDeveloper': ({ records, input }) => {
      for (const id of many(input.ids)) records.developers.get(id).status = number(input.ban ?? input.status)
    },
    'GET developer/appTypeList': list('appTypes', { show: showType }),
    'GET developer/appType': item('appTypes'),
    'POST developer/appType': save('appTypes', () => ({ status: 2, ban_status: 2, is_open: 2, sort: 0 })),
    'PUT developer/appType': save('appTypes'),
    'PUT developer/appTypeBase': change('appTypes', 'ban_status', 'status'),
    'DELETE developer/appType': remove('appTypes'),
    'GET developer/appBindList': list('appBinds', { show: showBind }),
    'GET developer/appBind': (call) => ({
      item: showBind(call.records.appBinds.get(call.input.id) as unknown as Fields, call),
    }),
    'POST developer/appBind': save('appBinds', ({ areaId }) => ({
      area_id: areaId,
      status: 1,
      app_secret: `demo-app-secret-${now()}`,
    })),
    'PUT developer/appBind': save('appBinds'),
    'PUT developer/appBindBase': change('appBinds', 'status'),
    'DELETE developer/appBind': remove('appBinds'),
    'POST developer/appBindByAreaIds': ({ records, input }) => {
      const type = records.appTypes.get(input.id)
      for (const area_id of many(input.area_ids).map(number)) {
        if (records.appBinds.rows.some((one) => one.app_type_id === type.id && one.area_id === area_id)) continue
        records.appBinds.add({
          app_type_id: type.id,
          types: type.types,
          title: type.title,
          thumb: type.thumb,
          area_id,
          status: 1,
          app_secret: `demo-app-secret-${now()}`,
          platform_pull_rake: type.platform_pull_rake,
          values: {},
        })
      }
    },
    'GET developer/appBindListByArea': list('appBinds', {
      show: showBind,
      only: (row, { areaId }) => !areaId || row.area_id === areaId,
    }),
    'GET developer/appBindMerchantList': ({ records, input: { id, ...query } }) =>
      page(
        records.svAppBindings.rows
          .filter((one) => one.app_bind_id === number(id))
          .map((one) => ({
            id: one.id,
            status: one.status,
            merchant: { balance: 0, ...briefMerchant(records, one.merchant_id) },
          })),
        query,
      ),
    'PUT developer/appBindMerchantStatus': change('svAppBindings', 'status'),
    'GET developer/teamTypeList': list('teamTypes'),
  },
}
