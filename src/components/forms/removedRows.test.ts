// @vitest-environment happy-dom
import { createApp, defineComponent, h, ref, type Component } from 'vue'
import { expect, it } from 'vitest'
import ImageList from '../files/ImageList.vue'
import { installGlobals } from '../globals/globals'
import { useChoice, usePickerSource } from '../pickers/picker'
import RecordPicker from '../pickers/RecordPicker.vue'
import FormTable from './FormTable.vue'

let now = 0
async function click(button: Element) {
  const event = new MouseEvent('click', { bubbles: true, detail: 1, clientX: 100 })
  Object.defineProperty(event, 'timeStamp', { value: (now += 150) })
  button.dispatchEvent(event)
  await new Promise((resolve) => setTimeout(resolve))
}

const rows = () => [{ id: 1 }, { id: 2 }, { id: 3 }]
const table = defineComponent(() => {
  const model = ref(rows())
  const take = (left: { id: number }[]) => (model.value = left)
  return () => h(FormTable as Component, { modelValue: model.value, 'onUpdate:modelValue': take })
})
const files = defineComponent(() => {
  const keys = ref(['/a.png', '/b.png', '/c.png'])
  return () => h(ImageList, { modelValue: keys.value, max: 5, onRemove: (index) => keys.value.splice(index, 1) })
})
const choice = defineComponent(() => {
  const source = usePickerSource(async () => ({ items: rows() }))
  const picked = useChoice<{ id: number }>({ ids: ref([1, 2, 3]) })
  return () => h(RecordPicker as Component, { source, choice: picked, single: false, noun: '商户', hint: '' })
})

it.each([
  ['a table in a form', table, '删除'],
  ['files', files, '移除'],
  ['picked records', choice, '取消'],
])('a double click takes one out of %s, and not the next one too', async (_, Screen, text) => {
  now += 1000
  const app = createApp(Screen)
  installGlobals(app)
  app.mount(document.body.appendChild(document.createElement('div')))
  const buttons = () =>
    [...document.querySelectorAll('button')].filter(
      (one) => (one.getAttribute('aria-label') ?? one.textContent.trim()) === text,
    )
  await expect.poll(() => buttons().length).toBe(3)
  await click(buttons()[0]!)
  await click(buttons()[0]!)
  expect(buttons()).toHaveLength(2)
  app.unmount()
})
