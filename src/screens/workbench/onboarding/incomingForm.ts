import type { IncomingForm } from '@/api/MerchantApi'
import { deepClone } from '@/core/tools'

export const openEnded = '长期'
export const mainlandIdCard = 'IDENTIFICATION_TYPE_MAINLAND_IDCARD'

/** An application names a municipality by its province's code; the picker has a city below it. */
const municipalities = ['110000', '120000', '310000', '500000']
const cityOf = (code: string) => String(Number(code) + 100)
const chongqingCounties = '500200'

/** The start values, with what is stored laid over them. */
export function incomingForm(stored: Partial<IncomingForm> = {}): IncomingForm {
  const code = stored.account_info?.bank_address_code
  return {
    organization_type: 0,
    id_doc_type: mainlandIdCard,
    merchant_shortname: '',
    business_addition_desc: '',
    ...stored,
    id_doc_info: { ...stored.id_doc_info },
    id_card_info: { ...stored.id_card_info },
    business_license_info: {
      ...stored.business_license_info,
      business_time: stored.business_license_info?.business_time ?? [undefined, undefined],
    },
    account_info: {
      ...stored.account_info,
      ...(code && municipalities.includes(code) && { bank_address_code: cityOf(code) }),
    },
    contact_info: { contact_type: '65', ...stored.contact_info },
    sales_scene_info: { ...stored.sales_scene_info },
  }
}

/** Whether a number that the back end has masked ("6222****1234") can be this one. */
function isMaskOf(masked: unknown, full: unknown) {
  if (typeof masked !== 'string' || typeof full !== 'string' || !masked.includes('*')) return false
  const ends = masked.split('*')
  return full.startsWith(ends[0]!) && full.endsWith(ends.at(-1)!)
}

/** Puts the numbers that were typed here in place of their masked ones, which must not be filed in turn. */
export function unmasked<Value>(stored: Value, known: unknown): Value {
  if (isMaskOf(stored, known)) return known as Value
  if (typeof stored !== 'object' || stored === null) return stored
  const fields = Object.entries(stored).map(([name, value]) => [
    name,
    unmasked(value, Reflect.get(Object(known), name)),
  ])
  return (Array.isArray(stored) ? fields.map(([, value]) => value) : Object.fromEntries(fields)) as Value
}

export function incomingBody(form: IncomingForm): IncomingForm {
  const body = deepClone(form)
  const [start, end] = body.business_license_info.business_time ?? []
  if (!start || !end) delete body.business_license_info.business_time
  const code = body.account_info.bank_address_code
  const municipality = code === chongqingCounties ? '500000' : municipalities.find((one) => cityOf(one) === code)
  if (municipality) body.account_info.bank_address_code = municipality
  return body
}

/** Small traders and private sellers have no business licence. */
const withoutLicence = ['2401', '2500']
/** What no application can do without. */
export function incomingProblem({ organization_type, business_license_info: license, account_info }: IncomingForm) {
  if (!Number(organization_type)) return '请选择主体类型'
  if (!withoutLicence.includes(String(organization_type))) {
    if (!license.business_license_number) return '请填写统一社会信用代码'
    if (!license.legal_person) return '请填写经营者/法人'
  }
  return account_info.account_name && account_info.account_number ? undefined : '请填写结算账户的开户名称和银行账号'
}

export const accountText = ({ account_bank, account_name, account_number }: IncomingForm['account_info']) =>
  [account_name, account_bank, account_number && `尾号${account_number.slice(-4)}`].filter(Boolean).join(' · ') ||
  '未绑定'

/** The earlier of a licence's end and the expiry known so far, in Unix seconds. */
export function earliestExpiry(known: number | undefined, text: string | undefined) {
  const date = [...(text ?? '').replace(/[./]/g, '-').matchAll(/(\d{4})-(\d{1,2})-(\d{1,2})/g)].at(-1)
  if (!date) return known
  const expiry = new Date(Number(date[1]), Number(date[2]) - 1, Number(date[3])).getTime() / 1000
  return known && known <= expiry ? known : expiry
}
