/** What the page and the Android application tell each other. */
export interface AppShellMessage {
  type: string
  [field: string]: unknown
}

interface AppShellBridge {
  postMessage(envelope: { data: AppShellMessage }): void
}
type ShellWindow = Window & { uni?: { webView?: Partial<AppShellBridge> } }

const bridgeReady = 'UniAppJSBridgeReady'
const bridgeWait = 3000
const shellGlobals = ['plus', '__dcloud_weex_postMessage', '__dcloud_weex_']

/** Whether the Android application shows this page: then it owns the device's ports and its printer. */
export function isAppShell(): boolean {
  if (typeof window === 'undefined' || typeof navigator === 'undefined') return false
  const { userAgent } = navigator
  return (
    /Android/i.test(userAgent) && (/Html5Plus|uni-app/i.test(userAgent) || shellGlobals.some((name) => name in window))
  )
}

function getAppShellBridge(): AppShellBridge | undefined {
  const bridge = (window as ShellWindow).uni?.webView
  return typeof bridge?.postMessage === 'function' ? (bridge as AppShellBridge) : undefined
}

/** Ends with true once the bridge has taken the message; nobody waits for what the application makes of it. */
export async function postToAppShell(message: AppShellMessage): Promise<true> {
  if (!isAppShell()) throw new Error('不在安卓App内')
  if (!getAppShellBridge()) await bridgeOrTimeout()
  const bridge = getAppShellBridge()
  if (!bridge) throw new Error('App通信桥未就绪')
  bridge.postMessage({ data: message })
  return true
}

const bridgeOrTimeout = () =>
  new Promise<void>((resolve) => {
    const proceed = () => {
      clearTimeout(timer)
      document.removeEventListener(bridgeReady, proceed)
      resolve()
    }
    const timer = setTimeout(proceed, bridgeWait)
    document.addEventListener(bridgeReady, proceed)
  })
