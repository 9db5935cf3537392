// @vitest-environment happy-dom
import { createApp, h, ref } from 'vue'
import fc from 'fast-check'
import { expect, it, vi } from 'vitest'
import { isSame } from '@/core/merge'
import { notifyWarning } from '@/core/notice'
import { useRecord } from '@/core/record'
import { LostAnswer, RequestError } from '@/core/request'
import { deepClone } from '@/core/tools'
import { provideFormHolder } from '../overlays/unsavedInput'
import { useHeldRecord } from './heldInput'

// Turns notifyWarning into a spy, so that a save can tell from its calls whether the person was
// warned.
vi.mock('@/core/notice')

interface Key {
  id: number
  /** Its own for good. */
  name: string
  fee: number
}
interface Account {
  id: number
  title: number
  provider: number
  number: number
  secret: number
  keys: Key[]
}
/**
 * Also the list that random typing picks from. The title is in no tied pair, so it may be written
 * whatever another window did to the rest.
 */
const fields = ['title', 'provider', 'number', 'secret'] as const
/** With another provider they would be another account. */
const tied = [
  ['provider', 'number'],
  ['provider', 'secret'],
] as const

type Edit =
  | { do: 'type'; field: (typeof fields)[number]; value: number }
  | { do: 'type a fee'; row: number; value: number }
  | { do: 'add' | 'remove' | 'move'; row: number }
/** "leave" is a look at the other account. */
type Meanwhile = Edit | { do: 'leave' }
/**
 * "lost on the way" never reaches the back end, while "lost on the way back" is stored. The window
 * gets the same LostAnswer for both and can't tell them apart.
 */
type Answer = 'saved' | 'refused' | 'lost on the way' | 'lost on the way back'
type Step =
  | Edit
  | { do: 'save'; answer: Answer; meanwhile?: Meanwhile }
  | { do: 'choose'; id: number }
  | { do: 'come back to the tab' }

const is = <Name extends string>(...names: Name[]) => fc.constantFrom(...names)
const row = fc.nat(3)
/**
 * So few values make the two windows often type the same one, or one that is already stored: each
 * account starts with 1 everywhere.
 */
const value = fc.integer({ min: 1, max: 3 })
const edit: fc.Arbitrary<Edit> = fc.oneof(
  fc.record({ do: is('type'), field: is(...fields), value }),
  fc.record({ do: is('type a fee'), row, value }),
  fc.record({ do: is('add', 'remove', 'move'), row }),
)
const answer = is('saved', 'saved', 'refused', 'lost on the way', 'lost on the way back')
const step: fc.Arbitrary<Step> = fc.oneof(
  { weight: 5, arbitrary: edit },
  {
    weight: 3,
    arbitrary: fc.record(
      { do: is('save'), answer, meanwhile: fc.oneof(edit, fc.record({ do: is('leave') })) },
      { requiredKeys: ['do', 'answer'] },
    ),
  },
  { weight: 1, arbitrary: fc.record({ do: is('choose'), id: fc.constantFrom(1, 2) }) },
  { weight: 1, arbitrary: fc.record({ do: is('come back to the tab') }) },
)

/**
 * setImmediate fires after the pending promise callbacks have run, so loads and watchers have
 * caught up by then.
 */
const settled = () => new Promise((resolve) => setImmediate(resolve))
/**
 * Names of the first list, in its order, that the second has too. Called both ways round, it
 * compares the order of the shared rows alone.
 */
const namesIn = (keys: readonly Key[], others: readonly Key[]) =>
  keys.map(({ name }) => name).filter((name) => others.some((other) => other.name === name))

/** The places of an account that differ, with what stands there now. */
function changesTo(now: Account, before: Account): [place: string, value: unknown][] {
  // Rows count by name, not id, because a new row has id 0 in the form and another id once stored.
  // Each fee becomes a place of its own, and the place of a removed row reads undefined.
  const placesOf = ({ keys, id: _, ...account }: Account) => ({
    ...account,
    ...Object.fromEntries(keys.map(({ name, fee }) => [name, fee])),
  })
  const [are, were]: Record<string, unknown>[] = [placesOf(now), placesOf(before)]
  const changes = Object.keys({ ...were, ...are })
    .filter((place) => are![place] !== were![place])
    .map((place): [string, unknown] => [place, are![place]])
  // Adding or removing a row is no reordering. From 1.1, 1.2 to 1.2, new 1, 1.1 the shared names
  // go from [1.1, 1.2] to [1.2, 1.1], which adds an "order" entry.
  const order = namesIn(now.keys, before.keys)
  return isSame(order, namesIn(before.keys, now.keys)) ? changes : [...changes, ['order', order]]
}
/**
 * Against an account with nothing in it every place counts as changed, so any value can be looked
 * up. "order" can't: no rows are shared.
 */
