import type { RouteLocationNormalizedLoaded } from 'vue-router'
import type { FormHolder } from '@/components/overlays/unsavedInput'
import { notifyInfo } from '@/core/notice'
import { keepInWindow, readJson } from '@/core/storedJson'
import { store } from '@/store'

/** Of this window only, and gone with it. */
const storageKey = 'inputOfEndedSession'

interface EndedSession {
  owner: string
  /** By a screen's address, what stood in its forms. */
  screens: Record<string, Record<string, unknown>>
}

/** Input belongs to one account in one shop or area. */
const currentOwner = () =>
  [store.state.app.source, store.state.admin.id, store.state.merchant.merchantId, store.state.agent.areaId].join()

/** The login page gives the query back in another order. */
const addressOf = ({ path, query }: RouteLocationNormalizedLoaded) =>
  JSON.stringify([path, Object.entries(query).sort(([one], [other]) => one.localeCompare(other))])

const write = (session: EndedSession) =>
  keepInWindow(storageKey, Object.keys(session.screens).length ? session : undefined)
const read = () => readJson<EndedSession>(() => sessionStorage.getItem(storageKey))

/** A form's name tells the components around it. A drawer or dialog doesn't open by itself. */
const isInOverlay = (form: string) => /Page(Drawer|Dialog)/.test(form)

export function holdInputOfSession(inputs: (readonly [RouteLocationNormalizedLoaded, Record<string, unknown>])[]) {
  const filled = inputs.filter(([, input]) => Object.keys(input).length)
  // The login page may be told again that the session is over, and a screen may not have been visited since the last time.
  if (!filled.length) return
  const [owner, former] = [currentOwner(), read()]
  const screens = filled.map(([route, input]) => [addressOf(route), input] as const)
  write({ owner, screens: { ...(former?.owner === owner && former.screens), ...Object.fromEntries(screens) } })
}

/** Gives a new screen what was typed at its address before the session ended. Its forms take it as they appear. */
export function takeInputOfSession(route: RouteLocationNormalizedLoaded, holder: FormHolder) {
  const session = read()
  const input = session?.screens[addressOf(route)]
  if (!session || !input) return
  if (session.owner !== currentOwner()) return write({ owner: '', screens: {} })
  for (const [name, value] of Object.entries(input)) holder.hold(name, value)
  delete session.screens[addressOf(route)]
  write(session)
  notifyInfo(
    Object.keys(input).every(isInOverlay)
      ? '登录失效前填写的内容还在，重新打开刚才编辑的内容即可继续'
      : '已恢复登录失效前填写的内容，请核对后保存',
  )
}
