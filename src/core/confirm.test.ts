// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { confirmBox } from './confirm'

it('a question that closes because the address changes is answered with no', async () => {
  const answer = confirmBox('确定吗？')
  // The hashchange listener is added before confirmBox hands back its promise, so an event sent
  // right after the call is heard.
  window.dispatchEvent(new Event('hashchange'))
  expect(await answer).toBe(false)
})
