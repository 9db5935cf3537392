/*
 * Checks an app's settings, turns the file keys in them into addresses and sends the result to the
 * packaging service. The checks that refuse come before the loading, so a bad logo or a missing
 * account costs no request.
 */
import type { ClientAppConfig } from '@/api/records/takeoutSettings'
import { updateAppInfo } from '@/api/SystemCliApi'
import { notifyError } from '@/core/notice'
import { refuseAnswer } from '@/core/request'
import { apiURL, loadAppURL } from '@/store/appLinks'
import { loadFileAddresses, type AddressOf } from '@/store/fileAddresses'
import { sysConfig } from '@/store/globalState'
import { loadBuildLayout } from '../common/builds'
import type { Side } from '../common/sides'

/** The packaging service puts each size that it needs in this place. */
const anySize = '$size' as unknown as number
const files = ['android_splash', 'ios_splash', 'ios_profile', 'ios_private'] as const

function sounds(addressOf: AddressOf) {
  const keys = Object.entries(sysConfig.value.audio ?? {}).filter(([, key]) => typeof key === 'string')
  return Object.fromEntries(keys.map(([name, key]) => [name, addressOf(key)]))
}

/** Hands an app's settings to the packaging service: just to keep them, or for a build. A refusal is told and thrown. */
export async function submitAppBuild(
  settings: ClientAppConfig,
  channel: Side,
  purpose: 'settings' | 'build' | 'repack' = 'settings',
) {
  const { app_icon: icon = '', ios_splash: launchScreen } = settings
  // The default covers only undefined, and the optional call turns a null away too. A key such as
  // logo/a.png passes; /a.png and anything that begins with http don't.
  if (!icon?.includes('.') || /^(\/|http)/.test(icon)) throw refuseAnswer('请选择图片作为您的LOGO，勿填写完整路径')
  if (launchScreen && !launchScreen.includes('.zip')) notifyError('启动图格式错误')
  const isBuild = purpose !== 'settings'
  if (isBuild && !(settings.transaction_id && settings.transaction_pwd))
    throw refuseAnswer('请补充基础设置中的DCloud账号/密码')

  // The result of loadAppURL isn't used, but it has finished before apiURL() is read below. If any
  // of the three fails, nothing is submitted.
  const [addressOf, layout] = await Promise.all([loadFileAddresses(), loadBuildLayout(), loadAppURL()])
  // Order matters: the addresses come after the settings, since these still hold the bare keys.
  // Sounds go along only when the merchant or delivery app's settings are kept, not with a build.
  const body = {
    channel,
    api: apiURL(),
    layout: layout ?? {},
    ...(isBuild ? { mod: 'takeout_app_' } : channel !== 'user' && { audio: sounds(addressOf) }),
    ...settings,
    ...(purpose === 'repack' && { ext: { ...settings.ext, repack: { info: 1 } } }),
    ...Object.fromEntries(files.map((field) => [field, addressOf(settings[field])])),
    app_icon: addressOf(icon, anySize),
  }
  await updateAppInfo(body)
}
