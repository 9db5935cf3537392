import { WithdrawStatus } from '@/api/codes/money'
import { rowsIn } from '@/core/list'
import { yuan, type Amount } from '@/core/money'
import { ifPossible, type ListResult, type Reply } from '@/core/request'

type Loss = string | number | false | undefined

/** The question before something is deleted, with what goes along, as far as that is known. */
export function withLosses(question: string, losses: Loss[]) {
  const known = losses.filter(Boolean)
  return known.length ? `${question}将一并失去：${known.join('，')}` : question
}

export const lostMoney = (what: string, amount: Amount): Loss => !!Number(amount) && `${what} ￥${yuan(amount)}`

const mostWithdrawals = 100
/** Those that nobody has reviewed yet. `keyword` finds whose they are. */
export const pendingWithdrawals = async <Row>(
  fetchList: (query: { keyword?: string; status: number; limit: number }) => Reply<ListResult<Row>>,
  keyword?: string,
): Promise<Row[]> =>
  rowsIn(await ifPossible(fetchList({ keyword, status: WithdrawStatus.pending, limit: mostWithdrawals })))
