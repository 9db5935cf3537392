import { createRepeatGuard } from '@/core/repeatGuard'

const { sendOnce } = createRepeatGuard('发放')

/** Sends a gift or a message. If an answer was lost, people may have it already: whoever sends the same again is asked. */
export const giveOnce = <Gift extends object, Answer>(give: (gift: Gift) => Promise<Answer>, gift: Gift) =>
  sendOnce([JSON.stringify(gift)], () => give(gift))
