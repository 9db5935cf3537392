import { computed, reactive, ref, watch } from 'vue'
import type { WithdrawQuote } from '@/api/MerchantApi'
import { useRead } from '@/core/read'
import type { Reply } from '@/core/request'
import { debounce } from '@/core/tools'
import { quoteOrRefusal } from './quoteOrRefusal'

/** Waits for the whole amount: "1" on the way to "100" would be refused as too little. */
export const pauseInTyping = 400

/** The fee of the amount being typed. `quote` is always that amount's; send nothing while `running`. */
export function useFeePreview(amount: () => number | undefined, fetchQuote: (amount: number) => Reply<WithdrawQuote>) {
  const asked = ref<number>()
  const read = useRead(() => quoteOrRefusal(fetchQuote(asked.value!)), { of: () => asked.value })
  const askSoon = debounce(() => (asked.value = amount()), pauseInTyping)
  watch(amount, (typed) => (typed ? askSoon() : (asked.value = undefined)))

  const running = computed(() => !!amount() && (amount() !== asked.value || read.loading.value))
  const answer = computed(() => (amount() && !running.value ? read.data.value : undefined))
  return reactive({
    running,
    quote: computed(() => answer.value?.quote),
    refusal: computed(() => answer.value?.refusal),
    failed: computed(() => !running.value && read.failed.value),
    load: read.load,
  })
}

export type FeePreviewState = ReturnType<typeof useFeePreview>
