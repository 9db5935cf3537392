import { ref, shallowRef, watch, type Ref, type ShallowRef } from 'vue'
import { RequestError } from './request'

export interface ReadStatus {
  loading: Ref<boolean>
  /** The latest request failed or had no data. An earlier answer stays in `data`. */
  failed: Ref<boolean>
  load: () => Promise<void>
}

export interface ReadState<Answer> extends ReadStatus {
  data: ShallowRef<Answer | undefined>
}

interface ReadOptions {
  /** What is read, such as an id. A change drops the answer and reads again; while it is falsy nothing is read. */
  of?: () => unknown
}

/** A read that is neither a list nor a form: figures, a detail. Starts at once. ReadResult shows its states. */
export function useRead<Answer>(
  fetchData: () => Promise<Answer | null | undefined>,
  { of = () => true }: ReadOptions = {},
): ReadState<Answer> {
  const data = shallowRef<Answer>()
  const loading = ref(false)
  const failed = ref(false)
  let latestRequest = 0

  async function load() {
    if (!of()) return
    const request = ++latestRequest
    let answer: Answer | undefined
    loading.value = true
    try {
      answer = (await fetchData()) ?? undefined
    } catch (error) {
      if (!(error instanceof RequestError)) throw error
    } finally {
      if (request === latestRequest) {
        failed.value = answer === undefined
        data.value = answer ?? data.value
        loading.value = false
      }
    }
  }

  function restart() {
    latestRequest++
    data.value = undefined
    loading.value = failed.value = false
    void load()
  }
  watch(of, restart, { immediate: true })

  return { data, loading, failed, load }
}
