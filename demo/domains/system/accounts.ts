import { randomUUID } from 'node:crypto'
import { md5 } from 'js-md5'
import type { Admin, OperateLog } from '@/api/AdminApi'
import type { AdminRole } from '@/api/RoleApi'
import { ClientChannel } from '@/api/codes/channel'
import { Flag } from '@/api/codes/flag'
import { RechargeStatus } from '@/api/codes/money'
import { OperationLevel, OperationType, OperatorType, PartyKind } from '@/api/codes/system'
import {
  Dice,
  inQuery,
  list,
  many,
  now,
  number,
  page,
  Refusal,
  Table,
  text,
  withoutSignIn,
  type Account,
  type Call,
  type Domain,
} from '../../kit'
import type { Records } from '../../platform'
import type { AgentRow } from '../agents/agentRecords'
import {
  agentPowers,
  clerkPowers,
  commonOutsideShops,
  operatorPowers,
  powerList,
  shopPowers,
  withGroups,
} from './permissions'

declare module '../../platform' {
  interface Records {
    /** Of the platform, or of the agent `agent_id`. */
    roles: Table<AdminRole & { agent_id: number }>
    operateLogs: Table<OperateLog & { merchant_id: number; merchant_title: string; clerk_id: number; agent_id: number }>
  }
}

/** Every SMS code of the demo: nobody here can receive one. */
export const smsCode = '123456'
const demoPassword = md5('lumaro')

const person = (id: number, account: string, names: string, mobile: string, rest: Partial<Account>): Account => ({
  id,
  account,
  names,
  mobile,
  password: demoPassword,
  source: 'SYS',
  role: '',
  roles: [],
  merchant_ids: [],
  area_ids: [],
  agent_id: 0,
  rid: 0,
  initial: Flag.off,
  avatar: `demo/avatar-${String(id).padStart(2, '0')}.webp`,
  ali_account: mobile,
  bank_code: '1002',
  bank_account: `62220200000000${mobile.slice(-4)}`,
  wx_work_id: '',
  webhook: '',
  ...rest,
})

const clerkOf = (records: Records, account: Account) =>
  account.source === 'MERCHANT' ? records.clerks.find(account.clerk_id) : undefined

/** A clerk's account leads to the shops where he works now; while it is disabled, to none. */
export function withShops(records: Records, account: Account) {
  const clerk = clerkOf(records, account)
  if (!clerk) return account
  return Object.assign(account, { merchant_ids: clerk.status === Flag.on ? Object.keys(clerk.roles).map(Number) : [] })
}

/** Every clerk can sign in, also one who was added a minute ago, and nobody who works in no shop any more. */
function accountOfClerk(records: Records, name: string): Account | undefined {
  const known = records.accounts.rows.find(
    (one) => one.source === 'MERCHANT' && (one.account === name || one.mobile === name),
  )
  const clerk = known
    ? clerkOf(records, known)
    : records.clerks.rows.find((one) => one.mobile === name || one.names === name)
  if (!clerk || clerk.status !== Flag.on || !Object.keys(clerk.roles).length) return undefined
  const { id: clerk_id, names, real_name, mobile, avatar } = clerk
  return (
    known ??
    records.accounts.rows.find((one) => one.clerk_id === clerk_id) ??
    records.accounts.add(person(0, names, real_name, mobile, { source: 'MERCHANT', clerk_id, avatar }))
  )
}

/** A disabled agent is out, and so is everybody who works for him. */
export const isShutOut = (records: Records, { source, agent_id }: Account) =>
  source === 'AGENT' && records.agents.find(agent_id)?.status === Flag.off

/** A clerk's password may have been set by the owner of his shop. */
const passwordOf = (records: Records, account: Account) => clerkOf(records, account)?.password ?? account.password

/** With which a new agent signs in; its password is still to be set. */
export const newAgentAccount = (records: Records, { id, names, real_name, mobile, avatar }: AgentRow) =>
  records.accounts.add(
    person(0, names, real_name, mobile, {
      source: 'AGENT',
      role: 'agent',
      roles: agentPowers,
      agent_id: id,
      avatar,
      initial: Flag.on,
      password: '',
    }),
  )

