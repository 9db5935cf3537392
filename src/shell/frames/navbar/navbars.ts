import type { Source } from '@/core/routeTypes'

/** The differences between the frames' navbars. */
export interface NavbarTools {
  /** When the sidebar toggle shows. On narrow windows it always does. */
  toggle?: 'always' | 'subBar' | 'mobile'
  /** Leaves a screen that fills its window. */
  close?: boolean
  /** One step back, without keeping the screen. */
  back?: boolean
  breadcrumb?: boolean
  bell?: boolean
  install?: boolean
  /** The local devices, and the chosen shop or area. */
  workplace?: boolean
  /** Returns to the platform's own screens. */
  home?: boolean
  /** Refreshing closes the screen's tab instead of only forgetting its state. */
  refreshDropsTab?: boolean
  avatarSize: number
  /** Who sees these entries of the account menu; nobody when missing. */
  operationLog: readonly Source[]
  auditLog?: boolean
  feedback?: boolean
}

const everybody = ['SYS', 'AGENT', 'MERCHANT'] as const

export const Navbar: NavbarTools = {
  toggle: 'always',
  breadcrumb: true,
  bell: true,
  install: true,
  avatarSize: 200,
  operationLog: ['SYS'],
  auditLog: true,
  feedback: true,
}
export const WindowNavbar: NavbarTools = {
  close: true,
  breadcrumb: true,
  refreshDropsTab: true,
  avatarSize: 200,
  operationLog: everybody,
  feedback: true,
}
export const ModuleNavbar: NavbarTools = {
  toggle: 'subBar',
  breadcrumb: true,
  bell: true,
  install: true,
  workplace: true,
  home: true,
  avatarSize: 240,
  operationLog: everybody,
  feedback: true,
}
export const StoreNavbar: NavbarTools = {
  back: true,
  toggle: 'mobile',
  install: true,
  workplace: true,
  home: true,
  avatarSize: 240,
  operationLog: everybody,
}
