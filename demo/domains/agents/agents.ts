import type { AgentRow } from './agentRecords'
import type { AgentArea } from '@/api/AgentApi'
import { Flag } from '@/api/codes/flag'
import {
  AreaRakeKind,
  MoneyRequestKind,
  RechargeStatus,
  WithdrawMethod,
  WithdrawPayoutStatus,
  WithdrawStatus,
} from '@/api/codes/money'
import { DelivererBindStatus, DelivererScope } from '@/api/codes/rider'
import { OperationLevel } from '@/api/codes/system'
import {
  inQuery,
  many,
  now,
  number,
  page,
  Refusal,
  settings,
  Table,
  text,
  yuan,
  type Account,
  type Call,
  type Domain,
} from '../../kit'
import type { Records } from '../../platform'
import { areas as townAreas, pointAt } from '../../town'
import { payByPhone } from '../finance/payments'
import { logOperation, newAgentAccount, smsCode } from '../system/accounts'
import { agentFee, areaOfCall, areaWithdrawal, bookArea, showAgent, withArea } from './agentRecords'
import { modules } from '../system/mod'

const rules = { withdraw_cycle: 7, withdraw_min: 10, withdraw_percent: 0.6, withdraw_fee_min: 1, withdraw_fee_max: 50 }
const step = { price: null, percent: null }
const rakes = {
  rake_type: AreaRakeKind.merchantOrder,
  rake_pay_percent: 3,
  rake_agent_min: 0.1,
  rake_agent_max: 20,
  ladder_list: [step],
  store_rake: { rake_type: AreaRakeKind.fixed, rake_fix: 0.5, ladder_list: [step] },
}
const rakeConfig = settings('agent/agentConfig', { ...rakes, is_default: Flag.on })
/** `select` of settings that reach all areas or agents; without it they reach nobody. */
const everybody = 1
const withdrawConfig = settings('agent/withdrawConfig', { ...rules, is_default: Flag.on })

/** The corners of a quarter, cut a little so that neighbours can be told apart on a map. */
function outline({ west, east, south, north }: (typeof townAreas)[number]) {
  const cut = 0.5
  return [
    [west + cut, south],
    [east - cut, south],
    [east, south + cut],
    [east, north - cut],
    [east - cut, north],
    [west + cut, north],
    [west, north - cut],
    [west, south + cut],
  ]
    .map(([x, y]) => pointAt(x!, y!))
    .map(({ lat, lng }) => ({ lng, lat }))
}

const balances = (areaId: number, mod: number[], before: AgentArea['mod_list'] = []) =>
  mod.map(
    (id) =>
      before.find((one) => one.id === areaId * 10 + id) ?? {
        id: areaId * 10 + id,
        title: modules.find((one) => one.id === id)?.title ?? '',
        balance: 0,
      },
  )

function saveArea(records: Records, agentId: number, { mod_list: _, ...sent }: Partial<AgentArea>) {
  const mod = many(sent.mod).map(number)
  const stored = records.areas.find(sent.id)
  const area =
    stored ??
    records.areas.add({ ...rakes, title: '', thumb: '', status: 1, area: [], ...sent, id: 0, agent_id: agentId, mod })
  return Object.assign(area, sent, {
    id: area.id,
    agent_id: agentId,
    mod,
    mod_list: balances(area.id, mod, area.mod_list),
  })
}

function saveAgent(call: Call) {
  const { records } = call
  const { area_list, password, tt_balance: _, ...sent } = call.input
  if (records.agents.rows.some((one) => one.names === sent.names && one.id !== sent.id))
    throw new Refusal('用户名已存在')
  const known = records.agents.find(sent.id)
  if (!known && !password) throw new Refusal('请输入密码')
  const agent =
    known ??
    records.agents.add({
      ...rules,
      status: 1,
      sync_scrm: 2,
      avatar: '',
      initial: Flag.off,
      ...(sent as Partial<AgentRow>),
      id: 0,
      created_at: now(),
    } as AgentRow)
  Object.assign(agent, sent, { id: agent.id })
  const kept = many(area_list).map((area) => saveArea(records, agent.id, area as Partial<AgentArea>).id)
  const dropped = records.areas.rows
    .filter((area) => area.agent_id === agent.id && !kept.includes(area.id))
    .map(({ id }) => id)
  records.areas.remove(dropped)
  for (const shop of records.merchants.rows) if (dropped.includes(shop.area_id)) shop.area_id = 0
  const account = accountOf(records, agent.id) ?? newAgentAccount(records, agent)
  Object.assign(account, {
    account: agent.names,
    mobile: agent.mobile,
    area_ids: kept,
    ...(password ? { password: text(password) } : {}),
  })
  logOperation(call, `${known ? '修改' : '添加'}代理「${agent.real_name}」`, OperationLevel.warning)
  return { item: showAgent(records, agent) }
}

