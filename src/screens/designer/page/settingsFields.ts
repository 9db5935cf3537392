/*
 * Describes the forms for a page's settings as lists of fields. Each field names the setting that
 * it edits, so these names have to match the keys of the page's default layout.
 */
import { customIcon, pictureShapes } from '../shared/commonFields'
import { caption, choice, color, flag, image, lines, slider, slot, text } from '../shared/fields'

export const pageFields = [
  text('页面标题', 'title', { placeholder: '如 平台首页', tip: '也是页面列表中的名称' }),
  lines('页面描述', 'desc'),
  image('分享封面', 'cover'),
  color('背景颜色', 'pageBgColor'),
  image('背景图片', 'pageBgImage'),
  color('文字颜色', 'color'),
  flag('页面置灰', 'pageGray'),
  slot('keywords', '搜索关键词', { tip: '可选择，也可输入后回车添加' }),
  caption('加载骨架'),
  color('骨架颜色', 'skeletonColor'),
  slider('骨架圆角', 'skeletonRadius', [0, 200, 2]),
]

/**
 * The text of the back button is offered only while `isBack` is on.
 */
export const navFields = [
  slot('navBackground', '导航栏背景'),
  color('文字颜色', 'navFontColor'),
  color('图标颜色', 'navColor'),
  image('导航栏图标', 'navIcon', { tip: '建议尺寸100*100px' }),
  flag('显示标题', 'titleShow'),
  flag('标题加粗', 'titleBold'),
  flag('返回按钮', 'isBack'),
  text('返回文字', 'backText', { when: ({ isBack }) => isBack }),
  flag('自定义导航栏', 'diy', { tip: '开启后在导航栏右侧显示搜索框' }),
  text('右侧文字', 'rightText'),
  color('搜索框背景', 'navBgColor'),
  flag('底部边框', 'borderBottom'),
  flag('沉浸式', 'immersive', { tip: '页面从屏幕顶部开始，导航栏在滚动后显示背景' }),
  slider('滚动距离', 'scroll', [0, 2000, 10], { tip: '页面滚动超过此距离后，显示导航栏背景和返回顶部按钮' }),
  { ...caption('定位'), path: 'banLocation' },
  flag('禁用定位', 'banLocation'),
  flag('固定地址栏', 'addressFixed'),
  text('地址栏文字', 'addressText'),
]

/**
 * Both floating buttons store their place under these three names, so one list can serve either.
 */
export const floatingPlace = [
  slider('按钮大小', 'size', [40, 200, 2]),
  slider('距屏幕底部', 'bottom', [0, 1000, 2]),
  slider('距屏幕右侧', 'right', [0, 700, 2]),
]

/**
 * These names are keys within `toBackData`, not of the layout itself.
 */
export const toBackFields = [
  choice('按钮形状', 'mode', pictureShapes),
  ...customIcon('图标类型', 'icon', 'arrow-upward'),
  color('图标颜色', 'color'),
  color('背景颜色', 'bgColor'),
  ...floatingPlace,
]

export const copyrightFields = [lines('版权内容', 'copyrightData')]
