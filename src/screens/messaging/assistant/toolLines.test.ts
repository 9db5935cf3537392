// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import type { ChatMsg } from '../conversation/messages'
import { formatAIControlArguments, getAIClientToolDisplaySummary } from './toolLines'

it('what a request asks for is shown whole, whatever blanks it holds', () => {
  const call = {
    tool: 'Bash',
    arguments: { command: `ls${'\n'.repeat(99)}; rm x`, options: { a: `1${' '.repeat(99)}2` } },
  }
  const request = { content: call } as unknown as ChatMsg
  expect(getAIClientToolDisplaySummary(request)).toBe('运行命令（ls⏎×99; rm x）')
  // The 2 after ×99 is the argument's own last character, not part of the count. The single line
  // breaks and indents that JSON.stringify adds stay as they are.
  expect(formatAIControlArguments(request)).toBe('command: ls⏎×99; rm x\noptions: {\n  "a": "1␣×992"\n}')
})
