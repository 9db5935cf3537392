import { nextTick, useId, watch } from 'vue'
import { isDoubleClick } from '@/core/clickGuard'
import { notifyWarning } from '@/core/notice'
import { revealField } from '../forms/revealField'
import { findUnfinishedInput } from '../forms/unfinishedInput'
import { onlyFieldIn } from './dialogFocus'
import { forgetTypedText, hasTypedText } from './typedFields'
import { askToDropInput, provideFormHolder, useUnsavedInput } from './unsavedInput'

const savingButtons = ':is(.el-drawer__footer, .el-dialog__footer) .el-button--primary'
const sendingButtons = ':is(.el-button--primary, .el-button--danger).is-loading:not(.is-link)'

export interface GuardedOverlay {
  modelValue?: boolean
  /** There is unsaved input that no form inside reports. */
  changed?: boolean
  /** The same input shows at the next opening, so closing never asks. */
  keepsInput?: boolean
  beforeClose?: (done: (cancel?: boolean) => void) => void
}

/** Escape, the cross and a click beside an overlay ask before they drop input. Its own buttons are meant as they say. */
export function useGuardedClose(overlay: GuardedOverlay) {
  const id = useId()
  const element = () => document.querySelector(`[data-overlay="${id}"]`)
  const hasInput = () => !!overlay.modelValue || !!overlay.keepsInput

  /** The button that was pressed last in this opening. */
  let pressed: Element | null = null
  /** Nobody can take the input back now, so nobody is asked about it. */
  const isSending = () => !!pressed?.isConnected && pressed.matches(sendingButtons)

  const isTypedInto = () => hasInput() && (!!overlay.changed || (!!element() && hasTypedText(element()!)))
  useUnsavedInput({
    isChanged: () => !isSending() && isTypedInto(),
    isSaving: () => isSending() && isTypedInto(),
    isOverlay: () => !!overlay.modelValue,
  })
  const forms = provideFormHolder(hasInput)

  watch(
    () => overlay.modelValue,
    async (isOpen) => {
      // When the overlay closes after its main button, its input was sent.
      const isSent = !!pressed?.matches(savingButtons)
      if (isOpen) pressed = null
      if (overlay.keepsInput && (isOpen || !isSent)) return
      if (!isOpen && !overlay.keepsInput) forms.drop()
      await nextTick()
      if (element()) forgetTypedText(element()!)
    },
    { flush: 'post' },
  )

  async function beforeClose(done: (cancel?: boolean) => void) {
    // The second half of a double click on what opened the overlay lands on its mask.
    if (isDoubleClick()) return
    const isAsked = !overlay.keepsInput && (isTypedInto() || forms.isChanged())
    // It stays until the answer: after a refusal the input is still needed.
    if (isAsked && isSending()) return
    pressed = null
    if (isAsked) {
      if (!(await askToDropInput())) return
      forms.discard()
    }
    if (overlay.beforeClose) overlay.beforeClose(done)
    else done()
  }
  /** A footer's main button saves, so input that doesn't count yet holds it up. */
  function onClickCapture(event: MouseEvent) {
    const button = event.target instanceof Element && event.target.closest('.el-button')
    if (!button) return
    pressed = button
    const unfinished = button.matches(savingButtons) && element() && findUnfinishedInput(element()!, '.record-form')
    if (!unfinished) return
    event.stopPropagation()
    notifyWarning(unfinished.notice)
    void revealField(unfinished.control)
  }
  /** In a form's only text field Enter confirms. Browsers submit such a form, and no other without a submit button. */
  function onSubmit({ target }: Event) {
    if (onlyFieldIn(target as Element)) element()?.querySelector<HTMLElement>(savingButtons)?.click()
  }
  return { 'data-overlay': id, beforeClose, onClickCapture, onSubmit }
}
