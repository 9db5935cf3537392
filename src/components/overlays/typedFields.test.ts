// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { forgetTypedText, hasTypedText } from './typedFields'

// The keyword and setting fields lie inside `.el-form` too, so the first `false` comes from the
// `nothingToLose` filter alone.
it('counts what is typed into a form, but neither search words nor what is kept elsewhere', () => {
  document.body.innerHTML = `<form class="el-form">
    <input name="title" />
    <div class="keyword-input"><input name="keyword" /></div>
    <div data-kept-elsewhere><input name="setting" /></div>
  </form>`
  const type = (name: string) => {
    const field = document.querySelector<HTMLInputElement>(`[name=${name}]`)!
    // Has to come before the value is set: the capturing listener remembers '' here, and 'a' then
    // differs from it. The other way round 'a' would be remembered as the starting content, and
    // nothing would count as typed.
    field.dispatchEvent(new Event('beforeinput', { bubbles: true }))
    field.value = 'a'
  }
  type('keyword')
  type('setting')
  expect(hasTypedText(document.body)).toBe(false)
  type('title')
  expect(hasTypedText(document.body)).toBe(true)
  // The 'a' still stands in the title field; only the remembered '' is dropped, so there is
  // nothing left to compare with.
  forgetTypedText(document.body)
  expect(hasTypedText(document.body)).toBe(false)
})

it('counts what was chosen in a select, but not that it was opened', () => {
  document.body.innerHTML = `<form class="el-form"><div class="el-select">
    <div class="el-select__placeholder">请选择</div><input role="combobox" />
  </div></form>`
  // Bubbling from the inner input, the event is assigned to the surrounding `.el-select`, whose
  // label 请选择 is remembered. Opening leaves that label alone.
  document.querySelector('input')!.dispatchEvent(new Event('pointerdown', { bubbles: true }))
  expect(hasTypedText(document.body)).toBe(false)
  document.querySelector('.el-select__placeholder')!.textContent = '老街面馆'
  expect(hasTypedText(document.body)).toBe(true)
})
