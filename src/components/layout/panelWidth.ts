import { reactive } from 'vue'
import { store } from '@/store'

type PanelName = keyof typeof store.state.settings.panelWidths

/** The width of a side panel in pixels, which survives a restart. A PanelEdge changes it. */
export function usePanelWidth(name: PanelName, { min, max, usual }: { min: number; max: number; usual: number }) {
  const panel = reactive({
    min,
    max,
    width: store.state.settings.panelWidths[name] || usual,
    resize(width: number) {
      panel.width = Math.round(Math.min(Math.max(width, min), max))
    },
    save() {
      const value = { ...store.state.settings.panelWidths, [name]: panel.width }
      void store.dispatch('settings/changeSetting', { key: 'panelWidths', value })
    },
  })
  return panel
}
export type PanelWidth = ReturnType<typeof usePanelWidth>
