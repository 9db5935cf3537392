import { onScopeDispose, shallowReactive } from 'vue'
import { choiceBox } from '@/core/confirm'
import { draftPrefix, storeText } from '@/core/fullStorage'
import { notifyWarning } from '@/core/notice'
import { keepInWindow, readJson } from '@/core/storedJson'
import { parseTime } from '@/core/time'
import { randomId } from '@/core/tools'
import { store } from '@/store'
import { isWindowOpen, windowName } from './openWindows'

// What is written and not saved is kept in this browser. The drafts of a record lie over each other, in steps of one or more
// layers, and the last one shows. There are two ways back:
// - "弃用" takes back the last step: what the assistant has written, with all that was typed over it.
// - "不保存" takes back the last layers of that step: what was typed in the editor that closes.

/** One layer. */
export interface Draft {
  /** The changed fields of its record. The text is `content`. */
  fields: Record<string, unknown>
  /**
   * The record as it was stored when somebody last typed, with a fingerprint for its text. A save without an answer leaves two
   * of them, and a record that couldn't be read none.
   */
  known?: readonly { content: string }[]
  /** In milliseconds. */
  time: number
  /** The assistant is still writing the text, or was cut off before its end. */
  text?: 'growing' | 'cut'
  /** The assistant's task that wrote it. */
  task?: string
  /** The fields that a person has typed since the assistant wrote the text. */
  edited?: string[]
  /** What lies below it is another text, which the assistant came upon. */
  coversOther?: boolean
  /** The editor in which it was typed. It isn't stored: what is found again belongs to none. */
  by?: object
}

const lifetime = 24 * 60 * 60_000

/** A draft belongs to the account that wrote it: every key is made by this. */
export const ownDraftKey = (name: string) => `${store.state.app.source}/${store.state.admin.id} ${name}`

/** The keys of the drafts that forms of this page have now, or that are being saved. */
const heldKeys = new Set<() => string>()
/** No other form on a new record gets this key until the returned function is called. */
export function holdDraftKey(key: () => string) {
  heldKeys.add(key)
  return () => void heldKeys.delete(key)
}
/** Holds it as long as the form exists. */
export const useDraftKey = (key: () => string) => onScopeDispose(holdDraftKey(key))

/** Nothing, where the browser forbids it. */
function storage() {
  try {
    return localStorage
  } catch {
    return undefined
  }
}

