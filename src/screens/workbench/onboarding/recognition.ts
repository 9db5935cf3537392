/*
 * Carries the text read from a photographed document into the application form. The entry point
 * picks a reader by document kind; each one changes the form in place and normalises dates on the
 * way. The licence readers also return lines for display, plus a number and an expiry that the
 * caller may offer to the shop's own form. Identity cards return an empty result.
 */
import type { IncomingForm } from '@/api/MerchantApi'
import { openEnded } from './incomingForm'

export type DocumentKind = 'business_license' | 'food_business_license' | 'idcard/front' | 'idcard/back'
type Fields = Record<string, string | undefined>

export interface Recognition {
  lines?: { label: string; value?: string }[]
  licenseNumber?: string
  expiry?: string
}

/**
 * The first alternative also accepts a type such as "image/png" inside a data URL. The test is
 * case-sensitive, so "photo.JPG" is refused, as is any address with a space.
 */
export const isReadable = (image: string) => /\/png|\.png|\.jpe?g/.test(image) && !image.includes(' ')

/**
 * "2021年3月18日" becomes "2021-3-18", without padding. A text without these characters, such as
 * "长期", passes through unchanged.
 */
const writtenDate = (text?: string) => text?.replace('年', '-').replace('月', '-').replace('日', '')
/**
 * "20210318" becomes "2021-03-18". Anything but exactly eight digits is kept as it is.
 */
const digitDate = (text?: string) => text?.replace(/^(\d{4})(\d{2})(\d{2})$/, '$1-$2-$3')
const linesOf = (fields: Fields) =>
  Object.entries(fields).flatMap(([label, value]) => (value ? [{ label, value }] : []))

/** What wasn't read leaves its field alone. */
function write<Target extends object>(target: Target, fields: Partial<Target>) {
  // Dropping undefined and empty values keeps them from erasing what the form holds. An array
  // counts as a value even when its items are empty, so callers must fill in the old halves of a
  // term themselves.
  Object.assign(target, Object.fromEntries(Object.entries(fields).filter(([, value]) => value)))
}

function readBusinessLicense(form: IncomingForm, read: Fields): Recognition {
  const license = form.business_license_info
  const end = read.有效期 || read.有效期至
  // Any type that was read but does not contain "公司" counts as '4'. An unread type leaves the
  // choice alone.
  if (read.类型) form.organization_type = read.类型.includes('公司') ? '2' : '4'
  write(license, {
    business_license_number: read.社会信用代码,
    merchant_name: read.单位名称,
    legal_person: read.法人,
    company_address: read.地址,
    business_time: [
      writtenDate(read.成立日期) || license.business_time?.[0],
      writtenDate(end) || license.business_time?.[1],
    ],
  })
  // A missing end is shown as open-ended in the displayed line only; the form's term does not
  // receive that assumption.
  const term = [read.成立日期, end || openEnded].filter(Boolean).join(' - ')
  return {
    lines: linesOf({
      单位名称: read.单位名称,
      经营时间: term,
      法人: read.法人,
      登记机关: read.登记机关,
      类型: read.类型,
    }),
    licenseNumber: read.社会信用代码,
    expiry: writtenDate(end),
  }
}

function readFoodLicense({ business_license_info: license }: IncomingForm, read: Fields): Recognition {
  const expiry = writtenDate(read.有效期至)
  const [start, end] = license.business_time ?? []
  // An end that the business term already has takes precedence, and an open-ended food licence
  // does not make the business term open-ended.
  write(license, {
    business_license_number: read.社会信用代码,
    food_license_number: read.许可证编号,
    business_time: [start, end || (expiry === openEnded ? undefined : expiry)],
  })
  return {
    lines: linesOf({
      许可证编号: read.许可证编号,
      社会信用代码: read.社会信用代码,
      有效期至: read.有效期至 || read.有效期,
      单位名称: read.单位名称 || read.经营者名称,
    }),
    licenseNumber: read.社会信用代码,
    expiry,
  }
}

/** Writes what was read from a document into the form, also over typed values. */
export function applyRecognition(form: IncomingForm, kind: DocumentKind, read: Fields): Recognition {
  if (kind === 'business_license') return readBusinessLicense(form, read)
  if (kind === 'food_business_license') return readFoodLicense(form, read)
  if (kind === 'idcard/front') {
    write(form.id_card_info, { id_card_number: read.公民身份号码, id_card_name: read.姓名, id_card_address: read.住址 })
    // The cardholder is also entered as the contact person, replacing what was there.
    write(form.contact_info, { contact_id_card_number: read.公民身份号码, contact_name: read.姓名 })
  } else {
    write(form.id_card_info, {
      id_card_valid_time_begin: digitDate(read.签发日期),
      id_card_valid_time: digitDate(read.失效日期),
    })
  }
  return {}
}
