import type { DeveloperBalanceLog } from '@/api/AgentApi'
import type { AppBind, AppType, Developer } from '@/api/DeveloperApi'
import type { SvAppBinding } from '@/api/SvTeamApi'
import { AppTypeBan, AppTypeKind, AppTypeStatus } from '@/api/codes/aggregator'
import { DeliveryTeamType } from '@/api/codes/delivery'
import { Flag } from '@/api/codes/flag'
import { DeliveryRakeMethod } from '@/api/codes/money'
import { now, Table, yuan } from '../../kit'
import type { Records } from '../../platform'

type AppTypeRow = Omit<AppType, 'developer'> & {
  /** The `channel` of the orders that it brings. */
  channel?: number
}
type AppBindRow = Omit<AppBind, 'area' | 'app'>
declare module '../../platform' {
  interface Records {
    developers: Table<Developer & { password: string }>
    developerLogs: Table<Omit<DeveloperBalanceLog, 'developer'> & { isv_id: number }>
    appTypes: Table<AppTypeRow>
    appBinds: Table<AppBindRow>
    svAppBindings: Table<Omit<SvAppBinding, 'app'> & { app_bind_id: number }>
  }
}

export const rule = (percent: number) => ({
  rake_method: DeliveryRakeMethod.percentage,
  rake_fix: 0,
  rake_delivery_percent: percent,
  rake_min: 0.1,
  rake_max: 5,
})

export function signMerchant(records: Records, app_bind_id: number, merchant_id: number) {
  if (records.svAppBindings.rows.some((one) => one.merchant_id === merchant_id && one.app_bind_id === app_bind_id))
    return
  const is_bind = (merchant_id + app_bind_id) % 3 ? Flag.on : Flag.off
  records.svAppBindings.add({ merchant_id, app_bind_id, status: 1, is_bind, pull_rake: rule(3) })
}

/** Places a type in an area, with the type's own rakes. */
export function bindArea(records: Records, type: AppTypeRow, area_id: number, id = 0) {
  const { types, team_type, title, thumb, sort, platform_pull_rake, isv_pull_rake, isv_push_rake } =
    structuredClone(type)
  return records.appBinds.add({
    id,
    app_type_id: type.id,
    area_id,
    status: 1,
    app_secret: `demo-app-secret-${area_id}-${type.id}`,
    ...{ types, team_type, title, thumb, sort, platform_pull_rake, isv_pull_rake, isv_push_rake },
  })
}

function seedDevelopers(records: Records) {
  const people = [
    ['快单科技', '沈一鸣', Flag.on],
    ['云厨软件', '贾思雨', Flag.on],
    ['小满收银', '方小满', Flag.off],
  ] as const
  records.developers = new Table(
    people.map(([names, real_name, status], at) => ({
      id: at + 1,
      names,
      real_name,
      avatar: `demo/avatar-1${at + 1}.webp`,
      mobile: `1390000000${at + 1}`,
      password: '',
      status,
      balance: 0,
      bank_code: 1002,
      withdraw_cycle: 7,
      withdraw_min: 100,
      withdraw_percent: 0.6,
      withdraw_fee_min: 1,
      withdraw_fee_max: 50,
    })),
  )

  records.developerLogs = new Table()
  const book = (
    isv_id: number,
    amount: number,
    entry: Pick<DeveloperBalanceLog, 'types' | 'source' | 'order_number' | 'remark' | 'created_at'>,
  ) => {
    const developer = records.developers.get(isv_id)
    developer.balance = yuan(Number(developer.balance) + amount)
    records.developerLogs.add({
      ...entry,
      isv_id,
      developer_balance: amount,
      after_developer_balance: developer.balance,
    })
  }
  const created_at = now() - 30 * 86400
  for (const { id } of records.developers.rows)
    book(id, 900 / id, { types: 9, source: 0, order_number: `KC${created_at}${id}`, remark: '开户充值', created_at })
  const finished = records.orders.rows.filter((order) => order.finish_at).sort((a, b) => a.finish_at - b.finish_at)
  for (const [at, { order_number, finish_at }] of finished.slice(-45).entries())
    book((at % 3) + 1, 0.3, {
      types: at % 7 ? 1 : 3,
      source: 1,
      order_number,
      remark: '拉单抽成',
      created_at: finish_at,
    })
  book(1, -100, { types: 5, source: 0, order_number: `KT${now()}`, remark: '提现到银行卡', created_at: now() })
}

