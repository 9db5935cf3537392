import { reactive } from 'vue'
import type { RechargePayment } from '@/api/records/money'
import { environment } from '@/core/environment'
import { notifyError } from '@/core/notice'
import { polyRoute } from '@/core/pageLink'
import type { Reply } from '@/core/request'
import { loadAppURL, notifyNoAppURL } from '@/store/appLinks'

/** The customer app's page that pays a recharge. */
const paymentLink = (appBase: string, { pay_number, amount, time }: RechargePayment) =>
  `${appBase}/#/${polyRoute(`pages/scene/fpay?pay_number=${pay_number}&amount=${amount}&time=${time}&is_recharge=true`)}`

/** A recharge that is paid by scanning a code: the state of a RechargeQrDialog. */
export function useQrRecharge(requestRecharge: (money: number) => Reply<RechargePayment>) {
  const payment = reactive({ visible: false, link: '', money: 0 })

  /** Resolves with whether the dialog opened. */
  async function start(money: number) {
    // Payments go to the console's own setting; the platform's address serves only where there is none.
    const appBase = environment.appURL.replace(/\/+$/, '') || (await loadAppURL())
    if (!appBase) {
      notifyNoAppURL()
      return false
    }
    const started = await requestRecharge(money)
    if (!started?.pay_number) {
      notifyError('未获取到支付单号')
      return false
    }
    Object.assign(payment, { visible: true, link: paymentLink(appBase, started), money })
    return true
  }

  return Object.assign(payment, { start })
}

export type QrRecharge = ReturnType<typeof useQrRecharge>
