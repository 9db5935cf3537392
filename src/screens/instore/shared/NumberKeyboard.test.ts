// @vitest-environment happy-dom
import { createApp, h } from 'vue'
import { expect, it, vi } from 'vitest'
import { sleep } from '@/core/tools'
import NumberKeyboard from './NumberKeyboard.vue'

it('takes Enter only from somebody who has seen it', async () => {
  const button = document.body.appendChild(document.createElement('button'))
  const press = (key: string, target: Element = document.body) =>
    target.dispatchEvent(new KeyboardEvent('keydown', { key, keyCode: key === 'Enter' ? 13 : 49, bubbles: true }))
  const submit = vi.fn()
  const app = createApp(() => h(NumberKeyboard, { onSubmit: submit }))
  app.component('ElButton', { render: () => null })
  app.mount(document.createElement('div'))
  press('Enter')
  await sleep(300)
  // The second of two: the first has pressed a button.
  press('Enter', button)
  press('Enter')
  expect(submit).not.toHaveBeenCalled()
  press('1')
  press('Enter')
  expect(submit).toHaveBeenCalledOnce()
  app.unmount()
})
