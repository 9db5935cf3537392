/*
 * Reads a stored scene into a complete design and derives what is saved with it. Reading parses
 * the page against the scene's defaults, which are the page designer's without the settings a
 * scene lacks, and then fills gaps inside the modes, widgets and controls. For saving, the service
 * determines the page type, and the source determines whether the area is kept.
 */
import type { DiyPage } from '@/api/DiyApi'
import { randomId } from '@/core/tools'
import { defaultLayout, parseDesign } from '../page/pageRecord'
import { isRecord, type DiyRecord, type DiyWidget, type PageDesign } from '../shared/diyPage'
import type { SceneControl } from './logicRules'

export interface SceneCrowd {
  level_ids?: number[]
  group_ids?: number[]
}

export interface SceneLayout extends DiyRecord {
  /** Null for everybody. */
  crowd: SceneCrowd | null
  controls: SceneControl[]
  server_type: number
  /** The price formula. */
  computed?: string
  area?: { id?: number; title?: string; thumb?: string }
}

export const scenePreviewRoute = '/pages/scene/index?edit=true'
const promotionService = 105
const promotionPageType = 8
export const serviceKinds = [
  [1, '配送服务'],
  [2, '到店自取'],
  [3, '店内服务'],
  [promotionService, 'CPS推广'],
] as const

/** The page designer's settings that a scene doesn't have; `model` is the floating button's. */
export const pageOnlySettings = [
  'banLocation',
  'pageGray',
  'model',
  'tabs',
  'tabsData',
  'rightText',
  'addressFixed',
  'addressText',
  'merchant',
  'merchantList',
  'merchantStyles',
  'keywords',
  'tabbar',
  'tabbarData',
]
/**
 * Looks at top-level names only, so the floating button's record needs a call of its own.
 */
const withoutPageSettings = (record: DiyRecord) =>
  Object.fromEntries(Object.entries(record).filter(([name]) => !pageOnlySettings.includes(name)))

/**
 * No mode may default to 0, since `initPage` takes 0 for a missing value.
 */
const defaultModes = {
  scene_fee_mode: 1,
  before_score_mode: 2,
  after_score_mode: 2,
  before_balance_mode: 2,
  after_balance_mode: 2,
}

/**
 * The order matters: the cleaned `suspenData` and the scene's own values must follow the page's
 * defaults to replace them.
 */
export function defaultSceneLayout(): SceneLayout {
  const page = defaultLayout()
  const suspenData = withoutPageSettings(page.suspenData as DiyRecord)
  return { ...withoutPageSettings(page), suspenData, crowd: null, controls: [], server_type: 1, ...defaultModes }
}

export const newGuid = () => randomId(6)
/**
 * The copy is shallow: its data and styles are still the original's objects.
 */
export const withNewGuid = (widget: DiyWidget): DiyWidget => ({ ...widget, guid: newGuid() })

/**
 * Null or anything else that is no list becomes an empty list, and entries that aren't records are
 * dropped.
 */
const recordsIn = (list: unknown) => (Array.isArray(list) ? list.filter(isRecord) : [])

/** Fills in what an older scene, or a template, lacks. */
export function initPage({ data, layout }: PageDesign): PageDesign {
  // With `||`, a stored 0 is replaced like a missing mode: `scene_fee_mode: 0` becomes 1.
  const modes = Object.entries(defaultModes).map(([name, usual]) => [name, layout[name] || usual])
  return {
    data: data.map((widget) => ({ ...widget, guid: widget.guid || newGuid(), data: widget.data ?? {} })),
    layout: {
      ...layout,
      ...Object.fromEntries(modes),
      suspenData: { channel: [], time: [0, 24], ...(layout.suspenData as DiyRecord) },
      controls: recordsIn(layout.controls).map((control) => ({
        ...control,
        rules: recordsIn(control.rules),
        actions: recordsIn(control.actions).map((action) => ({ address: {}, ...action })),
      })),
    },
  }
}

/**
 * Passes on the empty result when the page can't be parsed, so callers must check before using it.
 */
export function readScene(page: Pick<DiyPage, 'component' | 'layout'>) {
  const design = parseDesign(page, defaultSceneLayout())
  return design && initPage(design)
}

/**
 * The comparison is strict: only the number 105 gives page type 8.
 */
export const pageTypeOf = (layout: DiyRecord) => (layout.server_type === promotionService ? promotionPageType : 0)

/** An agent's scene belongs to the agent's own area, whichever its settings name. */
export const layoutToSave = (layout: DiyRecord, source: string) =>
  source === 'AGENT' && layout.area ? { ...layout, area: {} } : layout
