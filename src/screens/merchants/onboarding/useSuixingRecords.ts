import { shallowReactive } from 'vue'
import { fetchSuixingAuth } from '@/api/MerchantApi'
import { RequestError, unlessForbidden } from '@/core/request'
import { modOf, suixingRecord, type NumberField, type SuixingRecord } from './suixingRecord'

export type SuixingRecords = ReturnType<typeof useSuixingRecords>

/** The provider's records by merchant number. Each is read once, however many fields hold its number. */
export function useSuixingRecords() {
  const held = shallowReactive(new Map<string, SuixingRecord | 'failed'>())
  const reads = new Map<string, Promise<void>>()

  function recordOf(mno: string) {
    const record = held.get(mno)
    return record === 'failed' ? undefined : record
  }

  function reload(mno: string, field: NumberField): Promise<void> {
    const settle = (record?: SuixingRecord) => {
      // One that was read before stays, with whatever is typed below it.
      if (reads.get(mno) === read) held.set(mno, record ?? recordOf(mno) ?? 'failed')
    }
    const read = unlessForbidden(fetchSuixingAuth({ mno, mod: modOf(field) })).then(
      (answer) => settle(answer && suixingRecord(mno, answer)),
      (error: unknown) => {
        settle()
        if (!(error instanceof RequestError)) throw error
      },
    )
    reads.set(mno, read)
    return read
  }

  return {
    recordOf,
    hasFailed: (mno: string) => held.get(mno) === 'failed',
    load: (mno: string, field: NumberField) => reads.get(mno) ?? reload(mno, field),
    reload,
    /** After a failure: the back end first has to fetch the number from the provider again. */
    async recover(mno: string, field: NumberField) {
      await fetchSuixingAuth({ mno, reqType: field })
      await reload(mno, field)
    },
  }
}
