/*
 * Gathers the rules and texts for one text message and voice provider: what its account needs, how
 * its templates are written and which papers a signature requires. The checks `settingsProblem`
 * and `signProblem` return undefined when nothing is wrong and otherwise something to show.
 * Account, signature and balance fields share one form type, and `KovraMode` tells which operation
 * is under way.
 */
import type { KovraAccount, KovraSign, SmsConfig } from '@/api/ConfigApi'

export const kovraProvider = 6

export type KovraMode = 'smsSign' | 'smsTmpl' | 'vmsTmpl' | 'smsBalance' | 'vmsBalance'
/** The account, with the fields of whichever operation is under way. */
export type KovraForm = KovraAccount & Partial<KovraSign> & { SignId?: number | string; balance?: number }

const reviewHours = '审核时间：周一至周日早8:00-晚22:00'
const variableNote = '1、模板变量设置后，发送短信将进行语义识别发送'
const example = '示例：尊敬的${name}，您的订单已经送达：${remark}，骑手联系电话${delivererMobile}'
const allocationHelp = ['输入对应企业ID即可进行充值，请勿反复点击，先确认是否充值上。']

/**
 * Typed by `KovraMode`, so a new mode doesn't compile until it has a title and help here.
 */
export const kovraOptions: Record<KovraMode, { title: string; help: string[] }> = {
  smsSign: {
    title: '创建签名',
    help: [
      reviewHours,
      '1、运营商规定发送短信必须带签名',
      '2、系统自带【】，无须在签名内容前后输入【】以免重复',
      '3、签名请以公司简称或品牌名称命名，不规范签名的短信将会驳回',
    ],
  },
  smsTmpl: {
    title: '创建模板',
    help: [
      reviewHours,
      variableNote,
      `2、最多支持20个变量，填写内容即设置系统的模板ID，${example}`,
      '3、内容如有链接，请在链接前后添加空格',
      '注: 不支持发送金融、贷款、借款、兼职等信息',
    ],
  },
  vmsTmpl: {
    title: '创建模板',
    help: [reviewHours, variableNote, `2、${example}`, '3、若需要重复播报请多次输入内容'],
  },
  smsBalance: { title: '分配短信余额', help: allocationHelp },
  vmsBalance: { title: '分配语音余额', help: allocationHelp },
}

const accountFields = [
  'kovra_mch_id',
  'kovra_sms_id',
  'kovra_sms_key',
  'kovra_msms_id',
  'kovra_msms_key',
  'kovra_vms_id',
  'kovra_vms_key',
] as const
/** Only these fields go to the service: never another provider's keys. */
export const accountIn = (record: KovraAccount): KovraAccount =>
  Object.fromEntries(accountFields.map((field) => [field, record[field]]))

export const generatedIdLength = 16
const keyLength = 32
/**
 * Looks at the `sms` pair alone. The id may be longer than 16 characters, but the key must have
 * exactly 32; a missing value fails.
 */
export const isUsable = ({ kovra_sms_id: id, kovra_sms_key: key }: KovraAccount) =>
  (id?.length ?? 0) >= generatedIdLength && key?.length === keyLength

/**
 * Relies on the names of the modes: a new voice mode has to start with 'vms', or `hasKeysFor`
 * would look at the wrong pair of keys.
 */
export const isVoice = (mode: KovraMode) => mode.startsWith('vms')
/**
 * Returns the last value looked at, not a boolean, so use it as a condition.
 */
export const hasKeysFor = (mode: KovraMode, account: KovraAccount) =>
  isVoice(mode) ? account.kovra_vms_id && account.kovra_vms_key : account.kovra_sms_id && account.kovra_sms_key

/** A template of the service, with its variables as the platform writes them. */
export const templateText = (content: string) =>
  content.replace('{%@6%}', () => '${code}').replace(/\{%变量(.*?)%\}/g, (_, name: string) => `\${参数${name}}`)

export function settingsProblem({ id, code_template: template }: SmsConfig) {
  // Another provider or an empty template passes. Otherwise the template needs `${code}` and no
  // `${参数`: '码${code}' passes, while 'SMS_1' and '${code}${参数1}' don't.
  if (id !== kovraProvider || !template || (template.includes('${code}') && !template.includes('${参数')))
    return undefined
  return { type: 'error', message: '模版参数设置有误，请检查后重试' } as const
}

/**
 * A missing label counts as 0 and is no brand; neither is label 1.
 */
export const isBrand = ({ label }: KovraForm) => (label ?? 0) > 1

/**
 * Reports one problem at a time, the first in this order, so the user is led through the form step
 * by step.
 */
export function signProblem(form: KovraForm) {
  if (!form.label) return '请选择签名来源'
  if (!form.creditCodeUrl) return '运营商要求必须提供营业执照，若非营业执照名称内文字，还需提供：授权书等相关资质佐证'
  if (isBrand(form) && !(form.screenshot && form.fiveg)) return '运营商要求若选择商标/APP必须提供截图、5G授权书'
  if (!form.contract) return '运营商要求必须提供授权书'
  if (!form.idCardFront || !form.idCardBack) return '运营商要求必须提供经办人身份证相关信息，建议为公司法人'
  return form.phone ? undefined : '请填写经办人手机号'
}

export const signImages = ['creditCodeUrl', 'idCardFront', 'idCardBack', 'screenshot', 'fiveg', 'contract'] as const

/**
 * Matches anywhere in the text, not just at its end, and minds the case: 'a.PNG' is turned down.
 */
export const isRecognizable = (image: string) => /\/png|\.png|\.jpe?g/.test(image) && !image.includes(' ')

export const fullCompanyName = '公司全称'

/** The fields that a licence or an identity card fills; what wasn't recognised stays as it is. */
export function recognizedFields(
  form: KovraForm,
  read: Partial<Record<string, string>>,
  isLicense: boolean,
): KovraForm {
  // `content` follows the company name when the remark says that the signature is the full name.
  // Otherwise it is false or undefined and is dropped below.
  const fields = isLicense
    ? {
        company: read.单位名称,
        content: form.remark === fullCompanyName && read.单位名称,
        creditCode: read.社会信用代码,
        legalPerson: read.法人,
      }
    : { idCard: read.公民身份号码, creditUserName: read.姓名 }
  // Returns just the fields that were read, not the whole form. Leaving out empty ones means that
  // merging the result can't wipe what was typed.
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value))
}
