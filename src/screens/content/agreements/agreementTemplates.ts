import type { AgreementSigner } from '@/api/OpenApi'
import { escapeText } from '@/core/escapeText'
import { parseTime } from '@/core/time'

/** What the opening screen passes in the address: `fp…` is the first party, `sp…` the second. */
export type AgreementData = Partial<
  Record<
    'fp' | 'fpName' | 'fpMobile' | 'mno' | 'sp' | 'spName' | 'spMobile' | 'splitMno' | 'accountRatio' | 'sign',
    string
  >
>
interface Agreement {
  title: string
  content: string
}

/** Marks a second party who is a private person. */
const personPrefix = /^商户_/
/** The red text of the SMS authorisation, which must be replaced before printing or signing. */
const granteePlaceholder = '被授权方'
const yearsValid = 5

const gap = (units: number) => '&nbsp;'.repeat(units)

/** In half-width units. */
const widthOf = (text: string) =>
  [...text].reduce((width, character) => {
    const code = character.codePointAt(0)!
    return width + ((code >= 1 && code <= 126) || (code >= 0xff60 && code <= 0xff9f) ? 1 : 2)
  }, 0)

/** The value as HTML, centred in a field of this width. It is measured before it is escaped. */
export function centred(width: number, value = '') {
  const missing = Math.max(0, width - widthOf(value))
  const before = Math.floor(missing / 2)
  return gap(before) + escapeText(value) + gap(missing - before)
}

const blank = (width: number, value?: string) =>
  `<span style="text-decoration: underline;">${centred(width, value)}</span>`
const heading = (text: string) => `<h2 style="text-align: center;">${text}</h2>`
const line = (html: string) => `<p>${html}</p>`
const paragraph = (html: string) => `<p style="text-indent: 24pt;">${html}</p>`
const closing = (html: string) => `<p style="text-align: right;">${html}</p>`
const fixedIndent = (html: string) => line(`<span contenteditable="false">${gap(3)}</span>${html}`)
const emptyLine = line(gap(1))
const dateText = (day: Date) => parseTime(day, '{y}年{m}月{d}日')

const signatureLines = (today: Date) => [
  line(`甲方代表（签字盖章）：${blank(16)}${gap(5)}乙方代表（签字盖章）：${blank(16)}`),
  line(`日期：${blank(27, dateText(today))}${gap(5)}日期：${blank(27, dateText(today))}`),
]

function splitAgreement({ fp, mno = '', sp, splitMno, accountRatio }: AgreementData, today: Date): Agreement {
  const title = '平台商家合作与分账协议'
  const clauses = [
    `乙方为甲方提供信息发布、订单撮合及营销推广服务，并按${blank(20, '用户实付金额的6%')}向甲方收取信息服务费或推广费。`,
    `甲方的订单由乙方负责配送的，乙方按每单${blank(12, '0～5元')}向甲方收取配送服务费，具体金额以系统订单记录为准。`,
    `用户以在线支付方式付款。甲方应开通支付账户并在系统中完成绑定。甲方同意，本协议第1条、第2条约定的费用由持牌支付机构以分账方式结算给乙方，最大分账比例为${blank(8, accountRatio && `${accountRatio}%`)}。`,
    '双方对合作中获悉的对方商业秘密、经营数据及用户信息负有保密义务。未经对方书面同意，不得向第三方披露或用于本协议以外的用途。保密义务不因本协议终止而解除。',
    '任何一方违反本协议的，守约方有权书面要求违约方改正，并要求其在10日内赔偿由此造成的损失。',
    '因本协议产生的争议，双方应友好协商解决；协商不成的，任何一方均可向乙方所在地人民法院提起诉讼。',
    '本协议一式两份，甲乙双方各执一份，具有同等法律效力，自双方签字或盖章之日起生效。',
  ]
  const content = [
    heading(title),
    line(`甲方：${blank(40, fp)}${gap(3)}商户编号：${blank(19, mno)}`),
    line(`乙方：${blank(40, sp?.replace(personPrefix, ''))}${gap(3)}商户编号：${blank(19, splitMno)}`),
    paragraph(
      '甲方为入驻平台的商家，乙方为平台的运营方。双方本着平等自愿、互利共赢的原则，就甲方通过平台开展经营及交易款项分账事宜，经协商一致，达成如下协议：',
    ),
    ...clauses.map((clause, index) => paragraph(`${index + 1}、${clause}`)),
    emptyLine,
    ...signatureLines(today),
  ]
  return { title: title + mno, content: content.join('') }
}

