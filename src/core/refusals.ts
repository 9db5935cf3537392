import { getCurrentInstance, onActivated, onDeactivated, onScopeDispose } from 'vue'
import { LostAnswer, responseCodes, type RequestError } from './request'

const rereads = new Set<() => unknown>()
/** As `onRefusal`, for what belongs to no component. */
export const onEveryRefusal = (reread: () => unknown) => void rereads.add(reread)

/**
 * Runs after the back end has refused an action or its answer was lost, while this component is in sight: what is shown
 * has often changed. `reread` must leave ticks and typed input alone. `useList`, `useLocalList` and
 * `ReadResult` do this by themselves.
 */
export function onRefusal(reread: () => unknown) {
  if (!getCurrentInstance()) return
  rereads.add(reread)
  onActivated(() => rereads.add(reread))
  onDeactivated(() => rereads.delete(reread))
  onScopeDispose(() => rereads.delete(reread))
}

const saysNothingOfRecords: (number | undefined)[] = [
  undefined, // A read got no answer, or the request wasn't sent.
  responseCodes.sessionEnded,
  responseCodes.forbidden,
]

/** `useAction` calls this. After a lost answer, too: the balance then tells whether the money has moved. */
export function showPresentState(error: RequestError) {
  if (saysNothingOfRecords.includes(error.code) && !(error instanceof LostAnswer)) return
  for (const reread of [...rereads]) void reread()
}
