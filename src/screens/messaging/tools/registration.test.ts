import { expect, it, vi } from 'vitest'
import { announceConnectedAgain } from '@/core/connection'
import { store } from '@/store'
import { registerAIClientTools } from './registration'

vi.mock('./toolTable', () => ({ aiClientToolTable: { look: { summary: '查看', risk: 'low' } } }))

it("a conversation's tools are told again after a dropped connection, and withdrawn with its last window", () => {
  const msgHandler = vi.fn(async (_: { tools: object[] }, _types: number) => undefined)
  store.$ws = { msgHandler } as never
  const told = () => msgHandler.mock.calls.splice(0).map(([{ tools }]) => tools.length)
  const leave = [registerAIClientTools('ai'), registerAIClientTools('ai')]
  expect(told()).toEqual([1, 1])
  announceConnectedAgain()
  expect(told()).toEqual([1, 1])
  leave[0]!()
  announceConnectedAgain()
  expect(told()).toEqual([1])
  leave[1]!()
  announceConnectedAgain()
  expect(told()).toEqual([0])
})
