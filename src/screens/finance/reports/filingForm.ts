import type { PlatformEnterprise } from '@/api/ConfigApi'
import type { Cell } from '@/core/excel'
import { parseTime } from '@/core/time'
import type { FilledCell } from '@/core/workbook'
import type { Head } from './heads'
import type { Quarter } from './quarters'

/** What a form needs beside its rows. */
export interface FilingContext {
  app: Partial<PlatformEnterprise>
  platformName: string
  quarter: Quarter
  /** The customer app's base address. */
  appURL: string
  pictureUrl: (key: string | undefined) => string
}

/** One official form: how its rows read, and where they go in its template. */
export interface FilingForm<Row> {
  types: number
  title: string
  heads: Head[]
  /** The columns with the name of a registered operator, and of any other. On the screen they are one, which leads. */
  names: [registered: string, other: string]
  /** Its rows are those of one quarter. */
  byQuarter: boolean
  /** A row's cells by field, without its number. */
  cellsOf: (row: Row, context: FilingContext) => Record<string, Cell>
  template: { filepath: string; startRow: number; colWidth: number[] }
  fill: (context: FilingContext) => FilledCell[]
}

const identityTypes: Record<string, string> = {
  201: '居民身份证',
  208: '外国护照',
  210: '港澳居民来往内地通行证',
  213: '台湾居民来往大陆通行证',
  227: '中国护照',
  233: '外国人永久居留身份证',
  237: '中华人民共和国港澳居民居住证',
  238: '中华人民共和国台湾居民居住证',
  239: '中华人民共和国外国人工作许可证（A类）',
  240: '中华人民共和国外国人工作许可证（B类）',
  241: '中华人民共和国外国人工作许可证（C类）',
  299: '其他个人证件',
}
export function identityTypeLabel(code: string | undefined) {
  if (code === '') return ''
  return code && Object.hasOwn(identityTypes, code) ? `${code} ${identityTypes[code]}` : '-'
}

export const isRegistered = (row: { has_license?: string }) => row.has_license === '是'
export const formDate = (time: Date | number = new Date()) => parseTime(time, '{y}年{m}月{d}日')

/** The lines that both tax forms carry. */
export const formLines = ({ app, platformName }: FilingContext) => ({
  enterprise: `互联网平台企业名称：${app.name ?? ''}`,
  creditCode: `互联网平台企业统一社会信用代码（纳税人识别号）：${app.unified_social_credit_code ?? ''}`,
  platform: `平台名称：${platformName}`,
  filedOn: `报送日期：${formDate()}`,
  seal: `互联网平台企业（签章）：${' '.repeat(14)}${formDate()}`,
  contact: `经办人：${app.contact_name ?? ''}\n\n经办人联系方式：${app.contact_phone ?? ''}`,
})

export const cellsAt = (cells: [top: number, left: number, value: string][]): FilledCell[] =>
  cells.map(([top, left, value]) => ({ top, left, value }))
