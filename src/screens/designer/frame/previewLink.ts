import { ElMessageBox } from 'element-plus/es/components/message-box/index.mjs'
import { computed, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'
import { openAddress } from '@/core/browser'
import { confirmBox } from '@/core/confirm'
import { appLink } from '@/store/appLinks'

/** A block as the app has drawn it. */
export interface BlockRect {
  id?: string
  height?: number
  top?: number
}

export const pagePreviewRoute = '/pages/diy/index?edit=true'
/** Blocks that belong to the page's settings, not to a widget. */
export const isWidgetBlock = ({ id }: BlockRect) => id !== 'component-merchant' && id !== 'component-copyright'

const pollInterval = 1000
const lastTick = 6

interface PreviewOptions {
  /** The app's page in the frame. With it the waiting ends after some seconds, with an offer to check that page. */
  checkRoute?: string
}

/**
 * Keeps the app in a DemoModel informed. Bind `receive` to its `message` and `onFrameLoad` to its `load`, and call
 * `countStep` once the page has been read: nothing is sent before that and the app's "ok".
 */
export function usePreviewLink(
  frame: Readonly<Ref<{ postMessage: (payload: unknown) => unknown } | null>>,
  { checkRoute }: PreviewOptions = {},
) {
  const ready = ref(false)
  /** The waiting has ended without the app: only a reload helps. */
  const gaveUp = ref(false)
  const componentsRectList = shallowRef<BlockRect[]>([])
  /** Some widget is drawn without any height. */
  const changeVisible = computed(() =>
    componentsRectList.value.some((block) => block.height === 0 && isWidgetBlock(block)),
  )
  /** The frame of a kept screen loads anew, and empty, whenever the screen is shown again. */
  const frameLoads = ref(0)
  let isRead = false
  let hasAnswered = false
  let awaitsGreeting = false
  let ticks = 0
  let isAsking = false

  const countStep = () => void (isRead = true)

  /** The app may begin to listen before or after its frame has loaded, so all is sent now and at its next "ok". */
  function onFrameLoad() {
    awaitsGreeting = true
    frameLoads.value++
  }

  function receive(message: unknown) {
    if (!message || typeof message !== 'object') return
    const { msg, componentsRectList: blocks } = message as { msg?: unknown; componentsRectList?: unknown }
    if (msg === 'ok') {
      // Only once: the app also answers "ok" to what it is sent.
      if (awaitsGreeting) frameLoads.value++
      awaitsGreeting = false
      hasAnswered = true
    }
    componentsRectList.value = Array.isArray(blocks) ? blocks.filter(Boolean) : []
  }

  const poll = setInterval(() => {
    ready.value = isRead && hasAnswered
    const givesUp = ++ticks >= lastTick && !!checkRoute
    gaveUp.value = givesUp && !ready.value
    if (ready.value || givesUp) clearInterval(poll)
    if (givesUp) void offerCheck(checkRoute)
  }, pollInterval)

  async function offerCheck(route: string) {
    const askedAt = location.hash
    isAsking = true
    const wantsCheck = await confirmBox(
      '检测到长时间加载DIY页面，请检查移动端H5是否正常，无问题后强制刷新页面（Ctrl+Shift+R）',
      { title: '温馨提示', confirm: '前去检查', cancel: '刷新页面' },
    )
    // Leaving the screen closes the box too.
    if (!isAsking || location.hash !== askedAt) return
    isAsking = false
    if (wantsCheck) openAddress(appLink(route))
    else location.reload()
  }

  onScopeDispose(() => {
    clearInterval(poll)
    if (isAsking) ElMessageBox.close()
    isAsking = false
  })

  const send = (type: string, data: unknown) => void frame.value?.postMessage({ type, data })

  /** Sends what `source` gives as soon as the app is ready, and after every change in it. */
  function follow(type: string, source: () => unknown) {
    watch([() => ready.value && JSON.stringify(source()), frameLoads], ([text]) => text && send(type, JSON.parse(text)))
  }

  return { ready, gaveUp, componentsRectList, changeVisible, countStep, onFrameLoad, receive, send, follow }
}

export type PreviewLink = ReturnType<typeof usePreviewLink>
