import { fetchOrderFilter } from '@/api/OrderApi'
import { WithdrawStatus } from '@/api/codes/money'
import { OrderStatus } from '@/api/codes/order'
import { rowsIn } from '@/core/list'
import { add, isMissing, yuan, type Amount } from '@/core/money'
import { ifPossible, type ListResult, type Reply } from '@/core/request'

type Loss = string | number | false | undefined

/** The question before something is deleted or given away, with what goes along. */
export function withLosses(question: string, losses: Loss[]) {
  const known = losses.filter(Boolean)
  return known.length ? `${question}将一并失去：${known.join('，')}` : question
}

/** What one of several takes along, with its name. */
export function lossesOf(name: string, losses: Loss[]): Loss {
  const known = losses.filter(Boolean)
  return known.length > 0 && `${name}（${known.join('，')}）`
}

/** A loss that has to be read first. Where that fails, or the answer doesn't tell it, the question says so. */
export const readLoss = async <Answer>(what: string, asking: Promise<Answer>, tell: (answer: Answer) => Loss) =>
  (await ifPossible(asking.then(tell))) ?? `${what}（未能读取）`

export const lostMoney = (what: string, amount: Amount): Loss =>
  isMissing(amount) ? undefined : !!Number(amount) && `${what} ￥${yuan(amount)}`

const mostWithdrawals = 100
/** Those that nobody has reviewed yet. `amountOf` gives 0 for those of others; `keyword` finds whose they are. */
export const pendingWithdrawals = <Row>(
  fetchList: (query: { keyword?: string; status: number; limit: number }) => Reply<ListResult<Row>>,
  amountOf: (row: Row) => Amount,
  keyword?: string,
) =>
  readLoss('待审核提现', fetchList({ keyword, status: WithdrawStatus.pending, limit: mostWithdrawals }), (answer) =>
    lostMoney('待审核提现', add(...rowsIn(answer).map(amountOf))),
  )

/** Paid for, and not over yet. */
const openStatuses = [OrderStatus.toAccept, OrderStatus.preparing, OrderStatus.inDelivery, OrderStatus.delivered]
export const openOrders = (merchant_id: number) =>
  readLoss(
    '未完成订单',
    fetchOrderFilter({ merchant_id, status: openStatuses, page: 1, limit: 1 }),
    (answer) => answer?.total && `未完成订单 ${answer.total} 单`,
  )
