import { computed, onBeforeUnmount, onMounted, shallowRef, useTemplateRef, watch } from 'vue'
import { AriaComponent } from 'echarts/components'
import { init, registerTheme, use, type EChartsCoreOption, type EChartsType } from 'echarts/core'
import { CanvasRenderer } from 'echarts/renderers'
import { debounce } from '@/core/tools'
import { store } from '@/store'
import { chartTheme } from './theme'

// Each chart adds the parts that it draws with, so that a small curve doesn't load them all.
use([AriaComponent, CanvasRenderer])
const themes = { light: 'zozadize', dark: 'zozadize-dark' }
registerTheme(themes.light, chartTheme(false))
registerTheme(themes.dark, chartTheme(true))

const resizePause = 100
const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches
export const entrance = { animationEasing: 'cubicInOut', animationDuration: isStill ? 0 : 2000 } as const

/** A chart in the element that the template calls "box". It is drawn once the box has a size, again when what it shows or the theme changes, and fits itself to the box. */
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
  }, resizePause)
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

/** From top to bottom, in steps between 0 and 1. */
export const fading = (...colours: [offset: number, colour: string][]) => ({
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

/** What the legend lists: the given names, or those of items that are no values themselves. */
export function legendNames(given: string[], items: NamedItem[]): string[] {
  return given.length
    ? [...given]
    : items.flatMap((item) => (item.value === undefined ? [item.title || item.name || []].flat() : []))
}
