import { ref, type Ref } from 'vue'
import { codeEntry, type CodeEntry, type CodeTable } from '@/core/codeTable'
import type { RecordProblem, RecordState } from '@/core/record'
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

/** A choice of ReachFields. */
export interface ReachScope extends CodeEntry {
  /** Which ones are picked. */
  picks?: 'merchant_ids' | 'area_ids'
  /** Whose own terms the save replaces; it asks first. */
  overwrites?: string
}
export type ReachScopes = CodeTable<ReachScope>
export interface ScopeReach {
  select?: number
  merchant_ids: number[]
  area_ids: number[]
}
export const noReach = (): ScopeReach => ({ select: undefined, merchant_ids: [], area_ids: [] })

const pickProblems = { merchant_ids: '请选择商户', area_ids: '请选择区域' }

export function reachProblem(scopes: ReachScopes, reach: ScopeReach): RecordProblem | undefined {
  const picks = codeEntry(scopes, reach.select)?.picks
  return picks && !reach[picks].length ? { type: 'info', message: pickProblems[picks] } : undefined
}
export function reachQuestion(scopes: ReachScopes, reach: ScopeReach) {
  const whom = !reachProblem(scopes, reach) && codeEntry(scopes, reach.select)?.overwrites
  return whom ? overwriteQuestion(whom) : undefined
}
/** Merchants and areas travel only with their own scope. */
export function reachBody(scopes: ReachScopes, { select, merchant_ids, area_ids }: ScopeReach) {
  const picks = codeEntry(scopes, select)?.picks
  return {
    select,
    merchant_ids: picks === 'merchant_ids' ? merchant_ids : undefined,
    area_ids: picks === 'area_ids' ? area_ids : undefined,
  }
}
