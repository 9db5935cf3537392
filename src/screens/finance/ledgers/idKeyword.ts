import type { RecordProblem } from '@/core/record'

/** For a list's `validate`: a keyword that is sent as an id must be empty or begin with a whole number. */
export const idKeywordProblem = (text: string | undefined): RecordProblem | undefined =>
  text && Number.isNaN(parseInt(text, 10)) ? { message: '请输入数字', type: 'error' } : undefined
