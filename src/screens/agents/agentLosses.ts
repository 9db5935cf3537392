import { fetchAgentBalanceOrderList, type Agent, type AreaDraft } from '@/api/AgentApi'
import { lossesOf, lostMoney, pendingWithdrawals } from '@/components/actions/losses'
import { add, type Amount } from '@/core/money'
import { areaTitle } from './areaTitle'

const accountsOf = ({ mod_list }: AreaDraft) => mod_list ?? []
const lostBalance = (accounts: { balance: Amount }[]) =>
  lostMoney('余额', add(...accounts.map(({ balance }) => balance)))
const areaWithdrawals = (areas: AreaDraft[]) =>
  pendingWithdrawals(fetchAgentBalanceOrderList, ({ area_id, balance }) =>
    areas.some(({ id }) => id === area_id) ? Math.abs(Number(balance)) : 0,
  )

/** What is deleted with an agent. */
export async function agentLosses({ area_list }: Agent) {
  const areas = area_list ?? []
  return [
    areas.length && `区域 ${areas.map(areaTitle).join('、')}`,
    lostBalance(areas.flatMap(accountsOf)),
    await areaWithdrawals(areas),
  ]
}

/** What its agent loses with an area. */
export const areaLosses = async (area: AreaDraft) => [lostBalance(accountsOf(area)), await areaWithdrawals([area])]

/** What an agent loses when his areas are saved: with each deleted one, and with each module that was switched off. */
export async function savedLosses(stored: AreaDraft[], saved: AreaDraft[]) {
  const losses = stored.map(async (area, index) => {
    const title = areaTitle(area, index)
    const kept = saved.find(({ id }) => id === area.id)
    if (!kept) return lossesOf(title, await areaLosses(area))
    return (area.mod ?? []).map((id, position) => {
      const account = accountsOf(area)[position]
      return !kept.mod?.includes(id) && lostMoney(`${title}的${account?.title}余额`, account?.balance)
    })
  })
  return (await Promise.all(losses)).flat().filter(Boolean)
}
