import { createRepeatGuard } from '@/core/repeatGuard'

const { sendOnce } = createRepeatGuard('发放')

/** Given in another number or with another remark, a gift would come on top of the first all the same. */
const corrections = ['red_num', 'remark']
const nameOf = (gift: object) =>
  JSON.stringify(gift, (field, value: unknown) => (corrections.includes(field) ? undefined : value))

/** Sends a gift or a message. If an answer was lost, people may have it already: whoever sends the same again is asked. */
export const giveOnce = <Gift extends object, Answer>(give: (gift: Gift) => Promise<Answer>, gift: Gift) =>
  sendOnce([nameOf(gift)], () => give(gift))
