import { createRepeatGuard } from '@/core/repeatGuard'

const { sendOnce } = createRepeatGuard('发放')

/** One for each receiver. In another number or with another remark, a gift would come on top of the first all the same. */
function namesOf(gift: { member_id?: number; member_ids?: number[] }) {
  const { member_id, member_ids = [member_id], ...what } = gift
  return member_ids.map((receiver) => JSON.stringify([{ ...what, red_num: undefined, remark: undefined }, receiver]))
}

/**
 * Sends a gift or a message. If an answer was lost, people may have it already: sending the same again asks first.
 * `attempts` gathers what a form has sent without an answer, where its text may be corrected.
 */
export const giveOnce = <Gift extends object, Answer>(
  give: (gift: Gift) => Promise<Answer>,
  gift: Gift,
  attempts?: string[],
) => sendOnce(namesOf(gift), () => give(gift), attempts)
