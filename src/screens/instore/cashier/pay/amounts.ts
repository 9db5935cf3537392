import { CounterDiscount } from '@/api/codes/money'
import { decimal, divide, multiply, round, subtract, type Amount } from '@/core/money'
import { base64Url } from '@/core/storedFile'

export const largestAmount = 999999.99

export const discountTypesOptions = ['立减', '折扣', '抹零', '会员卡券', '代金券', '抖音券核销']
/** The cashier's own discounts exclude each other; coupons combine with everything. */
export const isOwnDiscount = (kind: number) => kind <= CounterDiscount.roundOff

export const roundOffOptions = [
  { id: 1, title: '抹分' },
  { id: 2, title: '抹角分' },
  { id: 3, title: '抹个位' },
  { id: 4, title: '抹十位' },
]

/** What a round-off adds to an amount: mostly less than 0, but it rounds to the nearest first. */
export function handleRoundOffPrice(amount: Amount, roundOffType: number): number | undefined {
  const whole = round(amount, 0)
  const rounded = [round(amount, 1), whole, whole - (whole % 10), whole - (whole % 100)][roundOffType - 1]
  return rounded === undefined ? undefined : subtract(rounded, amount)
}

/** The screen's own expectation of an order's price after a typed reduction or rate. */
export function expectedPrice(price: Amount, kinds: readonly number[], discount: Amount): number {
  if (discount && kinds.includes(CounterDiscount.reduction)) return round(subtract(price, discount))
  if (discount && kinds.includes(CounterDiscount.rate)) return round(divide(multiply(price, discount), 10))
  return decimal(price).toNumber()
}

/** The customer app's page on which a shop is paid an amount, or whatever the customer types there. */
export function faceToFaceRoute(merchantId: number, amount: string): string {
  const path = amount && `&path=${base64Url(`/pages/scene/fpay?merchant_id=${merchantId}&amount=${amount}`)}`
  return `/pages/index/redirect?mode=poly&referer=m${merchantId}&scene=${merchantId}${path}`
}
