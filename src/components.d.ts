import type * as ElementPlus from 'element-plus'
import type * as autoImported from './components/autoImported'

type OwnComponents = typeof autoImported
type Exports = typeof ElementPlus
type Components = { [K in keyof Exports as K extends `El${string}` ? K : never]: Exports[K] }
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
