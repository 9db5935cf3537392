/**
 * For a value that means something else in each kind, such as 8 折 and 8 元: each kind keeps its own. Resolves with the
 * one of the kind that was chosen.
 */
export function useValueOfEachKind<Kind, Value>() {
  const values = new Map<Kind, Value>()
  return (before: Kind, value: Value, chosen: Kind) => {
    values.set(before, value)
    return values.get(chosen)
  }
}
