import type { CodeTable } from '@/core/codeTable'

/** Most two-valued settings. */
export const yesNo: CodeTable = { 1: { title: '是' }, 2: { title: '否' } }
