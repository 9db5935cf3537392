import { computed, ref, watch, type Ref } from 'vue'
import type { MessageOptions } from '@/components/chat/messageOptions'
import { store } from '@/store'

const automatic = 'Auto'
/** A key that older versions stored. */
const retiredModel = '5.5-high'

/** The chosen model and reasoning effort. A choice is stored, and so holds in every window and after a restart. */
export function useAIModel(options: Readonly<Ref<MessageOptions>>) {
  const { im } = store.state
  const aiModel = ref(options.value.aiModel || im.AIModel || automatic)
  const aiReasoningEffort = ref(options.value.aiReasoningEffort || im.AIReasoningEffort || 'medium')
  watch([() => im.AIModel, () => im.AIReasoningEffort], ([model, effort]) => {
    aiModel.value = model || aiModel.value
    aiReasoningEffort.value = effort || aiReasoningEffort.value
  })
  const modelKey = computed(() => (aiModel.value === retiredModel ? automatic : aiModel.value))

  const models = computed(() => {
    const offered: { key: string; label: string; thumb?: string }[] = [
      ...options.value.aiModelOptions,
      ...im.aiModelList,
    ]
    return [...new Map(offered.map((model) => [model.key, model])).values()]
  })

  return {
    models,
    modelKey,
    aiReasoningEffort,
    chooseModel(key: string) {
      aiModel.value = key
      void store.dispatch('im/setAIModel', key)
    },
    chooseEffort(key: string) {
      aiReasoningEffort.value = key
      void store.dispatch('im/setAIReasoningEffort', key)
    },
    /** Where it fails, the options' models remain. */
    loadAIModelList: () => void store.dispatch('im/getAIModelList', false).catch(() => {}),
    promptFields: () => (modelKey.value ? { model: modelKey.value, reasoning_effort: aiReasoningEffort.value } : {}),
  }
}
