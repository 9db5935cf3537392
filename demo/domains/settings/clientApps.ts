import type { AlipayVersion } from '@/api/records/takeoutSettings'
import { Flag } from '@/api/codes/flag'
import { AppBuildStatus, AppReviewStatus } from '@/api/codes/settings'
import { many, number, Refusal, settings, text, type Call, type Domain, type Fields } from '../../kit'
import { refusePlatforms } from '../../rights'
import { newest } from '../system/hosting'
import type { Proxied } from '../system/proxy'

// The packaging service, and the platforms that review what it builds. Both take seconds here.

const stored = ({ platform }: Call, key: string): Fields => platform.settings.get(key) ?? {}
const secondsSince = (time: unknown) => (Date.now() - number(time)) / 1000

const keyText = (owner: string) =>
  `别名:\tlumaro\n所有者:\t${owner}\nSHA1:\t5A:3C:09:7E:11:B2:C4:D8:60:2F:9A:41:77:E3:0B:58:CD:26:F1:84\n\n扩展:\n#1: ObjectId: 2.5.29.14`
/** The riders' app has none yet. */
const hasKeyFromStart = (channel: unknown) => channel !== 'delivery'
const keyOf = (call: Call) =>
  text(stored(call, `androidKey:${text(call.input.channel)}`).info) ||
  (hasKeyFromStart(call.input.channel) ? keyText('CN=Lumaro, O=Qinghe, C=CN') : '')

function bundleStatus(call: Call) {
  const name = `[${text(call.input.keys)}] v${text(call.input.version)}`
  const build = call.input.version === newest ? stored(call, `build:${text(call.input.keys)}`) : {}
  if (secondsSince(build.at) < 2) return { status: AppBuildStatus.waiting }
  if (secondsSince(build.at) < 5) return { status: AppBuildStatus.packing, content: `${name}\n正在云端打包…` }
  if (build.at && !(build.body as Fields).package_name)
    return { status: AppBuildStatus.failed, content: `${name}\n打包失败：缺少包名` }
  return {
    status: AppBuildStatus.done,
    content: `${name}\n编译完成，下载地址：${call.platform.origin}/storage/other/app.apk`,
  }
}

type Version = AlipayVersion & { appliedAt?: number }
const platformVersions: Version[] = Object.entries({
  '3.6.8': 'WAIT_UPLOAD',
  '3.6.7': 'INIT',
  '3.6.6': 'AUDITING',
  '3.6.5': 'AUDIT_REJECT',
  '3.6.4': 'WAIT_RELEASE',
  '3.6.3': 'BASE_AUDIT_PASS',
  '3.6.2': 'RELEASE',
  '3.6.1': 'OFFLINE',
  '3.6.0': 'AUDIT_OFFLINE',
}).map(([app_version, version_status]) => ({ app_version, version_status }))
const reviewSeconds = 5

/** The platform's own, or with `shop` those of a shop's shell. */
function alipayVersions(call: Call, shop = 0): Version[] {
  const first = shop ? platformVersions.slice(0, shop === 1 ? 3 : 0) : platformVersions
  const list = (stored(call, `alipayVersions:${shop}`).list as Version[] | undefined) ?? first
  return list.map((one) =>
    one.appliedAt && secondsSince(one.appliedAt) > reviewSeconds
      ? { app_version: one.app_version, version_status: 'WAIT_RELEASE' }
      : one,
  )
}
const storeVersions = (call: Call, shop: number, list: Version[]) =>
  void call.platform.settings.set(`alipayVersions:${shop}`, { list })

const steps: Record<string, [from: string[], to: string]> = {
  upload: [['WAIT_UPLOAD'], 'INIT'],
  apply: [['INIT', 'BASE_AUDIT_PASS'], 'AUDITING'],
  auditCancel: [['AUDITING'], 'INIT'],
  cancel: [['AUDIT_REJECT'], 'INIT'],
  online: [['WAIT_RELEASE'], 'RELEASE'],
  experienceCreate: [['INIT'], 'INIT'],
  experienceCancel: [['INIT'], 'INIT'],
  delete: [['INIT', 'OFFLINE'], ''],
}

function alipayStep(call: Call) {
  refusePlatforms(call)
  const { handle_type, app_version, ali_app_id } = call.input
  const shop = ali_app_id === undefined ? call.merchantId : 0
  const list = alipayVersions(call, shop)
  const version = list.find((one) => one.app_version === app_version)
  const [from, to] = steps[text(handle_type)] ?? [[], '']
  if (!version || !from.includes(version.version_status)) throw new Refusal('当前版本状态不能进行此操作')
  const changed: Version = {
    app_version: version.app_version,
    version_status: to,
    ...(handle_type === 'apply' && { appliedAt: Date.now() }),
    ...(handle_type === 'experienceCreate' && { exp_schema_url: `${call.platform.origin}/app` }),
  }
  storeVersions(
    call,
    shop,
    list.flatMap((one) => (one !== version ? [one] : to ? [changed] : [])),
  )
}

