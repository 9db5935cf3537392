// @vitest-environment happy-dom
import { createApp, defineComponent, h, ref, type Component } from 'vue'
import { expect, it } from 'vitest'
import ImageList from '../files/ImageList.vue'
import { installGlobals } from '../globals/globals'
import { useChoice, usePickerSource } from '../pickers/picker'
import DataSelector from '../pickers/DataSelector.vue'
import RecordPicker from '../pickers/RecordPicker.vue'
import FormTable from './FormTable.vue'

let now = 0
async function click(button: Element, detail = 1) {
  const event = new MouseEvent('click', { bubbles: true, detail, clientX: 100 })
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

function show(Screen: Component) {
  now += 1000
  const app = createApp(Screen)
  installGlobals(app)
  app.mount(document.body.appendChild(document.createElement('div')))
  return app
}
const buttons = (text: string) =>
  [...document.querySelectorAll('button')].filter(
    (one) => (one.getAttribute('aria-label') ?? one.textContent.trim()) === text,
  )

it.each([
  ['a table in a form', table, '删除'],
  ['files', files, '移除'],
  ['picked records', choice, '取消'],
])('a double click takes one out of %s, and not the next one too', async (_, Screen, text) => {
  const app = show(Screen)
  await expect.poll(() => buttons(text).length).toBe(3)
  await click(buttons(text)[0]!)
  await click(buttons(text)[0]!)
  expect(buttons(text)).toHaveLength(2)
  app.unmount()
})

it.each([true, false])('a double click chooses a record and leaves it chosen, of several: %s', async (multiple) => {
  const fetch = async () => ({ items: rows() })
  const app = show(() => h(DataSelector as Component, { fetch, multiple, autoLoad: true }))
  await expect.poll(() => buttons('选择')).not.toEqual([])
  const button = buttons('选择').at(-1)!
  await click(button)
  await click(button, 2)
  expect(buttons('取消')).toHaveLength(1)
  app.unmount()
})
