import { fetchAgentBalanceOrderList, type Agent } from '@/api/AgentApi'
import { lostMoney, pendingWithdrawals } from '@/components/actions/losses'
import { add } from '@/core/money'
import { areaTitle } from './areaTitle'

/** What is deleted with an agent. */
export async function agentLosses({ area_list }: Agent) {
  const areas = area_list ?? []
  const balance = add(...areas.flatMap(({ mod_list }) => mod_list ?? []).map((account) => account.balance))
  const pending = (await pendingWithdrawals(fetchAgentBalanceOrderList))
    .filter(({ area_id }) => areas.some(({ id }) => id === area_id))
    .map((withdrawal) => Math.abs(Number(withdrawal.balance)))
  return [
    areas.length && `区域 ${areas.map(areaTitle).join('、')}`,
    lostMoney('余额', balance),
    lostMoney('待审核提现', add(...pending)),
  ]
}