/** With which an agent signs in himself, not those of his staff. */
const accountOf = (records: Records, agentId: number): Account | undefined =>
  records.accounts.rows.find(
    (one) => one.source === 'AGENT' && one.agent_id === agentId && number(one.initial) === Flag.on,
  )

function quote(call: Call) {
  const area = areaOfCall(call)
  const agent = call.records.agents.get(area.agent_id)
  const amount = yuan(number(call.input.balance))
  if (amount < number(agent.withdraw_min)) throw new Refusal(`最低提现金额为${agent.withdraw_min}元`)
  if (amount > number(area.mod_list?.[0]?.balance)) throw new Refusal('余额不足')
  const fee = agentFee(agent, amount)
  return { fee, fee_percent: number(agent.withdraw_percent), money: yuan(amount - fee) }
}

const seen =
  ({ source, account, areaId }: Call) =>
  (row: { area_id: number }) =>
    (source !== 'AGENT' || account.area_ids.includes(row.area_id)) &&
    (!areaId || source === 'SYS' || row.area_id === areaId)

function developerLedger({ records, input: { isv_id, ...query } }: Call) {
  const rows = records.developerLogs.rows.filter((row) => !number(isv_id) || row.isv_id === number(isv_id))
  return page(
    rows.reverse().map((row) => {
      const { avatar, names, mobile } = records.developers.get(row.isv_id)
      return { ...row, developer: { avatar, names, mobile } }
    }),
    query,
  )
}

function review({ records, input }: Call) {
  for (const id of many(input.list ?? input.order_id)) {
    const wish = records.areaWithdrawals.get(id)
    if (wish.status !== WithdrawStatus.pending) throw new Refusal('该提现已处理')
    const approved = number(input.status) === WithdrawStatus.approved
    Object.assign(wish, {
      status: approved ? WithdrawStatus.approved : WithdrawStatus.rejected,
      receipt_status: approved ? WithdrawPayoutStatus.arrived : 0,
      verified_at: approved ? now() : 0,
      updated_at: now(),
    })
    if (!approved)
      bookArea(records, records.areas.get(wish.area_id), Math.abs(number(wish.balance)), {
        types: 2,
        source: 2,
        order_number: wish.order_number,
        remark: '提现驳回退回',
      })
  }
}

