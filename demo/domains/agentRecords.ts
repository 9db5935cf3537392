import type { Agent, AgentArea, AgentBalanceLog, AgentRecharge, AgentWithdrawal } from '@/api/AgentApi'
import { now, number, Refusal, yuan, type Call, type Table } from '../kit'
import type { Records } from '../platform'

export type AgentRow = Omit<Agent, 'area_list'> & { created_at: number }
type OfArea<Row> = Omit<Row, 'area'>
export type AreaLogRow = OfArea<AgentBalanceLog> & { balance: number; after_balance: number }

declare module '../platform' {
  interface Records {
    agents: Table<AgentRow>
    areas: Table<AgentArea>
    areaLogs: Table<AreaLogRow>
    areaWithdrawals: Table<OfArea<AgentWithdrawal>>
    areaRecharges: Table<OfArea<AgentRecharge>>
  }
}

/** An agent with his areas, without what only the platform knows. */
export const showAgent = (records: Records, agent: AgentRow): Agent => ({ ...agent, area_list: records.areas.rows.filter((area) => area.agent_id === agent.id) })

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
export function bookArea(records: Records, area: AgentArea, amount: number, entry: Pick<AreaLogRow, 'types' | 'source' | 'remark'> & Partial<AreaLogRow>, balanceId?: number) {
  const account = area.mod_list?.find((one) => one.id === balanceId) ?? area.mod_list?.[0]
  if (!account) throw new Refusal('该区域没有账户')
  const before = number(account.balance)
  account.balance = yuan(before + amount)
  return records.areaLogs.add({ created_at: now(), order_number: '', platform_balance: 0, is_log: 2, ...entry, area_id: area.id, balance: amount, before_balance: before, after_balance: account.balance })
}
