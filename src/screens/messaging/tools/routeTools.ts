import { nextTick } from 'vue'
import {
  isNavigationFailure,
  NavigationFailureType,
  type LocationQueryRaw,
  type RouteParamsRawGeneric,
  type Router,
} from 'vue-router'
import { isSameConversation } from '@/components/chat/chatIds'
import { collectAIRoutes, leaveDocument, type TaskScope } from '@/components/chat/pageActions'
import { sleep } from '@/core/tools'
import { store } from '@/store'
import { isRecord } from '../conversation/messages'

const routeTries = 10
const routeWait = 20

const capabilities = () => collectAIRoutes(store.state.permission.routes ?? [])
const normalize = (path: string) => path.replace(/\/+$/, '') || '/'

function currentRoute(router: Router) {
  const { name, path, fullPath } = router.currentRoute.value
  return { name: String(name ?? ''), path, fullPath }
}

export const getAppCapabilities = (router: Router) => ({ route: currentRoute(router), capabilities: capabilities() })

/** The window that shows the conversation may go away with its screen. */
function showInSidePanel(conversationId: string) {
  const { showScreenCompanion, screenCompanionOptions } = store.state.settings
  if (showScreenCompanion && isSameConversation(screenCompanionOptions.conversationId, conversationId)) return
  void store.dispatch('settings/changeSetting', { key: 'screenCompanionOptions', value: { conversationId } })
}

/** Opens one of the pages that the account may use and that are described for the assistant. */
export async function navigateAppRoute(
  { router, conversationId, task }: { router: Router; conversationId: string; task: TaskScope },
  args: Record<string, unknown>,
) {
  const name = String(args.name ?? '').trim()
  const path = String(args.path ?? '')
  if (!name && !path) throw new Error('缺少路由 name 或 path')
  const page = capabilities().find(
    (entry) => (name && entry.name === name) || (path && normalize(entry.path) === normalize(path)),
  )
  if (!page)
    throw new Error(
      '页面路由不存在或不可用，请先调用 get_app_capabilities 获取当前账号可用页面能力，并使用返回结果里的真实 route name/path 跳转，不要猜测路径。',
    )

  showInSidePanel(conversationId)
  // Only the entry names the target: a permitted name must not carry another path along.
  const query = isRecord(args.query) ? (args.query as LocationQueryRaw) : undefined
  const params = isRecord(args.params) ? (args.params as RouteParamsRawGeneric) : undefined
  const target = page.name ? { name: page.name, params, query } : { path: page.path, query }
  // The × of a page goes back by one entry. Opened once more, as for the next new document, it is still left by that.
  const replace = router.resolve(target).path === router.currentRoute.value.path
  const failure = await router.push({ ...target, replace })
  if (failure && !isNavigationFailure(failure, NavigationFailureType.duplicated)) throw new Error('页面跳转被取消')
  if (!failure) leaveDocument(task)
  // Whoever opens the page of new documents once more wants another one.
  else task.hasFoundIt = true

  function hasArrived() {
    const route = currentRoute(router)
    return (!!page!.name && route.name === page!.name) || normalize(route.path) === normalize(page!.path)
  }
  for (let tries = 0; tries < routeTries && !hasArrived(); tries++) {
    await nextTick()
    await sleep(routeWait)
  }
  const reached = currentRoute(router)
  if (!hasArrived()) throw new Error(`跳转后当前页面不匹配，当前页面：${reached.fullPath || reached.name || '-'}`)
  return { status: 'ok', matched: true, ...reached }
}
