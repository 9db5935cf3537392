import { fetchAgentBalanceOrderList, type Agent } from '@/api/AgentApi'
import { WithdrawStatus } from '@/api/codes/money'
import { rowsIn } from '@/core/list'
import { add, yuan } from '@/core/money'
import { ifPossible } from '@/core/request'
import { areaTitle } from './areaTitle'

const mostWithdrawals = 100

/** What is deleted with an agent. */
export async function agentLosses({ area_list }: Agent) {
  const areas = area_list ?? []
  const balance = add(...areas.flatMap(({ mod_list }) => mod_list ?? []).map((account) => account.balance))
  const asked = { status: WithdrawStatus.pending, limit: mostWithdrawals }
  const withdrawals = rowsIn(await ifPossible(() => fetchAgentBalanceOrderList(asked)))
  const pending = withdrawals
    .filter(({ area_id }) => areas.some(({ id }) => id === area_id))
    .map((withdrawal) => Math.abs(Number(withdrawal.balance)))
  return [
    areas.length && `区域 ${areas.map(areaTitle).join('、')}`,
    balance && `余额 ￥${yuan(balance)}`,
    pending.length && `待审核提现 ￥${yuan(add(...pending))}`,
  ]
}
