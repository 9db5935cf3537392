/** A question that closes gives the focus back to its button, but not out of a dialog that its answer has opened. */
export function keepFocusInDialogs() {
  const stay = (event: Event) => {
    const dialog = document.activeElement?.closest('[aria-modal="true"]')
    if (dialog && !dialog.contains(event.target as Node)) event.preventDefault()
  }
  // Element Plus sends this event to the closing element only.
  document.addEventListener('focus-trap.focus-after-released', stay, true)
}
