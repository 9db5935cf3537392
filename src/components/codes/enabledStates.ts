import type { CodeTable } from '@/core/codeTable'

/** The `status` of most records that can be switched off. */
export const enabledStates: CodeTable = {
  1: { title: '正常', type: 'success' },
  2: { title: '禁用', type: 'info' },
}
