/*
 * Holds the catalogue of device models and derives from a model's code what the screens need: its
 * title, its vendor's help and the fields of its form. When the module loads, gather walks the
 * nested catalogue once and fills a map by code, which modelTitle and modelHelp then read. The
 * form rules don't come from the catalogue but from sets and ranges of codes, so a new model must
 * be considered in both places. The last functions shape a device for its form and for sending.
 */
import type { CloudPrinter } from '@/api/MerchantApi'
interface Link {
  link: string
}
/**
 * Text and links in reading order; a link is an object so that it can be told from plain text.
 */
type Help = readonly (string | Link)[]
export interface DeviceModel {
  code: number
  title: string
}
/**
 * Groups may nest, as the cameras do within 智能控制. A group is told from a model by having no code.
 */
export interface DeviceGroup {
  title: string
  help?: Help
  models: readonly (DeviceModel | DeviceGroup)[]
}

/**
 * The name of the vendor's platform goes between two texts as a link; the closing sentence can be
 * replaced where a vendor's credentials are called something else.
 */
const copyFrom = (link: string, what = '复制自己的API ID和密钥。'): Help => ['若需要查打印状态建议到', { link }, what]
const models = (...list: [code: number, title: string][]) => list.map(([code, title]) => ({ code, title }))

/** Every model that the back end can reach, by its vendor, in the order offered. */
export const deviceModels: readonly DeviceGroup[] = [
  {
    title: '飞鹅云',
    models: models([1, '小票58mm'], [6, '小票80mm'], [8, '标签'], [9, '老版API']),
    help: copyFrom(
      '飞鹅开放平台',
      '复制自己的API ID和密钥，飞鹅云只允许三个ID与打印机绑定，若出现用户和打印机不匹配的报错则大概率超过了绑定限制，可使用老版API，老版API不支持标签、80mm打印机。',
    ),
  },
  { title: '芯烨云', models: models([2, '小票58mm'], [7, '小票80mm'], [18, '标签']), help: copyFrom('芯烨开放平台') },
  {
    title: '易联云',
    models: models(
      [3, '小票58mm V2'],
      [99, '小票58mm V2 - TTS'],
      [28, '小票80mm V2'],
      [25, '标签(不推荐)'],
      [4, '老版API V1'],
    ),
    help: [
      '易联云API分为V1版和V2版，且互不兼容，请根据需求填写对应的品牌、API ID/密钥。请注意部分打印机V2接口只支持绑定一个平台，选择使用自有型应用。',
      { link: 'V2开放平台' },
      ' ',
      { link: 'V1后台' },
    ],
  },
  { title: '大趋智能', models: models([22, '小票58mm - TTS'], [19, '小票58mm'], [101, '云音箱']) },
  {
    title: 'KOVRA',
    models: models(
      [97, '云盒 - 小票58mm'],
      [98, '云盒 - 小票80mm'],
      [108, '云盒 - 默认'],
      [109, '云盒 - 键盘'],
      [110, '云盒 - 手持'],
      [112, '云盒 - NFC'],
      [111, '云盒 - 仅音箱'],
    ),
  },
  {
    title: '智能控制',
    models: [
      {
        title: '视频设备',
        models: models([300, '萤石云'], [301, '电信天翼视联'], [302, '联通云智眼'], [303, '移动和目']),
      },
      ...models([200, '联网门锁'], [201, '门禁面板机'], [202, '门禁控制器'], [203, '空开断路器']),
    ],
  },
  { title: '商鹏云', models: models([12, '小票58mm']), help: copyFrom('商鹏云开放平台') },
  { title: '水獭掌柜', models: models([23, '小票58mm'], [24, '标签']) },
  { title: '博实结', models: models([20, '小票58mm'], [102, '云音箱']) },
  {
    title: '汉印云',
    models: models([29, '小票58mm'], [30, '小票80mm'], [31, '标签']),
    help: copyFrom('汉印云开放平台', '复制自己的user_key和user_secret。'),
  },
  { title: '商米', models: models([26, '小票58mm'], [34, '小票80mm']), help: copyFrom('商米合作伙伴平台') },
  { title: '商颂', models: models([32, '小票58mm'], [33, '小票80mm']) },
  {
    title: '佳博云',
    models: models([14, '小票58mm'], [15, '小票80mm']),
    help: copyFrom('佳博开放平台', '复制自己的API 编码和密钥。'),
  },
  { title: '中午云', models: models([10, '小票58mm']), help: copyFrom('中午智能云开放平台') },
  {
    title: '美达罗捷',
    models: models([17, '4G GPRS'], [16, 'WIFI']),
    help: copyFrom('美达罗捷开放平台', '复制自己的开发者手机号和开发者ApiKey填写到API ID和密钥。'),
  },
  { title: '优声云', models: models([13, '小票58mm']), help: copyFrom('优声开放平台') },
  { title: '得力云', models: models([21, '小票58mm']) },
  { title: '365', models: models([5, '小票58mm']) },
  { title: '喜讯（梓讯）', models: models([27, '小票58mm']) },
  { title: '零点云', models: models([11, '小票58mm']) },
  { title: '博瑞皓科', models: models([100, '云音箱']) },
]

