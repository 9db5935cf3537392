import { relay, request, type Money } from '@/core/request'

/** The installation's account at the release and hosting service. */
export interface InstallationAccount {
  id: number
  names: string
  mobile: string
  /** The update channel: 1 alpha, 2 beta, 3 release, 4 development. */
  channel: number
  app_id: string
  created_at: number
  balance: Money
  score: number
  status: number
  company?: string
  address?: string
}

/** `docker` is the container engine's own account of the server. */
export interface ServerAsset {
  id: number
  ip: string
  health: boolean
  docker?: {
    Containers: number
    ContainersRunning: number
    Images: number
    OperatingSystem: string
    Architecture: string
    ServerVersion: string
    NCPU?: number
    MemTotal: number
  }
}
export interface ServerContainer {
  Id: string
  Image: string
  ImageID: string
  State: string
  Status: string
  Created: number
}
export interface ServerImage {
  Id: string
  RepoTags?: string[]
  Size: number
}
export interface ContainerStats {
  cpu_stats: { online_cpus: number; system_cpu_usage: number; cpu_usage: { total_usage: number } }
  memory_stats: { usage: number; limit: number }
  networks?: { eth0?: { tx_bytes: number; rx_bytes: number } }
}
/** A container of an asset. */
interface ContainerKey {
  id: string | number
  container_id: string
}

/** A line of `content` is a kind, "@" and a text: 1 new, 2 mended, 3 better, 4 important. */
export interface UpdateLogEntry {
  version: string
  date: string
  icon2?: string
  color?: string
  content: string[]
  hidden?: boolean
}

/** What a client app is built from; its stored settings travel along. */
export interface AppBuildRequest {
  channel: string
  api: string
  /** The page that a shell around the web client opens. */
  app?: string
  layout?: object
  audio?: object
  mod?: string
  ext?: object
}

const cli = <Answer = void>(method: Parameters<typeof relay>[1], path: string, fields?: object) =>
  relay<Answer>('system/cli', method, path, fields)

export const fetchAppUserInfo = () => cli<{ user?: InstallationAccount }>('GET', '/app/userInfo')
export const fetchAppUserAssets = (asset: { id: string }) =>
  cli<{ assets?: ServerAsset; containers?: ServerContainer[]; images?: ServerImage[] }>('GET', '/app/userAssets', asset)
export const fetchAppUserAssetsList = () => cli<{ list?: ServerAsset[] }>('GET', '/app/userAssetsList')
export const fetchAppContainerStatus = (container: ContainerKey) =>
  cli<ContainerStats>('GET', '/app/statusContainer', container)
export const fetchAppContainerLogs = (container: ContainerKey) =>
  cli<{ logs?: string }>('GET', '/app/logsContainer', container)
export const restartAppContainer = (container: ContainerKey) => cli('POST', '/app/restartContainer', container)
export const removeAppImage = (image: { id: string; image_id: string }) => cli('DELETE', '/app/image', image)
export const checkAppVersion = () =>
  cli<{ list?: { keys: string; version: string; update: boolean }[] }>('GET', '/app/checkVersion')
export const changeAppVersion = () => cli('POST', '/app/changeVersion')
export const changeAppChannel = (change: { channel: number }) => cli('PUT', '/app/changeChannel', change)
/** Answered by the back end itself. */
export const fetchSystemUpdateLog = () => request<{ list?: UpdateLogEntry[] }>({ url: 'system/updateLog' })

export const fetchAndroidKeyInfo = (app: { channel: string }) =>
  cli<{ info?: string }>('GET', '/app/androidKeyInfo', app)
export const createAndroidKey = (key: {
  channel: string
  owner?: string
  department?: string
  enterprise?: string
  city?: string
  province?: string
}) => cli<{ content?: string }>('POST', '/app/androidKey', key)
export const updateAppInfo = (build: AppBuildRequest) => cli('PUT', '/app/appInfo', build)
export const fetchAppLatestVersion = (app: { keys: string }) =>
  cli<{ version?: string }>('GET', '/app/latestVersion', app)
/** Status 0 waiting, 1 built, 2 failed, 3 under way. */
export const fetchAppBundleStatus = (app: { keys: string; version: string }) =>
  cli<{ content?: string; status?: number }>('GET', '/app/bundleStatus', app)
/** The tab bar as the page designer keeps it, with addresses in place of file keys. */
export const updateAppTabbar = (tabbar: object) => cli('PUT', '/app/tabbar', tabbar)
export const createAppFeedback = (feedback: { content: string }) => cli('POST', '/app/feedback', feedback)
