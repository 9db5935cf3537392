import { defineAsyncComponent, type Component } from 'vue'
import GoodsGroup from '../dataWidgets/GoodsGroup.vue'
import Grid from '../dataWidgets/Grid.vue'
import MerchantGroup from '../dataWidgets/MerchantGroup.vue'
import Banner from '../shared/Banner.vue'
import Single from '../shared/Single.vue'
import AlertTips from './AlertTips.vue'
import BBtn from './BBtn.vue'
import Card from './Card.vue'
import DiyCellPanel from './DiyCellPanel.vue'
import DiyInfoPanel from './DiyInfoPanel.vue'
import DiySearchPanel from './DiySearchPanel.vue'
import DiySignPanel from './DiySignPanel.vue'
import DiyVipPanel from './DiyVipPanel.vue'
import Gap from './Gap.vue'
import NoticeBar from './NoticeBar.vue'
import Parse from './Parse.vue'
import Tags from './Tags.vue'
import TitleBar from './TitleBar.vue'

/** The editor of a widget's `data`, by its key. */
export const widgetEditors: Record<string, Component | undefined> = {
  gap: Gap,
  bBtn: BBtn,
  grid: Grid,
  titleBar: TitleBar,
  banner: Banner,
  single: Single,
  tags: Tags,
  parse: Parse,
  card: Card,
  noticeBar: NoticeBar,
  alertTips: AlertTips,
  merchantGroup: MerchantGroup,
  goodsGroup: GoodsGroup,
  advertise: defineAsyncComponent(() => import('@/screens/settings/advertise/Advertise.vue')),
  search: DiySearchPanel,
  cell: DiyCellPanel,
  vip: DiyVipPanel,
  sign: DiySignPanel,
  info: DiyInfoPanel,
}
