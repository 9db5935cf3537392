import { computed, onBeforeUnmount, onMounted, shallowRef, useTemplateRef, watch } from 'vue'
import { AriaComponent } from 'echarts/components'
import { init, registerTheme, use, type EChartsCoreOption, type EChartsType } from 'echarts/core'
import { CanvasRenderer } from 'echarts/renderers'
import { debounce } from '@/core/tools'
import { store } from '@/store'
import { chartTheme } from './theme'

// Only the common parts: each chart registers its own, to keep small charts' bundles small.
use([AriaComponent, CanvasRenderer])
const themes = { light: 'zozadize', dark: 'zozadize-dark' }
registerTheme(themes.light, chartTheme(false))
registerTheme(themes.dark, chartTheme(true))

const resizeDelay = 100
const prefersReducedMotion = matchMedia('(prefers-reduced-motion: reduce)').matches
export const entranceAnimation = {
  animationEasing: 'cubicInOut',
  animationDuration: prefersReducedMotion ? 0 : 2000,
} as const

/**
 * Draws a chart in the template ref "box" once that has a size. Redraws on data or theme changes, and resizes with it.
 */
export function useChart(option: () => EChartsCoreOption, { themed = true } = {}) {
  const box = useTemplateRef<HTMLElement>('box')
  const chart = shallowRef<EChartsType>()
  const theme = computed(() => (themed ? themes[store.state.settings.theme] : undefined))
  const hasSize = () => !!box.value?.clientWidth && !!box.value.clientHeight

  function initChart() {
    if (!hasSize()) return
    chart.value ??= init(box.value, theme.value)
    chart.value.setOption({ aria: { enabled: true }, ...option() }, { notMerge: true })
  }
  const resize = debounce(() => {
    if (hasSize()) chart.value?.resize()
  }, resizeDelay)
  const observer = new ResizeObserver(() => (chart.value ? resize() : initChart()))

  onMounted(() => observer.observe(box.value!))
  onBeforeUnmount(() => {
    observer.disconnect()
    chart.value?.dispose()
    chart.value = undefined
  })
  watch(option, initChart, { flush: 'post' })
  watch(theme, (name) => {
    if (name) chart.value?.setTheme(name)
  })

  return { chart, initChart }
}

/** A top-to-bottom gradient; offsets go from 0 to 1. */
export const verticalGradient = (...colours: [offset: number, colour: string][]) => ({
  type: 'linear' as const,
  x: 0,
  y: 0,
  x2: 0,
  y2: 1,
  colorStops: colours.map(([offset, color]) => ({ offset, color })),
})

export interface NamedItem {
  name?: string
  title?: string
  value?: number | string
}

/** The legend's entries: the given names, or else those of the items that have no `value`. */
export function legendNames(given?: string[] | null, items?: NamedItem[] | null): string[] {
  return given?.length
    ? [...given]
    : (items ?? []).flatMap((item) => (item.value === undefined ? [item.title || item.name || []].flat() : []))
}