export const agents: Domain = {
  seed(records) {
    const agent = (id: number, names: string, real_name: string, mobile: string): AgentRow => ({
      id,
      uid: id,
      names,
      real_name,
      mobile,
      avatar: `demo/avatar-0${id + 1}.webp`,
      sync_scrm: 2,
      status: 1,
      initial: Flag.off,
      ali_account: mobile,
      bank_code: 1002,
      bank_account: `622202000000${mobile.slice(-6)}`,
      created_at: now() - 400 * 86400,
      ...rules,
    })
    records.agents = new Table([
      agent(1, 'agent', '陈嘉禾', '13800000002'),
      {
        ...agent(2, 'nanhu', '罗启明', '13800000022'),
        tt_mch_id: '7200000000000002',
        tt_balance: {
          available_amount: 2.5,
          online_balance: 86,
          pending_amount: 12,
          account_type: '个人银行卡',
          account: '6222 **** 0022',
        },
      },
      { ...agent(3, 'platform', '青禾直营', '13800000001'), initial: Flag.on },
      { ...agent(4, 'beijiao', '韩冬', '13800000024'), status: Flag.off },
    ])
    records.areas = new Table(
      townAreas.map((area): AgentArea => {
        const mod = [
          [2, 3, 5, 6],
          [2, 3, 5],
          [2, 3],
        ][area.id - 1]!
        return {
          ...rakes,
          id: area.id,
          agent_id: area.id === 3 ? 2 : 1,
          title: area.title,
          description: ['老城以西，学校和老街', '老城以东，写字楼和新小区', '江南新区，刚刚起步'][area.id - 1]!,
          thumb: `demo/area-0${area.id}.webp`,
          mobile: area.id === 3 ? '13800000022' : '13800000002',
          status: 1,
          area: outline(area),
          ringArea: Math.floor(((area.east - area.west) * (area.north - area.south) - 0.5) * 1000) / 1000,
          mod,
          mod_list: balances(area.id, mod),
          scrm_rake: { merchant_fix: 99, rake_merchant: 10, rake_merchant_min: 1, cycle: 30 },
          app_secret: `demo-area-secret-${area.id}`,
        }
      }),
      ({ id }) => [{ area_id: id }],
    )
    records.areaLogs = new Table()
    records.areaWithdrawals = new Table()
    records.areaRecharges = new Table()
  },

  forEverybody: {
    'GET agent/area': (call) => ({ item: areaOfCall(call) }),
  },
  forAgentsAndPlatform: {
    'GET agent/list': ({ records, input: { keyword, agent_id, ...query } }) => {
      const all = records.agents.rows.map((agent) => showAgent(records, agent))
      const word = text(keyword).trim()
      return page(
        all.filter(
          (one) =>
            (!number(agent_id) || one.id === number(agent_id)) &&
            [one.id, one.names, one.real_name, one.mobile, ...one.area_list.map(({ title }) => title)].some((some) =>
              text(some).includes(word),
            ),
        ),
        query,
      )
    },
    'GET agent/agent': ({ records, input }) => ({ item: showAgent(records, records.agents.get(input.id)) }),

    'GET agent/agentConfig': rakeConfig.read,
    'GET agent/withdrawConfig': withdrawConfig.read,
    'GET agent/modConfig': ({ platform, input }) => ({
      item: {
        id: number(input.id),
        is_agent: Flag.on,
        is_fuzzy: Flag.off,
        ...platform.settings.get(`agent/modConfig:${String(input.id)}`),
      },
    }),
    'GET agent/areaList': ({ records, input, source, account }) => ({
      items: records.areas.rows.filter((area) =>
        number(input.agent_id)
          ? area.agent_id === number(input.agent_id)
          : source !== 'AGENT' || account.area_ids.includes(area.id),
      ),
    }),
    'GET agent/areas': ({ records, input }) =>
      page(
        records.areas.rows.map((area) => ({ ...area, agent: records.agents.find(area.agent_id) })),
        input,
      ),
    'PUT delivery/bindDeliverer': ({ records, input }) => {
      const [team_id, types] = [number(input.team_id), number(input.types) || DelivererScope.area]
      for (const deliverer_id of many(input.ids).map(number)) {
        if (
          !records.delivererBindings.rows.some(
            (one) => one.deliverer_id === deliverer_id && one.team_id === team_id && one.types === types,
          )
        )
          records.delivererBindings.add({ deliverer_id, team_id, types, status: DelivererBindStatus.enabled })
      }
    },

    'GET agent/balance': (call) => ({ balance: areaOfCall(call).mod_list?.[0]?.balance ?? 0 }),
    'GET agent/logFilter': (call) => {
      const { is_isv, ...query } = call.input
      if (number(is_isv)) return developerLedger(call)
      const rows = call.records.areaLogs.rows.filter(seen(call)).reverse()
      return page(
        rows.map((row) => withArea(call.records, row)),
        query,
      )
    },
    'POST agent/prepareWithdraw': quote,
    'GET agent/withdraw': (call) => {
      quote(call)
      areaWithdrawal(call.records, areaOfCall(call), yuan(number(call.input.balance)), {
        created_at: now(),
        status: WithdrawStatus.pending,
        source: number(call.input.source),
      })
    },
    'POST agent/recharge': (call) => {
      // Without an area the platform tops up its own account.
      const area_id = call.source === 'SYS' && !call.areaId ? 0 : areaOfCall(call).id
      const amount = yuan(number(call.input.money))
      if (!(amount > 0)) throw new Refusal('请输入充值金额')
      const pay_number = `DC${Date.now()}`
      const recharge = call.records.areaRecharges.add({
        area_id,
        order_number: pay_number,
        balance: amount,
        pay_types: WithdrawMethod.alipay,
        source: WithdrawMethod.alipay,
        status: RechargeStatus.paying,
        remark: '',
        created_at: now(),
        verified_at: 0,
      })
      const newest = () => call.records.areaRecharges.rows.filter((one) => one.area_id === area_id).at(-1)
      payByPhone(call.records, pay_number, () => newest() === recharge)
      return { amount, pay_number, time: now() }
    },
    'GET agent/balanceOrderList': (call) => {
      const { types, ...query } = call.input
      const { records } = call
      const rows =
        number(types) === MoneyRequestKind.recharge ? records.areaRecharges.rows : records.areaWithdrawals.rows
      return page(
        rows
          .filter(seen(call))
          .reverse()
          .map((row) => withArea(records, row)),
        query,
      )
    },
    'GET agent/count': ({ records }) => ({ total: records.agents.rows.length }),
  },
  forPlatform: {
    'POST agent/agent': saveAgent,
    'PUT agent/agentBase': ({ records, input: { area_list: _, password: __, ...sent } }) => {
      Object.assign(records.agents.get(sent.id), sent, { id: number(sent.id) })
    },
    'DELETE agent/agent': (call) => {
      const { records, input } = call
      const agent = records.agents.get(input.id)
      if (input.code !== smsCode) throw new Refusal('验证码错误')
      if (agent.initial === Flag.on) throw new Refusal('平台管理员不能删除')
      records.agents.remove(agent.id)
      records.areas.remove(records.areas.rows.filter((area) => area.agent_id === agent.id).map(({ id }) => id))
      records.accounts.remove(records.accounts.rows.filter((one) => one.agent_id === agent.id).map(({ id }) => id))
      logOperation(call, `删除代理「${agent.real_name}」`, OperationLevel.urgent)
    },
    'PUT agent/agentConfig': (call) => {
      const { select, is_default, ids: _, ...config } = call.input
      if (number(select) === everybody)
        for (const area of call.records.areas.rows) Object.assign(area, structuredClone(config))
      if (number(is_default) === Flag.on) rakeConfig.write(call)
    },
    'PUT agent/withdrawConfig': (call) => {
      const { select, is_default, ids: _, ...config } = call.input
      if (number(select) === everybody) for (const agent of call.records.agents.rows) Object.assign(agent, config)
      if (number(is_default) === Flag.on) withdrawConfig.write(call)
    },
    'PUT agent/modConfig': ({ platform, input }) => {
      platform.settings.set(`agent/modConfig:${String(input.id)}`, input)
    },
    'PUT agent/areaAgentId': ({ own, records, input }) => {
      const area = own('areas', input.id)
      area.agent_id = records.agents.get(input.agent_id).id
      // The former agent's staff leave it with him.
      for (const one of records.accounts.rows)
        if (one.agent_id !== area.agent_id) one.area_ids = one.area_ids.filter((id) => id !== area.id)
      const next = accountOf(records, area.agent_id)
      if (next && !next.area_ids.includes(area.id)) next.area_ids.push(area.id)
    },
    'PUT agent/bindMerchant': ({ records, input }) => {
      for (const id of many(input.ids)) records.merchants.get(id).area_id = number(input.area_id)
    },
    'POST agent/balance': (call) => {
      const { records, input } = call
      const area = records.areas.rows.find((one) => one.mod_list?.some(({ id }) => id === number(input.id)))
      if (!area) throw new Refusal('账户不存在')
      const before = number(area.mod_list?.find(({ id }) => id === number(input.id))?.balance)
      const wish = yuan(number(input.balance))
      const amount = [wish, -wish, yuan(wish - before)][number(input.types) - 1] ?? 0
      bookArea(
        records,
        area,
        amount,
        { types: 0, source: 1, remark: text(input.remark) || '后台调整' },
        number(input.id),
      )
      logOperation(call, `调整「${area.title}」余额 ${amount} 元`, OperationLevel.urgent)
    },
    'POST agent/checkWithdraw': inQuery(review),
    'POST agent/confirmWithdraw': ({ records, input }) => {
      const wish = records.areaWithdrawals.get(input.order_id)
      if (wish.status !== WithdrawStatus.pending) throw new Refusal('该提现已处理')
      Object.assign(wish, {
        status: WithdrawStatus.approved,
        receipt_status: WithdrawPayoutStatus.byHand,
        verified_at: now(),
        updated_at: now(),
      })
    },
  },
}
