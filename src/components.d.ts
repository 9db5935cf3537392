import type * as ElementPlus from 'element-plus'
import type CaptionBar from './components/CaptionBar.vue'
import type FileInput from './components/FileInput.vue'
import type FileSelect from './components/FileSelect.vue'
import type NumberInput from './components/NumberInput.vue'
import type ScrollbarDrawer from './components/ScrollbarDrawer.vue'
import type SvgIcon from './components/SvgIcon.vue'
import type Tip from './components/Tip.vue'

type Exports = typeof ElementPlus
type Components = { [K in keyof Exports as K extends `El${string}` ? K : never]: Exports[K] }
/** A table's column hands its rows on as they came, so a screen can name their type in the slot. */
type TableColumn = new () => {
  $props: InstanceType<Exports['ElTableColumn']>['$props']
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- the row's type is the screen's to name
  $slots: { default?(scope: { row: any; $index: number }): unknown; header?(scope: { $index: number }): unknown }
}

declare module 'vue' {
  interface GlobalComponents extends Omit<Components, 'ElTableColumn'> {
    ElTableColumn: TableColumn
    CaptionBar: typeof CaptionBar
    FileInput: typeof FileInput
    FileSelect: typeof FileSelect
    NumberInput: typeof NumberInput
    ScrollbarDrawer: typeof ScrollbarDrawer
    SvgIcon: typeof SvgIcon
    Tip: typeof Tip
  }
  interface GlobalDirectives { vLoading: Exports['ElLoadingDirective'] }
}
