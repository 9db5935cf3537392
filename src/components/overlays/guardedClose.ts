import { nextTick, useId, watch } from 'vue'
import { running } from '@/core/action'
import { isDoubleClick } from '@/core/clickGuard'
import { notifyWarning } from '@/core/notice'
import { revealField } from '../forms/revealField'
import { findUnfinishedInput } from '../forms/unfinishedInput'
import { onlyFieldIn } from './dialogFocus'
import { forgetTypedText, hasTypedText } from './typedFields'
import { askToDropInput, provideFormHolder, useUnsavedInput } from './unsavedInput'

const footer = ':is(.el-drawer__footer, .el-dialog__footer)'
const savingButtons = `${footer} .el-button--primary`
/** What an overlay is there for. Links and switches act on one of its rows, and its plain buttons look something up. */
const ownButtons = `${footer} .el-button, :is(.el-button--primary, .el-button--danger):not(.is-link, .is-text)`

export interface GuardedOverlay {
  modelValue?: boolean
  /** There is unsaved input that no form inside reports. */
  changed?: boolean
  /** The same input shows at the next opening, so closing never asks. */
  keepsInput?: boolean
  /** Closing it calls off what was begun in it, so it closes at any time. */
  callsOff?: boolean
  beforeClose?: (done: (cancel?: boolean) => void) => void
}

/** Escape, the cross and a click beside an overlay ask before they drop input. Its own buttons are meant as they say. */
export function useGuardedClose(overlay: GuardedOverlay) {
  const id = useId()
  const element = () => document.querySelector(`[data-overlay="${id}"]`)
  const hasInput = () => !!overlay.modelValue || !!overlay.keepsInput

  /** Nobody can take the input back now, so nobody is asked about it. */
  const isSending = () =>
    running.value.some(({ click }) => {
      const { control, overlay: around } = click?.origin ?? {}
      return around?.dataset.overlay === id && control!.matches(ownButtons)
    })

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
      // What closes it while it is sent is the answer: its input has gone.
      if (overlay.keepsInput && (isOpen || !isSending())) return
      if (!isOpen && !overlay.keepsInput) forms.drop()
      await nextTick()
      if (element()) forgetTypedText(element()!)
    },
    { flush: 'post' },
  )

  async function beforeClose(done: (cancel?: boolean) => void) {
    // The second half of a double click on what opened the overlay lands on its mask.
    if (isDoubleClick()) return
    // It stays until the answer: after a refusal the input is still needed.
    if (!overlay.callsOff && isSending()) return
    if (!overlay.keepsInput && (isTypedInto() || forms.isChanged())) {
      if (!(await askToDropInput())) return
      forms.discard()
    }
    if (overlay.beforeClose) overlay.beforeClose(done)
    else done()
  }
  /** A footer's main button saves, so input that doesn't count yet holds it up. */
  function onClickCapture(event: MouseEvent) {
    const isSaving = event.target instanceof Element && event.target.closest(savingButtons)
    const unfinished = isSaving && element() && findUnfinishedInput(element()!, '.record-form')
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