function seedAppTypes(records: Records) {
  const pulled = (title: string, thumb: string, more?: Partial<AppTypeRow>) => ({
    title,
    thumb,
    types: AppTypeKind.platform,
    platform_pull_rake: rule(3),
    isv_pull_rake: rule(1),
    ...more,
  })
  const carried = (title: string, team_type: number, logo: string, more?: Partial<AppTypeRow>) => ({
    title,
    team_type,
    thumb: logo && `assets/other/${logo}`,
    types: AppTypeKind.delivery,
    platform_push_rake: rule(2),
    isv_push_rake: rule(1),
    ...more,
  })
  const types = [
    pulled('美团外卖', 'assets/sv/meituan.png', { channel: 101 }),
    pulled('淘宝闪购', 'assets/sv/tb.jpg', { channel: 102 }),
    pulled('京东秒送', 'assets/sv/jd.png', { channel: 119 }),
    pulled('抖音外卖', 'assets/sv/douyin.png', { channel: 118 }),
    pulled('快单收银', '', { developer_id: 1, is_open: Flag.off }),
    carried('云厨配送', 1, '', { developer_id: 2, is_open: Flag.off, status: AppTypeStatus.inReview }),
    carried('顺丰同城', 2, 'sf.jpg'),
    carried('达达快送', 7, 'dada.webp'),
    carried('自有运力', 1, ''),
    carried('闪送', 5, 'shansong.png'),
    carried('UU跑腿', 6, 'UU.png'),
    carried('美团配送', 8, 'mt.jpg'),
    carried('MK跑腿', 3, 'make.png'),
    carried('蜂鸟', 4, 'fengniao.png'),
    carried('KOVRA同城', 9, 'kovra.png'),
    carried('裹小递', 10, 'gxd.webp'),
    carried('快服务', 11, 'kfw.jpg'),
    carried('曹操', 12, 'caocao.jpg'),
    pulled('云厨点单', '', { developer_id: 2, is_open: Flag.off, status: AppTypeStatus.inReview }),
    pulled('小满外卖', '', {
      developer_id: 3,
      is_open: Flag.off,
      status: AppTypeStatus.rejected,
      ban_status: AppTypeBan.disabled,
    }),
  ]
  records.appTypes = new Table(
    types.map((type, at) => ({
      id: at + 1,
      status: AppTypeStatus.online,
      ban_status: AppTypeBan.enabled,
      is_open: Flag.on,
      sort: at,
      ...type,
    })),
  )
}

export function seedSorvina(records: Records) {
  seedDevelopers(records)
  seedAppTypes(records)

  records.appBinds = new Table()
  records.svAppBindings = new Table()
  const placed = records.appTypes.rows.slice(0, 8).filter((type) => type.status === AppTypeStatus.online)
  for (const area of records.areas.rows)
    for (const type of placed) {
      // Above every team's id: the same endpoints switch and delete both.
      const app = bindArea(records, type, area.id, area.id * 100 + type.id)
      for (const shop of records.merchants.rows) if (shop.area_id === area.id) signMerchant(records, app.id, shop.id)
    }

  // The two tables of carriers agree only so far.
  for (const team of records.deliveryTeams.rows.filter(({ types }) => types <= DeliveryTeamType.meituan)) {
    const type = records.appTypes.rows.find(
      ({ team_type, status }) => team_type === team.types && status === AppTypeStatus.online,
    )
    Object.assign(team, { app_id: type?.id })
  }
}
