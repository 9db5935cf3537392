import { defineComponent, onScopeDispose, provide, shallowReactive, watchEffect, type Component, type VNode } from 'vue'
import { routeLocationKey, type RouteLocationNormalizedLoaded } from 'vue-router'
import { provideFormHolder } from '@/components/overlays/unsavedInput'
import { dropKeptCopyKey } from '@/core/keptScreen'
import { addOpenScreen } from '../openScreens'

const createHost = (path: string) =>
  defineComponent(
    (props: { screen: VNode; route: RouteLocationNormalizedLoaded }) => {
      // Props change only while the screen is shown, so its `useRoute()` never reports another screen's address.
      const ownRoute = shallowReactive({ ...props.route })
      watchEffect(() => Object.assign(ownRoute, props.route))
      provide(routeLocationKey, ownRoute)

      const screen = addOpenScreen(ownRoute, provideFormHolder())
      provide(dropKeptCopyKey, screen.markSaved)
      onScopeDispose(screen.remove)
      return () => props.screen
    },
    { name: path, props: ['screen', 'route'] },
  )

/**
 * KeepAlive selects by component name, but one component can serve several routes and several ids. So each screen is
 * wrapped in a host that is named after its path (the route with its parameters, without the query).
 */
export function useScreenHosts() {
  const hosts = new Map<string, Component>()
  return function hostOf(path: string) {
    if (!hosts.has(path)) hosts.set(path, createHost(path))
    return hosts.get(path)
  }
}