/** What an account may do: its role says it, where it has one, and of a shop's people their standing in that shop. */
function standing({ records, merchantId }: Pick<Call, 'records' | 'merchantId'>, account: Account) {
  const clerk = clerkOf(records, account)
  if (clerk) {
    const role = clerk.roles[merchantId] ?? Object.values(clerk.roles)[0] ?? 'clerk'
    return { role, roles: role === 'clerk' ? clerkPowers : shopPowers }
  }
  const { names, powers } = records.roles.find(account.rid) ?? { names: account.role, powers: account.roles }
  const isInArea = account.source === 'AGENT' && !merchantId
  return { role: names, roles: isInArea ? powers.filter((code) => !commonOutsideShops.includes(code)) : powers }
}

export const operatorTypes = {
  SYS: OperatorType.system,
  AGENT: OperatorType.agent,
  MERCHANT: OperatorType.merchant,
}

/** Leaves a line in the operation log. */
export function logOperation(
  { records, account, source, merchantId }: Pick<Call, 'records' | 'account' | 'source' | 'merchantId'>,
  remark: string,
  level = OperationLevel.ordinary,
) {
  const who = { id: account.id, names: account.names, avatar: account.avatar, mobile: account.mobile }
  const shop = source === 'MERCHANT' ? records.merchants.find(merchantId || account.merchant_ids[0]) : undefined
  records.operateLogs.add({
    created_at: now(),
    operator_type: operatorTypes[source],
    operate_type: source === 'MERCHANT' ? OperationType.merchant : OperationType.system,
    level,
    ip: '127.0.0.1',
    remark,
    ...(source === 'MERCHANT' ? { clerk: { ...who, nick_name: account.names } } : { admin: who }),
    merchant_id: shop?.id ?? 0,
    merchant_title: shop?.title ?? '',
    clerk_id: source === 'MERCHANT' ? account.id : 0,
    agent_id: number(account.agent_id),
  })
}

/** Asks for a permission code. "admin" stands for all of them. */
export const refuseWithout = (call: Call, wanted: string) => {
  if (!standing(call, call.account).roles.some((code) => code === 'admin' || code === wanted))
    throw new Refusal('没有权限', 40003)
}
const canManage = (call: Call) => refuseWithout(call, 'agent')
/** The accounts and roles of the platform, or those of the same agent. */
const ownedBy =
  ({ account, source }: Call) =>
  (row: { agent_id?: unknown; source?: Account['source'] }) =>
    number(row.agent_id) === number(account.agent_id) && (row.source === undefined || row.source === source)

const showAdmin = (call: Call, account: Account): Admin => ({
  id: account.id,
  names: account.account,
  avatar: account.avatar,
  mobile: account.mobile,
  role: standing(call, account).role,
  rid: number(account.rid),
  area_ids: account.area_ids,
  initial: number(account.initial),
})

function saveAdmin(call: Call, existing?: Account) {
  canManage(call)
  const { records, input, source, account: me } = call
  if (input.password && input.password !== input.confirm) throw new Refusal('两次输入的密码不一致')
  if (!existing && !input.password) throw new Refusal('请输入密码')
  const name = text(input.names)
  if (!existing && records.accounts.rows.some((one) => one.source === source && one.account === name))
    throw new Refusal('用户账号已存在')
  const account =
    existing ?? records.accounts.add(person(0, name, name, '', { source, agent_id: me.agent_id, avatar: '' }))
  Object.assign(account, {
    mobile: text(input.mobile),
    rid: number(input.rid),
    area_ids: source === 'AGENT' ? many(input.area_ids).map(number) : [],
    ...(input.password ? { password: text(input.password) } : {}),
  })
  logOperation(call, `${existing ? '修改' : '新增'}用户「${account.account}」`, OperationLevel.warning)
  return { item: showAdmin(call, account) }
}

const mine = (call: Call, id: unknown) => {
  const account = call.records.accounts.get(id)
  if (!ownedBy(call)(account)) throw new Refusal('没有权限', 40003)
  if (number(account.initial) === Flag.on) throw new Refusal('内置用户不能修改')
  return account
}

const roleOf = (call: Call) => {
  canManage(call)
  const role = call.records.roles.get(call.input.id)
  if (!ownedBy(call)(role) || role.initial === Flag.on) throw new Refusal('内置角色不能修改')
  return role
}

