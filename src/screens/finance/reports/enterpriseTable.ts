/*
 * Produces the HTML of an enterprise information form, filled in with the known details, and
 * adjusts the styles of such a table for PDF output. The form is a string built row by row from
 * small helpers on a grid of four columns; the styling works later, on elements already parsed
 * from HTML.
 */
import type { PlatformEnterprise } from '@/api/ConfigApi'
import { escapeText } from '@/core/escapeText'

export const enterpriseTitle = '互联网平台企业基本信息报送表'

/**
 * Text is escaped here, so a name containing `<` appears as written. Empty or undefined text
 * becomes a non-breaking space.
 */
const cell = (text = '', span = 1) => `<td${span > 1 ? ` colspan="${span}"` : ''}>${escapeText(text) || '&nbsp;'}</td>`
/**
 * One label cell and a value spanning three fill the four columns.
 */
const line = (label: string, value?: string) => `<tr>${cell(label)}${cell(value, 3)}</tr>`
/**
 * Takes four texts, as label, value, label, value; fewer would leave the row short.
 */
const pair = (...texts: (string | undefined)[]) => `<tr>${texts.map((text) => cell(text)).join('')}</tr>`
/**
 * The title goes in unescaped, so pass only fixed text.
 */
const section = (title: string) => `<tr><th colspan="4">${title}</th></tr>`

/** The form to start from, with what is known of the enterprise. `apps` names its client apps. */
export function defaultTable(app: Partial<PlatformEnterprise>, apps: string[]) {
  // Without licence data the cells that read it are left blank.
  const licence = app.business_data ?? {}
  const rows = [
    line('报送类型', '□首次报送　□变更报送　□终止报送'),
    section('一、互联网平台企业信息'),
    line('企业名称', app.name),
    line('统一社会信用代码（纳税人识别号）', app.unified_social_credit_code),
    pair('法定代表人', licence['法人'], '成立日期', licence['成立日期']),
    line('注册地址', licence['地址']),
    line('增值电信业务经营许可证编号'),
    section('二、互联网平台信息'),
    pair('平台名称', app.store_name, '上线时间', ''),
    line('平台域名'),
    line('应用程序（小程序）', apps.join('、')),
    line('业务类型', '□网络商品销售　□网络直播　□网络货运　□灵活用工　□餐饮外卖及配送服务　□其他'),
    line('结算方式', '□银行　□非银行支付机构　□其他'),
    line('合作的银行、非银行支付机构名称'),
    section('三、相关运营主体信息'),
    pair('名称', '', '统一社会信用代码', ''),
    line('运营内容'),
    section('四、声明'),
    `<tr>${cell('本表根据国家税收法律法规及相关规定填报，所填内容真实、准确、完整。', 4)}</tr>`,
    pair('经办人', app.contact_name, '经办人联系方式', app.contact_phone),
    pair('互联网平台企业（签章）', '', '报送日期', '　　年　　月　　日'),
  ]
  const heading = `<h2 style="text-align: center;">${enterpriseTitle}</h2>`
  return `${heading}<table border="1" style="border-collapse: collapse; width: 100%;"><tbody>${rows.join('')}</tbody></table>`
}

/**
 * Changes the inline styles of the given elements in place. Only descendants are matched, so
 * `content` must be a container around the table, not the table itself.
 */
export function optimizeTableForPDF(content: HTMLElement) {
  for (const { style } of content.querySelectorAll('table'))
    Object.assign(style, { fontSize: '11px', lineHeight: '1.1', borderCollapse: 'collapse', width: '100%' })
  for (const { style } of content.querySelectorAll<HTMLElement>('td, th'))
    Object.assign(style, {
      padding: '5px 2px',
      overflowWrap: 'break-word',
      border: '0.5px solid #000',
      boxSizing: 'border-box',
    })
}