const valueAt = (account: Account, place: string) =>
  changesTo(account, { keys: [] } as never).find(([at]) => at === place)?.[1]

/**
 * Both windows of a story work on one back end. Reads and writes clone, so a window can change
 * what is stored only through write. Rows sent with id 0 get ids from 101 up, clear of the first
 * ones (11, 12, 21, 22).
 */
function createBackEnd() {
  let lastId = 100
  const accounts = [1, 2].map((id): Account => ({
    ...{ id, title: 1, provider: 1, number: 1, secret: 1 },
    keys: [1, 2].map((at) => ({ id: id * 10 + at, name: `${id}.${at}`, fee: 1 })),
  }))
  return {
    read: (id: number) => structuredClone(accounts[id - 1]!),
    write(sent: Account) {
      const keys = sent.keys.map((key) => ({ ...key, id: key.id || ++lastId }))
      accounts[sent.id - 1] = structuredClone({ ...sent, keys })
    },
  }
}

/**
 * Counted across windows and stories, so that two new rows never share a name, which is what rows
 * are compared by.
 */
let lastName = 0
/** A window with one form, and what its person has touched since each account was last saved here. */
function openWindow(backEnd: ReturnType<typeof createBackEnd>) {
  const id = ref(1)
  const touched: Record<number, Set<string>> = { 1: new Set(), 2: new Set() }
  const made = new Set<string>()
  /** What was stored without an answer. Another window may rightly have changed it since. */
  let arrived: Account | undefined
  // Set by save() before the record is saved, and read by write() while that save runs.
  let save = { answer: 'saved' as Answer, meanwhile: undefined as Meanwhile | undefined, pressed: backEnd.read(1) }

  async function write(sent: Account) {
    // Compared with what is stored now, not with what this window loaded. An old value sent over
    // the other window's change therefore shows up as a change that nobody here touched.
    const changes = changesTo(sent, backEnd.read(sent.id)).map(([place]) => place)
    expect([...touched[sent.id]!], 'only what was touched is written').toEqual(expect.arrayContaining(changes))
    expect(new Set(sent.keys.map(({ name }) => name)).size, 'a new row is stored once').toBe(sent.keys.length)
    // If window A stored provider 2 and window B, still showing provider 1, saves number 3, then
    // sending provider 2 with number 3 fails here: B's person saw 1 with 3.
    for (const pair of tied.filter((pair) => pair.some((field) => changes.includes(field))))
      expect(
        pair.map((field) => sent[field]),
        'only a pair that was seen is written',
      ).toEqual(pair.map((field) => save.pressed[field]))
    // A refusal ends here, so nothing is stored and the meanwhile step doesn't happen. Otherwise
    // that step comes after the storing and before the answer, when the form and the stored record
    // can drift apart.
    if (save.answer === 'refused') throw new RequestError('refused')
    if (save.answer !== 'lost on the way') backEnd.write(sent)
    if (save.answer === 'lost on the way back') arrived = sent
    if (save.meanwhile?.do === 'leave') id.value = 3 - id.value
    else if (save.meanwhile) change(save.meanwhile)
    await settled()
    if (save.answer !== 'saved') throw new LostAnswer('')
  }
  // The loader reads the id when it runs, so changing the id is how a window turns to the other
  // account.
  const state = useRecord<Account>(async () => ({ item: backEnd.read(id.value) }), write, { of: () => id.value, tied })
  const Form = { name: 'Form', setup: () => useHeldRecord(state), render: () => null }
  const app = createApp({ name: '/screen', setup: () => void provideFormHolder(), render: () => h(Form) })
  app.mount(document.createElement('div'))

  function change(edit: Edit) {
    const form = state.record.value
    const touch = (place: string) => touched[id.value]!.add(place)
    if (edit.do === 'type') {
      form[edit.field] = edit.value
      return touch(edit.field)
    }
    if (edit.do === 'add') {
      const name = `new ${++lastName}`
      made.add(name)
      form.keys = [...form.keys, { id: 0, name, fee: 1 }]
      return touch(name)
    }
    // The row number can exceed the rows there are: 3 with two rows gives 1. With no rows left
    // nothing is found and the edit is skipped.
    const key = form.keys[edit.row % (form.keys.length || 1)]
    // While its maker has no answer, a new row that somebody else has changed can't be told from another one.
    if (!key || (edit.do === 'type a fee' && !key.name.includes('.') && !made.has(key.name))) return
    const others = form.keys.filter((other) => other !== key)
    if (edit.do === 'type a fee') key.fee = edit.value
    else form.keys = edit.do === 'move' ? [key, ...others] : others
    // A removed row is touched under its name, as changesTo reports it. Touching more than really
    // changed, such as moving the first row to the front, does no harm, since changes need only be
    // among the touched places.
    touch(edit.do === 'move' ? 'order' : key.name)
  }

  return {
    change,
    close: () => app.unmount(),
    async save({ answer, meanwhile }: Pick<typeof save, 'answer'> & { meanwhile?: Meanwhile }) {
      // Copied before saving, because the meanwhile step can change the form while the save runs.
      const pressed = deepClone(state.record.value)
      const typed = changesTo(pressed, JSON.parse(state.stored.value) as Account).filter(([place]) => place !== 'order')
      const before = touched[pressed.id]!
      touched[pressed.id] = new Set(before)
      save = { answer, meanwhile, pressed }
      vi.mocked(notifyWarning).mockClear()
      const saved = await state.save()
      await settled()
      // The meanwhile step may have left for the other account; the checks below need the saved
      // one on screen again.
      id.value = pressed.id
      await settled()

      const isTold = vi.mocked(notifyWarning).mock.calls.length > 0
      // After a successful save the typed values must be in the back end, after a failed one still
      // in the form.
      const place = saved ? backEnd.read(pressed.id) : state.record.value
      // A value that was stored without an answer is no longer demanded: if fee 3 arrived that way
      // and the other window then saved 2, showing 2 is right.
      const wanted = typed.filter(([at, value]) => !arrived || valueAt(arrived, at) !== value)
      const isTypedOn = meanwhile && meanwhile.do !== 'leave'
      if (!isTold && !isTypedOn)
        for (const [at, value] of wanted) expect([at, valueAt(place, at)], 'nothing typed is lost').toEqual([at, value])
      if (saved && !isTypedOn) {
        // Only a confirmed save with no typing during it resets this. After a lost answer the same
        // places may still be written again.
        touched[pressed.id]!.clear()
        expect(changesTo(state.record.value, place), 'what is shown is stored').toEqual([])
      }
    },
    async choose(wanted: number) {
      id.value = wanted
      await settled()
    },
    async comeBack() {
      await state.load()
      await settled()
      // Loading again must take over the other window's changes wherever this one touched nothing.
      const changes = changesTo(state.record.value, backEnd.read(id.value)).map(([place]) => place)
      expect([...touched[id.value]!], 'only what was typed differs from what is stored').toEqual(
        expect.arrayContaining(changes),
      )
    },
  }
}

it('two windows on one record lose nothing typed, write nothing untouched and show what is stored', async () => {
  // The first number picks the window. Size "max" lets stories grow to 20 steps, where the default
  // would favour short ones.
  const story = fc.array(fc.tuple(fc.nat(1), step), { minLength: 4, maxLength: 20, size: 'max' })
  await fc.assert(
    fc.asyncProperty(story, async (story) => {
      const backEnd = createBackEnd()
      const windows = [openWindow(backEnd), openWindow(backEnd)]
      await settled()
      for (const [at, step] of story) {
        const window = windows[at]!
        if (step.do === 'save') await window.save(step)
        else if (step.do === 'choose') await window.choose(step.id)
        else if (step.do === 'come back to the tab') await window.comeBack()
        else window.change(step)
      }
      for (const window of windows) window.close()
    }),
    { seed: 60, numRuns: 400 },
  )
})