/** Has an entry in the storage, named after the record and the window. That holds the last layer. */
interface Step {
  name: string
  layers: readonly Draft[]
  /** The storage had no room for it. */
  isUnstored?: boolean
}
/** Numbers the entries: two may have been written at the same time. */
let latestEntry = Date.now()
const numberOf = (name: string) => Number(name.split('|')[2])
/** The entries of one record in one window. */
const stackOf = (name: string) => name.split('|', 2).join('|')
const ownStack = (key: string) => `${draftPrefix}${key}|${windowName}`
const ownerOf = (stack: string) => stack.split('|')[1]!
const keyOf = (name: string) => name.slice(draftPrefix.length).split('|')[0]!
/** The keys of new records differ from that of their kind by a name. */
const kindOf = (key: string) => key.replace(/#\w*$/, '')

/** By key, the drafts of this window. */
const drafts = shallowReactive(new Map<string, Step[]>())
const stepsOf = (key: string) => drafts.get(key) ?? []
const shownIn = (step?: Step) => step?.layers.at(-1)
// Three ways to a draft: `knownDraft` looks into this page's memory, `ownDraft` also into what this window has stored, and
// `findDraft` also into what closed windows have left. The last two bring what they find into memory.

/** Reactive, like the next ones. */
export const knownDraft = (key: string) => shownIn(stepsOf(key).at(-1))
/** What stood there before the assistant wrote. */
export const formerDraft = (key: string) => shownIn(stepsOf(key).at(-2))
/** What a task of the assistant has written, wherever it waits. */
export const draftBy = (task: string) =>
  [...drafts.values()]
    .flat()
    .map(shownIn)
    .filter((draft) => draft?.task === task)
    .at(-1)
/** The layers of the last step. */
export const layersOf = (key: string): readonly Draft[] => stepsOf(key).at(-1)?.layers ?? []

const isFresh = (draft?: Partial<Draft> | null): draft is Draft =>
  !!draft?.fields && Date.now() - (draft.time ?? 0) < lifetime

function stored(name: string): Draft | undefined {
  const draft = readJson<Draft>(() => storage()?.getItem(name))
  return isFresh(draft) || ownerOf(stackOf(name)) === windowName ? draft : undefined
}

/** The oldest first. Those that nobody will be offered any more are removed. */
function storedEntries() {
  const entries: { name: string; draft: Draft }[] = []
  for (const name of Object.keys(storage() ?? {}).filter((one) => one.startsWith(draftPrefix))) {
    const draft = stored(name)
    if (draft) entries.push({ name, draft })
    else storage()?.removeItem(name)
  }
  return entries.sort((one, other) => one.draft.time - other.draft.time || numberOf(one.name) - numberOf(other.name))
}

function removeStack(stack: string) {
  for (const name of Object.keys(storage() ?? {})) if (stackOf(name) === stack) storage()?.removeItem(name)
}

/** Returns whether there was room for it. */
function write(name: string, draft: Draft) {
  // A text that is still being written is stored as cut off: once the page has gone, nobody finishes it.
  if (storeText(name, JSON.stringify({ ...draft, by: undefined, text: draft.text && 'cut' }))) return true
  // An older state is worse than none.
  storage()?.removeItem(name)
  return false
}

// A text may stand here for days, while other windows clear up what is old.
globalThis.addEventListener?.('pagehide', () => {
  for (const step of [...drafts.values()].flat()) write(step.name, shownIn(step)!)
})

function storeStep(key: string, below: readonly Step[], layers: readonly Draft[], replaced?: Step) {
  // The assistant may go on with one that was given up.
  if (isNewKey(key) && !newKeys.includes(key)) setNewKeys([key, ...newKeys])
  const name = replaced?.name ?? `${ownStack(key)}|${++latestEntry}`
  const isUnstored = !write(name, layers.at(-1)!)
  if (isUnstored && !replaced?.isUnstored) notifyWarning('浏览器存不下草稿，刷新或关闭窗口后会丢失，请及时保存')
  drafts.set(key, [...below, { name, layers, isUnstored }])
}
/** Over what stands there. */
export const addStep = (key: string, layers: readonly Draft[]) => storeStep(key, stepsOf(key), layers)
/** In place of the last step. */
export function replaceStep(key: string, layers: readonly Draft[]) {
  const steps = stepsOf(key)
  if (layers.length) storeStep(key, steps.slice(0, -1), layers, steps.at(-1))
  else dropStep(key)
}
/** In place of the last layer. */
export const storeDraft = (key: string, draft: Draft) => replaceStep(key, [...layersOf(key).slice(0, -1), draft])

/** Gives up the last step: the one below shows again. */
export function dropStep(key: string) {
  const below = [...stepsOf(key)]
  const dropped = below.pop()
  if (dropped) storage()?.removeItem(dropped.name)
  if (below.length) drafts.set(key, below)
  else drafts.delete(key)
}

/** With all that lies below. */
export function moveDraft(key: string, to: string) {
  const moved = stepsOf(key)
  removeDraft(key)
  for (const { layers } of moved) addStep(to, layers)
}

/** A new record was saved with this text. Another one that it covered waits for whoever begins the next record. */
export function leaveCovered(key: string, text: string) {
  const steps = stepsOf(key)
  const cover = steps.map((step) => !!shownIn(step)?.coversOther).lastIndexOf(true)
  const covered = steps.slice(0, Math.max(0, cover))
  const left = shownIn(covered.at(-1))?.fields.content
  if (left === undefined || left === text) return
  const next = keyNamed(key)
  for (const { layers } of covered) addStep(next, layers)
}

export function removeDraft(key: string) {
  drafts.delete(key)
  removeStack(ownStack(key))
}

/**
 * It isn't shown now, but found at the next opening, and until then what is typed is another draft. What the storage doesn't
 * take stays here.
 */
export function setDraftAside(key: string) {
  if (stepsOf(key).some(({ isUnstored }) => isUnstored)) return
  const aside = keyNamed(key)
  moveDraft(key, aside)
  endDraftKey(aside)
  drafts.delete(aside)
}

const newKeysName = 'drafts-new'
/**
 * The keys of this window's new records, the one that was opened last at the end. Each has a name of its own until it is saved
 * or given up, also over a reload.
 */
let newKeys = readJson<string[]>(() => sessionStorage.getItem(newKeysName), [])
function setNewKeys(keys: string[]) {
  newKeys = keys
  keepInWindow(newKeysName, keys)
}
const isNewKey = (key: string) => key !== kindOf(key)

const keyNamed = (kind: string) => `${kindOf(kind)}#${randomId(8)}`
/** For another new record of the kind that the key has, or is. */
export function nextDraftKey(key: string) {
  const next = keyNamed(key)
  setNewKeys([...newKeys, next])
  return next
}
/** Whoever begins a new record goes on with the text that he has left last, or else with the last blank one. */
export function newDraftKey(kind: string) {
  const held = [...heldKeys].map((key) => key())
  const free = newKeys.filter((key) => kindOf(key) === kind && !held.includes(key))
  const written = [...drafts.keys(), ...storedEntries().map(({ name }) => keyOf(name))]
  const left = free.filter((key) => written.includes(key)).at(-1) ?? free.at(-1)
  if (!left) return nextDraftKey(kind)
  setNewKeys([...newKeys.filter((key) => key !== left), left])
  return left
}
/** Its record was saved or given up. */
export const endDraftKey = (ended: string) => setNewKeys(newKeys.filter((key) => key !== ended))

/** This window's, also after a reload. */
export function ownDraft(key: string): Draft | undefined {
  takeOver(key, ownStack(key))
  return knownDraft(key)
}

/**
 * The one that this window has had, or else the newest that nobody has open: its window was closed. To be asked for before the
 * record is shown: found later, it would replace what has been typed until then.
 */
export async function findDraft(key: string): Promise<Draft | undefined> {
  const own = ownDraft(key)
  if (own) return own
  const isOwn = (stack: string) => ownerOf(stack) === windowName
  const left = storedEntries()
    .map(({ name }) => stackOf(name))
    .filter((stack) => kindOf(keyOf(stack)) === kindOf(key) && !(isOwn(stack) && newKeys.includes(keyOf(stack))))
    .reverse()
  // All are asked at once, as each takes a moment to answer, and heard from the newest text on.
  const windows = new Set(left.map(ownerOf))
  const isOpen = new Map(Array.from(windows, (one) => [one, isWindowOpen(one)]))
  for (const stack of left) {
    if (drafts.has(key)) break
    if (isOwn(stack) || !(await isOpen.get(ownerOf(stack)))) takeOver(key, stack)
  }
  return knownDraft(key)
}

function takeOver(key: string, stack: string) {
  // Something may have been written while other windows were asked.
  if (drafts.has(key)) return
  const taken = storedEntries().filter(({ name }) => stackOf(name) === stack)
  for (const { name } of taken) storage()?.removeItem(name)
  for (const { draft } of taken) addStep(key, [draft])
}

export function fingerprintOf(html: string) {
  // A back end may tidy white space at any save.
  const text = html.replace(/\s+/g, '')
  return `${text.length} ${[...text].reduce((hash, sign) => (hash * 31 + sign.codePointAt(0)!) | 0, 0)}`
}

/** The text from which a draft was begun has been changed since, by another person or in another window. */
export const isOutdated = ({ known, fields }: Draft, text: string) =>
  fields.content !== undefined &&
  fields.content !== text &&
  !known?.some(({ content }) => content === fingerprintOf(text))

/** What was typed in other fields stays. */
function dropText(key: string, { fields: { content: _, ...fields }, ...draft }: Draft) {
  removeDraft(key)
  if (Object.keys(fields).length) storeDraft(key, { ...draft, fields, text: undefined })
}

/** Whether a draft shall undo what others have written since. A text that is given up for that is gone. */
export async function isWantedBack(key: string, draft: Draft, title?: string) {
  const time = parseTime(new Date(draft.time), '{h}:{i}')
  const answer = await choiceBox(`这段内容在 ${time} 的草稿之后被修改过，要换成草稿吗？`, {
    title,
    confirm: '换成草稿',
    cancel: '保留新内容',
  })
  if (knownDraft(key) !== draft) return false
  if (answer === 'cancel') dropText(key, draft)
  if (answer === 'close') setDraftAside(key)
  return answer === 'confirm'
}
