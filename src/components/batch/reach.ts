import { ref, type Ref } from 'vue'
import type { RecordState } from '@/core/record'
import { deepClone } from '@/core/tools'

/**
 * Whom a save reaches beside its own record. It belongs to one save and so stays out of the record: a later correction
 * must not be pushed to everybody again. Bind `chosen` to the controls, write `sent()`, and wrap the `useRecord` in
 * `usedUpBy`.
 */
export function useReach<Reach extends object>(none: () => Reach) {
  const chosen = ref(none()) as Ref<Reach>
  /** The key of controls that keep a choice of their own. */
  const round = ref(0)
  let sent = none()

  function usedUpBy<Stored extends object>(state: RecordState<Stored>): RecordState<Stored> {
    async function save() {
      sent = deepClone(chosen.value)
      const saved = await state.save()
      if (saved) {
        chosen.value = none()
        round.value++
      }
      return saved
    }
    return { ...state, save }
  }

  return { chosen, round, sent: () => sent, usedUpBy }
}

/** Asked before a save that replaces what was agreed with each of them. */
export const overwriteQuestion = (whom: string) => `${whom}单独设置过的内容将被覆盖，确认提交吗？`
