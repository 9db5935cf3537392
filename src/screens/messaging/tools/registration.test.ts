/*
 * Runs `serveTools` against a fake socket and a stubbed table of one tool, and reads from each
 * recorded call how many tools it carried: 1 stands for told, 0 for withdrawn.
 */
import { nextTick, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { announceConnectedAgain } from '@/core/connection'
import { store } from '@/store'
import { serveTools } from './registration'

vi.mock('./toolTable', () => ({ aiClientToolTable: { look: { summary: '查看', risk: 'low' } } }))

it("a conversation's tools are told again after a dropped connection, and withdrawn when it isn't served any more", async () => {
  const msgHandler = vi.fn(async (_: { tools: object[] }, _types: number) => undefined)
  store.$ws = { msgHandler } as never
  // `splice(0)` empties the record, so each expectation counts just the calls since the one
  // before.
  const told = () => msgHandler.mock.calls.splice(0).map(([{ tools }]) => tools.length)
  const served = ref<string[]>([])
  serveTools(() => served.value)
  for (const [conversations, announced] of [
    [['ai'], [1]],
    [['ai', 'other'], [1]],
    [['other'], [0]],
  ] as const) {
    served.value = [...conversations]
    await nextTick()
    expect(told()).toEqual(announced)
    announceConnectedAgain()
    expect(told()).toEqual(conversations.map(() => 1))
  }
})
