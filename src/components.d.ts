import type * as ElementPlus from 'element-plus'
import type * as autoImported from './components/autoImported'

type Exports = typeof ElementPlus
type Components = { [K in keyof Exports as K extends `El${string}` ? K : never]: Exports[K] }
/** Those of ours that replace one of Element Plus's take what it takes. */
type OwnComponents = Omit<typeof autoImported, keyof Components>
/** A table's column hands its rows on as they came, so a screen can name their type in the slot. */
type TableColumn = new () => {
  $props: InstanceType<Exports['ElTableColumn']>['$props'] & { stays?: boolean; optional?: boolean | string }
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- the row's type is the screen's to name
  $slots: { default?(scope: { row: any; $index: number }): unknown; header?(scope: { $index: number }): unknown }
}

declare module 'vue' {
  interface GlobalComponents extends Omit<Components, 'ElTableColumn'>, OwnComponents {
    ElTableColumn: TableColumn
  }
  interface GlobalDirectives {
    vLoading: Exports['ElLoadingDirective']
  }
}
