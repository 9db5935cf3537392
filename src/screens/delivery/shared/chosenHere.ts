import { computed, ref, watch } from 'vue'

/** Whether a record's method was chosen in this edit: it then needs its figures. A stored one may lack them. */
export function useChosenHere<Rule extends object>(rule: () => Rule, method: keyof Rule) {
  const stored = ref<unknown>()
  watch(rule, (now) => (stored.value = now[method]), { immediate: true })
  return computed(() => rule()[method] !== stored.value)
}
