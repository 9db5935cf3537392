import { computed, reactive, toRef, watch } from 'vue'
import { prepareAgentWithdraw, rechargeAgent, withdrawAgentBalance } from '@/api/AgentApi'
import { rechargeAbility } from '@/api/ModApi'
import type { Amount } from '@/core/money'
import { closeLater } from '@/core/newest'
import { notifyError, notifySuccess, notifyWarning } from '@/core/notice'
import { keepFresh, type ReadState } from '@/core/read'
import { createRepeatGuard } from '@/core/repeatGuard'
import { useFeePreview } from '@/screens/finance/shared/useFeePreview'
import { useQrRecharge } from '@/screens/finance/shared/useQrRecharge'
import { store } from '@/store'
import { exceeds, parseWithdrawal, withdrawalProblem } from './areaMoneyRules'

export type AreaMovement = 'recharge' | 'transfer' | 'withdraw'
export type BalanceRead = ReadState<{ balance?: Amount }>
type Close = ReturnType<typeof closeLater>

interface Host {
  paymentText?: string
  /** The payout method stays chosen for the next withdrawal. */
  keepsMethod?: boolean
  /** The recharge amount stays when the drawer is closed. */
  keepsMoney?: boolean
  /** The payment code stays until the balance was read again. */
  awaitsBalance?: boolean
}
const hosts: Record<'wallet' | 'takeoutHome' | 'svHome', Host> = {
  wallet: {},
  takeoutHome: { keepsMethod: true },
  svHome: { paymentText: '请扫码支付 ', keepsMoney: true, awaitsBalance: true },
}

/** Recharge, withdrawal and transfer of the current area's balance: the state of an AreaMoneyDrawer. */
export function useAreaMoney(name: keyof typeof hosts, balance: BalanceRead, operating?: BalanceRead) {
  const host = hosts[name]
  const drawer = reactive({ visible: false, movement: 'recharge' as AreaMovement })
  const rechargeForm = reactive<{ money?: number }>({})
  /** `typed` is the text of the amount field. */
  const withdrawForm = reactive<{ typed: string; source?: number }>({ typed: '' })
  const withdrawal = computed(() => parseWithdrawal(withdrawForm.typed).amount)
  const payment = useQrRecharge((money) => rechargeAgent({ money }))
  const preview = useFeePreview(
    () => withdrawal.value,
    (amount) => prepareAgentWithdraw({ balance: amount, source: withdrawForm.source }),
  )
  watch(() => withdrawForm.source, preview.load)
  const available = () => balance.data.value?.balance
  const attempts: Record<string, string[]> = {}
  /** After a lost answer the money may have moved already: sending it again, or another amount, asks first. */
  const moveOnce = (movement: string, amount: number, move: () => Promise<unknown>) =>
    createRepeatGuard(movement).sendOnce(
      [`area ${store.state.agent.areaId} ${amount}`],
      move,
      (attempts[movement] ??= []),
    )
  /** For when somebody has paid: the provider tells the back end a moment later. */
  const awaitPayment = keepFresh(balance)

  function open(movement: AreaMovement) {
    Object.assign(drawer, { visible: true, movement })
    // The amount is checked against the balance, which another window may have changed.
    if (movement !== 'recharge') void balance.load()
    if (movement === 'withdraw') void preview.load()
  }
  function reset() {
    drawer.visible = false
    withdrawForm.typed = ''
    if (!host.keepsMethod) withdrawForm.source = undefined
    if (!host.keepsMoney) rechargeForm.money = undefined
  }

  function takeTypedAmount() {
    const { amount, isMalformed } = parseWithdrawal(withdrawForm.typed)
    if (isMalformed) notifyError('金额格式不正确')
    withdrawForm.typed = String(amount ?? '')
  }

  async function recharge(close: Close) {
    if (!rechargeForm.money) return notifyWarning('请输入充值金额')
    if (await payment.start(rechargeForm.money)) close()
  }
  async function answerPayment(isPaid: boolean) {
    const reading = balance.load()
    if (host.awaitsBalance) {
      payment.visible = true
      await reading
      if (balance.failed.value) return
      payment.visible = false
    }
    if (!isPaid) return open('recharge')
    awaitPayment()
    // A transfer must not start with the amount that was just paid.
    if (!host.keepsMoney) rechargeForm.money = undefined
  }

  async function transfer(close: Close) {
    const { money } = rechargeForm
    if (!money) return notifyWarning('请输入充值金额')
    if (exceeds(money, available())) return notifyWarning('已超出账户余额')
    await moveOnce('转入', money, () => rechargeAbility({ balance: money }))
    finish('转入成功', close)
    void operating?.load()
  }

  const findWithdrawalProblem = () =>
    withdrawalProblem({ balance: withdrawal.value, source: withdrawForm.source }, available())
  async function withdraw(close: Close) {
    if (!findWithdrawalProblem() && !(await preview.agreed())) return
    // The amount may have been changed while its fee was read.
    const problem = findWithdrawalProblem()
    if (problem) return notifyWarning(problem)
    const [amount, source] = [withdrawal.value!, withdrawForm.source!]
    await moveOnce('提现', amount, () => withdrawAgentBalance({ balance: amount, source }))
    finish('提现申请已提交，请等待审核', close)
  }

  function finish(notice: string, close: Close) {
    notifySuccess(notice)
    void balance.load()
    if (close()) reset()
  }

  const confirm = () => ({ recharge, transfer, withdraw })[drawer.movement](closeLater(toRef(drawer, 'visible')))

  return {
    host,
    balance,
    operating,
    drawer,
    rechargeForm,
    withdrawForm,
    preview,
    payment,
    open,
    reset,
    takeTypedAmount,
    answerPayment,
    confirm,
  }
}

export type AreaMoney = ReturnType<typeof useAreaMoney>
