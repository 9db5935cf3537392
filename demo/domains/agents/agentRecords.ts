import type { Agent, AgentArea, AgentBalanceLog, AgentRecharge, AgentWithdrawal } from '@/api/AgentApi'
import { Flag } from '@/api/codes/flag'
import { WithdrawPayoutStatus, WithdrawStatus } from '@/api/codes/money'
import { now, number, Refusal, yuan, type Call, type Table } from '../../kit'
import type { Records } from '../../platform'
import type { OrderRow } from '../orders/orderRecords'

export type AgentRow = Omit<Agent, 'area_list'> & { created_at: number }
type OfArea<Row> = Omit<Row, 'area'>
export type AreaLogRow = OfArea<AgentBalanceLog> & { balance: number; after_balance: number }

declare module '../../platform' {
  interface Records {
    agents: Table<AgentRow>
    areas: Table<AgentArea>
    areaLogs: Table<AreaLogRow>
    areaWithdrawals: Table<OfArea<AgentWithdrawal>>
    areaRecharges: Table<OfArea<AgentRecharge>>
  }
}

/** An agent with his areas, without what only the platform knows. */
export const showAgent = (records: Records, agent: AgentRow): Agent => ({
  ...agent,
  area_list: records.areas.rows.filter((area) => area.agent_id === agent.id),
})

export const withArea = <Row extends { area_id: number }>(records: Records, row: Row) => {
  const area = records.areas.find(row.area_id)
  return { ...row, area: area && { id: area.id, title: area.title, thumb: area.thumb, mobile: area.mobile } }
}

/** The area that a request is about: the one it names, or the one in which its sender works. */
export function areaOfCall({ records, input, areaId, account, source }: Call): AgentArea {
  const area = records.areas.find(number(input.area_id) || areaId)
  if (!area) throw new Refusal('请先选择区域')
  if (source === 'AGENT' && !account.area_ids.includes(area.id)) throw new Refusal('无权操作此区域')
  return area
}

/** Moves money of an area, in the module of `balanceId` or the first one, and writes it into the ledger. */
export function bookArea(
  records: Records,
  area: AgentArea,
  amount: number,
  entry: Pick<AreaLogRow, 'types' | 'source' | 'remark'> & Partial<AreaLogRow>,
  balanceId?: number,
) {
  const account = area.mod_list?.find((one) => one.id === balanceId) ?? area.mod_list?.[0]
  if (!account) throw new Refusal('该区域没有账户')
  const before = number(account.balance)
  account.balance = yuan(before + amount)
  return records.areaLogs.add({
    created_at: now(),
    order_number: '',
    platform_balance: 0,
    is_log: Flag.off,
    ...entry,
    area_id: area.id,
    balance: amount,
    before_balance: before,
    after_balance: account.balance,
  })
}

/** What a settled order brings to the area it was delivered in. */
export function bookAreaIncome(records: Records, { area_id, order_number, item, finish_at }: OrderRow) {
  const area = records.areas.find(area_id)
  if (area && (number(item.platform_agent_price) || number(item.platform_price)))
    bookArea(records, area, number(item.platform_agent_price), {
      types: 1,
      source: 4,
      order_number,
      platform_balance: number(item.platform_price),
      remark: '订单收益',
      created_at: finish_at,
    })
}

/** An agent draws money from an area; it leaves the account at once and comes back if nobody approves. */
export function areaWithdrawal(
  records: Records,
  area: AgentArea,
  balance: number,
  { created_at, status, source }: { created_at: number; status: number; source: number },
) {
  if (balance <= 0) return
  const agent = records.agents.get(area.agent_id)
  const fee = agentFee(agent, balance)
  const order_number = `DT${created_at}${area.id}`
  bookArea(records, area, -balance, { types: 2, source: 2, order_number, remark: '代理提现', created_at })
  const verified_at = status === WithdrawStatus.pending ? 0 : created_at + 7200
  records.areaWithdrawals.add({
    area_id: area.id,
    order_number,
    names: agent.real_name,
    balance,
    money: balance,
    fee,
    source,
    status,
    receipt_status: status === WithdrawStatus.approved ? WithdrawPayoutStatus.arrived : 0,
    remark: '',
    created_at,
    updated_at: verified_at || created_at,
    verified_at,
  })
}

export const agentFee = (agent: AgentRow, balance: number) =>
  yuan(
    Math.min(
      Math.max((balance * number(agent.withdraw_percent)) / 100, number(agent.withdraw_fee_min)),
      number(agent.withdraw_fee_max) || Infinity,
    ),
  )