/**
 * What a model takes over from the groups above it: the path of their titles and the nearest help.
 */
interface Found {
  title: string
  help?: Help
}
/**
 * Must be set up before gather runs below. A code listed twice would keep its last place only.
 */
const found = new Map<number, Found>()
/**
 * Goes down depth first and passes on what it has collected. For 300 the title grows from 智能控制 to
 * 智能控制/视频设备 to 智能控制/视频设备/萤石云.
 */
function gather(groups: readonly (DeviceModel | DeviceGroup)[], above: Found) {
  for (const one of groups) {
    // The top call passes an empty title, so a vendor's name gets no slash before it. An entry's
    // own help goes before the inherited one; models have none, so they take their group's.
    const here = {
      title: above.title ? `${above.title}/${one.title}` : one.title,
      help: ('help' in one && one.help) || above.help,
    }
    if ('code' in one) found.set(one.code, here)
    else gather(one.models, here)
  }
}
gather(deviceModels, { title: '' })

/** "飞鹅云/小票58mm" */
export const modelTitle = (code: number) => found.get(code)?.title ?? '未知'
/** What its vendor's customers should know. */
export const modelHelp = (code: number) => found.get(code)?.help

/**
 * modelFields offers these below code 200 and the camera's from 300; the codes between get none.
 */
const printerMarkers = ['若包含内容“[非收银]” 则该设备不处理结算订单', '若包含内容“[退款]” 则该设备不处理部分退款商品']
const cameraMarkers = ['若包含内容“[禁用拍照]” 则该设备不拍照处理']

/**
 * Both ends are included: 108 to 112 gives five codes.
 */
const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => from + index)
/**
 * These are asked for no key at all, which goes before keyIsOptional. A code in none of the three
 * sets needs a key and has an account field, so that is what a new model gets by default.
 */
const withoutKey = new Set([2, 7, 14, 15, 16, 17, 18, 20, 26, 32, 33, 34, 102, ...range(108, 112)])
const keyIsOptional = new Set([5, 11, 23, 24, 100, 303])
/**
 * Includes all codes whose key is optional, so those models require neither of the two.
 */
const withoutAccount = new Set([5, 11, 20, 23, 24, 97, 98, 100, 102, ...range(108, 112), 303])
const keyTitles: Record<number, string> = {
  23: '设备型号',
  24: '设备型号',
  97: '设备校验码',
  98: '设备校验码',
  303: '通道号',
}

/**
 * A camera with a code above 303 would get the camera's markers from modelFields, but no live
 * address until this range is widened.
 */
export const isCamera = (code: number) => code >= 300 && code <= 303
/**
 * The codes titled 标签 in the catalogue. Nothing derives this list from there, so a new label model
 * must be added here as well.
 */
export const printsLabels = (code: number) => [8, 18, 24, 25, 31].includes(code)

/** What a device of this model needs to be told. */
export const modelFields = (code: number) => ({
  key: withoutKey.has(code) ? undefined : { title: keyTitles[code] ?? '设备密钥', required: !keyIsOptional.has(code) },
  account: !withoutAccount.has(code),
  copies: code < 100,
  version: code === 100,
  /** Printers and speakers can be kept to some occasions, categories and a plan. */
  scenes: code < 200,
  /** What words in its remark switch off. */
  markers: code < 200 ? printerMarkers : code < 300 ? [] : cameraMarkers,
})

/**
 * One shared object. deviceForm copies it and its print_data but keeps the same two lists, so a
 * form should replace a list, not change it in place.
 */
export const blankDevice: CloudPrinter = {
  id: 0,
  title: '',
  brand: 1,
  status: 1,
  print_data: {
    sn: '',
    key: '',
    user: '',
    user_key: '',
    title: '',
    position: '',
    times: 1,
    action_type: [],
    goods_type: [],
  },
}

/** The back end names the printer a second time when it is new. */
export const newDevice = ({ id: _, ...device }: CloudPrinter) => ({
  ...device,
  print_data: { ...device.print_data, title: device.title },
})

/** A stored device as its form takes it: with both lists, though they may be empty. */
export const deviceForm = (device: CloudPrinter): CloudPrinter => ({
  ...device,
  print_data: {
    ...device.print_data,
    action_type: device.print_data?.action_type ?? [],
    goods_type: device.print_data?.goods_type ?? [],
  },
})
