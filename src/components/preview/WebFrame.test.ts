/*
 * Lints a small template with the project's own ESLint setup and checks which tags are reported.
 */
import { ESLint } from 'eslint'
import { expect, it } from 'vitest'

it('the linter refuses a raw iframe, and an avatar without alt', async () => {
  const lines = ['<iframe />', '<el-avatar />', '<WebFrame />', '<el-avatar alt="" />', '<el-avatar :alt="name" />']
  const [result] = await new ESLint().lintText(`<template><div>\n${lines.join('\n')}\n</div></template>`, {
    filePath: 'src/screens/Sample.vue',
  })
  expect(result!.messages.map(({ line }) => lines[line - 2])).toEqual(['<iframe />', '<el-avatar />'])
})
