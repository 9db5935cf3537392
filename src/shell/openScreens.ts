import { nextTick } from 'vue'
import type { RouteLocationNormalized, RouteLocationNormalizedLoaded } from 'vue-router'
import { askToDropInput, windowInput, type FormHolder } from '@/components/overlays/unsavedInput'
import { store } from '@/store'
import { holdInputOfSession, takeInputOfSession } from './endedSession'
import { placeOf } from './place'
import { showsOtherRecord } from './reopen'
import { router } from './router'

/** A screen that exists: the shown one, or one that is kept behind its tab. */
interface OpenScreen {
  route: RouteLocationNormalizedLoaded
  input: FormHolder
  isSaved: boolean
  /** Its form was saved: the next visit creates the screen anew, unless something was typed since. */
  markSaved: () => void
  /** The person has agreed to lose its input, and the navigation that drops it runs. */
  isGivenUp: boolean
  remove: () => void
}
/** The one shown last comes last. */
const openScreens = new Set<OpenScreen>()
/** A kept screen costs about 3 MB. */
const maxKeptScreens = 30

export function addOpenScreen(route: RouteLocationNormalizedLoaded, input: FormHolder) {
  const screen: OpenScreen = {
    route,
    input,
    isSaved: false,
    markSaved() {
      screen.isSaved = true
      // A save may lead elsewhere before it has ended.
      if (router.currentRoute.value.path !== route.path) void dropSavedScreen(route.path)
    },
    isGivenUp: false,
    remove: () => void openScreens.delete(screen),
  }
  openScreens.add(screen)
  takeInputOfSession(route, input)
  if (openScreens.size > maxKeptScreens) dropOldestScreen()
  return screen
}

/** The least recently shown one without unsaved input. */
function dropOldestScreen() {
  const oldest = [...openScreens].find(({ input }) => !input.isChanged())
  if (oldest) void store.dispatch('tagsView/delCachedView', oldest.route)
}

export const hasUnsavedInput = (path: string) =>
  [...openScreens].some(({ route, input }) => route.path === path && input.isChanged())

/** Resolves with whether these screens may go. Asks once if any has unsaved input. */
export async function mayDropScreens(isDropped: (route: RouteLocationNormalizedLoaded) => boolean = () => true) {
  const lost = [...openScreens].filter(
    ({ route, input, isGivenUp }) => isDropped(route) && !isGivenUp && input.isChanged(),
  )
  // Without a session there is nothing to go back to.
  if (!lost.length || !store.state.admin.token) return true
  const isInSight = lost.every(({ route }) => route.path === router.currentRoute.value.path)
  const mayGo = await askToDropInput(isInSight ? '' : lost.map(({ route }) => `“${placeOf(route)}”`).join('、'))
  if (!mayGo) return false
  for (const screen of lost) {
    screen.isGivenUp = true
    screen.input.discard()
  }
  return true
}

export const frameOf = ({ matched }: RouteLocationNormalized) => matched[0]?.meta.frame
/** Such a screen is often opened for a glance only: the frame beneath stays, with all its screens. */
export const coversFrames = (route: RouteLocationNormalized) => frameOf(route) === 'WindowLayout'
/** Which screens a navigation takes away. */
const isLostBy = (to: RouteLocationNormalized) => (route: RouteLocationNormalizedLoaded) => {
  if (frameOf(route) !== frameOf(to)) return !coversFrames(to)
  if (route.path === to.path) return showsOtherRecord(to, route)
  return !store.state.tagsView.cachedViews.includes(route.path)
}

/** A saved screen is kept only if something was typed after the save. */
async function dropSavedScreen(path: string) {
  const isDone = [...openScreens].some(
    ({ route, isSaved, input }) => route.path === path && isSaved && !input.isChanged(),
  )
  if (!isDone) return
  await store.dispatch('tagsView/delCachedView', { path })
  // KeepAlive lets go of it at the next render.
  await nextTick()
}

/** Asks before a navigation or the window's end drops unsaved input. Called once, at the start. */
export function guardUnsavedInput() {
  router.beforeResolve(async (to, from) => {
    if (!(await mayDropScreens(isLostBy(to)))) return false
    if (to.path !== from.path) await dropSavedScreen(from.path)
  })
  router.afterEach((to, from, failure) => {
    if (!failure && to.path !== from.path) void dropSavedScreen(from.path)
    for (const screen of [...openScreens]) {
      screen.isGivenUp = false
      if (failure || screen.route.path !== to.path) continue
      openScreens.delete(screen)
      openScreens.add(screen)
    }
  })
  window.addEventListener('beforeunload', (event) => {
    // What is being saved may not have been sent yet.
    if (store.state.admin.token && (windowInput.isChanged() || windowInput.isSaving())) event.preventDefault()
  })
}

/** The session is over: the same account finds its input again when it has signed in. */
export const holdUnsavedInput = () =>
  holdInputOfSession([...openScreens].map(({ route, input }) => [route, input.collect()] as const))
