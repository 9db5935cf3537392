/*
 * Gathers plain objects that describe where the page runs and how its platform is set up. Both are
 * read anew at each call, so they show the state of that moment.
 */
import { fullUrl } from '@/components/globals/globals'
import { sysConfig } from '@/store/globalState'
import { defaultWorkspace } from './approvalRules'
import { getAIDefaultPosition } from './mapTools'

/**
 * The first match wins. Android stands before Linux because its user agent names both: the hint
 * "Linux armv8l" with an agent of "Linux; Android 13" gives Android.
 */
const systems: [name: string, inHint: RegExp, inUserAgent: RegExp][] = [
  ['macOS', /mac/i, /mac os x/i],
  ['Windows', /win/i, /windows/i],
  ['iOS', /iphone|ipad/i, /iphone|ipad/i],
  ['Android', /android/i, /android/i],
  ['Linux', /linux/i, /linux/i],
]

function osPlatform() {
  const { userAgentData, platform, userAgent } = navigator as Navigator & { userAgentData?: { platform?: string } }
  const hint = userAgentData?.platform || platform || ''
  // A system outside the list is reported by its raw hint, and "unknown" is left for an empty one.
  return systems.find(([, inHint, inAgent]) => inHint.test(hint) || inAgent.test(userAgent))?.[0] ?? (hint || 'unknown')
}

function consolePlatform() {
  if (window.electronAPI) return '客户端'
  return matchMedia('(display-mode: standalone)').matches ? '独立网页' : '网页'
}

export const getSystemContext = (conversation_id: string) => ({
  conversation_id,
  local_time: new Date().toLocaleString(),
  timezone: Intl.DateTimeFormat().resolvedOptions().timeZone,
  language: navigator.language,
  languages: [...navigator.languages],
  platform: consolePlatform(),
  os_platform: osPlatform(),
  online: navigator.onLine,
  url: location.href,
  location: getAIDefaultPosition(),
  default_workspace: defaultWorkspace,
})

export function getPlatformConfig() {
  const sys: Record<string, unknown> = { ...sysConfig.value.sys }
  // Missing settings become empty strings, while a 0 stays "0". The company's `||` therefore falls
  // back on an empty name, too.
  const field = (name: string) => String(sys[name] ?? '')
  return {
    title: field('sys_title'),
    company: field('sys_company') || field('company'),
    copyright: field('sys_base_copyright'),
    icon_key: field('sys_icon'),
    icon_url: fullUrl(field('sys_icon')),
    front_logo_key: field('sys_front_logo'),
    front_logo_url: fullUrl(field('sys_front_logo')),
    icp: field('sys_icp'),
    internet_register: field('sys_internet_register'),
    food_register: field('sys_food'),
    police_register: field('sys_gw'),
  }
}
