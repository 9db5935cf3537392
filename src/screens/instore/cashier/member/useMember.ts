import { computed } from 'vue'
import {
  addGoodsByOrder,
  bindMemberCode,
  fetchRedPacketLog,
  type CashierOrder,
  type ScannedRedPacket,
} from '@/api/StoreApi'
import { notifyInfo, notifySuccess, notifyWarning } from '@/core/notice'
import { refuseAnswer } from '@/core/request'
import { readMemberCode } from '@/devices/scanner'
import { goodsInRequest } from '../cart/cartLines'
import type { OrderState } from '../order/useOrder'
import type { DiscountState } from '../pay/useDiscounts'
import type { PaymentState } from '../pay/usePayment'
import { readRedPacketId } from '../scans'
import type { Session } from '../session'
import { redLogsOf, type AppliedRedPacket } from './redPackets'

const inStoreScene = 3

/** The order's member, and the member's red packets. */
export function useMember(
  { merchantId, dialogs, guarded }: Session,
  order: OrderState,
  payment: PaymentState,
  { scanned }: DiscountState,
) {
  async function bind(who: { member_code: string } | { uid: number }) {
    // Nobody tells when a table is given to the next party.
    if (order.isPartyTable.value) await order.getTableInfo()
    if (order.isPartyTable.value && order.hasLeftTable()) {
      await order.serveNext()
      throw refuseAnswer('原来的订单已结束，请先下单再登录会员')
    }
    await bindMemberCode({ ...(await payment.orderNumbers()), ...who })
    await order.getOrderInfo()
  }

  async function signIn(who: Parameters<typeof bind>[0]) {
    await bind(who)
    notifySuccess('会员登录成功')
    dialogs.showScanMemberCodeDialog = dialogs.showMemberLoginMethodDialog = false
  }

  /** With `open` it offers the ways of signing in; otherwise it starts or cancels the scan. */
  function handleScanMemberCode(open = false) {
    // A paid order that is still shown isn't this guest's.
    if (!order.joined.value) return notifyWarning('请先下单再登录会员')
    dialogs.showMemberLoginMethodDialog = open && !dialogs.showScanMemberCodeDialog
    if (dialogs.showMemberLoginMethodDialog) return
    dialogs.showScanMemberCodeDialog = !dialogs.showScanMemberCodeDialog
    notifyInfo(dialogs.showScanMemberCodeDialog ? '请使用扫码枪扫描用户会员码' : '已取消会员码扫码', '温馨提示')
  }

  async function scanRedPacket(code: string) {
    const id = readRedPacketId(code)
    const packet = id ? (await fetchRedPacketLog({ id }))?.item : undefined
    if (!packet) {
      dialogs.showScanRedDialog = false
      return notifyWarning('请扫描正确的红包券码～')
    }
    if (packet.merchant_id > 0 && packet.merchant_id !== merchantId) return notifyWarning('本店不可使用该红包～')
    if (!packet.scene?.includes(inStoreScene)) return notifyWarning('该红包非店内红包，不可使用～')
    scanned.redPacket = packet
    dialogs.showScanRedDialog = false
    if (packet.uid !== order.served.order?.uid) await bind({ uid: packet.uid })
  }

  async function changeRedPacket(change: Partial<CashierOrder>, done: string) {
    const order_id = order.served.order?.id
    if (!order_id) return
    await addGoodsByOrder({ ...goodsInRequest([]), ...order.whereabouts(), ...change, order_id })
    await order.getOrderInfo()
    notifySuccess(done)
  }

  return {
    redLogList: computed(() => redLogsOf(order.served.order)),
    handleScanMemberCode,
    signInById: guarded((uid: number) => signIn({ uid })),
    signInByCode: guarded((code: string) => {
      const member_code = readMemberCode(code)
      return member_code ? signIn({ member_code }) : notifyWarning('请扫描正确的会员码～')
    }),
    scanRedPacket: guarded(scanRedPacket),
    confirmUseRedPacket: guarded(({ id, merchant_id }: ScannedRedPacket) =>
      changeRedPacket(merchant_id ? { merchant_red_log_id: id } : { platform_red_log_id: id }, '验券成功'),
    ),
    refundRedLog: guarded(({ id, withdrawal }: AppliedRedPacket) =>
      changeRedPacket({ [withdrawal]: id }, '已撤销使用'),
    ),
  }
}
