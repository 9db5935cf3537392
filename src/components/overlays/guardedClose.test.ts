// @vitest-environment happy-dom
import { ElButton } from 'element-plus'
import fc from 'fast-check'
import { createApp, defineComponent, reactive, toRef, type App } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { closeLater } from '@/core/newest'
import { RequestError } from '@/core/request'
import AskButton from '../actions/AskButton.vue'
import BusyButton from '../actions/BusyButton.vue'
import { installGlobals } from '../globals/globals'
import { manageDialogFocus } from './dialogFocus'
import PageDialog from './PageDialog.vue'

vi.mock('@/core/notice')
/** Answers the question about unsaved input, while it stands. */
let answerQuestion: ((drops: boolean) => void) | undefined
vi.mock('@/core/confirm', () => ({
  // The promise stays open until a test calls `answerQuestion`, so a story can look at the dialog
  // while the question stands.
  confirmBox: () =>
    new Promise<boolean>((resolve) => {
      // Clears itself before it resolves, so that `answerQuestion` is set exactly while a question
      // waits.
      answerQuestion = (drops) => {
        answerQuestion = undefined
        resolve(drops)
      }
    }),
}))

/**
 * Moves the fake clock by 300 ms and lets promise callbacks run in between, so delayed work such
 * as the `setTimeout` in `begin` is done before the next step.
 */
const settle = () => vi.advanceTimersByTimeAsync(300)
const field = () => document.querySelector<HTMLInputElement>('.el-dialog input')!
let clientX = 0
async function click(text: string) {
  const button = [...document.querySelectorAll('button')].find((one) => one.textContent.trim() === text)!
  button.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1, clientX: (clientX += 100) }))
  await settle()
}
async function type(text: string) {
  // Code that sets `value` causes no events. `beforeinput` goes out before the text changes, as in
  // a browser, and `input` afterwards lets `v-model` take the text over.
  field().dispatchEvent(new Event('beforeinput', { bubbles: true }))
  field().value = text
  field().dispatchEvent(new Event('input', { bubbles: true }))
  await settle()
}
async function escape() {
  // Sent from the document, which has no `closest`; passEscapeOn therefore lets it go by and it
  // reaches the dialog's own listener.
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', code: 'Escape', bubbles: true }))
  await settle()
}

let app: App
/** A dialog with a save of its own, an action on one of its rows, and a look-up. */
function show() {
  const answers: Record<string, ((isRefused?: boolean) => Promise<unknown>) | undefined> = {}
  // Begins a request that stays open until the test calls its entry in `answers`: with true it is
  // refused, otherwise it succeeds. The entry is removed first, so its presence means that the
  // request is still running.
  const ask = (name: string) =>
    new Promise<void>((resolve, reject) => {
      answers[name] = (isRefused) => {
        answers[name] = undefined
        if (isRefused) reject(new RequestError('refused'))
        else resolve()
        return settle()
      }
    })
  const state = reactive({
    isOpen: false,
    text: '',
    answers,
    open: () => Object.assign(state, { isOpen: true, text: '' }),
    async save(name: string) {
      // Taken before the wait, so it belongs to the opening in which the save began. A refusal
      // throws at the `await`, and the dialog stays open.
      const close = closeLater(toRef(state, 'isOpen'))
      await ask(name)
      close()
    },
    ask,
  })
  app = createApp(
    defineComponent({
      components: { AskButton, BusyButton, ElButton, PageDialog },
      setup: () => ({ state }),
      template: `<PageDialog v-model="state.isOpen">
        <form class="el-form" @submit.prevent><input v-model="state.text" /></form>
        <BusyButton link type="danger" @click="state.ask('row')">remove</BusyButton>
        <BusyButton @click="state.ask('read')">look up</BusyButton>
        <template #footer>
          <el-button @click="state.isOpen = false">cancel</el-button>
          <AskButton @confirm="state.save('reverse')">reverse</AskButton>
          <BusyButton type="primary" @click="state.save('save')">save</BusyButton>
        </template>
      </PageDialog>`,
    }),
  )
  installGlobals(app)
  app.mount(document.body.appendChild(document.createElement('div')))
  return state
}
// Called once for all tests, because it adds listeners to the document and wraps
// `focusableStack.remove`.
manageDialogFocus()
beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  app.unmount()
  document.body.replaceChildren()
  vi.useRealTimers()
})

const steps = [
  'open',
  'type',
  'save',
  'answer',
  'refuse',
  'remove',
  'look up',
  'row',
  'read',
  'escape',
  'cancel',
] as const

it('Escape asks about input, unless it is being sent: then the dialog waits for the answer', async () => {
  // Each story has up to 14 random steps, and `drops` is the one answer given to every question in
  // it. Steps that make no sense at that moment are skipped.
  await fc.assert(
    fc.asyncProperty(fc.array(fc.constantFrom(...steps), { maxLength: 14 }), fc.boolean(), async (story, drops) => {
      const state = show()
      /** What people expect. */
      const expected = { isOpen: false, text: '', isAsked: false }
      /** Whether the dialog was closed by hand since the save began. */
      let isLeft = false
      for (const step of story) {
        const isSending = !!state.answers.save
        if (step === 'answer' || step === 'refuse') {
          if (!isSending) continue
          // After save, cancel and open, the late answer belongs to the earlier opening and must
          // leave the new one alone.
          if (step === 'answer' && !isLeft) expected.isOpen = false
          await state.answers.save!(step === 'refuse')
        } else if (step === 'row' || step === 'read') await state.answers[step]?.()
        else if (step === 'open') {
          if (expected.isOpen) continue
          Object.assign(expected, { isOpen: true, text: '' })
          state.open()
          await settle()
        } else if (!expected.isOpen) continue
        else if (step === 'type') {
          expected.text += 'a'
          await type(expected.text)
        } else if (step === 'escape') {
          await escape()
          // With "a" typed, Escape asks; with "a" typed and a save under way it doesn't, and the
          // dialog stays. With nothing typed and nothing being saved it closes at once.
          expect(!!answerQuestion).toBe(!isSending && !!expected.text)
          if (!isSending) expected.isOpen = !!expected.text && !drops
          answerQuestion?.(drops)
          await settle()
        } else {
          // A click on save while one is being sent begins no new save, so what was noted about
          // leaving the first one still holds.
          if (step === 'save' && !isSending) isLeft = false
          if (step === 'cancel') {
            // The footer's cancel closes without a question, even with input and even during a
            // save.
            expected.isOpen = false
            isLeft = true
          }
          await click(step)
        }
        // The step is on both sides only so that a failure names it.
        expect([step, state.isOpen, state.text]).toEqual([step, expected.isOpen, expected.text])
      }
      // Requests still open are answered and the page is cleared here, since `afterEach` runs once
      // after all the stories and not between them.
      for (const answer of Object.values(state.answers)) await answer?.()
      app.unmount()
      document.body.replaceChildren()
    }),
    { numRuns: 200, seed: 1 },
  )
})

it('a save that was confirmed in a question holds its dialog, too', async () => {
  const state = show()
  state.open()
  await settle()
  await type('a')
  await click('reverse')
  // This button belongs to the question and not to the dialog's footer, yet the save it starts
  // must count as the dialog's own.
  await click('确定')
  expect(state.answers.reverse).toBeDefined()
  await escape()
  // `answerQuestion` is undefined because Escape was ignored, not because the question was
  // answered.
  expect([state.isOpen, answerQuestion]).toEqual([true, undefined])
  await state.answers.reverse!()
  expect(state.isOpen).toBe(false)
})
