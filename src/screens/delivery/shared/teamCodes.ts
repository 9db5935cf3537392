import type { CodeEntry, CodeTable } from '@/core/codeTable'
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

export const platformTeam = 1
export const shansongTeam = 5

export const DeliveryTeamType: CodeTable<TeamType> = {
  1: { title: '平台团队' },
  2: carrier('顺丰同城', 'sf.jpg', 'sf_values', '#000', '#000'),
  3: carrier('MK团队', 'make.png', 'make_values', '#ca231d', '#c0261e'),
  4: carrier('蜂鸟', 'fengniao.jpg', 'ele_values', '#0089d1', '#24a5f5'),
  5: carrier('闪送', 'shansong.png', 'shansong_values', '#009bff', '#2440b3'),
  6: carrier('UU跑腿', 'UU.png', 'uu_values', '#ff6901', '#f46a00'),
  7: carrier('达达快送', 'dada.webp', 'dada_values', '#0078ef', '#3078f1'),
  8: carrier('美团', 'mt.jpg', 'mt_values', '#edb11b', '#fead00'),
  9: carrier('KOVRA团队', 'kovra.png', 'zozadize_values', '#3f8ac8', '#3f8ac8'),
  10: carrier('Sorvina(聚)', 'qx.png', 'qx_values', '#f08200', '#ee7a02'),
  11: carrier('裹小递', 'gxd.webp', 'gxd_values', '#ade334', '#b8e156'),
  12: carrier('快服务', 'kfw.jpg', 'kfw_values', '#30b461', '#30b461'),
  13: carrier('曹操跑腿', 'caocao.jpg', 'cc_values', '#e30606', '#fe7804'),
}
export const listedTeamTypes = [1, 3, 2, 5, 4, 8, 7, 6, 10, 11, 12, 13, 9]
/** Teams of kind 9 stay editable, but no new ones are made. */
export const offeredTeamTypes = [1, 10, 3, 2, 5, 4, 8, 7, 6, 11, 12, 13]

export const isOutsideCarrier = (teamType: number | null | undefined) => (teamType ?? 0) > platformTeam

export const DeliveryFeeType: CodeTable = {
  0: { title: '团队设置' },
  1: { title: '固定金额' },
  2: { title: '按距离计算' },
  4: { title: '按订单配送费计算' },
  5: { title: '按订单金额计算' },
  6: { title: '按区域计算' },
  7: { title: '按实付百分比' },
  9: { title: '按第三方计算' },
}
export const feeByDistance = 2
export const feeByZone = 6
export const largestFee = 99999999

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
