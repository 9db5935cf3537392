/** Safari ends the composition before it sends the key that confirmed it. That key still has the input method's code. */
const inputMethodKey = 229

/** Whether this key belongs to the input method: Enter that only confirms a word neither sends, saves nor searches. */
export function isComposing(event: Event) {
  const key = event as KeyboardEvent
  return key.isComposing || key.keyCode === inputMethodKey
}
