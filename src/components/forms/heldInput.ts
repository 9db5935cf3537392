import {
  getCurrentInstance,
  isVNode,
  nextTick,
  onBeforeUnmount,
  ref,
  watch,
  type Component,
  type ComponentInternalInstance,
  type VNode,
} from 'vue'
import { conflictNotice, isNumeric, isSame, mergeChanges, type MergeRules } from '@/core/merge'
import { notifyWarning } from '@/core/notice'
import type { RecordState } from '@/core/record'
import type { Saving } from '@/core/recordStanding'
import { useUnsavedInput } from '../overlays/unsavedInput'
import { withFormerSecrets, withoutSecrets } from '@/core/secretTexts'

/** What was changed in a record: its JSON text as it was read, and as it stands in the form. */
interface Edits {
  before: string
  edited: string
  /** What a save has sent, until the record is read again: it may be stored. */
  sentUnread?: string
}

const restoredNotice = '已恢复之前填写的内容，请核对后保存'

interface HeldForm {
  /** Names the record beside the ids among its fields. */
  of?: () => unknown
  isReady: () => boolean
  isChanged: () => boolean
  /** A save runs. Leaving then asks nothing, but the end of a session still keeps the input. */
  isBusy?: () => boolean
  /** The JSON text of the record as it was read. */
  stored: () => string
  /** As it stands in the form. */
  current: () => string
  /** As a save has sent it, until the record is read again. */
  sentUnread?: () => string | undefined
  /** All of it is kept: in a design, `key` names a widget's kind and would pass for a secret. */
  hasNoSecrets?: boolean
  /** Lays held changes over what the form shows. `name` is that of the record. */
  show: (edits: Edits, name: string) => unknown
  /** Puts back what is stored. */
  drop?: () => void
}

/** The components of this type that a component has drawn by itself. */
function findDrawn(type: Component, drawn: unknown): VNode[] {
  if (Array.isArray(drawn)) return drawn.flatMap((one) => findDrawn(type, one))
  if (!isVNode(drawn)) return []
  return drawn.type === type ? [drawn] : findDrawn(type, drawn.children)
}

/**
 * Where a form stands: the components around it. Twins are told apart by their keys, or else by their order. Without these,
 * it is the same for a form that is created anew for each record.
 */
function placeOf(instance: ComponentInternalInstance | null, isExact = true): string {
  if (!instance) return ''
  const { type, vnode, parent } = instance
  const name = type.name ?? type.__name ?? ''
  const order = parent ? findDrawn(type, parent.subTree).indexOf(vnode) : 0
  const key = typeof vnode.key === 'symbol' ? '' : (vnode.key ?? (order > 0 ? `#${order}` : ''))
  // A screen's host is named after its address.
  if (name.startsWith('/')) return ''
  return placeOf(parent, isExact) + (name.startsWith('El') ? '' : `${name}${isExact ? key : ''}/`)
}

/** The record's own id, and those of what it belongs to. */
const idsIn = (text: string) =>
  JSON.stringify(Object.entries(JSON.parse(text) as object).filter(([name]) => /^id$|uid$|_id$/.test(name)))

/** A stored "5.00" that was typed again as 5 is no change. */
const isUnchanged = ({ before, edited }: Edits) => before === edited || isSame(JSON.parse(before), JSON.parse(edited))

/** `edited` with the numbers that were emptied in it. */
function withNumbers(edited: unknown, before: unknown): unknown {
  if (edited === null && isNumeric(before)) return before
  if (!(edited instanceof Object && before instanceof Object)) return edited
  const fields = Object.entries(edited).map(([name, value]) => [name, withNumbers(value, Reflect.get(before, name))])
  return Array.isArray(edited) ? fields.map(([, value]) => value) : Object.fromEntries(fields)
}

/**
 * Shows held input step by step. A number that was emptied holds up the save only if its field has seen the number, and
 * the field may be one that the input itself brings up.
 */
async function showHeld(edits: Edits, show: (edits: Edits) => void, isWanted: () => boolean) {
  const edited = JSON.stringify(withNumbers(JSON.parse(edits.edited), JSON.parse(edits.before)))
  await nextTick()
  if (edited !== edits.edited && isWanted()) {
    show({ ...edits, edited })
    await nextTick()
  }
  if (isWanted()) show(edits)
}

/**
 * For whatever a person can type into: it asks before it goes, and when a session ends, the same account finds the input
 * again at the next sign-in. Returns how to hold input by the record's name while something else stands in its place.
 */
