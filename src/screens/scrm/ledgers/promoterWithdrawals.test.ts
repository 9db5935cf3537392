/*
 * Checks which title and colour a promoter's withdrawal gets from its method, status and payout.
 */
import { expect, it } from 'vitest'
import { promoterWithdrawTag } from './promoterWithdrawals'

// The fourth row keeps the title of its approval but takes the colour of the failed payout.
it.each([
  [{ source: 2, status: 2, receipt_status: 2, package: 'p' }, '待确认', 'primary'],
  [{ source: 2, status: 2, receipt_status: 3 }, '失败', 'danger'],
  [{ source: 2, status: 4, receipt_status: 0 }, '已驳回', 'warning'],
  [{ source: 3, status: 2, receipt_status: 3 }, '审核通过', 'danger'],
  [{ source: 1, status: 2, receipt_status: 4 }, '审核通过', 'success'],
])('the tag of %j', (row, title, type) => expect(promoterWithdrawTag(row)).toMatchObject({ title, type }))