function smsAuthorisation({ fp, sign = '' }: AgreementData, today: Date): Agreement {
  const lastDay = new Date(today.getFullYear() + yearsValid, today.getMonth(), today.getDate())
  const grantee = `<span style="color: #ff0000;">${blank(40, granteePlaceholder)}</span>`
  const content = [
    heading('授权书'),
    paragraph(
      `兹授权${grantee}代表${blank(40, fp)}（以下简称“本单位”）与短信、语音服务提供商洽谈并办理相关业务，使用其提供的增值服务，所用短信签名为${blank(28, sign)}。`,
    ),
    paragraph(
      '受托单位在上述范围内有权代表本单位签署相关文件，本单位均予以承认。因使用上述签名及服务产生的一切风险和责任，均由本单位承担。',
    ),
    paragraph('本授权不得转授。'),
    paragraph(`授权有效期：自${blank(27, dateText(today))}起，至${blank(27, dateText(lastDay))}止。`),
    emptyLine,
    closing(`授权方（盖章）：${blank(20, fp)}${gap(10)}`),
    closing(`法定代表人（签字）：${gap(40)}`),
    closing(`日期：${blank(16, dateText(today))}${gap(10)}`),
  ]
  return { title: `签名${sign}授权书`, content: content.join('') }
}

function messagingAuthorisation({ fp = '' }: AgreementData, today: Date): Agreement {
  const title = '5G消息合作授权书'
  const terms = [
    '在Chatbot运行期间提供技术支持；',
    '授权范围：中国移动、中国联通、中国电信；',
    '本授权自盖章之日起生效。',
  ]
  const content = [
    heading(title),
    line(`${blank(40)}：`),
    fixedIndent(
      `我司【${blank(40, fp)}】现授权${blank(40)}作为我司的5G消息合作伙伴，代表我司与移动通信运营商就5G消息的产品、技术及运营开展合作。`,
    ),
    fixedIndent(
      '合作伙伴可代表我司在中国移动5G消息平台申请5G消息账号，并在该平台完成Chatbot的开发与上线。具体约定如下：',
    ),
    `<ol>${terms.map((term) => `<li>${term}</li>`).join('')}</ol>`,
    fixedIndent('我司保证所提供的名称、标识、链接及内容真实、合法，不侵犯任何第三方的权益，并对此承担全部责任。'),
    fixedIndent('特此授权！'),
    emptyLine,
    closing(`授权单位：${escapeText(fp)}${gap(10)}`),
    closing(`授权日期：${dateText(today)}${gap(10)}`),
  ]
  return { title, content: content.join('') }
}

const blankAgreement = (today: Date): Agreement => ({
  title: `在线协议${parseTime(today, '{y}-{m}-{d} {h}:{i}')}`,
  content: [heading('协议'), emptyLine, emptyLine, ...signatureLines(today)].join(''),
})

export function fillAgreement(template: string, data: AgreementData, today = new Date()): Agreement {
  if (template === 'split') return splitAgreement(data, today)
  if (template === 'sms') return smsAuthorisation(data, today)
  if (template === '5g') return messagingAuthorisation(data, today)
  return blankAgreement(today)
}

export const hasPlaceholder = (template: string, content: string) =>
  template === 'sms' && content.includes(granteePlaceholder)

/** The signers in signing order. */
export function signersOf({ fp, fpName, fpMobile, sp, spName, spMobile }: AgreementData): AgreementSigner[] {
  const person = (name?: string, accountMobile?: string) => ({ name, psnAccount: { accountMobile } })
  const signers: AgreementSigner[] = []
  if (fp) signers.push({ orgSigner: { orgName: fp, transactor: person(fpName, fpMobile) } })
  if (sp && personPrefix.test(sp)) signers.push({ psnSigner: person(sp.replace(personPrefix, ''), spMobile) })
  else if (sp) signers.push({ orgSigner: { orgName: sp, transactor: person(spName, spMobile) } })
  return signers
}
