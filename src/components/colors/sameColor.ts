/** As the browser writes it. */
const notation = (color: string) => Object.assign(document.createElement('i').style, { color }).color

/** Whether two texts name one colour: the picker writes a stored colour in a notation of its own. */
export const isSameColor = (one: string | null | undefined, other: string | null | undefined) =>
  notation(one ?? '') === notation(other ?? '')
