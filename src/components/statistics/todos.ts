import type { CodeTable } from '@/core/codeTable'

export const todoLevels: CodeTable = {
  0: { title: 'P3' },
  1: { title: 'Notice', type: 'success' },
  2: { title: 'P2', type: 'info' },
  3: { title: 'P1', type: 'warning' },
  4: { title: 'P0', type: 'danger' },
}

const looks = [
  { words: /告警|异常/, icon: 'b-warn', tone: 'danger' },
  { words: /过期|充值/, icon: 'b-fee', tone: 'warning' },
  { words: /设置/, icon: 'b-setting' },
]
const uploadTitles = ['更新状态通知', '应用编译/上传状态通知']

/** The back end sends no kind: icon and colours are told from the title. */
export function todoLook(title: string | null | undefined) {
  const { icon = 'b-sign-in', tone } = looks.find(({ words }) => words.test(title ?? '')) ?? {}
  return {
    icon: uploadTitles.includes(title ?? '') ? 'b-upload' : icon,
    colours: tone ? { color: `var(--el-color-${tone})`, background: `var(--el-color-${tone}-light-9)` } : undefined,
  }
}

/** The description in one line of plain text, unless it is a page of its own. */
export function todoSummary(desc: string | null | undefined) {
  const text = desc?.includes('div ') ? '' : new DOMParser().parseFromString(desc ?? '', 'text/html').body.textContent
  return text || '请点击处理查看详细'
}

/** Punctuation after an address is no part of it. */
const webAddress = /https?:\/\/[\w\-+&@#/%?=~|!:,.;]*[\w\-+&@#/%=~|]/gi

/** Turns addresses into links, except one that begins the text or an attribute. The result is not yet cleaned. */
export const linkSolution = (solution: string) =>
  solution
    .replace(webAddress, (address, at: number) =>
      at === 0 || solution[at - 1] === '"' ? address : `<a href="${address}">${address}</a>`,
    )
    .replace(/\r\n|[\r\n]/g, '<br>')
