import type { Money } from '@/core/request'

/** A shop's application for a WeChat Pay account, with the names that WeChat uses. */
export interface IncomingForm {
  organization_type: number | string
  id_doc_type: string
  id_doc_info: { id_doc_copy?: string; doc_period_end?: string }
  id_card_info: {
    id_card_copy?: string
    id_card_national?: string
    id_card_name?: string
    id_card_number?: string
    id_card_address?: string
    id_card_valid_time_begin?: string
    id_card_valid_time?: string
  }
  business_license_info: {
    business_license_copy?: string
    business_license_number?: string
    merchant_name?: string
    legal_person?: string
    company_address?: string
    business_time?: [string?, string?]
    food_license_number?: string
  }
  account_info: {
    bank_account_type?: string
    account_name?: string
    account_bank?: string
    account_number?: string
    bank_address_code?: string
  }
  contact_info: { contact_type?: string; contact_name?: string; contact_id_card_number?: string; mobile_phone?: string }
  sales_scene_info: { store_name?: string; store_url?: string }
  merchant_shortname: string
  business_addition_desc: string
}

/** An application for a shop at Alipay. */
export interface AlipayShopForm {
  merchant_shortname?: string
  /** The code of an industry category. */
  shop_category?: string
  contact_info?: { contact_name?: string; mobile_phone?: string }
  business_license_info?: {
    business_license_number?: string
    merchant_name?: string
    company_address?: string
    latitude?: string
    longitude?: string
  }
}

export interface MerchantIncoming<Form = IncomingForm> {
  values?: Form
  /** 0 none filed, 1 reviewed by the platform, 2 rejected by it, 3 handed on, 4 account opened. */
  status?: number
  reason?: { reject_reason: string }[]
  applyment_state?: string
  applyment_state_desc?: string
  legal_validation_url?: string
  /** The remittance that proves the shop's bank account. */
  account_validation?: {
    pay_amount: number
    destination_account_number: string
    destination_account_name: string
    destination_account_bank: string
    city: string
    remark: string
    deadline: string
  }
  sign_url?: string
  mch_id?: string
}

/** Code 500 means that the shop has no number there; `authCode` "06" that it is authenticated. */
export interface SuixingChannelAuth {
  code: number
  data?: {
    authCode: string
    authStatus?: string
    legalPersonName?: string
    legalPersonLicNo?: string
    settlementAccName?: string
    settlementAccLicNo?: string
  }
}
export interface SuixingAuth {
  auth?: { wx?: SuixingChannelAuth; ali?: SuixingChannelAuth }
  info?: {
    spInfo?: { mno: string }[]
    regName?: string
    cprRegNmCn?: string
    identityName?: string
    actNm?: string
    mblNo?: string
    merName?: string
    doorHeaderPic?: string
    indoorScenesPic?: string
  }
  /** More of the same fields; these win. */
  m?: SuixingAuth['info']
}

export interface SuixingRealName {
  mno: string
  reqType: 'ali' | 'wx'
  contactName: string
  contactIdNo: string
  contactType: string
  legalPersonAddress: string
  contactIdNoShow: string
  phoneNumber: string
  merPhone: string
  merName: string
  applySource: '02'
}

/** A contract by which `mno` shares its takings with `sp_mno`. */
export interface SuixingSplit {
  id?: number
  mno: string
  sp_mno: string
  split_ratio: number
  /** Days. */
  split_cycle: number
  relation_ship: string
  scenes: string
  remark?: string
  /** "00" when it holds. */
  status?: string
  request_no?: string
  /** The number under which the provider holds the application, where that is not `mno`. */
  request_mno?: string
  explain?: string
  agreement_pic?: string[]
  scenes_pic?: string[]
}

export interface SuixingSettlement {
  time: string
  status: string
  serial_no: string
  amount: Money
  rec_fee: Money
  bank_name: string
  account: string
  bank_no: string
  purpose: string
  reason?: string
}

/** A category of an outside platform; `category_id` travels as text, "0" for the top. */
export interface SyncCategoryNode {
  name: string
  category_id: string
}
/** What an outside category wants to know of a product. */
export interface ProductTemplateAttr {
  key: string
  name: string
  value_type: string
  is_multi: boolean
  is_required: boolean
  desc: string
  value_demo?: string
  value?: string
}
