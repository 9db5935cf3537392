/** The question before something is deleted, with what goes along, as far as that is known. */
export function withLosses(question: string, losses: (string | number | false | undefined)[]) {
  const known = losses.filter(Boolean)
  return known.length ? `${question}将一并失去：${known.join('，')}` : question
}