export const building: Proxied = {
  'PUT /app/appInfo': (call) => {
    // Shops only build their own shells around the web client.
    const isShell = call.merchantId && /webview$/i.test(text(call.input.channel))
    if (call.source === 'MERCHANT' && !isShell) throw new Refusal('没有权限')
    const key = `${text(call.input.mod)}${text(call.input.channel)}`
    call.platform.settings.set(`build:${key}`, { at: Date.now(), body: call.input })
    const list = alipayVersions(call)
    if (key === 'takeout_mp_ali_user' && !list.some(({ app_version }) => app_version === newest))
      storeVersions(call, 0, [{ app_version: newest, version_status: 'WAIT_UPLOAD' }, ...list])
  },
}

export const packaging: Proxied = {
  'GET /app/androidKeyInfo': (call) => {
    if (!keyOf(call)) throw new Refusal('该应用还没有签名')
    return { info: keyOf(call) }
  },
  'POST /app/androidKey': (call) => {
    if (keyOf(call)) throw new Refusal('该应用已有签名')
    const info = keyText(`CN=${text(call.input.owner)}, O=${text(call.input.enterprise)}, C=CN`)
    call.platform.settings.set(`androidKey:${text(call.input.channel)}`, { info })
    return { content: info }
  },
  'GET /app/latestVersion': () => ({ version: newest }),
  'GET /app/bundleStatus': bundleStatus,
}

/** The version at Douyin or Kuaishou: an old one that was rejected, until a new one is uploaded and passes its review. */
export function shortVideoVersion(call: Call, platform: 'tt' | 'ks') {
  const uploadedAt = number(stored(call, `build:takeout_mp_${platform}_user`).at)
  const appliedAt = number(stored(call, `review:${platform}`).at)
  const version = uploadedAt ? newest : '3.2.0'
  if (appliedAt <= uploadedAt) return { version, status: uploadedAt ? undefined : AppReviewStatus.rejected }
  return {
    version,
    status: secondsSince(appliedAt) < reviewSeconds ? AppReviewStatus.inReview : AppReviewStatus.passed,
  }
}

const alipayApp = settings('config/takeoutMpAliUserBase', {
  ali_app_id: '2021000000000001',
  ali_app_token: 'demo-token',
  params: '{}',
})
const firstShell = {
  item: { app_title: '到店小程序', app_id: 'wx53090000demo07', app_secret: 'demo-secret', is_sub_app: Flag.off },
  ali_app_id: '2021000000000003',
  ali_app_token: 'demo-token',
  tt_app_id: 'tt53090000demo08',
}
const hostApps = ['douyin', 'douyin_lite', 'toutiao']

interface MenuButton {
  name: string
  sub_button?: MenuButton[]
}
function publishedMenu(call: Call) {
  const link = (name: string) => ({ name, type: 'view', url: `${call.platform.origin}/app` })
  const first = { button: [link('点外卖'), { ...link('我的'), sub_button: [link('我的订单'), link('我的红包')] }] }
  const menu = (stored(call, 'config/wxMenu').menu as { button: MenuButton[] } | undefined) ?? first
  const button = menu.button.map((top: MenuButton) => ({
    ...top,
    sub_button: top.sub_button?.length ? { list: top.sub_button } : {},
  }))
  return { info: JSON.stringify({ ...menu, button }) }
}

export const clientApps: Domain = {
  forEverybody: {
    'POST config/aliAppHandle': alipayStep,
    'POST config/ttAppHandle': (call) => {
      const { platform, input, merchantId } = call
      refusePlatforms(call)
      if (input.handle_type === 'auditHosts') return { host_names: hostApps }
      if (many(input.host_names).some((host) => !hostApps.includes(text(host)))) throw new Refusal('宿主端不可提审')
      if (!merchantId) platform.settings.set('review:tt', { at: Date.now() })
    },
    'POST config/ksAppHandle': (call) => {
      refusePlatforms(call)
      if (!call.merchantId) call.platform.settings.set('review:ks', { at: Date.now() })
    },
    'GET config/webviewConfig': (call) => ({
      ...(call.merchantId === 1 && firstShell),
      ...stored(call, `webview:${call.merchantId}`),
      ali_app_version: alipayVersions(call, call.merchantId),
      tt_app_version: call.merchantId === 1 ? [{ version: '3.2.0' }] : null,
    }),
    'PUT config/webviewConfig': (call) => {
      refusePlatforms(call)
      call.platform.settings.set(`webview:${call.merchantId}`, call.input)
    },
    'GET config/mpPlugin': () => ({ ext: { plugins: {} } }),
  },
  forAgentsAndPlatform: {
    'GET config/takeoutMpAliUserBase': (call) => ({
      ...(alipayApp.read(call) as object),
      ali_app_version: alipayVersions(call),
    }),
    'GET config/wxMenu': publishedMenu,
  },
  forPlatform: {
    'PUT config/takeoutMpAliUserBase': ({ platform, input }) => {
      platform.settings.set('config/takeoutMpAliUserBase', input.item as Fields)
    },
    'POST config/wxMenu': ({ platform, input }) => {
      const menu = JSON.parse(text(input.info) || '{}') as { button?: MenuButton[] }
      if (!menu.button?.length) throw new Refusal('菜单不能为空')
      if (menu.button.some(({ name }) => name.length > 8)) throw new Refusal('菜单名称过长')
      platform.settings.set('config/wxMenu', { menu })
    },
  },
}
