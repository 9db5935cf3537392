/*
 * Joins the modules into one Vuex store and gives it strict types for names and payloads. At run
 * time it is the plain store; the types are laid over it by a cast and check nothing while the
 * program runs. Some modules import `store` from here while this module imports them, so they may
 * use it only inside functions that run later, not while they load.
 */
import { createStore, type Module } from 'vuex'
import { admin } from './admin'
import { agent } from './agent'
import { app } from './app'
import { config } from './config'
import { dispatch } from './dispatch'
import { errorLog } from './errorLog'
import { getters } from './getters'
import { im } from './im'
import { merchant } from './merchant'
import { permission } from './permission'
import { selector } from './selector'
import { settings } from './settings'
import type { SerialDevices } from './serial'
import type { RealtimeSocket } from './socket'
import type { RootState } from './state'
import { tagsView } from './tagsView'

export type { RootState } from './state'

/**
 * Each key is both the module's name in the state and the prefix of its actions, so renaming one
 * changes `state.config` and 'config/getSysConfig' alike.
 */
const modules = {
  admin,
  agent,
  app,
  config,
  dispatch,
  errorLog,
  im,
  merchant,
  permission,
  selector,
  settings,
  tagsView,
}

type Modules = typeof modules
/**
 * Turns a union into an intersection: the members become parameters of functions, and one type
 * inferred for all of these must satisfy each.
 */
type Merge<Union> = (Union extends unknown ? (member: Union) => void : never) extends (member: infer All) => void
  ? All
  : never
/** Every action by the name it is called by: 'merchant/setMerchantId'. */
type Actions = Merge<
  {
    [M in keyof Modules & string]: {
      [A in keyof Modules[M]['actions'] & string as `${M}/${A}`]: Modules[M]['actions'][A]
    }
  }[keyof Modules & string]
>
/**
 * `im/clearChats` declares no payload and takes no argument, `merchant/getMerchantInfo` accepts
 * undefined and so takes an optional one, and `merchant/setMerchantId` demands its number.
 */
type Payload<Action> = Action extends (context: never, payload: infer P) => unknown
  ? unknown extends P
    ? []
    : undefined extends P
      ? [payload?: P]
      : [payload: P]
  : []
/**
 * Vuex wraps every result of `dispatch` in a promise, even that of an action returning void;
 * `Awaited` keeps an async action's from being nested.
 */
type Result<Action> = Action extends (...args: never[]) => infer R ? Promise<Awaited<R>> : never

/** The few mutations that others than their own module commit. */
interface OpenMutations {
  'admin/SET_TOKEN': string
  'agent/SET_AREA_ID': number
  'app/CHANGE_MODULE': RootState['app']['mod']
  'app/CHANGE_SOURCE': RootState['app']['source']
  'app/SET_SUB_BAR': boolean
  'im/SET_GET_MSG_LIST': RootState['im']['getMsgList']
  'merchant/SET_SCALE_VALUE': number
}

const plain = createStore<RootState>({
  modules: Object.fromEntries(
    Object.entries(modules).map(([name, module]) => [
      name,
      { namespaced: true, ...module } as Module<unknown, RootState>,
    ]),
  ),
  getters,
})

/** `store.dispatch('merchant/setMerchantId', 12)`: a misspelt name or a wrong payload does not compile. */
export const store = plain as unknown as Omit<typeof plain, 'dispatch' | 'commit' | 'getters'> & {
  dispatch<Name extends keyof Actions>(name: Name, ...payload: Payload<Actions[Name]>): Result<Actions[Name]>
  commit<Name extends keyof OpenMutations>(name: Name, payload: OpenMutations[Name]): void
  readonly getters: { readonly [Name in keyof typeof getters]: ReturnType<(typeof getters)[Name]> }
  /** Set by the socket when it starts. */
  $ws: RealtimeSocket
  /** Set by the serial plugin; the customer display's window has none. */
  $serial?: SerialDevices
}
