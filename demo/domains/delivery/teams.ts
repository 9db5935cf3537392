import type { DeliveryTeam } from '@/api/DeliveryApi'
import { DeliveryFeeType, DeliveryTeamType } from '@/api/codes/delivery'
import { Flag } from '@/api/codes/flag'
import { DelivererScope } from '@/api/codes/rider'
import {
  change,
  inQuery,
  item,
  many,
  number,
  page,
  Refusal,
  remove,
  text,
  type Call,
  type Domain,
  type Fields,
} from '../../kit'
import { areaOfAgent } from '../../rights'
import type { Records } from '../../platform'
import { accountOf, briefMerchant } from '../merchants/merchantRecords'
import { visible } from '../orders/orderRecords'
import { newTeam } from '../riders/riderSeed'

const keys = (carrier: string) => ({
  app_id: `${carrier}-10086`,
  app_key: `${carrier}-key`,
  app_secret: `${carrier}-demo-secret`,
})
const ownColoursNone = { bg_color: '', color: '' }

const cityFields: Record<number, 'shansong_values' | 'uu_values' | 'dada_values'> = {
  [DeliveryTeamType.shansong]: 'shansong_values',
  [DeliveryTeamType.uu]: 'uu_values',
  [DeliveryTeamType.dada]: 'dada_values',
}

const credentials: Record<number, Partial<DeliveryTeam>> = {
  [DeliveryTeamType.shunfeng]: {
    sf_values: { dev_id: '1500032', dev_key: 'sf-demo-secret', shop_id: '3243279847', shop_source: 'Lumaro' },
  },
  [DeliveryTeamType.shansong]: {
    code: 'authorised',
    shansong_values: { ...keys('ss'), city_name: '青禾市', store_id: null, shop_id: '20000371' },
  },
  [DeliveryTeamType.uu]: {
    uu_values: { ...keys('uu'), open_id: 'uu-open-91', city_name: '青禾市', county_name: '城东区' },
  },
  [DeliveryTeamType.dada]: {
    dada_values: { ...keys('dada'), source_id: '73753', origin_mark: 'lumaro', is_send_address: 2 },
  },
}

/** Teams that no shop is bound to yet. */
const furtherTeams: Partial<DeliveryTeam>[] = [
  {
    title: 'Sorvina聚合配送',
    types: DeliveryTeamType.sorvina,
    area_id: 1,
    delivery_type: DeliveryFeeType.asCarrier,
    type_order_percent: 100,
    bg_color: 'linear-gradient(90deg, rgb(240, 130, 0), #e5392c)',
    color: '#fff',
    qx_values: { ...keys('sv'), server_host: '', merchant_id: 1024, is_turn_hub: 2 },
  },
  {
    title: '曹操跑腿',
    types: DeliveryTeamType.caocao,
    area_id: 1,
    ...ownColoursNone,
    cc_values: {
      client_id: 'cc-10086',
      client_secret: 'cc-demo-secret',
      sub_type: 1,
      shop_id: '',
      mobile: '',
      password: '',
      isAuth: false,
    },
  },
  { title: '快服务', types: DeliveryTeamType.kuaifuwu, area_id: 2, ...ownColoursNone, kfw_values: keys('kfw') },
  { title: '美团配送', types: DeliveryTeamType.meituan, area_id: 3, status: 2, ...ownColoursNone },
]

const logos: Record<number, string> = {
  [DeliveryTeamType.shunfeng]: 'sf.jpg',
  [DeliveryTeamType.shansong]: 'shansong.png',
  [DeliveryTeamType.uu]: 'UU.png',
  [DeliveryTeamType.dada]: 'dada.webp',
}

function seed(records: Records) {
  for (const team of records.deliveryTeams.rows) {
    const logo = logos[team.types]
    Object.assign(team, structuredClone(credentials[team.types]), { type_distance_type: 2, type_distance_math: 1 })
    if (logo) team.thumb = `assets/other/${logo}`
  }
  for (const team of furtherTeams) records.deliveryTeams.add({ ...newTeam, ...structuredClone(team) })

  const [, settledOutside, unauthorised] = records.teamMerchants.rows.filter((one) => one.team_id === 3).reverse()
  Object.assign(settledOutside ?? {}, { is_platform: 2, out_merchant_id: 'SF-880213' })
  Object.assign(unauthorised ?? {}, { is_auth: 2 })
}

