/*
 * Titles for a switch whose off state is 2, not 0.
 */
import type { CodeTable } from '@/core/codeTable'

export const switchedOn: CodeTable = { 1: { title: '启用' }, 2: { title: '关闭' } }
