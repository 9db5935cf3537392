/*
 * Turns the provider's answer about one merchant number into a flat record, and reads from that
 * record what the onboarding steps need. `suixingRecord` first settles the WeChat and Alipay
 * channels, then derives from both the people who may authenticate the shop. A `NumberField`
 * decides which channel and which mode a request concerns, and `realNameRequest` joins record,
 * field and chosen contact.
 */
import type { SuixingAuth, SuixingChannelAuth, SuixingRealName } from '@/api/MerchantApi'

/** The fields of a shop's settings that hold a payment merchant number. */
export type NumberField = 'mch_id' | 'store_mch_id' | 'ali_mch_id'
export type ChannelAuth = Partial<NonNullable<SuixingChannelAuth['data']>>

/** Somebody who may authenticate the shop. */
export interface Contact {
  key: number
  name: string
  desc: string
  lic: string
}

/** What the provider knows of one merchant number. */
export type SuixingRecord = NonNullable<SuixingAuth['info']> & {
  mno: string
  wx: ChannelAuth
  ali: ChannelAuth
  contact: Contact[]
}

const noMerchantCode = 500

/**
 * 399 and twelve more characters, which need not be digits. Missing text is tested as empty and
 * fails.
 */
export const isSuixingNumber = (text: string | null | undefined): text is string => /^399.{12}$/.test(text ?? '')
export const channelOf = (field: NumberField) => (field === 'ali_mch_id' ? 'ali' : 'wx')
export const modOf = (field: NumberField) => (field === 'store_mch_id' ? 'store' : 'takeout')
export const isAuthenticated = (channel: ChannelAuth) => channel.authCode === '06'
export const subjectName = (record: SuixingRecord) => record.regName || record.cprRegNmCn || ''
export const subMerchantNumber = (record: SuixingRecord) => record.spInfo?.[0]?.mno ?? ''

const channelAuth = (part?: SuixingChannelAuth): ChannelAuth =>
  part?.code === noMerchantCode ? { authCode: '99', authStatus: '无商户号' } : (part?.data ?? {})

/**
 * Each field is taken from WeChat if filled there, otherwise from Alipay.
 */
function contactsOf(wx: ChannelAuth, ali: ChannelAuth): Contact[] {
  const read = (field: keyof ChannelAuth) => wx[field] || ali[field] || ''
  const legal = { key: 0, name: read('legalPersonName'), desc: '（法人）', lic: read('legalPersonLicNo') }
  const settling = { key: 1, name: read('settlementAccName'), desc: '（经办人）', lic: read('settlementAccLicNo') }
  // One person in both roles is listed once, as the legal person. Without licence numbers both are
  // equal too, and the filter then drops the remaining entry, which leaves an empty list.
  return (settling.lic === legal.lic ? [legal] : [legal, settling]).filter(({ lic }) => lic)
}

export function suixingRecord(mno: string, { auth, info, m }: SuixingAuth): SuixingRecord {
  const wx = channelAuth(auth?.wx)
  const ali = channelAuth(auth?.ali)
  // Later parts win: `m` overrides `info`, and `mno` comes last so that the record keeps the
  // number it was asked for.
  return { wx, ali, contact: contactsOf(wx, ali), ...info, ...m, mno }
}

export const realNameRequest = (record: SuixingRecord, field: NumberField, person: Contact): SuixingRealName => ({
  mno: record.mno,
  reqType: channelOf(field),
  contactName: person.name,
  contactIdNo: person.lic,
  contactType: String(person.key),
  legalPersonAddress: '',
  contactIdNoShow: person.lic,
  phoneNumber: record.mblNo ?? '',
  merPhone: record.mblNo ?? '',
  merName: record.merName ?? '',
  applySource: '02',
})
