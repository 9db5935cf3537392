/**
 * Keeps lists of listeners by event type and calls them in the order they were added when that
 * type is emitted. Adding and removing put a new list into the shared map and leave the old one as
 * it was, so a listener may do either during an emit without upsetting the walk under way. The
 * static methods pass their work on to the target they are given.
 */
export interface MapEvent {
  type: string
  target?: unknown
  [detail: string]: unknown
}
export type Listener = (event: MapEvent) => void
interface Entry {
  run: Listener
  context?: unknown
  once?: boolean
}

/** What every object of the service can do: on, off, emit. */
export class Events {
  private listeners = new Map<string, Entry[]>()

  on(types: string | string[], run: Listener, context?: unknown, once = false): this {
    for (const type of [types].flat())
      this.listeners.set(type, [...(this.listeners.get(type) ?? []), { run, context, once }])
    return this
  }
  once(types: string | string[], run: Listener, context?: unknown) {
    return this.on(types, run, context, true)
  }
  off(types: string | string[], run?: Listener, context?: unknown): this {
    for (const type of [types].flat()) {
      // Without `run` nothing is kept; without a context, entries of `run` go whatever their
      // context.
      const kept = (this.listeners.get(type) ?? []).filter(
        (entry) => run && (entry.run !== run || (context !== undefined && entry.context !== context)),
      )
      this.listeners.set(type, kept)
    }
    return this
  }
  emit(type: string, detail: object = {}): this {
    for (const entry of this.listeners.get(type) ?? []) {
      // Taken off before it runs, so an emit of the same type from inside the listener does not
      // call it again.
      if (entry.once) this.off(type, entry.run, entry.context)
      // `type` comes last, so a detail can replace the target but not the type.
      entry.run.call(entry.context ?? this, { target: this, ...detail, type })
    }
    return this
  }
  hasEvents(type: string) {
    return !!this.listeners.get(type)?.length
  }
  get isHeard() {
    return [...this.listeners.values()].some((entries) => entries.length > 0)
  }
  clearEvents(type?: string): this {
    if (type) this.listeners.delete(type)
    else this.listeners.clear()
    return this
  }

  static addListener(target: Events, type: string, run: Listener, context?: unknown) {
    target.on(type, run, context)
    return { target, type, run }
  }
  static removeListener({ target, type, run }: { target: Events; type: string; run: Listener }) {
    target.off(type, run)
  }
  static trigger(target: Events, type: string, detail?: object) {
    target.emit(type, detail)
  }
  static clearListeners(target: Events, type?: string) {
    target.clearEvents(type)
  }
}
