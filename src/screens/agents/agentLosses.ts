import { fetchAgentBalanceOrderList, type Agent, type AreaDraft } from '@/api/AgentApi'
import { lossesOf, lostMoney, openOrders, pendingWithdrawals } from '@/components/actions/losses'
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
export const areaLosses = (area: AreaDraft) =>
  Promise.all([lostBalance(accountsOf(area)), areaWithdrawals([area]), openOrders({ area_id: area.id })])

/** What an agent loses when his areas are saved: with each deleted one, and with each module that was switched off. */
export async function savedLosses(stored: AreaDraft[], saved: AreaDraft[]) {
  const losses = stored.map(async (area, index) => {
    const kept = saved.find(({ id }) => id === area.id)
    if (!kept) return lossesOf(areaTitle(area, index), await areaLosses(area))
    // Each account belongs to the module at the same position.
    const isClosed = (id: number) => !(kept.mod ?? []).includes(id)
    const closed = (area.mod ?? []).flatMap((id, position) => (isClosed(id) && accountsOf(area)[position]) || [])
    return lossesOf(`${areaTitle(area, index)}的${closed.map(({ title }) => title).join('、')}`, [lostBalance(closed)])
  })
  return (await Promise.all(losses)).filter(Boolean)
}
