import type { DeliveryTeam } from '@/api/DeliveryApi'
import { DeliveryFeeType, DeliveryTeamType } from '@/api/codes/delivery'
import { Flag } from '@/api/codes/flag'
import type { CodeEntry, CodeTable } from '@/core/codeTable'
import type { MergeRules } from '@/core/merge'
import { store } from '@/store'
import { checkSource } from '@/store/access'
import type { CarrierBlock } from './carriers/credentials'

export interface TeamType extends CodeEntry {
  logo?: string
  /** Where a team of this kind keeps its credentials. */
  block?: CarrierBlock
  /** The badge's background in the takeout module's list, and in that of the aggregated delivery. */
  background?: string
  svBackground?: string
}

const carrier = (title: string, logo: string, block: CarrierBlock, background: string, svBackground: string) => ({
  title,
  logo: `assets/other/${logo}`,
  block,
  color: '#fff',
  background,
  svBackground,
})

export const deliveryTeamTypes: CodeTable<TeamType> = {
  [DeliveryTeamType.platform]: { title: '平台团队' },
  [DeliveryTeamType.shunfeng]: carrier('顺丰同城', 'sf.jpg', 'sf_values', '#000', '#000'),
  [DeliveryTeamType.make]: carrier('MK团队', 'make.png', 'make_values', '#ca231d', '#c0261e'),
  [DeliveryTeamType.fengniao]: carrier('蜂鸟', 'fengniao.jpg', 'ele_values', '#0089d1', '#24a5f5'),
  [DeliveryTeamType.shansong]: carrier('闪送', 'shansong.png', 'shansong_values', '#009bff', '#2440b3'),
  [DeliveryTeamType.uu]: carrier('UU跑腿', 'UU.png', 'uu_values', '#ff6901', '#f46a00'),
  [DeliveryTeamType.dada]: carrier('达达快送', 'dada.webp', 'dada_values', '#0078ef', '#3078f1'),
  [DeliveryTeamType.meituan]: carrier('美团', 'mt.jpg', 'mt_values', '#edb11b', '#fead00'),
  [DeliveryTeamType.kovra]: carrier('KOVRA团队', 'kovra.png', 'zozadize_values', '#3f8ac8', '#3f8ac8'),
  [DeliveryTeamType.sorvina]: carrier('Sorvina(聚)', 'qx.png', 'qx_values', '#f08200', '#ee7a02'),
  [DeliveryTeamType.guoxiaodi]: carrier('裹小递', 'gxd.webp', 'gxd_values', '#ade334', '#b8e156'),
  [DeliveryTeamType.kuaifuwu]: carrier('快服务', 'kfw.jpg', 'kfw_values', '#30b461', '#30b461'),
  [DeliveryTeamType.caocao]: carrier('曹操跑腿', 'caocao.jpg', 'cc_values', '#e30606', '#fe7804'),
}
export const listedTeamTypes = [
  DeliveryTeamType.platform,
  DeliveryTeamType.make,
  DeliveryTeamType.shunfeng,
  DeliveryTeamType.shansong,
  DeliveryTeamType.fengniao,
  DeliveryTeamType.meituan,
  DeliveryTeamType.dada,
  DeliveryTeamType.uu,
  DeliveryTeamType.sorvina,
  DeliveryTeamType.guoxiaodi,
  DeliveryTeamType.kuaifuwu,
  DeliveryTeamType.caocao,
  DeliveryTeamType.kovra,
]
/** Teams of KOVRA stay editable, but no new ones are made. */
export const offeredTeamTypes = [
  DeliveryTeamType.platform,
  DeliveryTeamType.sorvina,
  DeliveryTeamType.make,
  DeliveryTeamType.shunfeng,
  DeliveryTeamType.shansong,
  DeliveryTeamType.fengniao,
  DeliveryTeamType.meituan,
  DeliveryTeamType.dada,
  DeliveryTeamType.uu,
  DeliveryTeamType.guoxiaodi,
  DeliveryTeamType.kuaifuwu,
  DeliveryTeamType.caocao,
]

/** The area's id may come only with its record. */
export const areaIdOf = ({ area_id, area }: Partial<DeliveryTeam>) => area_id || area?.id || 0

/** An agent uses the platform's teams, but doesn't change them. */
export const isOnlyUsed = (team: Partial<DeliveryTeam>) =>
  checkSource(['AGENT']) && !!team.id && (!areaIdOf(team) || team.is_open === Flag.on)

/** An agent's new team is his area's, or he couldn't change it any more. */
export const areaOfNewTeam = () => (checkSource(['AGENT']) ? store.state.agent.areaId : 0)

/** An app numbers its carrier (`team_type`) as the teams do, but without Sorvina. */
export const teamTypeOfApp = (carrier = 0) =>
  carrier < DeliveryTeamType.sorvina ? carrier || DeliveryTeamType.platform : carrier + 1

export const isOutsideCarrier = (teamType: number | null | undefined) => (teamType ?? 0) > DeliveryTeamType.platform

export const deliveryFeeTypes: CodeTable = {
  [DeliveryFeeType.asTeam]: { title: '团队设置' },
  [DeliveryFeeType.fixed]: { title: '固定金额' },
  [DeliveryFeeType.byDistance]: { title: '按距离计算' },
  [DeliveryFeeType.deliveryShare]: { title: '按订单配送费计算' },
  [DeliveryFeeType.orderShare]: { title: '按订单金额计算' },
  [DeliveryFeeType.byZone]: { title: '按区域计算' },
  [DeliveryFeeType.paidShare]: { title: '按实付百分比' },
  [DeliveryFeeType.asCarrier]: { title: '按第三方计算' },
}
export const largestFee = 99999999

/** What these figures mean depends on the strategy: a percentage of the carrier's price, or of the order. */
export const strategyFigures: MergeRules = {
  tied: ['type_distance_min', 'type_distance_max', 'type_order_percent'].map((figure) => ['delivery_type', figure]),
}

export const DistanceMethod: CodeTable = {
  1: { title: '直线距离' },
  2: { title: '骑行规划' },
  3: { title: '驾车距离' },
  4: { title: '步行距离' },
}

export const DistanceRounding: CodeTable = {
  1: { title: '实际距离' },
  2: { title: '向上取整' },
  3: { title: '向下取整' },
  4: { title: '四舍五入' },
}
