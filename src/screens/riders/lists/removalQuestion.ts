import { fetchDeliverer, fetchDeliveryWithdrawList, type Deliverer } from '@/api/DeliveryApi'
import { WithdrawStatus } from '@/api/codes/money'
import { rowsIn } from '@/core/list'
import { add, yuan } from '@/core/money'
import { required } from '@/core/request'
import { checkPermission } from '@/store/access'

/** A rider's withdrawals are found by his number. */
const mostWithdrawals = 100

async function pendingWithdrawals({ id, mobile }: Deliverer) {
  if (!checkPermission(['GetDeliveryWithdrawList'])) return 0
  const query = { keyword: mobile, status: WithdrawStatus.pending, limit: mostWithdrawals }
  const withdrawals = rowsIn(await fetchDeliveryWithdrawList(query)).filter(({ deliverer }) => deliverer?.id === id)
  return add(...withdrawals.map(({ money }) => money))
}

/** What goes with a rider's account, as it is now. */
async function belongingsOf(listed: Deliverer) {
  const [answer, pending] = await Promise.all([fetchDeliverer({ id: listed.id }), pendingWithdrawals(listed)])
  const { balance, area_list, team_list } = required(answer?.item)
  const owners = [...(team_list ?? []), ...(area_list ?? [])].map(({ title }) => title)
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
  const lines = await Promise.all(
    riders.map(async (rider) => {
      const belongings = await belongingsOf(rider)
      return belongings && `${rider.names || rider.nick_name}（${belongings}）`
    }),
  )
  const losses = lines.filter(Boolean).join('；')
  const question = `确定要删除${riders.length > 1 ? `这${riders.length}个配送员账号` : '该配送员账号'}吗？`
  return losses ? `${question}将一并失去：${losses}` : question
}
