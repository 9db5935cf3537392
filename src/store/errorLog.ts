/*
 * Collects script errors in the order they arrive. Both actions commit a whole new array through
 * the one mutation: adding copies the old entries and puts the new one last, clearing leaves none.
 */
import type { ComponentPublicInstance } from 'vue'
import { defineModule } from './define'

export interface ErrorEntry {
  err: Error
  vm: ComponentPublicInstance | null
  info: string
  url: string
}
export interface ErrorLogState {
  logs: ErrorEntry[]
}

/** Script errors, for the developers' panel. */
export const errorLog = defineModule({
  state: (): ErrorLogState => ({ logs: [] }),
  mutations: {
    SET_LOGS: (state, logs: ErrorEntry[]) => {
      state.logs = logs
    },
  },
  actions: {
    addErrorLog: ({ commit, state }, entry: ErrorEntry) => commit('SET_LOGS', [...state.logs, entry]),
    clearErrorLog: ({ commit }) => commit('SET_LOGS', []),
  },
})
