import { onActivated, onBeforeUnmount, onDeactivated, onMounted } from 'vue'
import type { Router } from 'vue-router'
import { eachRoute } from '@/core/routeTree'
import type { RouteAIMeta, RouteRecord } from '@/core/routeTypes'

/** The payload comes from the assistant: an action checks what it reads from it. */
export type PageAction = (payload: Record<string, unknown>) => unknown

/** What a screen offers the AI assistant. */
export interface AIProvider {
  id: string
  entity?: string
  desc?: string
  /** By dotted name, such as "article.set_fields". */
  actions?: Record<string, PageAction>
  /** `confirm` says whether the user must approve; without an entry the action's name decides. */
  actionMeta?: Record<string, { desc?: string; confirm?: boolean }>
  /** Describes the screen's present state. */
  getContext?: () => unknown
  shownDocument?: () => object
}

export interface AIRouteCapability {
  name: string
  path: string
  title: string
  roles: string[]
  ai: RouteAIMeta
}
export type AIPageContext = Awaited<ReturnType<typeof getAIPageContext>>

let providers: AIProvider[] = []

/** The document that the assistant works on. The user may look at another by the time that it writes. */
let documentInHand: object | undefined
/** A prompt is about the document that is shown. Each has an object of its own, by which an editor tells them apart. */
export function takeShownDocument() {
  const shown = providers.map(({ shownDocument }) => shownDocument?.()).find(Boolean)
  // Not a copy: a new document gets its id when it is saved.
  documentInHand = shown && (Object.create(shown) as object)
}
/** The assistant itself opens another one: what it reads or writes first is that. */
export const leaveDocument = () => void (documentInHand = undefined)
export const keepDocumentInHand = (shown: object) => (documentInHand ??= shown)

export function registerAIProvider(provider?: AIProvider) {
  if (!provider?.id) return
  unregisterAIProvider(provider.id)
  providers = [...providers, provider]
}

export function unregisterAIProvider(id: string) {
  providers = providers.filter((provider) => provider.id !== id)
}

/** Offers a screen's actions while it is shown. A screen kept behind its tab must not be filled or saved unseen. */
export function usePageActions(provider: AIProvider) {
  const register = () => registerAIProvider(provider)
  function unregister() {
    // When a kept copy of a screen is dropped, the shown copy may hold the same id.
    if (providers.includes(provider)) unregisterAIProvider(provider.id)
  }
  onMounted(register)
  onActivated(register)
  onDeactivated(unregister)
  onBeforeUnmount(unregister)
}

export async function getAIPageContext(router?: Pick<Router, 'currentRoute'>) {
  const pages: unknown[] = []
  for (const provider of providers) {
    const page = await provider.getContext?.()
    if (page) pages.push(page)
  }
  const route = router?.currentRoute.value
  return {
    route: route ? { name: route.name ?? '', path: route.path, fullPath: route.fullPath, meta: route.meta } : null,
    runtime: providers.map(({ id, entity = '', desc = '', actions = {}, actionMeta = {} }) => ({
      id,
      entity,
      desc,
      actions: Object.keys(actions).map((name) => ({
        name,
        desc: actionMeta[name]?.desc ?? '',
        confirm: !!actionMeta[name]?.confirm,
      })),
    })),
    pages,
  }
}

const actionName = (name: unknown) => String(name ?? '').trim()
/** Own entries only: the name comes from outside, and "constructor" is no action. */
const providerWith = (table: 'actions' | 'actionMeta', name: string) =>
  providers.find((provider) => Object.hasOwn(provider[table] ?? {}, name))

export async function runPageAction(wanted: unknown, payload?: Record<string, unknown> | null) {
  const name = actionName(wanted)
  if (!name) throw new Error('缺少页面动作名称')
  const provider = providerWith('actions', name)
  if (!provider) throw new Error(`当前页面不支持动作：${name}`)
  const action = provider.actions?.[name]
  if (typeof action !== 'function') throw new Error(`当前页面动作不可执行：${name}`)
  return action(payload || {})
}

const readingVerb =
  /^(get|read|list|query|load|fetch|search|preview|check|inspect|describe|context|capabilities|actions)/i
const changingVerb =
  /submit|save|delete|remove|clear|reset|update|set|fill|write|create|publish|send|pay|refund|execute|run|bind|approve|reject|cancel|close|disable|enable/i

/** Whether the user must approve an action before it runs. */
export function needsConfirm(wanted: unknown): boolean {
  const name = actionName(wanted)
  const provider = providerWith('actionMeta', name)
  if (provider) return !!provider.actionMeta?.[name]?.confirm
  if (!name) return true
  const verb = name.split('.').at(-1) || name
  return !readingVerb.test(verb) && changingVerb.test(verb)
}

/** The routes that the assistant may open. */
export function collectAIRoutes(routes: RouteRecord[]): AIRouteCapability[] {
  const found: AIRouteCapability[] = []
  eachRoute(routes, ({ name = '', meta: { title = '', roles = [], ai } = {} }, path) => {
    if (ai) found.push({ name, path, title, roles, ai })
  })
  return found
}
