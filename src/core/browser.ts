import { nextTick } from 'vue'
import { notifyError, notifySuccess } from './notice'

interface DesktopNotice extends NotificationOptions {
  data?: { url?: string }
}

/** Opens a page of the console in a new window. Addresses of other sites are ignored. */
export function openOwnPage(path: string): void {
  const address = new URL(path, location.origin)
  if (address.origin === location.origin) window.open(address.href, '_blank')
}

/** Opens an external http(s) address in a new window. Other schemes are ignored. */
export function openAddress(address: string): void {
  const { protocol, href } = new URL(address, location.href)
  if (/^https?:$/.test(protocol)) window.open(href, '_blank', 'noopener')
}

/**
 * Like `openAddress`, and tells whether a window came back: none does when it is blocked, or in the desktop host. With
 * "noopener" the browser would never tell, so the opener is cut afterwards.
 */
export function tryOpenAddress(address: string): boolean {
  const opened = /^https?:\/\//i.test(address) ? window.open(address, '_blank') : null
  if (opened) opened.opener = null
  return !!opened
}

/** Shows a system notification, if permitted. A click opens the page that it names. */
export async function desktopNotify(title: string, options: DesktopNotice): Promise<void> {
  if (!('Notification' in window)) return
  const permission =
    Notification.permission === 'default' ? await Notification.requestPermission() : Notification.permission
  if (permission === 'denied') return
  try {
    const notice = new Notification(title, options)
    notice.onclick = () => {
      if (options.data?.url) openOwnPage(options.data.url)
      notice.close()
    }
  } catch {
    // Mobile browsers define Notification, but its constructor throws.
  }
}

/** Scrolls an element to the middle of the window after the next render. */
export async function scrollIntoViewById(id: string): Promise<void> {
  await nextTick()
  document.getElementById(id)?.scrollIntoView({ block: 'center', inline: 'nearest' })
}

/** Copies a text and says whether it worked; `quiet` tells only a failure. An editor pastes its `html`, if it has any. */
export async function copyToClipboard(text: string, { quiet = false, html = '' } = {}): Promise<void> {
  try {
    if (!navigator.clipboard) copyBySelection(text, html)
    else if (html)
      await navigator.clipboard.write([
        new ClipboardItem({ ...asBlob('text/plain', text), ...asBlob('text/html', html) }),
      ])
    else await navigator.clipboard.writeText(text)
    if (!quiet) notifySuccess('已复制到剪切板')
  } catch {
    notifyError('复制失败', '失败')
  }
}

const asBlob = (type: string, text: string) => ({ [type]: new Blob([text], { type }) })

/** Fallback for plain http, where `navigator.clipboard` doesn't exist. */
function copyBySelection(text: string, html: string) {
  const field = document.createElement('textarea')
  if (html)
    field.addEventListener('copy', (event) => {
      event.clipboardData?.setData('text/plain', text)
      event.clipboardData?.setData('text/html', html)
      event.preventDefault()
    })
  field.value = text
  field.style.cssText = 'position:fixed;opacity:0'
  document.body.append(field)
  field.select()
  const copied = document.execCommand('copy')
  field.remove()
  if (!copied) throw new Error('copy refused')
}

const scripts = new Map<string, Promise<HTMLScriptElement>>()

/** Loads a script once and shares the promise. After a failure the next call tries again. */
export function loadScript(src: string): Promise<HTMLScriptElement> {
  const started = scripts.get(src)
  if (started) return started
  const loading = new Promise<HTMLScriptElement>((resolve, reject) => {
    const script = document.createElement('script')
    script.id = src
    script.src = src
    script.onload = () => resolve(script)
    script.onerror = () => {
      script.remove()
      scripts.delete(src)
      reject(new Error(`Failed to load ${src}`))
    }
    document.body.append(script)
  })
  scripts.set(src, loading)
  return loading
}
