/*
 * Joins the state types of the store's modules into one shape, so that a change to a module's
 * fields reaches code typed with it without an edit here. The imports are types alone and add no
 * dependency at run time.
 */
import type { AdminState } from './admin'
import type { AgentState } from './agent'
import type { AppState } from './app'
import type { ConfigState } from './config'
import type { DispatchState } from './dispatch'
import type { ErrorLogState } from './errorLog'
import type { ImState } from './im'
import type { MerchantState } from './merchant'
import type { PermissionState } from './permission'
import type { SelectorState } from './selector'
import type { SettingsState } from './settings'
import type { TagsViewState } from './tagsView'

export interface RootState {
  admin: AdminState
  agent: AgentState
  app: AppState
  config: ConfigState
  dispatch: DispatchState
  errorLog: ErrorLogState
  im: ImState
  merchant: MerchantState
  permission: PermissionState
  selector: SelectorState
  settings: SettingsState
  tagsView: TagsViewState
}
