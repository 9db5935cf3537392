import type { Component } from 'vue'
import { byName, constantScreens, type Screens } from './screens'

export { asyncRoutes } from './routes'

/** Every screen and frame. */
export const screens: Screens = new Map([
  ...byName(import.meta.glob<{ default: Component }>('/src/screens/**/*.vue')),
  ...constantScreens,
])
