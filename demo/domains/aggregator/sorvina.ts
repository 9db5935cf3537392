import type { Developer } from '@/api/DeveloperApi'
import { AppTypeKind } from '@/api/codes/aggregator'
import { DeliveryTeamType } from '@/api/codes/delivery'
import { Flag } from '@/api/codes/flag'
import { RakeScope } from '@/api/codes/reach'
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
  text,
  type Call,
  type Domain,
  type Fields,
} from '../../kit'
import type { Records } from '../../platform'
import { isOwnShop } from '../../rights'
import { addTeam, teamFor } from '../delivery/teams'
import { areaOf, briefMerchant } from '../merchants/merchantRecords'
import { bindArea, rule, seedSorvina, signMerchant } from './sorvinaSeed'

const pullRake = settings(
  'config/pullRakeConfig',
  {
    area_list: [],
    keys: ['rake_method'],
    select: 1,
    is_default: 1,
    pull_rake: rule(3),
  },
  'area',
)
const pushRake = settings(
  'config/pushRakeConfig',
  {
    area_list: [],
    keys: ['rake_method'],
    select: 1,
    is_default: 1,
    push_rake: rule(2),
  },
  'area',
)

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

const shopWithBalance = (records: Records, id: number) => {
  const shop = briefMerchant(records, id)
  return shop && { ...shop, balance: records.merchantAccounts.rows.find((one) => one.merchant_id === id)?.balance ?? 0 }
}

function merchantList(call: Call) {
  const { records } = call
  const rows = records.merchants.rows
    .filter((shop) => isOwnShop(call, shop))
    .map(({ id, title, thumb, mobile, status, open_status, area_id }) => {
      const member = records.members.find(records.clerks.rows.find((clerk) => id in clerk.roles)?.member_id)
      const agent = records.agents.find(records.areas.find(area_id)?.agent_id)
      return {
        ...{ id, title, thumb, mobile, open_status, area_id, ban_status: status },
        member: member && { id: member.id, avatar: member.avatar, mobile: member.mobile, balance: member.balance },
        area: agent && {
          ...areaOf(records, area_id),
          agent: { avatar: agent.avatar, names: agent.names, mobile: agent.mobile },
        },
      }
    })
  return page(rows, call.input)
}

/** Above the two kinds, `types` means a carrier. */
function appList(call: Call) {
  const { types, ...query } = call.input
  const rows = call.records.appBinds.rows
    .filter((app) => call.source !== 'AGENT' || app.area_id === call.areaId)
    .filter(
      (app) =>
        !many(types).length || (number(types) > AppTypeKind.delivery ? app.team_type : app.types) === number(types),
    )
    .map((app) => showBind({ ...app, app_secret: undefined }, call))
  return page(rows, query)
}

/** The list of a capacity type's teams sends their ids to the endpoints of the apps. */
const appsOrTeams = ({ records, input }: Call) => (records.appBinds.find(input.id) ? 'appBinds' : 'deliveryTeams')

