import { defineModule, setField } from './define'

/** What the side panel shows. */
export interface ScreenCompanionOptions {
  /** Without a conversation the panel shows the help centre: `router` is the document's path there. */
  router?: string
  conversationId?: string
  /** The order and the user that the conversation is about. */
  orderNumber?: string
  userId?: string
  title?: string
  /** The selection of a rich-text editor that the AI assistant works on. */
  editorAI?: { contextId: string; selectedText?: string }
}

export interface SettingsState {
  theme: 'light' | 'dark'
  /** What the user chose; "auto" follows the system. */
  themeDef: 'auto' | 'light' | 'dark'
  showSettings: boolean
  tagsView: boolean
  fixedHeader: boolean
  sidebarLogo: boolean
  showScreenCompanion: boolean
  screenCompanionOptions: ScreenCompanionOptions
  /** Widths in pixels of the panels that can be drawn wider. */
  panelWidths: { fileFolder: number; articleFolder: number; messageSidebar: number }
}

export const settingsDefaults = {
  title: 'Lumaro外卖',
  showSettings: false,
  tagsView: true,
  fixedHeader: true,
  sidebarLogo: true,
  /** Names the kinds of build in which script errors are recorded. */
  errorLog: 'development' as string | string[],
}

/** How the console looks to this user. */
export const settings = defineModule({
  state: (): SettingsState => ({
    theme: 'light',
    themeDef: 'auto',
    showSettings: settingsDefaults.showSettings,
    tagsView: settingsDefaults.tagsView,
    fixedHeader: settingsDefaults.fixedHeader,
    sidebarLogo: settingsDefaults.sidebarLogo,
    showScreenCompanion: false,
    screenCompanionOptions: {},
    panelWidths: { fileFolder: 320, articleFolder: 320, messageSidebar: 320 },
  }),
  mutations: {
    CHANGE_SETTING: (state, change: { key: string; value: unknown }) => {
      setField(state, change)
      if (change.key === 'screenCompanionOptions' && Object.keys(state.screenCompanionOptions).length)
        state.showScreenCompanion = true
    },
  },
  actions: {
    changeSetting: (
      { commit },
      change: { [K in keyof SettingsState]: { key: K; value: SettingsState[K] } }[keyof SettingsState],
    ) => commit('CHANGE_SETTING', change),
  },
})
