import type * as ElementPlus from 'element-plus'
import type AreaScope from './components/AreaScope.vue'
import type CaptionBar from './components/CaptionBar.vue'
import type CardChart from './components/charts/CardChart.vue'
import type LineChart from './components/charts/LineChart.vue'
import type PieChart from './components/charts/PieChart.vue'
import type TransferStat from './components/charts/TransferStat.vue'
import type ArticleInput from './components/documents/ArticleInput.vue'
import type ArticleSelect from './components/documents/ArticleSelect.vue'
import type RichTextEditor from './components/editor/RichTextEditor.vue'
import type FileInput from './components/FileInput.vue'
import type FileSelect from './components/FileSelect.vue'
import type ImageList from './components/ImageList.vue'
import type NumberInput from './components/NumberInput.vue'
import type AgentSelect from './components/pickers/AgentSelect.vue'
import type AreaSelect from './components/pickers/AreaSelect.vue'
import type BDSelect from './components/pickers/BDSelect.vue'
import type ChainMerchantSelect from './components/pickers/ChainMerchantSelect.vue'
import type DataSelector from './components/pickers/DataSelector.vue'
import type DelivererSelect from './components/pickers/DelivererSelect.vue'
import type MerchantSelect from './components/pickers/MerchantSelect.vue'
import type SelectChatGroup from './components/pickers/SelectChatGroup.vue'
import type SelectFloor from './components/pickers/SelectFloor.vue'
import type SelectGoodsList from './components/pickers/SelectGoodsList.vue'
import type SelectMember from './components/pickers/SelectMember.vue'
import type SelectMerchantTag from './components/pickers/SelectMerchantTag.vue'
import type SelectPage from './components/pickers/SelectPage.vue'
import type StoreySelect from './components/pickers/StoreySelect.vue'
import type ThumbTitleCell from './components/pickers/ThumbTitleCell.vue'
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
    AreaScope: typeof AreaScope
    CaptionBar: typeof CaptionBar
    FileInput: typeof FileInput
    FileSelect: typeof FileSelect
    ImageList: typeof ImageList
    NumberInput: typeof NumberInput
    ScrollbarDrawer: typeof ScrollbarDrawer
    SvgIcon: typeof SvgIcon
    Tip: typeof Tip

    AgentSelect: typeof AgentSelect
    AreaSelect: typeof AreaSelect
    BDSelect: typeof BDSelect
    ChainMerchantSelect: typeof ChainMerchantSelect
    DataSelector: typeof DataSelector
    DelivererSelect: typeof DelivererSelect
    MerchantSelect: typeof MerchantSelect
    SelectChatGroup: typeof SelectChatGroup
    SelectFloor: typeof SelectFloor
    SelectGoodsList: typeof SelectGoodsList
    SelectMember: typeof SelectMember
    SelectMerchantTag: typeof SelectMerchantTag
    SelectPage: typeof SelectPage
    StoreySelect: typeof StoreySelect
    ThumbTitleCell: typeof ThumbTitleCell
    ArticleInput: typeof ArticleInput
    ArticleSelect: typeof ArticleSelect
    CardChart: typeof CardChart
    LineChart: typeof LineChart
    PieChart: typeof PieChart
    RichTextEditor: typeof RichTextEditor
    TransferStat: typeof TransferStat

    SelectMerchant: typeof MerchantSelect
    SelectGoods: typeof SelectGoodsList
  }
  interface GlobalDirectives {
    vLoading: Exports['ElLoadingDirective']
  }
}
