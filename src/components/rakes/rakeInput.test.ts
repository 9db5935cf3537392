// @vitest-environment happy-dom
import { createApp, defineComponent, h, nextTick, reactive, ref } from 'vue'
import { ElForm } from 'element-plus'
import { expect, it } from 'vitest'
import { provideStored } from '../forms/storedPart'
import { findUnfinishedInput } from '../forms/unfinishedInput'
import RakeInput from './RakeInput.vue'
import { shopRakes } from './rakeSchemes'

/**
 * Method 1 without its `rake_fix`: the incomplete state that most cases start from or end in.
 */
const fixed = { rake_method: 1 }
const percent = { rake_method: 3, rake_percent: 5, rake_percent_types: [1] }
const noFigure = '请输入固定金额'

// Each row compares the stored rake with the shown one. In the second, `fixed` is spread last, so
// method 1 replaces the stored 3 and its missing figure is new, hence refused. In the first, the
// same gap was stored already and may stay, unless `applied` is true.
it.each<[string, stored: object, shown: object, applied: boolean, string | undefined]>([
  ['a stored method without its figure may stay', fixed, fixed, false, undefined],
  ['one chosen before the form was shown may not', percent, { ...percent, ...fixed }, false, noFigure],
  ['nor one that lost its figure', { ...fixed, rake_fix: 2 }, { ...fixed, rake_fix: null }, false, noFigure],
  ['a base was unticked', percent, { ...percent, rake_percent_types: [] }, false, '请选择抽成范围'],
  ['a batch needs the figure even where none was stored', fixed, fixed, true, noFigure],
  ['0 is a figure', fixed, { ...fixed, rake_fix: 0 }, true, undefined],
  ['a batch needs a method', {}, {}, true, '请选择抽成方式'],
])('%s', async (_case, stored, shown, applied, notice) => {
  // The shown rake is in the second row but the stored one in the first, so the id 8 links them
  // and their positions don't.
  const record = ref({ rows: [{ id: 7 }, { id: 8, rake: shown }] })
  const Form = defineComponent(() => {
    provideStored({ record, stored: ref(JSON.stringify({ rows: [{ id: 8, rake: stored }] })) })
    const rake = record.value.rows[1]!.rake!
    return () => h(ElForm, { model: reactive({}) }, () => h(RakeInput, { rake, scheme: shopRakes.takeout, applied }))
  })
  const place = document.createElement('div')
  createApp(Form).mount(place)
  await nextTick()
  expect(findUnfinishedInput(place)?.notice).toBe(notice)
})

// Covers zeros that are in the record before the method is chosen: they don't count as entered
// until one part is typed.
it('the parts of a newly chosen percentage by part are 0 again beside the first that is typed', async () => {
  const parts = { rake_goods_percent: 0, rake_box_percent: 0, rake_package_percent: 0, rake_delivery_percent: 0 }
  const rake = reactive({ ...fixed, ...parts })
  // Connected to the document, because a radio that is clicked outside it fires no change event.
  const place = document.body.appendChild(document.createElement('div'))
  createApp(() => h(ElForm, { model: rake }, () => h(RakeInput, { rake, scheme: shopRakes.takeout }))).mount(place)
  const byPart = [...place.querySelectorAll('.el-radio')].find((radio) => radio.textContent === '分项百分比抽成')!
  byPart.querySelector('input')!.click()
  await nextTick()
  // All four parts are 0 in the record, yet the goods share is asked for, being the first of them.
  expect(findUnfinishedInput(place)?.notice).toBe('请输入商品抽成')

  const input = place.querySelector<HTMLInputElement>('[aria-label="餐盒费抽成"]')!
  async function type(text: string) {
    input.value = text
    input.dispatchEvent(new Event('input'))
    await nextTick()
  }
  await type('5')
  // Typing 5 for the box is enough: the other three parts stand at 0 and now count as figures, so
  // nothing is unfinished.
  expect(rake).toMatchObject({ ...parts, rake_box_percent: 5 })
  expect(findUnfinishedInput(place)).toBeUndefined()
  // Emptying the only typed part brings back the state before it, and the notice names the goods
  // share again, not the box that was emptied.
  await type('')
  expect(findUnfinishedInput(place)?.notice).toBe('请输入商品抽成')
})
