const steps: Record<string, (at: number, last: number) => number> = {
  ArrowDown: (at, last) => (at === last ? 0 : at + 1),
  ArrowUp: (at, last) => (at <= 0 ? last : at - 1),
  Home: () => 0,
  End: (_at, last) => last,
}

/** Arrow keys, Home and End move through the links and buttons of a menu. */
export function moveFocus(event: KeyboardEvent) {
  const step = steps[event.key]
  if (!step) return
  const entries = [...(event.currentTarget as HTMLElement).querySelectorAll<HTMLElement>('a, button')].filter(
    (entry) => entry.offsetParent || getComputedStyle(entry).position === 'fixed',
  )
  if (!entries.length) return
  event.preventDefault()
  entries[step(entries.indexOf(document.activeElement as HTMLElement), entries.length - 1)]!.focus()
}
