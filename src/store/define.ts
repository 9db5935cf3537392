import type { ActionContext } from 'vuex'
import type { RootState } from './state'

/** Keeps a module's literal type, from which the store derives the names and payloads of its actions. */
export function defineModule<
  State,
  Mutations extends Record<string, (state: State, payload: never) => void>,
  Actions extends Record<string, (context: ActionContext<State, RootState>, payload: never) => unknown>,
>(module: { state: () => State; mutations: Mutations; actions: Actions }) {
  return module
}

/** Sets the field named by `key`, if the module has it. */
export function setField<State extends object>(state: State, { key, value }: { key: string; value: unknown }) {
  if (Object.hasOwn(state, key)) Object.assign(state, { [key]: value })
}
