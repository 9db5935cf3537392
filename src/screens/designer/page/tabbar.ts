/*
 * Supplies a new tab bar's tabs and look; one name gives both icons and the link, so `order` leads
 * to `pages/index/order`.
 */
import type { TabbarConfig } from '@/api/DiyApi'

export const defaultTabs = [
  ['首页', 'index'],
  ['订单', 'order'],
  ['我的', 'mine'],
].map(([text, name]) => ({
  text: text!,
  iconPath: `/static/tabbar/${name}.png`,
  selectedIconPath: `/static/tabbar/${name}-sel.png`,
  url: `pages/index/${name}`,
}))

export const tabbarLook = {
  height: 50,
  iconSize: 24,
  color: '#7d7b7c',
  activeColor: '#000000',
  borderStyle: 'black',
  bgColor: '#fff',
} satisfies Partial<TabbarConfig>

export const tabIconTip = '大小限制为40kb 建议尺寸81*81px'
