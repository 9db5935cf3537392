import { computed, reactive, ref, watch } from 'vue'
import type { WithdrawQuote } from '@/api/MerchantApi'
import { useShownScreen } from '@/components/overlays/shownScreen'
import { confirmBox } from '@/core/confirm'
import { yuan } from '@/core/money'
import { useRead } from '@/core/read'
import type { Reply } from '@/core/request'
import { debounce } from '@/core/tools'
import { quoteOrRefusal } from './quoteOrRefusal'

/** Waits for the whole amount: "1" on the way to "100" would be refused as too little. */
export const pauseInTyping = 400

/** The fee of the amount being typed. `quote` is always that amount's. Send nothing that isn't `agreed`. */
export function useFeePreview(amount: () => number | undefined, fetchQuote: (amount: number) => Reply<WithdrawQuote>) {
  const asked = ref<number>()
  const read = useRead(() => quoteOrRefusal(fetchQuote(asked.value!)), { of: () => asked.value })
  const askSoon = debounce(() => (asked.value = amount()), pauseInTyping)
  watch(amount, (typed) => (typed ? askSoon() : (asked.value = undefined)))

  const running = computed(() => !!amount() && (amount() !== asked.value || read.loading.value))
  const answer = computed(() => (amount() && !running.value ? read.data.value : undefined))

  const isShown = useShownScreen()
  /** If it was confirmed before the fee showed, a question names the fee. Where there is none, the form says why. */
  async function agreed() {
    if (!running.value) return true
    // It rests for a moment between the end of the typing and the request.
    await new Promise((resolve) => watch(running, resolve, { once: true, flush: 'post' }))
    const quote = isShown.value && answer.value?.quote
    return quote && confirmBox(`手续费 ￥${yuan(quote.fee)}，实际到账 ￥${yuan(quote.money)}，确定要提现吗？`)
  }

  return reactive({
    running,
    quote: computed(() => answer.value?.quote),
    refusal: computed(() => answer.value?.refusal),
    failed: computed(() => !running.value && read.failed.value),
    load: read.load,
    agreed,
  })
}

export type FeePreviewState = ReturnType<typeof useFeePreview>
