/** Fields of the link itself (`of: 'link'`) or parameters of its page. */
export interface LinkField {
  key: string
  label: string
  of?: 'link'
  as?: 'number' | 'switch'
  hint?: string
}

const telephone: LinkField = { key: 'tel', label: '客服电话', of: 'link' }
const appId = (label: string): LinkField[] => [
  { key: 'app_id', label, of: 'link' },
  { key: 'gid', label: '原始ID', of: 'link' },
]

/** What is typed for a kind of link, besides its name. */
export const linkFields: Record<string, LinkField[]> = {
  custom: [{ key: 'gid', label: '企业ID', of: 'link' }, telephone],
  kf: [telephone],
  wifi: [
    { key: 'bssid', label: 'WIFI名称', of: 'link' },
    { key: 'pwd', label: 'WIFI密码', of: 'link' },
  ],
  app: appId('应用ID'),
  mpwx: appId('小程序AppID'),
  links: [{ key: 'inside', label: '在应用内打开', of: 'link', as: 'switch' }],
  chat: [
    { key: 'wx', label: '微信入群链接', of: 'link' },
    { key: 'ali', label: '支付宝入群链接', of: 'link' },
    { key: 'poster', label: '海报ID', of: 'link', as: 'number' },
  ],
  flyer: [{ key: 'group_id', label: '宣传册ID', as: 'number' }],
  search: [{ key: 'keyword', label: '搜索关键词' }],
  redCombo: [{ key: 'id', label: '券包ID', as: 'number' }],
}

/** Kinds whose address is typed, and what it is called there. */
export const typedPaths: Record<string, { label: string; hint?: string }> = {
  custom: { label: '客服链接', hint: 'https://' },
  tel: { label: '电话号码' },
  copy: { label: '要复制的内容' },
  poly: { label: '页面路径', hint: '如 pages/scene/fpay' },
  app: { label: '打开地址', hint: '应用的Scheme或下载地址' },
  mpwx: { label: '小程序页面', hint: '如 pages/index/index' },
  open: { label: '接口名称' },
  links: { label: '网址', hint: 'https://' },
}

export const kindHints: Record<string, string> = {
  merchant: '您当前选择的是商户首页，若商户没有设置DIY首页请选择商户点单~',
  settle: '此页面暂时只支持H5，若需要小程序等其他端，可以选择复制URL，选择外部链接内嵌处理~',
}

/** An activity that the link leads to: where its number goes, and how it is picked. */
interface LinkedActivity {
  key: string
  label: string
  /** The kind that the activity picker lists. Lucky draws have a picker of their own. */
  activityType?: number
}
export const linkedActivities: Record<string, LinkedActivity> = {
  share: { key: 'red_id', label: '红包活动', activityType: 7 },
  pointCard: { key: 'id', label: '集点卡活动', activityType: 17 },
  lucky: { key: 'lucky_id', label: '抽奖活动' },
}

/** How a shop's menu takes orders. */
export const orderModes = [
  { id: 0, title: '默认下单' },
  { id: -9, title: '外卖下单' },
  { id: -1, title: '自取下单' },
  { id: -4, title: '店内下单', mod: 'store' },
]
