import { BalanceChangeType } from '@/api/codes/money'
import { add, isMissing, subtract, yuan, type Amount } from '@/core/money'

/** What the money drawer hands to its `save`. For points, `balance` is their number. */
export interface BalanceChange {
  balance: number
  types: number
  remark: string
}
/** The same while it is being typed. */
export type BalanceDraft = Omit<BalanceChange, 'balance'> & { balance?: number }

/** One choice of "操作"; its `id` travels as `types`. */
export interface BalanceAdjustKind {
  id: number
  title: string
  /** Without it the drawer doesn't say what will happen. */
  effect?: 'add' | 'subtract' | 'set'
  /** Takes no amount and sends 0. */
  withoutAmount?: boolean
}

const increase: BalanceAdjustKind = { id: BalanceChangeType.add, title: '增加', effect: 'add' }
const decrease: BalanceAdjustKind = { id: BalanceChangeType.subtract, title: '减少', effect: 'subtract' }
export const balanceAdjustKinds: BalanceAdjustKind[] = [
  increase,
  decrease,
  { id: BalanceChangeType.set, title: '最终', effect: 'set' },
]
export const pointsAdjustKinds: BalanceAdjustKind[] = [
  increase,
  decrease,
  { id: BalanceChangeType.setPoints, title: '最终', effect: 'set' },
]

export const largestAmount = 99999999

export const units = {
  yuan: { subject: '余额', label: '金额', suffix: '元', step: 0.1, format: (amount: Amount) => `￥${yuan(amount)}` },
  points: { subject: '积分', label: '积分', suffix: '分', step: 1, format: (amount: Amount) => String(amount || 0) },
}

/** Says in words what a change will do. It warns when the balance falls. `current` is missing when it isn't known. */
export function describeChange(
  effect: NonNullable<BalanceAdjustKind['effect']>,
  amount: number,
  current: Amount,
  unit: keyof typeof units = 'yuan',
  { subject } = units[unit],
): { text: string; warns: boolean } {
  const { format } = units[unit]
  const action = `${subject}将${{ add: '增加', subtract: '减少', set: '改为' }[effect]} ${format(amount)}`
  if (isMissing(current)) return { text: action, warns: effect !== 'add' }

  if (effect === 'set') {
    const difference = subtract(amount, current)
    const comparison = difference
      ? `比现在${difference > 0 ? '多' : '少'} ${format(Math.abs(difference))}`
      : '与现在相同'
    return { text: `${action}，${comparison}`, warns: difference < 0 }
  }
  const after = effect === 'add' ? add(current, amount) : subtract(current, amount)
  return { text: `${action}，变为 ${format(after)}`, warns: effect === 'subtract' }
}