export function useHeldInput(form: HeldForm) {
  const { of, isReady, isChanged, isBusy, stored, current, sentUnread, hasNoSecrets, show, drop } = form
  const place = placeOf(getCurrentInstance())
  const kind = placeOf(getCurrentInstance(), false)
  const name = () => `${place}${of?.() ?? ''}${idsIn(stored())}`
  const isUnsaved = () => isReady() && isChanged()

  function collect() {
    if (!isUnsaved()) return {}
    if (hasNoSecrets) return { [name()]: { before: stored(), edited: current() } satisfies Edits }
    const before: unknown = JSON.parse(stored())
    const withoutNew = (text: string) => withoutSecrets(withFormerSecrets(before, JSON.parse(text)))
    const sent = sentUnread?.()
    const edits = {
      before: withoutSecrets(before),
      edited: withoutNew(current()),
      sentUnread: sent && withoutNew(sent),
    }
    return { [name()]: edits satisfies Edits }
  }
  const holder = useUnsavedInput({
    isChanged: () => !isBusy?.() && isUnsaved(),
    isSaving: () => !!isBusy?.() && isUnsaved(),
    drop,
    collect,
  })

  let isOtherRecord = false
  watch(
    () => isReady() && of?.(),
    (record) => {
      if (!record) return
      const last = holder.lastRecords.get(kind)
      isOtherRecord = !!last && last !== record
      holder.lastRecords.set(kind, record)
    },
    { immediate: true },
  )
  // Not only at the start: a save that fails after its record was left gives the input back, also to a form in sight.
  watch(
    () => isReady() && holder.holds(name()) && name(),
    (open) => {
      if (!open) return
      void show(holder.take(open) as Edits, open)
      // After a look at another tab, people still know what they have typed.
      if (isOtherRecord) notifyWarning(restoredNotice)
    },
    { immediate: true },
  )
  return { name, hold: (formerName: string, edits: Edits) => holder.hold(formerName, edits) }
}

/**
 * For a form that holds its input in an object of its own. Call what it returns when the input was sent, or was put there by
 * the screen; give it what was sent where people can type on meanwhile. `of` names what the input is for, if the same form
 * serves several.
 */
export function useHeldDraft(draft: () => object, of?: () => unknown, rules?: MergeRules) {
  const current = () => JSON.stringify(draft())
  const settled = ref(current())
  useHeldInput({
    of,
    isReady: () => true,
    isChanged: () => current() !== settled.value,
    stored: () => settled.value,
    current,
    show({ before, edited }) {
      const shown = draft()
      const { merged, hasConflict } = mergeChanges<object>(shown, JSON.parse(before), JSON.parse(edited), rules)
      Object.assign(shown, merged)
      if (hasConflict) notifyWarning(conflictNotice)
    },
  })
  return (sent = draft()) => void (settled.value = JSON.stringify(sent))
}

/** For a record's form. Its input also outlives another tab, card or record that takes the form's place. */
export function useHeldRecord<Stored extends object>(state: RecordState<Stored>) {
  const { record, stored, ready, changed, busy } = state
  // A choice that was cleared is undefined, which JSON would leave out.
  const current = () => JSON.stringify(record.value, (_, value: unknown) => value ?? null)
  const edits = (): Edits => ({ before: stored.value, edited: current(), sentUnread: state.sentUnread() })

  const { name, hold } = useHeldInput({
    of() {
      const record = state.of?.()
      return record && typeof record === 'object' ? (record as { id?: unknown }).id : record
    },
    isReady: () => ready.value,
    isChanged: () => changed.value,
    isBusy: () => busy.value,
    stored: () => stored.value,
    current,
    sentUnread: state.sentUnread,
    async show(edits, shown) {
      let typed: Stored | undefined
      const layOver = (edits: Edits) => {
        // The numbers of the first step aren't input, and may be those of other rows.
        record.value = typed ??= record.value
        state.layOver(edits)
      }
      await showHeld(edits, layOver, () => name() === shown)
      if (name() !== shown) hold(shown, edits)
    },
    drop() {
      if (!busy.value && changed.value) record.value = JSON.parse(stored.value) as Stored
    },
  })

  // Without the input itself: collecting that at each key would hold up the typing in a large record.
  const shown = () => (ready.value ? { of: state.of?.(), name: name(), sentUnread: state.sentUnread() } : undefined)
  async function holdShown(form: ReturnType<typeof shown>) {
    if (!form) return
    const typed = { ...edits(), sentUnread: form.sentUnread }
    if (isUnchanged(typed)) return
    const save = state.saving()
    // A save of the record before may still run.
    const unsaved = save && save.of === form.of ? await editsAfter(save, typed) : typed
    if (!isUnchanged(unsaved)) hold(form.name, unsaved)
  }
  /** What is unsaved after a save: only what was typed during it, or everything if it failed. */
  async function editsAfter({ sent, isSaved }: Saving, edits: Edits): Promise<Edits> {
    return { ...edits, before: (await isSaved) ? sent : edits.before, sentUnread: sent }
  }
  let latest = shown()
  watch(shown, (now) => (latest = now))
  // Synchronous: the form still holds the input, and the next record may arrive before it is drawn again.
  watch(ready, (isReady) => isReady || void holdShown(latest), { flush: 'sync' })
  onBeforeUnmount(() => void holdShown(shown()))
}