/** What the gateway wrote down: the calls of the consoles since the start, and some of the client apps before it. */
function gatewayLines({ platform }: Call) {
  const dice = new Dice(81)
  const { merchant, member, rider } = PartyKind
  const { wechatAccount, wechatMiniProgram, app, alipayMiniProgram } = ClientChannel
  const apps = Array.from({ length: 400 }, () => {
    const source = dice.of([member, member, member, member, member, merchant, rider])
    return JSON.stringify({
      keys: {
        source,
        uid: dice.whole(1, source === member ? 500 : 30),
        channel: dice.of([
          wechatMiniProgram,
          wechatMiniProgram,
          wechatMiniProgram,
          wechatAccount,
          app,
          alipayMiniProgram,
        ]),
      },
      path: dice.of(
        {
          [merchant]: ['/merchant/orderList', '/order/detail'],
          [member]: ['/takeout/index', '/merchant/goodsList', '/order/create', '/order/list'],
          [rider]: ['/delivery/orderList', '/delivery/location'],
        }[source]!,
      ),
    })
  })
  return [
    ...apps,
    JSON.stringify({ path: '/notify/pay/wechat' }),
    'gateway: connection reset by peer',
    ...platform.seen.slice(-500).map(({ path, headers }) =>
      JSON.stringify({
        keys: {
          source: { SYS: PartyKind.platform, AGENT: PartyKind.agent, MERCHANT: PartyKind.merchant }[
            headers['x-source'] ?? 'SYS'
          ],
          uid: platform.accountOf(headers['x-token'] ?? '')?.id,
        },
        path: `/${path}`,
      }),
    ),
  ]
}

/** What the platform has paid in for itself. */
const platformBalance = ({ areaRecharges }: Records) =>
  areaRecharges.rows
    .filter((one) => !one.area_id && one.status === RechargeStatus.done)
    .reduce((sum, one) => sum + number(one.balance), 0)

