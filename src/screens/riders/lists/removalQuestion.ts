/*
 * Words the confirmation for deleting riders, after asking the back end for withdrawals that are
 * still pending. One rider is named in the question itself, while several are counted there and
 * their losses listed by name.
 */
import { fetchDeliveryWithdrawList, type Deliverer } from '@/api/DeliveryApi'
import { lossesOf, lostMoney, pendingWithdrawals, withLosses } from '@/components/actions/losses'

const nameOf = ({ names, nick_name, mobile }: Deliverer) => names || nick_name || mobile

async function belongingsOf({ id, mobile, balance, area_list, team_list }: Deliverer) {
  const owners = [...(team_list ?? []), ...(area_list ?? [])].map(({ title }) => title)
  // Withdrawals of another deliverer count as 0, so only this rider's money is added up.
  return [
    lostMoney('余额', balance),
    await pendingWithdrawals(
      fetchDeliveryWithdrawList,
      ({ deliverer, money }) => (deliverer?.id === id ? money : 0),
      mobile,
    ),
    owners.length && `所属 ${owners.join('、')}`,
  ]
}

/** The question before accounts are deleted: their money and their teams go too. */
export async function removalQuestion(riders: Deliverer[]): Promise<string> {
  const [first] = riders
  if (riders.length === 1) return withLosses(`确定要删除${nameOf(first!)}的配送员账号吗？`, await belongingsOf(first!))
  // The riders are looked up in parallel, yet their losses keep the order of `riders`. One failed
  // lookup rejects the whole question.
  const losses = await Promise.all(riders.map(async (rider) => lossesOf(nameOf(rider), await belongingsOf(rider))))
  return withLosses(`确定要删除这${riders.length}个配送员账号吗？`, losses)
}
