import type { PermissionCode } from './permissionCodes'

const sources = ['SYS', 'AGENT', 'MERCHANT'] as const
export type Source = (typeof sources)[number]
export const isSource = (value: unknown): value is Source => sources.includes(value as Source)

export type ModuleKey = 'sys' | 'takeout' | 'store' | 'agent' | 'scrm' | 'sv' | 'im'

/** What surrounds a screen. */
export type FrameName = 'Layout' | 'WindowLayout' | 'ModuleLayout' | 'StoreLayout' | 'NestedRouteView'

/** Marks a page that the AI assistant may open and work in. It is handed over as it stands. */
export interface RouteAIMeta {
  entity: string
  desc: string
  /** What a user may type that should lead here. */
  intents: string[]
  /** Page actions, each written as entity, ".", action. */
  actions: string[]
}

export interface RouteMeta {
  title?: string
  icon?: string
  /** Any of these permission codes opens the route; "admin" always does. */
  roles?: PermissionCode[]
  /** One of these codes, or such a role, is required, also of "admin". */
  onlyRoles?: PermissionCode[]
  /**
   * Whose accounts may open a top-level record; all, unless it says. Shops hold the platform's permission codes for their
   * own console, so codes can't tell.
   */
  sources?: readonly Source[]
  /** The module whose menu shows a top-level record. On a child nobody reads it. */
  mod?: ModuleKey | 'qx'
  /** One of these modules or apps must be switched on. */
  keys?: string[]
  /** "business" in a shop's console, "diy" or "scene" in a designer; below the application centre, whose page it is. */
  app?: string
  /** Not kept alive when the user leaves it. */
  noCache?: boolean
  /** Its tab is always present and can't be closed. */
  affix?: boolean
  /** Opens without sign-in. */
  white?: boolean
  /** The variant that a screen copies into its list query. */
  types?: number
  /** The path of a help document for each source. */
  help?: Partial<Record<Source, string>>
  /** The menu entry to highlight instead of the route's own. */
  activeMenu?: string
  /** The module frame closes its sidebar and hides its sub bar. */
  subHidden?: boolean
  ai?: RouteAIMeta
}

export interface RouteRecord {
  /** Absolute on a top-level record; a child's joins its parent's unless it begins with "/". */
  path: string
  name?: string
  /** The frame or the screen to show, by the name of its file. */
  frame?: FrameName
  screen?: string
  /** Handed to the screen as its properties: which of its twins this row shows. */
  props?: Record<string, string | number | boolean>
  redirect?: string
  children?: RouteRecord[]
  /** Keeps the record out of the menus, not out of the router. */
  hidden?: boolean | ((viewer: { source: Source }) => boolean)
  /** Shown as a group even when one child is left. */
  alwaysShow?: boolean
  meta?: RouteMeta
}

/** The router's records also name their frame. */
type ConsoleMeta = RouteMeta & { frame?: FrameName }

declare module 'vue-router' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type -- only an interface can be merged
  interface RouteMeta extends ConsoleMeta {}
}
