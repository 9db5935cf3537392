import { inject, watch } from 'vue'
import { formContextKey } from 'element-plus/es/components/form/index.mjs'
import { isContinued } from '@/core/formModels'

/** Runs when the form around a control shows another record, or drops what was typed. */
export function onOtherRecord(forget: () => void) {
  const form = inject(formContextKey, undefined)
  watch(
    () => form?.model,
    (model) => model && !isContinued(model) && forget(),
  )
}
