import { computed, reactive, watch } from 'vue'
import { fetchMerchantMember, rechargeMember, updateMerchantMemberBalanceScore } from '@/api/MemberApi'
import { createBtocOrder } from '@/api/StoreApi'
import { add } from '@/core/money'
import { notifySuccess, notifyWarning } from '@/core/notice'
import { createRepeatGuard } from '@/core/repeatGuard'
import { LostAnswer, refuseAnswer } from '@/core/request'
import { useScanFreeTyping } from '@/devices/scanner'
import { checkSource } from '@/store/access'
import type { OrderState } from '../order/useOrder'
import { largestAmount } from '../pay/amounts'
import type { PaymentState } from '../pay/usePayment'
import type { Session } from '../session'

export const rechargeWay = { cash: 1, online: 2 }
const increase = 1

const { mayRepeat, send } = createRepeatGuard('储值', '会员账单')

/** Stored value for the order's member, paid in cash or by a payment code. */
export function useRecharge({ dialogs, guarded }: Session, order: OrderState, payment: PaymentState) {
  const rechargeForm = reactive({ pay_types: rechargeWay.online, balance: '', pay_number: '' })
  const balance = computed(() => order.member.value?.[checkSource(['MERCHANT']) ? 'merchant_balance' : 'balance'])
  const reset = () => void Object.assign(rechargeForm, { balance: '', pay_number: '' })
  useScanFreeTyping(() => {
    const { balance } = rechargeForm
    return () => {
      if (dialogs.showMemberRecharge) rechargeForm.balance = balance
    }
  })
  // An amount and its pay number belong to one member, who may sign in after he has named the amount.
  watch([order.servedGuest, () => order.member.value?.id], ([guest], [guestBefore, idBefore]) => {
    if (guest !== guestBefore || idBefore) reset()
  })

  /** A box tells nobody of a paid recharge: the balance is read again whenever the drawer closes over a pay number. */
  function close() {
    if (rechargeForm.pay_number) void order.getOrderInfo()
    dialogs.showMemberRecharge = false
    reset()
  }

  async function finish() {
    reset()
    close()
    notifySuccess('储值成功')
    await order.getOrderInfo()
  }

  async function payInCash(member_id: number, balance: number) {
    const id = (await fetchMerchantMember({ member_id }))?.item?.id
    if (!id) throw refuseAnswer('未获取到本店的会员记录')
    const keys = [`${id} ${balance}`]
    if (!(await mayRepeat(keys))) return
    await send(keys, () => updateMerchantMemberBalanceScore({ id, balance, types: increase, remark: '店内储值' }))
    await finish()
  }

  async function handleRecharge() {
    const [member_id, balance] = [order.member.value?.id, Number(rechargeForm.balance)]
    if (!member_id) return notifyWarning('当前订单未绑定用户')
    if (!balance) return notifyWarning('请输入储值金额')
    if (balance > largestAmount) return notifyWarning('金额错误')
    if (rechargeForm.pay_types === rechargeWay.cash) return payInCash(member_id, balance)
    const pay_number = (await rechargeMember({ balance, member_id }))?.pay_number
    if (!pay_number) throw refuseAnswer('未获取到支付单号')
    if (dialogs.showMemberRecharge) Object.assign(rechargeForm, { pay_number, balance: String(balance) })
  }

  const bill = () => ({ pay_number: rechargeForm.pay_number, amount: Number(rechargeForm.balance) })

  async function collectByCode(acc_code: string) {
    if (!rechargeForm.pay_number) return notifyWarning('请先确认充值金额')
    const expected = add(balance.value, bill().amount)
    try {
      await createBtocOrder({ ...bill(), acc_code })
    } catch (error) {
      if (!(error instanceof LostAnswer)) throw error
      await order.getOrderInfo()
      if (add(balance.value) < expected) throw error
    }
    await finish()
  }

  return {
    rechargeForm,
    balance,
    reset,
    close,
    handleRecharge: guarded(handleRecharge),
    collectByCode: guarded(collectByCode),
    collectByBox: guarded(() => payment.sendToBox(bill())),
  }
}
