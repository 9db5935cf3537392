import { computed, reactive, ref, shallowRef } from 'vue'
import { confirmReceiptSuccess } from '@/api/DeliveryApi'
import { WithdrawPayoutStatus, WithdrawStatus } from '@/api/codes/money'
import { actOnAll, isActingOn, notifyBatch } from '@/core/action'
import { closeLater } from '@/core/newest'
import { notifySuccess, notifyWarning } from '@/core/notice'
import { refuseOutdated, type Money } from '@/core/request'
import { isPending, pendingTitle, requestTitle } from './withdrawals'

interface Reviewed {
  id: number
  status: number
  receipt_status?: number
  money?: Money
  /** The amount of a promoter's request. */
  balance?: Money
}
interface Decision {
  status: number
  reject_remark?: string
}
interface ReviewedList<Row> {
  load: () => Promise<void>
  /** Keeps the ticks, and the rows in their places until the pointer rests. */
  reloadAfterStep: () => Promise<void>
  unhandled: (rows: readonly Row[], isSame: (shown: Row, stored: Row) => boolean) => Promise<Row[]>
  change: (row: Row, fields: Partial<Reviewed>) => void
}
interface ReviewRequests {
  /** Approves or rejects. It gets a bare id from a row's button, and a list of ids from a batch. */
  check: (list: number | number[], decision: Decision) => Promise<unknown>
  /** Marks a request as paid outside the system. Recharges have none. */
  confirmPaid?: (request: { id: number }) => Promise<unknown>
}

/** The actions of a money review, for ReviewButtons. Bind `ticked` to bar and table, and `rejection` to RejectDrawer. */
export function useWithdrawReview<Row extends Reviewed>(
  list: ReviewedList<Row>,
  { check, confirmPaid }: ReviewRequests,
) {
  const ticked = shallowRef<Row[]>([])
  /** Any row can be ticked, to be exported, but a batch decides only on these. */
  const pendingTicked = computed(() => ticked.value.filter(isPending))
  const batchTitle = computed(() => pendingTitle(pendingTicked.value))
  /** What the reason being typed is for. A batch is whatever is ticked when it is sent: some may be handled by then. */
  const rejected = shallowRef<Row | 'ticked'>()
  const reason = ref('')
  /** The drawer covers the rows. */
  const rejectedTitle = computed(() => {
    if (rejected.value === 'ticked') return batchTitle.value
    return rejected.value && requestTitle(rejected.value)
  })
  const isBeingPaid = computed(
    () => rejected.value !== 'ticked' && rejected.value?.receipt_status === WithdrawPayoutStatus.running,
  )

  function untick(rows: readonly Row[]) {
    ticked.value = ticked.value.filter((row) => !rows.some(({ id }) => id === row.id))
  }
  /** After a decision on one request. The others keep their ticks. */
  function finish(row: Row, fields: Partial<Reviewed>) {
    untick([row])
    list.change(row, fields)
    void list.reloadAfterStep()
    notifySuccess('操作成功')
  }

  // Without a payout it may be null.
  const isSame = (shown: Row, stored: Row) =>
    stored.status === shown.status && (stored.receipt_status ?? 0) === (shown.receipt_status ?? 0)
  /** Leaves out what somebody else has handled: a payout that runs can still be rejected, and would arrive all the same. */
  async function unhandled(rows: readonly Row[]) {
    const close = closeLater(rejected)
    const left = await list.unhandled(rows, isSame)
    if (left.length) return left
    untick(rows)
    // Their reason is of no use any more.
    close()
    throw refuseOutdated('该提现申请已处理')
  }

  async function decide(row: Row, decision: Decision) {
    await actOnAll([row], async () => {
      if (decision.status === WithdrawStatus.rejected) await unhandled([row])
      await check(row.id, decision)
    })
    finish(row, { status: decision.status })
  }

  function decidable() {
    const rows = pendingTicked.value.filter((row) => !isActingOn(row))
    if (rows.length) return rows
    notifyWarning('当前无可操作数据')
  }
  async function decideTicked(decision: Decision) {
    const rows = decidable()
    if (!rows) return
    const { length } = await actOnAll(rows, async () => {
      const left = await unhandled(rows)
      await check(
        left.map(({ id }) => id),
        decision,
      )
      return left
    })
    void list.load()
    notifyBatch(length, rows.length)
  }

  function askReason(target?: Row | 'ticked') {
    rejected.value = target
    reason.value = ''
  }
  async function reject() {
    const target = rejected.value
    if (!target) return
    const decision = { status: WithdrawStatus.rejected, reject_remark: reason.value }
    const close = closeLater(rejected)
    await (target === 'ticked' ? decideTicked(decision) : decide(target, decision))
    close()
  }

  return {
    ticked,
    /** What a batch will decide on, for its question. */
    batchTitle,
    approve: (row: Row) => decide(row, { status: WithdrawStatus.approved }),
    approveTicked: () => decideTicked({ status: WithdrawStatus.approved }),
    /** For reviews that ask for no reason. */
    rejectAtOnce: (row: Row) => decide(row, { status: WithdrawStatus.rejected }),
    rejectTicked: () => decideTicked({ status: WithdrawStatus.rejected }),
    askReason: (row: Row) => askReason(row),
    askReasonForTicked() {
      if (decidable()) askReason('ticked')
    },
    rejection: reactive({ rejected, rejectedTitle, isBeingPaid, reason, reject, close: () => askReason(undefined) }),

    async payByHand(row: Row) {
      await confirmPaid!({ id: row.id })
      finish(row, { status: WithdrawStatus.approved, receipt_status: WithdrawPayoutStatus.byHand })
    },

    async confirmReceipt(row: Row) {
      await confirmReceiptSuccess({ id: row.id })
      // Otherwise the row would go on offering to reject money that has arrived.
      list.change(row, { receipt_status: WithdrawPayoutStatus.arrived })
      notifySuccess('操作成功')
    },
  }
}

export type WithdrawReview<Row extends Reviewed> = ReturnType<typeof useWithdrawReview<Row>>
export type Rejection = WithdrawReview<Reviewed>['rejection']
