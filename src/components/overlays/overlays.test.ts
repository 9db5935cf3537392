// @vitest-environment happy-dom
import { ElSelect } from 'element-plus/es/components/select/index.mjs'
import { createApp, h, KeepAlive, nextTick, ref, type Component, type Ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { manageDialogFocus } from './dialogFocus'
import PageDialog from './PageDialog.vue'
import PageDrawer from './PageDrawer.vue'

it.each([
  ['dialog', PageDialog],
  ['drawer', PageDrawer],
] as [string, Component][])('a %s leaves the page with its screen', async (_kind, overlay) => {
  // Stays true when the screen changes: the overlay has to hide because its screen is gone, not
  // because it was told to close.
  const open = ref(true)
  const Screen = {
    render: () =>
      h(
        'div',
        h(
          overlay,
          {
            modelValue: open.value,
            'onUpdate:modelValue': (value: boolean) => {
              open.value = value
            },
            appendToBody: true,
          },
          () => 'inside',
        ),
      ),
  }
  const Next = { render: () => h('div') }
  const isFirst = ref(true)
  // KeepAlive only sets the first screen aside without unmounting it, so the overlay, which is
  // drawn in the body, isn't removed along with it.
  const app = createApp({ render: () => h(KeepAlive, null, () => h(isFirst.value ? Screen : Next)) })
  app.mount(document.createElement('div'))
  await nextTick()
  // The newest overlay is the one just mounted; the body may still hold others from an earlier
  // case.
  const layer = [...document.querySelectorAll<HTMLElement>('.el-overlay')].at(-1)!
  expect([layer.textContent, layer.style.display]).toEqual([expect.stringContaining('inside'), ''])
  isFirst.value = false
  // Hiding may take a transition, so the style is polled.
  await vi.waitFor(() => expect(layer.style.display).toBe('none'))
  app.unmount()
})

it('a closed select leaves Escape to the dialog around it', async () => {
  manageDialogFocus()
  const isOpen = ref(true)
  const close = { 'onUpdate:modelValue': (value: boolean) => (isOpen.value = value) }
  const app = createApp({
    // The select has no value and its list is closed, the one state in which passEscapeOn hands
    // Escape on.
    render: () => h(PageDialog, { modelValue: isOpen.value, ...close } as object, () => h(ElSelect)),
  })
  app.mount(document.body.appendChild(document.createElement('div')))
  await vi.waitFor(() => expect(document.querySelector('.el-dialog .el-select input')).toBeTruthy())
  const field = document.querySelector('.el-dialog .el-select input')!
  // Sent to the select's field, which would keep it. passEscapeOn stops it there and sends a copy
  // from the select's parent, and that one reaches the dialog.
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', code: 'Escape', bubbles: true }))
  await vi.waitFor(() => expect(isOpen.value).toBe(false))
  app.unmount()
})

it('a dialog that closed below another one hears Escape when it opens again', async () => {
  manageDialogFocus()
  const [lower, upper] = [ref(true), ref(false)]
  const dialog = (open: Ref<boolean>) =>
    h(PageDialog, { modelValue: open.value, 'onUpdate:modelValue': (value: boolean) => (open.value = value) } as object)
  const app = createApp({ render: () => [dialog(lower), dialog(upper)] })
  app.mount(document.body.appendChild(document.createElement('div')))
  // Gives the dialogs real time to open or close and their focus traps time to join or leave the
  // stack.
  const settled = () => new Promise((resolve) => setTimeout(resolve, 50))
  await settled()
  upper.value = true
  await settled()
  // Both close in the same tick, while the lower one is still paused by the upper one. Without the
  // `resume` in manageDialogFocus it would stay paused, and the last Escape would do nothing.
  lower.value = upper.value = false
  await settled()
  lower.value = true
  await settled()
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', code: 'Escape', bubbles: true }))
  await vi.waitFor(() => expect(lower.value).toBe(false))
  app.unmount()
})
