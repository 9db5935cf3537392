import type { Component } from 'vue'
import { availableRoutes } from '@/core/routeTree'
import * as tables from './routes'
import { byName, constantScreens, type Screens } from './screens'

/** Every screen and frame. */
export const screens: Screens = new Map([
  ...byName(import.meta.glob<{ default: Component }>('/src/screens/**/*.vue')),
  ...constantScreens,
])

/** The route tables without the rows whose screen doesn't exist. */
export const asyncRoutes = availableRoutes(tables.asyncRoutes, new Set(screens.keys()))
