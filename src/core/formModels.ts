import { toRaw } from 'vue'

/** Forms in which typing went on over a new read of their record. */
const continuedForms = new WeakSet<object>()
/** Forms that got back what was typed before something else stood in their place. */
const restoredForms = new WeakSet<object>()

/** Whether a form's new model still holds what was typed into the one before. */
export const isContinued = (model: object) => continuedForms.has(toRaw(model))
export const isRestored = (model: object) => restoredForms.has(toRaw(model))

export const markContinued = (model: object) => void continuedForms.add(toRaw(model))
export function markRestored(model: object) {
  restoredForms.add(toRaw(model))
  markContinued(model)
}
