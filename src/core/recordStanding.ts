import { computed, shallowRef } from 'vue'

/** How a form stands to what is stored. */
export interface Standing {
  /**
   * - empty: no record is chosen or asked for yet. A read leads to reading.
   * - reading: the record is being read, and the form can't be used yet. The answer leads to shown or failed.
   * - failed: it couldn't be read. Another try leads to reading.
   * - shown: it can be edited and saved. It stays so while `load` takes over what is stored by now, also if that fails.
   * - anew: it is shown while it is read afresh, which drops what is typed. The answer leads to shown or failed.
   */
  is: 'empty' | 'reading' | 'failed' | 'shown' | 'anew'
  /** Another one for each record, and for each fresh read. */
  opening: symbol
  /**
   * The JSON text of the form as it was last read or saved: what differs from it was changed here. A rich text that was
   * changed elsewhere too stands in it as it was before, so that the save asks.
   */
  stored: string
  /**
   * The same as a save has sent it, until the record is read again. Without an answer nobody knows whether it was stored;
   * with one, the back end may still have brought it into another form.
   */
  sentUnread?: string
}

/**
 * The save that runs. It reads what is stored now, joins that with the changes made here, and sends it. Then the form stands
 * as it was sent; without an answer only `sentUnread` tells that, and a refusal leaves it as it is.
 */
export interface Saving {
  /** The id of the record. */
  of: unknown
  /** The JSON text of the form as it is being sent. */
  sent: string
  /** Whether it will have been saved. */
  isSaved: Promise<boolean>
}

export function useStanding() {
  const standing = shallowRef<Standing>({ is: 'empty', opening: Symbol(), stored: '' })
  const isOneOf = (...states: Standing['is'][]) => computed(() => states.includes(standing.value.is))

  return {
    standing,
    /** Returns the new standing. An answer counts only while that still holds. */
    become: (change: Partial<Standing>) => (standing.value = { ...standing.value, ...change }),
    /** Whether the form hasn't begun anew since then. */
    isStillOpen: ({ opening }: Standing) => opening === standing.value.opening,
    ready: isOneOf('shown', 'anew'),
    loading: isOneOf('reading', 'anew'),
    failed: isOneOf('failed'),
    stored: computed(() => standing.value.stored),
  }
}