/** Fees that are set for many: the rule goes to the shops of the choice, and stays as the standard when it shall. */
function spread(call: Call, key: 'pull_rake' | 'push_rake', standard: ReturnType<typeof settings>) {
  const { records, input } = call
  const shops = new Set(
    records.merchants.rows
      .filter((shop) => call.source !== 'AGENT' || shop.area_id === call.areaId)
      .filter(
        (shop) =>
          [
            false,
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
      : records.teamMerchants.rows
  for (const binding of many(input.keys).includes('rake_method') ? bindings : [])
    if (shops.has(binding.merchant_id)) Object.assign(binding, { [key]: structuredClone(input[key]) })
  if (number(input.is_default) === Flag.on) standard.write(call)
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
  ({ own, input }: Call) => {
    const team = own('deliveryTeams', input.id)
    if (is && text(input.password).length < 6) throw new Refusal('账号或密码错误')
    Object.assign(team, { [field]: { ...team[field], shop_id: is ? `demo-shop-${team.id}` : '' } })
  }

export const sorvina: Domain = {
  seed: seedSorvina,

  forAgentsAndPlatform: {
    'GET merchant/team': (call) => {
      const team = call.readable('deliveryTeams', call.input.id)
      return { item: { ...teamFor(call, team), area: areaOf(call.records, team.area_id) } }
    },
    'POST merchant/team': addTeam,
    'GET merchant/shansongUrl': ({ platform, input }) => ({
      url: `${platform.origin}/demo/carrier?team=${number(input.id)}`,
    }),
    'GET merchant/teamCity': () => cities,
    'POST merchant/teamCity': ({ own, input }) => {
      const team = own('deliveryTeams', input.id)
      const block =
        team.types === DeliveryTeamType.shansong
          ? 'shansong_values'
          : team.types === DeliveryTeamType.uu
            ? 'uu_values'
            : 'dada_values'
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

    'GET merchant/merchantList': merchantList,
    'GET merchant/teamMerchantList': ({ records, input }) =>
      page(
        records.teamMerchants.rows.map(({ id, team_id, merchant_id, is_platform, status }) => {
          const merchant = shopWithBalance(records, merchant_id)
          return {
            id,
            team_id,
            merchant_id,
            is_platform,
            merchant,
            mobile: merchant?.mobile,
            bind_item: { merchant_id, status },
          }
        }),
        input,
      ),
    'POST merchant/bindMerchants': ({ records, input }) => {
      const team_id = records.deliveryTeams.get(input.team_id).id
      const is_platform = number(input.is_platform)
      for (const merchant_id of many(input.merchant_ids).map(number))
        if (!records.teamMerchants.rows.some((one) => one.merchant_id === merchant_id && one.team_id === team_id))
          records.teamMerchants.add({ merchant_id, team_id, status: 1, is_auth: 1, is_platform, delivery_type: 0 })
    },
    'DELETE merchant/bindTeam': remove('teamMerchants'),
    'GET merchant/bindMerchant': item('teamMerchants'),
    'PUT merchant/bindMerchant': save('teamMerchants'),
    'GET merchant/teamList': ({ records, input, merchantId }) => ({
      items: records.teamMerchants.rows
        .filter((one) => one.merchant_id === (number(input.id) || merchantId))
        .flatMap((bind_item) => {
          const team = records.deliveryTeams.find(bind_item.team_id)
          return team ? { id: team.id, title: team.title, thumb: team.thumb, types: team.types, bind_item } : []
        }),
    }),
    'GET merchant/appList': ({ records, input, merchantId }) => ({
      items: records.svAppBindings.rows
        .filter((one) => one.merchant_id === (number(input.merchant_id) || merchantId))
        .flatMap((one) => {
          const app = records.appBinds.find(one.app_bind_id)
          return app?.types === AppTypeKind.platform
            ? { ...one, app: { id: app.id, title: app.title, thumb: app.thumb } }
            : []
        }),
    }),
    'POST merchant/appBind': ({ records, input }) => {
      for (const id of many(input.merchant_ids)) signMerchant(records, number(input.app_bind_id), number(id))
    },
    'DELETE merchant/appBind': remove('svAppBindings'),
    'GET merchant/appBind': item('svAppBindings'),
    'PUT merchant/appBind': save('svAppBindings'),
    'PUT merchant/appBindStatus': change('svAppBindings', 'status'),
    'PUT merchant/appBindDetail': save('svAppBindings'),

    'GET config/pullRakeConfig': pullRake.read,
    'PUT merchant/pullRakeList': (call) => spread(call, 'pull_rake', pullRake),
    'GET config/pushRakeConfig': pushRake.read,
    'PUT merchant/pushRakeList': (call) => spread(call, 'push_rake', pushRake),

    'GET developer/developerList': ({ records, input }) => page(records.developers.rows.map(withoutPassword), input),
    'GET developer/developer': ({ records, input }) => {
      const developer = withoutPassword(records.developers.get(input.id))
      return { item: { ...developer, withdraw_balance: developer.balance, role: 'isv', roles: [] } }
    },
    'GET developer/appTypeList': list('appTypes', {
      show: showType,
      only: (type, { records, input }) =>
        !number(input.area_id) ||
        records.appBinds.rows.some((app) => app.app_type_id === type.id && app.area_id === number(input.area_id)),
    }),
    'GET developer/appType': item('appTypes'),
    'GET developer/appBindList': appList,
    'GET developer/appBind': (call) => ({
      item: showBind(call.readable('appBinds', call.input.id) as unknown as Fields, call),
    }),
    'POST developer/appBind': save('appBinds', ({ areaId }) => ({
      area_id: areaId,
      status: 1,
      app_secret: `demo-app-secret-${now()}`,
    })),
    'PUT developer/appBind': save('appBinds'),
    'PUT developer/appBindBase': (call) => change(appsOrTeams(call), 'status', 'sort')(call),
    'DELETE developer/appBind': (call) => remove(appsOrTeams(call))(call),
    'GET developer/appBindListByArea': appList,
    'GET developer/appBindMerchantList': ({ records, input: { id, ...query } }) =>
      page(
        records.svAppBindings.rows
          .filter((one) => one.app_bind_id === number(id))
          .map((one) => ({
            id: one.id,
            status: one.status,
            merchant: shopWithBalance(records, one.merchant_id),
          })),
        query,
      ),
    'PUT developer/appBindMerchantStatus': change('svAppBindings', 'status'),
    'GET developer/teamTypeList': ({ records, input }) =>
      page(
        records.appTypes.rows.map(({ id, title, thumb, team_type, types, status }) => ({
          id,
          app_id: id,
          title,
          thumb,
          team_type,
          types,
          status,
        })),
        input,
      ),
  },
  forPlatform: {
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
          (number(input.select) === RakeScope.all ||
            (number(input.select) === RakeScope.areas && many(input.area_ids).map(number).includes(one.area_id)))
        )
          Object.assign(one, structuredClone(rules))
      if (number(input.is_default) === Flag.on)
        Object.assign(records.appTypes.get(input.app_type_id), structuredClone(rules))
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
    'POST developer/appType': save('appTypes', () => ({ status: 2, ban_status: 2, is_open: 2, sort: 0 })),
    'PUT developer/appType': save('appTypes'),
    'PUT developer/appTypeBase': change('appTypes', 'ban_status', 'status'),
    'DELETE developer/appType': remove('appTypes'),
    'POST developer/appBindByAreaIds': ({ records, input }) => {
      const type = records.appTypes.get(input.id)
      for (const areaId of many(input.area_ids).map(number))
        if (!records.appBinds.rows.some((one) => one.app_type_id === type.id && one.area_id === areaId))
          bindArea(records, type, areaId)
    },
  },
}