function showTeam(records: Records, team: DeliveryTeam): DeliveryTeam {
  const area = records.areas.find(team.area_id)
  const app = records.appTypes.find(team.app_type_id)
  return {
    ...team,
    area: area && { id: area.id, title: area.title, thumb: area.thumb },
    app_item: app ? { title: app.title } : team.types === DeliveryTeamType.platform ? { title: '平台配送' } : undefined,
  }
}
const withoutCredentials = (team: DeliveryTeam) =>
  Object.fromEntries(Object.entries(team).filter(([field]) => !field.endsWith('_values')))

const areaIsVisible = (call: Call, area_id: number) =>
  call.source === 'MERCHANT' || visible({ ...call, merchantId: 0 }, { area_id })
const shopIsVisible = (call: Call, merchant_id: number) =>
  visible({ ...call, merchantId: 0 }, { merchant_id, area_id: call.records.merchants.find(merchant_id)?.area_id })

function teamsOfType({ records, input }: Call) {
  const teams = records.deliveryTeams.rows.filter((team) => 'app_id' in team)
  const rows = teams.map((team) => withoutCredentials(showTeam(records, team)))
  return page(
    rows.map((team) => ({ ...team, area_title: records.areas.find(team.area_id)?.title ?? '' })),
    input,
  )
}

function teamList(call: Call) {
  const { area_id, team_id, keyword, ...query } = call.input
  if (number(query.app_id)) return teamsOfType(call)
  const rows = call.records.deliveryTeams.rows.filter(
    (team) =>
      team.title.includes(text(keyword)) &&
      (!number(team_id) || team.id === number(team_id)) &&
      (team.is_open === Flag.on ||
        (areaIsVisible(call, team.area_id) && (!number(area_id) || team.area_id === number(area_id)))),
  )
  return page(
    rows.map((team) => withoutCredentials(showTeam(call.records, team))),
    query,
  )
}

/** What is stored of a sent team, which may be a part of one. */
function stored({ area: _, app_item: __, app_type_id: ___, app_bind_area_id, ...team }: Fields) {
  if ('title' in team && !text(team.title)) throw new Refusal('请输入团队名称')
  return {
    ...team,
    ...(app_bind_area_id !== undefined && { app_type_id: number(app_bind_area_id) }),
  } as Partial<DeliveryTeam>
}

export function addTeam(call: Call) {
  const area_id = areaOfAgent(call)
  const team = { ...newTeam, ...stored(call.input.item as Fields), ...(area_id && { area_id }), id: 0 }
  return { id: call.records.deliveryTeams.add(team).id }
}

/** Teams that are open to all areas belong to the platform. */
const isOwnTeam = ({ source, account }: Call, { area_id, is_open }: DeliveryTeam) =>
  source !== 'AGENT' || (is_open !== Flag.on && account.area_ids.includes(area_id ?? 0))
/** Only the side that keeps the team sees its carrier's keys. */
export function teamFor(call: Call, team: DeliveryTeam) {
  const shown = showTeam(call.records, team)
  return isOwnTeam(call, team) ? shown : withoutCredentials(shown)
}

const teamBinding = ({ records, input }: Call) =>
  records.teamMerchants.rows.find(
    (one) => one.team_id === number(input.team_id) && one.merchant_id === number(input.merchant_id),
  )
const bindCarrier = (values: 'cc_values' | 'kfw_values', shop_id: string) =>
  inQuery(({ own, input }) => {
    if (shop_id && text(input.password).length < 6) throw new Refusal('账号或密码错误')
    const team = own('deliveryTeams', input.id)
    Object.assign(team, { [values]: { ...team[values], shop_id } })
  })

/** The operator has agreed on the carrier's own page. */
export function authoriseTeam(records: Records, { team }: { team: number }) {
  records.deliveryTeams.get(team).code = 'authorised'
}