export const accounts: Domain = {
  seed(records) {
    const kept = { initial: Flag.on }
    records.roles = new Table([
      { id: 1, names: 'admin', powers: ['admin'], initial: Flag.on, agent_id: 0 },
      { id: 2, names: '运营', powers: operatorPowers, initial: Flag.off, agent_id: 0 },
      {
        id: 3,
        names: '客服',
        powers: [
          'takeout',
          'im',
          'GetOrderList',
          'GetOrderDetail',
          'OrderFilter',
          'RefundFilter',
          'GetMemberList',
          'GetMemberAllInfo',
          'GetInformListByTypes',
        ],
        initial: Flag.off,
        agent_id: 0,
      },
      {
        id: 4,
        names: '财务',
        powers: [
          'takeout',
          'GetPlatformFinance',
          'GetPlatformStatistic',
          'GetMerchantList',
          'AccountLogFilter',
          'MemberLogFilter',
          'MemberRechargeOrderFilter',
        ],
        initial: Flag.off,
        agent_id: 0,
      },
      {
        id: 5,
        names: '区域运营',
        powers: agentPowers.filter((code) => code !== 'agent'),
        initial: Flag.off,
        agent_id: 1,
      },
    ])
    for (const role of records.roles.rows) role.powers = withGroups(role.powers)
    records.accounts = new Table([
      person(1, 'admin', '平台管理员', '13800000001', { rid: 1, role: 'admin', roles: ['admin'], ...kept }),
      person(2, 'agent', '陈嘉禾', '13800000002', {
        source: 'AGENT',
        role: 'agent',
        roles: agentPowers,
        area_ids: [1, 2],
        agent_id: 1,
        ...kept,
      }),
      person(3, 'merchant', '林晓峰', '13800000003', {
        source: 'MERCHANT',
        role: 'superClerk',
        roles: shopPowers,
        clerk_id: 1,
        merchant_ids: [1, 2, 3],
      }),
      person(4, 'clerk', '周雨桐', '13800000004', {
        source: 'MERCHANT',
        role: 'clerk',
        roles: clerkPowers,
        clerk_id: 2,
        merchant_ids: [1],
      }),
      person(5, 'yunying', '苏梦瑶', '13800000005', { rid: 2 }),
      person(6, 'kefu', '何晴', '13800000006', { rid: 3 }),
      person(7, 'caiwu', '方建国', '13800000007', { rid: 4 }),
      person(8, 'nanhu', '罗启明', '13800000022', {
        source: 'AGENT',
        role: 'agent',
        roles: agentPowers,
        area_ids: [3],
        agent_id: 2,
        ...kept,
      }),
      person(9, 'chengdong', '徐慧', '13800000009', { source: 'AGENT', rid: 5, area_ids: [2], agent_id: 1 }),
    ])
    records.operateLogs = new Table()
  },
  alsoWithoutShop: {
    'POST admin/login': withoutSignIn(({ platform, records, input, headers }) => {
      // The header's side counts, not that of an earlier sign-in whose token may still come with it.
      const source = (headers['x-source'] ?? 'SYS') as Call['source']
      const name = text(input.account)
      const account = !name
        ? undefined
        : source === 'MERCHANT'
          ? accountOfClerk(records, name)
          : records.accounts.rows.find((one) => one.source === source && (one.account === name || one.mobile === name))
      if (
        input.code
          ? !account || text(input.code) !== smsCode
          : !account || !input.password || passwordOf(records, account) !== input.password
      )
        throw new Refusal(input.code ? '验证码错误' : '账号或密码错误')
      if (isShutOut(records, account!)) throw new Refusal('账号已被禁用')
      const token = randomUUID()
      platform.sessions.set(token, { accountId: account!.id })
      logOperation({ records, account: account!, source, merchantId: 0 }, '登录系统')
      return { token }
    }),
    'GET admin/info': (call) => {
      const { password: _, account: __, merchant_ids: ___, ...info } = call.account
      const area = call.records.areas.find(call.areaId)
      return {
        info: {
          ...info,
          ...standing(call, call.account),
          balance: call.source === 'AGENT' ? number(area?.mod_list?.[0]?.balance) : platformBalance(call.records),
        },
      }
    },
    'PUT admin/info': (call) => {
      const { account, input } = call
      if (input.password) {
        if (input.old_password !== passwordOf(call.records, account)) throw new Refusal('原密码错误')
        if (input.confirm !== undefined && input.confirm !== input.password) throw new Refusal('两次输入的密码不一致')
        const holder = clerkOf(call.records, account) ?? account
        holder.password = text(input.password)
        logOperation(call, '修改登录密码', OperationLevel.warning)
      }
      if ('name' in input) account.names = text(input.name)
      for (const field of ['avatar', 'mobile', 'ali_account', 'bank_code', 'bank_account', 'wx_work_id', 'webhook'])
        if (field in input) Object.assign(account, { [field]: input[field] })
    },
    'GET admin/logout': ({ platform, token }) => {
      platform.sessions.delete(token)
    },
    'GET admin/sms': withoutSignIn(() => undefined),

    'GET admin/operateLogFilter': list('operateLogs', {
      newestFirst: true,
      only: (row, { source, account, merchantId }) =>
        source === 'SYS' ||
        (source === 'AGENT'
          ? row.agent_id === account.agent_id
          : merchantId
            ? row.merchant_id === merchantId
            : account.merchant_ids.includes(number(row.merchant_id))),
    }),
  },
  forAgentsAndPlatform: {
    'GET admin/adminList': (call) =>
      page(
        call.records.accounts.rows.filter(ownedBy(call)).map((account) => showAdmin(call, account)),
        call.input,
      ),
    'POST admin/admin': (call) => saveAdmin(call),
    'PUT admin/admin': (call) => saveAdmin(call, mine(call, call.input.id)),
    'DELETE admin/admin': inQuery((call) => {
      canManage(call)
      const account = mine(call, call.input.id)
      call.records.accounts.remove(account.id)
      logOperation(call, `删除用户「${account.account}」`, OperationLevel.urgent)
    }),
    'GET system/logsList': () => [
      { file: 'api.1.log', label: '接口请求' },
      { file: 'err.1.log', label: '接口异常' },
      { file: 'api.1.log.gz', label: '归档' },
    ],
    'GET system/logs': (call) => ({ logs: text(call.input.file).startsWith('api.') ? gatewayLines(call) : [] }),

    'GET role/powerList': () => ({ power_list: powerList }),
    'GET role/roleList': (call) => page(call.records.roles.rows.filter(ownedBy(call)), call.input),
    'POST role/role': (call) => {
      canManage(call)
      const { names, keys } = call.input
      if (!text(names).trim()) throw new Refusal('请输入角色名称')
      call.records.roles.add({
        names: text(names),
        powers: many(keys).map(text),
        initial: Flag.off,
        agent_id: number(call.account.agent_id),
      })
      logOperation(call, `新增角色「${text(names)}」`, OperationLevel.warning)
    },
    'PUT role/role': (call) => {
      Object.assign(roleOf(call), { names: text(call.input.names), powers: many(call.input.keys).map(text) })
      logOperation(call, `修改角色「${text(call.input.names)}」`, OperationLevel.warning)
    },
    'DELETE role/role': (call) => {
      const role = roleOf(call)
      if (call.records.accounts.rows.some((one) => one.rid === role.id)) throw new Refusal('仍有用户使用该角色')
      call.records.roles.remove(role.id)
    },
  },
}
