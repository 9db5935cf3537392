import { expect, it, vi } from 'vitest'
import { notifyWarning } from '@/core/notice'
import { createScanTaker } from './scans'
import type { Dialogs } from './session'
import type { CashierState } from './useCashier'

vi.mock('@/core/notice')

const [goods, payment, member] = ['6901234567892', '134567890123456789', '020000000000015838']
const paying = { showPayOrderDialog: true }
const signingIn = { ...paying, showScanMemberCodeDialog: true }
const later = '正在收款，请稍后再扫'
const again = '正在收款，刚扫的商品没有计入，请重新扫描'
const wait = '上一步还没有完成，请稍后再扫一次'

let time = 0

interface Reading {
  /** Milliseconds since the one before. */
  after?: number
  code: string
  open?: Partial<Dialogs>
  /** What runs then. */
  runs?: 'ordering' | 'paying'
  /** Milliseconds until the answer. */
  lasts?: number
  /** Who takes it, or what is told. */
  expected?: string
}

it.each<[string, Reading[]]>([
  [
    'a member code that is read again when he has signed in pays nothing',
    [
      { code: member, open: signingIn, expected: 'signIn' },
      { after: 350, code: member, open: paying },
      { after: 900, code: member, open: paying },
      { after: 1100, code: member, open: paying, expected: 'charge' },
    ],
  ],
  [
    'nor does one that was read again because the answer was slow',
    [
      { code: member, open: signingIn, lasts: 4000, expected: 'signIn' },
      { after: 900, code: member, open: paying },
    ],
  ],
  [
    'a code that still lies there does not pay the next bill, whatever was scanned since',
    [
      { code: payment, open: paying, expected: 'charge' },
      { after: 500, code: payment },
      { after: 400, code: goods, expected: 'add' },
      { after: 400, code: payment, open: paying },
      { after: 500, code: member, open: paying, expected: 'charge' },
    ],
  ],
  [
    'who had to wait tries again at once',
    [
      { code: payment, runs: 'ordering', expected: wait },
      { after: 500, code: payment, open: paying, expected: 'charge' },
    ],
  ],
  [
    'goods count every time, but have to wait while somebody pays',
    [
      { code: goods, expected: 'add' },
      { after: 200, code: goods, expected: 'add' },
      { after: 200, code: goods, runs: 'ordering', expected: 'add' },
      { after: 200, code: goods, runs: 'paying', expected: again },
      { after: 200, code: goods, open: paying, expected: later },
      { after: 200, code: goods, open: { showFPayDialog: true }, expected: later },
      { after: 200, code: goods, open: { showMealComboDialog: true }, expected: 'combo' },
      { after: 200, code: goods, expected: 'add' },
    ],
  ],
])('%s', async (_, readings) => {
  const now = vi.spyOn(performance, 'now')
  // Nobody's code was read lately.
  time += 10_000
  for (const { after = 0, code, open = {}, runs, lasts = 0, expected } of readings) {
    now.mockReturnValue((time += after))
    const told: string[] = []
    vi.mocked(notifyWarning).mockImplementation((text) => void told.push(String(text)))
    const taker = (name: string) => () => {
      told.push(name)
      now.mockReturnValue((time += lasts))
      return Promise.resolve()
    }
    const take = createScanTaker({
      dialogs: open,
      busy: { value: !!runs },
      order: { served: { step: runs === 'paying' ? 'paying' : 'owing' } },
      discounts: { discountTypes: { value: [] } },
      goods: { addByBarcode: taker('add') },
      member: { signInByCode: taker('signIn') },
      checkout: { collectByCode: taker('charge') },
      vouchers: {},
      recharge: {},
      combos: { getMealComboInfo: taker('combo') },
    } as unknown as CashierState)
    await take(code)
    expect(told, `${code} after ${time}`).toEqual(expected ? [expected] : [])
  }
})
