import { fetchDeliveryWithdrawList, type Deliverer } from '@/api/DeliveryApi'
import { WithdrawStatus } from '@/api/codes/money'
import { withLosses } from '@/components/actions/losses'
import { rowsIn } from '@/core/list'
import { add, yuan } from '@/core/money'
import { ifPossible } from '@/core/request'

const mostWithdrawals = 100
const nameOf = ({ names, nick_name, mobile }: Deliverer) => names || nick_name || mobile

/** They are found by the rider's mobile number. Who may not read them can still delete the account. */
async function pendingWithdrawals({ id, mobile }: Deliverer) {
  const query = { keyword: mobile, status: WithdrawStatus.pending, limit: mostWithdrawals }
  const answer = await ifPossible(() => fetchDeliveryWithdrawList(query))
  const withdrawals = rowsIn(answer).filter(({ deliverer }) => deliverer?.id === id)
  return add(...withdrawals.map(({ money }) => money))
}

async function belongingsOf(rider: Deliverer) {
  const { balance, area_list, team_list } = rider
  const owners = [...(team_list ?? []), ...(area_list ?? [])].map(({ title }) => title)
  const pending = await pendingWithdrawals(rider)
  return [
    Number(balance) ? `余额 ￥${yuan(balance)}` : '',
    pending ? `待审核提现 ￥${yuan(pending)}` : '',
    owners.length ? `所属 ${owners.join('、')}` : '',
  ]
    .filter(Boolean)
    .join('，')
}

/** The question before accounts are deleted: their money and their teams go too. */
export async function removalQuestion(riders: Deliverer[]): Promise<string> {
  const isBatch = riders.length > 1
  const lines = await Promise.all(
    riders.map(async (rider) => {
      const belongings = await belongingsOf(rider)
      return belongings && isBatch ? `${nameOf(rider)}（${belongings}）` : belongings
    }),
  )
  const losses = lines.filter(Boolean).join('；')
  const question = `确定要删除${isBatch ? `这${riders.length}个` : `${nameOf(riders[0]!)}的`}配送员账号吗？`
  return withLosses(question, [losses])
}
