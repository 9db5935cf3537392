// @vitest-environment happy-dom
import { createApp, h, nextTick, shallowRef, type App } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { notifyWarning } from '@/core/notice'
import { LostAnswer, RequestError } from '@/core/request'
import { installGlobals } from '../globals/globals'
import { windowInput } from '../overlays/unsavedInput'
import { balanceAdjustKinds } from './balanceChange'
import BalanceDrawer from './BalanceDrawer.vue'

// Vitest lifts this above the imports, so the drawer gets the mocked notifyWarning, whose calls
// the first test counts.
vi.mock('@/core/notice')

let app: App | undefined
// The body is emptied as well, since `shown` reads the first drawer in the document and would find
// one left by an earlier test.
afterEach(() => {
  app?.unmount()
  document.body.replaceChildren()
})

/**
 * A timer fires only after the promise callbacks already waiting, so a balance that is read at
 * once has arrived by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))
const shown = (text: string) => document.querySelector('.el-drawer')!.textContent.includes(text)
let clientX = 0
async function press(text: string) {
  const buttons = () => [...document.querySelectorAll('button')].filter((one) => one.textContent.trim() === text)
  // The box that asks is loaded when it is needed first.
  await vi.waitFor(() => expect(buttons()).not.toEqual([]))
  // Each press lands 100 pixels further right than the last, so two in a row don't share a place
  // as the halves of a double click do.
  buttons()[0]!.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1, clientX: (clientX += 100) }))
  await settle()
}
/**
 * Setting `value` from code fires nothing, so the events of typing and of leaving the field are
 * sent by hand.
 */
async function type(amount: number) {
  const box = document.querySelector<HTMLInputElement>('.amount input')!
  box.value = String(amount)
  for (const name of ['input', 'change', 'focusout', 'blur']) box.dispatchEvent(new FocusEvent(name, { bubbles: true }))
  await nextTick()
}

/**
 * Mounts the drawer with the one kind whose id is given. The returned ref holds what the drawer
 * was opened for and becomes undefined once it closes, which is how the tests see that.
 */
function openDrawer(
  kind: number,
  readBalance: (() => Promise<number | undefined>) | undefined,
  save: () => Promise<void>,
  opened: object = { id: 1 },
) {
  const account = shallowRef<object | undefined>(opened)
  app = createApp(() =>
    h(BalanceDrawer<object>, {
      modelValue: account.value,
      'onUpdate:modelValue': (value) => (account.value = value),
      title: '调整余额',
      kinds: balanceAdjustKinds.filter(({ id }) => id === kind),
      readBalance,
      save,
    }),
  )
  installGlobals(app)
  app.mount(document.body.appendChild(document.createElement('div')))
  return account
}

it('a final balance goes only over the one that was shown', async () => {
  let isAskedAtWindowEnd = false
  // Notes during the call itself whether the window counts the input as being saved; afterwards it
  // no longer does.
  const save = vi.fn(async () => void (isAskedAtWindowEnd = windowInput.isSaving()))
  let balance = 10
  const account = openDrawer(3, async () => balance, save)
  await settle()
  expect(shown('￥10.00')).toBe(true)

  await type(50)
  // The balance moves from 10 to 12 behind the open drawer. The first confirmation therefore saves
  // nothing, shows 12 and warns; the second one saves.
  balance = 12
  await press('确认')
  expect([save.mock.calls.length, shown('￥12.00'), vi.mocked(notifyWarning).mock.calls.length]).toEqual([0, true, 1])

  await press('确认')
  expect(save).toHaveBeenCalledExactlyOnceWith({ balance: 50, types: 3, remark: '' }, { id: 1 })
  expect([account.value, isAskedAtWindowEnd, windowInput.isSaving()]).toEqual([undefined, true, false])
})

it('an account whose balance has no amount is not said to be empty', async () => {
  openDrawer(
    1,
    async () => undefined,
    async () => {},
  )
  await settle()
  await type(50)
  // With no known balance, describeChange names the change but leaves out the result, so "变为" is
  // missing.
  expect([shown('当前余额-'), shown('余额将增加 ￥50.00'), shown('变为')]).toEqual([true, true, false])
})

it('cancelling is taken at its word', async () => {
  const account = openDrawer(1, undefined, async () => {})
  await settle()
  await type(50)
  // Nothing answers a question here, so the drawer closes only if the typed 50 raises none.
  await press('取消')
  expect(account.value).toBeUndefined()
})

it('a final balance also goes where the present one may not be read', async () => {
  const save = vi.fn(async () => {})
  // Reading is refused, so there is no shown balance that could have changed, and one confirmation
  // is enough.
  openDrawer(3, () => Promise.reject(new RequestError('forbidden', 40003)), save)
  await settle()
  await type(50)
  await press('确认')
  expect(save).toHaveBeenCalledOnce()
})

it('an amount whose answer was lost is added again only after a question', async () => {
  // Only the first save loses its answer; later ones succeed.
  const save = vi.fn(async () => {}).mockRejectedValueOnce(new LostAnswer('offline'))
  const account = openDrawer(1, async () => 10, save)
  await settle()
  await type(50)
  await press('确认')
  // Another amount would come on top of the first.
  await type(40)
  await press('确认')
  expect([save.mock.calls.length, !!account.value]).toEqual([1, true])
  await press('仍要调整余额')
  expect([save.mock.calls.length, !!account.value]).toEqual([2, false])
})

it('so is that of several accounts, whose balances it may have changed', async () => {
  const save = vi.fn(async () => {}).mockRejectedValueOnce(new LostAnswer('offline'))
  const account = openDrawer(1, undefined, save, [{ id: 7, balance: 10 }])
  await settle()
  await type(50)
  await press('确认')
  // The same account comes back with 60, the 10 it had plus the 50 whose answer was lost. New data
  // must not make the drawer forget that the first save may have worked.
  account.value = [{ id: 7, balance: 60 }]
  await settle()
  await type(50)
  await press('确认')
  expect(save).toHaveBeenCalledOnce()
  await press('仍要调整余额')
  expect(save).toHaveBeenCalledTimes(2)
})
