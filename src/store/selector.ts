/*
 * Holds whether the file drawer is open, the file type it is opened for and the key for the chosen
 * file. The actions only pass their arguments on to the mutations.
 */
import { defineModule } from './define'

export interface SelectorState {
  fileSelector: boolean
  fileType: number
  /** Where the chosen file goes. */
  propKey: string
}

/** The one file drawer of the window. */
export const selector = defineModule({
  state: (): SelectorState => ({ fileSelector: false, fileType: 2, propKey: '' }),
  mutations: {
    SET_FILE_SELECTOR: (state, open: boolean) => {
      state.fileSelector = open
    },
    SET_FILE_TYPE: (state, fileType: number) => {
      state.fileType = fileType
    },
    SET_PROP_KEY: (state, propKey: string) => {
      state.propKey = propKey
    },
  },
  actions: {
    // The type is set first, so whatever reacts to the opening already finds the new type.
    openFileSelector({ commit }, fileType: number): void {
      commit('SET_FILE_TYPE', fileType)
      commit('SET_FILE_SELECTOR', true)
    },
    // The type and the key keep their last values.
    closeFileSelector: ({ commit }) => commit('SET_FILE_SELECTOR', false),
    changeProp: ({ commit }, propKey: string) => commit('SET_PROP_KEY', propKey),
  },
})