export const teams: Domain = {
  seed,
  forAgentsAndPlatform: {
    'GET delivery/teamList': teamList,
    'GET delivery/team': (call) => ({ item: teamFor(call, call.readable('deliveryTeams', call.input.id)) }),
    'POST delivery/team': addTeam,
    'PUT delivery/team': ({ own, input }) => ({
      id: Object.assign(own('deliveryTeams', input.id), stored(input)).id,
    }),
    'DELETE delivery/team': remove('deliveryTeams'),
    'GET delivery/areaTeamList': (call) => {
      const { keyword, ...query } = call.input
      const { areas, agents, delivererBindings } = call.records
      const rows = areas.rows
        .filter(({ id, title, agent_id }) => {
          const agent = agents.find(agent_id)
          const isFound =
            text(keyword) === String(agent_id) ||
            [title, agent?.real_name, agent?.mobile].join().includes(text(keyword))
          return isFound && areaIsVisible(call, id)
        })
        .map(({ id, title, thumb, status }) => ({
          id,
          title,
          thumb,
          status,
          count: delivererBindings.rows.filter((one) => one.types === DelivererScope.area && one.team_id === id).length,
        }))
      return page(rows, query)
    },
    'GET delivery/teamMerchantList': (call) => {
      const { records, input } = call
      return page(
        records.teamMerchants.rows
          .filter(
            (one) =>
              shopIsVisible(call, one.merchant_id) &&
              text(records.merchants.find(one.merchant_id)?.title).includes(text(call.input.merchant_title)),
          )
          .map((one) => ({
            ...one,
            merchant: {
              ...briefMerchant(records, one.merchant_id),
              merchant_id: one.merchant_id,
              balance: accountOf(records, one.merchant_id).delivery_balance,
            },
          })),
        { ...input, types: '', merchant_title: '' },
      )
    },
    'POST delivery/merchantTeam': ({ records, input }) => {
      for (const id of many(input.merchant_ids).map(number)) {
        if (records.teamMerchants.rows.some((one) => one.team_id === number(input.team_id) && one.merchant_id === id))
          continue
        records.teamMerchants.add({
          team_id: number(input.team_id),
          merchant_id: id,
          status: 1,
          is_auth: 1,
          is_platform: number(input.is_platform) || 1,
          delivery_type: DeliveryFeeType.asTeam,
          tip_percent: 100,
          subsidy: 0,
          add_price: 0,
        })
      }
    },
    'GET delivery/merchantTeam': item('teamMerchants'),
    'PUT delivery/merchantTeam': change('teamMerchants'),
    'PUT delivery/bindTeamStatus': (call) => {
      const binding =
        teamBinding(call) ??
        call.records.teamMerchants.add({
          team_id: number(call.input.team_id),
          merchant_id: number(call.input.merchant_id),
          status: 1,
          is_auth: 1,
          is_platform: 1,
          delivery_type: DeliveryFeeType.asTeam,
        })
      for (const key of ['status', 'is_auth'])
        if (key in call.input) Object.assign(binding, { [key]: number(call.input[key]) })
    },
    'DELETE delivery/bindTeam': remove('teamMerchants'),
    'GET delivery/shansongUrl': ({ platform, input }) => ({
      url: `${platform.origin}/demo/carrier?team=${number(input.id)}`,
    }),
    'GET delivery/teamCity': () => ({
      shansong_data: ['青禾市', '昆明市', '贵阳市', '成都市'],
      uu_data: [
        { city_name: '青禾市', county_name: '城东区' },
        { city_name: '青禾市', county_name: '城西区' },
        { city_name: '贵阳市', county_name: '南明区' },
      ],
      dada_data: [
        { CityName: '青禾市', CityCode: '0879' },
        { city_name: '贵阳市', city_code: '0851' },
      ],
    }),
    'POST delivery/teamCity': ({ own, input: { id, ...city } }) => {
      const team = own('deliveryTeams', id)
      const values = cityFields[team.types]
      if (values) Object.assign(team, { [values]: { ...team[values], ...city } })
    },
    'POST delivery/ccBind': bindCarrier('cc_values', 'CC-530900-0001'),
    'POST delivery/ccUnBind': bindCarrier('cc_values', ''),
    'POST delivery/kfwBind': bindCarrier('kfw_values', 'KFW-0001'),
    'POST delivery/kfwUnBind': bindCarrier('kfw_values', ''),
  },
}
