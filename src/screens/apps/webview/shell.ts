/*
 * Prepares a web-view mini-program's settings for editing and for its build. tabbarForm completes
 * a stored tab bar for the editor, and shellBuild assembles the request, with credentials that
 * depend on the platform. Both can send tabs through withIconAddresses, which swaps icon keys for
 * addresses; shellBuild does so only for tt on the userWebview channel.
 */
import { Flag } from '@/api/codes/flag'
import type { ShellRecord, WebviewConfig, WebviewTab, WebviewTabbar } from '@/api/records/takeoutSettings'
import { refuseAnswer } from '@/core/request'
import { randomId } from '@/core/tools'
import { loadFileAddresses } from '@/store/fileAddresses'

export type ShellForm = Omit<WebviewConfig, 'item' | 'url'> & {
  url: string
  item: ShellRecord & { tabbar: WebviewTabbar }
}

export const tabPages = {
  'pages/index/index': '首页',
  'pages/merchant/goodsList': '点单',
  'pages/index/order': '我的订单',
  'pages/index/mine': '个人中心',
  'pages/index/diy': '自定义',
  'pages/index/sign': '签到',
  'pages/index/cart': '平台购物车',
  'pages/merchant/search': '搜索',
  'pages/merchant/activityList': '天天特价活动页',
}

/** The kinds of file that can be handed to the mini-program, each with an example of a service for it. */
export const fileKinds = [
  { id: 'image', title: '图片', example: '如：蛋糕定制、快递代取等众多服务' },
  { id: 'movie', title: '影片', example: '' },
  { id: 'application', title: '文档', example: '如：找人帮打印/送给我的客户' },
  { id: 'video', title: '视频', example: '如：找维修、家政上门服务' },
  { id: 'audio', title: '音频', example: '如：找律师咨询服务' },
  { id: 'html', title: '网页', example: '如：定制软件等服务' },
  { id: 'plain', title: '文本', example: '如：快递代取等众多服务' },
]

/**
 * One name gives both pictures: goods becomes goods.png and goods-sel.png, so a built-in tab needs
 * the two files.
 */
const builtInTab = (text: string, icon: string, url: string) => ({
  text,
  url,
  iconPath: `/static/tabbar/${icon}.png`,
  selectedIconPath: `/static/tabbar/${icon}-sel.png`,
})
const defaultTabbar = {
  height: 50,
  iconSize: 24,
  fontSize: 10,
  spacing: 3,
  color: '#7d7b7c',
  activeColor: '#000000',
  borderStyle: 'black',
  bgColor: '#fff',
  list: [
    builtInTab('首页', 'index', 'pages/index/index'),
    builtInTab('点单', 'goods', 'pages/merchant/goodsList'),
    builtInTab('订单', 'order', 'pages/index/order'),
    builtInTab('我的', 'mine', 'pages/index/mine'),
  ],
}

const iconSize = 80

export const newGuid = () => randomId(5)
export const isComplete = ({ iconPath, selectedIconPath, url }: WebviewTab) => !!(iconPath && selectedIconPath && url)

/**
 * Works on copies, so the caller's tabs and the defaults above keep their own icon paths. The two
 * goods icon fields are dropped.
 */
async function withIconAddresses(tabs: WebviewTab[]) {
  const addressOf = await loadFileAddresses()
  return tabs.map(({ goodsIconPath: _, selectedGoodsIconPath: __, ...tab }) => ({
    ...tab,
    iconPath: addressOf(tab.iconPath, iconSize),
    selectedIconPath: addressOf(tab.selectedIconPath, iconSize),
  }))
}

export async function tabbarForm(stored?: Partial<WebviewTabbar> | null): Promise<WebviewTabbar> {
  const tabs = await withIconAddresses(stored?.list?.length ? stored.list : defaultTabbar.list)
  // Stored fields replace the defaults one by one, but the list is taken whole: a missing or empty
  // one gives the four built-in tabs. A tab without a guid is named by its place, so the third
  // becomes tab2.
  return { ...defaultTabbar, ...stored, list: tabs.map((tab, at) => ({ ...tab, guid: tab.guid || `tab${at}` })) }
}

async function tabbarForUpload(tabbar: WebviewTabbar) {
  // A single tab without an icon, a selected icon or a page refuses the whole build. Its text
  // isn't checked.
  if (!tabbar.list.every(isComplete)) throw refuseAnswer('请填写完整的Tabbar信息', '失败')
  const tabs = await withIconAddresses(tabbar.list)
  // The guid that tabbarForm adds is taken off again and isn't uploaded.
  return { ...tabbar, list: tabs.map(({ guid: _, ...tab }) => tab) }
}

interface Submission {
  platform: 'wx' | 'tt'
  channel: 'webview' | 'userWebview'
  api: string
  plugins: object
  /** Of Douyin's build tool; it is never stored. */
  password: string
}

export async function shellBuild(
  { url, item, tt_app_id }: ShellForm,
  { platform, channel, api, plugins, password }: Submission,
) {
  // For wx, transaction_id carries the is_sub_app flag as text, and a missing or zero flag is sent
  // as 2. For tt, the password comes from the submission, as the stored item has no place for it.
  const credentials =
    platform === 'wx'
      ? {
          mp_wx_appid: item.app_id,
          wechat_appid: item.is_sub_app === Flag.on ? item.sp_app_id : '',
          transaction_id: String(item.is_sub_app || 2),
          transaction_pwd: item.app_secret,
        }
      : {
          mp_tt_appid: tt_app_id,
          bundle_id: item.tt_tmpl_appid,
          transaction_id: item.tt_transaction_id,
          transaction_pwd: password,
        }
  // The item is spread after the credentials, so a field of the same name in it wins. Its ext and
  // tabbar are settled after that: plugins serve only when ext is null or undefined, and the
  // checked tab bar replaces the raw one.
  return {
    channel,
    api,
    app: url,
    mod: `takeout_mp_${platform}_`,
    ...credentials,
    ...item,
    ext: item.ext ?? plugins,
    ...(platform === 'tt' && channel === 'userWebview' && { tabbar: await tabbarForUpload(item.tabbar) }),
  }
}
