import {
  computed,
  inject,
  onMounted,
  onUnmounted,
  provide,
  reactive,
  ref,
  shallowReactive,
  watch,
  type InjectionKey,
  type Ref,
} from 'vue'
import { deviceMobile } from '@/store/globalState'

export interface FittingColumn {
  title: string
  width: number
  /** The person may hide it in any window, not only where it doesn't fit. */
  isOptional?: boolean
  /** An amount or a state tells what to do with a row: it never steps back. With `false` even a leading column may. */
  isKept?: boolean
  isFixed: boolean
}
export interface FittingColumns {
  join: (column: FittingColumn) => () => void
  isShown: (column: FittingColumn) => boolean
  /** How much wider (px) it is drawn than it asks for. */
  slackOf: (column: FittingColumn) => number
}
export const fittingColumnsKey: InjectionKey<FittingColumns | undefined> = Symbol('columns of the list')

const keepColumnsKey: InjectionKey<() => () => void> = Symbol('keeps the columns of the list')

/** While a row is edited, no column leaves a list that becomes narrower: its input would go, and still be saved. */
export function useKeptColumns(isRowOpen: () => boolean) {
  const keep = inject(keepColumnsKey, undefined)
  if (keep) watch(isRowOpen, (isOpen, _, onCleanup) => isOpen && onCleanup(keep()), { immediate: true })
}

/** Who or what a row is stands in the first two columns. */
const leadingColumns = 2

/** With more columns than this it is a sheet that one scrolls through: all of them stay. */
const columnsOfSheet = 20

/** The width (px) that the last list had: the next one begins with it, so that it needn't be built twice. */
let lastWidth: number | undefined
const screenPadding = 16
/** Before the first list, that of the screen which leaves for it. It is pinned to its width, so nothing is laid out for this. */
function expectedWidth() {
  const screen = document.querySelector<HTMLElement>('.screen')
  return lastWidth ?? (screen ? (parseFloat(screen.style.width) || screen.clientWidth) - 2 * screenPadding : Infinity)
}

/** The columns that may leave a narrow list by themselves. */
function columnsThatMayLeave(columns: FittingColumn[]) {
  const leading = columns.filter(({ title, isKept }) => title && isKept !== false).slice(0, leadingColumns)
  return columns.filter((column) => !column.isKept && !leading.includes(column))
}

/** The columns that the chooser offers. */
export function optionalColumns(columns: FittingColumn[]) {
  const mayLeave = columnsThatMayLeave(columns)
  return columns.filter((column) => column.isOptional || mayLeave.includes(column))
}

const widthOf = (columns: FittingColumn[]) => columns.reduce((sum, { width }) => sum + width, 0)

/** The columns that leave, the last ones first, until the others fit. What the person chose to see or not to see holds. */
export function columnsThatLeave(columns: FittingColumn[], width: number, chosen: Record<string, boolean> = {}) {
  const gone = optionalColumns(columns).filter(({ title }) => chosen[title] === false)
  const isSheet = columns.length > columnsOfSheet
  const mayLeave = isSheet ? [] : columnsThatMayLeave(columns).filter(({ title }) => chosen[title] === undefined)
  while (mayLeave.length && widthOf(columns) - widthOf(gone) > width) gone.push(mayLeave.pop()!)
  return gone
}

/** A list that still has to scroll begins with whole columns: they share the width in which the next one would be cut. */
export function slackOfFirstColumns(columns: FittingColumn[], width: number) {
  const [fixed, others] = [columns.filter(({ isFixed }) => isFixed), columns.filter(({ isFixed }) => !isFixed)]
  const visible = width - widthOf(fixed)
  const firstCut = others.findIndex((_, place) => widthOf(others.slice(0, place + 1)) > visible)
  const whole = fixed.length && firstCut > 0 ? others.slice(0, firstCut) : []
  const left = visible - widthOf(whole)
  const each = Math.floor(left / whole.length)
  return new Map(whole.map((column, place) => [column, place ? each : left - each * (whole.length - 1)]))
}

/** A column that doesn't fit leaves whole instead of being cut by the fixed one. */
export function useFittingColumns(table: Ref<HTMLElement | null>) {
  const columns = shallowReactive<FittingColumn[]>([])
  const width = ref(expectedWidth())
  const chosen = ref<Record<string, boolean>>({})
  const gone = computed(() => columnsThatLeave(columns, deviceMobile.value ? Infinity : width.value, chosen.value))
  const slack = computed(() =>
    slackOfFirstColumns(
      columns.filter((column) => !gone.value.includes(column)),
      width.value,
    ),
  )
  const optional = computed(() => optionalColumns(columns).map(({ title }) => ({ key: title, title })))
  const shown = computed({
    get: () =>
      optional.value.map(({ title }) => title).filter((title) => !gone.value.some((one) => one.title === title)),
    set: (titles) => {
      const changed = optional.value.filter(({ title }) => titles.includes(title) !== shown.value.includes(title))
      chosen.value = {
        ...chosen.value,
        ...Object.fromEntries(changed.map(({ title }) => [title, titles.includes(title)])),
      }
    },
  })

  let openRows = 0
  let room = width.value
  function follow() {
    width.value = openRows ? Math.max(width.value, room) : room
  }
  provide(keepColumnsKey, () => {
    openRows++
    return () => {
      openRows--
      follow()
    }
  })
  const observer = new ResizeObserver(([entry]) => {
    // A hidden list has no width.
    if (!entry?.contentRect.width) return
    room = lastWidth = entry.contentRect.width
    follow()
  })
  onMounted(() => table.value && observer.observe(table.value))
  onUnmounted(() => observer.disconnect())

  const list: FittingColumns = {
    join(column) {
      columns.push(column)
      return () => void columns.splice(columns.indexOf(column), 1)
    },
    isShown: (column) => !gone.value.includes(column),
    slackOf: (column) => slack.value.get(column) ?? 0,
  }
  const isNamed = computed(() => columns.some(({ isOptional }) => isOptional))
  /** There is something to choose where the list names optional columns, or once one had to leave. */
  const isOffered = computed(() => isNamed.value || !!gone.value.length || Object.keys(chosen.value).length > 0)
  return reactive({ list, gone, optional, shown, isNamed, isOffered })
}
