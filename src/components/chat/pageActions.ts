import { onActivated, onBeforeUnmount, onDeactivated, onMounted, watch } from 'vue'
import type { Router } from 'vue-router'
import { eachRoute } from '@/core/routeTree'
import type { RouteAIMeta, RouteRecord } from '@/core/routeTypes'

/** The payload comes from the assistant: an action checks what it reads from it. */
export type PageAction = (payload: Record<string, unknown>, task: TaskScope) => unknown

/** Which document it is. Nothing else need be known of it after a reload. */
export interface DocumentName {
  /** A new one gets it from its first save. */
  id?: number
  groupId: number
  /** The key of a new document's draft: its own until it is saved. */
  newKey: string
  /** Whose drafts it has. Another account or shop may be chosen while the assistant writes. */
  owner: string
}

/** What one task of the assistant works on. */
export interface TaskScope {
  id: string
  /** Settled by the prompt, or else by what the assistant first reads or writes. */
  document?: DocumentProvider
  /** It wasn't asked about that document, but came upon it: a text that lies there is another one. */
  hasFoundIt?: boolean
  /** Names the selection that an editor handed over. */
  selection?: string
}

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
  /** Only a document has it: the assistant has stopped writing there, perhaps before the end. */
  endWriting?: (task: TaskScope) => void
  name?: () => DocumentName
  /** Its unsaved text is the task's, perhaps with a person's changes. */
  isWrittenBy?: (task: TaskScope) => boolean
}

/** It outlives its screen: the assistant goes on with it while the user looks at something else. */
export type DocumentProvider = AIProvider & Required<Pick<AIProvider, 'endWriting'>>

export interface AIRouteCapability {
  name: string
  path: string
  title: string
  roles: string[]
  ai: RouteAIMeta
}
export type AIPageContext = Awaited<ReturnType<typeof getAIPageContext>>

let providers: AIProvider[] = []

const isDocument = (provider: AIProvider): provider is DocumentProvider => !!provider.endWriting
export const shownDocument = () => providers.find(isDocument)

/** The task for which the shown page was opened. What stands there is its document, though the user may leave first. */
let openedFor: TaskScope | undefined
/** The assistant itself opens another page or document. */
export function leaveDocument(task: TaskScope) {
  task.document = undefined
  openedFor = task
}

const settle = (task: TaskScope, document?: DocumentProvider) =>
  void Object.assign(task, { document, hasFoundIt: !!document })

/** In place of the document that is shown, a task has its own. */
function providersFor(task?: TaskScope) {
  const document = task?.document ?? shownDocument()
  return document ? [...providers.filter((provider) => !isDocument(provider)), document] : providers
}
/** Another window has it, until that is closed and its text is shown here. */
const isLost = (task?: TaskScope) => !!task?.document && !task.document.actions
/** What the assistant has read or written, it goes on with. */
function takeInHand(task?: TaskScope) {
  const shown = shownDocument()
  if (task && !task.document) settle(task, shown)
  else if (task && isLost(task) && shown?.isWrittenBy?.(task)) task.document = shown
  return providersFor(task)
}

export function registerAIProvider(provider?: AIProvider) {
  if (!provider?.id) return
  unregisterAIProvider(provider.id)
  providers = [...providers, provider]
}

export function unregisterAIProvider(id: string) {
  providers = providers.filter((provider) => provider.id !== id)
}

/** Offers a screen's actions while it is shown. A screen kept behind its tab must not be filled or saved unseen. */
export function usePageActions(offered: () => AIProvider) {
  let registered: AIProvider | undefined
  function unregister() {
    // When a kept copy of a screen is dropped, the shown copy may hold the same id.
    if (registered && providers.includes(registered)) unregisterAIProvider(registered.id)
    registered = undefined
  }
  function register() {
    unregister()
    registered = offered()
    registerAIProvider(registered)
  }
  function leave() {
    if (openedFor && !openedFor.document && registered && isDocument(registered)) settle(openedFor, registered)
    unregister()
  }
  onMounted(register)
  onActivated(register)
  onDeactivated(leave)
  onBeforeUnmount(leave)
  watch(offered, () => registered && register(), { flush: 'sync' })
}

export async function getAIPageContext(router?: Pick<Router, 'currentRoute'>, task?: TaskScope) {
  const pages: unknown[] = []
  const described = takeInHand(task)
  for (const provider of described) {
    const page = await provider.getContext?.()
    if (page) pages.push(page)
  }
  const route = router?.currentRoute.value
  return {
    route: route ? { name: route.name ?? '', path: route.path, fullPath: route.fullPath, meta: route.meta } : null,
    runtime: described.map(({ id, entity = '', desc = '', actions = {}, actionMeta = {} }) => ({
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
const providerWith = (table: 'actions' | 'actionMeta', name: string, offered: AIProvider[]) =>
  offered.find((provider) => Object.hasOwn(provider[table] ?? {}, name))

export async function runPageAction(wanted: unknown, payload?: Record<string, unknown> | null, task?: TaskScope) {
  const name = actionName(wanted)
  if (!name) throw new Error('缺少页面动作名称')
  const provider = providerWith('actions', name, takeInHand(task))
  if (!provider) throw new Error(isLost(task) ? '请先让用户回到正在处理的文档' : `当前页面不支持动作：${name}`)
  const action = provider.actions?.[name]
  if (typeof action !== 'function') throw new Error(`当前页面动作不可执行：${name}`)
  return action(payload || {}, task ?? { id: '' })
}

const readingVerb =
  /^(get|read|list|query|load|fetch|search|preview|check|inspect|describe|context|capabilities|actions)/i
const changingVerb =
  /submit|save|delete|remove|clear|reset|update|set|fill|write|create|publish|send|pay|refund|execute|run|bind|approve|reject|cancel|close|disable|enable/i

/** Whether the user must approve an action before it runs. */
export function needsConfirm(wanted: unknown, task?: TaskScope): boolean {
  const name = actionName(wanted)
  const provider = providerWith('actionMeta', name, providersFor(task))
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
