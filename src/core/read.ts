import { computed, onDeactivated, onScopeDispose, ref, shallowRef, watch, type Ref, type ShallowRef } from 'vue'
import { onShownAgain } from './keptScreen'
import { isSame } from './merge'
import { createNewest } from './newest'
import { untilPointerRests } from './pointerRest'
import { isForbidden, quietIf, RequestError } from './request'
import { mergeCalls } from './tools'

export interface ReadStatus {
  loading: Ref<boolean>
  /** The latest request failed or had no data. An earlier answer stays in `data`. */
  failed: Ref<boolean>
  /** It failed because the right to it is missing. */
  forbidden: Ref<boolean>
  /** It failed for another reason, so "重新加载" may help. */
  mayRetry: Readonly<Ref<boolean>>
  load: () => Promise<void>
  /** Reads again without showing it. An answer that is the same as before stays, with whatever stands on it. */
  reload: () => Promise<void>
}

export interface ReadState<Answer> extends ReadStatus {
  data: ShallowRef<Answer | undefined>
  /** Like `reload`, for pushed events and timers: nothing moves under the pointer. */
  refresh: () => Promise<void>
}

export interface ReadOptions {
  /** What is read, such as an id. A change drops the answer and reads again; while it is falsy nothing is read. */
  of?: () => unknown
  /** What the screen is there for: without the right to it, the screen closes. Of other reads nobody hears then. */
  main?: boolean
}

/** A read that is neither a list nor a form: figures, a detail. Starts at once. ReadResult shows its states. */
export function useRead<Answer>(
  fetchData: () => Promise<Answer | null | undefined>,
  { of = () => true, main = false }: ReadOptions = {},
): ReadState<Answer> {
  const data = shallowRef<Answer>()
  const loading = ref(false)
  const failed = ref(false)
  const forbidden = ref(false)
  // Callers that await `load` use `data` also after the component has gone.
  const requests = createNewest()

  async function read(masked: boolean, isUnasked = false) {
    if (!of()) return
    const isNewest = requests.begin()
    let answer: Answer | undefined
    let lacksRight = false
    // Under the mask there is nothing to press.
    const untilCalm = () => untilPointerRests(() => isNewest() && !loading.value)
    if (masked) loading.value = true
    try {
      answer = (await quietIf(isUnasked && failed.value, fetchData())) ?? undefined
      if (isUnasked && data.value && !isSame(answer, data.value)) await untilCalm()
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
      lacksRight = isForbidden(error)
      error.quiet ||= lacksRight && !main
      // The notice of a failure moves what is below it, too.
      if (isUnasked && data.value) await untilCalm()
    } finally {
      if (isNewest()) {
        failed.value = answer === undefined
        forbidden.value = lacksRight
        if (masked || !isSame(answer, data.value)) data.value = answer ?? (lacksRight ? undefined : data.value)
        loading.value = false
      }
    }
  }

  const load = () => read(true)
  const refresh = mergeCalls(() => read(false, true))

  function restart() {
    requests.drop()
    data.value = undefined
    loading.value = failed.value = forbidden.value = false
    void load()
  }
  watch(of, restart, { immediate: true })

  const mayRetry = computed(() => failed.value && !forbidden.value && !loading.value)
  return { data, loading, failed, forbidden, mayRetry, load, reload: () => read(false), refresh }
}

/** How often (ms) something under way is looked at. */
const followDelay = 10_000
/** How long (ms) a change that was announced is waited for. */
const longestWait = 30 * 60_000

interface Followed<Answer> {
  data: Readonly<Ref<Answer | undefined>>
  failed: Readonly<Ref<boolean>>
  refresh: () => Promise<void>
}

/**
 * For what changes outside the console, such as a review, a version or a balance: reads it again when its tab or window is
 * shown again, and regularly while the answer says that something is under way. A failure ends that, until somebody reads
 * again. Not for a read that fills a form: it would replace what was typed. Call the result after something was started
 * whose end the answer will show, such as an upload: until it changes it is read regularly too.
 */
export function keepFresh(read: Followed<unknown>): () => void
export function keepFresh<Answer>(read: Followed<Answer>, isUnderWay: (answer: Answer) => boolean): () => void
export function keepFresh<Answer>(
  { data, failed, refresh }: Followed<Answer>,
  isUnderWay: (answer: Answer) => boolean = () => false,
) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let isShown = true
  let awaited: { since: number; before?: Answer } | undefined

  function isAwaited() {
    if (awaited && (Date.now() - awaited.since > longestWait || !isSame(awaited.before, data.value)))
      awaited = undefined
    return !!awaited
  }
  function follow() {
    clearTimeout(timer)
    if (data.value === undefined || failed.value) return
    if (isUnderWay(data.value) || isAwaited()) timer = setTimeout(readAgain, followDelay)
  }
  async function readAgain() {
    clearTimeout(timer)
    // The first read is still under way, or waits until something to read is chosen.
    if (!isShown || document.hidden || (data.value === undefined && !failed.value)) return
    await refresh()
    follow()
  }
  // Immediate, since a component may begin to follow a read that has its answer already.
  watch(data, follow, { immediate: true })
  onDeactivated(() => {
    isShown = false
  })
  onShownAgain(() => {
    isShown = true
    return readAgain()
  })
  document.addEventListener('visibilitychange', readAgain)
  onScopeDispose(() => {
    isShown = false
    clearTimeout(timer)
    document.removeEventListener('visibilitychange', readAgain)
  })

  return function awaitChange() {
    awaited = { since: Date.now(), before: data.value }
    follow()
  }
}
