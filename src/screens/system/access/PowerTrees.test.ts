// @vitest-environment happy-dom
import { createApp, h, nextTick, ref } from 'vue'
import { expect, it } from 'vitest'
import PowerTrees, { type ModulePowers } from './PowerTrees.vue'

it('shows what is laid over the form after it has appeared', async () => {
  const powers = ['GetOrders', 'Refund'].map((key) => ({ key, title: key }))
  const modules = [{ id: 1, keys: 'sys', title: '系统', powers }] as ModulePowers[]
  const chosen = ref(['GetOrders'])
  const place = document.body.appendChild(document.createElement('div'))
  createApp(() => h(PowerTrees, { modules, modelValue: chosen.value })).mount(place)
  const ticked = async () => {
    for (let tick = 0; tick < 4; tick++) await nextTick()
    return [...place.querySelectorAll('.el-checkbox')].map((box) => box.classList.contains('is-checked'))
  }
  expect(await ticked()).toEqual([true, false])
  chosen.value = ['Refund']
  expect(await ticked()).toEqual([false, true])
})
