import { expect, it } from 'vitest'
import { linkSolution, todoLook } from './todos'

it.each([
  ['余额不足请充值', 'b-fee', 'var(--el-color-warning)'],
  ['告警：设置有误', 'b-warn', 'var(--el-color-danger)'],
  ['应用编译/上传状态通知', 'b-upload', undefined],
  [null, 'b-sign-in', undefined],
])('the look of %s', (title, icon, colour) => {
  const look = todoLook(title)
  expect([look.icon, look.colours?.color]).toEqual([icon, colour])
})

const link = '<a href="https://a.cn/x?y=1">https://a.cn/x?y=1</a>'
it.each([
  ['https://a.cn/x?y=1 起', 'https://a.cn/x?y=1 起'],
  ['见\nhttps://a.cn/x?y=1\n即可', `见<br>${link}<br>即可`],
  ['打开https://a.cn/x?y=1，再试', `打开${link}，再试`],
  ['see https://a.cn/x?y=1.', `see ${link}.`],
  ['<img src="https://a.cn/?u=https://b.cn">', '<img src="https://a.cn/?u=https://b.cn">'],
])('links in %j', (solution, html) => {
  expect(linkSolution(solution)).toBe(html)
})
