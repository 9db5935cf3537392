import { fetchDeliveryWithdrawList, type Deliverer } from '@/api/DeliveryApi'
import { lostMoney, pendingWithdrawals, withLosses } from '@/components/actions/losses'
import { add } from '@/core/money'

const nameOf = ({ names, nick_name, mobile }: Deliverer) => names || nick_name || mobile

async function belongingsOf({ id, mobile, balance, area_list, team_list }: Deliverer) {
  const owners = [...(team_list ?? []), ...(area_list ?? [])].map(({ title }) => title)
  const withdrawals = await pendingWithdrawals(fetchDeliveryWithdrawList, mobile)
  const own = withdrawals.filter(({ deliverer }) => deliverer?.id === id)
  return [
    lostMoney('余额', balance),
    lostMoney('待审核提现', add(...own.map(({ money }) => money))),
    owners.length && `所属 ${owners.join('、')}`,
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
  const question = `确定要删除${isBatch ? `这${riders.length}个` : `${nameOf(riders[0]!)}的`}配送员账号吗？`
  return withLosses(question, [lines.filter(Boolean).join('；')])
}
