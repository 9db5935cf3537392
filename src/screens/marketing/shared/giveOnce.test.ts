// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { confirmBox } from '@/core/confirm'
import { LostAnswer } from '@/core/request'
import { giveOnce } from './giveOnce'

// The question is answered with no, so a repeat that asks is refused.
vi.mock('@/core/confirm', () => ({ confirmBox: vi.fn(async () => false) }))

it('asks before a gift without an answer is given again, also in another number or to fewer, but not to others', async () => {
  const give = vi.fn(async (_gift: object) => undefined)
  // Only the first call loses its answer; later ones succeed.
  give.mockRejectedValueOnce(new LostAnswer('offline'))
  const gift = { activity_id: 3, member_ids: [7, 8], red_num: 2 }
  await expect(giveOnce(give, gift)).rejects.toThrow()
  // Receiver 8 was in the first gift, and the number isn't compared, so this counts as a repeat.
  await expect(giveOnce(give, { ...gift, member_ids: [8], red_num: 1 })).rejects.toThrow()
  // The refused repeat never reached `give`.
  expect([give.mock.calls.length, vi.mocked(confirmBox).mock.calls.length]).toEqual([1, 1])
  await giveOnce(give, { ...gift, member_ids: [9] })
  expect(give).toHaveBeenCalledTimes(2)
})
