// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { findUnfinishedInput, vFinish } from './unfinishedInput'

it('unfinished input holds up a save, unless it can be taken along, is left out or belongs to a form inside', () => {
  document.body.innerHTML = `
    <div data-left-out><p data-unfinished="left out"></p></div>
    <form class="record-form"><p data-unfinished="inside"></p></form>
    <p id="row" data-unfinished="请点击添加"></p>`
  const row = document.querySelector<HTMLElement>('#row')!
  // The first search can't take the row along and reports its notice; the second can, and finds
  // nothing.
  const take = vi.fn().mockReturnValueOnce(false).mockReturnValue(true)
  vFinish.mounted(row, { value: take })
  const notice = (checked?: string) => findUnfinishedInput(document.body, checked)?.notice
  // Without a selector the form inside is searched too, and its control comes before the row in
  // the document.
  expect([notice('.record-form'), notice('.record-form'), notice()]).toEqual(['请点击添加', undefined, 'inside'])
})
