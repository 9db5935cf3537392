// @vitest-environment happy-dom
import { createApp, h, nextTick, ref } from 'vue'
import { expect, it } from 'vitest'
import type { PowerNode } from '@/api/RoleApi'
import PowerTrees from './PowerTrees.vue'

const right = (key: string): PowerNode => ({ key, title: key })

/**
 * Mounts the trees under a parent that owns the choice: what the component emits lands in `chosen`
 * and returns as its `modelValue`, so a test can change the choice from outside or by a click.
 */
function mount(powers: PowerNode[], keys: string[]) {
  const chosen = ref<string[] | null | undefined>(keys)
  const place = document.body.appendChild(document.createElement('div'))
  const modules = [{ id: 1, keys: 'sys', title: '系统', powers }] as InstanceType<typeof PowerTrees>['modules']
  createApp(() =>
    h(PowerTrees, { modules, modelValue: chosen.value, 'onUpdate:modelValue': (now) => (chosen.value = now) }),
  ).mount(place)
  const box = (key: string) => place.querySelector(`[data-key="${key}"] .el-checkbox`)!
  // A change has to pass through watchers and rendering before the checkbox classes show it, so
  // several ticks are waited for.
  const rendered = async () => {
    for (let tick = 0; tick < 4; tick++) await nextTick()
  }
  return {
    chosen,
    async press(key: string) {
      box(key).querySelector('input')?.click()
      await rendered()
    },
    async stateOf(key: string) {
      // Waiting comes first, so that a value written to `chosen` just before is already drawn. The
      // half mark is asked for before the tick, so a box with both reads as half.
      await rendered()
      if (box(key).querySelector('.is-indeterminate')) return 'half'
      return box(key).classList.contains('is-checked') ? 'ticked' : 'empty'
    },
  }
}

it('shows what is laid over the form after it has appeared', async () => {
  const { chosen, stateOf } = mount([right('GetOrders'), right('Refund')], ['GetOrders'])
  expect([await stateOf('GetOrders'), await stateOf('Refund')]).toEqual(['ticked', 'empty'])
  // Changed by the parent, without a click: the tree that is already mounted has to follow.
  chosen.value = ['Refund']
  expect([await stateOf('GetOrders'), await stateOf('Refund')]).toEqual(['empty', 'ticked'])
})

it.each([
  [['GetOrders'], 'half'],
  [['GetOrders', 'Refund'], 'ticked'],
  [['Orders'], 'half'],
  [[], 'empty'],
])('with %j the group around them is %s, and stays so when something else is ticked', async (keys, state) => {
  const orders = { ...right('Orders'), children: [right('GetOrders'), right('Refund')] }
  const { chosen, press, stateOf } = mount([orders, right('Files')], keys)
  expect(await stateOf('Orders')).toBe(state)
  await press('Files')
  expect(await stateOf('Orders')).toBe(state)
  // The half-ticked group must neither add its own key nor lose it: the click on `Files` adds that
  // one key and nothing else. Sets are compared because the order of the keys doesn't matter.
  expect(new Set(chosen.value)).toEqual(new Set([...keys, 'Files']))
})

// Each row gives the keys at the start, then the choice after each click. From `GetOrders` alone,
// the first click empties the group and the second ticks both rights; the group's own key is gone
// after either.
it.each([
  [['GetOrders'], ['Files'], ['Files', 'GetOrders', 'Refund']],
  [['GetOrders', 'Refund'], ['Files'], ['Files', 'GetOrders', 'Refund']],
  [['Orders'], ['Files'], ['Files', 'GetOrders', 'Refund']],
  // What can't be ticked stays, and doesn't keep the group from being granted.
  [['Locked'], ['Files', 'Locked', 'GetOrders', 'Refund'], ['Files', 'Locked']],
])('with %j a click on the group leaves %j, and the next one %j', async (keys, ...expected) => {
  const locked = { ...right('Locked'), hidden: true }
  const orders = { ...right('Orders'), children: [right('GetOrders'), right('Refund'), locked] }
  const { chosen, press } = mount([orders, right('Files')], ['Files', ...keys])
  for (const after of expected) {
    await press('Orders')
    expect(new Set(chosen.value)).toEqual(new Set(after))
  }
})
